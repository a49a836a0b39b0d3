/*
 * Pins how the leaderboard and the guild board word their figures, and which guilds they list in
 * what order.
 */
import { boardPnl, boardStats, guildBoard, guildMetricLabel } from './ranking';

// The choice between cents and whole dollars follows the rounding: 999.996 becomes 1000 first and
// so loses its cents, while 12.5 keeps two places.
test.each([
  [0.004, '$0.00'],
  [-0.004, '$0.00'],
  [-0.01, '-$0.01'],
  [12.5, '+$12.50'],
  [999.996, '+$1,000'],
  [1234.5, '+$1,235'],
  [-1234.4, '-$1,234'],
])('a profit of %d reads %s', (dollars, text) => {
  expect(boardPnl(dollars)).toBe(text);
});

test('a record leaves out what is unknown', () => {
  expect(boardStats({ winRatePct: 57.5, marketsTraded: 1 })).toBe('58% win rate · 1 trade');
  expect(boardStats({ winRatePct: null })).toBe('');
  expect(boardPnl(undefined)).toBe('—');
});

const guild = (id: string, winRatePct: number | null, pnlUsd: number | null) => ({
  id,
  name: id,
  description: null,
  avatarUrl: null,
  bannerUrl: null,
  joinPolicy: 'open' as const,
  memberCount: 2,
  ownerId: '',
  viewerRole: null,
  stats: { winRatePct, volumeUsd: 1234.5, pnlUsd },
});

test('guilds without the figure are off the board, and equal ones keep their order', () => {
  const guilds = [
    guild('a', 50, -20),
    guild('b', null, 7),
    guild('c', 50, 7),
    guild('d', 61, null),
  ];
  const ids = (metric: 'PnL' | 'Winrate') => guildBoard(guilds, metric).map(({ id }) => id);
  // By profit 'd' has no figure and drops out, and 'b' and 'c' tie at 7 in their given order. By
  // win rate 'b' drops out, and 'a' stays before 'c' at 50.
  expect(ids('PnL')).toEqual(['b', 'c', 'a']);
  expect(ids('Winrate')).toEqual(['d', 'a', 'c']);
  const labels = guilds.map(({ stats }) => guildMetricLabel(stats, 'PnL'));
  expect(labels).toEqual(['-$20', '+$7', '+$7', '—']);
});

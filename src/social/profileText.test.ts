/*
 * Pins the wording that profile figures are given: pure functions are called with plain values,
 * with no screen or server behind them.
 */
import { countText, percentText, profileSummary, tradingCaption } from './profileText';

test('counts choose their unit before they are rounded', () => {
  // 999.5 is below the thousand, so it rounds to a bare 1000. 999_950 takes k first, and its
  // 9999.5 tenths round to 10000, which gives 1000k and not 1m.
  const counts = [0.4, 999.5, 1000, 1049, 1250, 12_345, 999_950, 1e6, 2.5e6, 1.5e9, -1, '7', null];
  expect(counts.map(countText).join(' ')).toBe('0 1000 1k 1k 1.3k 12.3k 1000k 1m 2.5m 1.5b — — —');
  expect([49.5, 100, 100.2, -0.1, Number.NaN].map(percentText).join(' ')).toBe('50% 100% — — —');
});

test('a profile is summed up by what is known of it, and says what is missing', () => {
  const person = { userId: 'x', following: 1234 };
  const stats = { winRatePct: 62, tradesThisWeek: 1, weeklyBasis: 'order_created' };
  expect(profileSummary({ ...person, stats })).toBe('62% win rate  ·  1 trade placed in 7 days');
  expect(profileSummary(person)).toBe('1.2k following');

  // A known win rate needs no caption; the cases below all lack one.
  expect(tradingCaption({ ...person, stats })).toBeNull();
  for (const [known, caption] of [
    [undefined, 'Trading history is unavailable.'],
    [{ closedPositions: 0 }, 'Trading history is unavailable.'],
    [{ tradeCount: 3 }, 'Some trading history is unavailable.'],
    [{ tradeCount: 3, closedPositions: 0 }, 'Win rate appears after a position closes.'],
  ] as const) {
    expect(tradingCaption({ ...person, stats: known })).toBe(caption);
  }
});

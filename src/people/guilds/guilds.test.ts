/*
 * Checks how guild figures are written out, and when the badge store reads again. The store gets a
 * fake read and a clock set by hand, so no time has to pass.
 */
import { createGuildBadges, GUILD_VERIFIED_RETRY_MS } from './guildBadges';
import { guildMetricValue, guildStatTriple } from './guildFigures';

const figures = (winRatePct: number | null, volumeUsd: number | null, pnlUsd: number | null) =>
  guildStatTriple({ winRatePct, volumeUsd, pnlUsd }).map(({ value }) => value);

test('figures get shorter as they grow', () => {
  expect(figures(56.824, 272_500, 12_489)).toEqual(['56.8%', '$272.5k', '$12.5k']);
  expect(figures(null, 99.999, -1234.5)).toEqual(['—', '$100.00', '-$1.2k']);
  // 999.6 is below 1000 and so gets no k, though it rounds up to it.
  expect(figures(0, 999.6, 150.4)).toEqual(['0.0%', '$1000', '$150']);
  expect(figures(Number.NaN, null, Number.POSITIVE_INFINITY)).toEqual(['—', '—', '—']);
  expect(guildMetricValue(null, 'PnL')).toBeNull();
});

test('marks of one guild share a read, and a failed one is read again after a while', async () => {
  let now = 0;
  const read = jest.fn<Promise<{ badges: [] }>, [string]>(() => Promise.reject(new Error('lost')));
  const badges = createGuildBadges({ read, now: () => now });
  badges.refresh('a');
  // No entry exists yet, so this call asks too, but it joins the read under way. The read awaited
  // next joins it as well.
  badges.refresh('a');
  await badges.read('a').catch(() => {});
  expect(badges.verified('a')).toBe(false);
  // The failure was recorded at 0, so at 59,999 it is still recent and at 60,000 it is due.
  now = GUILD_VERIFIED_RETRY_MS - 1;
  badges.refresh('a');
  expect(read).toHaveBeenCalledTimes(1);
  now += 1;
  badges.refresh('a');
  expect(read).toHaveBeenCalledTimes(2);
});

test('an empty answer says that a guild is not verified, and tells no badges', async () => {
  const badges = createGuildBadges({ read: async () => null, now: () => 0 });
  await expect(badges.read('a')).rejects.toThrow('missing');
  // The read was rejected, yet its answer was recorded first: false, not null.
  expect(badges.verified('a')).toBe(false);
});

/*
 * Tests the short texts about time, volume and trades that go with a market. Tables hold the
 * values at which a text changes its unit or disappears, and the clock is either mocked or passed
 * in, so results do not depend on the day of the run.
 */
import {
  activityDate,
  activityTimeLeft,
  activityVolumeTag,
  feedTradeAmounts,
  fmtTimeLeft,
  tradedMarketName,
  tradePill,
  withoutLineName,
} from './marketText';

const HOUR = 3_600_000;
const NOW = Date.UTC(2026, 5, 10, 12);

// At 47.5 hours the two rules part: the card compares before it rounds and says 48h, while the
// feed rounds to 48 first and moves on to days.
test.each([
  [0, null, 'Ended'],
  [1000 / HOUR, 'closing soon', '1m left'],
  [59.5 / 60, 'closing soon', '1h left'],
  [1, '1h left', '1h left'],
  [47.4, '47h left', '47h left'],
  [47.5, '48h left', '2d left'],
  [60, '3d left', '3d left'],
])('%p hours before the close', (hours, onCard, inFeed) => {
  // The card text reads the clock itself, so Date.now is fixed; the feed text is handed the same
  // moment.
  jest.spyOn(Date, 'now').mockReturnValue(NOW);
  const closesAtMs = NOW + hours * HOUR;
  expect(fmtTimeLeft(closesAtMs)).toBe(onCard);
  expect(activityTimeLeft({ winner: ' ', status: 'open', closesAtMs }, NOW)).toBe(inFeed);
});

test('a result is told before the time', () => {
  // The close is still an hour ahead, so 'Ended' can come from the status alone.
  const ended = { status: 'resolved', closesAtMs: NOW + HOUR };
  expect(activityTimeLeft({ ...ended, winner: 'Yes ' }, NOW)).toBe('Yes won');
  expect(activityTimeLeft({ ...ended, winner: null }, NOW)).toBe('Ended');
});

test('only another year is named in a date', () => {
  expect(activityDate('2026-03-05T12:00:00', NOW)).toBe('Mar 5');
  expect(activityDate('2025-12-30T12:00:00', NOW)).toBe('Dec 30, 2025');
  expect(activityDate('soon', NOW)).toBe('');
});

test('in an event only the total volume makes a tag', () => {
  const volumes = { volumeUsd: null, volume24hUsd: 5000 };
  const event = { id: 'e', title: 'E', marketCount: 3 };
  expect(activityVolumeTag({ kind: 'binary', ...volumes })).toBe('$5k Vol');
  expect(activityVolumeTag({ kind: 'multi', event, ...volumes })).toBe('');
  expect(activityVolumeTag({ kind: 'binary', volumeUsd: 0.99, volume24hUsd: null })).toBe('');
});

// 25 shares for 12.5 dollars make 50 cents each. Without shares there is no price, and a cost that
// is not all digits leaves both fields blank.
test.each([
  ['25000000', '12500000', '$12.50', 50],
  ['0', '12500000', '$12.50', null],
  ['25000000', '-1', '', null],
  ['25000000', null, '', null],
])('%s shares for %s atomic dollars', (filledSizeAtomic, costAtomic, size, priceCents) =>
  expect(feedTradeAmounts({ filledSizeAtomic, costAtomic })).toEqual({ size, priceCents }),
);

test('a traded market is named once', () => {
  const outcomes = [{ id: '0xAB', name: ' Spain ', probability: 0.4, priceCents: 40 }];
  expect(tradedMarketName({ outcomes, lineName: 'Line' }, '0xab')).toBe('Spain');
  expect(tradedMarketName({ outcomes, lineName: 'Line' }, '0xcd')).toBe('Line');
  expect(tradedMarketName({ outcomes }, '0xcd')).toBeNull();
  expect(tradePill('Spain', 'Yes', 0)).toBe('Spain · Yes · 0¢');
  expect(tradePill('  ', 'Yes', null)).toBe('Yes');
  expect(withoutLineName('Cup winner - Spain', 'Spain')).toBe('Cup winner');
  // The question is nothing but the suffix, and cutting it would leave no text, so it stays whole.
  expect(withoutLineName(' - Spain', 'Spain')).toBe(' - Spain');
});

/*
 * Checks the rules that tie a round's slug, start and end together, mostly against fixed moments
 * in UTC. The tables go both ways: from a slug to its length and end, and from a moment to the
 * start of its round. Buying times and the countdown text are tested on plain numbers.
 */
import {
  formatRoundCountdown,
  roundBuysClosed,
  roundEndMsOfSlug,
  roundLengthOfSlug,
  roundStartMs,
  roundWindow,
} from './roundRules';

// The third start is no multiple of 900 seconds, so the slug is refused although its shape is
// right. The last row differs by function: roundEndMsOfSlug lowers the case first,
// roundLengthOfSlug doesn't.
test.each([
  ['btc-updown-5m-1700000100', '5m', 1_700_000_400_000],
  ['btc-updown-15m-1700000100', '15m', 1_700_001_000_000],
  ['btc-updown-15m-1700000400', null, null],
  ['eth-updown-4h-1699999200', '4h', 1_700_013_600_000],
  ['doge-updown-5m-1700000100', null, null],
  ['BTC-updown-5m-1700000100', null, 1_700_000_400_000],
])('%s', (slug, length, endMs) => {
  expect(roundLengthOfSlug(slug)).toBe(length);
  expect(roundEndMsOfSlug(slug)).toBe(endMs);
});

test('buys stop half a minute before the end', () => {
  expect(roundBuysClosed(100_000, 69_999)).toBe(false);
  expect(roundBuysClosed(100_000, 70_000)).toBe(true);
  expect(roundBuysClosed(null, 70_000)).toBe(false);
});

// On 8 March the round from 05:00Z gives way at 08:00Z, after three hours. On 1 November midnight
// in New York is 04:00Z, and a one-hour round runs from 08:00Z to 09:00Z.
test.each([
  ['5m', '2026-01-14T12:34:56Z', '2026-01-14T12:30Z'],
  ['15m', '2026-01-14T12:34:56Z', '2026-01-14T12:30Z'],
  ['4h', '2026-01-14T12:34:56Z', '2026-01-14T09:00Z'],
  ['4h', '2026-07-14T12:34:56Z', '2026-07-14T12:00Z'],
  ['4h', '2026-03-08T00:30Z', '2026-03-07T21:00Z'],
  ['4h', '2026-03-08T07:59Z', '2026-03-08T05:00Z'],
  ['4h', '2026-03-08T08:00Z', '2026-03-08T08:00Z'],
  ['4h', '2026-11-01T07:59Z', '2026-11-01T04:00Z'],
  ['4h', '2026-11-01T08:30Z', '2026-11-01T08:00Z'],
  ['4h', '2026-11-01T09:00Z', '2026-11-01T09:00Z'],
] as const)('the %s round at %s began at %s', (length, now, start) => {
  expect(new Date(roundStartMs(length, Date.parse(now)))).toEqual(new Date(start));
});

test('a round is named by its start', () => {
  expect(roundWindow('BTC', '5m', 1_700_000_399_999)).toEqual({
    slug: 'btc-updown-5m-1700000100',
    startMs: 1_700_000_100_000,
    endMs: 1_700_000_400_000,
  });
});

test.each([
  [59.9, '0:59', '00:59'],
  [61, '1:01', '01:01'],
  [3661, '1:01:01', '1:01:01'],
  [-5, '0:00', '00:00'],
  [Number.NaN, '0:00', '00:00'],
])('%d seconds read %s', (seconds, text, padded) => {
  expect(formatRoundCountdown(seconds)).toBe(text);
  expect(formatRoundCountdown(seconds, { padMinutes: true })).toBe(padded);
});

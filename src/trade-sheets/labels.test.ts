/*
 * Checks the small texts and cues around a trade: side and payout labels, New York times, haptics,
 * submission rows and venue artwork. The tables pair an input with the exact text expected. The
 * haptics test runs on a clock of its own, so that ten minutes pass by setting a variable.
 */
import { tradeVenueArtwork } from '../markets/venueLooks';
import { formatNewYorkInstant } from './newYorkTime';
import {
  overUnderPair,
  overUnderSide,
  payoutCaption,
  receiptSide,
  sideLabelParam,
  tradeOutcomeLabel,
} from './sideLabels';
import { createTradeHaptics } from './tradeHaptics';
import { tradeSubmissionRows } from './tradeSubmissionRows';

test('side labels', () => {
  // Only the first is kept, and trimmed. A bare YES, an empty text, a number, 513 characters and a
  // line break are all refused.
  expect(['  Lakers -3.5  ', 'YES', '', 5, 'x'.repeat(513), 'a\nb'].map(sideLabelParam)).toEqual([
    'Lakers -3.5',
    null,
    null,
    null,
    null,
    null,
  ]);
  expect(overUnderSide('Under. 210')).toEqual({ side: 'under', line: '210' });
  expect(overUnderSide('over 2.5 goals')).toBeNull();
  expect(overUnderPair(['Over 2.5', 'Under 2.50'])).toEqual(['Over 2.5', 'Under 2.5']);
  expect(overUnderPair(['Under 2.5', 'Over 2.5'])).toBeNull();
});

test.each([
  [['Yes', 'Lakers'], 'Yes on Lakers'],
  [['o2.5'], 'Over 2.5'],
  [['Yes', null, 'Lakers -3.5'], 'Lakers -3.5'],
  [['Lakers', 'Bulls'], 'Lakers'],
])('a trade of %j is for %s', (parts, label) => expect(tradeOutcomeLabel(...parts)).toBe(label));

// The first part is the side, the others the names of the two outcomes: Yes takes the first name,
// No the second, and No stays as it is where the second is unknown.
test.each([
  [['Yes', 'Up'], 'Up'],
  [['No', 'Up'], 'No'],
  [[undefined, 'Over 2.5'], 'Over 2.5'],
  [['Lakers', 'Up'], 'Lakers'],
  [['No', 'Up', 'Down'], 'Down'],
])('a receipt of %j names %s', (parts, side) => expect(receiptSide(...parts)).toBe(side));

test.each([
  ['Over 2.5 on Totals', 'Payout if Over 2.5 wins'],
  ['Yes on Lakers', 'Payout if Yes on Lakers'],
  ['Lakers', 'Payout if Lakers wins'],
  [undefined, 'Payout if it wins'],
])('the payout of %s', (label, caption) => expect(payoutCaption(label)).toBe(caption));

// The second and third times are the very moments at which the clocks change: 2 AM becomes 3 AM in
// March, and 2 AM becomes 1 AM in November.
test.each([
  ['2026-01-05T20:07:00Z', 'Jan 5, 2026, 3:07 PM ET'],
  ['2026-03-08T07:00:00Z', 'Mar 8, 2026, 3:00 AM ET'],
  ['2026-11-01T06:00:00Z', 'Nov 1, 2026, 1:00 AM ET'],
  ['2026-01-01T04:30:00Z', 'Dec 31, 2025, 11:30 PM ET'],
])('%s in New York', (time, text) => expect(formatNewYorkInstant(Date.parse(time))).toBe(text));

test('the last haptic of an order is played once, and not after ten minutes', () => {
  let time = 0;
  const cues = createTradeHaptics(() => time);
  const take = (order: string) => cues.consumeTradeHapticFeedback('me', 'u', order);
  cues.armTradeHapticFeedback('me', 'u', 'a');
  cues.armTradeHapticFeedback('me', ' ', 'b');
  expect([take('a'), take('a'), take('b')]).toEqual([true, false, false]);

  cues.armTradeHapticFeedback('me', 'u', 'a');
  // Exactly ten minutes after arming at zero is already too late.
  time = 600_000;
  expect(take('a')).toBe(false);

  // 33 orders are one more than is kept, so order 0 has been pushed out, while 32, the newest,
  // still plays.
  for (let order = 0; order < 33; order++) cues.armTradeHapticFeedback('me', 'u', String(order));
  cues.discardTradeHapticFeedback('me', '1');
  expect([take('0'), take('1'), take('32')]).toEqual([false, false, true]);
});

test('a figure that can’t be right is not shown', () => {
  const values = (amountAtomic: string, averagePrice: number) =>
    tradeSubmissionRows({
      action: 'buy',
      venue: 'all',
      amountAtomic,
      estimate: { shares: 40.5, averagePrice, valueUsd: null },
    }).map(({ value }) => value);
  expect(values('25000000', 0.617)).toEqual(['Market buy', '$25.00', 'Auto', '40.50', '$0.62']);
  // An amount with a leading zero and a price above one dollar each become a dash, and the other
  // rows stay.
  expect(values('025000000', 1.2)).toEqual(['Market buy', '—', 'Auto', '40.50', '—']);
});

test('artwork is found by a venue’s own name only', () => {
  expect(tradeVenueArtwork('POLYMARKET')).not.toBeNull();
  // Every plain object inherits `constructor`, so a lookup that did not ask for own keys would
  // find something here.
  expect([tradeVenueArtwork('constructor'), tradeVenueArtwork('novig')]).toEqual([null, null]);
});

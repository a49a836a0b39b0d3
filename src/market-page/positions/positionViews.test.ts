/*
 * Checks the texts and tones made from holdings: the small pick bubbles, the card of a bet, the
 * sum over all bets and the line among the holders. Most expectations concern rounding and missing
 * figures, where a sum must either vanish or say what it lacks. The reason text is a stub that
 * puts the code in brackets.
 */
import { testHolding } from '../../markets/testHolding';
import {
  betView,
  marketPositionView,
  myPositionsView,
  pickBubble,
  picksBubble,
  withTradersFact,
} from './positionViews';

const reason = (code: string) => `(${code})`;
const named = { pill: 'Yes', name: 'Rain' };

// At 0.004 the two tones differ: the bubble rounds to whole cents and stays flat, while the
// summary goes by the sign alone. An exact zero has no summary tone.
test.each([
  [0.004, '<$0.01', 'flat', 'up'],
  [-12.345, '-$12.35', 'down', 'down'],
  [3, '+$3.00', 'up', 'up'],
  [0, '$0.00', 'flat', undefined],
])('a profit of %p', (unrealizedPnlUsd, pnl, tone, summaryTone) => {
  // The entry price 0.4567 is shown as 46¢.
  const holding = testHolding({ kalshi: 10 }, { unrealizedPnlUsd, avgEntryPrice: 0.4567 });
  expect(pickBubble(holding, reason)).toEqual({ pnl, tone, entry: '46¢' });
  expect(marketPositionView(holding, null, reason).summary.pnlTone).toBe(summaryTone);
});

test('one missing profit leaves several picks without one', () => {
  const sold = testHolding({ kalshi: 0 });
  expect(pickBubble(sold, reason)).toEqual({ pnl: null, tone: 'flat', entry: null });
  const held = testHolding({ kalshi: 10 });
  // Each holding gains $1.00, which makes +$2.00 together.
  expect(picksBubble([held, held], reason)).toMatchObject({ pnl: '+$2.00', bets: 2 });
  // The sold holding has no profit to add, so the sum is missing, yet both bets are still counted.
  expect(picksBubble([held, sold], reason)).toMatchObject({ pnl: null, bets: 2 });
});

const leg = (venue: string, shares: number) => ({
  venue,
  venueMarketOutcomeId: null,
  shares,
  entryPrice: null,
  valueUsd: shares / 2,
});
/**
 * Forty shares at 40¢ cost $16.00 and are worth $20.00, so $4.00 is the gain on what is held;
 * `totalPnlUsd` may differ from it.
 */
const split = (totalPnlUsd: number) =>
  testHolding(
    { kalshi: 30, polymarket: 10 },
    {
      venueLegs: [leg('kalshi', 30), leg('polymarket', 10)],
      venue: 'Kalshi + Polymarket',
      totalPnlUsd,
    },
    { totalPnlUsd, pnlReason: 'GAP' },
  );

test('a bet on two venues tells each part and what earlier sales brought', () => {
  // A total of 2.50 against 4.00 held leaves -1.50 for the earlier sales.
  const bet = betView(split(2.5), named, reason);
  expect(bet).toMatchObject({
    venueText: 'Kalshi and Polymarket',
    value: '$20.00',
    invested: '$16.00',
    shares: '40.00',
    entry: '40¢',
    pnl: '+$2.50',
    pnlLabel: 'Trading P&L',
    note: '+$4.00 held · -$1.50 earlier sales',
  });
  expect(bet.legs[0]).toEqual({
    venue: 'kalshi',
    name: 'Kalshi',
    shares: '30.00 sh',
    value: '≈ $15.00',
  });
  // The gap of 0.004 is less than a cent, so there is no note.
  expect(betView(split(4.004), named, reason).note).toBeNull();
  // The total equals the gain on the held shares here, which allows a percentage: 4 of 16 is
  // 25.0%.
  expect(marketPositionView(split(4), null, reason)).toEqual({
    venue: 'Kalshi + Polymarket',
    summary: { pnl: '+$4.00', pnlLabel: 'Trading P&L', pnlTone: 'up', pnlPercent: '25.0%' },
  });
});

test('the sum of all bets says what it leaves out', () => {
  // Without an entry price the cost is unknown, which turns the invested sum into a dash, while
  // the profit is still summed over the other bet.
  const unknown = testHolding({ novig: 10 }, { unrealizedPnlUsd: null, avgEntryPrice: null });
  const holdings = [testHolding({ kalshi: 10 }), unknown];
  const { overview, bets } = myPositionsView(
    holdings,
    () => ({ pill: 'Over 2.5', name: 'x' }),
    reason,
  );
  expect(overview).toEqual({
    venueText: 'Kalshi and Novig',
    value: '$10.00',
    valueLabel: 'Total value',
    pnl: '+$1.00',
    pnlTone: 'up',
    pnlLabel: 'Total P&L, 1 of 2 bets',
    invested: '—',
    bets: 2,
    venues: 2,
    notes: ['Over 2.5: Novig gives no P&L for it, so the total leaves it out'],
  });
  expect(new Set(bets.map(({ key }) => key)).size).toBe(2);
  // A single bet gets no overview.
  expect(myPositionsView(holdings.slice(1), () => named, reason).overview).toBeUndefined();
});

test('the count of traders stands before the date', () => {
  const facts = ['Total volume', 'Resolves', 'Source'].map((label) => ({ label, value: '' }));
  const labels = (count: number, from = facts) =>
    withTradersFact(from, count).map(({ label }) => label);
  expect(labels(1204)).toEqual(['Total volume', 'Traders', 'Resolves', 'Source']);
  // Without a `Resolves` fact the count goes to the end.
  expect(labels(3, facts.slice(0, 1))).toEqual(['Total volume', 'Traders']);
  expect(labels(0)).toHaveLength(3);
});

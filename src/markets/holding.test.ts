/*
 * Checks which profit figure a position shows, under which label and with which note, and how its
 * entry price reads. Positions come from testHolding, which takes the shares by venue, then
 * changes to the holding, then changes to its agg.
 */
import { entryCents, holdingPnl, pnlNote } from './holding';
import { testHolding } from './testHolding';

const reason = (code: string) => `(${code})`;

test.each([
  ['a total of the server', { kalshi: 3 }, { totalPnlUsd: 12.5 }, {}, 12.5, 'Trading P&L'],
  ['a total after the sale', { kalshi: 0 }, { totalPnlUsd: 12.5 }, {}, 12.5, 'Realized P&L'],
  ['no total yet', { kalshi: 3 }, {}, { unrealizedPnlUsd: -4 }, -4, 'Unrealized P&L'],
  ['nothing held', { kalshi: 0 }, {}, { realizedPnlUsd: 2 }, 2, 'Realized P&L'],
  [
    'an estimated value',
    { kalshi: 3 },
    { valuationEstimated: true },
    { unrealizedPnlUsd: -4 },
    -4,
    'Est. unrealized P&L',
  ],
  ['no figure', { kalshi: 0 }, {}, {}, null, null],
])('the figure with %s', (_, venues, agg, change, pnl, label) => {
  // The holding carries its own copy of the total, and holdingPnl uses it as the server's only
  // when agg has one too.
  const total = 'totalPnlUsd' in agg ? { totalPnlUsd: agg.totalPnlUsd } : {};
  expect(holdingPnl(testHolding(venues, { ...total, ...change }, agg), reason)).toMatchObject({
    pnl,
    label,
  });
});

test('the notes say why a figure is missing or partial', () => {
  // The basis is trade_principal, yet no note on fills appears, because that one needs a figure to
  // explain.
  const part = testHolding(
    { kalshi: 3 },
    { venueMetricsUnavailable: true, currentValueUsd: null, unrealizedPnlUsd: null },
    { pnlReason: 'GAP', pnlBasis: 'trade_principal' },
  );
  expect(holdingPnl(part, reason).note).toBe(
    'Value and P&L for this venue are unavailable. Portfolio totals include all venues. (GAP)',
  );
});

test('a position at several venues tells both halves of its profit', () => {
  const total = { totalPnlUsd: -2.08 };
  const noteOf = (change: object) =>
    pnlNote(
      testHolding(
        { kalshi: 3 },
        { ...total, unrealizedPnlUsd: 1, ...change },
        { ...total, winner: true, pnlBasis: 'trade_principal' },
      ),
      reason,
    );
  expect(noteOf({})).toBe('Based on recorded fills; fees may be missing.');
  // Earlier sales are the total less what is held: -2.08 - 1 = -3.08. In the next case both are
  // -2.08, and a difference under half a cent leaves the note empty.
  expect(noteOf({ venueLegs: [] })).toBe('+$1.00 held · -$3.08 earlier sales');
  expect(noteOf({ venueLegs: [], unrealizedPnlUsd: -2.08 })).toBe('');
});

// Whole cents would turn 0.002 into 0 and 0.999 into 100, so these keep a decimal.
test.each([
  [0.002, '0.2¢'],
  [0.4567, '46¢'],
  [0.999, '99.9¢'],
  [1, '100¢'],
  [null, null],
])('an entry of %p reads as %p', (avgEntryPrice, text) =>
  expect(entryCents(testHolding({ kalshi: 3 }, { avgEntryPrice }))).toBe(text),
);

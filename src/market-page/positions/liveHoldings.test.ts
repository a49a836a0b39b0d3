/*
 * Checks how a position's value and gains are recalculated at another price, and when it is left
 * alone. The test holding of 40 shares starts out worth 20, so a price of 0.3 makes it worth 12
 * and lowers its gains by 8.
 */
import { holdingPnl } from '../../markets/holding';
import { testHolding } from '../../markets/testHolding';
import { holdingAt } from './liveHoldings';

const pnlAt = (holding: ReturnType<typeof testHolding>, price: number) =>
  holdingPnl(holdingAt(holding, price), String).pnl;

test('a position’s gain follows the price, whatever else the server counted into it', () => {
  const open = testHolding({ polymarket: 40 });
  expect(holdingAt(open, 0.3)).toMatchObject({ currentPrice: 0.3, currentValueUsd: 12 });
  expect(pnlAt(open, 0.3)).toBeCloseTo(-4);

  // Earlier sales brought 2.5, of which fees took 0.2.
  const partlySold = testHolding(
    { polymarket: 40 },
    { realizedPnlUsd: 2.5, totalPnlUsd: 6.3 },
    { totalPnlUsd: 6.3 },
  );
  // 6.3 less the drop of 8 gives -1.7; the result is the same when the realized part is unknown.
  expect(pnlAt(partlySold, 0.3)).toBeCloseTo(-1.7);
  const unsummed = { ...partlySold, realizedPnlUsd: null };
  expect(pnlAt(unsummed, 0.3)).toBeCloseTo(-1.7);

  // Without an entry price the gain is unknown, and a new price must not turn it into a number.
  const gift = testHolding({ polymarket: 40 }, { avgEntryPrice: null, unrealizedPnlUsd: null });
  expect(pnlAt(gift, 0.3)).toBeNull();
});

test('every venue’s part follows, and what has no value or no price stays as it was', () => {
  const leg = { venueMarketOutcomeId: null, entryPrice: null };
  const split = testHolding(
    { kalshi: 30, polymarket: 10 },
    {
      venueLegs: [
        { ...leg, venue: 'kalshi', shares: 30, valueUsd: 15 },
        { ...leg, venue: 'polymarket', shares: 10, valueUsd: null },
      ],
    },
  );
  const legs = holdingAt(split, 0.2).venueLegs?.map(({ valueUsd }) => valueUsd);
  // The first leg becomes 30 × 0.2 = 6, while the leg without a value stays null.
  expect(legs).toEqual([6, null]);
  // toBe asks for the same object, not an equal copy.
  expect(holdingAt(split, undefined)).toBe(split);
  const unpriced = testHolding({ kalshi: 30 }, { currentValueUsd: null });
  expect(holdingAt(unpriced, 0.2)).toBe(unpriced);
});

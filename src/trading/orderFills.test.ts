/*
 * Checks how an order's fills become prices, a dollar value, a remainder and a route by venue. The
 * orders are built so that size, cost and fills agree, and single fields are then changed to show
 * that disagreeing figures give null and not a guess.
 */
import type { AggOrder } from '../server/records/trading';
import { executionPrice, orderFillValue } from './orderFills';
import {
  hasSmallTerminalRemainder,
  partialBuyRemainder,
  partialBuyUnfilledShares,
  partialSellReason,
  partialSellRemainder,
  partialSellRemainderNote,
} from './partialFills';
import { filledRoute } from './routeOfFills';
import { micros, testFill, testOrder } from './testOrder';

test('prices are above 0 and at most 1, with no more decimals than asked for', () => {
  const prices = ['0.5', '1', '1.000', '0', '1.01', '-0.5', '.5', '0.1234567', '1.'].map((text) =>
    executionPrice(text),
  );
  // Prices come back as whole millionths, so '0.5' is 500_000n. '.5' and '1.' fail for their form,
  // and '0.1234567' for its seventh decimal, which the next check allows.
  expect(prices).toEqual([500_000n, 1_000_000n, 1_000_000n, null, null, null, null, null, null]);
  expect(executionPrice('0.1234567', 7)).toBe(1_234_567n);
});

/**
 * Takes the recorded cost away, so that the value has to come from the amounts or fills.
 */
const noCost = { costAtomic: null };
test.each<[string, Partial<AggOrder>, number | null]>([
  ['the recorded cost', {}, 6.4],
  ['what a buy spent, where no cost is recorded', noCost, 6.4],
  [
    'shares at their price for a sale',
    { ...noCost, side: 'sell', fills: [testFill('kalshi', 10, 0.25)] },
    2.5,
  ],
  ['nothing for an order that never went out', { stateReason: 'AGG_NOT_SENT' }, null],
  ['nothing where fills and size differ', { ...noCost, filledSizeAtomic: micros(9) }, null],
  [
    'nothing where a venue order is listed twice',
    {
      ...noCost,
      filledSizeAtomic: micros(2),
      fills: [testFill('kalshi', 1, 0.5), testFill('kalshi', 1, 0.5)],
    },
    null,
  ],
])('an order is worth %s', (_case, change, value) => {
  expect(orderFillValue(testOrder(change))).toBe(value);
});

/** Spent all but `left` dollars of ten. */
function shortBuy(left: number): AggOrder {
  // At a price of 0.5 the shares are twice the dollars: with 4 left, 6 were spent on 12 of the 20
  // quoted shares, and 8 stay unfilled.
  const spent = 10 - left;
  return testOrder({
    state: 'partial',
    requestedAmountAtomic: micros(10),
    filledSizeAtomic: micros(spent * 2),
    costAtomic: micros(spent),
    fills: [
      testFill('kalshi', spent * 2, 0.5, {
        status: 'partial_fill',
        quotedSharesRaw: micros(20),
        remainingAmountRaw: micros(left),
      }),
    ],
  });
}

test('a buy that left less than a cent is as good as done', () => {
  expect(partialBuyRemainder(shortBuy(4))).toEqual({ amountUsd: 4 });
  expect(partialBuyUnfilledShares(shortBuy(4))).toBe('8');
  // Half a cent counts as small, a full cent no longer does.
  expect([0.005, 0.01, 4].map((left) => hasSmallTerminalRemainder(shortBuy(left)))).toEqual([
    true,
    false,
    false,
  ]);
  // An order that isn't final has no remainder yet. Below, a cost of 5 contradicts the 6 that the
  // fills add up to.
  expect(partialBuyRemainder({ ...shortBuy(4), terminal: false })).toBeNull();
  expect(partialBuyRemainder({ ...shortBuy(4), costAtomic: micros(5) })).toBeNull();
});

/**
 * `reason` lands on the fill, whereas `change` is spread last and overrides fields of the order
 * itself.
 */
function shortSale(sold: number, change: Partial<AggOrder> = {}, reason?: string): AggOrder {
  return testOrder({
    side: 'sell',
    state: 'partial',
    requestedAmountAtomic: micros(100),
    filledSizeAtomic: micros(sold),
    costAtomic: micros(sold / 2),
    fills: [
      testFill('kalshi', sold, 0.5, {
        status: 'partial_fill',
        quotedSharesRaw: micros(100),
        partialFillReason: reason,
      }),
    ],
    ...change,
  });
}

test('a sale tells what is left of the position, and why', () => {
  const sale = shortSale(98, {}, 'venue_closed');
  // Of 100 shares 98 were sold, and the 2 left are worth 1 dollar at 0.5.
  expect(partialSellRemainder(sale)).toEqual({ shares: '2', estimatedValueUsd: 1 });
  expect(partialSellRemainderNote(sale)).toBe('Estimated value left in your position: $1.00.');
  expect(partialSellReason(sale)).toBe('Venue closed');
  expect(partialSellReason({ ...sale, partialFillReason: 'timeout' })).toBeNull();
  // Plain objects inherit a property named 'constructor', which must not pass for a known reason.
  expect(partialSellReason(shortSale(98, {}, 'constructor'))).toBeNull();

  // Only 0.005 shares are left here. The same remainder isn't waved through once the fill or the
  // order gives a reason.
  expect(hasSmallTerminalRemainder(shortSale(99.995))).toBe(true);
  expect(hasSmallTerminalRemainder(shortSale(99.995, {}, 'timeout'))).toBe(false);
  expect(hasSmallTerminalRemainder(shortSale(99.995, { stateReason: 'X' }))).toBe(false);

  const limit = { orderType: 'limit', unfilledSizeAtomic: micros(60) };
  expect(partialSellRemainderNote(shortSale(40, limit))).toBe(
    '60.00 shares from this order weren’t sold.',
  );
});

test('a route begins with its largest part, and one venue is no route', () => {
  // The smaller fill is listed first to prove the sorting: 3 of 4 shares make 0.75, and 3 at 0.4
  // cost 1.2.
  const split = testOrder({
    filledSizeAtomic: micros(4),
    fills: [testFill('kalshi', 1, 0.5), testFill('polymarket', 3, 0.4)],
  });
  expect(filledRoute(split)).toMatchObject([
    { name: 'Polymarket', part: 0.75, costUsd: 1.2 },
    { name: 'Kalshi', part: 0.25, avgPrice: 0.5 },
  ]);
  const twice = [testFill('kalshi', 1, 0.5), testFill('kalshi', 3, 0.4)];
  expect(filledRoute({ ...split, fills: twice })).toBeNull();
  // The fills sum to 4, so a filled size of 5 gives no route.
  expect(filledRoute({ ...split, filledSizeAtomic: micros(5) })).toBeNull();
});

/*
 * Follows positions from a made-up server snapshot to what the portfolio shows of them. Most tests
 * build a snapshot with the testInsights helpers, turn it into data through aggInsightsData and
 * compare what rowsOf, carryLostMarks or emptyListOf make of it; closed histories and share cards
 * start from a holding of aggHoldings instead. Times are counted from the fixed NOW, so the
 * results don't depend on the day the tests run.
 */
import { aggHoldings } from '../markets/holding';
import { pnlShareCard } from '../people/share/pnlShareCard';
import type { AggPosition, InsightsOrder } from '../server/records/insights';
import { positionOffer } from '../trading/heldPosition';
import { buildClosedPositionHistory } from './closedPositionHistory';
import { aggInsightsData, type InsightsData } from './insightsData';
import { carryLostMarks, LOST_MARK_CARRY_MS } from './lostMarks';
import { emptyListOf, receiptReadyIds, rowsOf } from './positionLists';
import { iso, NOW, testOrder, testPosition, testSnapshot } from './testInsights';

/**
 * With closedHistory left null, the sales of closed positions count as not read yet, which is why
 * a closed row below says that its trades are loading.
 */
const dataOf = (snapshot = testSnapshot(), closedHistory: InsightsData['closedHistory'] = null) =>
  aggInsightsData(snapshot, {
    now: NOW,
    readAt: NOW,
    userId: 'ann',
    accountRestricted: false,
    closedHistory,
  });

const asked = {
  period: 'lifetime',
  loading: false,
  failed: false,
  soldTitles: new Map<string, string>(),
} as const;

/**
 * Throws when aggHoldings returns nothing, so that a dropped position fails here and the tests get
 * a holding that is certainly defined.
 */
const holdingOf = (change: Partial<AggPosition>) => {
  const [holding] = aggHoldings({ positions: [testPosition(change)] });
  if (!holding) throw new Error('no holding');
  return holding;
};

test('what is settled is closed, also before it is paid, and keeps its payout', () => {
  const [leg] = testPosition().venues;
  // At two decimals 0.004 shares would read as 0.00, yet such a remainder still has to be listed
  // as open.
  const rest = { shares: 0.004, venues: leg ? [{ ...leg, venue: 'polymarket', size: 0.004 }] : [] };
  // Counts the rows of the open list first and of the closed list second, so [1, 0] means open and
  // nowhere else. A list that comes back null would give undefined and fail the comparison.
  const listed = (change: Partial<AggPosition>) => {
    const data = dataOf(testSnapshot({ positions: [testPosition(change)] }));
    return (['open', 'closed'] as const).map(
      (filter) => rowsOf(data, { ...asked, filter })?.length,
    );
  };
  expect(listed(rest)).toEqual([1, 0]);
  // Being eligible for a payout doesn't close a position by itself; the next case adds `settled`,
  // and that moves it.
  expect(listed({ payoutEligible: true })).toEqual([1, 0]);
  expect(listed({ settled: true, payoutEligible: true })).toEqual([0, 1]);
  expect(listed({ status: 'closed' })).toEqual([0, 1]);

  const won = { winner: true, settled: true } as const;
  // The venue's name doubles as the outcome id, so the two legs differ although they share a
  // market. Their sizes of 5 and 5 add up to the 10 shares of the test position.
  const venues = ['polymarket', 'kalshi'].map((venue) => ({
    venue,
    venueMarketId: 'market',
    venueMarketOutcomeId: venue,
    size: 5,
  }));
  // Pairs the first venue of each action with the kind of offer made for it. `change` is spread
  // last and can therefore take back `settled`, in which case the row has to be looked up in the
  // open list.
  const offers = (change: Partial<AggPosition>) => {
    const position = testPosition({ ...won, venues, payoutEligible: true, ...change });
    const data = dataOf(testSnapshot({ positions: [position] }));
    const filter = position.settled ? 'closed' : 'open';
    const [row] = rowsOf(data, { ...asked, filter }) ?? [];
    return row?.actions?.map((part) => [part.venues[0]?.venue, positionOffer(part).kind]);
  };
  const claims = [
    ['polymarket', 'claim'],
    ['kalshi', 'claim'],
  ];
  expect(offers({ status: 'closed' })).toEqual(claims);
  expect(offers({})).toEqual(claims);
  // One venue has its result, and the other still trades.
  const sales = [
    ['polymarket', 'venues'],
    ['kalshi', 'venues'],
  ];
  // The order counts as well: both claims come first and both sales after them, four actions for
  // one row of two venues.
  expect(offers({ settled: false })).toEqual([...claims, ...sales]);
});

describe('a position whose order book has emptied', () => {
  // Only price and value are gone. The shares stay at 10 as in the default position, so it still
  // passes for the same holding as in the earlier read.
  const lost = testPosition({
    bookQuality: 'empty',
    currentPrice: null,
    valueUsd: null,
    unrealizedPnlUsd: null,
  });
  const later = (ms: number) => testSnapshot({ observedAt: iso(NOW + ms), positions: [lost] });
  // Passed as the time of the last trade, it lies before every read, so no trade can be what drops
  // the price.
  const never = Number.NEGATIVE_INFINITY;

  test('keeps its last price for half an hour, however often it is read', () => {
    // One millisecond before the limit the earlier value of 5 is still carried over, marked as an
    // estimate.
    const [once] = carryLostMarks(dataOf(), later(LOST_MARK_CARRY_MS - 1), never);
    expect(once).toMatchObject({ valueUsd: 5, valuationEstimated: true });
    // The carried position now serves as the earlier read. Just 2 ms lie between this read and the
    // next, so an age counted anew from each read would keep the value; counted from the last real
    // price it is one past the limit, and the value has to be null.
    const again = dataOf(
      testSnapshot({
        observedAt: iso(NOW + LOST_MARK_CARRY_MS - 1),
        positions: once ? [once] : [],
      }),
    );
    const [twice] = carryLostMarks(again, later(LOST_MARK_CARRY_MS + 1), never);
    expect(twice?.valueUsd).toBeNull();
  });

  test('loses it with a trade, or when the holding is another', () => {
    const next = later(1000);
    // `toBe` asks for the very same array, not an equal one: where nothing is carried, the
    // positions come back untouched. A trade at the exact time of the earlier read is enough for
    // that.
    expect(carryLostMarks(dataOf(), next, NOW)).toBe(next.positions);
    // With 11 shares instead of 10 the old value no longer describes the holding.
    const grown = { ...next, positions: [{ ...lost, shares: 11 }] };
    expect(carryLostMarks(dataOf(), grown, never)).toBe(grown.positions);
  });
});

/**
 * Amounts are in millionths of a dollar: 7000000 is the $7 received. The default order cost $4,
 * which leaves the profit of 3.
 */
const sale = testOrder({
  id: 'sale',
  side: 'sell',
  costRaw: '7000000',
  realizedPnlUsd: 3,
  pnlBasis: 'trade_principal',
});

// Each row names the outcome, the orders and the fields to compare; other fields are ignored. The
// same sale listed twice counts once, giving $7 and two matched orders, but two versions of one id
// that differ in `updatedAt` are a conflict. A sale that also appears under another position is
// left out of the matches, so just the purchase remains.
test.each<[string, InsightsOrder[], object]>([
  [
    'what its sales brought',
    [testOrder(), sale, sale],
    { purchaseUsd: 4, saleUsd: 7, realizedPnlUsd: 3, pnlSource: 'sales', matchedOrderCount: 2 },
  ],
  [
    'no profit where its records contradict each other',
    [testOrder(), sale, { ...sale, updatedAt: iso(NOW) }],
    { realizedPnlUsd: null, partial: true, pnlReason: 'TRADE_HISTORY_CONFLICT' },
  ],
  [
    'no profit from a sale that another position claims too',
    [{ ...sale, positionId: 'other' }, testOrder(), sale],
    { realizedPnlUsd: null, matchedOrderCount: 1, pnlReason: 'TRADE_HISTORY_CONFLICT' },
  ],
  [
    'no profit while an order is open',
    [testOrder(), sale, testOrder({ id: 'open', status: 'open', sharesRaw: null })],
    { realizedPnlUsd: null, pnlReason: 'TRADE_FILL_PENDING' },
  ],
  [
    'no profit without the cost of what was sold',
    [testOrder(), { ...sale, realizedPnlUsd: null }],
    { realizedPnlUsd: null, partial: false, pnlReason: 'TRADE_COST_BASIS_UNAVAILABLE' },
  ],
  [
    'nothing of an order that never filled',
    [
      testOrder(),
      sale,
      testOrder({
        id: 'void',
        status: 'cancelled',
        sharesRaw: null,
        costRaw: null,
        pnlReason: 'NO_RECORDED_FILL',
      }),
    ],
    { realizedPnlUsd: 3, partial: false, matchedOrderCount: 2 },
  ],
])('a closed position tells %s', (_, orders, expected) => {
  // The holding brings no profit of its own, so what is expected has to come from the orders.
  const closed = holdingOf({ status: 'closed', shares: 0 });
  // The history is passed as complete, so a `partial: true` in the table stems from the records
  // themselves.
  expect(buildClosedPositionHistory(closed, orders, { complete: true })).toMatchObject(expected);
});

test('a closed position’s own profit counts before that of its sales', () => {
  const closed = holdingOf({ status: 'closed', realizedPnlUsd: 9, pnlBasis: 'trade_principal' });
  // Neither the missing orders nor the incomplete history takes the 9 away; they merely mark the
  // result as partial.
  expect(buildClosedPositionHistory(closed, [], { complete: false })).toMatchObject({
    realizedPnlUsd: 9,
    pnlSource: 'position',
    partial: true,
    pnlReason: null,
  });
});

test('rows of the lists', () => {
  const venues = ['polymarket', 'kalshi'].map((venue) => ({
    venue,
    venueMarketId: 'market',
    venueMarketOutcomeId: venue,
    size: 5,
  }));
  // The total of 2.20 splits into 1.20 from earlier sales and 1.00 on what is still held, as the
  // note of the row spells out.
  const split = testPosition({ venues, totalPnlUsd: 2.2, realizedPnlUsd: 1.2 });
  const over = testPosition({ id: 'over', status: 'closed', shares: 0 });
  const pending = testOrder({ id: 'pending', status: 'partial_open', sharesRaw: null });
  const data = dataOf(testSnapshot({ positions: [split, over], orders: [testOrder(), pending] }));
  // The row's `orderId` is the order's `journalOrderId`, "trade", and not its own id, "order". The
  // entry of 40¢ is the average price of 0.4.
  expect(rowsOf(data, { ...asked, filter: 'open' })).toMatchObject([
    {
      side: 'Yes · 10.00 shares · 40¢ entry',
      pnl: '+$2.20',
      pnlNote: '+$1.00 held · +$1.20 earlier sales',
      venue: 'Polymarket + Kalshi',
      orderId: 'trade',
    },
  ]);
  expect(rowsOf(data, { ...asked, filter: 'closed' })).toMatchObject([
    { side: 'Yes · Closed', pnlNote: 'Loading recorded trades…' },
  ]);
  const paid = testPosition({ id: 'position', status: 'closed', shares: 0, winner: true });
  // The sale covers 4000000 of the 10000000 units bought. The rest of this winning position ended
  // without a sale, hence the note that payouts may be separate.
  const orders = [testOrder(), { ...sale, sharesRaw: '4000000' }];
  const closedHistory = { orders, coverage: { complete: true } };
  const ended = { ...dataOf(testSnapshot({ positions: [paid] })), closedHistory };
  expect(rowsOf(ended, { ...asked, filter: 'closed' })?.[0]?.pnlNote).toBe(
    'Based on recorded fills; fees may be missing. Settlement payouts may be separate.',
  );
  const [order] = rowsOf(data, { ...asked, filter: 'pending' }) ?? [];
  expect(order).toMatchObject({ pnl: 'partial open', pnlNeutral: true });
  // The pending order has a `journalOrderId` too, but its row must not pass it on.
  expect(order).not.toHaveProperty('orderId');
  // A lifetime snapshot can't answer for seven days: the result is null, which is different from
  // an empty list.
  expect(rowsOf(data, { ...asked, filter: 'orders', period: '7d' })).toBeNull();
});

test('a trade has its receipt once all of its orders have ended', () => {
  // It has an id of its own but shares the `journalOrderId` "trade" with the filled order, so one
  // open order holds back the receipt of the whole trade.
  const open = testOrder({ id: 'other', status: 'open' });
  expect(receiptReadyIds(testSnapshot()).has('trade')).toBe(true);
  expect(receiptReadyIds(testSnapshot({ orders: [testOrder(), open] })).size).toBe(0);
});

test('an empty list says whether it is known to be empty', () => {
  const complete = { complete: true };
  // Just the orders are incomplete, so the title has to follow the coverage of the list that is
  // asked for.
  const coverage = { positions: complete, orders: { complete: false }, balances: complete };
  const cut = dataOf(testSnapshot({ coverage }));
  expect(emptyListOf(cut, 'pending', 'lifetime').title).toBe('Orders could not be fully loaded');
  expect(emptyListOf(dataOf(), 'orders', '30d').title).toBe('No orders in the past 30D');
});

// From a thousand dollars on, the big figure has one decimal while `pnlPct`, which holds dollars
// here, keeps two. A loss of 0.004 rounds to zero, loses its minus and counts as positive. The
// exit of $0.50 is the current price.
test.each([
  [-1234.56, { pnlBig: '−$1234.6', pnlPct: '−$1234.56', positive: false }],
  [-0.004, { pnlBig: '$0.00', positive: true }],
  [12, { pnlBig: '+$12.00', exit: '$0.50' }],
])('the share card of %d dollars', (totalPnlUsd, expected) => {
  const holding = holdingOf({ totalPnlUsd });
  expect(pnlShareCard(holding, { handle: 'ann' }, null, NOW)).toMatchObject(expected);
  // A value that is merely estimated gets no card at all, whatever the amount.
  const estimated = holdingOf({ totalPnlUsd, valuationEstimated: true });
  expect(pnlShareCard(estimated, { handle: 'ann' }, null, NOW)).toBeNull();
});

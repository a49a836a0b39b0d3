/*
 * Checks that a position change is told only where snapshots before and after a buy leave no other
 * explanation. The fixtures describe one story: 10 shares held at $0.40, then 5 bought at $0.46,
 * giving 15 at $0.42. The table of failures then breaks one part of that story at a time.
 */
import type { AggPosition, InsightsOrder, InsightsSnapshot } from '../server/records/insights';
import type { AggOrder } from '../server/records/trading';
import { positionUpdate } from './positionUpdate';
import { micros, testFill, testOrder } from './testOrder';

const USER = 'user';
const buy = (change: Partial<AggOrder> = {}) =>
  testOrder({ filledSizeAtomic: micros(5), fills: [testFill('kalshi', 5, 0.46)], ...change });

/**
 * A trade row as a snapshot lists it. A null journalOrderId means that it isn't tied to the order
 * under test.
 */
const traded = (id: string, shares: number, journalOrderId: string | null) =>
  ({
    id,
    journalOrderId,
    side: 'buy',
    venue: 'kalshi',
    sharesRaw: micros(shares),
    positionId: 'position',
  }) as InsightsOrder;

/**
 * Has the same id, venue and size as the fill in buy, which is what lets the two be matched.
 */
const OWN = traded('kalshi-order', 5, 'order');

function snapshot(
  time: string,
  shares: number,
  averageEntryPrice: number,
  orders: InsightsOrder[],
  change: Partial<AggPosition> = {},
): InsightsSnapshot {
  const position = { id: 'position', status: 'active', shares, averageEntryPrice, ...change };
  return {
    source: 'agg',
    userId: USER,
    timeframe: 'lifetime',
    observedAt: `2026-01-05T${time}:00.000Z`,
    coverage: { positions: { complete: true }, orders: { complete: true } },
    positions: [position],
    orders,
  } as unknown as InsightsSnapshot;
}

const FIRST = traded('first', 10, null);
/**
 * Invested goes from 10 × 0.40 = $4.00 to 15 × 0.42 = $6.30, and the $2.30 between them is 5 ×
 * 0.46.
 */
const before = snapshot('11:00', 10, 0.4, [FIRST]);
const after = snapshot('12:01', 15, 0.42, [FIRST, OWN]);

test('a buy that grew a position tells it before and after', () => {
  // Observed earlier than the order began, yet it already lists the order's own trade, so it must
  // be passed over in favour of the one before it.
  const seenAfter = snapshot('11:30', 15, 0.42, [FIRST, OWN]);
  expect(positionUpdate(buy(), [before, seenAfter], after, USER)).toEqual({
    added: '$2.30',
    payoutShares: 15,
    before: { shares: '10.00', avgPrice: '$0.40', invested: '$4.00' },
    after: { shares: '15.00', avgPrice: '$0.42', invested: '$6.30' },
  });
});

// Some cases sit right at a limit: 0.005 shares is below the least holding of 0.01, and a snapshot
// from 12:00 isn't strictly earlier than the order. The stray trade of 0.001 leaves the position's
// figures untouched, so only the comparison of trade ids can catch it.
test.each<[string, AggOrder, InsightsSnapshot[], InsightsSnapshot | null]>([
  ['there was none before', buy(), [snapshot('11:00', 0.005, 0.4, [FIRST])], after],
  ['nothing was read before', buy(), [], after],
  ['nothing was read after', buy(), [before], null],
  ['it was read only after the order began', buy(), [snapshot('12:00', 10, 0.4, [FIRST])], after],
  [
    'something else was traded meanwhile',
    buy(),
    [before],
    snapshot('12:01', 15, 0.42, [FIRST, OWN, traded('other', 0.001, null)]),
  ],
  [
    'a fill says something else',
    buy({ fills: [testFill('polymarket', 5, 0.46)] }),
    [before],
    after,
  ],
  ['the order is still open', buy({ terminal: false }), [before], after],
  [
    'its cost is unknown',
    buy(),
    [before],
    snapshot('12:01', 15, 0.42, [FIRST, OWN], { costBasisUnknown: true }),
  ],
])('no position is told where %s', (_case, order, earlier, current) => {
  expect(positionUpdate(order, earlier, current, USER)).toBeNull();
});

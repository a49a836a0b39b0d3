/*
 * Measures what it costs to turn an account's raw records into the rows of Insights, as a multiple
 * of the cost of copying those records. One snapshot is built when the module loads. A JSON copy
 * of it is both the yardstick and the input of prepare, which validates it, aggregates it and
 * joins the orders to the holdings. Dividing two times from one run keeps most of the machine's
 * speed out of the result.
 */
import { venueHoldings } from '../src/markets/venueHoldings';
import { aggInsightsData } from '../src/portfolio/insightsData';
import { aggOrderRow, closedWithOrder, withOrder } from '../src/portfolio/positionRows';
import { NOW, testOrder, testPosition, testSnapshot } from '../src/portfolio/testInsights';
import { validateInsightsSnapshot } from '../src/server/insightsSnapshot';

/**
 * ORDERS has to stay a multiple of POSITIONS: prepare expects 3,000 / 500 = 6 matched orders for a
 * closed row. The name in insightsBench spells both numbers out and has to change with them.
 */
const POSITIONS = 500;
const ORDERS = 3_000;
const ROUNDS = 30;

/** Every position is held at two venues, and was bought in parts. */
const account = testSnapshot({
  positions: Array.from({ length: POSITIONS }, (_, at) =>
    testPosition({
      id: `position-${at}`,
      shares: 60,
      venues: ['kalshi', 'polymarket'].map((venue) => ({
        venue,
        venueMarketId: 'market',
        venueMarketOutcomeId: `${venue}-${at}`,
        size: 30,
      })),
    }),
  ),
  orders: Array.from({ length: ORDERS }, (_, at) =>
    testOrder({
      id: `order-${at}`,
      journalOrderId: `trade-${at}`,
      positionId: `position-${at % POSITIONS}`,
      venue: at < ORDERS / 2 ? 'kalshi' : 'polymarket',
    }),
  ),
});

const copy = (): typeof account => JSON.parse(JSON.stringify(account));

/** Everything that the lists of Insights show, from the records as they come. */
function prepare(snapshot: typeof account): number {
  validateInsightsSnapshot(snapshot, NOW);
  const { orders, coverage } = snapshot;
  const closedHistory = { orders, coverage: coverage.orders };
  const read = { now: NOW, readAt: NOW, userId: 'ann', accountRestricted: false, closedHistory };
  const data = aggInsightsData(snapshot, read);
  const context = { data, receiptReady: new Set<string>(), loading: false, failed: false };
  const open = venueHoldings(data.positions, orders).map((holding) => withOrder(holding, context));
  const closed = data.positions.map((holding) => closedWithOrder(holding, context));
  const told = [
    ...open.map(({ venueLegs }) => venueLegs?.every(({ entryPrice }) => entryPrice === 0.4)),
    ...closed.map(({ closedHistory }) => closedHistory?.matchedOrderCount === ORDERS / POSITIONS),
  ];
  // A row that fails its check drops out of the sum instead of throwing here. With nothing lost,
  // 500 open + 500 closed + 3,000 order rows make the 4,000 that insightsBench demands.
  return told.filter(Boolean).length + orders.map((order) => aggOrderRow(order, context)).length;
}

function timed(run: () => unknown): number {
  const start = performance.now();
  run();
  return performance.now() - start;
}

export function insightsBench(): { name: string; value: number; limit: number } {
  // The fastest round counts, as pauses can only make a run slower.
  let [copied, prepared] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < ROUNDS; round++) {
    copied = Math.min(copied, timed(copy));
    // Copied outside the timing, and anew for each round, so nothing remembered about an earlier
    // round's objects can speed this one up.
    const snapshot = copy();
    prepared = Math.min(
      prepared,
      timed(() => {
        if (prepare(snapshot) !== 2 * POSITIONS + ORDERS) throw new Error('Insights lost rows.');
      }),
    );
  }
  return {
    name: 'preparing Insights for 500 positions and 3,000 orders, against copying the records',
    value: prepared / copied,
    limit: 12,
  };
}

import { groupBy } from '../lib/groupBy';
import type { Holding } from '../markets/holding';
import { venueHoldings } from '../markets/venueHoldings';
import { isCompleteStatus } from '../server/insightsBundle';
import type { InsightsSnapshot, InsightsTimeframe } from '../server/records/insights';
import { isUnsellableRest } from '../trading/heldPosition';
import type { InsightsData } from './insightsData';
import { legacyPendingRows, legacySoldRows } from './legacyRows';
import { periodDataOf, periodLabelOf } from './period';
import {
  aggOrderRow,
  closedWithOrder,
  type PositionRow,
  type RowContext,
  withOrder,
} from './positionRows';

export type PositionFilter = 'open' | 'pending' | 'closed' | 'orders';

const FILTERS: readonly { key: PositionFilter; label: string }[] = [
  { key: 'open', label: 'Open' },
  { key: 'pending', label: 'Pending' },
  { key: 'closed', label: 'Closed' },
];

export const filtersFor = (data: InsightsData | null) =>
  data?.agg ? [...FILTERS, { key: 'orders', label: 'Orders' } as const] : FILTERS;

export const isOpen = ({ agg, currentSharesBalance }: Holding): boolean =>
  agg?.status === 'active' &&
  agg.settled !== true &&
  (currentSharesBalance ?? 0) > 0 &&
  !isUnsellableRest(agg);

/** Won, and the money isn't there yet. */
function isOwed({ agg, currentSharesBalance }: Holding): boolean {
  if (!agg || (currentSharesBalance ?? 0) <= 0 || agg.redeemStatus === 'redeemed') return false;
  return agg.payoutEligible || (agg.winner === true && agg.redeemStatus === 'pending');
}

const isClosed = (holding: Holding): boolean => {
  const { agg } = holding;
  if (!agg || isOwed(holding)) return false;
  return agg.status === 'closed' || agg.settled === true || isUnsellableRest(agg);
};

type Opened = { agg: InsightsSnapshot | null; open: Holding[] };
const opened = new WeakMap<readonly Holding[], Opened>();

/**
 * What is owed comes first: it counts as held until it is paid out. Several parts of the screen
 * ask, and again with news that change neither positions nor orders.
 */
export function openHoldings(data: InsightsData | null): Holding[] {
  if (!data) return [];
  const { positions, agg } = data;
  const known = opened.get(positions);
  if (known?.agg === agg) return known.open;
  const owed = positions.filter(isOwed);
  const others = positions.filter((holding) => isOpen(holding) && !isOwed(holding));
  const open = [...owed, ...others].flatMap((holding) =>
    // The venues of a closed position would each count as one.
    holding.agg?.status === 'closed' ? holding : venueHoldings([holding], agg?.orders),
  );
  opened.set(positions, { agg, open });
  return open;
}

/** The trades whose receipt can be shown: one order still under way keeps its trade out. */
export function receiptReadyIds(agg: InsightsSnapshot | null | undefined): Set<string> {
  const ready = new Set<string>();
  if (!agg?.coverage.orders.complete) return ready;
  for (const [id, orders] of groupBy(agg.orders, ({ journalOrderId }) => journalOrderId)) {
    const hasEnded = orders.every(({ status }) => isCompleteStatus(status) || status === 'settled');
    if (id !== null && hasEnded) ready.add(id);
  }
  return ready;
}

type Asked = {
  filter: PositionFilter;
  period: InsightsTimeframe;
  loading: boolean;
  failed: boolean;
  soldTitles: ReadonlyMap<string, string>;
};

/** The cards of a list; null while it isn't known. */
export function rowsOf(
  data: InsightsData | null,
  { filter, period, loading, failed, soldTitles }: Asked,
): PositionRow[] | null {
  if (!data) return null;
  const context: RowContext = { data, receiptReady: receiptReadyIds(data.agg), loading, failed };
  if (filter === 'open') {
    return openHoldings(data).map((holding) => withOrder(holding, context));
  }
  if (filter === 'closed') {
    const closed = data.positions.filter(isClosed);
    return [
      ...closed.map((holding) => closedWithOrder(holding, context)),
      ...legacySoldRows(data.orders, soldTitles),
    ];
  }
  if (!data.agg) return legacyPendingRows(data.orders);
  const orders = periodDataOf(data, period)?.agg?.orders;
  if (!orders) return null;
  const listed =
    filter === 'orders' ? orders : orders.filter(({ status }) => !isCompleteStatus(status));
  return listed
    .map((order) => ({ order, at: Date.parse(order.createdAt) }))
    .sort((a, b) => b.at - a.at)
    .map(({ order }) => aggOrderRow(order, context));
}

export type EmptyList = { title: string; text?: string; offersFunds?: boolean };

const AS_YOU_TRADE = 'Your positions and orders appear here as you trade.';
const TRY_AGAIN = 'Pull to refresh to try again.';

const EMPTY: Readonly<Record<PositionFilter, EmptyList>> = {
  open: { title: 'No open positions', text: AS_YOU_TRADE },
  pending: { title: 'No open orders' },
  closed: { title: 'No closed positions', text: AS_YOU_TRADE },
  orders: { title: 'No order history', text: AS_YOU_TRADE },
};

export function emptyListOf(
  data: InsightsData,
  filter: PositionFilter,
  period: InsightsTimeframe,
): EmptyList {
  const listsOrders = filter === 'pending' || filter === 'orders';
  if (data.legacyPositionsUnavailable && !listsOrders) {
    return data.accountRestricted
      ? {
          title: 'Older positions aren’t shown here',
          text: 'Your account is waiting to be switched on, so there is nothing to add yet. Positions from before the move aren’t shown in this version. Contact support if you hold funds or positions there.',
        }
      : {
          title: 'Nothing here yet',
          text: 'Add funds to activate your account. Positions and orders show up here once you trade.',
          offersFunds: true,
        };
  }
  if (listsOrders && !data.ordersAvailable) {
    return { title: 'Orders could not be fully loaded', text: TRY_AGAIN };
  }
  if (filter === 'orders' && period !== 'lifetime') {
    return { title: `No orders in the past ${periodLabelOf(period)}` };
  }
  if (filter !== 'orders' && data.agg && !data.agg.coverage.positions.complete) {
    return { title: 'Positions could not be fully loaded', text: TRY_AGAIN };
  }
  return EMPTY[filter];
}

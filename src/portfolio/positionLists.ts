/*
 * Picks the rows for the chosen filter and the words for when there are none. Open and closed
 * lists come from the positions, whatever the period; pending and orders come from the orders of
 * the chosen period, or from legacy orders where there is no agg snapshot. rowsOf makes one
 * context, with the trades whose receipts are ready, and hands it to the row builders. It returns
 * null for a list that isn't known, so an empty array means known and empty, the case that
 * emptyListOf puts into words.
 */
import { groupBy } from '../lib/groupBy';
import type { Holding } from '../markets/holding';
import { venueHoldings } from '../markets/venueHoldings';
import { isCompleteStatus } from '../server/insightsBundle';
import type { InsightsSnapshot, InsightsTimeframe } from '../server/records/insights';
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

/**
 * Settled counts as closed even while the status is still active. isOpen asks this first, so a
 * holding can't be in both lists.
 */
const isClosed = ({ agg }: Holding): boolean => agg?.status === 'closed' || agg?.settled === true;

/**
 * An unknown balance counts as zero. An active, unsettled holding without shares is therefore in
 * neither list.
 */
export const isOpen = (holding: Holding): boolean =>
  holding.agg?.status === 'active' && !isClosed(holding) && (holding.currentSharesBalance ?? 0) > 0;

export const openHoldings = (data: InsightsData | null): Holding[] =>
  venueHoldings(data?.positions.filter(isOpen) ?? [], data?.agg?.orders);

/** The trades whose receipt can be shown: one order still under way keeps its trade out. */
export function receiptReadyIds(agg: InsightsSnapshot | null | undefined): Set<string> {
  const ready = new Set<string>();
  // With orders missing from the snapshot, one of them could still be under way, so no trade is
  // called ready.
  if (!agg?.coverage.orders.complete) return ready;
  for (const [id, orders] of groupBy(agg.orders, ({ journalOrderId }) => journalOrderId)) {
    const hasEnded = orders.every(({ status }) => isCompleteStatus(status) || status === 'settled');
    // Orders without a trade form a group under null, which is left out. A trade with one settled
    // and one pending order fails the test above.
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
  // Figures of another period may stand in while this one is read; their orders must not be listed
  // under the wrong period, so the answer is null until its own arrive.
  const orders = periodDataOf(data, period)?.agg?.orders;
  if (!orders) return null;
  // The pending list drops completed orders, and the order history keeps them.
  return orders
    .filter(({ status }) => filter === 'orders' || !isCompleteStatus(status))
    .map((order) => aggOrderRow(order, context));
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
  // The order of these tests matters: an account without its older positions gets its own
  // explanation before a failed load is blamed, and a failed load is told before the list is
  // called empty.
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
  // The period is named in capitals, as in "No orders in the past 7D"; for the lifetime the
  // general text below serves.
  if (filter === 'orders' && period !== 'lifetime') {
    return { title: `No orders in the past ${periodLabelOf(period)}` };
  }
  // Positions that were read in part can't prove that there are none, so the list asks for another
  // try.
  if (filter !== 'orders' && data.agg && !data.agg.coverage.positions.complete) {
    return { title: 'Positions could not be fully loaded', text: TRY_AGAIN };
  }
  return EMPTY[filter];
}

/*
 * Rebuilds what was bought, sold and earned on a closed position from its recorded orders. Orders
 * are matched to the position's venue markets, reduced to one per id and either counted, skipped
 * as empty or noted as a gap. The totals come next, because adding them up can reveal a gap too,
 * and the result is chosen last: the position's own figure first, then the sum of its sales, else
 * null with a reason.
 */
import { groupedOnce } from '../lib/groupBy';
import { isFigure } from '../lib/shape';
import type { Holding } from '../markets/holding';
import { ordersOf } from '../markets/venueHoldings';
import { isFinalStatus } from '../server/insightsBundle';
import type { InsightsOrder } from '../server/records/insights';
import type { ClosedTradeHistory } from './insightsData';

export type ClosedPositionHistory = {
  boughtShares: number | null;
  soldShares: number | null;
  purchaseUsd: number | null;
  saleUsd: number | null;
  realizedPnlUsd: number | null;
  /** The position's own figure, or the sum of its recorded sales. */
  pnlSource: 'position' | 'sales' | null;
  /** The recorded orders may not cover the position. */
  partial: boolean;
  estimated: boolean;
  feesMayBeMissing: boolean;
  pnlReason: string | null;
  /**
   * Counts the orders that entered the totals; those skipped as empty or as gaps are left out.
   */
  matchedOrderCount: number;
};

/**
 * The largest amount that a number still holds exactly, in millionths; the next line is the same
 * limit in dollars.
 */
const MOST_UNITS = BigInt(Number.MAX_SAFE_INTEGER);
const MOST_USD = Number.MAX_SAFE_INTEGER / 1e6;

const UNFILLED_ENDS = ['canceled', 'cancelled', 'expired', 'failed', 'rejected'];
const UNSURE = [
  'EXACT_FILL_DETAILS_UNAVAILABLE',
  'TRADE_HISTORY_CONFLICT',
  'NO_RECORDED_FILL',
  'TRADE_FILL_PENDING',
];
const CONFLICT = 'TRADE_HISTORY_CONFLICT';

/**
 * The pattern limits the length before the text is parsed, but 16 digits can still exceed the
 * limit, so the value is compared as well. Signs, decimals and values that aren't strings give
 * null, never zero.
 */
function unitsOf(raw: unknown): bigint | null {
  if (typeof raw !== 'string' || !/^\d{1,16}$/.test(raw)) return null;
  const units = BigInt(raw);
  return units <= MOST_UNITS ? units : null;
}

const isUsable = (pnl: unknown): pnl is number => isFigure(pnl) && Math.abs(pnl) <= MOST_USD;

const recordsById = groupedOnce(({ id }: InsightsOrder) => id);

/** One order may be listed more than once; its records must say the same. */
const telling = (order: InsightsOrder) =>
  JSON.stringify([
    order.positionId,
    order.venue,
    order.venueMarketId,
    order.side,
    order.status,
    order.outcome,
    order.createdAt,
    order.updatedAt,
    order.sharesRaw,
    order.costRaw,
    order.realizedPnlUsd,
    order.pnlBasis,
    order.pnlEstimated,
    order.pnlReason,
  ]);

/**
 * An order that ended without a fill has nothing to count, provided that it records no shares and
 * no cost other than zero.
 */
const isUnfilled = ({ pnlReason, status, sharesRaw, costRaw }: InsightsOrder) =>
  pnlReason === 'NO_RECORDED_FILL' &&
  UNFILLED_ENDS.includes(status) &&
  sharesRaw == null &&
  (costRaw == null || unitsOf(costRaw) === 0n);

/** Why an order can't be counted; null for one that can, "" for one that has nothing to count. */
function gapOf(order: InsightsOrder, records: readonly InsightsOrder[]): string | null {
  const { id, status, pnlReason: reason, costRaw } = order;
  // Identical copies are fine, but copies that differ in a compared field leave no way to tell
  // which is right.
  if (!id || new Set(records.map(telling)).size > 1) return CONFLICT;
  const shares = unitsOf(order.sharesRaw);
  if (shares === 0n) {
    const isUnclear = reason === 'EXACT_FILL_DETAILS_UNAVAILABLE' || reason === CONFLICT;
    // A cost that can't be read counts as paid here, since `unitsOf` gives null for it and null
    // isn't zero.
    const isPaid = costRaw != null && unitsOf(costRaw) !== 0n;
    if (!isUnclear && !isPaid) return '';
    return reason === CONFLICT ? CONFLICT : 'EXACT_FILL_DETAILS_UNAVAILABLE';
  }
  // Has to come before the next check: `NO_RECORDED_FILL` is also among the unsure reasons, so a
  // cancelled order would otherwise make the history partial.
  if (isUnfilled(order)) return '';
  if (!isFinalStatus(status) || (reason && UNSURE.includes(reason))) {
    return reason || 'TRADE_FILL_PENDING';
  }
  return shares === null ? 'EXACT_FILL_DETAILS_UNAVAILABLE' : null;
}

const newSide = () => ({ orders: 0, shares: 0n, priced: 0, cost: 0n });

/** What was bought and sold of a closed position, as far as its recorded fills can be trusted. */
export function buildClosedPositionHistory(
  { agg, venueMetricsUnavailable }: Pick<Holding, 'agg' | 'venueMetricsUnavailable'>,
  orders: readonly InsightsOrder[],
  coverage: ClosedTradeHistory['coverage'],
): ClosedPositionHistory {
  const history: ClosedPositionHistory = {
    boughtShares: null,
    soldShares: null,
    purchaseUsd: null,
    saleUsd: null,
    realizedPnlUsd: null,
    pnlSource: null,
    partial: !coverage.complete,
    estimated: false,
    feesMayBeMissing: false,
    pnlReason: coverage.complete ? null : (coverage.reason ?? 'ORDER_HISTORY_INCOMPLETE'),
    matchedOrderCount: 0,
  };
  // The first reason is kept, except that a conflict replaces whatever was noted before.
  const markGap = (reason: string) => {
    history.partial = true;
    history.pnlReason = reason === CONFLICT ? reason : (history.pnlReason ?? reason);
  };
  const parts = agg?.venues ?? [];
  if (!agg || parts.length === 0) {
    markGap('TRADE_IDENTITY_UNAVAILABLE');
    return history;
  }

  const own = ordersOf(agg, orders);
  // Without a venue and a market an order can't be matched below, so it would vanish unnoticed.
  // One with exactly zero shares loses nothing and is exempt.
  if (own.some((order) => unitsOf(order.sharesRaw) !== 0n && !(order.venue && order.venueMarketId)))
    markGap('TRADE_IDENTITY_UNAVAILABLE');

  const bought = newSide();
  const sold = newSide();
  const sales = { pnl: 0, isWhole: true, estimated: false, reason: null as string | null };
  // Venue and market must agree on the same part; a market id alone might match at another venue.
  const matching = own.filter(({ venue, venueMarketId }) =>
    parts.some((part) => part.venue === venue && part.venueMarketId === venueMarketId),
  );
  for (const id of new Set(matching.map((order) => order.id))) {
    // Copies are looked up among all the orders passed in, not just the matching ones, so that a
    // copy with another market or position is found and reported as a conflict.
    const records = recordsById(orders).get(id) ?? [];
    const [order] = records;
    if (!order) continue;
    const gap = gapOf(order, records);
    if (gap !== null) {
      if (gap) markGap(gap);
      continue;
    }
    const side = order.side === 'buy' ? bought : sold;
    side.orders++;
    // `gapOf` has already turned away orders whose shares can't be read, so the fallback to zero
    // adds nothing wrong here.
    side.shares += unitsOf(order.sharesRaw) ?? 0n;
    history.matchedOrderCount++;
    history.feesMayBeMissing = true;
    const cost = unitsOf(order.costRaw);
    // The shares still count when the cost is unknown, which is why priced orders are counted
    // apart from orders.
    if (cost === null) {
      markGap('EXACT_FILL_DETAILS_UNAVAILABLE');
    } else {
      side.priced++;
      side.cost += cost;
    }
    // Buying realizes nothing, so the result is gathered from sales alone.
    if (side === bought) continue;
    if (order.pnlBasis === 'trade_principal' && isUsable(order.realizedPnlUsd)) {
      sales.pnl += order.realizedPnlUsd;
      sales.estimated ||= order.pnlEstimated === true;
    } else {
      // One sale without a usable result rules out the sum, as it would pass for the whole; the
      // first such reason is kept.
      sales.isWhole = false;
      sales.reason ??= order.pnlReason || 'TRADE_COST_BASIS_UNAVAILABLE';
    }
  }

  // Null means that nothing was counted, which differs from a total of zero. 2,500,000 units
  // become 2.5, and a sum beyond the exact range becomes a gap instead of a rounded number.
  const totalOf = (count: number, units: bigint): number | null => {
    if (count === 0) return null;
    if (units <= MOST_UNITS) return Number(units) / 1e6;
    markGap('NUMERIC_RANGE_UNSUPPORTED');
    return null;
  };
  history.boughtShares = totalOf(bought.orders, bought.shares);
  history.soldShares = totalOf(sold.orders, sold.shares);
  history.purchaseUsd = totalOf(bought.priced, bought.cost);
  history.saleUsd = totalOf(sold.priced, sold.cost);

  const { realizedPnlUsd } = agg;
  const isTold = agg.pnlBasis === 'trade_principal' && isUsable(realizedPnlUsd);
  // The position's own result doesn't depend on the orders, so it is used even when they are
  // incomplete; `partial` then still describes the amounts.
  if (!venueMetricsUnavailable && isTold) {
    return {
      ...history,
      realizedPnlUsd,
      pnlSource: 'position',
      estimated: agg.pnlEstimated === true,
      feesMayBeMissing: true,
      pnlReason: null,
    };
  }
  // A sum needs every sale, so a single gap rules it out. Sales of 1.5 and -0.25 give 1.25.
  if (!history.partial && sold.orders > 0 && sales.isWhole && isUsable(sales.pnl)) {
    return {
      ...history,
      realizedPnlUsd: sales.pnl,
      pnlSource: 'sales',
      estimated: sales.estimated,
      pnlReason: null,
    };
  }
  const ownReason = venueMetricsUnavailable ? null : agg.pnlReason;
  // A gap explains the missing result best, then a sale, then the position's own reason, where an
  // empty text falls through to the default.
  history.pnlReason ??= sales.reason ?? (ownReason || 'POSITION_HISTORY_INCOMPLETE');
  return history;
}

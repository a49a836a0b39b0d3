/*
 * Checks an Insights bundle, which holds one list of orders and the figures of four periods, and
 * cuts single periods out of it. Validation goes from the outer form to the owner, then the shared
 * snapshot rules, then the periods one by one, and throws at the first broken rule. Periods refer
 * to orders by index into the shared list. Expansion follows those indexes without checking them
 * again, so a bundle has to be validated first.
 */
import { isRecord } from '../lib/record';
import { isCount, isFilledText, isFlag, only, shape } from '../lib/shape';
import {
  arePoints,
  DAY_MS,
  INSIGHTS_SLACK_MS,
  isMetric,
  isWinRate,
  PERCENT_ROUNDING,
  PERIOD_DAYS,
  validateInsightsSnapshot,
} from './insightsSnapshot';
import type {
  InsightsBundle,
  InsightsOrder,
  InsightsPeriodPnl,
  InsightsSnapshot,
  InsightsTimeframe,
} from './records/insights';
import { serverNow } from './serverClock';

export const TIMEFRAMES = ['lifetime', '1d', '7d', '30d'] as const;

/**
 * The longest time by which the ownership check may follow the observation it vouches for.
 */
const ATTESTED_FOR_MS = 60_000;
const MOST_POINTS = 400;

/** An order in one of these changes no more. */
const COMPLETE = [
  'filled',
  'partial_fill',
  'cancelled',
  'canceled',
  'expired',
  'failed',
  'rejected',
];
/**
 * Does not include 'settled' or 'partially_filled', so ownsOrders treats orders in those states as
 * still open.
 */
export const isCompleteStatus = (status: string): boolean => COMPLETE.includes(status);
/** The same for an order on a position, which may word its end in more ways. */
export const isFinalStatus = (status: string): boolean =>
  isCompleteStatus(status) || status === 'settled' || status === 'partially_filled';

/**
 * Looks at the contract number alone, to tell a bundle from a snapshot. The type it grants is a
 * promise that validateInsightsBundle has yet to check.
 */
export const isInsightsBundle = (reply: unknown): reply is InsightsBundle =>
  isRecord(reply) && reply.contract === 2;

/**
 * The bundle itself is always a lifetime reply and has no period of its own; the shorter periods
 * live under pnl.
 */
const hasBundleForm = shape({
  contract: only(2),
  source: only('agg'),
  timeframe: only('lifetime'),
  period: only(undefined),
  userId: isFilledText,
});
const hasPeriodMetrics = shape({
  realizedPnlUsd: isMetric,
  unrealizedPnlUsd: isMetric,
  totalPnlUsd: isMetric,
  volumeUsd: isMetric,
  filledOrders: isMetric,
  winRatePct: isMetric,
});
const areResults = shape({ wins: isCount, losses: isCount });

function isWindow({ fromDay, fromAt }: InsightsPeriodPnl, days: number, observed: number) {
  // A period without a finite number of days has no start, and both fields must say so.
  if (!Number.isFinite(days)) return fromDay === null && fromAt === null;
  const today = Math.floor(observed / DAY_MS) * DAY_MS;
  // Today counts as one of the days. For 7 days observed on 10 January at 15:00 UTC, the window
  // starts six days before that midnight, on 4 January; for 1 day it starts on the 10th itself.
  const first = new Date(today - (days - 1) * DAY_MS).toISOString();
  return fromDay === first.slice(0, 10) && fromAt === `${fromDay}T00:00:00.000Z`;
}

/**
 * A missing total is accepted, but a total without both of its parts is not, since it could not be
 * checked. With 7 realized and -2 unrealized the total must be 5, give or take the rounding
 * allowance.
 */
function isSum({ totalPnlUsd, realizedPnlUsd, unrealizedPnlUsd }: InsightsPeriodPnl): boolean {
  if (totalPnlUsd.value === null) return true;
  if (realizedPnlUsd.value === null || unrealizedPnlUsd.value === null) return false;
  const sum = realizedPnlUsd.value + unrealizedPnlUsd.value;
  return Math.abs(totalPnlUsd.value - sum) <= PERCENT_ROUNDING;
}

/** Orders that are still open may be older than their period. */
function ownsOrders(
  { orderIndexes, fromAt }: InsightsPeriodPnl,
  orders: readonly InsightsOrder[],
  observed: number,
): boolean {
  if (!Array.isArray(orderIndexes)) return false;
  const from = fromAt === null ? null : Date.parse(fromAt);
  return orderIndexes.every((index, place) => {
    const order = isCount(index) ? orders[index] : undefined;
    // Indexes must strictly rise, which rules out duplicates: in [0, 2, 2] the last fails as 2 <=
    // 2. The first is compared with -1, so index 0 is allowed.
    if (!order || index <= (orderIndexes[place - 1] ?? -1)) return false;
    if (from === null || !isCompleteStatus(order.status)) return true;
    const created = Date.parse(order.createdAt);
    // A creation date that cannot be parsed is NaN, fails both comparisons and refuses the period.
    return created >= from && created <= observed;
  });
}

/** Throws for a bundle that breaks a rule, naming the part. */
export function validateInsightsBundle(bundle: InsightsBundle, now = serverNow()): void {
  const must = (holds: boolean, part: string) => {
    if (!holds) throw new Error(`Invalid Insights bundle: ${part}`);
  };
  // Has to come before the fields are used, as the type of the argument says nothing about what
  // was received.
  must(hasBundleForm(bundle), 'shape');
  const { userId, attestation, observedAt, orders, pnl } = bundle;
  // The attestation must name the same user as the bundle, so that figures of one account are not
  // shown under another.
  const isOwned = shape({
    userId: only(userId),
    fundingAuthority: only('agg'),
    accountRestricted: isFlag,
  });
  must(isOwned(attestation), 'owner');
  const observed = Date.parse(observedAt);
  const checked = Date.parse(attestation.checkedAt);
  // The check may not precede the observation: for one at 12:00:00, a check at 12:01:00 passes and
  // one at 12:01:01 does not. An unreadable date gives NaN and fails too.
  const isTimely =
    checked >= observed &&
    checked - observed <= ATTESTED_FOR_MS &&
    checked - now <= INSIGHTS_SLACK_MS;
  must(isTimely, 'owner time');
  // Runs before the period loop, which reads the orders and compares period times with the
  // observation.
  validateInsightsSnapshot(bundle, now);
  const isPnl = shape({
    basis: only('agg_realized_v1'),
    asOf: only(observedAt),
    periods: isRecord,
  });
  must(isPnl(pnl), 'P&L');

  for (const timeframe of TIMEFRAMES) {
    const period = pnl.periods[timeframe];
    const mustIn = (holds: boolean, check: string) => must(holds, `${timeframe} ${check}`);
    mustIn(hasPeriodMetrics(period) && period.toAt === observedAt, 'metrics');
    mustIn(isWindow(period, PERIOD_DAYS[timeframe], observed), 'window');
    const filled = period.filledOrders.value;
    mustIn((period.volumeUsd.value ?? 0) >= 0 && (filled === null || isCount(filled)), 'volume');
    mustIn(isSum(period), 'total');
    const results = period.settledResults;
    mustIn(results === null || areResults(results), 'results');
    // Missing results count as no wins and no losses, so the win rate is still checked, against
    // zero decided orders.
    const { wins, losses } = results ?? { wins: 0, losses: 0 };
    mustIn(isWinRate(period.winRatePct, wins, wins + losses), 'win rate');
    // A period without a start accepts points from 1970 onwards.
    const from = period.fromAt === null ? 0 : Date.parse(period.fromAt);
    mustIn(arePoints(period.points, { from, to: observed, most: MOST_POINTS }), 'points');
    // Equal length together with strictly rising indexes means that the lifetime period lists
    // every order exactly once. The optional chaining turns a missing list into a named error
    // instead of a TypeError.
    const isWhole = timeframe !== 'lifetime' || period.orderIndexes?.length === orders.length;
    mustIn(isWhole && ownsOrders(period, orders, observed), 'orders');
  }
}

/**
 * Counts fewer orders than the period lists when some are older but still open: of three listed
 * with one from before the start, the result is 2. Both ends of the period are included.
 */
function createdIn(period: InsightsPeriodPnl, orders: readonly InsightsOrder[]): number {
  const from = period.fromAt === null ? Number.NEGATIVE_INFINITY : Date.parse(period.fromAt);
  const to = Date.parse(period.toAt);
  const isIn = ({ createdAt }: InsightsOrder) =>
    Date.parse(createdAt) >= from && Date.parse(createdAt) <= to;
  return period.fromAt === null ? orders.length : orders.filter(isIn).length;
}

/** One period of a bundle that was checked, as if it had been asked for by itself. */
export function expandInsightsPeriod(
  bundle: InsightsBundle,
  timeframe: InsightsTimeframe,
): InsightsSnapshot {
  // Takes out what belongs to the bundle alone. Without the contract number, the result is no
  // longer recognised as a bundle.
  const { contract, attestation, pnl, statistics, metrics, ...rest } = bundle;
  const period = pnl.periods[timeframe];
  // An index without an order would add nothing here, but in a validated bundle they all have one.
  const orders = period.orderIndexes.flatMap((index) => bundle.orders[index] ?? []);
  // Counting makes sense only if the bundle has all orders. Otherwise, and for lifetime, the
  // figure stated in the bundle's own metrics is passed on.
  const isCounted = timeframe !== 'lifetime' && bundle.coverage.orders.complete;
  const { points, fromAt, fromDay } = period;
  // Undefined when the period has no points; the history then has no start and gives a reason for
  // being empty, preferring the one stated for the realized figure.
  const [first] = points;
  return {
    ...rest,
    timeframe,
    orders,
    metrics: {
      positionsValueUsd: metrics.positionsValueUsd,
      returnPct: metrics.returnPct,
      realizedPnlUsd: period.realizedPnlUsd,
      unrealizedPnlUsd: period.unrealizedPnlUsd,
      totalPnlUsd: period.totalPnlUsd,
      volumeUsd: period.volumeUsd,
      winRatePct: period.winRatePct,
      ordersCreated: isCounted
        ? { value: createdIn(period, orders), reason: null }
        : metrics.ordersCreated,
    },
    history: {
      kind: 'pnl',
      points,
      reason: first ? null : (period.realizedPnlUsd.reason ?? 'HISTORICAL_EQUITY_UNAVAILABLE'),
      startedAt: first ? new Date(first.atMs).toISOString() : null,
      lastRecordedAt: null,
      recordingBlockedReason: null,
    },
    pnlBasis: pnl.basis,
    pnlWindow: { fromAt, fromDay },
    pnlResults: period.settledResults,
  };
}

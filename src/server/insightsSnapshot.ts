/*
 * Checks a snapshot of trading results first by field shape, then by the rules that tie its fields
 * together. Small predicates are composed into shapes for the summary, statistics, history,
 * period, orders and positions. `validateInsightsSnapshot` runs them in a fixed order and throws
 * at the first that fails. The order matters: date arithmetic and destructuring rely on shapes
 * proved before, and the period check looks up a timeframe that the history check has found to be
 * known.
 */
import { isOpaqueId } from '../lib/opaqueId';
import {
  isCount,
  isFigure,
  isFilledText,
  isFlag,
  isText,
  listOf,
  only,
  orAbsent,
  orNull,
  shape,
} from '../lib/shape';
import type {
  InsightsMetric,
  InsightsSnapshot,
  InsightsTimeframe,
  PnlPoint,
} from './records/insights';
import { serverNow } from './serverClock';

export const DAY_MS = 86_400_000;
/** The longest that two clocks, or a recorded baseline and its period, may lie apart. */
export const INSIGHTS_SLACK_MS = 300_000;
/**
 * In percentage points. For 1 win of 3, 33.3333333 passes and 33.33 fails, being 0.0033 off.
 */
export const PERCENT_ROUNDING = 0.000001;

/**
 * Infinity puts the start of a lifetime window at minus infinity, so only the start of recording
 * bounds its points. It also equals no finite span, so a lifetime snapshot passes `isPeriod` only
 * without a `period`.
 */
export const PERIOD_DAYS: Readonly<Record<InsightsTimeframe, number>> = {
  lifetime: Number.POSITIVE_INFINITY,
  '1d': 1,
  '7d': 7,
  '30d': 30,
};

const MOST_POINTS = 10_000;
/**
 * The last millisecond that a JavaScript Date can hold; beyond it a Date is invalid.
 */
const LAST_DATE_MS = 8.64e15;
/**
 * Unix seconds from 2000 up to, but not including, 2100. `isPointTime` refuses 1_700_000_000 and
 * accepts 1_700_000_000_000. The price is that true millisecond times between 11 January and
 * mid-February 1970 are refused too.
 */
const SECONDS_OF_2000 = 946_684_800;
const SECONDS_OF_2100 = 4_102_444_800;

/** A time in milliseconds; one that somebody sent in seconds would put the point into 1970. */
export const isPointTime = (value: unknown): value is number =>
  isCount(value) && value <= LAST_DATE_MS && !(value >= SECONDS_OF_2000 && value < SECONDS_OF_2100);

const figure = orNull(isFigure);
const time = (value: unknown) => isFilledText(value) && !Number.isNaN(Date.parse(String(value)));
/**
 * URL parsers fold dot segments away, so neither could serve as an id within a path.
 */
const isJournalId = (value: unknown) => isOpaqueId(value) && value !== '.' && value !== '..';

/**
 * Spread into positions and orders alike, so a change here alters what both accept.
 */
const pnlFields = {
  realizedPnlUsd: orAbsent(figure),
  pnlReason: orAbsent(orNull(isText)),
  pnlBasis: orAbsent(only('trade_principal')),
  pnlEstimated: orAbsent(isFlag),
};

const isPosition = shape({
  ...pnlFields,
  id: isFilledText,
  targetMarketId: isFilledText,
  status: only('active', 'closed'),
  redeemStatus: isFilledText,
  winner: orNull(isFlag),
  payoutEligible: isFlag,
  question: isText,
  outcome: isText,
  image: orNull(isText),
  shares: isFigure,
  averageEntryPrice: isFigure,
  costBasisUnknown: orAbsent(isFlag),
  currentPrice: figure,
  valueUsd: figure,
  unrealizedPnlUsd: figure,
  totalPnlUsd: orAbsent(figure),
  valuationEstimated: orAbsent(isFlag),
  priceSource: isFilledText,
  bookQuality: isFilledText,
  venues: listOf(
    shape({
      venue: isFilledText,
      venueMarketId: isFilledText,
      venueMarketOutcomeId: orNull(isText),
      size: isFigure,
    }),
  ),
});

/**
 * Whole amounts stay text, because a number is exact only up to about 16 digits. '12' passes;
 * '1.5', '-3' and '' fail.
 */
const atomic = orNull((value) => isText(value) && /^\d{1,78}$/.test(String(value)));
const isOrder = shape({
  ...pnlFields,
  id: isFilledText,
  venue: isFilledText,
  status: isFilledText,
  side: only('buy', 'sell'),
  journalOrderId: orNull((value) => isFilledText(value) && isJournalId(value)),
  question: orNull(isText),
  outcome: orNull(isText),
  image: orNull(isText),
  venueMarketId: orNull(isText),
  quoteId: orNull(isText),
  clientOrderId: orNull(isText),
  createdAt: time,
  updatedAt: time,
  sharesRaw: atomic,
  costRaw: atomic,
  positionId: orAbsent(orNull(isText)),
});

/**
 * A null value is legal with or without a reason; this shape doesn't link the two.
 */
export const isMetric = shape({
  value: figure,
  reason: orNull(isText),
  estimated: orAbsent(isFlag),
});

const coverage = shape({ complete: isFlag });
/**
 * Of the six metrics that may be absent, `validateInsightsSnapshot` ties three to `statistics` and
 * two to a partial period. `tradingPnlUsd` depends on neither.
 */
const isSummary = shape({
  coverage: shape({ positions: coverage, orders: coverage, balances: coverage }),
  cash: shape({ verified: isFlag, totalUsd: figure, availableUsd: figure }),
  metrics: shape({
    positionsValueUsd: isMetric,
    unrealizedPnlUsd: isMetric,
    realizedPnlUsd: isMetric,
    totalPnlUsd: isMetric,
    returnPct: isMetric,
    winRatePct: isMetric,
    volumeUsd: isMetric,
    ordersCreated: isMetric,
    tradingPnlUsd: orAbsent(isMetric),
    partialPeriodPnlUsd: orAbsent(isMetric),
    partialPeriodRealizedPnlUsd: orAbsent(isMetric),
    returnOnBuyCostPct: orAbsent(isMetric),
    closedPositionWinRatePct: orAbsent(isMetric),
    recordedOrderVolumeUsd: orAbsent(isMetric),
  }),
});

const hasStatisticsForm = shape({
  volumeBasis: only('order_created'),
  performanceBasis: only('trade_principal'),
  closedResults: shape({
    wins: isCount,
    losses: isCount,
    ties: isCount,
    unavailable: isCount,
    total: isCount,
  }),
});

/**
 * Each closed position falls into exactly one group: 3 wins, 2 losses, 1 tie and 4 unavailable
 * need a total of 10. Call it only after `hasStatisticsForm`, since it destructures the counts
 * unchecked.
 */
function addUp({ closedResults }: NonNullable<InsightsSnapshot['statistics']>): boolean {
  const { wins, losses, ties, unavailable, total } = closedResults;
  return wins + losses + ties + unavailable === total;
}

/** A rate that doesn't follow from its counts is no rate. */
export const isWinRate = (rate: InsightsMetric | undefined, wins: number, of: number): boolean =>
  rate?.value == null || (of !== 0 && Math.abs(rate.value - (wins / of) * 100) <= PERCENT_ROUNDING);

/**
 * Covers the two optional fields only; `isRecorded` judges the kind, the start and the points.
 */
const hasHistoryForm = shape({
  recordingBlockedReason: orAbsent(orNull(isText)),
  lastRecordedAt: orAbsent(orNull(time)),
});

const hasPointForm = shape({ atMs: isPointTime, usd: isFigure });
const isPoint = (value: unknown): value is PnlPoint => hasPointForm(value);

/**
 * Milliseconds, with both ends included.
 */
export type PointWindow = { from: number; to: number; most: number };

/**
 * Times must rise strictly, so 10, 20, 20 fails at the third point, while an empty list passes.
 */
export function arePoints(points: unknown, { from, to, most }: PointWindow): boolean {
  if (!Array.isArray(points) || points.length > most) return false;
  let last = Number.NEGATIVE_INFINITY;
  return points.every((point) => {
    if (!isPoint(point) || point.atMs <= last) return false;
    last = point.atMs;
    return last >= from && last <= to;
  });
}

function isRecorded(snapshot: InsightsSnapshot, now: number): boolean {
  const { observedAt, timeframe, history } = snapshot;
  const observed = Date.parse(observedAt);
  // Written as a negated range so that NaN, from a date that can't be read, is refused too. Old
  // snapshots pass; only one more than five minutes ahead of `now` fails.
  if (!(observed >= 0 && observed - now <= INSIGHTS_SLACK_MS)) return false;
  // `hasOwn` keeps inherited names such as 'toString' from passing as a timeframe.
  if (!Object.hasOwn(PERIOD_DAYS, timeframe) || history.kind !== 'pnl') return false;
  // An unknown start counts as 1970, which leaves the period alone to set the lower bound.
  const started = history.startedAt === null ? 0 : Date.parse(history.startedAt);
  if (!(started >= 0 && started <= observed)) return false;
  const recorded = history.lastRecordedAt ? Date.parse(history.lastRecordedAt) : observed;
  // For '7d' the window opens 604,800,000 ms before the observation, or at the start of recording
  // if that is later.
  return arePoints(history.points, {
    from: Math.max(started, observed - PERIOD_DAYS[timeframe] * DAY_MS),
    to: Math.min(recorded, observed),
    most: MOST_POINTS,
  });
}

const hasPeriodForm = shape({
  complete: isFlag,
  requestedFromAt: time,
  fromAt: orNull(time),
  toAt: time,
});

function isPeriod({ period, timeframe, observedAt }: InsightsSnapshot): boolean {
  if (period === undefined) return true;
  if (!hasPeriodForm(period)) return false;
  const to = Date.parse(period.toAt);
  const requested = Date.parse(period.requestedFromAt);
  // Compares instants, not texts, so the same moment written in two ways still matches.
  if (to !== Date.parse(observedAt)) return false;
  if (to - requested !== PERIOD_DAYS[timeframe] * DAY_MS) return false;
  // Without a baseline a period can't claim to be complete.
  if (period.fromAt === null) return !period.complete;
  const from = Date.parse(period.fromAt);
  if (from > to) return false;
  // A complete period has its baseline at the requested start or up to five minutes before it; a
  // partial one begins there or later. If 12:00 was requested, 11:57 suits only a complete period
  // and 12:10 only a partial one.
  return period.complete
    ? from <= requested && requested - from <= INSIGHTS_SLACK_MS
    : from >= requested;
}

/** Throws for a record that breaks a rule: it is refused whole, and nothing is mended. */
export function validateInsightsSnapshot(snapshot: InsightsSnapshot, now = serverNow()): void {
  // Its argument is evaluated before it can throw, so a check that needs an earlier one must stand
  // in a later call or behind `&&`.
  const must = (holds: boolean, fault: string) => {
    if (!holds) throw new Error(fault);
  };
  must(isSummary(snapshot), 'Invalid Insights summary');
  const { metrics, statistics, history, period } = snapshot;

  const isCounted =
    statistics === undefined || (hasStatisticsForm(statistics) && addUp(statistics));
  must(isCounted, 'Invalid recorded statistics');
  if (statistics) {
    const { wins, total, unavailable } = statistics.closedResults;
    // Ties stay in the divisor and unavailable results leave it: 6 wins of 10 with 2 unavailable
    // must give 75. If none remain, only a missing or null rate passes.
    const holds = isWinRate(metrics.closedPositionWinRatePct, wins, total - unavailable);
    must(holds, 'Invalid closed-position win rate');
  }
  const needBasis = [
    metrics.returnOnBuyCostPct,
    metrics.closedPositionWinRatePct,
    metrics.recordedOrderVolumeUsd,
  ];
  // Without statistics, even a metric whose value is null is refused.
  must(
    statistics !== undefined || needBasis.every((metric) => metric === undefined),
    'Recorded statistics have no accounting basis',
  );
  must((metrics.recordedOrderVolumeUsd?.value ?? 0) >= 0, 'Invalid recorded volume');

  const observed = Date.parse(snapshot.observedAt);
  // If `observedAt` can't be read, this comparison is false and lets it through; `isRecorded`
  // refuses it next.
  const isStatusKnown =
    hasHistoryForm(history) &&
    !(history.lastRecordedAt && Date.parse(history.lastRecordedAt) > observed);
  must(isStatusKnown, 'Invalid recording status');
  must(isRecorded(snapshot, now), 'Invalid recorded history');
  must(isPeriod(snapshot), 'Invalid Insights period');

  const { partialPeriodPnlUsd: partial, partialPeriodRealizedPnlUsd: partialRealized } = metrics;
  // Needs the partial total itself, so a partial realized figure can't stand alone.
  const isBased = partial !== undefined && period?.complete === false && period.fromAt !== null;
  must(
    isBased || (partial === undefined && partialRealized === undefined),
    'Partial Insights period has no actual baseline',
  );
  must(
    listOf(isOrder)(snapshot.orders) && listOf(isPosition)(snapshot.positions),
    'Invalid Insights collections',
  );
}

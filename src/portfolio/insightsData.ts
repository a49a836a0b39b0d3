/*
 * Defines the shape of the data the portfolio screens work with and builds it from an agg
 * snapshot. `aggInsightsData` joins what the load knows, such as user and read time, with
 * holdings, cash view and history, and takes its headline figures from `aggTotals`. Null stands
 * for a figure that isn't known, as opposed to zero.
 */
import type { PricePoint } from '../charts/types';
import { aggHoldings, type Holding } from '../markets/holding';
import type {
  AggPosition,
  InsightsOrder,
  InsightsSnapshot,
  InsightsTimeframe,
} from '../server/records/insights';
import type { AggOrder } from '../server/records/trading';
import { type CashView, insightsCashView } from './cashView';

/** The headline figures of one period. */
export type InsightsTotals = {
  realizedPnlUsd: number | null;
  unrealizedPnlUsd: number | null;
  totalPnlUsd: number | null;
  openPositionsValueUsd: number | null;
  usdBalance: number | null;
  openPositionCount: number | null;
  /**
   * Typed as null: no percentage is given for the realized part.
   */
  realizedPnlPct: null;
  totalPnlPct: number | null;
  marketsTraded: number | null;
  marketsWon: number | null;
  marketWinRatePct: number | null;
};

/**
 * `coverage` tells whether `orders` is the whole history or has parts missing.
 */
export type ClosedTradeHistory = {
  orders: readonly InsightsOrder[];
  coverage: { complete: boolean; reason?: string | null };
};

/** `pct` holds dollars: the profit and loss, or what an older account is worth. */
export type HistoryPoint = Omit<PricePoint, 'pct'> & { pct: number | null; breakBefore?: boolean };

export type InsightsProfile = { handle: string; avatarUri?: string };
export type WeeklyRank = { n: number; topPct: number };

export type InsightsData = CashView & {
  source: 'agg' | 'legacy';
  timeframe: InsightsTimeframe;
  /** When the load began. */
  readAt: number;
  userId: string;
  accountRestricted: boolean;
  positions: Holding[];
  legacyPositionsUnavailable?: true;
  totals: InsightsTotals | null;
  agg: InsightsSnapshot | null;
  closedHistory: ClosedTradeHistory | null;
  /**
   * Set when the closed trades failed to load while the rest of the data still stands.
   */
  closedHistoryError: string | null;
  orders: (AggOrder & { id: string })[];
  ordersAvailable: boolean;
  cashStale?: boolean;
  expiresAt?: number | null;
  history: HistoryPoint[];
  historyReason: string | null;
  historyComplete: boolean | null;
  historyStartedAt: string | null;
  historyRecorded?: boolean;
  profile: InsightsProfile;
  rank: WeeklyRank | null;
};

export const UNNAMED: InsightsProfile = { handle: 'trader' };

export function aggTotals(snapshot: InsightsSnapshot): InsightsTotals {
  const { metrics, cash, coverage, positions, statistics, pnlResults } = snapshot;
  // The choice goes by which metric is present, not by its value: a trading figure whose value is
  // null still wins, and the total is then unknown.
  const total = metrics.tradingPnlUsd ?? metrics.partialPeriodPnlUsd ?? metrics.totalPnlUsd;
  // Closed results are preferred for the market counts, less those without an outcome: 10 in total
  // with 1 unavailable gives 9. Otherwise wins and losses are added, so 3 and 2 give 5.
  const closed = statistics?.closedResults;
  const settled = pnlResults ? pnlResults.wins + pnlResults.losses : null;
  // Counted from the positions, and told only when their coverage is complete, as a partial list
  // would give too low a number.
  const open = positions.filter(({ status, shares }) => status === 'active' && shares > 0);
  return {
    realizedPnlUsd: (metrics.partialPeriodRealizedPnlUsd ?? metrics.realizedPnlUsd).value,
    unrealizedPnlUsd: metrics.unrealizedPnlUsd.value,
    totalPnlUsd: total.value,
    openPositionsValueUsd: metrics.positionsValueUsd.value,
    usdBalance: cash.verified ? cash.totalUsd : null,
    openPositionCount: coverage.positions.complete ? open.length : null,
    realizedPnlPct: null,
    totalPnlPct: metrics.returnPct.value,
    marketsTraded: closed ? closed.total - closed.unavailable : settled,
    marketsWon: closed?.wins ?? pnlResults?.wins ?? null,
    marketWinRatePct: (metrics.closedPositionWinRatePct ?? metrics.winRatePct).value,
  };
}

/**
 * `now` serves the cash view and is split off below, so it doesn't end up in the data through the
 * spread.
 */
type Read = Pick<InsightsData, 'readAt' | 'userId' | 'accountRestricted' | 'closedHistory'> & {
  now: number;
};

/**
 * Other positions can be passed in for the holdings; the totals still come from the snapshot.
 */
export function aggInsightsData(
  snapshot: InsightsSnapshot,
  { now, ...read }: Read,
  positions: readonly AggPosition[] = snapshot.positions,
): InsightsData {
  const { timeframe, history } = snapshot;
  // The history's dollars go into `pct`, as `HistoryPoint` expects. Completeness is left unknown,
  // and profile and rank start as placeholders.
  return {
    source: 'agg',
    timeframe,
    ...read,
    positions: aggHoldings({ positions }),
    totals: aggTotals(snapshot),
    agg: snapshot,
    closedHistoryError: null,
    orders: [],
    ordersAvailable: snapshot.coverage.orders.complete,
    ...insightsCashView(snapshot, now),
    history: history.points.map(({ atMs, usd }) => ({ atMs, pct: usd })),
    historyReason: history.reason ?? null,
    historyComplete: null,
    historyStartedAt: history.startedAt,
    profile: UNNAMED,
    rank: null,
  };
}

/*
 * Describes the Insights reply in types and lets it in with the barest check, not field by field.
 * `readInsights` throws unless the reply is a record, then hands on the same object under the type
 * `InsightsSnapshot`. The snapshot carries metrics, history, orders and positions for one
 * timeframe; `InsightsBundle` builds on it and adds figures for all timeframes at once.
 */
import type { Reader } from '../../lib/reader';
import { isRecord } from '../../lib/record';
import type { ManagedCashIssue } from '../../money/evidence';
import type { TradeSide } from './trading';

export type InsightsTimeframe = 'lifetime' | '1d' | '7d' | '30d';

/**
 * A null `value` is an unknown figure, not 0, so code that adds or formats metrics has to handle
 * null first.
 */
export type InsightsMetric = { value: number | null; reason: string | null; estimated?: boolean };

/**
 * Shared by positions and orders. `realizedPnlUsd` may be absent as well as null, so a test for
 * null alone doesn't cover both.
 */
type PnlFields = {
  realizedPnlUsd?: number | null;
  pnlReason?: string | null;
  pnlBasis?: 'trade_principal';
  pnlEstimated?: boolean;
};

export type AggPosition = PnlFields & {
  id: string;
  targetMarketId: string;
  status: 'active' | 'closed';
  redeemStatus: string;
  winner: boolean | null;
  payoutEligible: boolean;
  question: string;
  outcome: string;
  image: string | null;
  shares: number;
  averageEntryPrice: number;
  costBasisUnknown?: boolean;
  currentPrice: number | null;
  valueUsd: number | null;
  unrealizedPnlUsd: number | null;
  totalPnlUsd?: number | null;
  valuationEstimated?: boolean;
  priceSource: string;
  bookQuality: string;
  immaterialResidual?: boolean;
  settled?: boolean;
  venues: {
    venue: string;
    venueMarketId: string;
    venueMarketOutcomeId: string | null;
    size: number;
  }[];
};

export type InsightsOrder = PnlFields & {
  id: string;
  venue: string;
  status: string;
  side: TradeSide;
  journalOrderId: string | null;
  question: string | null;
  outcome: string | null;
  image: string | null;
  venueMarketId: string | null;
  quoteId: string | null;
  clientOrderId: string | null;
  createdAt: string;
  updatedAt: string;
  sharesRaw: string | null;
  costRaw: string | null;
  positionId?: string | null;
};

/** As the server sends it: the rules of money/evidence judge it once its amounts are dollars. */
export type InsightsManagedCash = {
  basis: 'agg_managed_v1';
  observedAt: string;
  cashAsOf: string | null;
  /**
   * Amounts are text: a JavaScript number keeps whole values exact only up to 2^53 − 1, so an
   * early conversion could lose digits.
   */
  totalAtomic: string | null;
  availableAtomic: string | null;
  unclassifiedGroups: number;
  issues: ManagedCashIssue[];
};

type RequiredMetric =
  | 'positionsValueUsd'
  | 'unrealizedPnlUsd'
  | 'realizedPnlUsd'
  | 'totalPnlUsd'
  | 'returnPct'
  | 'winRatePct'
  | 'volumeUsd'
  | 'ordersCreated';
/**
 * These keys may be missing from `metrics` altogether, whereas the ones above are declared for
 * every snapshot; reading one takes a check for undefined as well as for a null `value`.
 */
type RecordedMetric =
  | 'tradingPnlUsd'
  | 'partialPeriodPnlUsd'
  | 'partialPeriodRealizedPnlUsd'
  | 'returnOnBuyCostPct'
  | 'closedPositionWinRatePct'
  | 'recordedOrderVolumeUsd';

export type PnlPoint = { atMs: number; usd: number };

export type InsightsSnapshot = {
  userId: string;
  source: 'agg';
  timeframe: InsightsTimeframe;
  observedAt: string;
  coverage: {
    positions: { complete: boolean; reason?: string | null };
    orders: { complete: boolean; reason?: string | null };
    balances: { complete: boolean };
  };
  cash: { verified: boolean; totalUsd: number | null; availableUsd: number | null };
  managedCash?: InsightsManagedCash | null;
  metrics: Record<RequiredMetric, InsightsMetric> & Partial<Record<RecordedMetric, InsightsMetric>>;
  statistics?: {
    volumeBasis: 'order_created';
    performanceBasis: 'trade_principal';
    closedResults: {
      wins: number;
      losses: number;
      ties: number;
      unavailable: number;
      total: number;
    };
  };
  history: {
    kind: 'pnl';
    points: PnlPoint[];
    startedAt: string | null;
    lastRecordedAt?: string | null;
    recordingBlockedReason?: string | null;
    reason?: string | null;
  };
  period?: { requestedFromAt: string; fromAt: string | null; toAt: string; complete: boolean };
  orders: InsightsOrder[];
  positions: AggPosition[];
  pnlBasis?: 'agg_realized_v1';
  pnlWindow?: { fromAt: string | null; fromDay: string | null };
  pnlResults?: { wins: number; losses: number } | null;
};

/**
 * The predicate changes the type, not the data: `{}` passes and is then typed as having `metrics`,
 * though reading `metrics.volumeUsd` from it would throw. Callers check a field before they go
 * into it.
 */
const isSnapshot = (reply: unknown): reply is InsightsSnapshot => isRecord(reply);

/** Only its being a record is known by now: every field is still to be judged. */
export const readInsights: Reader<InsightsSnapshot> = (reply) => {
  if (isSnapshot(reply)) return reply;
  throw new Error('Expected Insights.');
};

export type InsightsPeriodPnl = {
  toAt: string;
  fromDay: string | null;
  fromAt: string | null;
  realizedPnlUsd: InsightsMetric;
  unrealizedPnlUsd: InsightsMetric;
  totalPnlUsd: InsightsMetric;
  volumeUsd: InsightsMetric;
  filledOrders: InsightsMetric;
  winRatePct: InsightsMetric;
  settledResults: { wins: number; losses: number } | null;
  points: PnlPoint[];
  orderIndexes: number[];
};

/**
 * `period` gives way to `pnl.periods`, which has an entry for each timeframe. The bundle's own
 * timeframe is narrowed to 'lifetime', so the figures of a week are found under
 * `pnl.periods['7d']`, not by asking for another bundle type.
 */
export type InsightsBundle = Omit<InsightsSnapshot, 'period'> & {
  timeframe: 'lifetime';
  contract: 2;
  attestation: {
    userId: string;
    fundingAuthority: 'agg';
    accountRestricted: boolean;
    checkedAt: string;
  };
  pnl: {
    basis: 'agg_realized_v1';
    asOf: string;
    periods: Record<InsightsTimeframe, InsightsPeriodPnl>;
  };
};

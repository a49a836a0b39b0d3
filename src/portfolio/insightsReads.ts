/*
 * Gathers the requests the portfolio loader is given, and the helpers that decide what a failed or
 * foreign answer means for it. Some errors leave the account as it was known, some say that its
 * owner has changed, and some reads are optional and turn into null. `readLegacyInsights` builds
 * the data of a legacy account from a balance the caller has already confirmed, plus two such
 * optional reads. No state is kept here.
 */
import { isRecord } from '../lib/record';
import { ApiError } from '../server/apiError';
import type { getLeaderboard, getMe, getProfile } from '../server/endpoints/accounts';
import type {
  getAggInsights,
  getAggInsightsBundle,
  getBalanceHistory,
  getLegacyBalance,
  getUserOrders,
} from '../server/endpoints/trading';
import { validateInsightsSnapshot } from '../server/insightsSnapshot';
import type { InsightsSnapshot, InsightsTimeframe } from '../server/records/insights';
import type { LegacyBalance } from '../server/records/trading';
import { balanceView } from '../wallet/balance';
import { type InsightsData, UNNAMED } from './insightsData';
import { LEGACY_RANGES, legacyHistory } from './legacyHistory';

/** The calls behind the portfolio, without what only a caller elsewhere needs. */
export type InsightsReads = {
  getMe: () => ReturnType<typeof getMe>;
  getLegacyBalance: (userId: string) => ReturnType<typeof getLegacyBalance>;
  getAggInsightsBundle: () => ReturnType<typeof getAggInsightsBundle>;
  getAggInsights: (timeframe: InsightsTimeframe) => ReturnType<typeof getAggInsights>;
  getBalanceHistory: typeof getBalanceHistory;
  getUserOrders: (userId: string) => ReturnType<typeof getUserOrders>;
  getProfile: typeof getProfile;
  getLeaderboard: (window: '7d') => ReturnType<typeof getLeaderboard>;
};

export type Owner = { userId: string; source: 'agg' | 'legacy' };

export const isOwnedBy = (balance: LegacyBalance | null, { userId, source }: Owner): boolean =>
  balance?.userId === userId && balance.fundingAuthority === source;

/** Its failure is for whoever comes to wait for it. */
export function ahead<T>(read: Promise<T>): Promise<T> {
  // Marks a rejection as handled, so a read that nobody awaits raises no unhandled rejection. The
  // same promise is returned, so whoever does await it still gets the error.
  read.catch(() => undefined);
  return read;
}

export const orNothing = <T>(read: Promise<T>): Promise<T | null> => read.catch(() => null);

/** The server said nothing about the account, so what is known of it stands. */
export function unansweredRead(error: unknown): boolean {
  // An error without a numeric status counts as unanswered, as do 0, 408, 429 and everything from
  // 500 up. A 503 gives true, while a 404 is an answer and gives false.
  const status = isRecord(error) ? error.status : undefined;
  return typeof status !== 'number' || [0, 408, 429].includes(status) || status >= 500;
}

/**
 * These codes count only together with status 409. A 409 with another code is treated as an
 * ordinary failed read.
 */
const FORGETTING = [
  'INSIGHTS_AUTHORITY_LEGACY',
  'INSIGHTS_AUTHORITY_VERIFYING',
  'FUNDING_AUTHORITY_CHANGED',
  'FUNDING_IDENTITY_MISMATCH',
];

/** Another money system, or another person, answers for the account now. */
export const isOwnerRefusal = (error: unknown): boolean =>
  error instanceof ApiError && error.status === 409 && FORGETTING.includes(error.code);

/**
 * Never rejects: a failed, foreign or invalid read gives null. `readAgg` can therefore leave the
 * promise behind when its own snapshot fails.
 */
export async function checkedClosedHistory(
  read: Promise<InsightsSnapshot>,
  userId: string,
): Promise<InsightsSnapshot | null> {
  try {
    const snapshot = await read;
    const isOwn = snapshot.userId === userId && snapshot.source === 'agg';
    if (!isOwn || snapshot.timeframe !== 'lifetime') return null;
    validateInsightsSnapshot(snapshot);
    return snapshot;
  } catch {
    return null;
  }
}

type LegacyRead = {
  userId: string;
  timeframe: InsightsTimeframe;
  readAt: number;
  accountRestricted: boolean;
  now: () => number;
};

export async function readLegacyInsights(
  { getBalanceHistory, getUserOrders }: Pick<InsightsReads, 'getBalanceHistory' | 'getUserOrders'>,
  balance: LegacyBalance,
  { userId, timeframe, readAt, accountRestricted, now }: LegacyRead,
): Promise<InsightsData> {
  // Neither failure sinks the load. Lost orders become an empty list with `ordersAvailable` false,
  // and a lost history becomes an empty one with a reason, from `legacyHistory`.
  const [history, orders] = await Promise.all([
    orNothing(getBalanceHistory(userId, LEGACY_RANGES[timeframe])),
    orNothing(getUserOrders(userId)),
  ]);
  const { totalUsd, availableUsd } = balanceView({ ...balance, source: 'legacy' }, now());
  return {
    source: 'legacy',
    timeframe,
    readAt,
    userId,
    accountRestricted,
    positions: [],
    legacyPositionsUnavailable: true,
    totals: null,
    agg: null,
    closedHistory: null,
    closedHistoryError: null,
    orders: orders?.orders ?? [],
    ordersAvailable: orders !== null,
    cashBasis: 'independent',
    cashTotalUsd: totalUsd,
    availableUsd,
    cashAgedAt: null,
    ...legacyHistory(history, { userId, timeframe, now: now() }),
    profile: UNNAMED,
    rank: null,
  };
}

/*
 * Fetches price histories for markets and coins and lets through only replies that hold together.
 * A reply is first checked whole for form, identity, window and points, and a single bad point
 * refuses it with a 502. A well-formed reply that admits to being partial or failed becomes a 503
 * carrying that status. What remains gets its points sorted without duplicates and a time of
 * observation, taken from the server clock if the reply has none.
 */
import { asSent } from '../lib/reader';
import { isRecord, type UnknownRecord } from '../lib/record';
import { sameText } from '../lib/sameText';
import { isFigure } from '../lib/shape';
import { ApiError } from './apiError';
import { get } from './calls';
import { isRetryHint } from './failures';
import { path } from './path';
import { serverNow } from './serverClock';

const MAX_POINTS = 10_000;
/**
 * Five minutes of tolerance, so a server clock slightly ahead of nowMs does not get its newest
 * points refused.
 */
const MAX_AHEAD_MS = 300_000;
/**
 * The largest time a JavaScript Date can hold; it caps the allowance even if nowMs is huge.
 */
const MAX_DATE_MS = 8.64e15;
/**
 * Seconds since 1970 at the start of 2000 and of 2100. A number between the two is taken for a
 * time in seconds by mistake and refused, the upper bound itself excluded.
 */
const YEAR_2000_S = 946_684_800;
const YEAR_2100_S = 4_102_444_800;

const STATUSES = ['complete', 'stale', 'partial', 'failed'];
/**
 * A reason outside this list is dropped without refusing the history.
 */
const STALE_REASONS = ['warming', 'failed', 'partial', 'provider_rate_limited', 'unavailable'];

type Delivery = { complete?: boolean; status?: string; stale?: boolean; observedAtMs: number };

export type MarketHistory = Delivery & {
  conditionId: string;
  range: string;
  windowStartMs: number | null;
  windowEndMs: number | null;
  points: { atMs: number; pct: number }[];
  staleReason?: string;
  /**
   * Tells whether observedAtMs came with the reply or was filled in on receipt, which makes it an
   * upper estimate of freshness and not a statement by the server.
   */
  observedAtSource: 'server' | 'receipt';
  retryAfterMs?: number;
  /**
   * The validator does not look at this value, so whoever reads it has to narrow it first.
   */
  refreshState?: unknown;
};

export type CryptoPriceHistory = Delivery & {
  symbol?: string;
  range?: string;
  startMs: number;
  endMs: number;
  points: { atMs: number; usd: number }[];
};

/** A time in seconds would land in early 1970: no market is that old. */
const isTime = (value: unknown, nowMs: number): value is number =>
  isFigure(value) &&
  value >= 0 &&
  value <= Math.min(nowMs + MAX_AHEAD_MS, MAX_DATE_MS) &&
  !(value >= YEAR_2000_S && value < YEAR_2100_S);

/**
 * isTime alone lets fractions through; crypto times and times of observation must also be whole
 * milliseconds.
 */
const isWholeTime = (value: unknown, nowMs: number): value is number =>
  isTime(value, nowMs) && Number.isSafeInteger(value);

/**
 * Only undefined counts as absent. A null is handed to the check, and so refused by the ones used
 * here.
 */
const optional = (value: unknown, valid: (value: unknown) => boolean) =>
  value === undefined || valid(value);

function isDelivery(reply: UnknownRecord, valueUnit: string, nowMs: number): boolean {
  const { complete, status, stale, observedAtMs } = reply;
  // Flag and status must agree: 'stale' needs stale to be true, and 'complete' forbids it. The
  // flag may stand without a status. Stale figures must also say when they were observed, since a
  // time of receipt would make them look fresh.
  return (
    optional(reply.timestampUnit, (unit) => unit === 'ms') &&
    optional(reply.valueUnit, (unit) => unit === valueUnit) &&
    optional(complete, (flag) => typeof flag === 'boolean') &&
    optional(stale, (flag) => typeof flag === 'boolean') &&
    optional(status, (text) => STATUSES.some((known) => known === text)) &&
    (status !== 'stale' || stale === true) &&
    (status !== 'complete' || stale !== true) &&
    (stale !== true || observedAtMs !== undefined) &&
    optional(observedAtMs, (time) => isWholeTime(time, nowMs) && time > 0)
  );
}

function isPointList<Point>(
  points: unknown,
  isPoint: (point: unknown) => point is Point,
): points is Point[] {
  // The length is tested before the points, so an oversized list is refused without walking
  // through it.
  return Array.isArray(points) && points.length <= MAX_POINTS && points.every(isPoint);
}

/** What is missing: nothing, a part, or the whole delivery. */
function undelivered({
  complete,
  status,
}: Pick<Delivery, 'complete' | 'status'>): 'partial' | 'failed' | null {
  // Tested first, so a reply that has both status 'failed' and complete false counts as failed.
  if (status === 'failed') return 'failed';
  return complete === false || status === 'partial' ? 'partial' : null;
}

function inOrder<Point extends { atMs: number }>(points: Point[]): Point[] {
  // A Map keeps the last value set for a key, so the later of two points at one time wins: 60 then
  // 61 leaves 61. The points are copied, and the sort works on a new array, so the reply is not
  // altered.
  const latest = new Map(points.map((point) => [point.atMs, { ...point }]));
  return [...latest.values()].sort((a, b) => a.atMs - b.atMs);
}

/** As the server sends them: the time of observation may be missing. */
type SentMarketHistory = Omit<MarketHistory, 'observedAtMs' | 'observedAtSource'> & {
  observedAtMs?: number;
};
type SentCryptoHistory = Omit<CryptoPriceHistory, 'observedAtMs'> & { observedAtMs?: number };

function isMarketHistory(
  reply: unknown,
  conditionId: string,
  range: string,
  nowMs: number,
): reply is SentMarketHistory {
  if (!isRecord(reply) || !isDelivery(reply, 'percent', nowMs)) return false;
  if (!sameText(reply.conditionId, conditionId) || reply.range !== range) return false;
  const { windowStartMs: start, windowEndMs: end } = reply;
  // Stays false when either bound is null. For MAX both bounds must be null; for other ranges this
  // must be true, with at least some time between the bounds.
  const bounded = isTime(start, nowMs) && isTime(end, nowMs) && start < end;
  if (range === 'MAX' ? start !== null || end !== null : !bounded) return false;
  return isPointList(reply.points, (point): point is MarketHistory['points'][number] => {
    if (!isRecord(point) || !isTime(point.atMs, nowMs)) return false;
    if (!isFigure(point.pct) || point.pct < 0 || point.pct > 100) return false;
    // The end is excluded: in a window from 0 to 100, a point at 99 belongs and one at 100 does
    // not. Without a window, isTime is the only limit.
    return !bounded || (point.atMs >= start && point.atMs < end);
  });
}

function isCryptoHistory(
  reply: unknown,
  symbol: string,
  range: string,
  nowMs: number,
): reply is SentCryptoHistory {
  if (!isRecord(reply) || !isDelivery(reply, 'usd', nowMs)) return false;
  // Symbol and range may be missing from a crypto reply, but if stated they must match the
  // request.
  if (!optional(reply.symbol, (text) => sameText(text, symbol))) return false;
  if (!optional(reply.range, (text) => text === range)) return false;
  const { startMs: start, endMs: end } = reply;
  if (!isWholeTime(start, nowMs) || !isWholeTime(end, nowMs) || start >= end) return false;
  return isPointList(reply.points, (point): point is CryptoPriceHistory['points'][number] => {
    if (!isRecord(point) || !isWholeTime(point.atMs, nowMs)) return false;
    // Unlike in a market history, a point exactly at the end counts, and the value has no upper
    // limit but must be above zero.
    return isFigure(point.usd) && point.usd > 0 && point.atMs >= start && point.atMs <= end;
  });
}

export function checkMarketHistory(
  reply: unknown,
  conditionId: string,
  range: string,
  nowMs: number,
): MarketHistory {
  // Form comes before completeness, because undelivered relies on fields that have been checked.
  // The order also means a malformed partial reply is a 502 and not a 503.
  if (!isMarketHistory(reply, conditionId, range, nowMs)) {
    throw new ApiError(502, 'INVALID_MARKET_HISTORY', 'Price history is temporarily unavailable.');
  }
  const missing = undelivered(reply);
  if (missing) {
    const code = missing === 'failed' ? 'MARKET_HISTORY_FAILED' : 'AGG_HISTORY_PARTIAL';
    const message = 'Price history is not completely delivered.';
    throw new ApiError(503, code, message, { status: missing });
  }
  // Both fields are taken out of the copy because their values are unchecked at this point; they
  // return below only if they are valid.
  const { staleReason, retryAfterMs, ...sent } = reply;
  // A reason counts only together with the stale flag, so fresh figures never carry one.
  const knownReason = reply.stale && STALE_REASONS.some((known) => known === staleReason);
  return {
    ...sent,
    points: inOrder(reply.points),
    observedAtMs: reply.observedAtMs ?? serverNow(),
    observedAtSource: reply.observedAtMs === undefined ? 'receipt' : 'server',
    ...(knownReason && { staleReason }),
    ...(isRetryHint(retryAfterMs) && { retryAfterMs }),
  };
}

export function checkCryptoHistory(
  reply: unknown,
  symbol: string,
  range: string,
  nowMs: number,
): CryptoPriceHistory {
  if (!isCryptoHistory(reply, symbol, range, nowMs)) {
    const message = 'Underlying price history is temporarily unavailable.';
    throw new ApiError(502, 'INVALID_CRYPTO_HISTORY', message);
  }
  const missing = undelivered(reply);
  if (missing) {
    const message = 'Underlying price history was not completely delivered.';
    throw new ApiError(503, 'CRYPTO_HISTORY_INCOMPLETE', message, { status: missing });
  }
  // Overwrites points and observedAtMs after the spread, so the tidied values win over those in
  // the reply. Nothing here records whether the time was filled in.
  return {
    ...reply,
    points: inOrder(reply.points),
    observedAtMs: reply.observedAtMs ?? serverNow(),
  };
}

export async function getMarketHistory(conditionId: string, range = '1M', signal?: AbortSignal) {
  const reply = await get(path`/api/markets/${conditionId}/history${{ range }}`, asSent, {
    signal,
  });
  // The clock is read after the reply has arrived, so time spent waiting does not make its newest
  // points look like the future.
  return checkMarketHistory(reply, conditionId, range, serverNow());
}

export async function getCryptoPriceHistory(symbol: string, range: string, signal?: AbortSignal) {
  const reply = await get(path`/api/markets/crypto/${symbol}/history${{ range }}`, asSent, {
    signal,
  });
  // The symbol and range of the request are passed on, so an answer that names a different coin or
  // range is refused.
  return checkCryptoHistory(reply, symbol, range, serverNow());
}

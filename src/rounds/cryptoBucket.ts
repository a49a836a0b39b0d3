import { isConditionId } from '../lib/conditionId';
import { fieldsOf, isRecord, own, type UnknownRecord } from '../lib/record';
import { sameText } from '../lib/sameText';
import type { RoundLength } from './roundLengths';
import { ROUND_LENGTH_MS } from './roundRules';

/** A round, or an hour of an up-or-down market that has no rounds. */
export type BucketVariant = RoundLength | '1h';

export type CryptoBucketWindow = {
  conditionId: string;
  symbol: string;
  variant: BucketVariant;
  startMs: number;
  endMs: number;
};

export type BucketPoint = { atMs: number; usd: number };

/** What a coin cost from the start of a round on. Never edited: every change is a new one. */
export type CryptoBucket = Readonly<CryptoBucketWindow> & {
  readonly marketId: string;
  readonly source: 'polymarket';
  readonly historyFidelity: 'sampled';
  readonly provider: string;
  readonly quoteAsset: string;
  /** Only once the round is over. */
  readonly completed: boolean;
  readonly openPrice: number | null;
  readonly closePrice: number | null;
  readonly points: readonly BucketPoint[];
  /** Times of points that the server may still correct. */
  readonly provisionalAtMs?: readonly number[];
};

const VARIANT_MS = { ...ROUND_LENGTH_MS, '1h': 3_600_000 };
const ROUND_FEED = { provider: 'chainlink-twap', quoteAsset: 'USD' };
const HOUR_FEED = { provider: 'binance', quoteAsset: 'USDT' };
const ORIGIN = { source: 'polymarket', historyFidelity: 'sampled' } as const;
export const MOST_POINTS = 5000;

const isPrice = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;
const isPriceOrNull = (value: unknown): value is number | null => value === null || isPrice(value);

/** Its digits may be in either case, its "0x" may not. */
const isBucketId = (id: unknown) => isConditionId(id) && id.startsWith('0x');

const isBucketWindow = ({ conditionId, symbol, variant, startMs, endMs }: CryptoBucketWindow) =>
  isBucketId(conditionId) &&
  /^[A-Z]{2,10}$/.test(symbol) &&
  Number.isSafeInteger(startMs) &&
  startMs > 0 &&
  endMs - startMs === own(VARIANT_MS, variant);

/** The prices by their times; null when one is no price of the window. */
function pricesOf(points: unknown, { startMs, endMs }: CryptoBucketWindow) {
  if (!Array.isArray(points) || points.length > MOST_POINTS) return null;
  const prices = new Map<number, number>();
  for (const point of points) {
    const { atMs, usd } = fieldsOf(point);
    if (!Number.isSafeInteger(atMs) || !isPrice(usd)) return null;
    const time = Number(atMs);
    if (time < startMs || time > endMs || (prices.get(time) ?? usd) !== usd) return null;
    prices.set(time, usd);
  }
  return prices;
}

/** The times that may still be corrected; null when they don't fit the prices. */
function provisionalTimes(reply: UnknownRecord, prices: ReadonlyMap<number, number>) {
  const { provisionalAtMs = [], liveReference } = reply;
  if (!Array.isArray(provisionalAtMs) || provisionalAtMs.length > MOST_POINTS) return null;
  const times = new Set<unknown>(provisionalAtMs);
  if (liveReference !== undefined) {
    const { source, atMs, usd } = fieldsOf(liveReference);
    const latestMs = Math.max(...prices.keys());
    if (source !== 'agg' || atMs !== latestMs || usd !== prices.get(latestMs)) return null;
    times.add(atMs);
  }
  const known = new Set<unknown>(prices.keys());
  return [...times].every((atMs) => known.has(atMs)) ? times : null;
}

/** The tape of exactly this window as it stands now, or null for anything else. It reads its own tapes too. */
export function cryptoBucketOf(
  reply: unknown,
  window: CryptoBucketWindow | undefined,
  now: number,
): CryptoBucket | null {
  if (!window || !isBucketWindow(window) || !isRecord(reply) || !Number.isFinite(now)) return null;
  const { conditionId, symbol, variant, startMs, endMs } = window;
  const feed = variant === '1h' ? HOUR_FEED : ROUND_FEED;
  const expected = { symbol, variant, startMs, endMs, ...feed, ...ORIGIN };
  const isOther = Object.entries(expected).some(([name, value]) => reply[name] !== value);
  const isItsId = isBucketId(reply.conditionId) && sameText(reply.conditionId, conditionId);
  if (isOther || !isItsId) return null;

  const { marketId, openPrice, closePrice } = reply;
  if (typeof marketId !== 'string' || !/^\d{1,20}$/.test(marketId)) return null;
  if (typeof reply.completed !== 'boolean') return null;
  if (!isPriceOrNull(openPrice) || !isPriceOrNull(closePrice)) return null;
  const prices = pricesOf(reply.points, window);
  const provisional = prices && provisionalTimes(reply, prices);
  if (!provisional || (variant === '1h' && provisional.size > 0)) return null;

  const completed = reply.completed && now >= endMs;
  const points = [...prices]
    .filter(([atMs]) => atMs <= now)
    .sort(([a], [b]) => a - b)
    .map(([atMs, usd]) => ({ atMs, usd }));
  const provisionalAtMs = points.flatMap(({ atMs }) => (provisional.has(atMs) ? [atMs] : []));
  return {
    conditionId,
    symbol,
    variant,
    startMs,
    endMs,
    ...feed,
    ...ORIGIN,
    marketId,
    completed,
    openPrice: now >= startMs ? openPrice : null,
    closePrice: completed ? closePrice : null,
    points,
    ...(provisionalAtMs.length > 0 && { provisionalAtMs }),
  };
}

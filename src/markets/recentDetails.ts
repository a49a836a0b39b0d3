import { createBoundedCache } from '../lib/boundedCache';
import type { MarketDetail } from '../server/records/markets';

const details = createBoundedCache<string, MarketDetail>({ max: 8, ttlMs: 60_000 });

/** What one screen has just read of a market need not be read again by the sheet it opens. */
export const recentMarketDetail = (conditionId: string): MarketDetail | null =>
  details.get(conditionId.toLowerCase()) ?? null;

export const rememberMarketDetail = (detail: MarketDetail): void =>
  details.set(detail.conditionId.toLowerCase(), detail);

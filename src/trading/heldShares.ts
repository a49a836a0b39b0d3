/*
 * Gathers the ids of an outcome across verified matches and adds up the shares held under such
 * ids. Null means the amount can't be told, while 0 means a complete read found none, so callers
 * must keep the two apart.
 */
import { isRecord } from '../lib/record';
import { getAggInsights } from '../server/endpoints/trading';
import type { MarketOutcome } from '../server/records/markets';

/** The outcome's ids at every venue that is sure to list the same question. */
export function matchedOutcomeIds({
  matchStatus,
  matchedMarkets,
}: Pick<MarketOutcome, 'matchStatus' | 'matchedMarkets'>): string[] {
  if (matchStatus !== 'verified' || !Array.isArray(matchedMarkets)) return [];
  const ids = matchedMarkets.flatMap((market) => market?.venueMarketOutcomeIds);
  return [...new Set(ids.filter((id) => typeof id === 'string' && id !== ''))];
}

/** How many shares are held of these outcomes; null when that can't be told. */
export async function readHeldShares(
  outcomeIds: readonly string[],
  isCurrent: () => boolean = () => true,
): Promise<number | null> {
  if (outcomeIds.length === 0) return null;
  const snapshot = await getAggInsights('lifetime');
  // Asked after the wait, so an answer that is no longer wanted is dropped.
  if (!isCurrent() || !isRecord(snapshot)) return null;
  const { source, timeframe, coverage, positions } = snapshot;
  if (source !== 'agg' || timeframe !== 'lifetime') return null;
  // A partial list would give too low a sum.
  if (coverage?.positions?.complete !== true || !Array.isArray(positions)) return null;

  let micros = 0;
  for (const { status, settled, venues } of positions.filter((row) => isRecord(row))) {
    if (status !== 'active' || settled === true || !Array.isArray(venues)) continue;
    for (const { venueMarketOutcomeId, size } of venues.filter((leg) => isRecord(leg))) {
      const isOwn = venueMarketOutcomeId !== null && outcomeIds.includes(venueMarketOutcomeId);
      // Adding whole millionths avoids floating-point drift: 0.1 and 0.2 become 100000 and 200000,
      // which give 0.3.
      if (isOwn && Number.isFinite(size) && size > 0) micros += Math.round(size * 1e6);
    }
  }
  return micros / 1e6;
}

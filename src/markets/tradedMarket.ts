import { useMemo } from 'react';
import { getMarket } from '../server/endpoints/markets';
import type { MarketDetail } from '../server/records/markets';
import { createReading } from '../ui/reading';
import { useReadings } from '../ui/useReading';

/** The market that a post or a trade is about. */
export const tradedMarket = createReading(
  'traded market',
  (id: string, signal) => getMarket(id, signal),
  { freshMs: 30_000 },
);

/** The markets of a feed, as far as they are known. Each is read once: its prices come live. */
export function useTradedMarkets(ids: readonly string[]): ReadonlyMap<string, MarketDetail> {
  const reads = useReadings(tradedMarket, ids, { freshMs: Number.POSITIVE_INFINITY });
  return useMemo(() => {
    const known = new Map<string, MarketDetail>();
    ids.forEach((id, at) => {
      const market = reads[at]?.value;
      if (market) known.set(id, market);
    });
    return known;
  }, [ids, reads]);
}

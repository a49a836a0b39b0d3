import { useMemo } from 'react';
import type { MarketDetail } from '../server/records/markets';
import { useReadings } from '../ui/useReading';
import { marketRecord } from './marketRecord';

/** The markets of a feed, as far as they are known. Each is read once: its prices come live. */
export function useTradedMarkets(ids: readonly string[]): ReadonlyMap<string, MarketDetail> {
  const reads = useReadings(marketRecord, ids, { freshMs: Number.POSITIVE_INFINITY });
  return useMemo(() => {
    const known = new Map<string, MarketDetail>();
    ids.forEach((id, at) => {
      const market = reads[at]?.value;
      if (market) known.set(id, market);
    });
    return known;
  }, [ids, reads]);
}

import { useMemo } from 'react';
import { useLiveCards } from '../live/prices';
import { marketSeedDetail } from '../markets/seeds';
import { getMarket } from '../server/endpoints/markets';
import type { MarketDetail } from '../server/records/markets';
import { useReading } from './useReading';

const EVERY_MS = 30_000;

/** A market with its live prices; at once when a list has shown it before. */
export function useMarketDetail(conditionId: string) {
  const seed = useMemo(() => marketSeedDetail(conditionId), [conditionId]);
  const reading = useReading(conditionId, (signal) => getMarket(conditionId, signal), {
    everyMs: EVERY_MS,
  });
  const known: MarketDetail | null = reading.value ?? seed;
  const cards = useMemo(() => (known ? [known] : []), [known]);
  const [market] = useLiveCards(cards, known?.status === 'open');
  return { ...reading, market };
}

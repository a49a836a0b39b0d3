import { useMemo } from 'react';
import { type MarketListSelection, marketListQuery } from '../../markets/marketLists';
import { listMarketCatalog } from '../../server/endpoints/markets';
import type { MarketSummary } from '../../server/records/markets';
import { createPages } from '../../ui/reading';
import { usePages } from '../../ui/useReading';
import { marketsOf, nextMarkets } from './marketPages';

/** A list that is opened another time is read anew. */
type Opening = { selection: MarketListSelection; openedAt: number };

export const createMarketPages = (name: string, freshMs: number) =>
  createPages(
    name,
    ({ selection }: Opening, cursor) => listMarketCatalog(marketListQuery(selection, cursor)),
    { freshMs, steady: true, fromStart: true, next: nextMarkets },
  );

type List = ReturnType<typeof createMarketPages>;
type Options = {
  isWanted?: boolean;
  /** Shown until the first page is there. */
  seed?: readonly MarketSummary[];
};

const NONE: readonly MarketSummary[] = [];

/** `selection` must keep its identity for as long as the list stays open. */
export function useMarketPages(
  list: List,
  selection: MarketListSelection,
  { isWanted, seed = NONE }: Options = {},
) {
  const opening = useMemo(() => ({ selection, openedAt: Date.now() }), [selection]);
  const { value: pages, ...reading } = usePages(list, opening, { isWanted });
  const rows = useMemo(() => (pages ? marketsOf(pages) : seed), [pages, seed]);
  const error = Boolean(reading.error ?? reading.nextError);
  return {
    rows,
    cursor: pages?.at(-1)?.nextCursor ?? null,
    hasMore: reading.hasMore,
    /** The first page is awaited, and nothing stands in for it. */
    loading: rows.length === 0 && !pages && !error,
    refreshing: reading.refreshing,
    paging: reading.paging,
    error,
    loadMore: error ? reading.tryMore : reading.more,
    refresh: reading.again,
  };
}

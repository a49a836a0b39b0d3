import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { marketListQuery, marketListSelection } from '../../markets/marketLists';
import { listMarketCatalog } from '../../server/endpoints/markets';
import { createPagedMarkets, type PagedMarketsState } from './pagedMarkets';

export const CATEGORY_LIST_FRESH_MS = 60_000;

export type CategoryList = PagedMarketsState & {
  category: string;
  loadMore: () => void;
  refresh: () => void;
  retry: () => void;
};

/** The open markets of a category, read while `enabled` and `focused`. */
export function useCategoryList(
  category: string,
  enabled: boolean,
  focused: boolean,
): CategoryList {
  const list = useMemo(() => {
    const selection = marketListSelection({ category });
    return createPagedMarkets({
      read: (cursor) => listMarketCatalog(marketListQuery(selection, cursor)),
      now: Date.now,
    });
  }, [category]);
  const [tries, setTries] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each try opens the list again.
  useEffect(
    () => (enabled && focused ? list.open(CATEGORY_LIST_FRESH_MS) : undefined),
    [list, enabled, focused, tries],
  );
  const state = useSyncExternalStore(list.subscribe, list.state, list.state);
  return {
    ...state,
    category,
    loadMore: list.loadMore,
    refresh: list.refresh,
    retry: () => setTries((count) => count + 1),
  };
}

/*
 * Gives the list of one category, from pages that the category lists share and that count as fresh
 * for a minute.
 */
import { useMemo } from 'react';
import { marketListSelection } from '../../markets/marketLists';
import { createMarketPages, useMarketPages } from './useMarketPages';

export const CATEGORY_LIST_FRESH_MS = 60_000;

const categoryPages = createMarketPages('category', CATEGORY_LIST_FRESH_MS);

/** The open markets of a category, read while `enabled` and `focused`. */
export function useCategoryList(category: string, enabled: boolean, focused: boolean) {
  // Kept by category, since a new selection object would open the list anew on each render.
  const selection = useMemo(() => marketListSelection({ category }), [category]);
  const list = useMarketPages(categoryPages, selection, { isWanted: enabled && focused });
  return { ...list, category, retry: list.refresh };
}
export type CategoryList = ReturnType<typeof useCategoryList>;

/*
 * Turns the section and category of an address into a market list selection, and that selection
 * into a catalog query. Params are matched against two fixed tables, and a param that matches
 * nothing falls back to the first entry of its table, so the order of both tables matters. A
 * separate check tells from a market's own category text whether it belongs in a list.
 */
import type { CatalogQuery } from '../server/records/markets';
import { firstCategory } from './categories';

export const MARKET_LIST_CATEGORIES = [
  { key: 'all', label: 'All' },
  { key: 'sports', label: 'Sports' },
  { key: 'politics', label: 'Politics' },
  { key: 'crypto', label: 'Crypto' },
  { key: 'culture', label: 'Culture' },
] as const;
export type MarketListCategory = (typeof MARKET_LIST_CATEGORIES)[number];
export type MarketCategoryKey = MarketListCategory['key'];

/** The keys are also the server's words for how it sorts. */
const SECTIONS = [
  { key: 'trending', title: 'Trending' },
  { key: 'popular', title: 'Popular' },
  { key: 'volume', title: 'Volume' },
  { key: 'new', title: 'Newest' },
  { key: 'closing', title: 'Closing soon' },
] as const;
export type MarketListSection = (typeof SECTIONS)[number]['key'];

export type MarketListSelection = {
  section: MarketListSection;
  title: string;
  category: MarketListCategory;
};

type RouteParam = string | string[] | undefined;

const PAGE_SIZE = 20;

/**
 * A param given more than once is an array, and its first value counts; an empty array gives
 * undefined, like a missing param.
 */
const firstOf = (param: RouteParam) => (Array.isArray(param) ? param[0] : param);

/**
 * An unknown key gives undefined rather than 'all', so a caller can tell a wrong category from a
 * chosen one.
 */
export const marketCategory = (param: RouteParam): MarketListCategory | undefined =>
  MARKET_LIST_CATEGORIES.find(({ key }) => key === firstOf(param));

/** What an address asks for; all that it leaves open is the Trending list of everything. */
export function marketListSelection(params: {
  section?: RouteParam;
  category?: RouteParam;
}): MarketListSelection {
  const { key, title } =
    SECTIONS.find((section) => section.key === firstOf(params.section)) ?? SECTIONS[0];
  return {
    section: key,
    title,
    category: marketCategory(params.category) ?? MARKET_LIST_CATEGORIES[0],
  };
}

/**
 * Spreading null adds no field, so 'all' sends no category and a null or empty cursor asks for the
 * first page without one.
 */
export const marketListQuery = (
  { section, category }: MarketListSelection,
  cursor?: string | null,
): CatalogQuery => ({
  sort: section,
  ...(category.key === 'all' ? null : { category: category.key }),
  limit: PAGE_SIZE,
  ...(cursor ? { cursor } : null),
});

export const marketListDestination = (section: string, category: string) => ({
  pathname: '/markets' as const,
  params: { section, category },
});

const CULTURE = ['culture', 'entertainment', 'pop culture'];

/** Whether a market is filed under a category of the lists. */
export function cardMatchesCategory(category: string | null | undefined, key: string): boolean {
  if (key === 'all') return true;
  const name = firstCategory(category);
  // Culture takes in three names, while the other keys must equal the first category exactly.
  return key === 'culture' ? CULTURE.includes(name) : name === key;
}

/*
 * Defines the choices for sorting and status and applies them to markets already held. Filtering
 * comes first, then each kept market gets a number and the lowest number leads. The input array is
 * left unchanged.
 */
import { isFigure } from '../../lib/shape';
import type { MarketSummary } from '../../server/records/markets';

export const SORTS = [
  { key: 'trending', label: 'Default order' },
  { key: 'liquidity', label: 'Liquidity' },
  { key: 'volume', label: '24h volume' },
  { key: 'closing', label: 'Closing soon' },
] as const;
export const STATUSES = ['Active', 'Resolved', 'All'] as const;

export type SearchFilters = {
  sort: (typeof SORTS)[number]['key'] | null;
  status: (typeof STATUSES)[number] | null;
};

/**
 * Null means nothing was chosen: the found order stays and no market is dropped.
 */
export const EMPTY_SEARCH_FILTERS: SearchFilters = { sort: null, status: null };

/** Markets without the figure come last, whichever way it sorts. */
const finite = (value: unknown, other: number) => (isFigure(value) ? value : other);

/**
 * Lower ranks come first, so larger figures are negated: volumes 2 and 9 become -2 and -9, and 9
 * leads. A missing figure ends as positive infinity in all three.
 */
const RANKS: Partial<Record<string, (market: MarketSummary) => number>> = {
  volume: ({ volume24hUsd }) => -finite(volume24hUsd, Number.NEGATIVE_INFINITY),
  liquidity: ({ liquidityUsd }) => -finite(liquidityUsd, Number.NEGATIVE_INFINITY),
  closing: ({ closesAtMs }) => finite(closesAtMs, Number.POSITIVE_INFINITY),
};

const isKept = ({ tradeable, winner }: MarketSummary, status: SearchFilters['status']) => {
  // Strictly true, so a market that doesn't say whether it is tradeable is left out.
  if (status === 'Active') return tradeable === true;
  return status !== 'Resolved' || winner != null;
};

/** Narrows and sorts what a search has found; nothing is asked for it. */
export function filterSearchMarkets<Market extends MarketSummary>(
  markets: readonly Market[],
  { sort, status }: SearchFilters,
): Market[] {
  const kept = markets.filter((market) => isKept(market, status));
  // The default order has no rank, so it returns early like null does.
  const rank = RANKS[sort ?? ''];
  if (!rank) return kept;
  // Equal places are compared first because infinity minus infinity is NaN. Returning 0 keeps
  // markets without a figure in their found order.
  return kept
    .map((market) => ({ market, place: rank(market) }))
    .sort((a, b) => (a.place === b.place ? 0 : a.place - b.place))
    .map(({ market }) => market);
}

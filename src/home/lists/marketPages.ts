import type { MarketPage, MarketSummary } from '../../server/records/markets';

export const nextSearchCursor = ({ hasMore, nextCursor }: MarketPage): string | null =>
  (hasMore && nextCursor) || null;

/** Where the next page begins. A server that sends the same place again has come to its end. */
export function nextMarkets(page: MarketPage, all: readonly MarketPage[]): string | null {
  const next = nextSearchCursor(page);
  return next === all.at(-2)?.nextCursor ? null : next;
}

/** Each market once, where it first stood and as it was last read. */
export function marketsOf(pages: readonly MarketPage[]): MarketSummary[] {
  const markets = pages.flatMap((page) => page.markets);
  return [...new Map(markets.map((market) => [market.conditionId, market])).values()];
}

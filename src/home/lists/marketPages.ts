import type { MarketPage, MarketSummary } from '../../server/records/markets';

/** Where the next page begins. A server that sends the same place again has come to its end. */
export function nextMarkets(
  { hasMore, nextCursor }: MarketPage,
  all: readonly MarketPage[],
): string | null {
  const sent = all.at(-2)?.nextCursor;
  return hasMore && nextCursor && nextCursor !== sent ? nextCursor : null;
}

/** Each market once, where it first stood and as it was last read. */
export function marketsOf(pages: readonly MarketPage[]): MarketSummary[] {
  const markets = pages.flatMap((page) => page.markets);
  return [...new Map(markets.map((market) => [market.conditionId, market])).values()];
}

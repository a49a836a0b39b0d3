import { useMemo } from 'react';
import { useLiveCards } from '../live/prices';
import { activityEmbed } from '../markets/activityEmbed';
import { useTradedMarkets } from '../markets/tradedMarket';
import { marketIds } from '../people/feed/feedItems';
import type { FeedItem } from '../server/records/people';

/** The markets of a feed by condition id, and how its cards show them at the prices of now. */
export function useFeedMarkets(items: readonly FeedItem[], isCurrent: boolean) {
  const ids = useMemo(() => marketIds(items), [items]);
  const markets = useTradedMarkets(ids);
  const live = useLiveCards(
    useMemo(() => [...markets.values()], [markets]),
    isCurrent,
  );
  const embeds = useMemo(
    () =>
      new Map(
        [...markets].map(
          ([id, market], at) => [id, activityEmbed(live[at] ?? market, id)] as const,
        ),
      ),
    [markets, live],
  );
  return { markets, embeds };
}
export type FeedMarkets = ReturnType<typeof useFeedMarkets>;

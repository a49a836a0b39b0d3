/*
 * Takes the markets held in the community state, follows their live prices and makes an embed of
 * each for the rows of a feed.
 */
import { useMemo } from 'react';
import { useLiveCards } from '../live/prices';
import { activityEmbed } from '../markets/activityEmbed';
import type { Community } from './createCommunity';
import { useCommunityState } from './useCommunityState';
import { useFeedActions } from './useFeedActions';

/** The markets of a feed at their prices of now, and what its rows do. */
export function useFeedTools(community: Community, isCurrent: boolean) {
  const markets = useCommunityState(community, 'markets');
  // Memoized so that the list stays the same array until the map is replaced.
  const list = useMemo(() => [...markets.values()], [markets]);
  const live = useLiveCards(list, isCurrent);
  const embeds = useMemo(
    () =>
      new Map(
        [...markets.keys()].flatMap((id, at) => {
          // Keys and values of a map come in the same order, so place `at` in `live` belongs to
          // this id. A market without a live card gets no entry.
          const market = live[at];
          return market ? [[id, activityEmbed(market, id)] as const] : [];
        }),
      ),
    [markets, live],
  );
  return { embeds, ...useFeedActions(community, embeds) };
}
export type FeedTools = ReturnType<typeof useFeedTools>;

import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { activityEmbed } from '../../markets/activityEmbed';
import {
  ensureFeedTradePost,
  getFeed,
  getMe,
  getProfileActivity,
  likePost,
  unlikePost,
} from '../../server/endpoints/accounts';
import { getMarket } from '../../server/endpoints/markets';
import type { MarketSummary } from '../../server/records/markets';
import type { FeedItem } from '../../server/records/people';
import { getSignedIn, useSignedIn } from '../../session/signedIn';
import { useLatest } from '../../ui/useLatest';
import { useLikeFeedback } from '../../ui/useLikeFeedback';
import { type ActivityFeedOptions, createActivityFeed } from './activityFeed';
import { activityItemKey, withoutHidden } from './feedItems';
import { createFeedPresses } from './feedPresses';
import { subscribePostCounts } from './postCounts';
import { feedItemToPost, type TradePostModel } from './tradePostModel';

export type ActivityRow = { key: string; item: FeedItem; post: TradePostModel };

const calls = {
  getMe,
  getFeed,
  getProfileActivity,
  getMarket: (id: string) => getMarket(id),
  likePost,
  unlikePost,
  ensureFeedTradePost,
  now: Date.now,
};

/** A feed of posts and trades with all that their cards show and do. Reads while `active`. */
export function useActivityFeed(active: boolean, options: ActivityFeedOptions = {}) {
  const { pageSize, marketLimit, profileHandle } = options;
  const { identity } = useSignedIn();
  const feed = useMemo(() => {
    const isSignedIn = () => getSignedIn().identity === identity;
    return createActivityFeed({ ...calls, isSignedIn }, { pageSize, marketLimit, profileHandle });
  }, [identity, pageSize, marketLimit, profileHandle]);
  useEffect(() => (active ? feed.activate() : undefined), [feed, active]);
  useEffect(() => subscribePostCounts(feed.adopt), [feed]);

  const state = useSyncExternalStore(feed.subscribe, feed.state, feed.state);
  const { events, emit } = useLikeFeedback(state.viewerId);
  const cue = useLatest(emit);
  const { pressesOf, copyLink } = useMemo(
    () => createFeedPresses(feed, (key, kind) => cue.current(key, kind)),
    [feed, cue],
  );

  const markets = useMemo(() => [...state.markets.values()], [state.markets]);
  // The same object until there is news of it, whatever else its screen draws again for.
  return useMemo(() => {
    const { failed, error, hasMore, paging, pageError } = state;
    const items = state.items && withoutHidden(state.items);

    /** One row for each entry; `live` are the same markets at their live prices. */
    function rows(live: readonly MarketSummary[] = []): ActivityRow[] {
      const now = Date.now();
      const embeds = new Map(
        [...state.markets].map(([id, market], at) => [
          id,
          activityEmbed(live[at] ?? market, id, now),
        ]),
      );
      return (items ?? []).map((item) => {
        const key = activityItemKey(item);
        const seen = { embeds, counts: feed.countsOf(item), likeFeedback: events[key], now };
        return { key, item, post: { ...feedItemToPost(item, seen), ...pressesOf(item) } };
      });
    }

    return {
      items,
      failed,
      error,
      hasMore,
      paging,
      pageError,
      markets,
      rows,
      copyLink,
      refresh: feed.refresh,
      loadMore: feed.loadMore,
    };
  }, [feed, state, events, markets, pressesOf, copyLink]);
}
export type ActivityFeed = ReturnType<typeof useActivityFeed>;

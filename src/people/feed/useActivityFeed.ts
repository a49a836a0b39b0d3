import { useMemo, useState } from 'react';
import { useSteadyList } from '../../live/useSteadyList';
import { activityEmbed } from '../../markets/activityEmbed';
import { useTradedMarkets } from '../../markets/tradedMarket';
import type { MarketSummary } from '../../server/records/markets';
import type { FeedItem } from '../../server/records/people';
import { useLatest } from '../../ui/useLatest';
import { usePages } from '../../ui/useReading';
import { useShown } from '../../ui/useShown';
import { likes } from '../useLikes';
import { type ActivityFeedOptions, activityPages, entriesOf, isOfAccount } from './activityFeed';
import { activityItemKey, marketIds, withoutHidden } from './feedItems';
import { createFeedPresses, type FeedFailure } from './feedPresses';
import { feedItemToPost, type TradePostModel } from './tradePostModel';

export type ActivityRow = { key: string; item: FeedItem; post: TradePostModel };

/**
 * A feed of posts and trades with all that their cards show and do. It is read, and what a press has
 * begun goes on, only while the screen is `active`. Markets are read for the first `near` entries.
 */
export function useActivityFeed(
  active: boolean,
  options: ActivityFeedOptions = {},
  near = Number.POSITIVE_INFINITY,
) {
  const { marketLimit, profileHandle } = options;
  const pages = usePages(activityPages, options, { isWanted: active });
  const { value, readAt, pull, paging } = pages;
  const pageError = pages.nextError !== undefined;
  // A profile that can no longer be read shows nothing of what it showed before.
  const isGone = profileHandle !== undefined && (pageError || pages.error !== undefined);
  const failed = isGone || pages.error !== undefined;
  const hasMore = pages.hasMore && !isGone;
  const viewerId = value?.[0]?.viewerId;

  const isKnown = isGone || value !== undefined || isOfAccount(pages.error);

  const held = useMemo(() => (isGone || !value ? [] : entriesOf(value)), [value, isGone]);
  const ids = useMemo(() => marketIds(held.slice(0, near), marketLimit), [held, near, marketLimit]);
  const marketsById = useTradedMarkets(ids);
  const markets = useMemo(() => [...marketsById.values()], [marketsById]);
  // A read can tell that its market is hidden.
  const entries = useSteadyList(withoutHidden(held));
  const items = isKnown ? entries : null;
  const counts = useShown(likes.subscribe, () => entries.map((item) => likes.of(item, readAt)));

  const [failure, setFailure] = useState<FeedFailure | null>(null);
  const latest = useLatest({ active, viewerId, entries, readAt, marketsById, pages });
  const [{ pressesOf, copyLink }] = useState(() =>
    createFeedPresses(() => latest.current, setFailure),
  );

  // The same object until there is news of it, whatever else its screen draws again for.
  return useMemo(() => {
    /** One row for each entry; `live` are the same markets at their live prices. */
    function rows(live: readonly MarketSummary[] = []): ActivityRow[] {
      const now = Date.now();
      const embeds = new Map(
        [...marketsById].map(([id, market], at) => [
          id,
          activityEmbed(live[at] ?? market, id, now),
        ]),
      );
      return entries.flatMap((item, at) => {
        const shown = counts[at];
        if (!shown) return [];
        const post = feedItemToPost(item, embeds, { counts: shown, now });
        const key = activityItemKey(item);
        const error = failure?.key === key ? failure.text : undefined;
        return { key, item, post: { ...post, ...pressesOf(item, viewerId), error } };
      });
    }

    return {
      items,
      failed,
      /** The card that was pressed says it too. */
      error: failure?.text ?? null,
      hasMore,
      paging,
      pageError,
      markets,
      rows,
      copyLink,
      refresh: pull,
      /** Comes as often as somebody scrolls to the end. */
      loadMore: () => latest.current.pages.more(),
      /** For a press, which also tries again what has failed. */
      tryMore() {
        const { more, tryMore } = latest.current.pages;
        if (failed || pageError) tryMore();
        else more();
      },
    };
  }, [
    items,
    failed,
    failure,
    hasMore,
    paging,
    pageError,
    marketsById,
    markets,
    entries,
    counts,
    viewerId,
    pull,
    latest,
    pressesOf,
    copyLink,
  ]);
}
export type ActivityFeed = ReturnType<typeof useActivityFeed>;

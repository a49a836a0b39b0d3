import { router } from 'expo-router';
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { likes } from '../people/useLikes';
import { getTradePosts } from '../server/endpoints/accounts';
import { useShown } from '../ui/useShown';
import { atomicUsd } from './amounts';
import type { InsightsData } from './insightsData';
import { createTradeSocial } from './tradeSocial';

/** The trades that a post can be about. */
function tradedOrderIds({ agg, orders }: InsightsData): string[] {
  const ids = agg
    ? agg.orders.map(({ journalOrderId, sharesRaw }) =>
        (atomicUsd(sharesRaw) ?? 0) > 0 ? journalOrderId : null,
      )
    : orders.map(({ id, state }) => (state === 'filled' || state === 'settled' ? id : null));
  return [...new Set(ids.filter((id) => id !== null))];
}

type Insights = { data: InsightsData | null; isCurrent: () => boolean };

export function useTradeSocial({ data, isCurrent }: Insights) {
  const userId = data?.userId ?? '';
  const social = useMemo(
    () => createTradeSocial({ userId, isCurrent, likes, getTradePosts, now: Date.now }),
    [userId, isCurrent],
  );
  const isShown = useLivePriceFocus();
  // As one text: the same trades in a newer answer are no reason to ask again.
  const ids = data ? tradedOrderIds(data).join() : '';
  useEffect(() => {
    if (isShown && userId) return social.read(ids ? ids.split(',') : []);
  }, [social, isShown, userId, ids]);
  const { error } = useSyncExternalStore(social.subscribe, social.state, social.state);
  const shown = useShown(likes.subscribe, () =>
    Object.fromEntries(ids.split(',').map((id) => [id, social.shownOf(id)])),
  );

  return {
    shown,
    error,
    toggleLike: social.toggleLike,
    async openComments(orderId: string): Promise<void> {
      const postId = await social.openComments(orderId);
      if (postId !== null && isCurrent()) router.push(`/post/${encodeURIComponent(postId)}`);
    },
  };
}

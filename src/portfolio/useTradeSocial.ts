import { router } from 'expo-router';
import { useState } from 'react';
import { likes } from '../people/useLikes';
import { getTradePosts } from '../server/endpoints/accounts';
import { createReading } from '../ui/reading';
import { useHeldWhile } from '../ui/useHeldWhile';
import { useReading } from '../ui/useReading';
import { useShown } from '../ui/useShown';
import { atomicUsd } from './amounts';
import type { InsightsData } from './insightsData';
import { ownTrade, readTradePosts, socialOf, type TradePosts } from './tradeSocial';

const tradePosts = createReading(
  'own trade posts',
  ({ userId, orderIds }: { userId: string; orderIds: readonly string[] }) =>
    readTradePosts(getTradePosts, userId, orderIds),
);
const NO_POSTS: TradePosts = {};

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

/** Likes and comments on the viewer's own trades. */
export function useTradeSocial({ data, isCurrent }: Insights) {
  const userId = data?.userId ?? '';
  const orderIds = data ? tradedOrderIds(data) : [];
  const reading = useReading(tradePosts, orderIds.length > 0 ? { userId, orderIds } : null);
  // A new trade doesn't take the counts from the others until it has its own.
  const { posts, readAt } = useHeldWhile(reading.value === undefined, {
    posts: reading.value ?? NO_POSTS,
    readAt: reading.readAt,
  });
  const [error, setError] = useState<string | null>(null);
  const tradeOf = (orderId: string) => ownTrade(userId, orderId, posts);
  const shown = useShown(likes.subscribe, () =>
    Object.fromEntries(
      orderIds.map((id) => [id, socialOf(tradeOf(id), likes.of(tradeOf(id), readAt))]),
    ),
  );

  return {
    shown,
    error,
    async toggleLike(orderId: string): Promise<void> {
      const trade = tradeOf(orderId);
      if (likes.of(trade, readAt).busy) return;
      setError(null);
      const refusal = await likes.toggle(userId, trade, readAt);
      if (!isCurrent()) return;
      if (refusal) setError(refusal.text);
      else void tradePosts.expire();
    },
    async openComments(orderId: string): Promise<void> {
      setError(null);
      try {
        const postId = await likes.threadFor(tradeOf(orderId));
        if (isCurrent()) router.push(`/post/${encodeURIComponent(postId)}`);
      } catch {
        if (isCurrent()) setError('Could not open comments. Please try again.');
      }
    },
  };
}

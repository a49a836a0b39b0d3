import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { likes, useLikes } from '../people/useLikes';
import { getTradePosts } from '../server/endpoints/accounts';
import { createReading } from '../ui/reading';
import { useHeldWhile } from '../ui/useHeldWhile';
import { useReading } from '../ui/useReading';
import { ownTrade, type TradePosts } from './tradeSocial';

type Part = { userId: string; orderIds: readonly string[] };

const tradePosts = createReading(
  'own trade posts',
  async ({ userId, orderIds }: Part): Promise<TradePosts> =>
    (await getTradePosts(userId, orderIds)).posts,
  // Cards come and go as the list is scrolled.
  { freshMs: 30_000 },
);
const NO_POSTS: TradePosts = {};

/** Whoever comes back to the list sees what others have said meanwhile. */
export const useFreshTradeSocial = () =>
  useFocusEffect(useCallback(() => void tradePosts.expire(), []));

export type ListedTrade = Part & {
  orderId: string;
  isCurrent: () => boolean;
  onError: (text: string | null) => void;
};

/** Likes and comments on one of the viewer's own trades; `orderIds` are read together. */
export function useTradeSocial({ userId, orderId, orderIds, isCurrent, onError }: ListedTrade) {
  const part = { userId, orderIds };
  const reading = useReading(tradePosts, part);
  // A new trade moves the others into other parts, and doesn't take their counts until those are read.
  const { posts, readAt } = useHeldWhile(reading.value === undefined, {
    posts: reading.value ?? NO_POSTS,
    readAt: reading.readAt,
  });
  const trade = ownTrade(userId, orderId, posts);
  const { liked, likes: likeCount, replies: commentCount, feedback } = useLikes(trade, readAt);

  return {
    social: { liked, likeCount, commentCount },
    likeFeedback: feedback,
    async toggleLike(): Promise<void> {
      if (likes.of(trade, readAt).busy) return;
      onError(null);
      const refusal = await likes.toggle(userId, trade, readAt);
      if (!isCurrent()) return;
      if (refusal) onError(refusal.text);
      else void tradePosts.expire(part);
    },
    async openComments(): Promise<void> {
      onError(null);
      try {
        const postId = await likes.threadFor(trade);
        if (isCurrent()) router.push(`/post/${encodeURIComponent(postId)}`);
      } catch {
        if (isCurrent()) onError('Could not open comments. Please try again.');
      }
    },
  };
}

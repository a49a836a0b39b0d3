/*
 * Brings together one post's reading, the viewer, and the liking, sharing and following done from
 * its page. Each action goes through `attempt`, which clears the last error, counts the action as
 * running and keeps the sentence it returns, if any, as the new error. `useComments` sends and
 * deletes through the same `attempt`, so its work holds off a refresh too.
 */
import { useCallback, useRef, useState } from 'react';
import { following } from '../people/following';
import type { Likeable } from '../people/likes';
import { useViewerId } from '../people/ownAccount';
import { follows, useFollow } from '../people/useFollows';
import { likes } from '../people/useLikes';
import { shareText } from '../platform/share';
import { isGone } from '../server/apiError';
import { useLatest } from '../ui/useLatest';
import { useReading } from '../ui/useReading';
import { postReading } from './postPage';
import { postShareText } from './postText';

/** One post, and what the viewer does with it and its author. */
export function usePostPage(id: string) {
  const reading = useReading(postReading, id);
  const { value: detail, readAt, refreshing, again } = reading;
  const viewerId = useViewerId();
  const latest = useLatest({ viewerId, detail, readAt });
  /** What the last action failed with. */
  const [error, setError] = useState<string | null>(null);

  // A count and not a flag, because actions may overlap: with a like and a share running, the
  // first to end leaves 1, and `refresh` still does nothing.
  const running = useRef(0);
  const attempt = useCallback(async (act: () => Promise<string | null | undefined>) => {
    running.current += 1;
    setError(null);
    // `act` has to turn its failures into a sentence. A rejection would skip the lines below and
    // leave the count raised.
    const refusal = await act();
    if (refusal) setError(refusal);
    running.current -= 1;
  }, []);

  const toggleLike = useCallback(
    (item: Likeable) =>
      attempt(async () => {
        const { viewerId, readAt } = latest.current;
        const refusal = viewerId && (await likes.toggle(viewerId, item, readAt));
        if (!refusal) return null;
        // The comment has been deleted, or the post.
        if (isGone(refusal.cause)) void postReading.expire(id);
        // A comment's like passes on the refusal's own text; a post's like gets a fixed sentence.
        return item.comment ? refusal.text : 'Could not update your like. Try again.';
      }),
    [attempt, latest, id],
  );

  // A ref, so that a second press is turned away before any new render.
  const isSharing = useRef(false);
  /** Sends the post to friends, in its own words or in those of a comment. */
  const sharePost = useCallback(
    (words?: string) =>
      attempt(async () => {
        const { detail } = latest.current;
        if (!detail || isSharing.current) return null;
        isSharing.current = true;
        try {
          await shareText(postShareText(detail.post, words));
          return null;
        } catch {
          return 'Could not share this post. Try again.';
        } finally {
          isSharing.current = false;
        }
      }),
    [attempt, latest],
  );

  const authorId = detail?.post.userId ?? '';
  // Null until the post is loaded, and on the viewer's own post, which leaves nobody to follow.
  const follower = detail && viewerId !== authorId ? viewerId : null;
  const followed = useReading(following, follower);
  // False merely stands in while the list is unread; `following` below gives null then.
  const served = { follows: followed.value?.has(authorId) ?? false, readAt: followed.readAt };
  const follow = useFollow(authorId, served);

  return {
    reading,
    detail,
    readAt,
    viewerId,
    error,
    attempt,
    toggleLike,
    sharePost,
    refreshing,
    refresh() {
      if (running.current > 0) return;
      again();
      followed.again();
    },
    /** Null while unknown, and for the viewer's own post. */
    following: follower && followed.value ? follow.follows : null,
    toggleFollow: () =>
      attempt(async () => follower && (await follows.toggle(follower, authorId, served))?.text),
  };
}

export type PostPage = ReturnType<typeof usePostPage>;

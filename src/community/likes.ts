/*
 * Shows a like at once, sends it, and puts the old counts back if it was refused or not sent. The
 * overrides live in the store's social map, under a key that a trade shares with its post; a key
 * in liking is closed to further taps and to counts from elsewhere. A version() taken before a
 * read and handed to accept() with the reply tells whether a like came between, in which case the
 * overrides stay.
 */
import { type PostCounts, publishPostCounts } from '../people/feed/postCounts';
import type { FeedItem } from '../server/records/people';
import type { LikeFeedbackKind } from '../ui/useLikeFeedback';
import { type CommunityStore, viewerOf } from './communityState';
import { type FeedSocial, feedKey, feedSocialKey, serverSocial } from './feedModel';

export type LikeCalls = {
  likePost: (userId: string, postId: string) => Promise<unknown>;
  unlikePost: (userId: string, postId: string) => Promise<unknown>;
  ensureFeedTradePost: (traderId: string, orderId: string) => Promise<{ post: { id: string } }>;
};

const knownPost = (item: FeedItem): string | undefined =>
  item.type === 'post' ? item.post.id : item.trade.post?.id;

/** The viewer's likes, shown before the server knows of them. */
export function createLikes(store: CommunityStore, calls: LikeCalls) {
  // Holds promises, not ids, so two callers that need the same trade's post at once share one
  // request.
  const threads = new Map<string, Promise<string>>();
  /** Posts made here, by the trade that they discuss. */
  const made = new Map<string, string>();
  /** Grows with every like, so that counts read before it are known to be old. */
  let version = 0;

  const setSocial = (key: string, social: FeedSocial) =>
    store.set({ social: new Map(store.get().social).set(key, social) });

  function setLiking(key: string, isLiking: boolean): void {
    // Raised at the start and at the end of a like, so a read begun while the like was under way
    // counts as old too.
    version++;
    const liking = new Set(store.get().liking);
    if (isLiking) liking.add(key);
    else liking.delete(key);
    store.set({ liking });
  }

  /** The post under which an entry is discussed; a trade gets one when first needed. */
  function threadFor(item: FeedItem): Promise<string> {
    const known = knownPost(item);
    if (known || item.type === 'post') return Promise.resolve(known ?? '');
    const key = feedKey(item);
    const held = threads.get(key);
    if (held) return held;
    const { userId, orderId } = item.trade;
    const thread = calls.ensureFeedTradePost(userId, orderId).then(({ post }) => post.id);
    threads.set(key, thread);
    // adopt needs the id to find the trade while the feed still lists no post for it. A failure is
    // forgotten, so the next call asks again.
    thread.then(
      (postId) => made.set(key, postId),
      () => threads.delete(key),
    );
    return thread;
  }

  return {
    threadFor,
    version: () => version,

    /** Lets the server's counts stand again, unless they are older than a like. */
    accept(items: readonly FeedItem[], since: number): void {
      const { social, liking } = store.get();
      if (since !== version) return;
      // A read that began and ended within one like passes the version check, so keys still in
      // liking have to be left out here.
      const settled = items.map(feedSocialKey).filter((key) => social.has(key) && !liking.has(key));
      if (settled.length === 0) return;
      store.set({ social: new Map([...social].filter(([key]) => !settled.includes(key))) });
    },

    /** Takes over what another screen has made of a post's counts. */
    adopt({ viewerId, postId, ...counts }: PostCounts): void {
      const { feed, followingFeed, liking } = store.get();
      if (viewerId !== viewerOf(store.get())) return;
      for (const item of [...(feed.value ?? []), ...(followingFeed.value ?? [])]) {
        const key = feedSocialKey(item);
        if ((knownPost(item) ?? made.get(feedKey(item))) !== postId || liking.has(key)) continue;
        version++;
        setSocial(key, counts);
      }
    },

    async toggle(
      item: FeedItem,
      cue: (key: string, kind: LikeFeedbackKind) => void,
    ): Promise<void> {
      const key = feedSocialKey(item);
      const { active, social, liking } = store.get();
      const viewerId = viewerOf(store.get());
      if (!viewerId || !active || liking.has(key)) return;
      // An override wins over the item, whose counts may date from before an earlier like.
      const before = social.get(key) ?? serverSocial(item);
      const { liked } = before;
      // The floor matters where the counts disagree: liked with 0 likes gives max(0, -1) = 0.
      const after = {
        ...before,
        liked: !liked,
        likes: Math.max(0, before.likes + (liked ? -1 : 1)),
      };
      cue(key, liked ? 'unlike' : 'like');
      store.set({ actionError: null });
      setLiking(key, true);
      setSocial(key, after);

      // Stays null unless the call went through, so a failure and a tab left too early share one
      // rollback.
      let postId: string | null = null;
      try {
        const thread = await threadFor(item);
        // Nothing is sent from a screen that was left.
        if (store.get().active) {
          await (liked ? calls.unlikePost : calls.likePost)(viewerId, thread);
          postId = thread;
        }
      } catch {
        if (store.get().active) {
          store.set({ actionError: 'Could not update your like. Please try again.' });
        }
      }
      if (postId === null) {
        cue(key, 'rollback');
        setSocial(key, before);
      }
      // Freed before the counts are published, since adopt passes over keys that are still in
      // liking.
      setLiking(key, false);
      if (postId !== null) publishPostCounts({ viewerId, postId, ...after });
    },
  };
}

export type Likes = ReturnType<typeof createLikes>;

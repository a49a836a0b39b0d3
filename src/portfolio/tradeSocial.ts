import { createState } from '../lib/state';
import type { Likes } from '../people/likes';
import type { getTradePosts } from '../server/endpoints/accounts';
import type { TradePostSummary } from '../server/records/people';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';

export type TradeSocial = TradePostSummary;

type Setup = {
  userId: string;
  isCurrent: () => boolean;
  likes: Likes;
  getTradePosts: typeof getTradePosts;
  now: () => number;
};
type ReadPost = TradeSocial & { readAt: number };
type Posts = Readonly<Record<string, ReadPost>>;
type State = { posts: Posts; error: string | null };

/** A longer list would not fit into one address. */
const IDS_AT_ONCE = 50;

/** Likes and comments on the viewer's own trades. */
export function createTradeSocial({ userId, isCurrent, likes, getTradePosts, now }: Setup) {
  const state = createState<State>({ posts: {}, error: null });
  let reads = 0;

  async function readPosts(orderIds: readonly string[]): Promise<Posts> {
    const readAt = now();
    const ids = [...new Set(orderIds)];
    const chunks = Array.from({ length: Math.ceil(ids.length / IDS_AT_ONCE) }, (_, at) =>
      ids.slice(at * IDS_AT_ONCE, (at + 1) * IDS_AT_ONCE),
    );
    const replies = await Promise.all(chunks.map((chunk) => getTradePosts(userId, chunk)));
    const posts = replies.flatMap((reply) => Object.entries(reply.posts));
    return Object.fromEntries(posts.map(([id, post]) => [id, { ...post, readAt }]));
  }

  function tradeOf(orderId: string) {
    const read = state.get().posts[orderId];
    const post = read && {
      id: read.postId,
      likeCount: read.likeCount,
      commentCount: read.commentCount,
      likedByViewer: read.liked,
    };
    return { item: { trade: { userId, orderId, post, own: true } }, at: read?.readAt ?? 0 };
  }

  /** A trade's card, as its likes and comments stand now. */
  function shownOf(orderId: string): { social: TradeSocial; likeFeedback?: LikeFeedbackEvent } {
    const { item, at } = tradeOf(orderId);
    const { liked, likes: likeCount, replies: commentCount, feedback } = likes.of(item, at);
    const postId = item.trade.post?.id ?? '';
    return { social: { postId, likeCount, commentCount, liked }, likeFeedback: feedback };
  }

  return {
    subscribe: state.subscribe,
    state: state.get,
    shownOf,

    async toggleLike(orderId: string): Promise<void> {
      const { item, at } = tradeOf(orderId);
      if (likes.of(item, at).busy) return;
      state.set({ error: null });
      const refusal = await likes.toggle(userId, item, at);
      if (!isCurrent()) return;
      if (refusal) {
        state.set({ error: refusal.text });
        return;
      }
      // The like stands, whether or not its new count can be read.
      const news = await readPosts([orderId]).catch(() => ({}));
      if (isCurrent()) state.set({ posts: { ...state.get().posts, ...news } });
    },

    /** Gives the way to drop a read that isn't wanted any more. */
    read(orderIds: readonly string[]): () => void {
      const turn = ++reads;
      state.set({ error: null });
      if (orderIds.length > 0) {
        readPosts(orderIds).then(
          (posts) => {
            if (turn === reads) state.set({ posts });
          },
          () => undefined,
        );
      }
      return () => {
        if (turn === reads) reads++;
      };
    },

    /** The post under which a trade is discussed; null when it can't be opened. */
    async openComments(orderId: string): Promise<string | null> {
      state.set({ error: null });
      try {
        return await likes.threadFor(tradeOf(orderId).item);
      } catch {
        if (isCurrent()) state.set({ error: 'Could not open comments. Please try again.' });
        return null;
      }
    },
  };
}

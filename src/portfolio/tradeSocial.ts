import { createListeners } from '../lib/listeners';
import type {
  ensureTradePost,
  getTradePosts,
  likePost,
  unlikePost,
} from '../server/endpoints/accounts';
import type { TradePostSummary } from '../server/records/people';
import type { LikeFeedbackKind } from '../ui/useLikeFeedback';

export type TradeSocial = TradePostSummary;

type Setup = {
  userId: string;
  isCurrent: () => boolean;
  cue: (orderId: string, kind: LikeFeedbackKind) => void;
  getTradePosts: typeof getTradePosts;
  ensureTradePost: (userId: string, orderId: string) => ReturnType<typeof ensureTradePost>;
  likePost: typeof likePost;
  unlikePost: typeof unlikePost;
};
type Posts = Readonly<Record<string, TradeSocial>>;
type State = { posts: Posts; error: string | null };

/** A longer list would not fit into one address. */
const IDS_AT_ONCE = 50;
const NO_POST: TradeSocial = { postId: '', likeCount: 0, commentCount: 0, liked: false };

const flipped = (post: TradeSocial): TradeSocial => ({
  ...post,
  liked: !post.liked,
  likeCount: Math.max(0, post.likeCount + (post.liked ? -1 : 1)),
});

/** Likes and comments on the viewer's own trades. */
export function createTradeSocial({ userId, isCurrent, cue, ...calls }: Setup) {
  const changed = createListeners();
  const liking = new Set<string>();
  let state: State = { posts: {}, error: null };
  let reads = 0;

  function change(next: Partial<State>): void {
    state = { ...state, ...next };
    changed.emit();
  }
  const set = (orderId: string, post: TradeSocial) =>
    change({ posts: { ...state.posts, [orderId]: post } });

  async function readPosts(orderIds: readonly string[]): Promise<Posts> {
    const ids = [...new Set(orderIds)];
    const chunks = Array.from({ length: Math.ceil(ids.length / IDS_AT_ONCE) }, (_, at) =>
      ids.slice(at * IDS_AT_ONCE, (at + 1) * IDS_AT_ONCE),
    );
    const replies = await Promise.all(chunks.map((chunk) => calls.getTradePosts(userId, chunk)));
    return Object.assign({}, ...replies.map(({ posts }) => posts));
  }

  async function postOf(orderId: string): Promise<string> {
    const { post } = await calls.ensureTradePost(userId, orderId);
    if (!isCurrent()) throw new Error('Account changed');
    const known = state.posts[orderId];
    set(orderId, {
      postId: post.id,
      likeCount: known?.likeCount ?? post.likeCount ?? 0,
      commentCount: post.commentCount ?? 0,
      liked: known?.liked ?? false,
    });
    return post.id;
  }

  async function toggleLike(orderId: string): Promise<void> {
    if (liking.has(orderId)) return;
    liking.add(orderId);
    const before = state.posts[orderId];
    const wasLiked = before?.liked ?? false;
    change({ error: null });
    set(orderId, flipped(before ?? NO_POST));
    cue(orderId, wasLiked ? 'unlike' : 'like');
    try {
      const postId = await postOf(orderId);
      await (wasLiked ? calls.unlikePost : calls.likePost)(userId, postId);
      // The like stands, whether or not its new count can be read.
      const news = await readPosts([orderId]).catch(() => ({}));
      if (isCurrent()) change({ posts: { ...state.posts, ...news } });
    } catch {
      if (!isCurrent()) return;
      cue(orderId, 'rollback');
      set(orderId, before ?? flipped(state.posts[orderId] ?? NO_POST));
      change({ error: 'Could not update your like. Please try again.' });
    } finally {
      liking.delete(orderId);
    }
  }

  return {
    subscribe: changed.add,
    state: () => state,
    toggleLike,

    /** Gives the way to drop a read that isn't wanted any more. */
    read(orderIds: readonly string[]): () => void {
      const turn = ++reads;
      change({ error: null });
      if (orderIds.length > 0) {
        readPosts(orderIds).then(
          (posts) => {
            if (turn !== reads) return;
            const busy = [...liking].flatMap((id) => {
              const post = state.posts[id];
              return post ? [[id, post]] : [];
            });
            change({ posts: { ...posts, ...Object.fromEntries(busy) } });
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
      change({ error: null });
      try {
        return await postOf(orderId);
      } catch {
        if (isCurrent()) change({ error: 'Could not open comments. Please try again.' });
        return null;
      }
    },
  };
}

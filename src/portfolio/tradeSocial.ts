import { own } from '../lib/record';
import type { Likeable, ShownLikes } from '../people/likes';
import type { getTradePosts } from '../server/endpoints/accounts';
import type { TradePostSummary } from '../server/records/people';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';

export type TradeSocial = TradePostSummary;
export type TradePosts = Readonly<Record<string, TradePostSummary>>;

/** A longer list would not fit into one address. */
const IDS_AT_ONCE = 50;

export async function readTradePosts(
  read: typeof getTradePosts,
  userId: string,
  orderIds: readonly string[],
): Promise<TradePosts> {
  const chunks = Array.from({ length: Math.ceil(orderIds.length / IDS_AT_ONCE) }, (_, at) =>
    orderIds.slice(at * IDS_AT_ONCE, (at + 1) * IDS_AT_ONCE),
  );
  const replies = await Promise.all(chunks.map((chunk) => read(userId, chunk)));
  return Object.fromEntries(replies.flatMap(({ posts }) => Object.entries(posts)));
}

/** One of the viewer's own trades, as `likes` knows it. */
export function ownTrade(userId: string, orderId: string, posts: TradePosts) {
  const read = own(posts, orderId);
  const post = read && {
    id: read.postId,
    likeCount: read.likeCount,
    commentCount: read.commentCount,
    likedByViewer: read.liked,
  };
  return { trade: { userId, orderId, post, own: true } } satisfies Likeable;
}

/** What a trade's card shows of them. */
export const socialOf = (
  { trade }: ReturnType<typeof ownTrade>,
  { liked, likes, replies, feedback }: ShownLikes,
): { social: TradeSocial; likeFeedback?: LikeFeedbackEvent } => ({
  social: { postId: trade.post?.id ?? '', likeCount: likes, commentCount: replies, liked },
  likeFeedback: feedback,
});

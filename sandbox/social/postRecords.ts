/*
 * Finds posts and shapes posts, trades and comments into the records that endpoints send. A post
 * lives either in social.posts or among the market notes, and postById hides that difference from
 * callers. Trades are tied to posts through tradePosts, which is keyed by order id. Likes and
 * comment counts are worked out for the viewer who asks.
 */
import { own } from '../../src/lib/record';
import { listingById } from '../markets/catalogue';
import { commentsOn, likesOf, noteById, noteRecord } from '../markets/notes';
import { publicSummary } from '../markets/traders';
import { isoTime } from '../money/amounts';
import type { Sandbox } from '../sandbox';
import { notFound } from './input';
import { canSee } from './people';
import type { MadeTrade } from './trades';
import type { Comment, Post } from './world';

/**
 * The post store is asked first, so an entry there wins over a note with the same id.
 */
export const postById = (sandbox: Sandbox, postId: string): Post | null =>
  own(sandbox.world.social.posts, postId) ?? noteById(sandbox, postId);

export function postFor(sandbox: Sandbox, viewerId: string, postId: string): Post {
  const post = postById(sandbox, postId);
  // A post the viewer may not see is answered like one that does not exist.
  if (!post || !canSee(sandbox, viewerId, post.userId)) throw notFound();
  return post;
}

export function postRecord(sandbox: Sandbox, post: Post, viewerId: string) {
  const { post: record } = noteRecord(sandbox, post, viewerId);
  const { conditionId, trade } = post;
  // Starts from the record that notes use and adds the market and trade only when the post has
  // them.
  return {
    ...record,
    ...(conditionId && { conditionId }),
    ...(trade && { tradeRef: { ...trade, ...tradeRefOf(sandbox, post) } }),
  };
}

function tradeRefOf(sandbox: Sandbox, { id, conditionId }: Post) {
  const listing = listingById(conditionId, sandbox.now());
  // The link runs from order to post, so going back from the post means searching the values.
  const traded = Object.values(sandbox.world.social.tradePosts).find(({ postId }) => postId === id);
  // The title is left out once the market is no longer listed. Venue and amounts come from the
  // copy kept in tradePosts, so they do not depend on the listing.
  return {
    venueMarketId: conditionId,
    ...(listing && { title: listing.ladder?.title ?? listing.market.question }),
    ...(traded && {
      venue: traded.venue,
      amountAtomic: String(traded.cost),
      sharesAtomic: String(traded.shares),
    }),
  };
}

/** The post under a trade, as lists of trades carry it. */
export function tradePostOf(sandbox: Sandbox, orderId: string, viewerId: string) {
  // The result is null when nobody has opened a post for this order, or when the linked post no
  // longer exists.
  const known = own(sandbox.world.social.tradePosts, orderId);
  const post = known ? postById(sandbox, known.postId) : null;
  return (
    post && {
      id: post.id,
      likeCount: likesOf(post),
      commentCount: commentsOn(sandbox, post, viewerId).length,
      likedByViewer: post.likedBy.includes(viewerId),
    }
  );
}

/**
 * A trade filled at one venue carries its name; several venues, or none, are reported as agg.
 */
export const tradeRecord = (sandbox: Sandbox, trade: MadeTrade, viewerId: string) => ({
  orderId: trade.orderId,
  userId: trade.userId,
  venueMarketId: trade.conditionId,
  side: trade.side,
  outcome: trade.outcome,
  venue: trade.venues.length === 1 ? trade.venues[0] : 'agg',
  venues: trade.venues,
  filledSizeAtomic: String(trade.shares),
  costAtomic: String(trade.cost),
  at: isoTime(trade.atMs),
  post: tradePostOf(sandbox, trade.orderId, viewerId),
});

/**
 * The like count adds a stored number to the accounts that liked the comment: 3 stored and 2
 * accounts give 5.
 */
export const commentRecord = (sandbox: Sandbox, comment: Comment, viewerId: string) => ({
  id: comment.id,
  postId: comment.postId,
  userId: comment.userId,
  ...(comment.parentCommentId && { parentCommentId: comment.parentCommentId }),
  body: comment.body,
  createdAt: isoTime(comment.createdAtMs),
  likeCount: comment.likes + comment.likedBy.length,
  likedByViewer: comment.likedBy.includes(viewerId),
  author: publicSummary(sandbox, comment.userId),
});

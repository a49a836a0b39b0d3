import { own } from '../lib/record';
import type { Likeable } from '../people/likes';
import type { TradePostSummary } from '../server/records/people';

export type TradePosts = Readonly<Record<string, TradePostSummary>>;

/** About two screens of cards; a list of hundreds would not fit into one address. */
const IDS_AT_ONCE = 20;

/** The trades of a list, each with those whose counts are read together with its own. */
export function readTogether(
  rows: readonly { orderId?: string }[],
): ReadonlyMap<string, readonly string[]> {
  const ids = [...new Set(rows.flatMap(({ orderId }) => orderId ?? []))];
  return new Map(
    ids.map((id, at) => {
      const start = at - (at % IDS_AT_ONCE);
      return [id, ids.slice(start, start + IDS_AT_ONCE)];
    }),
  );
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

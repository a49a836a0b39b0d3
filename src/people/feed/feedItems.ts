import { isConditionId } from '../../lib/conditionId';
import type { ActivityEmbed } from '../../markets/types';
import { isHiddenCondition } from '../../money/hiddenMarkets';
import type { FeedItem } from '../../server/records/people';
import type { ModerationTarget } from '../moderationSlot';
import { nameOf } from '../personName';

export const activityItemKey = (item: FeedItem): string =>
  item.type === 'post' ? `p-${item.post.id}` : `t-${item.trade.orderId}`;

export const feedAuthorId = (item: FeedItem): string =>
  item.type === 'post' ? item.post.userId : item.trade.userId;

export const feedAuthorName = ({ author }: FeedItem): string => nameOf(author, 'trader');

/** The market that an entry is about. */
export const feedMarketId = (item: FeedItem): string | undefined =>
  item.type === 'post'
    ? (item.post.conditionId ?? item.post.tradeRef?.venueMarketId)
    : item.trade.venueMarketId;
export { feedMarketId as marketIdOf };

/** Without what concerns markets that this platform doesn't show; mostly the same list. */
export function withoutHidden<Items extends readonly FeedItem[] | null>(items: Items) {
  const isShown = (item: FeedItem) => !isHiddenCondition(feedMarketId(item));
  return !items || items.every(isShown) ? items : items.filter(isShown);
}

/** The markets of a feed, each once, as far as they have pages. */
export const marketIds = (items: readonly FeedItem[], limit = Number.POSITIVE_INFINITY) =>
  [...new Set(items.map(feedMarketId).filter(isConditionId))].slice(0, limit);

/** What a card counts, and the post that it counts for; a trade may have none yet. */
export type FeedCounts = { postId: string; likes: number; replies: number; liked: boolean };

/** As the server sent them. */
export function countsFor(item: FeedItem): FeedCounts {
  const post = item.type === 'post' ? item.post : item.trade.post;
  const { likes, comments } = item.type === 'post' ? item.post : {};
  return {
    postId: post?.id ?? '',
    likes: post?.likeCount ?? likes ?? 0,
    replies: post?.commentCount ?? comments ?? 0,
    liked: post?.likedByViewer ?? false,
  };
}

export function feedModerationTarget(item: FeedItem): ModerationTarget {
  const authorId = feedAuthorId(item);
  const author = { authorId, authorName: nameOf(item.author, 'this account') };
  return item.type === 'post'
    ? { ...author, subjectType: 'post', subjectId: item.post.id, label: 'post' }
    : {
        ...author,
        subjectType: 'user',
        subjectId: authorId,
        label: 'account',
        context: `Trade ${item.trade.orderId}`,
      };
}

/** What is sent to friends, with a link to the market. */
export function feedShareText(item: FeedItem, market: ActivityEmbed | undefined): string {
  const id = feedMarketId(item);
  const link = id ? `\nmurn://market/${encodeURIComponent(id)}` : '';
  if (item.type === 'post') return (item.post.body ?? 'Shared on Murn') + link;
  const { side, outcome } = item.trade;
  const { title = 'Murn', tradedMarket } = market ?? {};
  const name = tradedMarket ? `${tradedMarket} (${title})` : title;
  const trader = item.author?.handle || 'A trader';
  return `${trader} ${side === 'buy' ? 'bought' : 'sold'} ${outcome} on ${name}${link}`;
}

/*
 * Turns a feed entry into the flat model that a card draws. `feedItemToPost` finds the entry's
 * market by id, lets `textsOf` word the post or trade, and adds author, counts and age. The press
 * handlers and `error` stay unset here, for the caller to add.
 */
import { activityDate, feedTradeAmounts, tradePill } from '../../markets/marketText';
import { relAge } from '../../markets/relAge';
import type { ActivityEmbed } from '../../markets/types';
import { filledVenues } from '../../markets/venues';
import { venueDisplayName } from '../../money/venueNames';
import type { FeedItem } from '../../server/records/people';
import type { LikeFeedbackEvent } from '../../ui/useLikeFeedback';
import type { ShownLikes } from '../likes';
import { rewardTierBadge } from '../rewardTier';
import { countsFor, feedAuthorName, feedMarketId } from './feedItems';

/** What the card of one post or trade shows. */
export type TradePostModel = {
  author: string;
  avatarUri?: string;
  badge?: string;
  /** The line under the name. */
  stats: string;
  action: string;
  /** What was traded, or what was written. */
  side: string;
  /** `side` is drawn as a pill. */
  sideChip?: boolean;
  size: string;
  note?: string;
  market: ActivityEmbed;
  venues?: string[];
  likes: number;
  replies: number;
  liked?: boolean;
  likeFeedback?: LikeFeedbackEvent;
  age: string;
  date: string;
  /** Why the last press on the card failed. */
  error?: string;
  onOpenMarket?: () => void;
  onLike?: () => void;
  onReply?: () => void;
  onShare?: () => void;
  onOpenAuthor?: () => void;
  onFollow?: () => void;
};

/**
 * Stands in while an entry's market isn't known, so that `market` is always there.
 */
const embedTitled = (title: string): ActivityEmbed => ({ title, meta: '', outcomes: [], tvl: '' });

type Texts = Pick<
  TradePostModel,
  'stats' | 'action' | 'side' | 'sideChip' | 'size' | 'market' | 'venues'
>;

function textsOf(item: FeedItem, embed: ActivityEmbed | undefined): Texts {
  if (item.type === 'post') {
    // What was written takes the place of the pill; without `sideChip` it is drawn as text.
    const side = item.post.body ?? '';
    return { stats: '', action: 'Posted', side, size: '', market: embed ?? embedTitled('') };
  }
  const { venue, venues, side, outcome } = item.trade;
  const filled = filledVenues(venue, [], venues);
  // Falls back to the trade's own venue when no filled one is found. Two names read 'on A + B';
  // without a `venue` the line stays empty.
  const names = (filled.length > 0 ? filled : [venue ?? '']).map(venueDisplayName);
  return {
    stats: venue ? `on ${names.join(' + ')}` : '',
    action: side === 'buy' ? 'Bought' : 'Sold',
    side: tradePill(embed?.tradedMarket, outcome),
    sideChip: true,
    size: feedTradeAmounts(item.trade).size,
    market: embed ?? embedTitled('View market'),
    venues: filledVenues(venue, embed?.venues, venues),
  };
}

type Seen = {
  /** With the viewer's own likes, or else as the server sent them. */
  counts?: Omit<ShownLikes, 'busy'>;
  /**
   * Pass one value for a whole list, so that all its ages count from the same moment.
   */
  now?: number;
};

export function feedItemToPost(
  item: FeedItem,
  embeds: ReadonlyMap<string, ActivityEmbed>,
  { counts = countsFor(item), now = Date.now() }: Seen = {},
): TradePostModel {
  // A trade is dated by its own time, not by that of the entry.
  const at = item.type === 'post' ? item.at : item.trade.at;
  return {
    ...textsOf(item, embeds.get(feedMarketId(item) ?? '')),
    author: feedAuthorName(item),
    avatarUri: item.author?.avatarUrl || undefined,
    badge: rewardTierBadge(item.author),
    likes: counts.likes,
    replies: counts.replies,
    liked: counts.liked,
    likeFeedback: counts.feedback,
    age: relAge(at, now),
    date: activityDate(at, now),
  };
}

/*
 * Reads what the server tells of people and what they do: profiles, follows, leaderboard, feed,
 * posts, comments, notifications, referrals and stories. Shared field sets (`personName`,
 * `person`, `rewardTier`, `deal`, `feedPost`) are spread into larger records, and a later key of
 * the same name replaces the earlier one. A row short of a required field, often a `userId`, drops
 * out of its list; other gaps are filled. Feed items are sorted by `type` into posts and trades
 * before their fields are read.
 */
import {
  asSent,
  flag,
  id,
  list,
  number,
  oneOf,
  orElse,
  type Read,
  type Reader,
  record,
  shown,
  table,
  text,
} from '../../lib/reader';
import { isRecord } from '../../lib/record';
import type { TradeSide } from './trading';
import { name, words } from './words';

/** Judged by the rank badge, which trusts a tier only with its proof. */
export const rewardTier = { tier: asSent, tierVerified: asSent, progression: asSent };
const readRewardTier = record(rewardTier);
export type RewardTierFields = Read<typeof readRewardTier>;

/**
 * All may be missing, so even `{}` is a valid name, and chat readers use `{}` as their fallback
 * for an unreadable author.
 */
export const personName = {
  handle: shown(name),
  displayName: shown(name),
  avatarUrl: shown(text),
};
export const readPersonName = record(personName);
export type PersonName = Read<typeof readPersonName>;

const person = { userId: id, ...personName };
export const readPerson = record(person);
export type Person = Read<typeof readPerson>;

/**
 * Has no `userId`: it describes an author beside a post, trade or comment that carries the id
 * itself.
 */
export const readRankedPerson = record({ ...personName, ...rewardTier });

/**
 * `accountRestricted` is undefined when it can't be read, so a caller can tell an untold state
 * from a clear false.
 */
export const readMe = record({
  userId: id,
  accountRestricted: orElse(flag, undefined),
  wallets: orElse(
    record({ evm: orElse(text, undefined), solana: orElse(text, undefined) }),
    undefined,
  ),
});
export type MeAccount = Read<typeof readMe>;

/**
 * `available` has no fallback: an unclear answer throws instead of calling a handle free or taken.
 */
export const readHandleCheck = record({ available: flag, reason: orElse(text, undefined) });

export const readOwnProfile = record({
  ...personName,
  bio: shown(words),
  publicVisibility: orElse(flag, undefined),
  leaderboardMember: orElse(flag, undefined),
  topics: orElse(list(text), undefined),
});
export type OwnProfile = Read<typeof readOwnProfile>;
/** The change stands once the server took it, whatever the answer tells of it. */
export const readSavedProfile = orElse(record({ publicVisibility: orElse(flag, undefined) }), {});
export type ProfileFields = {
  handle?: string;
  displayName?: string | null;
  bio?: string | null;
  avatarUrl?: string | null;
  publicVisibility?: boolean;
  topics?: string[];
};

export const readPublicProfile = record({
  ...person,
  ...rewardTier,
  bio: shown(words),
  followers: orElse(number, undefined),
  following: orElse(number, undefined),
  stats: shown(
    record({
      tradeCount: shown(number),
      tradesThisWeek: shown(number),
      winRatePct: shown(number),
      closedPositions: shown(number),
      weeklyBasis: shown(text),
    }),
  ),
});
export type PublicProfile = Read<typeof readPublicProfile>;

export const readUsers = record({ users: list(readPerson) });
/**
 * Without a readable `hasMore` this page counts as the last.
 */
export const readFollowersReply = record({
  followers: list(readPerson),
  hasMore: orElse(flag, false),
});
export const readFollowingReply = record({ following: list(readPerson) });

export const readFollowStats = record({
  following: orElse(number, null),
  profitable: orElse(number, null),
  avgWinRatePct: orElse(number, null),
});
export type FollowStats = Read<typeof readFollowStats>;

const readSuggestedFollow = record({
  ...person,
  marketsTraded: shown(number),
  winRatePct: shown(number),
});
export type SuggestedFollow = Read<typeof readSuggestedFollow>;
export const readSuggestions = record({ suggestions: list(readSuggestedFollow) });

/**
 * `userId` and `rank` must be readable; a rank sent as '2' isn't turned into a number but costs
 * the row its place.
 */
const readLeaderboardEntry = record({
  ...rewardTier,
  userId: id,
  rank: number,
  ranked: orElse(flag, undefined),
  profile: shown(readPersonName),
  totalPnlUsd: shown(number),
  winRatePct: shown(number),
  marketsTraded: shown(number),
  wins: orElse(number, undefined),
  losses: orElse(number, undefined),
  volumeUsd: orElse(number, undefined),
});
export type LeaderboardEntry = Read<typeof readLeaderboardEntry>;
export const readLeaderboard = record({
  entries: list(readLeaderboardEntry),
  viewer: shown(readLeaderboardEntry),
  viewerJoined: orElse(flag, undefined),
  timeframe: orElse(text, undefined),
  total: orElse(number, undefined),
});

/** Whatever isn't "buy" is told as a sale. */
const readSide: Reader<TradeSide> = (side) => (side === 'buy' ? 'buy' : 'sell');
/**
 * Can't fail: a missing side becomes 'sell' and a missing outcome ''. Readers that spread it need
 * another field to refuse an empty trade.
 */
const deal = { side: readSide, outcome: orElse(text, '') };

const readTradeRef = record({
  ...deal,
  venueMarketId: orElse(text, undefined),
  venue: orElse(text, undefined),
  title: orElse(text, undefined),
  amountAtomic: orElse(text, undefined),
  sharesAtomic: orElse(text, undefined),
});
export type TradeRef = Read<typeof readTradeRef>;
/** A post without a trade may come with an empty one. */
const readGivenTradeRef: Reader<TradeRef | undefined> = (ref) =>
  isRecord(ref) && (ref.side || ref.outcome) ? readTradeRef(ref) : undefined;

/**
 * `likeCount` and `likes`, as well as `commentCount` and `comments`, are kept side by side; either
 * may be undefined, so whoever uses the post has to choose which to take.
 */
const feedPost = {
  id,
  userId: id,
  body: orElse(words, undefined),
  conditionId: orElse(text, undefined),
  tradeRef: readGivenTradeRef,
  likeCount: orElse(number, undefined),
  likes: orElse(number, undefined),
  commentCount: orElse(number, undefined),
  comments: orElse(number, undefined),
  likedByViewer: orElse(flag, undefined),
};
const readFeedPost = record(feedPost);
export type FeedPost = Read<typeof readFeedPost>;

const readTradePost = record({
  id,
  likeCount: orElse(number, undefined),
  commentCount: orElse(number, undefined),
  likedByViewer: orElse(flag, undefined),
});
export type TradePost = Read<typeof readTradePost>;
export const readMadePost = record({ post: readTradePost });

/**
 * Counts fall back to 0 and `liked` to false, unlike `readTradePost`, which leaves its own
 * undefined.
 */
const readTradePostSummary = record({
  postId: id,
  likeCount: orElse(number, 0),
  commentCount: orElse(number, 0),
  liked: orElse(flag, false),
});
export type TradePostSummary = Read<typeof readTradePostSummary>;
export const readTradePostsReply = record({ posts: table(readTradePostSummary) });

/**
 * The two ids and `venueMarketId` are required, most of the rest is filled in. Amounts stay text:
 * a `costAtomic` sent as the number 42 becomes null rather than being converted.
 */
const readFeedTrade = record({
  ...deal,
  orderId: id,
  userId: id,
  venueMarketId: text,
  venue: orElse(text, undefined),
  venues: orElse(list(text), undefined),
  filledSizeAtomic: orElse(text, ''),
  costAtomic: orElse(text, null),
  at: orElse(text, ''),
  post: shown(readTradePost),
});
export type FeedTrade = Read<typeof readFeedTrade>;

const feedItem = { author: orElse(readRankedPerson, null), at: orElse(text, '') };
/** Of a post and a trade, the type tells which is meant; the other may be sent as null. */
const ignored = (): undefined => undefined;
/**
 * `type` accepts the one word, which lets TypeScript narrow `FeedItem` by it; `trade` is set to
 * undefined whatever was sent.
 */
const readPostItem = record({
  ...feedItem,
  type: oneOf('post'),
  post: readFeedPost,
  trade: ignored,
});
const readTradeItem = record({
  ...feedItem,
  type: oneOf('trade'),
  trade: readFeedTrade,
  post: ignored,
});
export type FeedItem = Read<typeof readPostItem> | Read<typeof readTradeItem>;
/**
 * Whatever isn't a 'trade' goes to the post reader, which takes the word 'post' alone, so a 'poll'
 * or null throws there and `readFeed` leaves that row out.
 */
const readFeedItem: Reader<FeedItem> = (value) =>
  isRecord(value) && value.type === 'trade' ? readTradeItem(value) : readPostItem(value);
export const readFeed = record({ items: list(readFeedItem) });

/**
 * The spread has to stay first: the keys after it replace the undefined fallbacks of `feedPost`
 * with '', 0 and false, so these counts can be used without a check.
 */
export const readPostRecord = record({
  ...feedPost,
  body: orElse(words, ''),
  likeCount: orElse(number, 0),
  commentCount: orElse(number, 0),
  likedByViewer: orElse(flag, false),
  createdAt: orElse(text, ''),
});
export type PostRecord = Read<typeof readPostRecord>;

const readPostComment = record({
  id,
  postId: orElse(text, ''),
  userId: id,
  parentCommentId: shown(text),
  body: words,
  createdAt: orElse(text, ''),
  likeCount: orElse(number, undefined),
  likedByViewer: orElse(flag, undefined),
  author: orElse(readRankedPerson, undefined),
});
export type PostComment = Read<typeof readPostComment>;
export const readMadeComment = record({ comment: readPostComment });
/**
 * A missing `deleted` throws, so a deletion isn't taken as done from an empty answer.
 */
export const readDeletion = record({ deleted: flag });

export const readPostDetail = record({
  post: readPostRecord,
  author: orElse(readRankedPerson, undefined),
  comments: list(readPostComment),
});
export type PostDetail = Read<typeof readPostDetail>;

export type ContentReport = { subjectType: string; subjectId: string; reason: string };
export const readReport = record({ reportId: text, status: text });
export const readBlock = record({ blocked: flag });
/**
 * Handed on unjudged; whoever uses `blocks` has to check its shape.
 */
export const readBlocks = record({ blocks: asSent });

/**
 * A row may tell very little: `{ title: 'New' }` reads with type ''. The body goes through `name`
 * first and `words` then works on that result.
 */
const readNotification = record({
  type: orElse(text, ''),
  // Both name people, and quote them.
  title: shown(name),
  body: shown((sent) => words(name(sent))),
  createdAt: orElse(text, ''),
  /** Null while unread. */
  readAt: shown(text),
});
export type NotificationRow = Read<typeof readNotification>;
export const readNotifications = record({ notifications: list(readNotification) });

const readReferral = record({
  userId: id,
  profile: shown(readPersonName),
  appliedAt: orElse(text, ''),
});
export type Referral = Read<typeof readReferral>;
export const readReferrals = record({ referrals: list(readReferral) });
export const readReferralCode = record({ code: text });

/**
 * A story without `mediaUrl` is dropped alone; its author stays with the other stories, even if
 * none remains.
 */
const readStory = record({
  id,
  mediaUrl: text,
  mediaType: orElse(text, undefined),
  createdAt: orElse(text, undefined),
  seen: orElse(flag, undefined),
});
export type Story = Read<typeof readStory>;
const readStoryAuthor = record({
  userId: id,
  profile: shown(readPersonName),
  stories: list(readStory),
  allSeen: orElse(flag, false),
});
export type StoryAuthor = Read<typeof readStoryAuthor>;
export const readStoryFeed = record({ authors: list(readStoryAuthor) });

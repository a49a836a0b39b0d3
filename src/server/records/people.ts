import type { TradeSide } from './trading';

/** Judged by the rank badge, which trusts a tier only with its proof. */
export type RewardTierFields = { tier?: unknown; tierVerified?: unknown; progression?: unknown };

export type PersonName = {
  handle?: string | null;
  displayName?: string | null;
  avatarUrl?: string | null;
};
export type Person = PersonName & { userId: string };
export type RankedPerson = PersonName & RewardTierFields;

export type MeAccount = {
  userId: string;
  accountRestricted?: boolean;
  wallets?: { evm?: string; solana?: string };
};

export type OwnProfile = Person & {
  publicVisibility?: boolean;
  leaderboardMember?: boolean;
  topics?: string[];
};
export type ProfileFields = {
  handle?: string;
  avatarUrl?: string | null;
  publicVisibility?: boolean;
  topics?: string[];
};

export type PublicProfile = Person &
  RewardTierFields & {
    bio?: string | null;
    followers?: number;
    following?: number;
    stats?: Record<string, unknown> | null;
  };

export type FollowStats = {
  following: number;
  profitable: number;
  avgWinRatePct: number | null;
};
export type SuggestedFollow = Person & {
  marketsTraded?: number | null;
  winRatePct?: number | null;
};

export type LeaderboardEntry = RewardTierFields & {
  userId: string;
  rank: number;
  ranked?: boolean;
  profile?: PersonName | null;
  totalPnlUsd: number;
  winRatePct: number | null;
  marketsTraded: number | null;
  wins?: number;
  losses?: number;
  volumeUsd?: number;
};

export type TradeRef = {
  venueMarketId?: string;
  venue?: string;
  side: TradeSide;
  outcome: string;
  title?: string;
  amountAtomic?: string;
  sharesAtomic?: string;
};

export type FeedPost = {
  id: string;
  userId: string;
  body?: string;
  conditionId?: string;
  tradeRef?: TradeRef;
  likeCount?: number;
  likes?: number;
  commentCount?: number;
  comments?: number;
  likedByViewer?: boolean;
};

export type TradePost = {
  id: string;
  likeCount?: number;
  commentCount?: number;
  likedByViewer?: boolean;
};
export type TradePostSummary = {
  postId: string;
  likeCount: number;
  commentCount: number;
  liked: boolean;
};

export type FeedTrade = {
  orderId: string;
  userId: string;
  venueMarketId: string;
  side: TradeSide;
  outcome: string;
  venue?: string;
  venues?: string[];
  filledSizeAtomic: string;
  costAtomic: string | null;
  at: string;
  post?: TradePost | null;
};

export type FeedItem = { author: RankedPerson | null; at: string } & (
  | { type: 'post'; post: FeedPost }
  | { type: 'trade'; trade: FeedTrade }
);

export type PostRecord = FeedPost & {
  body: string;
  likeCount: number;
  commentCount: number;
  likedByViewer: boolean;
  createdAt: string;
};
export type PostComment = {
  id: string;
  postId: string;
  userId: string;
  parentCommentId?: string | null;
  body: string;
  createdAt: string;
  likeCount?: number;
  likedByViewer?: boolean;
  author?: RankedPerson;
};
export type PostDetail = { post: PostRecord; author?: RankedPerson; comments: PostComment[] };

export type ContentReport = { subjectType: string; subjectId: string; reason: string };

export type NotificationRow = { type: string; title: string; body: string };

export type Referral = { userId: string; profile?: PersonName | null; appliedAt: string };

export type StoryAuthor = {
  userId: string;
  profile?: PersonName | null;
  stories: Story[];
  allSeen: boolean;
};
export type Story = {
  id: string;
  mediaUrl: string;
  mediaType?: string;
  createdAt?: string;
  seen?: boolean;
};

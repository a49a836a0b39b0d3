import type { Note } from '../markets/world';
import type { Micros } from '../money/world';

/** A post stands among a market's notes while it has words for that market's page, else here. */
export type Post = Note;

/** The trade that a post discusses. */
export type TradePost = {
  postId: string;
  userId: string;
  venue: string;
  cost: Micros;
  shares: Micros;
};

export type Comment = {
  id: string;
  postId: string;
  userId: string;
  parentCommentId: string | null;
  body: string;
  createdAtMs: number;
  likes: number;
  likedBy: string[];
};

export type Report = {
  id: string;
  userId: string;
  subjectType: string;
  subjectId: string;
  reason: string;
};

export type Notice = {
  id: string;
  /** Some are sent without one. */
  type?: string;
  title: string;
  body: string;
  createdAtMs: number;
  readAtMs: number | null;
};

export type GuildRole = 'owner' | 'admin' | 'member';
export type JoinPolicy = 'open' | 'invite' | 'closed';
export type Face = { emoji: string; tint: string };

export type ChatMessage = { id: number; userId: string; body: string; createdAtMs: number };

export type GuildMember = {
  userId: string;
  role: GuildRole;
  joinedAtMs: number;
  /** Had the bonus campaign's deposit in the balance already. */
  joinedFunded?: boolean;
};

export type Guild = {
  id: string;
  slug: string;
  name: string;
  description: string | null;
  /** Drawn for guilds that never chose a picture. */
  face: Face | null;
  avatarUrl: string | null;
  bannerUrl: string | null;
  joinPolicy: JoinPolicy;
  /** Trades a newcomer must have made. */
  tradesNeeded: number;
  badges: string[];
  members: GuildMember[];
  banned: string[];
  inviteCode: string | null;
  messages: ChatMessage[];
  /** Set while the guild takes part in the bonus campaign. */
  bonusSpots: { total: number; takenByOthers: number } | null;
};

export type BonusSpot = {
  guildId: string;
  number: number;
  claimedAtMs: number;
  /** One account a phone can hold a spot. */
  installId: string | null;
  creditedAtMs: number | null;
};

export type Story = {
  id: string;
  userId: string;
  face: Face | null;
  mediaUrl: string | null;
  createdAtMs: number;
  seenBy: string[];
};

export type PayoutOffer = { id: string; amount: Micros; expiresAtMs: number };

export type Payout = {
  id: string;
  offerId: string;
  key: string;
  amount: Micros;
  createdAtMs: number;
  updatedAtMs: number;
  stage: 'reserved' | 'pending' | 'paid' | 'not_sent';
  signature: string | null;
};

export type RewardAccount = { offers: PayoutOffer[]; payouts: Payout[] };

export type SocialWorld = {
  /** By the user who follows, in the order of following. */
  follows: Record<string, string[]>;
  blocks: Record<string, string[]>;
  posts: Record<string, Post>;
  /** By order id. */
  tradePosts: Record<string, TradePost>;
  comments: Comment[];
  reports: Report[];
  notices: Record<string, Notice[]>;
  pushTokens: Record<string, { token: string; platform: string }[]>;
  guilds: Record<string, Guild>;
  lastMessageId: number;
  bonusSpots: Record<string, BonusSpot>;
  stories: Story[];
  rewards: Record<string, RewardAccount>;
};

export const freshSocial = (): SocialWorld => ({
  follows: {},
  blocks: {},
  posts: {},
  tradePosts: {},
  comments: [],
  reports: [],
  notices: {},
  pushTokens: {},
  guilds: {},
  lastMessageId: 0,
  bonusSpots: {},
  stories: [],
  rewards: {},
});

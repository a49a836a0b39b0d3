import { createState, type State } from '../lib/state';
import type { GuildMetric } from '../people/guilds/guildFigures';
import type { ListedGuild } from '../server/records/guilds';
import type { MarketDetail } from '../server/records/markets';
import type {
  FeedItem,
  FollowStats,
  LeaderboardEntry,
  MeAccount,
  OwnProfile,
  Referral,
  StoryAuthor,
  SuggestedFollow,
} from '../server/records/people';
import type { FeedSocial } from './feedModel';
import { type Held, NOT_READ } from './held';

export const PAGES = [
  { key: 'discover', label: 'Discover' },
  { key: 'leaderboard', label: 'Leaderboard' },
  { key: 'guilds', label: 'Guilds' },
  { key: 'following', label: 'Following' },
  { key: 'referrals', label: 'Referrals' },
] as const;
export type PageKey = (typeof PAGES)[number]['key'];

export const BOARD_WINDOWS = {
  'This week': '7d',
  'This month': '30d',
  'All time': 'lifetime',
} as const;
export type BoardWindow = keyof typeof BOARD_WINDOWS;

export const GUILD_WINDOWS = { Weekly: '7d', Monthly: '30d' } as const;
export type GuildWindow = keyof typeof GUILD_WINDOWS;

export type BoardMode = 'Users' | 'Guilds';

export type Board = {
  entries: LeaderboardEntry[];
  viewer?: LeaderboardEntry | null;
  viewerJoined?: boolean;
};

export type CommunityState = {
  /** The screen is in view, and the app in the foreground. */
  active: boolean;
  account: Held<MeAccount>;
  profile: Held<OwnProfile>;
  feed: Held<readonly FeedItem[]>;
  followingFeed: Held<readonly FeedItem[]>;
  followStats: Held<FollowStats>;
  followed: Held<ReadonlySet<string>>;
  suggestions: Held<SuggestedFollow[]>;
  stories: Held<StoryAuthor[]>;
  board: Held<Board>;
  guilds: Held<ListedGuild[]>;
  referralCode: Held<string>;
  referrals: Held<Referral[]>;
  /** The markets of both feeds by condition id. */
  markets: ReadonlyMap<string, MarketDetail>;
  /** The pill over the public feed. */
  category: string;
  guildQuery: string;
  boardWindow: BoardWindow;
  guildWindow: GuildWindow;
  boardMode: BoardMode;
  metric: GuildMetric;
  /** The page that the viewer has pulled. */
  pulling: PageKey | null;
  /** The picture that the viewer is about to post. */
  sharing: 'rank' | 'referral' | null;
  /** Counts that the viewer has changed since they were read. */
  social: ReadonlyMap<string, FeedSocial>;
  liking: ReadonlySet<string>;
  /** Whom the viewer follows or no longer follows since `followed` was read. */
  follows: ReadonlyMap<string, boolean>;
  actionError: string | null;
  /** The offer to show one's trades. */
  prompt: 'hidden' | 'shown' | 'saving';
  promptError: string | null;
  joiningBoard: boolean;
  boardJoinError: string | null;
  joiningGuild: string | null;
  guildJoinErrors: Readonly<Record<string, string | undefined>>;
};

export type CommunityStore = State<CommunityState>;

export const createCommunityState = (): CommunityStore =>
  createState<CommunityState>({
    active: true,
    account: NOT_READ,
    profile: NOT_READ,
    feed: NOT_READ,
    followingFeed: NOT_READ,
    followStats: NOT_READ,
    followed: NOT_READ,
    suggestions: NOT_READ,
    stories: NOT_READ,
    board: NOT_READ,
    guilds: NOT_READ,
    referralCode: NOT_READ,
    referrals: NOT_READ,
    markets: new Map(),
    category: 'All',
    guildQuery: '',
    boardWindow: 'This week',
    guildWindow: 'Monthly',
    boardMode: 'Users',
    metric: 'PnL',
    pulling: null,
    sharing: null,
    social: new Map(),
    liking: new Set(),
    follows: new Map(),
    actionError: null,
    prompt: 'hidden',
    promptError: null,
    joiningBoard: false,
    boardJoinError: null,
    joiningGuild: null,
    guildJoinErrors: {},
  });

export const viewerOf = ({ account }: Pick<CommunityState, 'account'>): string | null =>
  account.value?.userId ?? null;

type Follows = Pick<CommunityState, 'followed' | 'follows'>;

export const isFollowed = ({ followed, follows }: Follows, userId: string): boolean =>
  follows.get(userId) ?? followed.value?.has(userId) ?? false;

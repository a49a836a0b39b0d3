import { createState, type State } from '../lib/state';
import type { GuildMetric } from '../people/guilds/guildFigures';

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

/** What the viewer has chosen on the tab; it outlives the pages that are out of sight. */
export type CommunityState = {
  /** Filters the public feed, and finds people. */
  query: string;
  /** The pill over the public feed. */
  category: string;
  guildQuery: string;
  boardWindow: BoardWindow;
  guildWindow: GuildWindow;
  boardMode: BoardMode;
  metric: GuildMetric;
  /** Why a guild couldn't be joined from its card, by its id. */
  guildRefusals: ReadonlyMap<string, string | null>;
  /** The picture that the viewer is about to post. */
  sharing: 'rank' | 'referral' | null;
  /** The offer to show one's trades was answered just now. */
  isOfferAnswered: boolean;
  /** Why the last press on a feed failed, and on which card; none: on the traders to follow. */
  failure: { card?: string; text: string } | null;
};

export type Community = State<CommunityState>;

export const createCommunity = (): Community =>
  createState<CommunityState>({
    query: '',
    category: 'All',
    guildQuery: '',
    boardWindow: 'This week',
    guildWindow: 'Monthly',
    boardMode: 'Users',
    metric: 'PnL',
    guildRefusals: new Map(),
    sharing: null,
    isOfferAnswered: false,
    failure: null,
  });

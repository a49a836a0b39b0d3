/*
 * Builds the held readings of the tab, each of which fetches through `calls` and shows its result
 * under its own key of the store. The account comes first, since readings about the viewer take
 * their id from it. Showing either feed also starts a read of the markets its items name. Likes
 * and follows can change while a request is under way, so the feeds and the followed list note the
 * state at the start and reconcile the answer with it.
 */
import { isHiddenMarketError } from '../money/hiddenMarkets';
import { feedMarketIds } from '../people/feed/feedItems';
import type { ListedGuild } from '../server/records/guilds';
import type { MarketDetail } from '../server/records/markets';
import type {
  FeedItem,
  FollowStats,
  MeAccount,
  OwnProfile,
  Referral,
  StoryAuthor,
  SuggestedFollow,
} from '../server/records/people';
import {
  BOARD_WINDOWS,
  type Board,
  type CommunityState,
  type CommunityStore,
  GUILD_WINDOWS,
  viewerOf,
} from './communityState';
import { keepUnchanged } from './feedModel';
import { createHeld, type Held } from './held';
import type { Likes } from './likes';

type Page = Promise<{ items: FeedItem[] }>;

export type ReadCalls = {
  getMe: () => Promise<MeAccount>;
  getFullProfile: (userId: string) => Promise<OwnProfile>;
  getGlobalFeed: () => Page;
  getFeed: (userId: string) => Page;
  getMarket: (conditionId: string) => Promise<MarketDetail>;
  getFollowStats: (userId: string) => Promise<FollowStats>;
  getFollowing: (userId: string) => Promise<{ following: { userId: string }[] }>;
  getSuggestedFollows: (userId: string) => Promise<{ suggestions: SuggestedFollow[] }>;
  getStoryFeed: () => Promise<{ authors: StoryAuthor[] }>;
  getLeaderboard: (window: string, options: { preview: boolean }) => Promise<Board>;
  getGuilds: (search: undefined, window: string) => Promise<{ guilds: ListedGuild[] }>;
  getReferralCode: (userId: string) => Promise<{ code: string }>;
  getReferrals: (userId: string) => Promise<{ referrals: Referral[] }>;
};

const couldNotLoad = (what: string) =>
  `Could not load ${what}. Check your connection and try again.`;

/** Everything that the tab reads from the server. */
export function createReads(store: CommunityStore, calls: ReadCalls, likes: Likes) {
  // The id is looked up when the read starts, not when the readings are created. With no viewer
  // the result is a rejected promise, so the caller meets it like any failed request.
  const ofViewer = <T>(read: (userId: string) => Promise<T>) => {
    const viewerId = viewerOf(store.get());
    return viewerId ? read(viewerId) : Promise.reject(new Error('Nobody is known yet.'));
  };

  // Ids whose request is under way, shared by both feeds so that neither asks for a market the
  // other is already waiting for.
  const reading = new Set<string>();
  /** Each market is read once; those found together are shown together. */
  async function readMarkets(): Promise<void> {
    const { feed, followingFeed, markets } = store.get();
    // With a, b and c in the feeds, a held and b under way, only c is asked for. A market that
    // failed is in neither place, so it is tried again when a feed is next shown.
    const ids = feedMarketIds([...(feed.value ?? []), ...(followingFeed.value ?? [])]).filter(
      (id) => !markets.has(id) && !reading.has(id),
    );
    if (ids.length === 0) return;
    for (const id of ids) reading.add(id);
    let isHidden = false;
    const found = await Promise.all(
      ids.map(async (id): Promise<[string, MarketDetail][]> => {
        // Caught for each market by itself, because one rejection would otherwise make
        // `Promise.all` lose the markets that did arrive.
        try {
          return [[id, await calls.getMarket(id)]];
        } catch (error) {
          isHidden ||= isHiddenMarketError(error);
          return [];
        }
      }),
    );
    // No await stands between this and the `store.set` below, so no other call can find these ids
    // in neither place and ask twice.
    for (const id of ids) reading.delete(id);
    const news = found.flat();
    // The entries of a hidden market are to go, which changes nothing but what is drawn.
    if (news.length > 0 || isHidden) {
      // The map is read afresh, since another call may have added markets meanwhile. A new one is
      // made even without news, so that its readers notice a hidden market.
      store.set({ markets: new Map([...store.get().markets, ...news]) });
    }
  }

  function feedRead(key: 'feed' | 'followingFeed', what: string, read: () => Page) {
    let since = 0;
    return createHeld<readonly FeedItem[]>({
      read: async () => {
        // Noted before the request goes out, because the answer may not know of likes changed
        // while it was under way.
        since = likes.version();
        return (await read()).items;
      },
      failure: couldNotLoad(what),
      take(held, fresh) {
        likes.accept(fresh, since);
        return keepUnchanged(held, fresh);
      },
      show(held) {
        // The feed has to be in the store first: `readMarkets` takes its ids from there.
        store.set({ [key]: held });
        void readMarkets();
      },
    });
  }

  // The key is given first so that the type of `held` follows from it. The cast is needed because
  // TypeScript widens a computed key.
  const showAs =
    <Key extends keyof CommunityState>(key: Key) =>
    (held: CommunityState[Key]) =>
      store.set({ [key]: held } as Pick<CommunityState, Key>);

  // The follows as they stood when the last read of the followed list began.
  let knownFollows: CommunityState['follows'] = new Map();

  return {
    account: createHeld({
      read: calls.getMe,
      failure: couldNotLoad('your account'),
      show: showAs('account'),
    }),
    profile: createHeld({ read: () => ofViewer(calls.getFullProfile), show: showAs('profile') }),
    feed: feedRead('feed', 'the public feed', calls.getGlobalFeed),
    followingFeed: feedRead('followingFeed', 'your Following feed', () => ofViewer(calls.getFeed)),
    followStats: createHeld({
      read: () => ofViewer(calls.getFollowStats),
      show: showAs('followStats'),
    }),
    followed: createHeld<ReadonlySet<string>>({
      read: async () => {
        // Kept by reference, so `follows` must be replaced and not changed in place, or later
        // follows would look as old as the rest.
        knownFollows = store.get().follows;
        const { following } = await ofViewer(calls.getFollowing);
        return new Set(following.map(({ userId }) => userId));
      },
      // Once a list is there, local entries that are unchanged since the read began give way to
      // it. If u1 was followed before and u2 during the read, u1 is dropped and u2 stays.
      show(followed: Held<ReadonlySet<string>>) {
        // A follow made while this was read may be missing from it.
        const isNewer = ([userId, is]: [string, boolean]) =>
          followed.value === null || knownFollows.get(userId) !== is;
        store.set({ followed, follows: new Map([...store.get().follows].filter(isNewer)) });
      },
    }),
    suggestions: createHeld({
      read: async () => (await ofViewer(calls.getSuggestedFollows)).suggestions,
      show: showAs('suggestions'),
    }),
    stories: createHeld({
      read: async () => (await calls.getStoryFeed()).authors,
      show: showAs('stories'),
    }),
    board: createHeld<Board>({
      // The window is taken from the store when the read starts, so choosing another one shows
      // only after a new load.
      read: () => calls.getLeaderboard(BOARD_WINDOWS[store.get().boardWindow], { preview: true }),
      failure: couldNotLoad('rankings'),
      show: showAs('board'),
    }),
    guilds: createHeld({
      read: async () =>
        (await calls.getGuilds(undefined, GUILD_WINDOWS[store.get().guildWindow])).guilds,
      failure: couldNotLoad('guilds'),
      show: showAs('guilds'),
    }),
    referralCode: createHeld({
      read: async () => (await ofViewer(calls.getReferralCode)).code,
      show: showAs('referralCode'),
    }),
    referrals: createHeld({
      read: async () => (await ofViewer(calls.getReferrals)).referrals,
      failure: couldNotLoad('your referrals'),
      show: showAs('referrals'),
    }),
  };
}

export type Reads = ReturnType<typeof createReads>;

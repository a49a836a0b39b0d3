/*
 * Builds the object behind the Community tab: one store, shared by the reads, likes, memberships
 * and follows, and the rules for when each list is read. open() starts the reads and subscribes to
 * counts and follows from elsewhere, setActive decides on a return what has grown old, and pull
 * reads one page again. Reads of the viewer's own depend on the account, so they wait until it has
 * given a viewer id. The function that open() returns has to be called at the end, or the
 * subscriptions live on.
 */
import { subscribeFollow } from '../people/feed/followChannel';
import { subscribePostCounts } from '../people/feed/postCounts';
import {
  type BoardWindow,
  createCommunityState,
  type GuildWindow,
  type PageKey,
  viewerOf,
} from './communityState';
import { createFollows } from './follows';
import type { Manner } from './held';
import { createLikes, type LikeCalls } from './likes';
import { createMemberships, type MembershipCalls } from './memberships';
import { createReads, type ReadCalls } from './reads';

const FRESH_MS = 30_000;

export type CommunityCalls = ReadCalls &
  LikeCalls &
  MembershipCalls & {
    followUser: (userId: string, targetId: string) => Promise<unknown>;
    now: () => number;
  };

/** All that one signed-in person sees and does on the Community tab. */
export function createCommunity(calls: CommunityCalls) {
  const store = createCommunityState();
  const likes = createLikes(store, calls);
  const reads = createReads(store, calls, likes);
  const memberships = createMemberships(store, calls, {
    reads,
    onPublic: () => void loadDiscover('anew'),
  });
  const follows = createFollows(store, {
    followUser: calls.followUser,
    onFollowed: () => void loadFollowing('quiet'),
  });
  // Time of the last opening, or of the last return that read the feed again; a pull does not move
  // it.
  let loadedAt = calls.now();
  /** A follow made on another screen isn't in the lists yet. */
  let areFollowsOld = false;

  async function loadFollowing(manner: Manner): Promise<void> {
    if (!viewerOf(store.get())) return;
    // These two run beside the feed and are not waited for, so a pull ends with the feed alone.
    void reads.followStats.load('pull');
    void reads.followed.load('pull');
    await reads.followingFeed.load(manner);
  }

  async function loadDiscover(manner: Manner): Promise<void> {
    void reads.stories.load('pull');
    if (viewerOf(store.get())) void reads.suggestions.load('pull');
    await reads.feed.load(manner);
  }

  async function loadProfile(viewerId: string): Promise<void> {
    await reads.profile.load('pull');
    // Null where the profile could not be read; the prompt is then not offered.
    const { value } = store.get().profile;
    if (value) await memberships.offerPublic(viewerId, value);
  }

  async function loadAccount(): Promise<void> {
    await reads.account.load();
    // The store is asked because load() resolves after a failure too.
    const viewerId = viewerOf(store.get());
    if (!viewerId) return;
    void loadFollowing('anew');
    void loadProfile(viewerId);
    void reads.referralCode.load('pull');
    void reads.referrals.load();
    void reads.suggestions.load('pull');
  }

  /** Reads of the viewer's own begin with the account, where that could not be read before. */
  const ofViewer = (load: () => Promise<void>, begun: () => Promise<void>) => async () => {
    if (viewerOf(store.get())) return load();
    await loadAccount();
    // loadAccount has started the viewer's reads without waiting for them, so begun waits for the
    // one under way. Calling load here would drop that read and ask a second time.
    if (viewerOf(store.get())) await begun();
  };

  const refreshed: Record<PageKey, () => Promise<void>> = {
    discover: () => loadDiscover('pull'),
    leaderboard: () =>
      (store.get().boardMode === 'Users' ? reads.board : reads.guilds).load('pull'),
    guilds: () => reads.guilds.load('pull'),
    following: ofViewer(() => loadFollowing('pull'), reads.followingFeed.settled),
    referrals: ofViewer(() => reads.referrals.load('pull'), reads.referrals.settled),
  };

  return {
    get: store.get,
    subscribe: store.subscribe,
    set: store.set,
    reads,
    likes,
    ...memberships,
    follow: follows.follow,
    loadAccount,
    loadDiscover,
    loadFollowing,

    /** Reads everything; the function that it gives ends all that is under way. */
    open(): () => void {
      loadedAt = calls.now();
      store.set({ active: true });
      void loadAccount();
      void loadDiscover('anew');
      void reads.board.load();
      void reads.guilds.load();
      const stopCounts = subscribePostCounts(likes.adopt);
      const stopFollows = subscribeFollow(({ viewerId, targetId, following }) => {
        // Each follow on the channel carries its viewer's id; one made by another account must not
        // be marked here.
        if (viewerId !== viewerOf(store.get())) return;
        areFollowsOld = true;
        follows.mark(targetId, following);
      });
      return () => {
        stopCounts();
        stopFollows();
        store.set({ active: false });
        for (const read of Object.values(reads)) read.close();
      };
    },

    async pull(page: PageKey): Promise<void> {
      // One pull at a time for the whole tab: a pull on a second page is ignored until the first
      // has ended.
      if (store.get().pulling !== null) return;
      store.set({ pulling: page });
      await refreshed[page]();
      store.set({ pulling: null });
    },

    /** `wasCovered`: a screen lay over the tab, where a post may have been answered or a guild left. */
    setActive(active: boolean, wasCovered: boolean): void {
      // open() has already set active, so a first setActive(true) after it reads nothing twice.
      if (active === store.get().active) return;
      store.set({ active });
      if (!active) return;
      if (wasCovered) void reads.guilds.load('quiet');
      // Loaded at 0, a return at 29,999 ms leaves the feed alone and one at 30,000 ms reads it. A
      // return that reads just the follows does not touch loadedAt, so the feed still grows old on
      // time.
      if (wasCovered || calls.now() - loadedAt >= FRESH_MS) {
        loadedAt = calls.now();
        void reads.feed.load('quiet');
        void reads.stories.load('pull');
      } else if (!areFollowsOld) return;
      areFollowsOld = false;
      void loadFollowing('quiet');
    },

    showBoard(boardWindow: BoardWindow): void {
      // A load without a manner counts as "anew" and would empty the board, so choosing the window
      // already shown does nothing.
      if (boardWindow === store.get().boardWindow) return;
      store.set({ boardWindow });
      void reads.board.load();
    },

    showGuilds(guildWindow: GuildWindow): void {
      if (guildWindow === store.get().guildWindow) return;
      store.set({ guildWindow });
      void reads.guilds.load();
    },
  };
}

export type Community = ReturnType<typeof createCommunity>;

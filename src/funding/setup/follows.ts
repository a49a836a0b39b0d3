/*
 * Keeps the suggested traders and the set of followed ids, and sends follow changes to the server.
 * A toggle changes the state at once, then queues its request behind the earlier one for the same
 * trader, while different traders don't wait for each other. The screen is corrected only when the
 * newest request has settled.
 */
import { createState } from '../../lib/state';
import type {
  followUser,
  getSuggestedFollows,
  unfollowUser,
} from '../../server/endpoints/accounts';
import type { SuggestedFollow } from '../../server/records/people';

type Setup = {
  getSuggestedFollows: typeof getSuggestedFollows;
  followUser: typeof followUser;
  unfollowUser: typeof unfollowUser;
};

export type SuggestedTrader = {
  id: string;
  name: string;
  avatarUrl: string | null;
  winRatePct: number | null;
  marketsTraded: number | null;
};

type FollowsState = {
  /** Null until read. */
  traders: SuggestedTrader[] | null;
  failed: boolean;
  followed: ReadonlySet<string>;
};

const MOST = 10;

/**
 * Empty strings count as missing, so || falls through to the next name. A zero win rate or trade
 * count is kept, and 61.6 becomes 62.
 */
const traderOf = (suggestion: SuggestedFollow): SuggestedTrader => ({
  id: suggestion.userId,
  name: suggestion.handle || suggestion.displayName || 'trader',
  avatarUrl: suggestion.avatarUrl || null,
  winRatePct: typeof suggestion.winRatePct === 'number' ? Math.round(suggestion.winRatePct) : null,
  marketsTraded: suggestion.marketsTraded ?? null,
});

export type Follows = ReturnType<typeof createFollows>;

export function createFollows({ getSuggestedFollows, followUser, unfollowUser }: Setup) {
  const state = createState<FollowsState>({ traders: null, failed: false, followed: new Set() });
  /** For each trader the last request, and what the server holds once it is done. */
  const syncs = new Map<string, Promise<boolean>>();

  function show(traderId: string, follows: boolean): void {
    // The set is copied, not changed in place, so whoever still holds the earlier state sees it
    // unchanged.
    const followed = new Set(state.get().followed);
    if (follows) followed.add(traderId);
    else followed.delete(traderId);
    state.set({ followed });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,

    async read(userId: string): Promise<void> {
      // Clears an earlier failure but leaves traders alone, so a list already read stays there if
      // this read fails.
      state.set({ failed: false });
      try {
        const { suggestions } = await getSuggestedFollows(userId, MOST);
        state.set({ traders: suggestions.map(traderOf) });
      } catch (error) {
        console.warn(
          'suggested-follows unavailable:',
          error instanceof Error ? error.message : error,
        );
        state.set({ failed: true });
      }
    },

    /** Shows the change at once, and takes it back when the last request for it fails. */
    async toggleFollow(userId: string | null, traderId: string): Promise<void> {
      const follows = !state.get().followed.has(traderId);
      show(traderId, follows);
      // Without a user, or for a mock trader, the change stays local and no request is sent.
      if (!userId || traderId.startsWith('mock-')) return;

      // With no earlier request, the state before this tap is taken as what the server holds.
      const before = syncs.get(traderId) ?? Promise.resolve(!follows);
      const sync = before.then(async (held) => {
        try {
          await (follows ? followUser : unfollowUser)(userId, traderId);
          return follows;
        } catch (error) {
          console.warn('follow sync failed:', error instanceof Error ? error.message : error);
          // Passing on the earlier value means the chain never rejects, so a failed request does
          // not block the next.
          return held;
        }
      });
      syncs.set(traderId, sync);
      const held = await sync;
      // An older request must not overwrite a newer tap: after follow and unfollow in quick
      // succession, the follow's answer is ignored here.
      if (syncs.get(traderId) === sync) show(traderId, held);
    },
  };
}

import { createState } from '../../lib/state';
import type { Follows } from '../../people/follows';
import { nameOf } from '../../people/personName';
import type { getSuggestedFollows } from '../../server/endpoints/accounts';
import type { SuggestedFollow } from '../../server/records/people';

type Setup = {
  getSuggestedFollows: typeof getSuggestedFollows;
  follows: Follows;
  now: () => number;
};

export type SuggestedTrader = {
  id: string;
  name: string;
  avatarUrl: string | null;
  winRatePct: number | null;
  marketsTraded: number | null;
};

type SuggestionsState = {
  /** Null until read. */
  traders: SuggestedTrader[] | null;
  failed: boolean;
  readAt: number;
  /** Rows that the server doesn't know, switched on for the eye alone. */
  pretended: ReadonlySet<string>;
};

const MOST = 10;

const warn = (what: string, error: unknown) =>
  console.warn(what, error instanceof Error ? error.message : error);

const traderOf = (suggestion: SuggestedFollow): SuggestedTrader => ({
  id: suggestion.userId,
  name: nameOf(suggestion, 'trader'),
  avatarUrl: suggestion.avatarUrl || null,
  winRatePct: typeof suggestion.winRatePct === 'number' ? Math.round(suggestion.winRatePct) : null,
  marketsTraded: suggestion.marketsTraded ?? null,
});

/** People to follow; the server suggests nobody whom the viewer follows. */
export function createSuggestions({ getSuggestedFollows, follows, now }: Setup) {
  const state = createState<SuggestionsState>({
    traders: null,
    failed: false,
    readAt: 0,
    pretended: new Set(),
  });
  const served = () => ({ follows: false, readAt: state.get().readAt });

  return {
    get: state.get,
    subscribe: state.subscribe,

    async read(userId: string): Promise<void> {
      state.set({ failed: false });
      const readAt = now();
      try {
        const { suggestions } = await getSuggestedFollows(userId, MOST);
        state.set({ traders: suggestions.map(traderOf), readAt });
      } catch (error) {
        warn('suggested-follows unavailable:', error);
        state.set({ failed: true });
      }
    },

    isFollowed: (traderId: string): boolean =>
      state.get().pretended.has(traderId) || follows.of(traderId, served()).follows,

    async toggleFollow(userId: string | null, traderId: string): Promise<void> {
      if (!userId || traderId.startsWith('mock-')) {
        const pretended = new Set(state.get().pretended);
        if (!pretended.delete(traderId)) pretended.add(traderId);
        state.set({ pretended });
        return;
      }
      const refusal = await follows.toggle(userId, traderId, served(), { queue: true });
      if (refusal) warn('follow sync failed:', refusal.cause);
    },
  };
}

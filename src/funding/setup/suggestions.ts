/*
 * Supplies traders worth following and handles the viewer's taps on them. The rows are read by
 * user id; useSuggestions joins them with the shared follow state and with ids that are switched
 * on locally, and a toggle goes to one or the other.
 */
import { useState } from 'react';
import { nameOf } from '../../people/personName';
import { follows } from '../../people/useFollows';
import { getSuggestedFollows } from '../../server/endpoints/accounts';
import type { SuggestedFollow } from '../../server/records/people';
import { createReading } from '../../ui/reading';
import { useReading } from '../../ui/useReading';
import { useShown } from '../../ui/useShown';
import type { SetupAccount } from './setupAccount';

export type SuggestedTrader = {
  id: string;
  name: string;
  avatarUrl: string | null;
  winRatePct: number | null;
  marketsTraded: number | null;
};

const MOST = 10;

const warn = (what: string, error: unknown) =>
  console.warn(what, error instanceof Error ? error.message : error);

/**
 * An empty picture address becomes null, and a win rate is rounded to a whole percent, so 62.5
 * gives 63. Zero markets stay zero, because ?? replaces only null and undefined.
 */
const traderOf = (suggestion: SuggestedFollow): SuggestedTrader => ({
  id: suggestion.userId,
  name: nameOf(suggestion, 'trader'),
  avatarUrl: suggestion.avatarUrl || null,
  winRatePct: typeof suggestion.winRatePct === 'number' ? Math.round(suggestion.winRatePct) : null,
  marketsTraded: suggestion.marketsTraded ?? null,
});

/** Read once: the server suggests nobody whom the viewer follows, and rows must not go at a tap. */
const suggestedFollows = createReading(
  'suggested follows',
  async (userId: string) => {
    try {
      return (await getSuggestedFollows(userId, MOST)).suggestions.map(traderOf);
    } catch (error) {
      warn('suggested-follows unavailable:', error);
      // Thrown on after logging, so that the reading learns of the error and the hook can report
      // failed.
      throw error;
    }
  },
  { freshMs: Number.POSITIVE_INFINITY, steady: true },
);

export function useSuggestions(account: SetupAccount, userId: string | null) {
  const { value: traders, error, busy, readAt, again } = useReading(suggestedFollows, userId);
  /** Rows that the server doesn't know, switched on for the eye alone. */
  const [pretended, setPretended] = useState<readonly string[]>([]);
  // The baseline for these rows is "not followed" as of the read; the filter and the toggle must
  // pass the same one.
  const served = { follows: false, readAt };
  const followed = useShown(follows.subscribe, () =>
    (traders ?? [])
      .map(({ id }) => id)
      .filter((id) => pretended.includes(id) || follows.of(id, served).follows),
  );

  async function toggleFollow(traderId: string): Promise<void> {
    // Without a user id, or for a mock- row, the tap only flips an id in local state and nothing
    // is sent.
    if (!userId || traderId.startsWith('mock-')) {
      return setPretended((ids) =>
        ids.includes(traderId) ? ids.filter((id) => id !== traderId) : [...ids, traderId],
      );
    }
    const refusal = await follows.toggle(userId, traderId, served, { queue: true });
    if (refusal) warn('follow sync failed:', refusal.cause);
  }

  // A read in progress hides the earlier failure. Without a user id there is nothing to read
  // again, so readAgain looks up the account instead.
  return {
    traders,
    failed: error !== undefined && !busy,
    followed,
    toggleFollow,
    readAgain: userId ? again : account.retryMe,
  };
}

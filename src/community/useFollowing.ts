/*
 * Combines the server's list of whom the viewer follows with the follows made on this device, and
 * lets the viewer follow somebody new.
 */
import { following } from '../people/following';
import { useViewerId } from '../people/ownAccount';
import { follows } from '../people/useFollows';
import { useReading } from '../ui/useReading';
import type { Community } from './communityState';
import { followingFeed, followStats } from './readings';

/** Whom the viewer follows by the server's word, and how they follow somebody else. */
export function useFollowing(community: Community) {
  const viewerId = useViewerId();
  const { value, readAt, waiting } = useReading(following, viewerId);
  // Before the list has come this says "not followed", as it does for a stranger; `isKnown` tells
  // the two apart.
  const servedOf = (userId: string) => ({ follows: value?.has(userId) ?? false, readAt });
  return {
    viewerId,
    isKnown: value !== undefined,
    waiting,
    servedOf,
    /** `card` is where it was asked for. */
    async follow(userId: string, card?: string): Promise<void> {
      const served = servedOf(userId);
      // `toggle` would undo an existing follow, so somebody already followed is left alone.
      if (!viewerId || follows.of(userId, served).follows) return;
      community.set({ failure: null });
      if (await follows.toggle(viewerId, userId, served)) {
        const text = 'Could not follow this trader. Please try again.';
        community.set({ failure: { card, text } });
      } else {
        // A new follow changes the feed, the counts and the list itself, so all three are expired.
        for (const reading of [followingFeed, followStats, following]) void reading.expire();
      }
    },
  };
}

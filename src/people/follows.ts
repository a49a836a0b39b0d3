import type { FollowChange } from './feed/followChannel';
import { createOwnFlags, type OwnFlagsSetup, type Refusal } from './ownFlags';

/** What the server says of one person; `readAt` is when the first of its readings began. */
export type ServedFollow = { follows: boolean; followers?: number; readAt: number };

export type ShownFollow = {
  follows: boolean;
  /** Changes only when the server has agreed. */
  confirmed: boolean;
  /** As the server counts them; it may not have said. */
  followers?: number;
  busy: boolean;
};

type Send = (userId: string, targetId: string) => Promise<unknown>;

type Setup = OwnFlagsSetup & {
  followUser: Send;
  unfollowUser: Send;
  /** The server knows of it. */
  onFollow: (change: FollowChange) => void;
};

/** Whom the viewer follows, and the counts that this moves, for every screen that shows them. */
export function createFollows({ now, identity, followUser, unfollowUser, onFollow }: Setup) {
  const flags = createOwnFlags({ now, identity });
  return {
    subscribe: flags.subscribe,

    of(userId: string, { follows, followers, readAt }: ServedFollow): ShownFollow {
      const { on, confirmed, busy } = flags.of(userId, { on: follows, readAt });
      const moved = Number(confirmed) - Number(follows);
      const counted = moved === 0 ? followers : Math.max(0, (followers ?? 0) + moved);
      return { follows: on, confirmed, busy, followers: counted };
    },

    /** How many people the viewer follows, where the server counted `served` of them. */
    countOf: (served: number, readAt: number): number =>
      Math.max(0, served + flags.movedSince(readAt)),

    /**
     * Gives why nothing came of it, once the follow shows as before. A press during a change does
     * nothing, or with `queue` is sent after it.
     */
    async toggle(
      viewerId: string,
      targetId: string,
      { follows, readAt }: ServedFollow,
      { queue }: { queue?: boolean } = {},
    ): Promise<(Refusal & { text: string }) | null> {
      const refusal = await flags.toggle(
        () => targetId,
        { on: follows, readAt },
        (following) => (following ? followUser : unfollowUser)(viewerId, targetId),
        { queue, onAgreed: (following) => onFollow({ viewerId, targetId, following }) },
      );
      return refusal && { ...refusal, text: 'Could not update your follow. Try again.' };
    },

    /** Takes over a follow that was made past this store. */
    hear: ({ targetId, following }: FollowChange): void => flags.hear(targetId, following),
  };
}

export type Follows = ReturnType<typeof createFollows>;

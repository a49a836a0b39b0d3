/*
 * Carries out the three steps by which the viewer joins something: opening their profile, joining
 * the leaderboard and joining a guild. Progress and failure texts go into the shared store, where
 * they also serve as locks against a second press. `offerPublic` has to put the prompt to 'shown'
 * before `answerPublic` will act. After a join the held readings are brought up to date: the board
 * is loaded again, while the guild list is changed in place.
 */
import { guildJoinError } from '../people/guilds/guildErrors';
import { ApiError } from '../server/apiError';
import type { MeAccount, OwnProfile } from '../server/records/people';
import { type CommunityStore, viewerOf } from './communityState';
import type { Reads } from './reads';

export type MembershipCalls = {
  getMe: () => Promise<MeAccount>;
  joinGuild: (userId: string, guildId: string) => Promise<unknown>;
  joinLeaderboard: () => Promise<unknown>;
  setProfileVisibility: (userId: string, isPublic: boolean) => Promise<unknown>;
  publicPromptAnswered: (userId: string) => Promise<boolean>;
  savePublicPromptAnswer: (userId: string) => Promise<void>;
};

const BOARD_REFUSALS = new Map([
  ['HANDLE_REQUIRED', 'Choose a username in Settings first, then join.'],
  ['ACCOUNT_RESTRICTED', "Your account can't join the leaderboard right now."],
]);

/**
 * An error that isn't an `ApiError`, or whose code isn't in the map, falls through to the general
 * text.
 */
const boardJoinError = (error: unknown): string =>
  (error instanceof ApiError && BOARD_REFUSALS.get(error.code)) ||
  'Could not join the leaderboard. Check your connection and try again.';

/** What the viewer can become part of: the public feed, the leaderboard, a guild. */
export function createMemberships(
  store: CommunityStore,
  calls: MembershipCalls,
  { reads, onPublic }: { reads: Reads; onPublic: () => void },
) {
  return {
    /** Offers somebody with a private profile, once, to show their trades. */
    async offerPublic(viewerId: string, { publicVisibility, handle }: OwnProfile): Promise<void> {
      // Only an explicit `false` counts as private, so a profile that leaves the field out gets no
      // offer.
      if (publicVisibility !== false || !handle) return;
      if (!(await calls.publicPromptAnswered(viewerId))) store.set({ prompt: 'shown' });
    },

    async answerPublic(isPublic: boolean): Promise<void> {
      const viewerId = viewerOf(store.get());
      // While an answer is being saved the prompt is 'saving', so a second press ends here.
      if (!viewerId || store.get().prompt !== 'shown') return;
      store.set({ promptError: null });
      if (isPublic) {
        store.set({ prompt: 'saving' });
        try {
          await calls.setProfileVisibility(viewerId, true);
        } catch {
          store.set({
            prompt: 'shown',
            promptError: 'Could not make your profile public. Try again.',
          });
          return;
        }
      }
      // Reached after a refusal of the offer or a successful change. A failed change returns above
      // without being recorded, so the viewer can answer again.
      void calls.savePublicPromptAnswer(viewerId);
      store.set({ prompt: 'hidden' });
      if (isPublic) onPublic();
    },

    async joinBoard(): Promise<void> {
      if (store.get().joiningBoard) return;
      store.set({ joiningBoard: true, boardJoinError: null });
      try {
        await calls.joinLeaderboard();
        void reads.board.load();
      } catch (error) {
        store.set({ boardJoinError: boardJoinError(error) });
      }
      store.set({ joiningBoard: false });
    },

    async joinGuild(guildId: string): Promise<void> {
      const { joiningGuild, guildJoinErrors } = store.get();
      // One join at a time, whichever guild it is for.
      if (joiningGuild !== null) return;
      store.set({
        joiningGuild: guildId,
        guildJoinErrors: { ...guildJoinErrors, [guildId]: undefined },
      });
      try {
        // The account may not be loaded yet, so it is asked for here. Inside the `try`, its
        // failure shows as this guild's join error.
        const userId = viewerOf(store.get()) ?? (await calls.getMe()).userId;
        await calls.joinGuild(userId, guildId);
        // The role check keeps a guild that already lists the viewer from being counted twice: 12
        // members become 13 once.
        reads.guilds.change((guilds) =>
          guilds.map((guild) =>
            guild.id === guildId && !guild.viewerRole
              ? { ...guild, viewerRole: 'member', memberCount: guild.memberCount + 1 }
              : guild,
          ),
        );
      } catch (error) {
        // The errors are read from the store again, because they may have changed during the
        // calls.
        store.set({
          guildJoinErrors: { ...store.get().guildJoinErrors, [guildId]: guildJoinError(error) },
        });
      }
      store.set({ joiningGuild: null });
    },
  };
}

/*
 * Holds one guild's page state in a store and offers the actions that change it. A load starts
 * several reads at once, and each answer enters the store by itself, so parts of the page fill in
 * independently. Every load takes a numbered turn, and the last turn accepted is remembered per
 * topic, which keeps a slow old answer from overwriting newer news. Actions call the server and
 * then usually reload, and their errors become text in the state. A successful detail read clears
 * the action error, so an error that must survive a reload has to be set after it.
 */
import { createState } from '../../lib/state';
import type { readGuildBadges } from '../../people/guilds/guildBadges';
import {
  guildGone,
  guildJoinError,
  guildLeaveError,
  guildManageError,
  guildModerationError,
  guildTransferError,
} from '../../people/guilds/guildErrors';
import type { getMe } from '../../server/endpoints/accounts';
import type * as guildCalls from '../../server/endpoints/guilds';
import type {
  Guild,
  GuildBadge,
  GuildBan,
  GuildDetail,
  GuildLeaderboardEntry,
  GuildMember,
  GuildRole,
} from '../../server/records/guilds';

export type GuildView = 'info' | 'chat' | 'members' | 'activity';

export type GuildPageState = {
  /** Nothing has come of the first read yet. */
  waiting: boolean;
  viewerId: string | null;
  guild: Guild | null;
  /** Null for a visitor. */
  role: GuildRole | null;
  stats: GuildDetail['stats'];
  /**
   * Null until a code is known, and also when the viewer got none or creating one failed.
   */
  inviteCode: string | null;
  badges: readonly GuildBadge[] | null;
  leaderboard: readonly GuildLeaderboardEntry[] | null;
  /**
   * Null until a read succeeds. A later failure sets membersFailed but keeps the list already
   * here.
   */
  members: readonly GuildMember[] | null;
  membersFailed: boolean;
  bans: readonly GuildBan[] | null;
  /** A join or leave is under way. */
  busy: boolean;
  actionError: string | null;
  /**
   * Kept apart from actionError, so the reload after a change to a member doesn't wipe it.
   */
  manageError: string | null;
  view: GuildView;
  transferring: boolean;
  refreshing: boolean;
};

/**
 * Only the calls used here are asked for, which lets a test pass in a small set of mocks.
 */
type Calls = Pick<
  typeof guildCalls,
  | 'createGuildInvite'
  | 'deleteGuild'
  | 'getGuild'
  | 'getGuildBans'
  | 'getGuildLeaderboard'
  | 'getGuildMembers'
  | 'joinGuild'
  | 'leaveGuild'
  | 'replaceGuildInvite'
  | 'transferGuildOwnership'
  | 'unbanGuildMember'
> & {
  getMe: typeof getMe;
  readGuildBadges: typeof readGuildBadges;
};

type Setup = { guildId: string; view: GuildView; calls: Calls; onDeleted: () => void };

export const canManage = (role: GuildRole | null): boolean => role === 'owner' || role === 'admin';

const MEMBERS_MISSING =
  'The member list didn’t load, so the guild can’t be handed over yet. Pull to refresh and try again.';

/** A visitor has no chat and a member no "Activity". */
function viewFor(role: GuildRole | null, view: GuildView): GuildView {
  // A visitor on "info" or "chat" ends up on "activity", while "members" is open to both sides.
  if (role) return view === 'activity' ? 'chat' : view;
  return view === 'members' ? 'members' : 'activity';
}

/** One guild as its page knows it, and what people can do to it there. */
export function createGuildPage({ guildId, view, calls, onDeleted }: Setup) {
  const store = createState<GuildPageState>({
    waiting: true,
    viewerId: null,
    guild: null,
    role: null,
    stats: null,
    inviteCode: null,
    badges: null,
    leaderboard: null,
    members: null,
    membersFailed: false,
    bans: null,
    busy: false,
    actionError: null,
    manageError: null,
    view,
    transferring: false,
    refreshing: false,
  });
  const { get, set } = store;
  // A plain variable and not state, since nothing on the page needs to be redrawn for it.
  let isManaging = false;

  let lastTurn = 0;
  // The latest turn accepted for each topic. Topics are separate so that a newer detail doesn't
  // shut out an older member list that has no successor yet.
  const turnOf = new Map<string, number>();
  /** Takes news, unless something later is known already. */
  function take(turn: number, what: string, change: Partial<GuildPageState>): boolean {
    // If turn 2 has delivered the detail, one from turn 1 is refused, as 1 is less than 2. An
    // equal turn passes, and a topic not seen yet counts as 0.
    if (turn < (turnOf.get(what) ?? 0)) return false;
    turnOf.set(what, turn);
    set(change);
    return true;
  }
  /** What the viewer has just changed is later than every read under way. */
  function takeOwn(what: string, change: Partial<GuildPageState>): void {
    // With load 4 still under way this takes turn 5, so load 4's answer for the topic is dropped,
    // while a load started afterwards gets 6 and is accepted.
    lastTurn += 1;
    take(lastTurn, what, change);
  }

  // Asks the server only while the id is unknown. It can reject, so the actions call it inside
  // their try blocks.
  async function viewerId(): Promise<string> {
    const known = get().viewerId;
    if (known) return known;
    const { userId } = await calls.getMe();
    set({ viewerId: userId });
    return userId;
  }

  async function readInvite(turn: number, { viewerRole, invite }: GuildDetail): Promise<void> {
    let code = invite?.code ?? null;
    // Only an owner or admin creates a missing invite. A failure gives null and isn't reported, as
    // nobody asked for the invite by hand.
    if (!code && canManage(viewerRole)) {
      code = await calls.createGuildInvite(guildId).then(
        (reply) => reply.invite.code,
        () => null,
      );
    }
    take(turn, 'invite', { inviteCode: code });
  }

  async function readBans(turn: number, role: GuildRole | null): Promise<void> {
    // Other roles don't ask at all. For them, and after a failed read, the bans become null, which
    // also clears a list left from a former role.
    const reply = canManage(role) ? await calls.getGuildBans(guildId).catch(() => null) : null;
    take(turn, 'bans', { bans: reply?.bans ?? null });
  }

  async function readMembers(turn: number): Promise<boolean> {
    try {
      const { members } = await calls.getGuildMembers(guildId);
      take(turn, 'members', { members, membersFailed: false });
      return true;
    } catch {
      // Leaves members out of the change, so an older list stays usable.
      take(turn, 'members', { membersFailed: true });
      return false;
    }
  }

  async function readDetail(turn: number): Promise<void> {
    const detail = await calls.getGuild(guildId);
    const { guild, viewerRole: role, stats } = detail;
    // The view is worked out from the new role in the same change, so the store doesn't hold a
    // role together with a view that doesn't fit it.
    const news = { guild, role, stats, actionError: null, view: viewFor(role, get().view) };
    // When the detail is out of date, the invite and bans must not be read either, since both
    // depend on the role it carried.
    if (!take(turn, 'detail', news)) return;
    void readInvite(turn, detail);
    void readBans(turn, role);
  }

  /** Waits for the guild and the viewer's role in it; the lists follow by themselves. */
  async function load(): Promise<void> {
    lastTurn += 1;
    const turn = lastTurn;
    // Not awaited, and it catches its own failure. The badges and leaderboard below likewise turn
    // a failure into an empty list.
    void readMembers(turn);
    void calls.readGuildBadges(guildId).then(
      (badges) => take(turn, 'badges', { badges: Array.isArray(badges) ? badges : [] }),
      () => take(turn, 'badges', { badges: [] }),
    );
    void calls.getGuildLeaderboard(guildId).then(
      ({ entries }) => take(turn, 'leaderboard', { leaderboard: entries }),
      () => take(turn, 'leaderboard', { leaderboard: [] }),
    );
    const viewer = calls.getMe().then(({ userId }) => set({ viewerId: userId }));
    // Settles even if either read fails, so load doesn't reject and its callers can go on to clear
    // their flags. A failed detail read leaves the guild and role as they were.
    await Promise.allSettled([viewer, readDetail(turn)]);
    if (get().waiting) set({ waiting: false });
  }

  async function toggleMembership(): Promise<void> {
    // The role is taken once, before any waiting, so the call made and the wording of its error
    // belong to the same direction even if a load changes the role meanwhile.
    const { busy, role } = get();
    if (busy) return;
    set({ busy: true, actionError: null });
    try {
      const userId = await viewerId();
      if (role) await calls.leaveGuild(userId, guildId);
      else await calls.joinGuild(userId, guildId);
      await load();
    } catch (error) {
      // The page was out of date, so it is read again. The error text is set after that, because
      // the reload would clear it.
      if (guildGone(error)) await load();
      set({ actionError: role ? guildLeaveError(error) : guildJoinError(error) });
    }
    set({ busy: false });
  }

  /** The owner can't just go: somebody takes over, or the guild is deleted. */
  async function leave(): Promise<void> {
    // Everyone but the owner goes straight through the toggle.
    if (get().role !== 'owner') return toggleMembership();
    set({ actionError: null });
    // The sheet can't offer successors without the members, so they are read now if an earlier
    // read failed or hasn't arrived. The new turn makes this read count as later than those under
    // way.
    if (!get().members) {
      lastTurn += 1;
      if (!(await readMembers(lastTurn))) {
        set({ actionError: MEMBERS_MISSING });
        return;
      }
    }
    set({ transferring: true });
  }

  return {
    guildId,
    get,
    subscribe: store.subscribe,
    viewerId,
    load,
    toggleMembership,
    leave,
    show: (next: GuildView) => set({ view: next }),
    closeTransfer: () => set({ transferring: false }),

    join(): void {
      // The role check keeps a join from turning into a leave, as the toggle would do for a
      // member.
      if (!get().role) void toggleMembership();
    },

    async refresh(): Promise<void> {
      // A second pull during a refresh is ignored.
      if (get().refreshing) return;
      set({ refreshing: true });
      await load();
      set({ refreshing: false });
    },

    /** Gives the sheet what went wrong, or null. */
    async handOver(newOwnerId: string): Promise<string | null> {
      try {
        const userId = await viewerId();
        await calls.transferGuildOwnership(userId, guildId, newOwnerId, true);
      } catch (error) {
        const text = guildTransferError(error);
        const reload = guildGone(error) ? load() : Promise.resolve();
        // Without its sheet the failure must still be heard, and a reload would take the word back.
        if (!get().transferring) void reload.then(() => set({ actionError: text }));
        return text;
      }
      // Closes the sheet before the reload, so it doesn't wait for the new role to arrive.
      set({ transferring: false });
      await load();
      return null;
    },

    async remove(): Promise<void> {
      try {
        await calls.deleteGuild(get().guild?.id ?? guildId);
      } catch (error) {
        // A guild that is already gone is what the owner wanted, so that failure falls through to
        // the success path. Other errors close the sheet and are shown on the page.
        if (!guildGone(error)) {
          set({ transferring: false, actionError: guildModerationError(error) });
          return;
        }
      }
      set({ transferring: false });
      onDeleted();
    },

    async replaceInvite(): Promise<void> {
      try {
        const { invite } = await calls.replaceGuildInvite(guildId);
        // Taken as the viewer's own change, so a load begun earlier can't bring back the code that
        // has just stopped working.
        takeOwn('invite', { inviteCode: invite.code, actionError: null });
      } catch (error) {
        set({ actionError: guildModerationError(error) });
      }
    },

    async letBackIn(userId: string): Promise<void> {
      try {
        await calls.unbanGuildMember(guildId, userId);
      } catch (error) {
        // If the ban no longer exists the person is still taken off the list below, as after a
        // success.
        if (!guildGone(error)) {
          set({ actionError: guildModerationError(error) });
          return;
        }
      }
      // Edits the list in place of a reload. Bans that were null stay null.
      const bans = get().bans?.filter((ban) => ban.userId !== userId) ?? null;
      takeOwn('bans', { bans });
    },

    /** Changes a member's place in the guild, one change at a time. */
    async manage(
      change: (viewerId: string) => Promise<unknown>,
      failure: (error: unknown) => string = guildManageError,
    ): Promise<void> {
      // A call made during another change returns at once without running its own change or
      // reporting an error.
      if (isManaging) return;
      isManaging = true;
      set({ manageError: null });
      try {
        await change(await viewerId());
      } catch (error) {
        set({ manageError: failure(error) });
      }
      // Released before the reload, so the next change needn't wait for the page to be read again.
      // The reload also runs after a failure, since the member's place may have changed elsewhere.
      isManaging = false;
      await load();
    },

    /** Reloads after the chat was refused, and says why on the page that then shows. */
    async expelled(text: string): Promise<void> {
      // Must come first: the new role picks the view to show, and the detail read would clear a
      // text set earlier.
      await load();
      set({ actionError: text });
    },
  };
}

/*
 * Reads all that a guild's page shows and holds the actions on it, so that the page's parts share
 * one model. Actions run through `attempt`, which looks up the viewer's id, turns a thrown error
 * into text and expires the guild on failure. `act` puts that text in the page's error, while
 * `manage` keeps an error of its own and lets one change run at a time. After a success the
 * readings are patched or expired, so that the page follows without a full refresh. An owner's way
 * out leads through the transfer sheet, which needs the member list.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { createGate } from '../../lib/gate';
import { joinForBonus } from '../../people/guildBonus/joinForBonus';
import {
  guildJoinError,
  guildLeaveError,
  guildManageError,
  guildModerationError,
  guildTransferError,
  orGone,
} from '../../people/guilds/guildErrors';
import type { GuildMetric } from '../../people/guilds/guildFigures';
import {
  bansReading,
  canManage,
  expireGuild,
  firstInvite,
  guildReading,
  leaderboardReading,
  membersReading,
  showMembership,
} from '../../people/guilds/membership';
import { readViewerId, useViewerId } from '../../people/ownAccount';
import {
  deleteGuild,
  deleteGuildMessage,
  getGuildMessages,
  joinGuild,
  leaveGuild,
  replaceGuildInvite,
  sendGuildMessage,
  transferGuildOwnership,
  unbanGuildMember,
} from '../../server/endpoints/guilds';
import type { GuildDetail } from '../../server/records/guilds';
import { openTab } from '../../ui/openTab';
import { useLatest } from '../../ui/useLatest';
import { useReading } from '../../ui/useReading';
import { useSaving } from '../../ui/useSaving';
import { createWriting, useWriting } from '../../ui/writing';
import { createGuildChat } from '../chat/guildChat';
import { guildListHref } from '../guildHref';
import { badgesReading, newestMessages } from '../readings';
import { type GuildView, viewFor } from './guildViews';

/** What everybody sees of a guild, read side by side. */
export const useGuildReadings = (guildId: string) => ({
  guildId,
  detail: useReading(guildReading, guildId),
  viewerId: useViewerId(),
  members: useReading(membersReading, guildId),
  leaderboard: useReading(leaderboardReading, guildId),
  badges: useReading(badgesReading, guildId),
});
type Readings = ReturnType<typeof useGuildReadings>;

/**
 * Shown when an owner wants to leave and the list of possible heirs can't be read.
 */
const MEMBERS_MISSING =
  'The member list didn’t load, so the guild can’t be handed over yet. Pull to refresh and try again.';

const guildChats = createWriting(
  (guildId) =>
    createGuildChat({
      guildId,
      calls: { getGuildMessages, sendGuildMessage, deleteGuildMessage },
      viewerId: readViewerId,
      readNewest: () => newestMessages.expire(guildId),
      now: () => Date.now(),
    }),
  (chat) => chat.isUnsent(),
);

type Work = (viewerId: string) => Promise<unknown>;

/** A guild that is known, and what people can do to it on its page. */
export function useGuildPage(
  readings: Readings,
  { guild, viewerRole: role, stats, invite }: GuildDetail,
  firstView: GuildView,
) {
  const { guildId, viewerId, detail, members, leaderboard, badges } = readings;
  // Only someone who can manage the guild passes its id here and in the next line; for others the
  // key is null.
  const bans = useReading(bansReading, canManage(role) ? guildId : null);
  // Needed only when the detail came without an invite; `inviteCode` below falls back on it.
  const first = useReading(firstInvite, canManage(role) && !invite ? guildId : null);
  const [wanted, show] = useState(firstView);
  const view = viewFor(role, wanted);
  // Setting state while rendering makes React start over before it draws the children, so a view
  // that the role doesn't have is never painted. It can't loop, as viewFor gives back its own
  // results unchanged.
  if (view !== wanted) show(view);
  // Lets work that ends later see the present view, and not the one from the render in which it
  // began.
  const shownView = useLatest(view);
  const [busy, setBusy] = useState(false);
  const [transferring, setTransferring] = useState(false);
  const isTransferring = useLatest(transferring);
  const { saving: findingHeirs, save: findHeirs } = useSaving();
  const { saving: deleting, save: saveDeletion } = useSaving();
  const { saving: replacingInvite, save: saveInvite } = useSaving();
  const [actionError, setActionError] = useState<string | null>(null);
  const [manageError, setManageError] = useState<string | null>(null);
  // Kept in state so that one gate lasts across renders; a new one each time would let changes
  // overlap.
  const [inTurn] = useState(() => createGate(1));
  const [metric, setMetric] = useState<GuildMetric>('PnL');
  // Whoever comes back finds the guild read anew.
  useFocusEffect(useCallback(() => () => setActionError(null), []));

  /** Gives what went wrong, or null. */
  async function attempt(work: Work, textOf: (error: unknown) => string): Promise<string | null> {
    try {
      // The id is read inside the try, so that a failure to get it is told like one of the work
      // itself.
      await work(await readViewerId());
      return null;
    } catch (error) {
      // The failure may mean that the guild has changed since it was read, so what is shown isn't
      // relied on any longer.
      expireGuild(guildId);
      return textOf(error);
    }
  }
  async function act(work: Work, textOf = guildModerationError): Promise<void> {
    // A success sets null, which also clears the error of an earlier action.
    setActionError(await attempt(work, textOf));
  }

  async function toggleMembership(): Promise<void> {
    if (busy) return;
    setBusy(true);
    setActionError(null);
    await act(
      async (userId) => {
        // `role` is that of the render in which the button was pressed, so the call, the new
        // membership and the error text all go by the same direction.
        if (role) await leaveGuild(userId, guildId);
        else await joinForBonus(() => joinGuild(userId, guildId));
        // Reached only when the server went along; a call that throws leaves the membership as
        // shown.
        showMembership(guildId, !role);
      },
      role ? guildLeaveError : guildJoinError,
    );
    // `act` catches what the work throws, so the button comes free after a failure too.
    setBusy(false);
  }

  async function readHeirs() {
    try {
      // The value isn't used: this only makes sure that the list is there before the sheet opens.
      await membersReading.read(guildId);
    } catch {
      setActionError(MEMBERS_MISSING);
      return;
    }
    return () => {
      // In another view, the sheet would open over something else.
      if (shownView.current === view) setTransferring(true);
    };
  }

  const chat = useWriting(guildChats, guildId);
  // What onGone returns goes to React as the effect's cleanup, to be run when the chat or the
  // guild changes.
  useEffect(
    () =>
      chat.onGone((text) => {
        // Stands on the page that visitors see, to which this leads.
        setActionError(text);
        expireGuild(guildId);
      }),
    [chat, guildId],
  );

  // Badges that failed to load are given as an empty list, while undefined means that they are
  // still on their way. `busy` also covers the search for heirs, which is a part of leaving.
  return {
    guildId,
    guild,
    role,
    stats,
    viewerId,
    inviteCode: (invite ?? first.value)?.code,
    members: members.value,
    membersFailed: members.error !== undefined,
    leaderboard: leaderboard.value,
    badges: badges.value ?? (badges.error === undefined ? undefined : []),
    bans: bans.value,
    chat,
    view,
    show,
    busy: busy || findingHeirs,
    deleting,
    actionError,
    manageError,
    metric,
    setMetric,
    transferring,
    toggleMembership,
    closeTransfer: () => setTransferring(false),
    edit: () => router.push({ pathname: '/guilds/edit', params: { id: guild.id } }),

    refreshing: detail.refreshing,
    refresh(): void {
      setActionError(null);
      // Each is asked again on its own, so one that fails doesn't hold up the others.
      for (const reading of [detail, first, members, leaderboard, badges, bans]) reading.again();
    },

    /** An owner can't just go: somebody takes over, or the guild is deleted. */
    leave(): void {
      // Visitors come this way as well, so for them `leave` joins the guild, as toggleMembership
      // goes by the role.
      if (role !== 'owner') {
        void toggleMembership();
        return;
      }
      setActionError(null);
      // Others may have joined since the list was read.
      void membersReading.expire(guildId);
      // Goes by the list of this render. If it is missing or holds only the owner, readHeirs reads
      // it first and then opens the sheet, whether or not anybody was found.
      const hasHeirs = members.value?.some((member) => member.role !== 'owner');
      if (hasHeirs) setTransferring(true);
      else void findHeirs(readHeirs);
    },

    /** Gives the sheet what went wrong, or null. */
    async handOver(newOwnerId: string): Promise<string | null> {
      const text = await attempt(async (userId) => {
        // The true goes with the next line: the old owner leaves the guild along with the
        // transfer.
        await transferGuildOwnership(userId, guildId, newOwnerId, true);
        showMembership(guildId, false);
      }, guildTransferError);
      // On failure the sheet stays open and gets the text as the result.
      if (text === null) setTransferring(false);
      // Without its sheet the failure must still be heard.
      else if (!isTransferring.current) setActionError(text);
      return text;
    },

    remove: () =>
      saveDeletion(async () => {
        const text = await attempt(() => orGone(deleteGuild(guild.id)), guildModerationError);
        setActionError(text);
        // The sheet closes on failure too, so that the page's error isn't hidden behind it; only a
        // success leads on to the guild list.
        return () => {
          setTransferring(false);
          if (text === null) openTab(guildListHref());
        };
      }),

    replacingInvite,
    replaceInvite: () =>
      saveInvite(() =>
        act(async () => {
          const replaced = await replaceGuildInvite(guildId);
          // `inviteCode` can come from this reading or from the detail, so both get the new
          // invite; otherwise the page could go on offering the replaced code.
          firstInvite.settle(replaced.invite, guildId);
          guildReading.change((before) => ({ ...before, ...replaced }), guildId);
        }),
      ),

    letBackIn: (userId: string) =>
      act(async () => {
        await orGone(unbanGuildMember(guildId, userId));
        // Takes only this person off the list that was read, without asking for it again.
        bansReading.change((before) => before.filter((ban) => ban.userId !== userId), guildId);
      }),

    /** Changes a member's place in the guild, one change after the other. */
    async manage(work: Work, textOf = guildManageError): Promise<void> {
      // Cleared at the press, not when the change gets its turn. If a first change fails while a
      // second waits, the second's success gives null and the first's text stays.
      setManageError(null);
      const text = await attempt((userId) => inTurn(() => work(userId)), textOf);
      // A change that went through leaves what is told of the one before it.
      if (text) setManageError(text);
    },
  };
}

export type GuildPageModel = ReturnType<typeof useGuildPage>;
export type GuildPart = { page: GuildPageModel };

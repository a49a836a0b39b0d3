/*
 * Finds the guild that an invite code or an id leads to and lets the viewer join it. A code wins
 * over an id: it is first looked up as an invitation, and the guild found there gives the id for
 * the detail. Joining updates the membership, forgets the pending invite and only then leads on; a
 * failure stays on the screen as text.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { joinForBonus } from '../people/guildBonus/joinForBonus';
import { guildGone, guildJoinError, guildJoinRefusal } from '../people/guilds/guildErrors';
import { guildReading, showMembership } from '../people/guilds/membership';
import { readViewerId } from '../people/ownAccount';
import { joinGuild, joinGuildByInvite, previewGuildInvite } from '../server/endpoints/guilds';
import { clearPendingGuildInvite } from '../session/pendingGuildInvite';
import { createReading } from '../ui/reading';
import { useReading } from '../ui/useReading';
import { useSaving } from '../ui/useSaving';
import { guildHref } from './guildHref';

export type JoinParams = { code?: string; id?: string; from?: string };

const invitedGuild = createReading(
  'invited guild',
  async (code: string) => (await previewGuildInvite(code)).guild,
);

/** The guild that an invitation or an id leads to. */
function useGuildToJoin({ code, id }: JoinParams) {
  const invited = useReading(invitedGuild, code || null);
  // With a code this waits until the invitation has named its guild, and then adds only the stats.
  const detail = useReading(guildReading, (code ? invited.value?.id : id) || null);
  const guild = code ? invited.value : detail.value?.guild;
  // With a code, only the invitation's own failure counts; a detail that fails just leaves the
  // stats out.
  const { error, busy, again } = code ? invited : detail;
  const isGone = guildGone(error);
  return {
    guild,
    stats: detail.value?.stats,
    /** Tries again what couldn't be read, as long as that may help. */
    retry: guild || error === undefined || isGone || busy ? null : again,
    readError:
      !code && !id
        ? 'This invite link is invalid. Ask for a new guild link.'
        : !guild && isGone
          ? 'This invite is no longer valid.'
          : null,
  };
}

/** The way into a guild, by its invitation or its open door. */
export function useJoinGuild(params: JoinParams) {
  const { code, from } = params;
  const { guild, stats, retry, readError } = useGuildToJoin(params);
  const [joinError, setJoinError] = useState<string | null>(null);
  const { saving: joining, save } = useSaving();
  const [isRefused, setRefused] = useState(false);

  // A way in by id has no stored invite to clear.
  const forgetInvite = () => {
    if (code) void clearPendingGuildInvite(code);
  };

  const join = () =>
    save(async () => {
      // A press before the guild is read does nothing.
      if (!guild) return;
      setJoinError(null);
      try {
        const userId = await readViewerId();
        await joinForBonus(() =>
          code ? joinGuildByInvite(userId, code) : joinGuild(userId, guild.id),
        );
        showMembership(guild.id, true);
        forgetInvite();
        // Returned to `save` instead of being run here, so leaving the screen is kept apart from
        // the request. Onboarding goes back to where it was; others get the guild in place of this
        // screen.
        return () => {
          if (from === 'onboarding' && router.canGoBack()) router.back();
          else router.replace(guildHref(guild.id));
        };
      } catch (caught) {
        // Nothing here sets this back, so a refusal holds for as long as the screen does, even
        // when a later try fails otherwise.
        if (guildJoinRefusal(caught)) setRefused(true);
        setJoinError(guildJoinError(caught, code ? 'invite' : 'open'));
      }
    });

  return {
    guild,
    stats,
    retry,
    error: readError ?? joinError,
    joining,
    isRefused,
    join,
    // Closing also drops the pending invite. A screen opened straight from a link may have nothing
    // behind it, hence the way home.
    close() {
      forgetInvite();
      if (router.canGoBack()) router.back();
      else router.replace('/');
    },
  };
}

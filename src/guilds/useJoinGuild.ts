import { router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { joinForBonus } from '../people/guildBonus/joinForBonus';
import { guildGone, guildJoinError, guildJoinRefusal } from '../people/guilds/guildErrors';
import { getMe } from '../server/endpoints/accounts';
import {
  getGuild,
  joinGuild,
  joinGuildByInvite,
  previewGuildInvite,
} from '../server/endpoints/guilds';
import type { Guild, GuildPeriodStats } from '../server/records/guilds';
import { clearPendingGuildInvite } from '../session/pendingGuildInvite';
import { guildHref } from './guildHref';
import { useStillShown } from './useStillShown';

export type JoinParams = { code?: string; id?: string; from?: string };

/** The guild that an invitation or an id leads to, and the way into it. */
export function useJoinGuild({ code, id, from }: JoinParams) {
  const isShown = useStillShown();
  const [guild, setGuild] = useState<Guild | null>(null);
  const [stats, setStats] = useState<GuildPeriodStats | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [joining, setJoining] = useState(false);
  const [isRefused, setRefused] = useState(false);
  const isJoining = useRef(false);

  useEffect(() => {
    let isWanted = true;
    const load = async () => {
      if (code) {
        const preview = await previewGuildInvite(code);
        if (!isWanted) return;
        setGuild(preview.guild);
        const detail = await getGuild(preview.guild.id).catch(() => null);
        if (isWanted && detail) setStats(detail.stats);
      } else if (id) {
        const detail = await getGuild(id);
        if (!isWanted) return;
        setGuild(detail.guild);
        setStats(detail.stats);
      } else {
        setError('This invite link is invalid. Ask for a new guild link.');
      }
    };
    setGuild(null);
    setStats(null);
    setError(null);
    load().catch((caught) => {
      if (!isWanted) return;
      setError(
        guildGone(caught) ? 'This invite is no longer valid.' : 'Could not load this guild.',
      );
    });
    return () => {
      isWanted = false;
    };
  }, [code, id]);

  const forgetInvite = () => {
    if (code) void clearPendingGuildInvite(code);
  };

  async function join() {
    if (!guild || isJoining.current) return;
    isJoining.current = true;
    setJoining(true);
    setError(null);
    try {
      const { userId } = await getMe();
      await joinForBonus(() =>
        code ? joinGuildByInvite(userId, code) : joinGuild(userId, guild.id),
      );
      forgetInvite();
      if (!isShown()) return;
      if (from === 'onboarding' && router.canGoBack()) router.back();
      else router.replace(guildHref(guild.id));
    } catch (caught) {
      if (guildJoinRefusal(caught)) setRefused(true);
      setError(guildJoinError(caught, code ? 'invite' : 'open'));
      setJoining(false);
      isJoining.current = false;
    }
  }

  return {
    guild,
    stats,
    error,
    joining,
    isRefused,
    join,
    close() {
      forgetInvite();
      if (router.canGoBack()) router.back();
      else router.replace('/');
    },
  };
}

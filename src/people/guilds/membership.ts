import {
  createGuildInvite,
  getGuild,
  getGuildBans,
  getGuildLeaderboard,
  getGuildMembers,
  getGuilds,
} from '../../server/endpoints/guilds';
import type { GuildRole } from '../../server/records/guilds';
import { createReading } from '../../ui/reading';
import { guildBonusLeft } from '../guildBonus/guildBonus';

export const canManage = (role: GuildRole | null): boolean => role === 'owner' || role === 'admin';

export const guildList = createReading(
  'guild list',
  async (window: string) => (await getGuilds(undefined, window)).guilds,
  { freshMs: 30_000 },
);

/** A guild and the viewer's place in it. */
export const guildReading = createReading('guild', (guildId: string) => getGuild(guildId));
/** For a guild that nobody has been invited to yet. Each read makes an invitation. */
export const firstInvite = createReading(
  'first guild invitation',
  async (guildId: string) => (await createGuildInvite(guildId)).invite,
  { freshMs: 60_000, steady: true },
);

export const membersReading = createReading(
  'guild members',
  async (guildId: string) => (await getGuildMembers(guildId)).members,
);
export const leaderboardReading = createReading(
  'guild leaderboard',
  async (guildId: string) => (await getGuildLeaderboard(guildId)).entries,
);
export const bansReading = createReading(
  'guild bans',
  async (guildId: string) => (await getGuildBans(guildId)).bans,
);

function expireMembers(guildId: string): void {
  for (const reading of [membersReading, leaderboardReading, bansReading]) {
    void reading.expire(guildId);
  }
}

/** After something that may have changed more of it than is known. */
export function expireGuild(guildId: string): void {
  void guildReading.expire(guildId);
  expireMembers(guildId);
}

/** The viewer has joined the guild, or left it. Whoever comes in anew keeps the place they had. */
export function showMembership(guildId: string, isMember: boolean): void {
  const roleAfter = (before: GuildRole | null) => (isMember ? (before ?? 'member') : null);
  const countWith = (memberCount: number | undefined, before: GuildRole | null) =>
    memberCount === undefined
      ? undefined
      : memberCount + Number(isMember) - Number(before !== null);
  guildReading.change((detail) => {
    const memberCount = countWith(detail.guild.memberCount, detail.viewerRole);
    const viewerRole = roleAfter(detail.viewerRole);
    return { ...detail, guild: { ...detail.guild, memberCount }, viewerRole };
  }, guildId);
  guildList.change((guilds) =>
    guilds.map((guild) =>
      guild.id === guildId
        ? {
            ...guild,
            viewerRole: roleAfter(guild.viewerRole),
            memberCount: countWith(guild.memberCount, guild.viewerRole),
          }
        : guild,
    ),
  );
  expireMembers(guildId);
  if (!isMember) void guildBonusLeft(guildId);
}

import { readGuildBadges } from '../people/guilds/guildBadges';
import {
  createGuildInvite,
  getGuild,
  getGuildBans,
  getGuildLeaderboard,
  getGuildMembers,
  getGuildMessages,
} from '../server/endpoints/guilds';
import type { GuildRole } from '../server/records/guilds';
import { createReading } from '../ui/reading';

export const canManage = (role: GuildRole | null): boolean => role === 'owner' || role === 'admin';

/** A guild and the viewer's place in it; whoever manages it gets a link to invite others with. */
export const guildReading = createReading('guild', async (guildId: string) => {
  const detail = await getGuild(guildId);
  if (detail.invite || !canManage(detail.viewerRole)) return detail;
  const created = await createGuildInvite(guildId).catch(() => null);
  return { ...detail, invite: created?.invite };
});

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
export const badgesReading = createReading('guild badges', async (guildId: string) => {
  const badges = await readGuildBadges(guildId);
  return Array.isArray(badges) ? badges : [];
});
export const newestMessages = createReading('guild messages', (guildId: string) =>
  getGuildMessages(guildId),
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

/** The viewer has joined the guild, or left it with null. */
export function showMembership(guildId: string, viewerRole: GuildRole | null): void {
  guildReading.change((detail) => {
    const more = Number(viewerRole !== null) - Number(detail.viewerRole !== null);
    const guild = { ...detail.guild, memberCount: detail.guild.memberCount + more };
    return { ...detail, guild, viewerRole };
  }, guildId);
  expireMembers(guildId);
}

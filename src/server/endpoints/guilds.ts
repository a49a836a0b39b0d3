import { get, patch, post, put, remove } from '../calls';
import { path } from '../path';
import type {
  Guild,
  GuildBadge,
  GuildBan,
  GuildChatMessage,
  GuildChatPage,
  GuildDetail,
  GuildFields,
  GuildInvite,
  GuildLeaderboardEntry,
  GuildMember,
  ListedGuild,
} from '../records/guilds';
import type { RequestOptions } from '../request';

function guildForm(search: string | undefined, window: string | undefined, limit?: number) {
  const form = new URLSearchParams();
  if (limit !== undefined) form.set('limit', String(limit));
  if (search) form.set('q', search);
  if (window) form.set('window', window);
  return form.toString();
}

export const getGuilds = (search?: string, window?: string, limit = 20) =>
  get<{ guilds: ListedGuild[] }>(() => `/api/guilds?${guildForm(search, window, limit)}`);
export function listGuilds(search?: string, window?: string) {
  const form = guildForm(search, window);
  return get(() => (form ? `/api/guilds?${form}` : '/api/guilds'));
}
export const getGuild = (guildId: string, window = '7d') =>
  get<GuildDetail>(path`/api/guilds/${guildId}${{ window }}`);
export const getGuildMembers = (guildId: string) =>
  get<{ members: GuildMember[] }>(path`/api/guilds/${guildId}/members`);
export const getGuildLeaderboard = (guildId: string, window = '7d') =>
  get<{ entries: GuildLeaderboardEntry[] }>(path`/api/guilds/${guildId}/leaderboard${{ window }}`);
export const getGuildMessages = (guildId: string, beforeId?: number | null) =>
  get<GuildChatPage>(path`/api/guilds/${guildId}/messages${{ beforeId }}`);
export const getGuildBadges = (guildId: string) =>
  get<{ badges: GuildBadge[] }>(path`/api/guilds/${guildId}/badges`);
export const getGuildBans = (guildId: string) =>
  get<{ bans: GuildBan[] }>(path`/api/guilds/${guildId}/bans`);
export const getGuildEligibility = (guildId: string) =>
  get(path`/api/guilds/${guildId}/eligibility`);
export const myGuilds = (userId: string) => get(path`/api/users/${userId}/guilds`);
export const previewGuildInvite = (code: string) =>
  get<{ guild: Guild }>(path`/api/guild-invites/${code}`);

export const createGuild = (fields: GuildFields & { slug: string }) =>
  post<{ guild: Guild }>(path`/api/guilds`, fields);
export const updateGuild = (guildId: string, fields: Partial<GuildFields>) =>
  patch(path`/api/guilds/${guildId}`, fields);
export const deleteGuild = (guildId: string) => remove(path`/api/guilds/${guildId}`);

export const joinGuild = (userId: string, guildId: string) =>
  put(path`/api/users/${userId}/guilds/${guildId}`);
export const joinGuildByInvite = (userId: string, code: string) =>
  post(path`/api/users/${userId}/guild-invites/${code}`);
export const leaveGuild = (userId: string, guildId: string) =>
  remove(path`/api/users/${userId}/guilds/${guildId}`);

export const setGuildMemberRole = (
  userId: string,
  guildId: string,
  memberId: string,
  role: 'admin' | 'member',
) => put(path`/api/users/${userId}/guilds/${guildId}/members/${memberId}`, { role });
export const transferGuildOwnership = (
  userId: string,
  guildId: string,
  targetId: string,
  leave: boolean,
) => put(path`/api/users/${userId}/guilds/${guildId}/owner`, { targetId, leave });
export const removeGuildMember = (userId: string, guildId: string, memberId: string) =>
  remove(path`/api/users/${userId}/guilds/${guildId}/members/${memberId}`);
export const unbanGuildMember = (guildId: string, bannedUserId: string) =>
  remove(path`/api/guilds/${guildId}/bans/${bannedUserId}`);

export const createGuildInvite = (guildId: string) =>
  post<{ invite: GuildInvite }>(path`/api/guilds/${guildId}/invites`, {});
export const replaceGuildInvite = (guildId: string) =>
  post<{ invite: GuildInvite }>(path`/api/guilds/${guildId}/invites`, { replace: true });

export const sendGuildMessage = (userId: string, guildId: string, text: string) =>
  post<{ message: GuildChatMessage }>(path`/api/users/${userId}/guilds/${guildId}/messages`, {
    body: text,
  });
export const deleteGuildMessage = (userId: string, guildId: string, messageId: number) =>
  remove(path`/api/users/${userId}/guilds/${guildId}/messages/${messageId}`);

export const getGuildBonusRead = (options?: RequestOptions) =>
  get(path`/api/campaigns/guild-bonus`, options);
export const postGuildBonusCheck = (options?: RequestOptions) =>
  post(path`/api/campaigns/guild-bonus/check`, {}, options);

/*
 * Covers guild lists, single guilds, membership, roles, bans, invites, chat and the guild bonus.
 * Each function turns its arguments into a path and a body, then passes them with a reader to one
 * of the shared calls. Creating a guild or a message also takes a draft, and the two chat writes
 * go through quietly rather than the plain calls. Guild lists build their query by hand in
 * guildForm, unlike the other reads, which leave it to the path template.
 */
import { asSent, orEmpty } from '../../lib/reader';
import { create, get, patch, post, put, quietly, remove } from '../calls';
import { newDraft } from '../draft';
import { tellChange } from '../ownChanges';
import { path } from '../path';
import {
  type GuildFields,
  readFoundedGuild,
  readGuildBadgesReply,
  readGuildBans,
  readGuildChatPage,
  readGuildDetail,
  readGuildLeaderboard,
  readGuildMembers,
  readGuildReply,
  readGuilds,
  readInviteReply,
  readSentGuildMessage,
} from '../records/guilds';
import type { RequestOptions } from '../request';

/**
 * An empty search or window is left out, but limit is compared with undefined, so a limit of 0
 * would still be sent. For example, search "a b" with limit 20 and no window gives
 * "limit=20&q=a+b".
 */
function guildForm(search: string | undefined, window: string | undefined, limit?: number) {
  const form = new URLSearchParams();
  if (limit !== undefined) form.set('limit', String(limit));
  if (search) form.set('q', search);
  if (window) form.set('window', window);
  return form.toString();
}

/**
 * A non-empty search wraps the reader in orEmpty, while the plain list keeps readGuilds bare, so
 * the same reply can be treated differently in the two cases. With limit defaulting to 20, the
 * query here isn't empty.
 */
export const getGuilds = (search?: string, window?: string, limit = 20) =>
  get(
    () => `/api/guilds?${guildForm(search, window, limit)}`,
    search ? orEmpty('guilds', readGuilds) : readGuilds,
  );
/**
 * Sets no limit of its own, so the form can come out empty; the question mark is then dropped
 * along with it. The reply isn't put through readGuilds, unlike that of getGuilds.
 */
export function listGuilds(search?: string, window?: string) {
  const form = guildForm(search, window);
  return get(() => (form ? `/api/guilds?${form}` : '/api/guilds'), asSent);
}
export const getGuild = (guildId: string, window = '7d') =>
  get(path`/api/guilds/${guildId}${{ window }}`, readGuildDetail);
export const getGuildMembers = (guildId: string) =>
  get(path`/api/guilds/${guildId}/members`, readGuildMembers);
export const getGuildLeaderboard = (guildId: string, window = '7d') =>
  get(path`/api/guilds/${guildId}/leaderboard${{ window }}`, readGuildLeaderboard);
/**
 * Undefined, null and 0 all become null, so 0 is not sent as the id of a message to page back
 * from.
 */
export const getGuildMessages = (guildId: string, beforeId?: number | null) =>
  get(path`/api/guilds/${guildId}/messages${{ beforeId: beforeId || null }}`, readGuildChatPage);
export const getGuildBadges = (guildId: string) =>
  get(path`/api/guilds/${guildId}/badges`, readGuildBadgesReply);
export const getGuildBans = (guildId: string) =>
  get(path`/api/guilds/${guildId}/bans`, readGuildBans);
export const getGuildEligibility = (guildId: string) =>
  get(path`/api/guilds/${guildId}/eligibility`, asSent);
export const myGuilds = (userId: string) => get(path`/api/users/${userId}/guilds`, asSent);
export const previewGuildInvite = (code: string) =>
  get(path`/api/guild-invites/${code}`, readGuildReply);

/**
 * The default draft is made anew on each call. A caller that wants a second attempt to share the
 * first one's draft must create it beforehand and pass it both times.
 */
export const createGuild = (fields: GuildFields & { slug: string }, draft = newDraft()) =>
  create(path`/api/guilds`, readFoundedGuild, fields, draft);
export const updateGuild = (guildId: string, fields: Partial<GuildFields>) =>
  patch(path`/api/guilds/${guildId}`, asSent, fields);
export const deleteGuild = (guildId: string) => remove(path`/api/guilds/${guildId}`, asSent);

export const joinGuild = (userId: string, guildId: string) =>
  put(path`/api/users/${userId}/guilds/${guildId}`, asSent);
/**
 * The request is handed over as a function, so it starts when tellChange runs it and not while the
 * arguments are being built.
 */
export const joinGuildByInvite = (userId: string, code: string) =>
  tellChange(() => post(path`/api/users/${userId}/guild-invites/${code}`, asSent));
export const leaveGuild = (userId: string, guildId: string) =>
  remove(path`/api/users/${userId}/guilds/${guildId}`, asSent);

export const setGuildMemberRole = (
  userId: string,
  guildId: string,
  memberId: string,
  role: 'admin' | 'member',
) => put(path`/api/users/${userId}/guilds/${guildId}/members/${memberId}`, asSent, { role });
/**
 * The new owner and the old owner's wish to leave travel in one request, so a caller passing leave
 * as true needs no leaveGuild call of its own afterwards.
 */
export const transferGuildOwnership = (
  userId: string,
  guildId: string,
  targetId: string,
  leave: boolean,
) => put(path`/api/users/${userId}/guilds/${guildId}/owner`, asSent, { targetId, leave });
export const removeGuildMember = (userId: string, guildId: string, memberId: string) =>
  remove(path`/api/users/${userId}/guilds/${guildId}/members/${memberId}`, asSent);
export const unbanGuildMember = (guildId: string, bannedUserId: string) =>
  remove(path`/api/guilds/${guildId}/bans/${bannedUserId}`, asSent);

export const createGuildInvite = (guildId: string) =>
  post(path`/api/guilds/${guildId}/invites`, readInviteReply, {});
/**
 * Shares its address with createGuildInvite; the replace flag in the body is all that tells the
 * two apart, so it must stay.
 */
export const replaceGuildInvite = (guildId: string) =>
  post(path`/api/guilds/${guildId}/invites`, readInviteReply, { replace: true });

/**
 * The text goes out under the key body. As in createGuild, an attempt that should count as the
 * same message needs the same draft passed in again.
 */
export const sendGuildMessage = (
  userId: string,
  guildId: string,
  text: string,
  draft = newDraft(),
) =>
  quietly.create(
    path`/api/users/${userId}/guilds/${guildId}/messages`,
    readSentGuildMessage,
    { body: text },
    draft,
  );
export const deleteGuildMessage = (userId: string, guildId: string, messageId: number) =>
  quietly.remove(path`/api/users/${userId}/guilds/${guildId}/messages/${messageId}`, asSent);

export const getGuildBonusRead = (options?: RequestOptions) =>
  get(path`/api/campaigns/guild-bonus`, asSent, options);
export const postGuildBonusCheck = (options?: RequestOptions) =>
  post(path`/api/campaigns/guild-bonus/check`, asSent, {}, options);

import type { GuildMember, GuildRole } from '../../server/records/guilds';
import type { GuildChatMessage, GuildChatState } from './chatMerge';
import type { PendingChatSend } from './guildChat';

export type GuildChatRow =
  { key: string; pending: PendingChatSend } | { key: string; message: GuildChatMessage };

/** Newest first. What is on its way leaves once it is seen in the chat, before the server answers. */
export function chatRows(
  held: GuildChatState | null,
  pending: PendingChatSend | null,
  viewerId: string | null,
): GuildChatRow[] {
  const messages = held?.messages ?? [];
  const rows = messages.map((message) => ({ key: `m-${message.id}`, message }));
  const hasArrived = messages.some(
    ({ id, userId, body }) =>
      pending && id > pending.afterId && userId === viewerId && body === pending.body,
  );
  return pending && !hasArrived ? [{ key: `p-${pending.sentAs.key}`, pending }, ...rows] : rows;
}

type InGuild = { role?: GuildRole | null; members?: readonly GuildMember[] };

/** Owners delete everything, admins what plain members wrote, and everybody their own. */
export function canDeleteMessage(
  authorId: string,
  own: boolean,
  { role, members }: InGuild = {},
): boolean {
  if (own || role === 'owner') return true;
  const author = members?.find(({ userId }) => userId === authorId);
  return role === 'admin' && author?.role === 'member';
}

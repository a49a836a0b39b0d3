/*
 * Lets the members of a guild read, write and delete messages in its chat. Messages sit on the
 * guild in the order they were written, and their ids come from one counter shared by all guilds,
 * so ids rise along the array, which the paging depends on. Each route finds the guild and then
 * calls requireRole, so outsiders are answered as if the guild didn't exist.
 */
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf } from '../access';
import { isoTime } from '../money/amounts';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { forbidden, guildById, profileOf, requireRole, roleOf } from './guildRecords';
import type { OfGuild } from './guilds';
import { invalid, notFound, wordsOf } from './input';
import { areApart } from './people';
import type { ChatMessage } from './world';

const PAGE = 30;
const LONGEST_MESSAGE = 500;

export function guildChatEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const record = ({ id, userId, body, createdAtMs }: ChatMessage) => ({
    id,
    userId,
    body,
    createdAt: isoTime(createdAtMs),
    author: profileOf(sandbox, userId),
  });

  app.get<OfGuild & { Querystring: { beforeId?: string } }>(
    '/api/guilds/:guildId/messages',
    (request) => {
      const { userId } = callerOf(request);
      const guild = guildById(sandbox, request.params.guildId);
      const role = requireRole(guild, userId, 'owner', 'admin', 'member');
      const beforeId = Number(request.query.beforeId ?? Number.POSITIVE_INFINITY);
      if (Number.isNaN(beforeId)) throw invalid();
      const older = guild.messages.filter(({ id }) => id < beforeId);
      // The newest 30 below the cursor. With ids 1 to 70 the first page is 41 to 70 and
      // nextBeforeId is 41, then come 11 to 40 with 11, then 1 to 10 with null. The cursor is
      // taken before messages of people kept apart are filtered out, so a page may come back
      // short, or even empty, without ending the paging.
      const page = older.slice(-PAGE);
      return {
        messages: page
          // Whoever moderates the chat reads all of it.
          .filter((message) => role !== 'member' || !areApart(sandbox, userId, message.userId))
          .map(record)
          .reverse(),
        nextBeforeId: older.length > PAGE ? (page[0]?.id ?? null) : null,
      };
    },
  );

  app.post<OfGuild>('/api/users/:userId/guilds/:guildId/messages', (request) => {
    const { userId, restricted } = callerOf(request);
    const guild = guildById(sandbox, request.params.guildId);
    requireRole(guild, userId, 'owner', 'admin', 'member');
    // Comes after the role check, so a restricted outsider still gets the not-found answer.
    if (restricted) throw new Refusal(403, 'ACCOUNT_RESTRICTED');
    const { social } = sandbox.world;
    const body = wordsOf(bodyOf(request).body, LONGEST_MESSAGE);
    // Raised only once the text has been accepted, so a refused message uses up no id.
    social.lastMessageId += 1;
    const message = { id: social.lastMessageId, userId, body, createdAtMs: sandbox.now() };
    guild.messages.push(message);
    sandbox.changed();
    return { message: record(message) };
  });

  app.delete<{ Params: { guildId: string; messageId: string } }>(
    '/api/users/:userId/guilds/:guildId/messages/:messageId',
    (request) => {
      const { userId } = callerOf(request);
      const guild = guildById(sandbox, request.params.guildId);
      const role = requireRole(guild, userId, 'owner', 'admin', 'member');
      const message = guild.messages.find(({ id }) => String(id) === request.params.messageId);
      if (!message) throw notFound();
      // An owner may delete anything, an admin only what was written by somebody whose role is
      // member now, whatever it was at the time. Authors can delete their own messages in any
      // role.
      const moderates =
        role === 'owner' || (role === 'admin' && roleOf(guild, message.userId) === 'member');
      if (message.userId !== userId && !moderates) throw forbidden();
      guild.messages = guild.messages.filter((other) => other !== message);
      sandbox.changed();
      return { deleted: true };
    },
  );
}

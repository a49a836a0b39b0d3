import { sameValue } from '../../lib/sameValue';
import type { GuildChatPage, GuildChatMessage as SentMessage } from '../../server/records/guilds';

export type GuildChatMessage = SentMessage & {
  /** The viewer's own, known from the answer to it and not yet from a page. */
  fresh?: boolean;
};

export type GuildChatState = {
  /** One for each id, highest first. */
  messages: GuildChatMessage[];
  /** Where the next older page begins; null at the oldest, absent from servers without one. */
  cursor?: number | null;
  /** Nothing older exists, where no cursor says so. */
  ended: boolean;
};

type Held = GuildChatState | null;
type Ids = ReadonlySet<number>;
const NONE: Ids = new Set();

/** A message of the second list takes the place of the same one in the first. */
function combine(
  first: readonly GuildChatMessage[],
  second: readonly GuildChatMessage[],
): GuildChatMessage[] {
  const byId = new Map([...first, ...second].map((message) => [message.id, message]));
  return [...byId.values()].sort((a, b) => b.id - a.id);
}

const shownOf = ({ id, body, createdAt, userId, fresh = false, author }: GuildChatMessage) => {
  const { handle, displayName, avatarUrl } = author ?? {};
  return [id, body, createdAt, userId, fresh, handle, displayName, avatarUrl];
};

/** What looks the same stays the same, so that a quiet chat draws nothing anew. */
function settled(held: Held, next: GuildChatState): GuildChatState {
  return held &&
    held.cursor === next.cursor &&
    held.ended === next.ended &&
    sameValue(held.messages.map(shownOf), next.messages.map(shownOf))
    ? held
    : next;
}

const without = (messages: readonly GuildChatMessage[], ids: Ids) =>
  messages.filter(({ id }) => !ids.has(id));

function joinedCursor(held: number | null | undefined, next: number | null | undefined) {
  if (next === null || held === null) return null;
  if (next === undefined) return held;
  return held === undefined ? next : Math.min(held, next);
}

/** Takes in the newest page. Deleted messages never come back, whatever an older reply brings. */
export function mergeNewest(held: Held, page: GuildChatPage, deleted: Ids = NONE): GuildChatState {
  const news = without(page.messages, deleted);
  const { nextBeforeId: next } = page;
  if (next === undefined && news.length === 0) return held ?? { messages: [], ended: true };

  // Whatever the page leaves out from here on has been deleted.
  const floor = next === undefined ? Math.min(...news.map(({ id }) => id)) : (next ?? 0);
  const known = new Set(news.map(({ id }) => id));
  const messages = held?.messages ?? [];
  const isOwnNews = ({ id, fresh }: GuildChatMessage) => fresh === true && !known.has(id);
  const highest = messages.find(({ fresh }) => !fresh)?.id ?? 0;

  if (!held || highest === 0 || floor > highest) {
    // More was said meanwhile than a page holds: the rest is read again from here.
    const kept = messages.filter(isOwnNews);
    return settled(held, { messages: combine(kept, news), cursor: next, ended: false });
  }
  const kept = messages.filter((message) => message.id < floor || isOwnNews(message));
  return settled(held, {
    messages: combine(kept, news),
    cursor: joinedCursor(held.cursor, next),
    ended: held.ended,
  });
}

export function mergeOlder(
  held: GuildChatState,
  { messages, nextBeforeId }: GuildChatPage,
  deleted: Ids = NONE,
): GuildChatState {
  return {
    messages: combine(held.messages, without(messages, deleted)),
    cursor: nextBeforeId,
    ended: nextBeforeId === undefined && messages.length === 0,
  };
}

export function mergeSent(held: Held, message: GuildChatMessage): GuildChatState {
  const base = held ?? { messages: [], ended: false };
  return { ...base, messages: combine(base.messages, [{ ...message, fresh: true }]) };
}

/** Where the next older page begins; null when there is none to ask for. */
export function olderBeforeId(held: Held): number | null {
  if (!held) return null;
  const { cursor, ended, messages } = held;
  if (cursor !== undefined) return cursor;
  return ended ? null : (messages.at(-1)?.id ?? null);
}

export const removeFromChat = (held: Held, messageId: number): Held =>
  held && { ...held, messages: held.messages.filter(({ id }) => id !== messageId) };

import { createListeners } from '../../lib/listeners';
import { createState } from '../../lib/state';
import {
  guildGone,
  guildModerationError,
  guildSendError,
  orGone,
} from '../../people/guilds/guildErrors';
import { type Draft, newDraft } from '../../server/draft';
import type {
  deleteGuildMessage,
  getGuildMessages,
  sendGuildMessage,
} from '../../server/endpoints/guilds';
import { repeatIfLost } from '../../server/readRetry';
import type { GuildChatPage, GuildMember } from '../../server/records/guilds';
import type { PersonName } from '../../server/records/people';
import { withoutEmptyLines } from '../../server/records/words';
import {
  type GuildChatState,
  mergeNewest,
  mergeOlder,
  mergeSent,
  olderBeforeId,
  removeFromChat,
} from './chatMerge';

export const OLDER_FETCH_LIMIT = 6;

export type PendingChatSend = {
  body: string;
  sentAtMs: number;
  sentAs: Draft;
  /** The newest message when it was first sent; 0 when none was known. */
  afterId: number;
};

type State = {
  held: GuildChatState | null;
  pending: PendingChatSend | null;
  older: 'idle' | 'loading' | 'failed';
  draft: string;
  error: string | null;
};

type Setup = {
  guildId: string;
  calls: {
    getGuildMessages: typeof getGuildMessages;
    sendGuildMessage: typeof sendGuildMessage;
    deleteGuildMessage: typeof deleteGuildMessage;
  };
  viewerId: () => Promise<string>;
  /** Has the newest messages read now. */
  readNewest: () => unknown;
  now: () => number;
};

export type GuildChat = ReturnType<typeof createGuildChat>;

/** The talk of one guild, as one person follows it. */
export function createGuildChat({ guildId, calls, viewerId, readNewest, now }: Setup) {
  const { get, set, subscribe } = createState<State>({
    held: null,
    pending: null,
    older: 'idle',
    draft: '',
    error: null,
  });
  const gone = createListeners<string>();
  const deleted = new Set<number>();
  let seenNewest = false;
  /** The newest message of somebody who was no member, from when that was last asked. */
  let lastStranger: number | undefined;
  /** The message that came back to the field, until its words are changed: sent again, it is the same. */
  let failed: PendingChatSend | null = null;

  async function readOlder(): Promise<void> {
    for (let reads = 0; reads < OLDER_FETCH_LIMIT; reads += 1) {
      const beforeId = olderBeforeId(get().held);
      // Nothing is older than 0, which the call takes for the newest page.
      if (!beforeId) return;
      const page = await calls.getGuildMessages(guildId, beforeId);
      const { held } = get();
      // A newest page may have taken the chat's place: what is older than before lies elsewhere now.
      if (!held || olderBeforeId(held) !== beforeId) continue;
      const next = mergeOlder(held, page, deleted);
      set({ held: next });
      if (next.messages.length > held.messages.length || olderBeforeId(next) === beforeId) return;
    }
  }

  async function loadOlder(): Promise<void> {
    const { older, held } = get();
    if (older === 'loading' || !seenNewest || olderBeforeId(held) === null) return;
    set({ older: 'loading' });
    try {
      await readOlder();
      set({ older: 'idle' });
    } catch {
      set({ older: 'failed' });
    }
  }

  /** `me` is how the viewer's messages are signed until the server sends them. */
  async function send(me?: PersonName | null): Promise<void> {
    const { draft, pending, held } = get();
    const body = withoutEmptyLines(draft);
    if (body === '' || pending) return;
    const first = { body, sentAs: newDraft(), afterId: held?.messages[0]?.id ?? 0 };
    const mine = { ...(failed ?? first), sentAtMs: now() };
    failed = null;
    set({ draft: '', error: null, pending: mine });
    try {
      const userId = await viewerId();
      const { message } = await repeatIfLost(() =>
        calls.sendGuildMessage(userId, guildId, mine.body, mine.sentAs),
      );
      const stored = message && {
        id: message.id,
        userId,
        body: message.body ?? mine.body,
        createdAt: message.createdAt ?? new Date(now()).toISOString(),
        author: me ?? { handle: null, displayName: null, avatarUrl: null },
      };
      const chat = get().held;
      set({ pending: null, held: stored ? mergeSent(chat, stored) : chat });
      readNewest();
    } catch (error) {
      const text = guildSendError(error);
      const written = get().draft;
      if (written.trim() === '') failed = mine;
      set({ pending: null, error: text, draft: failed ? mine.body : written });
      if (guildGone(error)) gone.emit(text);
    }
  }

  return {
    get,
    subscribe,
    /** The viewer is no member any more, or the guild is gone. */
    onGone: gone.add,
    isUnsent: () => get().draft.trim() !== '' || get().pending !== null,
    /** Takes the newest messages in, each time they are read. */
    take(page: GuildChatPage): void {
      seenNewest = true;
      const held = mergeNewest(get().held, page, deleted);
      if (held !== get().held) set({ held });
    },
    /** Somebody unknown has written since this was last asked, and must have joined meanwhile. */
    noticeNewcomer(members: readonly GuildMember[]): boolean {
      const known = new Set(members.map(({ userId }) => userId));
      const stranger = get().held?.messages.find(({ userId }) => !known.has(userId))?.id ?? 0;
      const before = lastStranger ?? stranger;
      lastStranger = Math.max(before, stranger);
      return stranger > before;
    },
    /** The newest messages are no longer the viewer's to read. */
    close: (error: unknown) => gone.emit(guildSendError(error)),
    loadOlder,
    send,
    write(draft: string): void {
      if (draft.trim() !== failed?.body) failed = null;
      set({ draft, error: null });
    },

    async remove(messageId: number): Promise<void> {
      set({ error: null });
      try {
        await orGone(calls.deleteGuildMessage(await viewerId(), guildId, messageId));
      } catch (error) {
        set({ error: guildModerationError(error) });
        return;
      }
      deleted.add(messageId);
      set({ held: removeFromChat(get().held, messageId) });
      readNewest();
    },
  };
}

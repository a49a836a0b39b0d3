/*
 * Keeps one guild invite for up to a day, in memory and, where storage is given, in a stored
 * record. Memory is changed at once and answers first; storage follows through a queue, so its
 * operations take effect in the order of the calls. A stored record is checked for shape and age
 * before it is used. The exports at the end share one instance and therefore one held invite.
 */
import { createGate } from '../lib/gate';
import { hasControlCharacter } from '../lib/opaqueId';
import { isRecord, parseJson } from '../lib/record';
import { isFigure } from '../lib/shape';
import { secureStore } from '../platform/secureStore';

export const PENDING_GUILD_INVITE_TTL_MS = 86_400_000;
const SKEW_MS = 300_000;
const STORE_KEY = 'murn.guildInvite.pending';

export type PendingGuildInvite = { v: 1; code: string; savedAt: number };

export type InviteStorage = {
  get: () => Promise<string | null>;
  set: (text: string) => Promise<void>;
  remove: () => Promise<void>;
};

function isCode(value: unknown): value is string {
  return (
    typeof value === 'string' && value !== '' && value.length <= 200 && !hasControlCharacter(value)
  );
}

function readInvite(text: string): PendingGuildInvite | null {
  const value = parseJson(text);
  if (!isRecord(value) || value.v !== 1 || !isCode(value.code)) return null;
  const { code, savedAt } = value;
  return isFigure(savedAt) ? { v: 1, code, savedAt } : null;
}

function isFresh(invite: PendingGuildInvite, time: number): boolean {
  const age = time - invite.savedAt;
  // A savedAt up to five minutes ahead is accepted, as the clock may have been set back. An age of
  // exactly 86,400,000 ms is expired.
  return age >= -SKEW_MS && age < PENDING_GUILD_INVITE_TTL_MS;
}

export function createPendingGuildInvite(
  storage?: InviteStorage,
  clock: () => number = () => Date.now(),
) {
  let held: PendingGuildInvite | null = null;
  const inTurn = createGate(1);

  // One storage operation at a time, in order; a failed one must not stop the next.
  const queued = <T>(operation: () => Promise<T>) => inTurn(operation).catch(() => undefined);
  const forget = async () => void (storage && (await queued(() => storage.remove())));

  async function read(): Promise<string | null> {
    const time = clock();
    if (held) {
      if (isFresh(held, time)) return held.code;
      held = null;
      void forget();
      return null;
    }
    if (!storage) return null;
    // If reading the storage fails, the result is null and the record stays for a later try.
    const stored = await queued(async () => {
      const text = await storage.get();
      if (text == null) return null;
      const invite = readInvite(text);
      if (invite && isFresh(invite, time)) return invite;
      // Removing inside the same turn keeps a newer invite, whose write is queued behind it, from
      // being deleted.
      await storage.remove();
      return null;
    });
    // An invite remembered while the read waited wins.
    held ??= stored ?? null;
    return held?.code ?? null;
  }

  return {
    remember(code: string): boolean {
      if (!isCode(code)) return false;
      const invite: PendingGuildInvite = { v: 1, code, savedAt: clock() };
      held = invite;
      // The caller gets true before the write ends; if it fails, the invite lasts only as long as
      // this memory.
      if (storage) void queued(() => storage.set(JSON.stringify(invite)));
      return true;
    },
    read,
    async clear(code?: string | null): Promise<void> {
      if (code != null) {
        // With a code given, only that invite is cleared; without one, whatever is there goes.
        if ((await read()) !== code) return;
        // Another invite may have been remembered during the wait for read, and it must stay.
        if (held && held.code !== code) return;
      }
      // Memory is emptied before the wait, so an invite remembered during the removal is kept and
      // written after it.
      held = null;
      await forget();
    },
  };
}

const pendingInvite = createPendingGuildInvite({
  get: () => secureStore.get(STORE_KEY),
  set: (text) => secureStore.set(STORE_KEY, text),
  remove: () => secureStore.remove(STORE_KEY),
});

export const rememberPendingGuildInvite = pendingInvite.remember;
export const readPendingGuildInvite = pendingInvite.read;
export const clearPendingGuildInvite = pendingInvite.clear;

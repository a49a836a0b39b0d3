import { createGate } from '../lib/gate';
import { userIdHex } from '../lib/hexId';
import { parseJson } from '../lib/record';

export type SecretStorage = {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
};

const NOT_READ_TEXT = 'Your phone couldn’t check for an earlier request. Unlock it and try again.';
const NOT_SAVED_TEXT =
  'Your phone couldn’t save this request, so nothing was sent. Unlock it and try again.';
const NOT_REMOVED_TEXT =
  'Your request was answered, but your phone couldn’t clear it. Unlock it and check again.';

/** Whatever the platform says of its store is no sentence for people. */
async function worded<T>(text: string, step: Promise<T>): Promise<T> {
  try {
    return await step;
  } catch (cause) {
    throw new Error(text, { cause });
  }
}

/** The same store, for those whose screens show why it failed. */
export const inWords = (storage: SecretStorage): SecretStorage => ({
  get: (key) => worded(NOT_READ_TEXT, storage.get(key)),
  set: (key, value) => worded(NOT_SAVED_TEXT, storage.set(key, value)),
  remove: (key) => worded(NOT_REMOVED_TEXT, storage.remove(key)),
});

type Setup<T> = {
  storage: SecretStorage;
  prefix: string;
  isValid: (value: unknown, userId: string) => value is T;
  recoveryMessage: string;
};

/** At most one record a user, written before its money operation is sent. */
export function createSavedRecords<T extends { userId: string; idempotencyKey: string }>({
  storage,
  prefix,
  isValid,
  recoveryMessage,
}: Setup<T>) {
  const keyOf = (userId: string) => prefix + userIdHex(userId);
  const inTurn = createGate(1);

  /** Fails on a record that can't be trusted, and leaves it where it is. */
  async function read(userId: string): Promise<T | null> {
    const text = await storage.get(keyOf(userId));
    if (!text) return null;
    const record = parseJson(text);
    if (!isValid(record, userId)) throw new Error(recoveryMessage);
    return record;
  }

  async function settleNow(record: T, final: boolean): Promise<void> {
    const key = keyOf(record.userId);
    const kept = await read(record.userId);
    if (kept?.idempotencyKey !== record.idempotencyKey) return;
    const text = JSON.stringify(record);
    await storage.set(key, text);
    if (final && (await storage.get(key)) === text) await storage.remove(key);
  }

  return {
    read,
    /** Nothing may be sent of an operation that couldn't be saved. */
    save: (record: T): Promise<void> => storage.set(keyOf(record.userId), JSON.stringify(record)),
    remove: (userId: string): Promise<void> => storage.remove(keyOf(userId)),
    /**
     * Keeps what the server told of the saved operation, and deletes it once that is final.
     * One after another, so that no slow answer brings a finished one back. A store that fails
     * leaves the record as it was: the server's answer stands all the same.
     */
    settle: (record: T, final: boolean): Promise<void> =>
      inTurn(() => settleNow(record, final)).catch(() => {}),
  };
}

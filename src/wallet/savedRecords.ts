import { userIdHex } from '../lib/hexId';
import { parseJson } from '../lib/record';

export type SecretStorage = {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
};

const NOT_SAVED_TEXT =
  'Your phone couldn’t save this request, so nothing was sent. Unlock it and try again.';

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
  let settled: Promise<void> = Promise.resolve();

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
    async save(record: T): Promise<void> {
      try {
        await storage.set(keyOf(record.userId), JSON.stringify(record));
      } catch (cause) {
        throw new Error(NOT_SAVED_TEXT, { cause });
      }
    },
    remove: (userId: string): Promise<void> => storage.remove(keyOf(userId)),
    /**
     * Keeps what the server told of the saved operation, and deletes it once that is final.
     * One after another, so that no slow answer brings a finished one back. A store that fails
     * leaves the record as it was: the server's answer stands all the same.
     */
    settle(record: T, final: boolean): Promise<void> {
      settled = settled.then(() => settleNow(record, final)).catch(() => {});
      return settled;
    },
  };
}

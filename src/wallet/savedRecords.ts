import { userIdHex } from '../lib/hexId';
import { parseJson } from '../lib/record';

export type SecretStorage = {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
};

type Setup<T> = {
  storage: SecretStorage;
  prefix: string;
  isValid: (value: unknown, userId: string) => value is T;
  recoveryMessage: string;
};

/** At most one record a user, written before its money operation is sent. */
export function createSavedRecords<T extends { userId: string }>({
  storage,
  prefix,
  isValid,
  recoveryMessage,
}: Setup<T>) {
  const keyOf = (userId: string) => prefix + userIdHex(userId);
  return {
    /** Fails on a record that can't be trusted, and leaves it where it is. */
    async read(userId: string): Promise<T | null> {
      const text = await storage.get(keyOf(userId));
      if (!text) return null;
      const record = parseJson(text);
      if (!isValid(record, userId)) throw new Error(recoveryMessage);
      return record;
    },
    save: (record: T): Promise<void> => storage.set(keyOf(record.userId), JSON.stringify(record)),
    remove: (userId: string): Promise<void> => storage.remove(keyOf(userId)),
  };
}

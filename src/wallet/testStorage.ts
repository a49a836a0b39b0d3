import type { SecretStorage } from './savedRecords';

/** A device's secure store in memory, open to the test. */
export function createTestStorage(kept: Record<string, string> = {}) {
  const entries = new Map(Object.entries(kept));
  const storage: SecretStorage = {
    get: async (key) => entries.get(key) ?? null,
    set: async (key, value) => void entries.set(key, value),
    remove: async (key) => void entries.delete(key),
  };
  return { ...storage, entries };
}

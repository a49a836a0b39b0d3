/*
 * Builds the push journal over the platform's secure store and keeps it in a module variable, so
 * later calls with the same origin share it. Other platforms get a new journal on each call, whose
 * storage, random and digest functions all throw 'push_unsupported'.
 */
import { randomBytes, randomUuid, sha256Hex } from '../platform/crypto';
import { secureStore } from '../platform/secureStore';
import { createPushJournal, type PushJournal } from './journal';
import { isPushPlatform } from './operations';
import { normalizeOrigin } from './origin';
import { fail } from './pushError';

const STORE = { service: 'murn.push.v2', deviceOnly: true };

let held: { readonly origin: string; readonly journal: PushJournal } | null = null;

/** One journal a process: two over the same store would undo each other's writes. */
export function getNativePushJournal(address: string, platform: string): PushJournal {
  const origin = normalizeOrigin(address);
  if (!isPushPlatform(platform)) {
    const unsupported = () => fail('push_unsupported');
    return createPushJournal({
      origin,
      platform,
      storage: { get: unsupported, set: unsupported, remove: unsupported },
      randomUUID: unsupported,
      randomBytes: unsupported,
      digest: unsupported,
    });
  }
  held ??= {
    origin,
    journal: createPushJournal({
      origin,
      platform,
      storage: {
        get: (key) => secureStore.get(key, STORE),
        set: (key, text) => secureStore.set(key, text, STORE),
        remove: (key) => secureStore.remove(key, STORE),
      },
      randomUUID: randomUuid,
      randomBytes,
      digest: sha256Hex,
    }),
  };
  // A second origin is refused instead of getting its own journal, because the storage keys don't
  // contain the origin and both would use the same entries.
  return held.origin === origin ? held.journal : fail('push_storage');
}

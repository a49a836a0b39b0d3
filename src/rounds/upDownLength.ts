import { secureStore } from '../platform/secureStore';
import type { RoundLength } from './roundLengths';
import { isRoundLength } from './roundRules';

const KEY = 'upOrDownRoundLength';
const FIRST: RoundLength = '5m';

type Setup = { store: Pick<typeof secureStore, 'get' | 'set'> };

/** The length of rounds that somebody last looked at, kept on the device. */
export function createUpDownLength({ store }: Setup) {
  let length: RoundLength | null = null;
  let saves = 0;
  return {
    rememberedUpDownLength: () => length,
    async readUpDownLength(): Promise<RoundLength> {
      const savesBefore = saves;
      try {
        const stored = await store.get(KEY);
        if (saves === savesBefore) length = isRoundLength(stored) ? stored : FIRST;
      } catch {
        // A choice that can't be read is made again.
      }
      return length ?? FIRST;
    },
    async saveUpDownLength(next: RoundLength): Promise<void> {
      saves += 1;
      length = next;
      await store.set(KEY, next).catch(() => undefined);
    },
  };
}

export const { rememberedUpDownLength, readUpDownLength, saveUpDownLength } = createUpDownLength({
  store: secureStore,
});

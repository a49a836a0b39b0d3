/*
 * Remembers which orders still owe a haptic, so that it plays at most once. Arming stores a time
 * under identity, user and order; consuming removes the entry and reports whether there was one.
 * Cues lapse after ten minutes.
 */
import { dropOldest } from '../lib/boundedCache';
import { isFilledText } from '../lib/shape';

const MAX_CUES = 32;
const CUE_MS = 600_000;

/** The last haptic of an order: armed where it was taken, played once by the screen that sees it end. */
export function createTradeHaptics(now: () => number) {
  const armed = new Map<string, number>();

  const keyOf = (identity: unknown, userId: unknown, orderId: unknown): string | null =>
    [identity, userId, orderId].every(isFilledText)
      ? JSON.stringify([identity, userId, orderId])
      : null;

  function prune(): void {
    const time = now();
    for (const [key, at] of armed) {
      // A time ahead of now means the clock was set back, so its age can't be told and the cue
      // goes too.
      if (at > time || time - at >= CUE_MS) armed.delete(key);
    }
  }

  return {
    armTradeHapticFeedback(identity: unknown, userId: unknown, orderId: unknown): void {
      const key = keyOf(identity, userId, orderId);
      if (!key) return;
      prune();
      // A Map keeps an existing key in its old place; deleting first moves a cue armed again to
      // the newest end.
      armed.delete(key);
      armed.set(key, now());
      dropOldest(armed, MAX_CUES);
    },
    consumeTradeHapticFeedback(identity: unknown, userId: unknown, orderId: unknown): boolean {
      prune();
      const key = keyOf(identity, userId, orderId);
      return key !== null && armed.delete(key);
    },
    discardTradeHapticFeedback(identity: unknown, orderId: unknown): void {
      for (const key of armed.keys()) {
        // The user id is skipped, so the cue goes whichever user armed it.
        const [owner, , order] = JSON.parse(key);
        if (owner === identity && order === orderId) armed.delete(key);
      }
    },
  };
}

export const { armTradeHapticFeedback, consumeTradeHapticFeedback, discardTradeHapticFeedback } =
  createTradeHaptics(() => Date.now());

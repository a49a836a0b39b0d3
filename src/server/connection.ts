import { createListeners } from '../lib/listeners';
import { monotonicNow } from '../platform/monotonic';

/** Whatever fails for a shorter time is mended by its own next try. */
const SPELL_MS = 3_000;

/** Notices when the server is heard again after a spell without a word from it. */
export function createConnection({ now }: { now: () => number }) {
  const back = createListeners();
  let heardAt = Number.NEGATIVE_INFINITY;
  let silentSince: number | null = null;

  function heard(): void {
    heardAt = now();
    const wasLost = silentSince !== null && heardAt - silentSince >= SPELL_MS;
    silentSince = null;
    if (wasLost) back.emit();
  }

  return {
    onConnectionBack: back.add,
    heardServer: heard,
    /** Follows a call over the network; one given up before its answer counts as unanswered. */
    async followCall<Reply>(call: Promise<Reply>): Promise<Reply> {
      const startedAt = now();
      try {
        const reply = await call;
        heard();
        return reply;
      } catch (error) {
        if (heardAt <= startedAt) silentSince ??= startedAt;
        throw error;
      }
    },
  };
}

export const { onConnectionBack, heardServer, followCall } = createConnection({
  now: monotonicNow,
});

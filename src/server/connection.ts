import { isAbort } from '../lib/abort';
import { createListeners } from '../lib/listeners';
import { appActivity } from '../platform/appState';
import { monotonicNow } from '../platform/monotonic';
import { API_BASE } from './releaseProfile';

/** Whatever fails for a shorter time is mended by its own next try. */
const SPELL_MS = 3_000;
const ASK_EVERY_MS = 5_000;

type Setup = {
  now: () => number;
  isPresent: () => boolean;
  /** Asks the server for a sign of life: any answer will do. */
  ask: (signal: AbortSignal) => Promise<unknown>;
};

/**
 * Notices when the server is heard again after a spell without a word from it, and asks it for one
 * for as long as the app is in front.
 */
export function createConnection({ now, isPresent, ask }: Setup) {
  const back = createListeners();
  let heardAt = Number.NEGATIVE_INFINITY;
  let silentSince: number | null = null;
  let asking: ReturnType<typeof setInterval> | undefined;

  function askOn(atOnce: boolean): void {
    if (asking !== undefined) return;
    let last: AbortController | undefined;
    function askAgain(): void {
      // What was asked before the connection returned may never be answered.
      last?.abort();
      if (!isPresent()) return;
      last = new AbortController();
      ask(last.signal).then(heard, () => {});
    }
    asking = setInterval(askAgain, ASK_EVERY_MS);
    if (atOnce) askAgain();
  }

  function heard(): void {
    clearInterval(asking);
    asking = undefined;
    heardAt = now();
    const wasLost = silentSince !== null && heardAt - silentSince >= SPELL_MS;
    silentSince = null;
    if (wasLost) back.emit();
  }

  return {
    onConnectionBack: back.add,
    heardServer: heard,
    /** Follows a call over the network; one given up after a spell counts as unanswered. */
    async followCall<Reply>(call: Promise<Reply>): Promise<Reply> {
      const startedAt = now();
      try {
        const reply = await call;
        heard();
        return reply;
      } catch (error) {
        const wasLeft = isAbort(error) && now() - startedAt < SPELL_MS;
        if (heardAt <= startedAt && !wasLeft) {
          silentSince ??= now();
          // It may be this call alone that is slow, with the server as near as ever.
          askOn(now() - startedAt >= SPELL_MS);
        }
        throw error;
      }
    },
  };
}

export const { onConnectionBack, heardServer, followCall } = createConnection({
  now: monotonicNow,
  isPresent: () => appActivity() !== 'background',
  ask: (signal) =>
    fetch(`${API_BASE}/app-version`, { headers: { 'Cache-Control': 'no-cache' }, signal }),
});

import { isAbort } from '../lib/abort';
import { createListeners } from '../lib/listeners';
import { someTimeWithin } from '../lib/someTimeWithin';
import { appActivity } from '../platform/appState';
import { chance } from '../platform/chance';
import { monotonicNow } from '../platform/monotonic';
import { API_BASE } from './releaseProfile';

/** Whatever fails for a shorter time is mended by its own next try. */
const SPELL_MS = 3_000;
const SHORTEST_GAP_MS = 3_000;
const LONGEST_GAP_MS = 40_000;
const LONGEST_RETURN_MS = 10_000;

type Setup = {
  now: () => number;
  isPresent: () => boolean;
  /** Asks the server for a sign of life: any answer will do. */
  ask: (signal: AbortSignal) => Promise<unknown>;
  chance: () => number;
};

/**
 * Notices when the server is heard again after a spell without a word from it, and asks it for one
 * for as long as the app is in front. The longer the spell, the more rarely it asks and the wider
 * phones spread their return: it may be the server that was down, for all of them.
 */
export function createConnection({ now, isPresent, ask, chance }: Setup) {
  const back = createListeners();
  let heardAt = Number.NEGATIVE_INFINITY;
  let silentSince: number | null = null;
  let asking: ReturnType<typeof setTimeout> | undefined;

  function askNow(): void {
    const asked = isPresent() ? new AbortController() : null;
    if (asked) ask(asked.signal).then(heard, () => {});
    askLater(asked);
  }

  function askLater(last: AbortController | null): void {
    const silentMs = now() - (silentSince ?? now());
    const gapMs = Math.min(Math.max(silentMs / 4, SHORTEST_GAP_MS), LONGEST_GAP_MS);
    asking = setTimeout(
      () => {
        // What was asked before the connection returned may never be answered.
        last?.abort();
        askNow();
      },
      gapMs + someTimeWithin(gapMs / 2, chance),
    );
  }

  function noteSilence(lastedMs: number): void {
    silentSince ??= now();
    if (asking !== undefined) return;
    // It may be this call alone that is slow, with the server as near as ever.
    if (lastedMs >= SPELL_MS) askNow();
    else askLater(null);
  }

  function heard(): void {
    clearTimeout(asking);
    asking = undefined;
    heardAt = now();
    const silentMs = heardAt - (silentSince ?? heardAt);
    silentSince = null;
    if (silentMs < SPELL_MS) return;
    setTimeout(back.emit, someTimeWithin(Math.min(silentMs / 8, LONGEST_RETURN_MS), chance));
  }

  return {
    onConnectionBack: back.add,
    /** For whoever knows that what failed can be read again. */
    tellConnectionBack: back.emit,
    heardServer: heard,
    /** Follows a call over the network; one given up after a spell counts as unanswered. */
    async followCall<Reply>(call: Promise<Reply>): Promise<Reply> {
      const startedAt = now();
      const note = () => {
        if (heardAt <= startedAt) noteSilence(now() - startedAt);
      };
      const spell = setTimeout(note, SPELL_MS);
      try {
        const reply = await call;
        heard();
        return reply;
      } catch (error) {
        if (!isAbort(error) || now() - startedAt >= SPELL_MS) note();
        throw error;
      } finally {
        clearTimeout(spell);
      }
    },
  };
}

let isAppMounted = false;

/** For the root of the app, for as long as it is mounted. */
export function askForSignsOfLife(): () => void {
  isAppMounted = true;
  return () => {
    isAppMounted = false;
  };
}

export const { onConnectionBack, tellConnectionBack, heardServer, followCall } = createConnection({
  now: monotonicNow,
  isPresent: () => isAppMounted && appActivity() !== 'background',
  ask: (signal) =>
    fetch(`${API_BASE}/app-version`, { headers: { 'Cache-Control': 'no-cache' }, signal }),
  chance,
});

/*
 * Looks up the signed-in user's id with timed retries and holds profile fields until that id is
 * known. start launches a read, which ends in hold; hold publishes the id and sends the held
 * fields, after which syncProfile saves directly. Each read has its own abort signal, so stopping
 * or restarting silences the old one.
 */
import { isAbort, sleep } from '../../lib/abort';
import { createState } from '../../lib/state';
import type { getMe, updateProfile } from '../../server/endpoints/accounts';
import { retryHint } from '../../server/readRetry';
import type { ProfileFields } from '../../server/records/people';

type Setup = { getMe: typeof getMe; updateProfile: typeof updateProfile };

const RETRY_MS = [2_000, 5_000, 15_000];
const LONGEST_HINT_MS = 60_000;

export type SetupAccount = ReturnType<typeof createSetupAccount>;

/** Finds out the server's id of the signed-in user, and keeps what is to be saved until then. */
export function createSetupAccount({ getMe, updateProfile }: Setup) {
  const state = createState<{ userId: string | null; failed: boolean }>({
    userId: null,
    failed: false,
  });
  let unsaved: ProfileFields | null = null;
  let reading = new AbortController();

  // A failed save is logged and not repeated; the fields don't go back to unsaved.
  function save(userId: string, fields: ProfileFields): void {
    updateProfile(userId, fields).catch((error: unknown) =>
      console.warn('profile sync failed:', error instanceof Error ? error.message : error),
    );
  }

  function hold(userId: string): void {
    state.set({ userId, failed: false });
    if (unsaved) save(userId, unsaved);
    unsaved = null;
  }

  async function read(signal: AbortSignal): Promise<void> {
    // The closing null allows a fourth attempt after the three waits and marks it as the last.
    for (const wait of [...RETRY_MS, null]) {
      try {
        const { userId } = await getMe({ signal });
        if (!signal.aborted) hold(userId);
        return;
      } catch (error) {
        if (signal.aborted) return;
        console.warn('api /me failed:', error instanceof Error ? error.message : error);
        // Set from the first failure on, while later attempts still run; hold clears it.
        state.set({ failed: true });
        if (wait === null) return;
        // A hint can lengthen a wait, up to 60 seconds, but not shorten it: after the first
        // failure a hint of 90000 waits 60000, and one of 500 waits 2000.
        await sleep(Math.max(wait, Math.min(retryHint(error), LONGEST_HINT_MS)), signal);
      }
    }
  }

  const stop = () => reading.abort();

  function start(): void {
    stop();
    if (state.get().userId !== null) return;
    reading = new AbortController();
    read(reading.signal).catch((error: unknown) => {
      if (!isAbort(error)) throw error;
    });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    start,
    stop,
    hold,
    retryMe() {
      state.set({ failed: false });
      start();
    },
    syncProfile(fields: ProfileFields) {
      const { userId } = state.get();
      if (userId) save(userId, fields);
      else unsaved = { ...unsaved, ...fields };
    },
  };
}

/*
 * Polls the server for deposits and keeps the result in a state that the screen subscribes to. For
 * each wait, arm notes what is already there, watch then reads on a timer, on return to the app
 * and by hand, and the function it gives ends the reading. Two sets outlive the single wait, so
 * that a later one can tell old deposits from its own and see unfinished ones through. State and
 * refresh are shared: one watch has to be stopped before the next begins.
 */
import { asSent, every, record } from '../../lib/reader';
import { createState } from '../../lib/state';
import { within } from '../../lib/within';
import { isEmptyTransfer } from '../../money/history/deposits';
import type { getAggDeposits, getDeposits } from '../../server/endpoints/funding';
import {
  aggIncoming,
  type IncomingDeposit,
  incomingPhase,
  isOpen,
  legacyIncoming,
  splitIncoming,
} from './incoming';

type Setup = {
  /** The server's time, which the deposits carry. */
  now: () => number;
  isAppActive: () => boolean;
  onAppActive: (listener: (active: boolean) => void) => () => void;
  getAggDeposits: typeof getAggDeposits;
  getDeposits: typeof getDeposits;
};

export type WatchedAccount = { authority: 'agg' | 'legacy'; userId: string };
type Reason = 'timer' | 'foreground' | 'manual';

const READ_SIZE = 10;
const EVERY_MS = { agg: 15_000, legacy: 6_000 };
const KNOWN_WITHIN_MS = 10_000;
const MANUAL_GAP_MS = 3_000;
const MOST_READS_FOR_AMOUNT = 8;

const readAnswer = record({ userId: asSent, deposits: every(asSent) });

type Incoming = {
  rows: IncomingDeposit[];
  earlier: IncomingDeposit[];
  checkedAt: number | null;
  failed: boolean;
};

const sent = (deposits: readonly unknown[]) =>
  deposits.filter((deposit) => !isEmptyTransfer(deposit));

const NOTHING: Incoming = { rows: [], earlier: [], checkedAt: null, failed: false };

/** Looks out for deposits on behalf of one screen. */
export function createIncomingWatch(setup: Setup) {
  const state = createState(NOTHING);
  /** Everything this screen was ever told of: no later wait takes it for its own. */
  const seen = new Set<string>();
  /** Those that were on their way when they were last seen. */
  const onTheirWay = new Set<string>();
  let armed: { openedAt: number; known: Promise<ReadonlySet<string>> } | null = null;
  let look: ((reason: Reason) => Promise<void>) | null = null;

  async function readDeposits({ authority, userId }: WatchedAccount): Promise<IncomingDeposit[]> {
    if (authority === 'legacy') {
      const { deposits } = readAnswer(await setup.getDeposits(userId, READ_SIZE));
      return legacyIncoming(sent(deposits), userId);
    }
    const answer = readAnswer(await setup.getAggDeposits({ limit: READ_SIZE }));
    // This endpoint isn't told the user, so the answer has to name them; a mismatch throws, which
    // counts as a failed read.
    if (answer.userId !== userId) throw new Error('Deposit history did not match this account.');
    return aggIncoming(sent(answer.deposits), userId);
  }

  /** What is there before the user sends anything, as far as it can be learned in time. */
  async function learnKnown(account: WatchedAccount): Promise<ReadonlySet<string>> {
    const known = new Set(seen);
    // The reads of a watch wait for this, so the limit also keeps a slow answer from holding up
    // the first result.
    const found = (await within(readDeposits(account), KNOWN_WITHIN_MS)) ?? [];
    for (const { id } of found) known.add(id);
    return known;
  }

  return {
    get: state.get,
    subscribe: state.subscribe,

    /**
     * The user is about to send: notes what was there before, once for each wait. Looking again
     * when the screen comes back would take the money for something old.
     */
    arm(account: WatchedAccount, openedAt: number): void {
      if (armed?.openedAt !== openedAt) armed = { openedAt, known: learnKnown(account) };
    },

    /** Looks again and again until the money is there. Gives the stop. */
    watch(account: WatchedAccount, { openedAt, since }: { openedAt: number; since: number }) {
      const known = armed?.openedAt === openedAt ? armed.known : Promise.resolve(new Set(seen));
      // A copy, so that a deposit which confirms now stays in view for this wait though it leaves
      // onTheirWay.
      const followed = new Set(onTheirWay);
      let stopped = false;
      let finished = false;
      let reading: Promise<void> | null = null;
      let endedAt: number | null = null;
      let readsForAmount = 0;

      async function read(): Promise<void> {
        try {
          const [deposits, before] = await Promise.all([readDeposits(account), known]);
          // An answer that comes after the stop must not fill the state that was just cleared.
          if (stopped) return;
          const found = splitIncoming(deposits, {
            since,
            known: before,
            followed,
            now: setup.now(),
          });
          for (const deposit of [...found.rows, ...found.earlier]) {
            const { id } = deposit;
            seen.add(id);
            if (isOpen(deposit)) {
              onTheirWay.add(id);
              followed.add(id);
            } else onTheirWay.delete(id);
          }
          if (incomingPhase(found.rows) === 'received' && !found.earlier.some(isOpen)) {
            // With an amount still unread this stays false: after eight such reads the timer ends,
            // but a return to the app or a manual refresh still reads.
            finished = !found.rows.some(({ amountUnavailable }) => amountUnavailable);
            readsForAmount += 1;
            if (finished || readsForAmount >= MOST_READS_FOR_AMOUNT) clearInterval(timer);
          }
          state.set({ ...found, checkedAt: setup.now(), failed: false });
        } catch {
          // Sets this field alone, so rows and checkedAt keep what the last good read gave.
          if (!stopped) state.set({ failed: true });
        }
      }

      async function tick(reason: Reason): Promise<void> {
        if (stopped || finished || !setup.isAppActive()) return;
        // One read at a time: a manual call waits for the running one, so its spinner lasts until
        // that ends; the others give way.
        if (reading) return reason === 'manual' ? reading : undefined;
        // Counted from the end of the last read: 2.9 s later a manual call does nothing, 3 s later
        // it reads.
        const justRead = endedAt !== null && setup.now() - endedAt < MANUAL_GAP_MS;
        if (reason === 'manual' && justRead) return;
        reading = read();
        await reading;
        // Reached even after a failure, which read catches itself; otherwise later ticks would be
        // blocked for good.
        reading = null;
        endedAt = setup.now();
      }

      state.set(NOTHING);
      look = tick;
      const timer = setInterval(() => void tick('timer'), EVERY_MS[account.authority]);
      const removeListener = setup.onAppActive((active) => {
        if (active) void tick('foreground');
      });
      // Comes after timer is set, since read may have to clear it.
      void tick('timer');

      return () => {
        stopped = true;
        clearInterval(timer);
        removeListener();
        // A newer watch may have put its own tick here, and that one has to stay.
        if (look === tick) look = null;
        state.set(NOTHING);
      };
    },

    refresh: async (): Promise<void> => look?.('manual'),
  };
}

import { keyedFlight } from '../lib/singleFlight';
import type { PushBounds, PushClock, PushDeadline } from './deadline';
import type { PushJournal } from './journal';
import type { AuthTransitionMarker, PushJournalState } from './journalRecords';

const STORE_LIMIT = 5_000;

export interface JournalReaderParts {
  readonly journal: PushJournal;
  readonly clock: PushClock;
  /** Off a push platform there is no marker to read. */
  readonly hasMarker: boolean;
  readonly acceptMarker: (marker: AuthTransitionMarker | null) => void;
}

/** Learns from the journal what an earlier process left, the unfinished sign-out before the rest. */
export function createJournalReader({
  journal,
  clock,
  hasMarker,
  acceptMarker,
}: JournalReaderParts) {
  let markerRead = !hasMarker;
  const flight = keyedFlight<'marker' | 'journal', void>();

  const storeEnd = (deadline: PushDeadline): PushBounds => ({
    deadline: Math.min(deadline.end, clock.now() + STORE_LIMIT),
  });

  // A step starts a turn after it was asked for, so each looks again whether it is still needed:
  // the journal refuses a read or a restore beside other work.
  async function readMarker(deadline: PushDeadline): Promise<void> {
    if (markerRead) return;
    acceptMarker(await journal.readAuthTransition(storeEnd(deadline)));
    markerRead = true;
  }

  async function restore(deadline: PushDeadline): Promise<void> {
    // A run that was cut short may still be finishing its last write.
    while (journal.status().writerBusy) await journal.idle();
    if (!journal.status().restored) await journal.restore(storeEnd(deadline));
  }

  async function discoverMarker(deadline: PushDeadline): Promise<void> {
    deadline.check();
    if (markerRead) return;
    const read = () => flight('marker', () => readMarker(deadline));
    await deadline.wait(read, STORE_LIMIT, 'push_storage');
  }

  async function restored(deadline: PushDeadline): Promise<PushJournalState> {
    await deadline.checked(discoverMarker(deadline));
    while (!journal.status().restored) {
      const read = () => flight('journal', () => restore(deadline));
      await deadline.wait(read, STORE_LIMIT, 'push_storage');
    }
    const snapshot = journal.snapshot();
    acceptMarker(snapshot.transition);
    return snapshot;
  }

  return { isMarkerRead: () => markerRead, discoverMarker, restored };
}

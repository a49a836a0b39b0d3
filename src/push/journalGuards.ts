/*
 * Compares push operations by content, refuses a journal state that rules out new work, and counts
 * who still uses an id. The comparison and the two guards keep nothing between calls; the counts
 * live in the closure of one createRetained call, so holders see each other only through the same
 * instance.
 */
import { must, validateId } from './fields';
import { isOpen, isRevoked, type PushJournalState } from './journalRecords';
import { type PushOperation, validateOperation } from './operations';
import { fail } from './pushError';

/**
 * Both sides are rebuilt by validateOperation first, so the key order of the arguments doesn't
 * matter, and a malformed operation throws instead of comparing as different.
 */
export const isSameOperation = (a: PushOperation, b: PushOperation) =>
  JSON.stringify(validateOperation(a)) === JSON.stringify(validateOperation(b));

export function noOtherOpen({ slots }: PushJournalState): void {
  if (slots.some((slot) => slot && isOpen(slot) && !isRevoked(slot))) fail('storage_uncertain');
}

export function uniqueRequest(held: PushJournalState, requestId: string): void {
  validateId(requestId);
  const used = [
    held.bootstrap?.requestId,
    held.bootstrapAbandonment?.operation.requestId,
    ...held.slots.flatMap((slot) => [
      slot?.descriptor.bindRequestId,
      slot?.operation?.requestId,
      slot?.checkpoint?.requestId,
    ]),
  ];
  must(!used.includes(requestId));
}

export type Retained = ReturnType<typeof createRetained>;

/** What requests in flight still use, and nothing may abandon or compact. */
export function createRetained() {
  const counts = new Map<string, number>();
  return {
    has: (id: string) => counts.has(id),
    retain(id: string): () => void {
      counts.set(id, (counts.get(id) ?? 0) + 1);
      // Makes a release count once. With two holders the count goes from 2 to 1 and the id stays;
      // calling the same release again can't use up the other holder's claim.
      let held = true;
      return () => {
        if (!held) return;
        held = false;
        const count = (counts.get(id) ?? 0) - 1;
        // The entry has to go at zero, because has() looks for the key and not at the number.
        if (count > 0) counts.set(id, count);
        else counts.delete(id);
      };
    },
  };
}

/*
 * Finds the holding behind a venue's own outcome id in the insights of its owner. A value can come
 * straight from position snapshots or from a request for the lifetime insights; both pass through
 * heldRecord, which turns down a snapshot of another user.
 */
import { getAggInsights, positionSnapshotsFor } from '../../server/endpoints/trading';
import { createReading } from '../../ui/reading';
import { useReading } from '../../ui/useReading';
import { type HeldRecord, heldRecord } from './saleNames';

type Wanted = { userId: string; outcomeId: string };

const holding = createReading(
  'held position',
  async ({ userId, outcomeId }: Wanted, signal): Promise<HeldRecord> => {
    // A missing holding is thrown and not returned, so that null never passes for a value that
    // stays fresh forever.
    const record = heldRecord(await getAggInsights('lifetime', { signal }), userId, outcomeId);
    if (!record) throw new Error('No such holding.');
    return record;
  },
  {
    // What an id stands for never changes.
    freshMs: Number.POSITIVE_INFINITY,
    steady: true,
    known({ userId, outcomeId }) {
      // Snapshots without the holding add nothing to the list, so value is the first match, or
      // undefined if there is none.
      const [value] = positionSnapshotsFor(userId).flatMap(
        (snapshot) => heldRecord(snapshot, userId, outcomeId) ?? [],
      );
      return value && { value, readAt: Date.now() };
    },
  },
);

/** What a venue's own id stands for, among the holdings of its owner. */
export function useHeldRecord(userId: string | null, outcomeId: string | null) {
  // Both ids are needed; until then the reading gets null in place of a key.
  const wanted = userId !== null && outcomeId !== null ? { userId, outcomeId } : null;
  return useReading(holding, wanted).value;
}

/*
 * Carries out requests to the push service so that the journal can tell after a crash what was
 * asked and what was answered. Mutations and revocations hold a journal retention for their whole
 * length and give it back in `finally`. Revoking follows a fixed order: mark, request,
 * acknowledge, then clear the current session. A 404 is not taken at its word: `isStartedOver`
 * asks twice more before the installation is forgotten.
 */
import type { PushDeadline } from './deadline';
import { must } from './fields';
import type { PushJournal } from './journal';
import { isOpen, isRevoked, type PushJournalSlot, type PushJournalState } from './journalRecords';
import type { PushOperation } from './operations';
import { fail, PushError } from './pushError';
import type { MutationReply, PushInspection, RevocationAck } from './replies';
import type { PushTransport } from './transport';

export interface PushExchangeParts {
  readonly journal: PushJournal;
  readonly transport: PushTransport;
  readonly restored: (deadline: PushDeadline) => Promise<PushJournalState>;
  readonly onRevoking: () => void;
}

/**
 * Requires a slot for the session that the last bootstrap answer named as current; no named
 * session passes. `revokeAll` walks the slots alone, so a session without one would be passed
 * over.
 */
export function mustKnowHistory({ bootstrapAck, slots }: PushJournalState): void {
  const current = bootstrapAck?.ack.current.currentSessionId ?? null;
  must(current === null || slots.some((slot) => slot?.descriptor.sessionId === current));
}

export type PushExchange = ReturnType<typeof createPushExchange>;

/** Requests to the push service with their records: written before one leaves and after its answer. */
export function createPushExchange({
  journal,
  transport,
  restored,
  onRevoking,
}: PushExchangeParts) {
  const installation = () => journal.snapshot().installation ?? fail('push_storage');

  const inspect = (sessionId: string | null, deadline: PushDeadline): Promise<PushInspection> =>
    deadline.checked(transport.inspect(installation(), sessionId, deadline.bounds));

  async function send(operation: PushOperation, deadline: PushDeadline): Promise<MutationReply> {
    deadline.check();
    // Retained before the request and released only after the answer is recorded, also when either
    // fails.
    const release =
      operation.kind === 'bootstrap'
        ? journal.retainBootstrap(operation)
        : journal.retainSession(operation.sessionId);
    try {
      const { bounds } = deadline;
      const reply = await deadline.checked(transport.mutate(installation(), operation, bounds));
      const { ack } = reply;
      await deadline.checked(
        operation.kind === 'bootstrap'
          ? journal.acknowledgeBootstrap(operation, ack, bounds)
          : journal.checkpointMutation(operation, ack, ack.applied.tokenDigest, bounds),
      );
      return reply;
    } finally {
      release();
    }
  }

  async function requestRevocation(
    sessionId: string,
    deadline: PushDeadline,
  ): Promise<RevocationAck | PushInspection> {
    try {
      return await deadline.checked(transport.revoke(installation(), sessionId, deadline.bounds));
    } catch (error) {
      // A failed sign-in is passed on at once. Other failures may hide a revocation that did take
      // place, so the session's state is asked for before giving up.
      if (error instanceof PushError && error.code === 'push_auth') throw error;
      deadline.check();
      // A failed inspection proves nothing and becomes null, so the caller gets the first error
      // and not this one.
      const inspection = await inspect(sessionId, deadline).catch(() => null);
      if (inspection?.session?.state === 'revoked') return inspection;
      throw error;
    }
  }

  async function clearCurrent(sessionId: string, deadline: PushDeadline): Promise<void> {
    // Leaves the pointer alone when another session has become current in the meantime.
    if (journal.snapshot().currentSessionId !== sessionId) return;
    await deadline.checked(journal.setCurrent(null, sessionId, deadline.bounds));
  }

  async function revokeSlot(slot: PushJournalSlot, deadline: PushDeadline): Promise<void> {
    if (slot.descriptor.phase === 'completed' || isRevoked(slot)) return;
    const { sessionId } = slot.descriptor;
    onRevoking();
    const release = journal.retainSession(sessionId);
    try {
      const { bounds } = deadline;
      // Marked before the request leaves, so the wish to revoke is on record even if the process
      // dies before an answer.
      await deadline.checked(journal.markRevoke(sessionId, bounds));
      const outcome = await deadline.checked(requestRevocation(sessionId, deadline));
      await deadline.checked(journal.acknowledgeRevoke(sessionId, outcome, bounds));
      await clearCurrent(sessionId, deadline);
    } finally {
      release();
    }
  }

  /** After a failure: whether the service has lost this device, which then begins anew. */
  async function isStartedOver(error: unknown, deadline: PushDeadline): Promise<boolean> {
    const isUnknown = (failure: unknown) => failure instanceof PushError && failure.status === 404;
    if (!isUnknown(error)) return false;
    // An address that leads nowhere for a while says nothing of the device.
    if (!(await deadline.checked(transport.capability(deadline.bounds)))) return false;
    // The rejection is turned into a value so that one test covers both results: a second 404
    // confirms the loss, while an inspection that succeeds means the device is still known.
    const answer = await inspect(null, deadline).catch((failure: unknown) => failure);
    if (!isUnknown(answer)) return false;
    await deadline.checked(journal.forgetInstallation(deadline.bounds));
    return true;
  }

  /** Notes that all sessions are over, whenever the service hears of it. */
  async function markRevoked(deadline: PushDeadline): Promise<void> {
    const { slots } = await deadline.checked(restored(deadline));
    for (const slot of slots) {
      // Skips empty slots and those no longer open; the rest are marked without sending a request.
      if (!slot || !isOpen(slot)) continue;
      await deadline.checked(journal.markRevoke(slot.descriptor.sessionId, deadline.bounds));
    }
  }

  async function revokeAll(deadline: PushDeadline): Promise<void> {
    const known = await deadline.checked(restored(deadline));
    mustKnowHistory(known);
    try {
      // One after another: the first failure ends the loop, and is passed over only when the
      // service has lost the device.
      for (const slot of known.slots) if (slot) await revokeSlot(slot, deadline);
    } catch (error) {
      if (!(await isStartedOver(error, deadline))) throw error;
    }
    // Read again because `revokeSlot` may have cleared it. It can still be set when its slot was
    // already completed or revoked, since `revokeSlot` then returns before clearing.
    const { currentSessionId } = journal.snapshot();
    if (currentSessionId !== null) await clearCurrent(currentSessionId, deadline);
  }

  return { inspect, send, clearCurrent, revokeSlot, markRevoked, revokeAll, isStartedOver };
}

/*
 * Keeps the stored record of each push session through its life: prepareBind takes a free slot,
 * prepareRegister replaces the slot's operation, checkpointMutation stores what the service
 * applied, markRevoke and acknowledgeRevoke end the session, and compact empties the slot. Each
 * step reads the held journal, checks that the earlier steps are in place, and only then writes
 * through put or transaction. Repeating a prepare step with the same operation returns it without
 * writing, as long as it is still the slot's latest.
 */
import type { PushBounds } from './deadline';
import { isAbove, must, validateId } from './fields';
import { isSameOperation, noOtherOpen, type Retained, uniqueRequest } from './journalGuards';
import {
  isBootstrapAbandoned,
  isOpen,
  PUSH_JOURNAL_KEYS,
  type PushJournalSlot,
  type SessionRevocation,
  serializePushValue,
  storedOperation,
} from './journalRecords';
import { copy, type JournalStore } from './journalStore';
import {
  type BindOperation,
  type PushPlatform,
  type RegisterOperation,
  type SessionOperation,
  validateOperation,
} from './operations';
import { fail } from './pushError';
import {
  type MutationAck,
  type PushInspection,
  type RevocationAck,
  validateInspection,
  validateMutationAck,
  validateRevocationAck,
} from './replies';

/** Push sessions, each in a slot of its own from its bind to its revocation. */
export function createSessionJournal(
  { ready, readyForNew, put, transaction }: JournalStore,
  retained: Retained,
) {
  // Finds a slot by the session id in its descriptor. An unknown session fails with push_storage
  // rather than giving undefined.
  function slotOf(sessionId: string): PushJournalSlot {
    validateId(sessionId);
    const slot = ready().slots.find((entry) => entry?.descriptor.sessionId === sessionId);
    return slot ?? fail('push_storage');
  }

  const keysOf = ({ index }: Pick<PushJournalSlot, 'index'>) =>
    PUSH_JOURNAL_KEYS.slots[index] ?? fail('push_storage');

  return {
    async prepareBind(
      owner: string,
      sessionId: string,
      requestId: string,
      expectedBindingRevision: string,
      bounds?: PushBounds,
    ): Promise<BindOperation> {
      const held = readyForNew();
      const { installation, bootstrap } = held;
      // Binding needs a bootstrap by the same owner, with an ack for exactly that request, that
      // has not been abandoned.
      if (
        !installation ||
        bootstrap?.owner !== owner ||
        held.bootstrapAck?.operation.requestId !== bootstrap.requestId ||
        isBootstrapAbandoned(held, bootstrap)
      ) {
        fail('push_storage');
      }
      const { installationId } = installation;
      const operation: BindOperation = {
        kind: 'bind',
        installationId,
        owner,
        requestId,
        sessionId,
        expectedBindingRevision,
      };
      validateOperation(operation);
      const present = held.slots.find((slot) => slot?.descriptor.sessionId === sessionId);
      // A repeated bind is accepted only while the slot still holds that same bind. It fails once
      // a revocation has been marked or a register has taken the operation's place.
      if (present) {
        must(
          !present.revoke &&
            present.operation !== null &&
            isSameOperation(present.operation, operation),
        );
        return operation;
      }
      noOtherOpen(held);
      uniqueRequest(held, requestId);
      // Takes the first empty slot: with one session held in slot 0 and slot 1 empty, index is 1.
      // With no empty slot the result is -1 and the bind fails for capacity.
      const index = held.slots.indexOf(null);
      if (index < 0) fail('push_capacity');
      const keys = keysOf({ index });
      const descriptor = {
        version: 2,
        installationId,
        sessionId,
        owner,
        bindRequestId: requestId,
        phase: 'open',
        completion: null,
      };
      const stored = storedOperation(operation);
      // The results are dropped on purpose: a value that cannot be serialized should throw here,
      // before the transaction has written anything.
      serializePushValue(descriptor);
      serializePushValue(stored);
      return transaction(bounds, async (save) => {
        await save(keys.descriptor, descriptor);
        await save(keys.operation, stored);
        return operation;
      });
    },

    async prepareRegister(
      sessionId: string,
      requestId: string,
      expectedBindingRevision: string,
      expectedRegistrationRevision: string,
      token: string,
      tokenPlatform: PushPlatform,
      bounds?: PushBounds,
    ): Promise<RegisterOperation> {
      const held = readyForNew();
      const slot = slotOf(sessionId);
      if (!isOpen(slot) || slot.revoke) fail('storage_uncertain');
      const operation: RegisterOperation = {
        kind: 'register',
        installationId: slot.descriptor.installationId,
        owner: slot.descriptor.owner,
        requestId,
        sessionId,
        expectedBindingRevision,
        expectedRegistrationRevision,
        token,
        platform: tokenPlatform,
      };
      validateOperation(operation);
      // The same request id may be prepared again only with identical contents; another token or
      // revision under that id fails.
      if (slot.operation?.requestId === requestId) {
        must(isSameOperation(slot.operation, operation));
        return operation;
      }
      const { checkpoint } = slot;
      // The slot's latest operation must have its checkpoint, and the new one must build on it.
      // After a bind applied at binding '5' and registration '0', the register has to expect '5'
      // and '0'.
      if (
        !checkpoint ||
        slot.operation?.requestId !== checkpoint.requestId ||
        checkpoint.applied.bindingRevision !== expectedBindingRevision ||
        checkpoint.applied.registrationRevision !== expectedRegistrationRevision
      ) {
        fail('push_storage');
      }
      uniqueRequest(held, requestId);
      const stored = storedOperation(operation);
      serializePushValue(stored);
      // Replaces the previous operation while the checkpoint still names the old request, so a
      // further register under a new id is refused until this one has its own checkpoint.
      await put(bounds, keysOf(slot).operation, stored);
      return operation;
    },

    async checkpointMutation(
      operation: SessionOperation,
      ack: MutationAck,
      tokenDigest: string | null,
      bounds?: PushBounds,
    ): Promise<void> {
      const slot = slotOf(operation.sessionId);
      validateOperation(operation);
      // Stops a late reply from being recorded after a revocation was marked or a newer operation
      // took the slot.
      if (
        slot.revoke ||
        !isOpen(slot) ||
        !slot.operation ||
        !isSameOperation(slot.operation, operation)
      ) {
        fail('push_stale');
      }
      const { applied } = validateMutationAck(ack, operation, tokenDigest).ack;
      const { requestId, kind } = operation;
      // Only the applied part is kept. The ack's current view may be out of date by the time it is
      // read back.
      await put(bounds, keysOf(slot).checkpoint, { requestId, kind, applied });
    },

    async markRevoke(sessionId: string, bounds?: PushBounds): Promise<SessionRevocation> {
      const slot = slotOf(sessionId);
      // Marking twice writes once: an existing record, whether intent or acknowledged, comes back
      // as a copy. From the first mark on, prepareRegister, checkpointMutation and setCurrent
      // refuse the session.
      if (slot.revoke) return copy(slot.revoke);
      const { installationId } = slot.descriptor;
      return put(bounds, keysOf(slot).revoke, {
        installationId,
        sessionId,
        phase: 'intent',
        ack: null,
      });
    },

    /** An inspection that shows the session revoked is as good as the service's own word. */
    async acknowledgeRevoke(
      sessionId: string,
      result: RevocationAck | PushInspection,
      bounds?: PushBounds,
    ): Promise<void> {
      const slot = slotOf(sessionId);
      if (!slot.revoke) fail('push_storage');
      const { installationId } = slot.descriptor;
      let ack: RevocationAck;
      // Only an inspection has a session field, which tells the two results apart.
      if ('session' in result) {
        const inspection = validateInspection(result, installationId, sessionId);
        // A valid inspection may hold a null session, which does not prove a revocation.
        must(inspection.session?.state === 'revoked');
        // Uses the installation's revision, not the session's own. A session bound at '5' and
        // revoked with the installation at '6' gives '6', which passes the comparison with the
        // checkpoint below, where '5' would fail.
        ack = {
          protocolVersion: 2,
          installationId,
          sessionId,
          state: 'revoked',
          bindingRevision: inspection.bindingRevision,
        };
      } else {
        ack = validateRevocationAck(result, installationId, sessionId);
      }
      const { checkpoint } = slot;
      // The revocation must be later than the last applied mutation. Without a checkpoint there is
      // nothing to compare.
      must(!checkpoint || isAbove(ack.bindingRevision, checkpoint.applied.bindingRevision));
      await put(bounds, keysOf(slot).revoke, {
        installationId,
        sessionId,
        phase: 'acknowledged',
        ack,
      });
    },

    async setCurrent(
      sessionId: string | null,
      expected: string | null,
      bounds?: PushBounds,
    ): Promise<void> {
      const held = ready();
      // The caller states which session it believes is current, so a decision based on an older
      // view fails instead of overwriting a newer choice.
      if (held.currentSessionId !== expected) fail('push_stale');
      let record: object | null = null;
      if (sessionId !== null) {
        const slot = slotOf(sessionId);
        // Only a session with a checkpointed mutation and no revocation mark can become current.
        if (!isOpen(slot) || slot.revoke || !slot.checkpoint) fail('push_storage');
        record = { installationId: slot.descriptor.installationId, sessionId };
      }
      await transaction(bounds, (save) => save(PUSH_JOURNAL_KEYS.current, record));
    },

    // compact refuses a session for as long as it is retained.
    retainSession(sessionId: string): () => void {
      if (!isOpen(slotOf(sessionId))) fail('push_storage');
      return retained.retain(sessionId);
    },

    /** Frees the slot of an ended session; any prefix of these writes leaves a valid journal. */
    async compact(sessionId: string, bounds?: PushBounds): Promise<void> {
      const held = ready();
      const slot = slotOf(sessionId);
      // The descriptor already holds the completion if an earlier compact stopped halfway.
      // Otherwise it comes from the revocation, whose ack is null while it is only an intent.
      const completion = slot.descriptor.completion ?? slot.revoke?.ack;
      if (
        !completion ||
        held.currentSessionId === sessionId ||
        held.transition ||
        retained.has(sessionId)
      ) {
        fail('storage_uncertain');
      }
      const keys = keysOf(slot);
      await transaction(bounds, async (save) => {
        // The completion is saved in the descriptor first because the revoke record it came from
        // is cleared below. The descriptor itself goes last, since slotOf finds the slot through
        // it and a repeated compact needs that.
        await save(keys.descriptor, { ...slot.descriptor, phase: 'completed', completion });
        await save(keys.operation, null);
        await save(keys.checkpoint, null);
        await save(keys.revoke, null);
        await save(keys.descriptor, null);
      });
    },
  };
}

/*
 * Creates the device's installation record and carries its bootstrap request through prepare, then
 * acknowledge or abandon. Each step checks the caller's operation against the stored one before it
 * writes through the shared journal store. Request and session ids held in the retained set block
 * steps that would replace or give up work still in use.
 */
import type { PushBounds } from './deadline';
import { isAbove, must, validateId, validateOwner } from './fields';
import { isSameOperation, noOtherOpen, type Retained, uniqueRequest } from './journalGuards';
import {
  type BootstrapAbandonment,
  type InstallationRecord,
  isBootstrapAbandoned,
  PUSH_JOURNAL_KEYS,
  serializePushValue,
} from './journalRecords';
import { copy, type JournalStore } from './journalStore';
import { type BootstrapOperation, validateOperation } from './operations';
import { fail } from './pushError';
import {
  type MutationAck,
  type PushInspection,
  validateInspection,
  validateMutationAck,
} from './replies';

export interface InstallationSource {
  readonly randomUUID: () => string;
  readonly randomBytes: (count: number) => Uint8Array | Promise<Uint8Array>;
}

/** The device's own identity at the push service, and the request that introduces it. */
export function createInstallationJournal(
  { origin, begin, ready, readyForNew, put }: JournalStore,
  retained: Retained,
  { randomUUID, randomBytes }: InstallationSource,
) {
  function storedBootstrap(operation: BootstrapOperation): BootstrapOperation {
    const { bootstrap } = ready();
    validateOperation(operation);
    // Hands back the stored record and not the caller's object, so later writes build on what the
    // journal holds. An operation that no longer matches is stale.
    return bootstrap && isSameOperation(bootstrap, operation) ? bootstrap : fail('push_stale');
  }

  function liveBootstrap(operation: BootstrapOperation): BootstrapOperation {
    const bootstrap = storedBootstrap(operation);
    return isBootstrapAbandoned(ready(), bootstrap) ? fail('push_stale') : bootstrap;
  }

  return {
    async ensureInstallation(bounds?: PushBounds): Promise<InstallationRecord> {
      const known = readyForNew().installation;
      if (known) return copy(known);
      // Waiting for random bytes is bounded by the caller's deadline, and nothing has been written
      // yet if it runs out.
      const deadline = begin(bounds);
      const bytes = await deadline.wait(() => randomBytes(32), deadline.left, 'push_storage');
      if (bytes.length !== 32) fail('push_storage');
      // Another call may have made it meanwhile, and a second one would orphan its records.
      const made = readyForNew().installation;
      if (made) return copy(made);
      return put(bounds, PUSH_JOURNAL_KEYS.installation, {
        version: 2,
        origin,
        installationId: validateId(randomUUID()),
        credential: Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join(''),
      });
    },

    async prepareBootstrap(
      owner: string,
      requestId: string,
      bounds?: PushBounds,
    ): Promise<BootstrapOperation> {
      const held = readyForNew();
      validateOwner(owner);
      validateId(requestId);
      const { installation, bootstrap: stored } = held;
      const { installationId } = installation ?? fail('push_storage');
      const operation = validateOperation({ kind: 'bootstrap', installationId, owner, requestId });
      // Repeating a request id is a safe retry only with the same content: the stored operation
      // comes back without a write. Other content fails as push_protocol, and an abandoned request
      // as push_stale.
      if (stored?.requestId === requestId) {
        if (isBootstrapAbandoned(held, stored)) fail('push_stale');
        must(isSameOperation(stored, operation));
        return copy(stored);
      }
      if (stored) {
        const acknowledged = held.bootstrapAck?.operation.requestId === stored.requestId;
        const settled = acknowledged || isBootstrapAbandoned(held, stored);
        // A different request may overwrite the stored one only once that is acknowledged or
        // abandoned and nobody retains it; otherwise its outcome would be lost while still open.
        if (!settled || retained.has(stored.requestId)) fail('storage_uncertain');
      }
      noOtherOpen(held);
      uniqueRequest(held, requestId);
      // The text is dropped here; the call matters because it throws when the record is too large,
      // before any write begins.
      serializePushValue(operation);
      return put(bounds, PUSH_JOURNAL_KEYS.bootstrap, operation);
    },

    async acknowledgeBootstrap(
      given: BootstrapOperation,
      ack: MutationAck,
      bounds?: PushBounds,
    ): Promise<void> {
      const operation = liveBootstrap(given);
      const record = { operation, ack: validateMutationAck(ack, operation).ack };
      await put(bounds, PUSH_JOURNAL_KEYS.bootstrapAck, record);
    },

    /** Gives up a bootstrap that was made for an earlier owner. */
    async abandonBootstrap(
      given: BootstrapOperation,
      inspection: PushInspection,
      bounds?: PushBounds,
    ): Promise<BootstrapAbandonment> {
      const held = ready();
      const operation = storedBootstrap(given);
      // Counts as in use if the bootstrap request or the session of any filled slot is retained.
      const inUse = [
        operation.requestId,
        ...held.slots.flatMap((slot) => (slot ? [slot.descriptor.sessionId] : [])),
      ].some((id) => retained.has(id));
      if (held.currentSessionId !== null || inUse) fail('storage_uncertain');
      noOtherOpen(held);
      validateInspection(inspection, operation.installationId);
      // The service must confirm that no session is bound, matching the journal, which has no
      // current session either.
      must(inspection.currentSessionId === null && inspection.session === null);
      const known = [
        held.bootstrapAck?.ack.current.bindingRevision,
        held.bootstrapAbandonment?.inspection.bindingRevision,
        ...held.slots.map(
          (slot) => (slot?.revoke?.ack ?? slot?.descriptor.completion)?.bindingRevision,
        ),
      ];
      // An inspection older than what the device has already seen proves nothing about now. With a
      // known revision "3", an inspection at "2" fails while "3" passes; absent revisions are
      // skipped.
      for (const revision of known) {
        must(revision === undefined || !isAbove(revision, inspection.bindingRevision));
      }
      const record = { operation, inspection };
      serializePushValue(record);
      return put(bounds, PUSH_JOURNAL_KEYS.bootstrapAbandonment, record);
    },

    retainBootstrap(operation: BootstrapOperation): () => void {
      // The retained id makes prepareBootstrap refuse to replace this request and abandonBootstrap
      // refuse to give it up. An abandoned bootstrap cannot be retained.
      return retained.retain(liveBootstrap(operation).requestId);
    },
  };
}

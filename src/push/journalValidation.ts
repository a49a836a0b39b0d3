/*
 * Builds one PushJournalState from the stored texts, or throws. The installation is read first,
 * then the bootstrap, then the records that refer to them and last the slots, because later
 * readers need ids from earlier ones. Most readers check a single record, while rules that span
 * records, such as unique ids and revisions that follow each other, are held by validateJournal
 * and its helpers. The map of texts is only read, so the same check serves a restore and the end
 * of a transaction.
 */
import {
  exact,
  isAbove,
  isDigest,
  isRevision,
  must,
  nextRevision,
  validateDigest,
  validateId,
  validateOwner,
} from './fields';
import {
  type AuthTransitionMarker,
  type BootstrapAbandonment,
  type BootstrapAckRecord,
  type InstallationRecord,
  isBootstrapAbandoned,
  isOpen,
  isRevoked,
  PUSH_JOURNAL_KEYS,
  type PushJournalSlot,
  type PushJournalState,
  parsePushValue,
  type SessionCheckpoint,
  type SessionDescriptor,
  type SessionRevocation,
} from './journalRecords';
import { type BootstrapOperation, type SessionOperation, validateOperation } from './operations';
import { validateInspection, validateMutationAck, validateRevocationAck } from './replies';

function readInstallation(value: unknown, origin: string): InstallationRecord {
  exact(value, ['version', 'origin', 'installationId', 'credential']);
  // A record made for another origin is refused, so its credential is not taken over for this one.
  must(value.version === 2 && value.origin === origin);
  return {
    version: 2,
    origin,
    installationId: validateId(value.installationId),
    credential: validateDigest(value.credential),
  };
}

export function validateAuthTransitionMarker(value: unknown, origin: string): AuthTransitionMarker {
  exact(value, ['version', 'origin', 'owner', 'transitionId', 'phase']);
  must(value.version === 2 && value.origin === origin && value.phase === 'auth_logout_pending');
  return {
    version: 2,
    origin,
    owner: validateOwner(value.owner),
    transitionId: validateId(value.transitionId),
    phase: value.phase,
  };
}

function readBootstrap(value: unknown, installationId: string | undefined): BootstrapOperation {
  const operation = validateOperation(value);
  // Without an installation record installationId is undefined, which no validated operation
  // matches, so a bootstrap can't stand alone.
  must(operation.kind === 'bootstrap' && operation.installationId === installationId);
  return operation;
}

/** One request id means one request. */
function mustAgree(operation: BootstrapOperation, bootstrap: BootstrapOperation | null): void {
  // An acknowledgement or abandonment can't be stored without a bootstrap beside it.
  must(bootstrap !== null);
  // The record may belong to an earlier bootstrap with another request id, and then the owners may
  // differ. Under the same id the owner must be the same; the installation was already compared in
  // readBootstrap.
  must(operation.requestId !== bootstrap.requestId || operation.owner === bootstrap.owner);
}

function readDescriptor(value: unknown, installationId: string | undefined): SessionDescriptor {
  exact(value, [
    'version',
    'installationId',
    'sessionId',
    'owner',
    'bindRequestId',
    'phase',
    'completion',
  ]);
  must(value.version === 2 && installationId !== undefined);
  must(value.installationId === installationId);
  must(value.phase === 'open' || value.phase === 'completed');
  // An open session can't carry a completion. For a completed one validateRevocationAck judges the
  // value below.
  must(value.phase === 'completed' || value.completion === null);
  const sessionId = validateId(value.sessionId);
  return {
    version: 2,
    installationId,
    sessionId,
    owner: validateOwner(value.owner),
    bindRequestId: validateId(value.bindRequestId),
    phase: value.phase,
    completion:
      value.phase === 'completed'
        ? validateRevocationAck(value.completion, installationId, sessionId)
        : null,
  };
}

/**
 * The stored form, without the installationId and owner that storedOperation takes out. The lists
 * of the same names in operations.ts include both.
 */
const BIND_KEYS = ['kind', 'requestId', 'sessionId', 'expectedBindingRevision'] as const;
const REGISTER_KEYS = [...BIND_KEYS, 'expectedRegistrationRevision', 'token', 'platform'] as const;

function readOperation(
  value: Record<string, unknown>,
  { installationId, owner, sessionId, bindRequestId }: SessionDescriptor,
): SessionOperation {
  // Whatever isn't a bind is held to the register keys; an unknown kind then fails in
  // validateOperation.
  exact(value, value.kind === 'bind' ? BIND_KEYS : REGISTER_KEYS);
  // The descriptor's fields come after the spread, so they would win over any in the stored value.
  const operation = validateOperation({ ...value, installationId, owner });
  must(operation.kind !== 'bootstrap' && operation.sessionId === sessionId);
  // The request id of a bind is stored twice, here and in the descriptor, and both must agree. A
  // register has an id of its own, which validateJournal checks for reuse.
  must(operation.kind !== 'bind' || operation.requestId === bindRequestId);
  return operation;
}

function readCheckpoint(
  value: unknown,
  { sessionId, bindRequestId }: SessionDescriptor,
): SessionCheckpoint {
  exact(value, ['requestId', 'kind', 'applied']);
  const { kind, applied } = value;
  const requestId = validateId(value.requestId);
  exact(applied, ['sessionId', 'bindingRevision', 'registrationRevision', 'tokenDigest']);
  const { bindingRevision, registrationRevision, tokenDigest } = applied;
  must(applied.sessionId === sessionId);
  // Both kinds need a binding revision other than '0'. The registration revision separates them:
  // '0' with a null digest for a bind, another value with a digest for a register.
  must(isRevision(bindingRevision) && bindingRevision !== '0' && isRevision(registrationRevision));
  if (kind === 'bind') {
    must(requestId === bindRequestId && registrationRevision === '0' && tokenDigest === null);
    return {
      requestId,
      kind,
      applied: { sessionId, bindingRevision, registrationRevision, tokenDigest },
    };
  }
  must(kind === 'register' && registrationRevision !== '0' && isDigest(tokenDigest));
  return {
    requestId,
    kind,
    applied: { sessionId, bindingRevision, registrationRevision, tokenDigest },
  };
}

function readRevocation(
  value: unknown,
  { installationId, sessionId }: SessionDescriptor,
): SessionRevocation {
  exact(value, ['installationId', 'sessionId', 'phase', 'ack']);
  must(value.installationId === installationId && value.sessionId === sessionId);
  if (value.phase === 'intent') {
    // An intent is stored without an answer, and 'acknowledged' needs one that fits this
    // installation and session.
    must(value.ack === null);
    return { installationId, sessionId, phase: 'intent', ack: null };
  }
  must(value.phase === 'acknowledged');
  const ack = validateRevocationAck(value.ack, installationId, sessionId);
  return { installationId, sessionId, phase: 'acknowledged', ack };
}

/** A checkpoint either acknowledges the operation or is what a later register builds on. */
function mustFollow(
  operation: SessionOperation,
  { requestId, kind, applied }: SessionCheckpoint,
): void {
  // Different ids mean the checkpoint is from an earlier request. With binding '3' and
  // registration '0' applied, the pending register must expect exactly '3' and '0'. A bind can't
  // come here, as its id would have to be the one the slot was bound with.
  if (operation.requestId !== requestId) {
    must(
      operation.kind === 'register' &&
        operation.expectedBindingRevision === applied.bindingRevision &&
        operation.expectedRegistrationRevision === applied.registrationRevision,
    );
  } else if (operation.kind === 'bind') {
    // A bind moves the binding revision on by one step from the one it expected.
    must(
      kind === 'bind' &&
        applied.bindingRevision === nextRevision(operation.expectedBindingRevision),
    );
  } else {
    // A register leaves the binding revision as it was and moves only the registration revision.
    must(
      kind === 'register' &&
        applied.bindingRevision === operation.expectedBindingRevision &&
        applied.registrationRevision === nextRevision(operation.expectedRegistrationRevision),
    );
  }
}

export function validateJournal(
  texts: ReadonlyMap<string, string | null>,
  origin: string,
): PushJournalState {
  function read<T>(name: string, reader: (value: Record<string, unknown>) => T): T | null {
    // A key that is missing from the map and a key with null both count as no record.
    const text = texts.get(name) ?? null;
    return text === null ? null : reader(parsePushValue(text));
  }

  const installation = read(PUSH_JOURNAL_KEYS.installation, (value) =>
    readInstallation(value, origin),
  );
  const installationId = installation?.installationId;
  const bootstrap = read(PUSH_JOURNAL_KEYS.bootstrap, (value) =>
    readBootstrap(value, installationId),
  );

  const bootstrapAck = read(PUSH_JOURNAL_KEYS.bootstrapAck, (value): BootstrapAckRecord => {
    exact(value, ['operation', 'ack']);
    const operation = readBootstrap(value.operation, installationId);
    mustAgree(operation, bootstrap);
    return { operation, ack: validateMutationAck(value.ack, operation).ack };
  });

  const bootstrapAbandonment = read(
    PUSH_JOURNAL_KEYS.bootstrapAbandonment,
    (value): BootstrapAbandonment => {
      exact(value, ['operation', 'inspection']);
      const operation = readBootstrap(value.operation, installationId);
      mustAgree(operation, bootstrap);
      const inspection = validateInspection(value.inspection, operation.installationId);
      // An abandonment is valid only with an inspection that found no current session.
      must(inspection.currentSessionId === null);
      return { operation, inspection };
    },
  );

  const currentSessionId = read(PUSH_JOURNAL_KEYS.current, (value) => {
    exact(value, ['installationId', 'sessionId']);
    must(installationId !== undefined && value.installationId === installationId);
    return validateId(value.sessionId);
  });

  const transition = read(PUSH_JOURNAL_KEYS.transition, (value) =>
    validateAuthTransitionMarker(value, origin),
  );

  const sessionIds = new Set<string>();
  // Starts with the bootstrap's id, so no bind or register may use it again.
  const requestIds = new Set<string>(bootstrap ? [bootstrap.requestId] : []);
  const claim = (ids: Set<string>, id: string) => {
    must(!ids.has(id));
    ids.add(id);
  };

  const slots = PUSH_JOURNAL_KEYS.slots.map((keys, index): PushJournalSlot | null => {
    const descriptor = read(keys.descriptor, (value) => readDescriptor(value, installationId));
    if (!descriptor) {
      for (const name of [keys.operation, keys.checkpoint, keys.revoke]) {
        // The descriptor is what makes a slot. Any other record left without one fails the whole
        // journal instead of being passed over.
        must((texts.get(name) ?? null) === null);
      }
      return null;
    }
    claim(sessionIds, descriptor.sessionId);
    claim(requestIds, descriptor.bindRequestId);
    // No session can exist before a bootstrap and an acknowledgement are stored.
    must(bootstrap !== null && bootstrapAck !== null);

    const operation = read(keys.operation, (value) => readOperation(value, descriptor));
    // Only a register claims its id here. A bind shares the descriptor's id, claimed above, and
    // would collide with itself.
    if (operation?.kind === 'register') claim(requestIds, operation.requestId);
    const checkpoint = read(keys.checkpoint, (value) => readCheckpoint(value, descriptor));
    const revoke = read(keys.revoke, (value) => readRevocation(value, descriptor));
    // An intent has a null ack, so the descriptor's completion is used when there is one.
    const revocation = revoke?.ack ?? descriptor.completion;
    if (revocation && checkpoint) {
      // The revocation must lie above the binding revision the checkpoint recorded, or it would be
      // older than the binding it ends.
      must(isAbove(revocation.bindingRevision, checkpoint.applied.bindingRevision));
    }
    // Once the descriptor is completed, a leftover operation no longer has to fit the checkpoint.
    // While it is open and has no checkpoint, only a bind may be pending, as a register has no
    // applied revisions to build on.
    if (descriptor.phase === 'open' && operation) {
      if (checkpoint) mustFollow(operation, checkpoint);
      else must(operation.kind === 'bind');
    }
    return { index, descriptor, operation, checkpoint, revoke };
  });

  // Has to wait until the slots are read, since they fill sessionIds.
  must(currentSessionId === null || sessionIds.has(currentSessionId));
  // Once the present bootstrap is abandoned, no session may live on: each slot is free, completed
  // or revoked.
  if (bootstrap && isBootstrapAbandoned({ bootstrapAbandonment }, bootstrap)) {
    must(currentSessionId === null);
    must(slots.every((slot) => !slot || !isOpen(slot) || isRevoked(slot)));
  }

  // An open descriptor without its operation sets recoveryRequired instead of throwing, so the
  // journal can still be restored while the store's readyForNew refuses it.
  return {
    supported: true,
    installation,
    bootstrap,
    bootstrapAck,
    bootstrapAbandonment,
    transition,
    currentSessionId,
    slots,
    recoveryRequired: slots.some((slot) => slot !== null && isOpen(slot) && !slot.operation),
  };
}

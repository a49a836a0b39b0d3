import { isRecord } from '../lib/record';
import { fail } from './pushError';
import {
  type AppliedMutation,
  type BootstrapOperation,
  exact,
  isAbove,
  isDigest,
  isRevision,
  type MutationAck,
  must,
  nextRevision,
  type PushInspection,
  type RevocationAck,
  type SessionOperation,
  utf8Size,
  validateDigest,
  validateId,
  validateInspection,
  validateMutationAck,
  validateOperation,
  validateOwner,
  validateRevocationAck,
} from './records';

const VALUE_BYTES = 2048;

const key = <Name extends string>(name: Name) => `murn.push.v2.${name}` as const;
const slotKeys = (index: number) =>
  Object.freeze({
    descriptor: key(`s${index}.descriptor`),
    operation: key(`s${index}.operation`),
    checkpoint: key(`s${index}.checkpoint`),
    revoke: key(`s${index}.revoke`),
  });

export const PUSH_JOURNAL_KEYS = Object.freeze({
  installation: key('installation'),
  bootstrap: key('bootstrap'),
  bootstrapAck: key('bootstrapAck'),
  bootstrapAbandonment: key('bootstrapAbandonment'),
  current: key('current'),
  transition: key('transition'),
  slots: Object.freeze([0, 1, 2, 3].map(slotKeys)),
});

const { slots: SLOT_KEYS, ...SINGLE_KEYS } = PUSH_JOURNAL_KEYS;

export const JOURNAL_KEY_LIST: readonly string[] = [
  ...Object.values(SINGLE_KEYS),
  ...SLOT_KEYS.flatMap((keys) => Object.values(keys)),
];

export interface InstallationRecord {
  readonly version: 2;
  readonly origin: string;
  readonly installationId: string;
  readonly credential: string;
}

export interface AuthTransitionMarker {
  readonly version: 2;
  readonly origin: string;
  readonly owner: string;
  readonly transitionId: string;
  readonly phase: 'auth_logout_pending';
}

export interface BootstrapAckRecord {
  readonly operation: BootstrapOperation;
  readonly ack: MutationAck;
}

export interface BootstrapAbandonment {
  readonly operation: BootstrapOperation;
  readonly inspection: PushInspection;
}

export interface SessionDescriptor {
  readonly version: 2;
  readonly installationId: string;
  readonly sessionId: string;
  readonly owner: string;
  readonly bindRequestId: string;
  readonly phase: 'open' | 'completed';
  readonly completion: RevocationAck | null;
}

export interface SessionCheckpoint {
  readonly requestId: string;
  readonly kind: SessionOperation['kind'];
  readonly applied: AppliedMutation & { readonly registrationRevision: string };
}

export interface SessionRevocation {
  readonly installationId: string;
  readonly sessionId: string;
  readonly phase: 'intent' | 'acknowledged';
  readonly ack: RevocationAck | null;
}

export interface PushJournalSlot {
  readonly index: number;
  readonly descriptor: SessionDescriptor;
  readonly operation: SessionOperation | null;
  readonly checkpoint: SessionCheckpoint | null;
  readonly revoke: SessionRevocation | null;
}

export interface PushJournalState {
  readonly supported: boolean;
  readonly installation: InstallationRecord | null;
  readonly bootstrap: BootstrapOperation | null;
  readonly bootstrapAck: BootstrapAckRecord | null;
  readonly bootstrapAbandonment: BootstrapAbandonment | null;
  readonly transition: AuthTransitionMarker | null;
  readonly currentSessionId: string | null;
  readonly slots: readonly (PushJournalSlot | null)[];
  /** The app stopped while a bind was being written. */
  readonly recoveryRequired: boolean;
}

export const UNSUPPORTED_JOURNAL: PushJournalState = Object.freeze({
  supported: false,
  installation: null,
  bootstrap: null,
  bootstrapAck: null,
  bootstrapAbandonment: null,
  transition: null,
  currentSessionId: null,
  slots: [null, null, null, null],
  recoveryRequired: false,
});

export function serializePushValue(value: unknown): string {
  let text: string | undefined;
  try {
    text = JSON.stringify(value);
  } catch {
    fail('push_size');
  }
  if (text === undefined || utf8Size(text) > VALUE_BYTES) fail('push_size');
  return text;
}

export function parsePushValue(text: unknown): Record<string, unknown> {
  must(typeof text === 'string' && utf8Size(text) <= VALUE_BYTES);
  const value: unknown = JSON.parse(text);
  must(isRecord(value));
  return value;
}

export const isRevoked = (slot: PushJournalSlot) => slot.revoke?.phase === 'acknowledged';

export const isOpen = (slot: PushJournalSlot) => slot.descriptor.phase === 'open';

export function isBootstrapAbandoned(
  state: Pick<PushJournalState, 'bootstrapAbandonment'>,
  bootstrap: BootstrapOperation,
): boolean {
  return state.bootstrapAbandonment?.operation.requestId === bootstrap.requestId;
}

function readInstallation(value: unknown, origin: string): InstallationRecord {
  exact(value, ['version', 'origin', 'installationId', 'credential']);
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
  must(operation.kind === 'bootstrap' && operation.installationId === installationId);
  return operation;
}

/** One request id means one request. */
function mustAgree(operation: BootstrapOperation, bootstrap: BootstrapOperation | null): void {
  must(bootstrap !== null);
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

const BIND_KEYS = ['kind', 'requestId', 'sessionId', 'expectedBindingRevision'] as const;
const REGISTER_KEYS = [...BIND_KEYS, 'expectedRegistrationRevision', 'token', 'platform'] as const;

/** The descriptor holds the owner and the installation for its operation. */
export function storedOperation(operation: SessionOperation) {
  const { installationId: _installationId, owner: _owner, ...stored } = operation;
  return stored;
}

function readOperation(
  value: Record<string, unknown>,
  { installationId, owner, sessionId, bindRequestId }: SessionDescriptor,
): SessionOperation {
  exact(value, value.kind === 'bind' ? BIND_KEYS : REGISTER_KEYS);
  const operation = validateOperation({ ...value, installationId, owner });
  must(operation.kind !== 'bootstrap' && operation.sessionId === sessionId);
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
  if (operation.requestId !== requestId) {
    must(
      operation.kind === 'register' &&
        operation.expectedBindingRevision === applied.bindingRevision &&
        operation.expectedRegistrationRevision === applied.registrationRevision,
    );
  } else if (operation.kind === 'bind') {
    must(
      kind === 'bind' &&
        applied.bindingRevision === nextRevision(operation.expectedBindingRevision),
    );
  } else {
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
    const text = texts.get(name) ?? null;
    return text === null ? null : reader(parsePushValue(text));
  }

  const installation = read(SINGLE_KEYS.installation, (value) => readInstallation(value, origin));
  const installationId = installation?.installationId;
  const bootstrap = read(SINGLE_KEYS.bootstrap, (value) => readBootstrap(value, installationId));

  const bootstrapAck = read(SINGLE_KEYS.bootstrapAck, (value): BootstrapAckRecord => {
    exact(value, ['operation', 'ack']);
    const operation = readBootstrap(value.operation, installationId);
    mustAgree(operation, bootstrap);
    return { operation, ack: validateMutationAck(value.ack, operation).ack };
  });

  const bootstrapAbandonment = read(
    SINGLE_KEYS.bootstrapAbandonment,
    (value): BootstrapAbandonment => {
      exact(value, ['operation', 'inspection']);
      const operation = readBootstrap(value.operation, installationId);
      mustAgree(operation, bootstrap);
      const inspection = validateInspection(value.inspection, operation.installationId);
      must(inspection.currentSessionId === null);
      return { operation, inspection };
    },
  );

  const currentSessionId = read(SINGLE_KEYS.current, (value) => {
    exact(value, ['installationId', 'sessionId']);
    must(installationId !== undefined && value.installationId === installationId);
    return validateId(value.sessionId);
  });

  const transition = read(SINGLE_KEYS.transition, (value) =>
    validateAuthTransitionMarker(value, origin),
  );

  const sessionIds = new Set<string>();
  const requestIds = new Set<string>(bootstrap ? [bootstrap.requestId] : []);
  const claim = (ids: Set<string>, id: string) => {
    must(!ids.has(id));
    ids.add(id);
  };

  const slots = SLOT_KEYS.map((keys, index): PushJournalSlot | null => {
    const descriptor = read(keys.descriptor, (value) => readDescriptor(value, installationId));
    if (!descriptor) {
      for (const name of [keys.operation, keys.checkpoint, keys.revoke]) {
        must((texts.get(name) ?? null) === null);
      }
      return null;
    }
    claim(sessionIds, descriptor.sessionId);
    claim(requestIds, descriptor.bindRequestId);
    must(bootstrap !== null && bootstrapAck !== null);

    const operation = read(keys.operation, (value) => readOperation(value, descriptor));
    if (operation?.kind === 'register') claim(requestIds, operation.requestId);
    const checkpoint = read(keys.checkpoint, (value) => readCheckpoint(value, descriptor));
    const revoke = read(keys.revoke, (value) => readRevocation(value, descriptor));
    const revocation = revoke?.ack ?? descriptor.completion;
    if (revocation && checkpoint) {
      must(isAbove(revocation.bindingRevision, checkpoint.applied.bindingRevision));
    }
    if (descriptor.phase === 'open' && operation) {
      if (checkpoint) mustFollow(operation, checkpoint);
      else must(operation.kind === 'bind');
    }
    return { index, descriptor, operation, checkpoint, revoke };
  });

  must(currentSessionId === null || sessionIds.has(currentSessionId));
  if (bootstrap && isBootstrapAbandoned({ bootstrapAbandonment }, bootstrap)) {
    must(currentSessionId === null);
    must(slots.every((slot) => !slot || !isOpen(slot) || isRevoked(slot)));
  }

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

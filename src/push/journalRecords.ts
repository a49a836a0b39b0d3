/*
 * Names the keys of the push journal, shapes the records stored under them, and turns a value into
 * bounded JSON text and back. A state is made of six single records and four slots, and each slot
 * is spread over four keys, which gives 22 entries in JOURNAL_KEY_LIST. Parsing checks only the
 * size and that the text holds a record; the fields are left to whoever reads that record. The
 * small predicates read phases and request ids from records already loaded.
 */
import { isRecord } from '../lib/record';
import { must, utf8Size } from './fields';
import type { BootstrapOperation, SessionOperation } from './operations';
import { fail } from './pushError';
import type { AppliedMutation, MutationAck, PushInspection, RevocationAck } from './replies';

/**
 * Applies to writing and reading alike, so a text that serializePushValue lets through also fits
 * when it is read back.
 */
const VALUE_BYTES = 2048;

/**
 * Gives 'murn.push.v2.s0.revoke' for 's0.revoke'. Records are found by these exact names, so a
 * changed prefix would leave the stored ones unread.
 */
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

/**
 * The slots are split off because they are nested: Object.values on the rest then yields plain key
 * strings.
 */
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
  /**
   * Null as long as the phase is 'open'.
   */
  readonly completion: RevocationAck | null;
}

export interface SessionCheckpoint {
  readonly requestId: string;
  readonly kind: SessionOperation['kind'];
  /**
   * A bind leaves registrationRevision at '0' and a null token digest; a register has another
   * revision and a digest.
   */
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
  /**
   * Must name the session of one of the slots when it isn't null.
   */
  readonly currentSessionId: string | null;
  /**
   * The position counts: entry 2 belongs to the keys that start with 's2', so a free slot stays as
   * null and the others don't move up.
   */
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
  // JSON.stringify returns undefined, without throwing, for undefined or a function, so that case
  // needs its own test before the size is taken.
  if (text === undefined || utf8Size(text) > VALUE_BYTES) fail('push_size');
  return text;
}

/**
 * Malformed text makes JSON.parse throw a SyntaxError and not a push error; the store turns it
 * into 'push_storage' around its own calls.
 */
export function parsePushValue(text: unknown): Record<string, unknown> {
  must(typeof text === 'string' && utf8Size(text) <= VALUE_BYTES);
  const value: unknown = JSON.parse(text);
  must(isRecord(value));
  return value;
}

/**
 * A revocation still at 'intent' doesn't count as revoked.
 */
export const isRevoked = (slot: PushJournalSlot) => slot.revoke?.phase === 'acknowledged';

export const isOpen = (slot: PushJournalSlot) => slot.descriptor.phase === 'open';

export function isBootstrapAbandoned(
  state: Pick<PushJournalState, 'bootstrapAbandonment'>,
  bootstrap: BootstrapOperation,
): boolean {
  // Matched by request id, so the abandonment of an earlier bootstrap can stay in the journal
  // without touching a newer one.
  return state.bootstrapAbandonment?.operation.requestId === bootstrap.requestId;
}

/** The descriptor holds the owner and the installation for its operation. */
export function storedOperation(operation: SessionOperation) {
  // The validator's readOperation puts both fields back from the descriptor, and its key lists
  // name neither of them.
  const { installationId: _installationId, owner: _owner, ...stored } = operation;
  return stored;
}

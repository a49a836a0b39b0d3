/*
 * Turns replies of unknown shape into typed values by checking them against the operation or ids
 * they answer. The exported validators hand a boolean check to must and then return the same
 * object, typed; validateMutationAck adds a flag that tells whether the registration still stands.
 * The checks nest: a mutation ack holds an applied part and a current inspection, which may hold a
 * session, and each level passes down the ids and revisions the next has to match. knownPart cuts
 * a reply down to the listed fields as a separate step, which the validators do not call
 * themselves.
 */
import { isRecord } from '../lib/record';
import {
  exact,
  hasExactly,
  isAbove,
  isDigest,
  isId,
  isRevision,
  must,
  nextRevision,
  validateId,
} from './fields';
import { type PushOperation, validateOperation } from './operations';

/**
 * A null bindingRevision is accepted only on a revoked session whose registrationRevision is '0'.
 */
export interface InspectedSession {
  readonly sessionId: string;
  readonly state: 'active' | 'revoked';
  readonly bindingRevision: string | null;
  readonly registrationRevision: string;
  readonly currentTokenDigest: string | null;
}

/**
 * The outer bindingRevision belongs to the installation, the one inside session to that session.
 * The session described is the one asked about, which need not be the current one.
 */
export interface PushInspection {
  readonly protocolVersion: 2;
  readonly installationId: string;
  readonly bindingRevision: string;
  readonly currentSessionId: string | null;
  readonly session: InspectedSession | null;
}

/**
 * A bootstrap fills only bindingRevision. A bind adds the session and registration revision '0',
 * and a register fills all four fields.
 */
export interface AppliedMutation {
  readonly sessionId: string | null;
  readonly bindingRevision: string;
  readonly registrationRevision: string | null;
  readonly tokenDigest: string | null;
}

export interface MutationAck {
  readonly protocolVersion: 2;
  readonly installationId: string;
  readonly requestId: string;
  readonly applied: AppliedMutation;
  readonly current: PushInspection;
}

export interface RevocationAck {
  readonly protocolVersion: 2;
  readonly installationId: string;
  readonly sessionId: string;
  readonly state: 'revoked';
  readonly bindingRevision: string;
}

export interface MutationReply {
  readonly ack: MutationAck;
  /** The service delivers to the token that was just registered. */
  readonly currentRegistration: boolean;
}

/**
 * At least one capital or underscore must follow the prefix, and digits are refused: PUSH_OFF
 * passes, PUSH_ and PUSH_V2 do not.
 */
const REASON = /^PUSH_[A-Z_]{1,80}$/;

/**
 * Both knownPart and the shape checks read these lists, so a field added here is kept by the one
 * and checked by the other.
 */
const FIELDS = {
  capability: ['protocolVersion', 'available', 'reasonCode'],
  inspection: [
    'protocolVersion',
    'installationId',
    'bindingRevision',
    'currentSessionId',
    'session',
  ],
  session: ['sessionId', 'state', 'bindingRevision', 'registrationRevision', 'currentTokenDigest'],
  mutation: ['protocolVersion', 'installationId', 'requestId', 'applied', 'current'],
  applied: ['sessionId', 'bindingRevision', 'registrationRevision', 'tokenDigest'],
  revocation: ['protocolVersion', 'installationId', 'sessionId', 'state', 'bindingRevision'],
} as const;

/**
 * Names the fields that hold a nested reply. As current leads to an inspection, which has a
 * session of its own, a mutation ack is trimmed three levels deep.
 */
const INNER: Partial<Record<string, keyof typeof FIELDS>> = {
  session: 'session',
  applied: 'applied',
  current: 'inspection',
};

/** A reply without what a later service adds to it, which must not stop this version. */
export function knownPart(reply: unknown, kind: keyof typeof FIELDS): unknown {
  // A null session passes through here unchanged and is left for the validators to judge.
  if (!isRecord(reply)) return reply;
  // An absent field stays absent instead of becoming undefined, so trimming cannot hide from the
  // shape check that it was missing.
  const known = FIELDS[kind].filter((field) => Object.hasOwn(reply, field));
  return Object.fromEntries(
    known.map((field) => {
      const inner = INNER[field];
      return [field, inner ? knownPart(reply[field], inner) : reply[field]];
    }),
  );
}

interface SessionContext {
  readonly installationRevision: string;
  readonly currentSessionId: string | null;
  readonly sessionId: string | null;
}

/**
 * The state must fit the revisions. If the installation is at '7', an active session must be the
 * current one and bound at '7', while a revoked one must not be current and is bound lower, say at
 * '5', or not at all.
 */
function isInspectedSession(value: unknown, about: SessionContext): value is InspectedSession {
  if (!hasExactly(value, FIELDS.session)) {
    return false;
  }
  const { sessionId, bindingRevision: bound, registrationRevision, currentTokenDigest } = value;
  if (!isId(sessionId) || sessionId !== about.sessionId || !isRevision(registrationRevision)) {
    return false;
  }
  // A session cannot be bound at '0', the revision at which isInspection allows no current
  // session, nor later than the installation itself.
  if (
    bound !== null &&
    (!isRevision(bound) || bound === '0' || isAbove(bound, about.installationRevision))
  ) {
    return false;
  }
  if (currentTokenDigest !== null && !isDigest(currentTokenDigest)) return false;
  const isCurrent = sessionId === about.currentSessionId;
  if (value.state === 'active') {
    // Registration revision '0' allows no token digest. A higher revision may still come with a
    // null digest.
    return (
      isCurrent &&
      bound === about.installationRevision &&
      (registrationRevision !== '0' || currentTokenDigest === null)
    );
  }
  return (
    value.state === 'revoked' &&
    !isCurrent &&
    bound !== about.installationRevision &&
    currentTokenDigest === null &&
    (bound !== null || registrationRevision === '0')
  );
}

function isInspection(
  value: unknown,
  installationId: string,
  sessionId: string | null,
): value is PushInspection {
  if (!hasExactly(value, FIELDS.inspection)) {
    return false;
  }
  const { bindingRevision, currentSessionId, session } = value;
  if (value.protocolVersion !== 2 || value.installationId !== installationId) return false;
  if (!isRevision(bindingRevision)) return false;
  if (currentSessionId !== null && !isId(currentSessionId)) return false;
  if (bindingRevision === '0' && currentSessionId !== null) return false;
  // Without a session from the caller, the reply has to describe the current one. If that is null
  // too, no session id can match and only a null session passes.
  const described = sessionId ?? currentSessionId;
  // With A current, asking about A or about nobody in particular requires a description, while
  // asking about B may be answered with null.
  if (session === null) return currentSessionId === null || described !== currentSessionId;
  return isInspectedSession(session, {
    installationRevision: bindingRevision,
    currentSessionId,
    sessionId: described,
  });
}

/**
 * The caller's own ids are checked before the reply. Leaving sessionId out asks for the current
 * session.
 */
export function validateInspection(
  value: unknown,
  installationId: string,
  sessionId: string | null = null,
): PushInspection {
  validateId(installationId);
  if (sessionId !== null) validateId(sessionId);
  must(isInspection(value, installationId, sessionId));
  return value;
}

/**
 * Holds the result to the revisions the operation expected. A bind that expected '4' must report
 * '5'; a register that expected binding '5' and registration '0' must report '5' and '1'.
 */
function isApplied(
  value: unknown,
  operation: PushOperation,
  tokenDigest: string | null,
): value is AppliedMutation {
  if (!hasExactly(value, FIELDS.applied) || !isRevision(value.bindingRevision)) {
    return false;
  }
  const { bindingRevision, registrationRevision } = value;
  switch (operation.kind) {
    case 'bootstrap':
      return (
        value.sessionId === null && registrationRevision === null && value.tokenDigest === null
      );
    case 'bind':
      return (
        value.sessionId === operation.sessionId &&
        bindingRevision === nextRevision(operation.expectedBindingRevision) &&
        registrationRevision === '0' &&
        value.tokenDigest === null
      );
    // The digest to compare with comes from the caller, so a register ack checked without one is
    // refused.
    case 'register':
      return (
        value.sessionId === operation.sessionId &&
        bindingRevision === operation.expectedBindingRevision &&
        registrationRevision === nextRevision(operation.expectedRegistrationRevision) &&
        isDigest(tokenDigest) &&
        value.tokenDigest === tokenDigest
      );
  }
}

/** The present view of a session may be newer than what was applied, never older or contradictory. */
function agrees(applied: AppliedMutation, session: InspectedSession | null): boolean {
  if (!session || session.bindingRevision !== applied.bindingRevision) return false;
  // isApplied has run by now and left a string here for both bind and register; the fallback
  // serves the nullable type.
  const revision = applied.registrationRevision ?? '0';
  if (isAbove(revision, session.registrationRevision)) return false;
  // At the same registration revision an active session must show the applied digest or none. If
  // digest A was applied at '3', a session showing B at '3' contradicts it, but B at '4' is simply
  // newer.
  return (
    session.state !== 'active' ||
    session.registrationRevision !== revision ||
    session.currentTokenDigest === null ||
    session.currentTokenDigest === applied.tokenDigest
  );
}

function isMutationAck(
  value: unknown,
  operation: PushOperation,
  tokenDigest: string | null,
): value is MutationAck {
  if (!hasExactly(value, FIELDS.mutation)) {
    return false;
  }
  const { applied, current } = value;
  if (
    value.protocolVersion !== 2 ||
    value.installationId !== operation.installationId ||
    value.requestId !== operation.requestId
  ) {
    return false;
  }
  const sessionId = operation.kind === 'bootstrap' ? null : operation.sessionId;
  // isApplied goes first because the later conditions read the applied part. The installation may
  // have moved on since, so applied '5' fits current '6' but not '4'. A bootstrap names no
  // session, so there is none to compare.
  return (
    isApplied(applied, operation, tokenDigest) &&
    isInspection(current, operation.installationId, sessionId) &&
    !isAbove(applied.bindingRevision, current.bindingRevision) &&
    (sessionId === null || agrees(applied, current.session))
  );
}

export function validateMutationAck(
  ack: unknown,
  operation: PushOperation,
  tokenDigest: string | null = null,
): MutationReply {
  validateOperation(operation);
  must(isMutationAck(ack, operation, tokenDigest));
  const { applied, current } = ack;
  // A false flag is not a failure. The ack stays valid when the session was revoked or registered
  // again in the meantime, for example applied at '3' and now at '4'.
  return {
    ack,
    currentRegistration:
      operation.kind === 'register' &&
      current.currentSessionId === operation.sessionId &&
      current.session?.state === 'active' &&
      current.bindingRevision === applied.bindingRevision &&
      current.session.bindingRevision === applied.bindingRevision &&
      current.session.registrationRevision === applied.registrationRevision &&
      current.session.currentTokenDigest === applied.tokenDigest,
  };
}

/**
 * Only the form of bindingRevision is checked here, as no earlier revision is at hand to compare
 * it with.
 */
function isRevocationAck(
  value: unknown,
  installationId: string,
  sessionId: string,
): value is RevocationAck {
  return (
    hasExactly(value, FIELDS.revocation) &&
    value.protocolVersion === 2 &&
    value.installationId === installationId &&
    value.sessionId === sessionId &&
    value.state === 'revoked' &&
    isRevision(value.bindingRevision)
  );
}

export function validateRevocationAck(
  value: unknown,
  installationId: string,
  sessionId: string,
): RevocationAck {
  validateId(installationId);
  validateId(sessionId);
  must(isRevocationAck(value, installationId, sessionId));
  return value;
}

/**
 * False is a valid answer that the service is unavailable, and needs a null protocolVersion and a
 * well-formed reason. A reply that mixes the two forms fails instead of returning false.
 */
export function validateCapability(value: unknown): boolean {
  exact(value, FIELDS.capability);
  const { protocolVersion, available, reasonCode } = value;
  if (available === true) {
    must(protocolVersion === 2 && reasonCode === null);
    return true;
  }
  must(available === false && protocolVersion === null);
  must(typeof reasonCode === 'string' && REASON.test(reasonCode));
  return false;
}

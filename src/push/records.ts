import { isRecord } from '../lib/record';
import { fail } from './pushError';

export interface BootstrapOperation {
  readonly kind: 'bootstrap';
  readonly installationId: string;
  readonly owner: string;
  readonly requestId: string;
}

export interface BindOperation extends Omit<BootstrapOperation, 'kind'> {
  readonly kind: 'bind';
  readonly sessionId: string;
  readonly expectedBindingRevision: string;
}

export type PushPlatform = 'ios' | 'android' | 'web';

export interface RegisterOperation extends Omit<BindOperation, 'kind'> {
  readonly kind: 'register';
  readonly expectedRegistrationRevision: string;
  readonly token: string;
  readonly platform: PushPlatform;
}

export type SessionOperation = BindOperation | RegisterOperation;
export type PushOperation = BootstrapOperation | SessionOperation;

export interface InspectedSession {
  readonly sessionId: string;
  readonly state: 'active' | 'revoked';
  readonly bindingRevision: string | null;
  readonly registrationRevision: string;
  readonly currentTokenDigest: string | null;
}

export interface PushInspection {
  readonly protocolVersion: 2;
  readonly installationId: string;
  readonly bindingRevision: string;
  readonly currentSessionId: string | null;
  readonly session: InspectedSession | null;
}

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

const ID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/;
const DIGEST = /^[0-9a-f]{64}$/;
const REVISION = /^(?:0|[1-9][0-9]{0,18})$/;
const REASON = /^PUSH_[A-Z_]{1,80}$/;
const LARGEST_REVISION = 2n ** 63n - 1n;

export const isId = (value: unknown): value is string =>
  typeof value === 'string' && ID.test(value);

export const isDigest = (value: unknown): value is string =>
  typeof value === 'string' && DIGEST.test(value);

export const isOwner = (value: unknown): value is string =>
  typeof value === 'string' && value.length >= 1 && value.length <= 512;

export const isRevision = (value: unknown): value is string =>
  typeof value === 'string' && REVISION.test(value) && BigInt(value) <= LARGEST_REVISION;

export function must(holds: boolean): asserts holds {
  if (!holds) fail('push_protocol');
}

function checked<T>(isValid: (value: unknown) => value is T): (value: unknown) => T {
  return (value) => {
    must(isValid(value));
    return value;
  };
}

export const validateId = checked(isId);
export const validateDigest = checked(isDigest);
export const validateOwner = checked(isOwner);
export const validateRevision = checked(isRevision);

export function isAbove(revision: string, other: string): boolean {
  return BigInt(revision) > BigInt(other);
}

export function nextRevision(revision: string): string {
  return validateRevision(String(BigInt(revision) + 1n));
}

export function hasExactly<K extends string>(
  value: unknown,
  keys: readonly K[],
): value is Record<K, unknown> {
  return (
    isRecord(value) &&
    Object.keys(value).length === keys.length &&
    keys.every((key) => Object.hasOwn(value, key))
  );
}

export function exact<K extends string>(
  value: unknown,
  keys: readonly K[],
): asserts value is Record<K, unknown> {
  must(hasExactly(value, keys));
}

const BOOTSTRAP_KEYS = ['kind', 'installationId', 'owner', 'requestId'] as const;
const BIND_KEYS = [...BOOTSTRAP_KEYS, 'sessionId', 'expectedBindingRevision'] as const;
const REGISTER_KEYS = [...BIND_KEYS, 'expectedRegistrationRevision', 'token', 'platform'] as const;

const isPlatform = (value: unknown): value is PushPlatform =>
  value === 'ios' || value === 'android' || value === 'web';

/** Equal operations come out with equal JSON text. */
export function validateOperation(value: BootstrapOperation): BootstrapOperation;
export function validateOperation(value: SessionOperation): SessionOperation;
export function validateOperation(value: unknown): PushOperation;
export function validateOperation(value: unknown): PushOperation {
  must(isRecord(value));
  const shared = () => ({
    installationId: validateId(value.installationId),
    owner: validateOwner(value.owner),
    requestId: validateId(value.requestId),
  });
  const bound = () => ({
    ...shared(),
    sessionId: validateId(value.sessionId),
    expectedBindingRevision: validateRevision(value.expectedBindingRevision),
  });
  switch (value.kind) {
    case 'bootstrap':
      exact(value, BOOTSTRAP_KEYS);
      return Object.freeze({ kind: 'bootstrap', ...shared() });
    case 'bind':
      exact(value, BIND_KEYS);
      return Object.freeze({ kind: 'bind', ...bound() });
    case 'register': {
      exact(value, REGISTER_KEYS);
      const { token, platform } = value;
      must(typeof token === 'string' && token.length >= 8 && token.length <= 300);
      must(isPlatform(platform));
      return Object.freeze({
        kind: 'register',
        ...bound(),
        expectedRegistrationRevision: validateRevision(value.expectedRegistrationRevision),
        token,
        platform,
      });
    }
    default:
      return fail('push_protocol');
  }
}

interface SessionContext {
  readonly installationRevision: string;
  readonly currentSessionId: string | null;
  readonly sessionId: string | null;
}

function isInspectedSession(value: unknown, about: SessionContext): value is InspectedSession {
  if (
    !hasExactly(value, [
      'sessionId',
      'state',
      'bindingRevision',
      'registrationRevision',
      'currentTokenDigest',
    ])
  ) {
    return false;
  }
  const { sessionId, bindingRevision: bound, registrationRevision, currentTokenDigest } = value;
  if (!isId(sessionId) || sessionId !== about.sessionId || !isRevision(registrationRevision)) {
    return false;
  }
  if (
    bound !== null &&
    (!isRevision(bound) || bound === '0' || isAbove(bound, about.installationRevision))
  ) {
    return false;
  }
  if (currentTokenDigest !== null && !isDigest(currentTokenDigest)) return false;
  const isCurrent = sessionId === about.currentSessionId;
  if (value.state === 'active') {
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
  if (
    !hasExactly(value, [
      'protocolVersion',
      'installationId',
      'bindingRevision',
      'currentSessionId',
      'session',
    ])
  ) {
    return false;
  }
  const { bindingRevision, currentSessionId, session } = value;
  if (value.protocolVersion !== 2 || value.installationId !== installationId) return false;
  if (!isRevision(bindingRevision)) return false;
  if (currentSessionId !== null && !isId(currentSessionId)) return false;
  if (bindingRevision === '0' && currentSessionId !== null) return false;
  const described = sessionId ?? currentSessionId;
  if (session === null) return currentSessionId === null || described !== currentSessionId;
  return isInspectedSession(session, {
    installationRevision: bindingRevision,
    currentSessionId,
    sessionId: described,
  });
}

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

function isApplied(
  value: unknown,
  operation: PushOperation,
  tokenDigest: string | null,
): value is AppliedMutation {
  if (
    !hasExactly(value, ['sessionId', 'bindingRevision', 'registrationRevision', 'tokenDigest']) ||
    !isRevision(value.bindingRevision)
  ) {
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
  const revision = applied.registrationRevision ?? '0';
  if (isAbove(revision, session.registrationRevision)) return false;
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
  if (
    !hasExactly(value, ['protocolVersion', 'installationId', 'requestId', 'applied', 'current'])
  ) {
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

function isRevocationAck(
  value: unknown,
  installationId: string,
  sessionId: string,
): value is RevocationAck {
  return (
    hasExactly(value, [
      'protocolVersion',
      'installationId',
      'sessionId',
      'state',
      'bindingRevision',
    ]) &&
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

export function validateCapability(value: unknown): boolean {
  exact(value, ['protocolVersion', 'available', 'reasonCode']);
  const { protocolVersion, available, reasonCode } = value;
  if (available === true) {
    must(protocolVersion === 2 && reasonCode === null);
    return true;
  }
  must(available === false && protocolVersion === null);
  must(typeof reasonCode === 'string' && REASON.test(reasonCode));
  return false;
}

export function utf8Size(text: string): number {
  let size = 0;
  for (const character of text) {
    const point = character.codePointAt(0) ?? 0;
    size += point <= 0x7f ? 1 : point <= 0x7ff ? 2 : point <= 0xffff ? 3 : 4;
  }
  return size;
}

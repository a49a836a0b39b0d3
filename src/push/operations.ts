/*
 * Describes three kinds of push operation and rebuilds a value of unknown shape into a frozen one
 * of its kind, or throws. The kind picks the list of allowed keys, and the fields then pass
 * through two shared builders, where the one for sessions extends the common one. The journal's
 * validation and the comparison of operations both depend on this rebuilding.
 */
import { isRecord } from '../lib/record';
import { exact, must, validateId, validateOwner, validateRevision } from './fields';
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

/** Where the push service delivers to. */
export const isPushPlatform = (platform: string) => platform === 'android' || platform === 'ios';

export interface RegisterOperation extends Omit<BindOperation, 'kind'> {
  readonly kind: 'register';
  readonly expectedRegistrationRevision: string;
  readonly token: string;
  readonly platform: PushPlatform;
}

export type SessionOperation = BindOperation | RegisterOperation;
export type PushOperation = BootstrapOperation | SessionOperation;

const BOOTSTRAP_KEYS = ['kind', 'installationId', 'owner', 'requestId'] as const;
const BIND_KEYS = [...BOOTSTRAP_KEYS, 'sessionId', 'expectedBindingRevision'] as const;
const REGISTER_KEYS = [...BIND_KEYS, 'expectedRegistrationRevision', 'token', 'platform'] as const;

/**
 * Wider than isPushPlatform: 'web' is a valid field value here, though that function refuses it.
 */
const isPlatform = (value: unknown): value is PushPlatform =>
  value === 'ios' || value === 'android' || value === 'web';

/** Equal operations come out with equal JSON text. */
export function validateOperation(value: BootstrapOperation): BootstrapOperation;
/**
 * An argument already typed keeps its type; unknown input, such as parsed JSON, comes out as the
 * union and has to be narrowed by kind.
 */
export function validateOperation(value: SessionOperation): SessionOperation;
export function validateOperation(value: unknown): PushOperation;
export function validateOperation(value: unknown): PushOperation {
  must(isRecord(value));
  // A function, so that the fields are validated only after the case below has checked the keys.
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
      // The literal fixes the field order whatever order the input had, and JSON.stringify follows
      // it. Moving fields in only one place that builds operations would break comparison by text.
      return Object.freeze({ kind: 'bootstrap', ...shared() });
    case 'bind':
      exact(value, BIND_KEYS);
      return Object.freeze({ kind: 'bind', ...bound() });
    case 'register': {
      exact(value, REGISTER_KEYS);
      const { token, platform } = value;
      // Both ends are included: lengths 8 and 300 pass, 7 and 301 fail.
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
      // A record with no kind at all ends here too.
      return fail('push_protocol');
  }
}

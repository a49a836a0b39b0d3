import type { PushErrorCode } from './pushError';

export interface PushAuthObservation {
  readonly ready: boolean;
  readonly identity: string | null;
}

export type PushPhase =
  | 'restoring'
  | 'ready'
  | 'storage_uncertain'
  | 'ownership_recovery'
  | 'revoke_pending'
  | 'auth_signout_pending';

export type PushReason = PushErrorCode | 'legacy_cutover_required';

export interface PushNavigation {
  readonly status: 'eligible' | 'restoring' | 'ineligible';
  readonly sessionId: string | null;
  readonly owner: string | null;
  readonly authEpoch: number;
}

export interface PushState {
  readonly ready: boolean;
  readonly identity: string | null;
  readonly authEpoch: number;
  readonly phase: PushPhase;
  readonly transition: 'login' | 'logout' | null;
  readonly reason: PushReason | null;
  readonly registration: 'idle' | 'unavailable' | 'registered';
  readonly navigation: PushNavigation;
}

interface TransitionEnd {
  readonly authEpoch: number;
  readonly identity: string | null;
}

export type PushTransitionResult<T = void> =
  | (TransitionEnd & { readonly status: 'completed'; readonly value: T })
  | (TransitionEnd & {
      readonly status: 'stale' | 'pending' | 'failed' | 'blocked';
      readonly value?: undefined;
    });

export interface RegisteredSession {
  readonly owner: string;
  readonly sessionId: string;
  readonly epoch: number;
}

/** What the published state is made of. */
export interface PushFacts {
  ready: boolean;
  owner: string | null;
  authEpoch: number;
  phase: PushPhase;
  reason: PushReason | null;
  registration: PushState['registration'];
  registered: RegisteredSession | null;
}

/** What is under way between two settled sign-in states. */
export interface PushMoves {
  readonly login: boolean;
  readonly logout: boolean;
  readonly cleaning: boolean;
}

export function describePushState(facts: Readonly<PushFacts>, moves: PushMoves): PushState {
  const { ready, owner, authEpoch, phase, reason, registration, registered } = facts;
  const settled = ready && !moves.login && !moves.logout;
  const eligible =
    settled &&
    phase === 'ready' &&
    registered !== null &&
    registered.epoch === authEpoch &&
    registered.owner === owner;
  const waiting = settled && phase === 'restoring';
  return Object.freeze({
    ready,
    identity: owner,
    authEpoch,
    phase,
    transition: moves.logout || moves.cleaning ? 'logout' : moves.login ? 'login' : null,
    reason,
    registration,
    navigation: Object.freeze({
      status: eligible ? 'eligible' : waiting ? 'restoring' : 'ineligible',
      sessionId: eligible ? registered.sessionId : null,
      owner,
      authEpoch,
    }),
  });
}

export function phaseAfterProblem(
  code: PushErrorCode,
  isJournalUnsure: boolean,
  isRevoking: boolean,
): PushPhase {
  if (isJournalUnsure) return 'storage_uncertain';
  switch (code) {
    case 'push_storage':
    case 'storage_uncertain':
      return 'storage_uncertain';
    case 'push_auth':
    case 'push_protocol':
    case 'push_capacity':
    case 'push_conflict':
      return 'ownership_recovery';
    default:
      return isRevoking ? 'revoke_pending' : 'ready';
  }
}

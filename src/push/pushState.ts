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

export function describePushState(
  facts: Readonly<PushFacts>,
  transition: PushState['transition'],
): PushState {
  const { ready, owner, authEpoch, phase, reason, registration, registered } = facts;
  const settled = ready && transition === null;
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
    transition,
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

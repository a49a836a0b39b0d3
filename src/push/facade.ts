/*
 * Joins the sign-in renders, the push coordinator, the transport and the tap policy into one
 * interface. Renders are recorded first and reach the coordinator through `observePushAuth`, which
 * is why actions call it before they ask the coordinator for anything. Work that awaits takes the
 * current render beforehand and compares it afterwards, so a change of user drops the result. Each
 * state change of the coordinator also reconciles the waiting tap with the latest render.
 */
import { createAuthRenders } from './authRenders';
import { createPushCoordinator } from './coordinator';
import { type PushClock, PushDeadline } from './deadline';
import type { PushJournal } from './journal';
import type { LegacyPushRecord } from './legacyRecord';
import { fail } from './pushError';
import type { PushAuthObservation, PushState, PushTransitionResult } from './pushState';
import { createPushTapPolicy, getPushTapResponseIdentity } from './tapPolicy';
import { tokenSubject } from './tokenSubject';
import { createPushTransport, type PushBearer, type PushFetch } from './transport';

export interface PushAuthGuard {
  readonly authEpoch: number;
  readonly identity: string | null;
  /**
   * Version of the render the guard was taken in. It ends the guard even when the same identity
   * comes back: Anna, nobody, Anna.
   */
  readonly version: number;
}

export interface PushFacadeParts {
  readonly origin: string;
  readonly journal: PushJournal;
  readonly fetch: PushFetch;
  readonly digest: (text: string) => Promise<string>;
  readonly randomUUID: () => string;
  readonly readAccessToken: () => Promise<string | null>;
  readonly readLegacyRecord: () => Promise<LegacyPushRecord | null>;
  readonly projectId: string | null;
  readonly notifications: {
    isPermitted(): Promise<boolean>;
    deviceToken(projectId: string): Promise<string | null>;
    dismissAll(): Promise<void>;
    lastResponse(): Promise<unknown>;
    clearLastResponse(): Promise<void>;
  };
  readonly clock?: PushClock;
}

const PLATFORM = 'android';

export function createPushFacade(parts: PushFacadeParts) {
  const { notifications, projectId, clock } = parts;
  const renders = createAuthRenders();

  // Gives a token only for the user who is signed in before and after it is read, and only if the
  // token names that same user. A failed read counts as no token.
  async function getBearer(owner: string): Promise<PushBearer | null> {
    const render = renders.current();
    const isOwners = () => renders.isCurrent(render) && render.identity === owner;
    if (!isOwners()) return null;
    try {
      const token = await parts.readAccessToken();
      return token && isOwners() && tokenSubject(token) === owner ? { owner, token } : null;
    } catch {
      return null;
    }
  }

  async function getDeviceToken(): Promise<string | null> {
    const render = renders.current();
    if (!renders.isCurrent(render) || render.identity === null) return null;
    try {
      const permitted = await notifications.isPermitted();
      // Checked between the two calls, so no device token is asked for without permission or a
      // project, or for a user who has left meanwhile.
      if (!permitted || !projectId || !renders.isCurrent(render)) return null;
      const token = await notifications.deviceToken(projectId);
      return renders.isCurrent(render) ? token : null;
    } catch {
      return null;
    }
  }

  const transport = createPushTransport({
    origin: parts.origin,
    platform: PLATFORM,
    fetch: parts.fetch,
    getBearer,
    digest: parts.digest,
    clock,
  });

  const coordinator = createPushCoordinator({
    platform: PLATFORM,
    journal: parts.journal,
    transport: {
      ...transport,
      // Replaces the spread `mutate` with one tied to the render at the time of the call and to
      // the operation's owner. The caller's own `isCurrent` still counts, and only its explicit
      // false ends the request.
      mutate(installation, operation, bounds) {
        const render = renders.current();
        return transport.mutate(installation, operation, {
          ...bounds,
          isCurrent: () =>
            renders.isCurrent(render) &&
            render.identity === operation.owner &&
            bounds?.isCurrent?.() !== false,
        });
      },
    },
    randomUUID: parts.randomUUID,
    getDeviceToken,
    dismissNotifications: notifications.dismissAll,
    readLegacyRecord: parts.readLegacyRecord,
    legacyCutoverComplete: false,
    clock,
  });

  const taps = createPushTapPolicy({
    onTerminal(key) {
      const clear = async () => {
        // Compared first, because the device may hold a later response by now, which must not be
        // cleared along with this one.
        if (getPushTapResponseIdentity(await notifications.lastResponse()) === key) {
          await notifications.clearLastResponse();
        }
      };
      clear().catch(() => {});
    },
  });

  function observePushAuth(seen?: PushAuthObservation): void {
    if (seen) renders.record(seen);
    for (const observation of renders.handOver()) coordinator.observePushAuth(observation);
  }

  // Both sides have to agree: the latest render and the coordinator, which may not have been
  // handed that render yet.
  function isCurrentPushAuth(authEpoch: number, identity: string | null): boolean {
    const render = renders.current();
    return (
      renders.isCurrent(render) &&
      render.identity === identity &&
      coordinator.isCurrentAuth(authEpoch, identity)
    );
  }

  function getPushAuthGuard(): PushAuthGuard | null {
    const { authEpoch, identity } = coordinator.getPushState();
    if (!isCurrentPushAuth(authEpoch, identity)) return null;
    return { authEpoch, identity, version: renders.current().version };
  }

  /** Hands over, then lets the action run only for the sign-in state it was asked in. */
  function bindAction<T>(action: () => T | PromiseLike<T>): () => T | PromiseLike<T> {
    observePushAuth();
    const render = renders.current();
    // The coordinator may start the action later than it was asked for; a sign-in that has moved
    // by then ends it with push_stale.
    return () => (renders.isCurrent(render) ? action() : fail('push_stale'));
  }

  /** The kit's sign-out may return a moment before its screens have drawn that nobody is signed in. */
  async function untilSignedOut(): Promise<void> {
    const seen = () =>
      new Promise<void>((resolve) => {
        const look = () => {
          if (coordinator.getPushState().identity !== null) return;
          unsubscribe();
          resolve();
        };
        const unsubscribe = coordinator.subscribePushState(look);
        // Looks once after subscribing, so an identity that is already null resolves without
        // waiting for another change.
        look();
      });
    // Waits a second at most and goes on either way, since the kit's own sign-out has already
    // returned.
    await new PushDeadline({}, clock).wait(seen, 1_000).catch(() => {});
  }

  /** For a tap, the device's own word will do where the push service is slow or away. */
  function tapState(): PushState {
    const state = coordinator.getPushState();
    const sessionId = coordinator.ownSession();
    // The plain state stands while the coordinator is not ready, a transition runs or the device
    // has no session of its own.
    if (!state.ready || state.transition !== null || sessionId === null) return state;
    const navigation = { ...state.navigation, status: 'eligible' as const, sessionId };
    return { ...state, phase: 'ready', navigation };
  }

  function reconcilePendingPushTap(): void {
    taps.reconcile(renders.current(), tapState());
  }

  coordinator.subscribePushState(reconcilePendingPushTap);

  return {
    recordPushAuthRender: renders.record,
    getPushAuthRender: renders.current,
    observePushAuth,
    getPushState: coordinator.getPushState,
    subscribePushState: coordinator.subscribePushState,
    isCurrentPushAuth,
    getPushAuthGuard,

    // Hands over recorded renders first, so the guard reflects the latest one; `getPushAuthGuard`
    // leaves that out and gives null while the coordinator lags behind.
    capturePushAuth(): PushAuthGuard | null {
      observePushAuth();
      return getPushAuthGuard();
    },

    isCurrentPushGuard: (guard: PushAuthGuard | null | undefined): boolean =>
      guard != null &&
      guard.version === renders.current().version &&
      isCurrentPushAuth(guard.authEpoch, guard.identity),

    async syncPushRegistration(): Promise<PushState> {
      observePushAuth();
      return coordinator.syncPushRegistration();
    },

    runLoginTransition: async <T>(
      action: () => T | PromiseLike<T>,
    ): Promise<PushTransitionResult<T>> => coordinator.runLoginTransition(bindAction(action)),

    async signOutWithPushCleanup(action: () => unknown): Promise<PushTransitionResult> {
      // Bound before anything is awaited, so the action belongs to the sign-in state in which the
      // caller asked.
      const bound = bindAction(action);
      return coordinator.signOutWithPushCleanup(async () => {
        await bound();
        await untilSignedOut();
      });
    },

    receivePushTap(response: unknown): void {
      taps.receive(response);
      reconcilePendingPushTap();
    },

    reconcilePendingPushTap,

    consumePendingPushTap(): boolean {
      const state = coordinator.getPushState();
      // A tap opens only when the coordinator has caught up with the latest render. Otherwise it
      // is reconciled and the answer is false.
      if (isCurrentPushAuth(state.authEpoch, state.identity)) {
        return taps.consume(renders.current(), tapState());
      }
      reconcilePendingPushTap();
      return false;
    },

    discardPendingPushTap: taps.discard,
  };
}

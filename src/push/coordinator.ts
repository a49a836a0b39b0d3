import { createListeners } from '../lib/listeners';
import { type PushBounds, type PushClock, PushDeadline, systemPushClock } from './deadline';
import { createPushExchange } from './exchange';
import type { PushJournal } from './journal';
import type { AuthTransitionMarker, PushJournalState } from './journalRecords';
import { asPushError, fail, PushError } from './pushError';
import {
  describePushState,
  type PushAuthObservation,
  type PushFacts,
  type PushState,
  type PushTransitionResult,
} from './pushState';
import { type PushPlatform, validateOwner } from './records';
import { createRegistration } from './registration';
import { isPushPlatform, type PushTransport } from './transport';

const RUN_LIMIT = 20_000;
const STORE_LIMIT = 5_000;

export interface PushCoordinatorOptions {
  readonly platform: PushPlatform;
  readonly journal: PushJournal;
  readonly transport: PushTransport;
  readonly randomUUID: () => string;
  readonly getDeviceToken: () => Promise<string | null>;
  readonly dismissNotifications: () => Promise<void>;
  readonly readLegacyRecord?: () => Promise<object | null>;
  readonly legacyCutoverComplete: boolean;
  readonly clock?: PushClock;
}

interface LoginTransition {
  epoch: number;
  readonly owner: string | null;
  established: string | null;
  valid: boolean;
}

interface PendingLogout {
  readonly owner: string;
  marker: AuthTransitionMarker | null;
  /** The sign-out action, once it has started in this process. */
  actual: Promise<unknown> | null;
  settled: boolean;
  rejected: boolean;
  /** Found in the journal: an earlier process may have stopped in the middle of it. */
  restored: boolean;
  completion: PushTransitionResult | null;
}

type TransitionEnd = Pick<PushTransitionResult, 'authEpoch' | 'identity'>;

export function createPushCoordinator(options: PushCoordinatorOptions) {
  const { platform, journal, transport, randomUUID, clock = systemPushClock } = options;
  const pushes = isPushPlatform(platform);
  const changed = createListeners();
  const facts: PushFacts = {
    ready: false,
    owner: null,
    authEpoch: 0,
    phase: pushes ? 'restoring' : 'ready',
    reason: null,
    registration: 'idle',
    registered: null,
  };

  let markerRead = !pushes;
  let login: LoginTransition | null = null;
  let pendingLogout: PendingLogout | null = null;
  let cleaning = false;

  let markerReading: Promise<AuthTransitionMarker | null> | null = null;
  let restoring: Promise<unknown> | null = null;
  let sync: { epoch: number; abort: AbortController; done: Promise<PushState> } | null = null;
  let signingOut: Promise<PushTransitionResult> | null = null;
  let cleanup: Promise<void> | null = null;

  // Read through calls, since an await may have changed them.
  const isPending = (logout: PendingLogout | null) => pendingLogout === logout;
  const isOpenLogin = (transition: LoginTransition) => login === transition;

  function describe(): PushState {
    const leaving = pendingLogout !== null || cleaning;
    return describePushState(facts, leaving ? 'logout' : login ? 'login' : null);
  }

  let published = describe();

  function publish(change: Partial<PushFacts> = {}): void {
    Object.assign(facts, change);
    const next = describe();
    if (JSON.stringify(next) === JSON.stringify(published)) return;
    published = next;
    changed.emit();
  }

  function invalidate(): void {
    facts.authEpoch += 1;
    facts.registered = null;
    sync?.abort.abort();
  }

  function problem(error: unknown, revoking = false): void {
    const reason = asPushError(error, 'push_unavailable').code;
    const { restored, writerBusy, uncertain } = journal.status();
    const unsure = pushes && (!restored || writerBusy || uncertain);
    let phase: PushFacts['phase'] = revoking ? 'revoke_pending' : 'ready';
    if (reason === 'push_storage' || reason === 'storage_uncertain' || unsure) {
      phase = 'storage_uncertain';
    } else if (
      reason === 'push_auth' ||
      reason === 'push_protocol' ||
      reason === 'push_capacity' ||
      reason === 'push_conflict'
    ) {
      phase = 'ownership_recovery';
    }
    publish({ registered: null, reason, phase, registration: 'unavailable' });
  }

  const endNow = (): TransitionEnd => ({ authEpoch: facts.authEpoch, identity: facts.owner });

  const unfinished = (
    status: 'stale' | 'pending' | 'failed' | 'blocked',
    end: TransitionEnd = endNow(),
  ) => Object.freeze({ status, ...end });

  const completed = <T>(value: T, end: TransitionEnd = endNow()) =>
    Object.freeze({ status: 'completed' as const, value, ...end });

  function acceptMarker(marker: AuthTransitionMarker | null): void {
    if (!marker) return;
    if (!pendingLogout) {
      pendingLogout = {
        owner: marker.owner,
        marker,
        actual: null,
        settled: false,
        rejected: false,
        restored: true,
        completion: null,
      };
      publish({ registered: null, phase: 'auth_signout_pending' });
    } else if (!pendingLogout.marker) {
      if (pendingLogout.owner !== marker.owner) fail('push_stale');
      pendingLogout.marker = marker;
      pendingLogout.restored = true;
    }
  }

  const storeEnd = (deadline: PushDeadline): PushBounds => ({
    deadline: Math.min(deadline.end, clock.now() + STORE_LIMIT),
  });

  async function discoverMarker(deadline: PushDeadline): Promise<void> {
    deadline.check();
    if (markerRead) return;
    const read = () => {
      markerReading ??= journal.readAuthTransition(storeEnd(deadline)).finally(() => {
        markerReading = null;
      });
      return markerReading;
    };
    const marker = await deadline.wait(read, STORE_LIMIT, 'push_storage');
    if (markerRead) return;
    acceptMarker(marker);
    markerRead = true;
    publish();
  }

  async function restored(deadline: PushDeadline): Promise<PushJournalState> {
    await deadline.checked(discoverMarker(deadline));
    const restore = () => {
      restoring ??= journal.restore(storeEnd(deadline)).finally(() => {
        restoring = null;
      });
      return restoring;
    };
    // A run that was cut short may still be finishing its last write.
    while (!journal.status().restored) {
      const step = journal.status().writerBusy ? journal.idle : restore;
      await deadline.wait<unknown>(step, STORE_LIMIT, 'push_storage');
    }
    const snapshot = journal.snapshot();
    acceptMarker(snapshot.transition);
    return snapshot;
  }

  const exchange = createPushExchange({
    journal,
    transport,
    restored,
    onRevoking: () => publish({ registered: null, phase: 'revoke_pending' }),
  });

  async function hydrate(): Promise<void> {
    const epoch = facts.authEpoch;
    const isCurrent = () => facts.authEpoch === epoch;
    try {
      await restored(new PushDeadline({}, clock, STORE_LIMIT));
      if (!isCurrent()) return;
      if (!pendingLogout && facts.phase === 'restoring') publish({ phase: 'ready' });
      scheduleCleanup();
    } catch (error) {
      if (isCurrent()) problem(error);
    }
  }

  function observePushAuth({ ready, identity: seen }: PushAuthObservation): void {
    const identity = ready ? seen : facts.owner;
    if (ready && identity !== null) validateOwner(identity);
    if (ready === facts.ready && identity === facts.owner) return;

    if (login && !ready) login.valid = false;
    if (login && identity !== facts.owner) {
      const signsIn = login.owner === null && login.established === null && facts.owner === null;
      if (login.valid && signsIn) login.established = identity;
      else login.valid = false;
    }
    facts.ready = ready;
    facts.owner = identity;
    invalidate();
    if (login?.valid) login.epoch = facts.authEpoch;
    publish();
    if (pushes) void hydrate();
    else scheduleCleanup();
  }

  async function finishLogout(logout: PendingLogout, caller: PushDeadline): Promise<void> {
    if (!isPending(logout)) fail('push_stale');
    const { owner, authEpoch } = facts;
    const isIdle = () => logout.restored && logout.actual === null;
    const wasIdle = isIdle();
    const isOver = owner === null ? wasIdle || logout.settled : wasIdle && owner !== logout.owner;
    if (!facts.ready || !isOver) return;

    const deadline = new PushDeadline(
      {
        deadline: caller.end,
        signal: caller.options.signal,
        isCurrent: () =>
          isPending(logout) &&
          facts.ready &&
          facts.authEpoch === authEpoch &&
          facts.owner === owner &&
          (wasIdle ? isIdle() : logout.settled) &&
          caller.options.isCurrent?.() !== false,
      },
      clock,
    );
    if (pushes) {
      await exchange.revokeAll(deadline);
      const marker = journal.snapshot().transition;
      if (marker) await journal.clearAuthTransition(marker.transitionId, deadline.bounds);
    }
    deadline.check();
    logout.completion = owner === null ? completed(undefined) : unfinished('stale');
    pendingLogout = null;
    publish({ phase: 'ready', reason: null, registered: null });
  }

  function scheduleCleanup(): void {
    const logout = pendingLogout;
    if (!logout || cleanup || signingOut || !facts.ready) return;
    const epoch = facts.authEpoch;
    const isCurrent = () => isPending(logout) && facts.authEpoch === epoch;
    cleanup = (async () => {
      try {
        await finishLogout(logout, new PushDeadline({ isCurrent }, clock));
      } catch (error) {
        if (isCurrent()) problem(error, true);
      } finally {
        cleanup = null;
        // The sign-in moved meanwhile, and its own request for a cleanup was turned away.
        if (facts.authEpoch !== epoch) scheduleCleanup();
      }
    })();
  }

  async function joinCleanup(deadline: PushDeadline): Promise<void> {
    const running = cleanup;
    if (running) await deadline.wait(() => running, STORE_LIMIT, 'push_storage');
  }

  const enable = createRegistration({
    platform,
    journal,
    transport,
    exchange,
    randomUUID,
    getDeviceToken: options.getDeviceToken,
    facts,
    publish,
    restored,
    async isBlocked(deadline) {
      await joinCleanup(deadline);
      if (pendingLogout) await finishLogout(pendingLogout, deadline);
      return pendingLogout !== null || login !== null;
    },
  });

  async function syncPushRegistration(): Promise<PushState> {
    const { ready, owner, authEpoch: epoch } = facts;
    if (!pushes || !ready || owner === null || login || cleaning) return published;
    if (sync) {
      if (sync.epoch === epoch) return sync.done;
      await sync.done;
      const moved = facts.authEpoch !== epoch || facts.owner !== owner;
      return moved ? published : syncPushRegistration();
    }
    const abort = new AbortController();
    const isCurrent = () =>
      facts.ready && facts.owner === owner && facts.authEpoch === epoch && login === null;
    const deadline = new PushDeadline({ signal: abort.signal, isCurrent }, clock, RUN_LIMIT);
    const run = async () => {
      try {
        await enable(owner, deadline);
      } catch (error) {
        if (facts.authEpoch === epoch && !abort.signal.aborted) {
          problem(error, pendingLogout !== null);
        }
      } finally {
        sync = null;
      }
      return published;
    };
    sync = { epoch, abort, done: run() };
    return sync.done;
  }

  async function runLoginTransition<T>(
    action: () => T | PromiseLike<T>,
  ): Promise<PushTransitionResult<T>> {
    if (!facts.ready || login || pendingLogout || cleaning) return unfinished('blocked');
    const opened: LoginTransition = {
      epoch: facts.authEpoch + 1,
      owner: facts.owner,
      established: null,
      valid: true,
    };
    login = opened;
    invalidate();
    publish();
    const close = () => {
      if (!isOpenLogin(opened)) return;
      login = null;
      publish();
    };
    const isUsable = () => isOpenLogin(opened) && opened.valid && facts.ready && isPending(null);

    const deadline = new PushDeadline({}, clock, RUN_LIMIT);
    try {
      await discoverMarker(deadline);
      deadline.check();
    } catch (error) {
      problem(error);
      close();
      return unfinished('blocked');
    }
    if (!isUsable()) {
      close();
      return unfinished('blocked');
    }

    const actual = Promise.resolve().then(() => {
      deadline.check();
      return isUsable() ? action() : fail('push_stale');
    });
    // Stays open for as long as the action may still sign somebody in.
    actual.then(close, close);
    try {
      const value = await deadline.wait(() => actual, RUN_LIMIT);
      const isExpected =
        opened.valid &&
        facts.ready &&
        facts.authEpoch === opened.epoch &&
        facts.owner === (opened.established ?? opened.owner);
      return isExpected ? completed(value) : unfinished('stale');
    } catch (error) {
      if (error instanceof PushError && error.code === 'push_timeout') {
        return unfinished('pending');
      }
      return unfinished(opened.valid ? 'failed' : 'stale');
    }
  }

  /** A device that still holds a registration of an earlier version can't prove itself clean. */
  async function isLegacyBlocked(deadline: PushDeadline): Promise<boolean> {
    const { readLegacyRecord, legacyCutoverComplete } = options;
    if (!readLegacyRecord || legacyCutoverComplete) return false;
    const record = await deadline.wait(readLegacyRecord, STORE_LIMIT, 'push_storage');
    if (record) publish({ reason: 'legacy_cutover_required', phase: 'ownership_recovery' });
    return record !== null;
  }

  async function dismissNotifications(deadline: PushDeadline): Promise<void> {
    const own = new PushDeadline(deadline.bounds, clock);
    await own.wait(options.dismissNotifications, 1_000).catch(() => {});
    deadline.check();
  }

  /** Runs as the one sign-out in flight, which later callers join. */
  function signOutInFlight(
    run: () => Promise<PushTransitionResult>,
  ): Promise<PushTransitionResult> {
    const flight = run().finally(() => {
      if (signingOut === flight) signingOut = null;
      scheduleCleanup();
    });
    signingOut = flight;
    return flight;
  }

  async function readMarkerFirst(
    action: () => unknown,
    end: number | undefined,
  ): Promise<PushTransitionResult> {
    const asked = endNow();
    const isCurrent = () =>
      facts.ready && facts.authEpoch === asked.authEpoch && facts.owner === asked.identity;
    const deadline = new PushDeadline({ deadline: end, isCurrent }, clock, RUN_LIMIT);
    cleaning = true;
    publish();
    try {
      await discoverMarker(deadline);
      deadline.check();
    } catch (error) {
      cleaning = false;
      if (isCurrent()) problem(error, true);
      else publish();
      return isCurrent() ? unfinished('pending') : unfinished('stale', asked);
    }
    cleaning = false;
    signingOut = null;
    return signOutWithPushCleanup(action, deadline.end);
  }

  async function cleanSignedOutDevice(end: number | undefined): Promise<PushTransitionResult> {
    invalidate();
    const asked = endNow();
    const isSignedOut = () =>
      facts.ready && facts.owner === null && facts.authEpoch === asked.authEpoch;
    const deadline = new PushDeadline(
      { deadline: end, isCurrent: () => isSignedOut() && isPending(null) },
      clock,
      RUN_LIMIT,
    );
    cleaning = true;
    publish({ phase: 'revoke_pending', reason: null });
    try {
      await exchange.revokeAll(deadline);
      if (await isLegacyBlocked(deadline)) return unfinished('blocked', asked);
      deadline.check();
      publish({ phase: 'ready', reason: null, registration: 'unavailable', registered: null });
      return completed(undefined, asked);
    } catch (error) {
      if (!isSignedOut()) return unfinished('stale', asked);
      problem(error, true);
      return unfinished('pending', asked);
    } finally {
      cleaning = false;
      publish();
    }
  }

  async function startLogout(
    logout: PendingLogout,
    action: () => unknown,
    deadline: PushDeadline,
    epoch: number,
  ): Promise<'started' | 'pending' | 'blocked'> {
    const isOwners = () => facts.ready && facts.owner === logout.owner;
    if (!isOwners()) {
      publish({ phase: 'auth_signout_pending' });
      return 'pending';
    }
    if (pushes) {
      await exchange.revokeAll(deadline);
      if (await isLegacyBlocked(deadline)) return 'blocked';
      await dismissNotifications(deadline);
      const transitionId = journal.snapshot().transition?.transitionId ?? randomUUID();
      logout.marker = await deadline.checked(
        journal.markAuthTransition(logout.owner, transitionId, deadline.bounds),
      );
    }
    const isUnmoved = () => isOwners() && isPending(logout) && facts.authEpoch === epoch;
    if (!isUnmoved()) fail('push_stale');
    publish({ phase: 'auth_signout_pending', reason: null });

    logout.settled = false;
    logout.rejected = false;
    const settle = (rejected: boolean) => {
      logout.settled = true;
      logout.rejected = rejected;
      scheduleCleanup();
    };
    logout.actual = Promise.resolve().then(() => {
      deadline.check();
      return isUnmoved() ? action() : fail('push_stale');
    });
    logout.actual.then(
      () => settle(false),
      () => settle(true),
    );
    return 'started';
  }

  async function runLogout(
    logout: PendingLogout,
    action: () => unknown,
    end: number | undefined,
  ): Promise<PushTransitionResult> {
    const epoch = facts.authEpoch;
    // The sign-out moves the epoch itself once its action runs.
    const isCurrent = () =>
      isPending(logout) && (logout.actual !== null || facts.authEpoch === epoch);
    const deadline = new PushDeadline({ deadline: end, isCurrent }, clock, RUN_LIMIT);
    try {
      if (pushes) await deadline.checked(restored(deadline));
      await joinCleanup(deadline);
      await finishLogout(logout, deadline);
      if (logout.completion) return logout.completion;
      if (!logout.actual || logout.rejected) {
        const outcome = await startLogout(logout, action, deadline, epoch);
        if (outcome !== 'started') return unfinished(outcome);
      }
      await deadline.wait<unknown>(() => logout.actual, deadline.left);
      await finishLogout(logout, deadline);
      if (logout.completion) return logout.completion;
      publish({ phase: 'auth_signout_pending' });
    } catch (error) {
      // A cleanup may have finished it under this run.
      if (logout.completion) return logout.completion;
      const isStarted = logout.actual !== null && (!pushes || journal.status().restored);
      if (isPending(logout) && isStarted) {
        const reason = asPushError(error, 'push_unavailable').code;
        publish({ phase: 'auth_signout_pending', reason, registered: null });
      } else if (isPending(logout)) {
        problem(error, true);
      }
    }
    return unfinished('pending');
  }

  async function signOutWithPushCleanup(
    action: () => unknown,
    end?: number,
  ): Promise<PushTransitionResult> {
    if (login) return unfinished('blocked');
    if (signingOut) return signingOut;
    if (!markerRead && facts.ready) return signOutInFlight(() => readMarkerFirst(action, end));
    if (!facts.ready && !pendingLogout) return unfinished('blocked');
    if (!pendingLogout && facts.owner === null) {
      return pushes ? signOutInFlight(() => cleanSignedOutDevice(end)) : completed(undefined);
    }
    if (!pendingLogout && facts.owner !== null) {
      pendingLogout = {
        owner: facts.owner,
        marker: null,
        actual: null,
        settled: false,
        rejected: false,
        restored: false,
        completion: null,
      };
      invalidate();
      publish({ phase: 'revoke_pending', reason: null });
    }
    const logout = pendingLogout;
    return logout ? signOutInFlight(() => runLogout(logout, action, end)) : unfinished('blocked');
  }

  return {
    observePushAuth,
    syncPushRegistration,
    runLoginTransition,
    signOutWithPushCleanup,
    getPushState: () => published,

    subscribePushState: (listener: () => void) =>
      changed.add(() => {
        try {
          listener();
        } catch {
          // The others still hear of it.
        }
      }),

    isCurrentAuth: (epoch: number, identity: string | null) =>
      markerRead &&
      facts.ready &&
      facts.authEpoch === epoch &&
      facts.owner === identity &&
      !pendingLogout &&
      !login &&
      !cleaning,
  };
}

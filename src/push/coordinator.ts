/*
 * Keeps a device's push registration in step with who is signed in, and carries sign-ins and
 * sign-outs through to their end. `observePushAuth` feeds the shared `facts`; a change there
 * raises `authEpoch`, and work begun under an older epoch finds itself stale through its
 * `isCurrent` check. Where push is supported, a sign-out saves a marker in the journal, revokes,
 * and then runs the caller's action. `finishLogout` closes it only after the owner is seen to have
 * changed. One login or one pending logout is open at a time, and later sign-out callers join the
 * run in flight.
 */
import { type PushClock, PushDeadline, systemPushClock } from './deadline';
import { createDeviceCleanup } from './deviceCleanup';
import { createPushExchange } from './exchange';
import { validateOwner } from './fields';
import type { PushJournal } from './journal';
import { createJournalReader } from './journalReader';
import {
  type AuthTransitionMarker,
  isOpen,
  isRevoked,
  type PushJournalState,
} from './journalRecords';
import { isPushPlatform, type PushPlatform } from './operations';
import { asPushError, fail } from './pushError';
import {
  type PushAuthObservation,
  type PushFacts,
  type PushState,
  type PushTransitionResult,
  phaseAfterProblem,
} from './pushState';
import { createRegistration } from './registration';
import { createRegistrationSync } from './registrationSync';
import { createStatePublisher } from './statePublisher';
import type { PushTransport } from './transport';

const RUN_LIMIT = 20_000;
const STORE_LIMIT = 5_000;
/** How long a sign-out waits for a push service that may be out of reach. */
const SERVICE_LIMIT = 3_000;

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

/**
 * `epoch` keeps pace with the changes that the sign-in itself causes. Opened at epoch 4 it expects
 * 5, and when the new owner is seen, both move to 6. `valid` never returns to true once it is
 * false.
 */
interface LoginTransition {
  epoch: number;
  readonly owner: string | null;
  established: string | null;
  valid: boolean;
}

/**
 * Outlives the run that opened it, so a later sign-out call resumes it. `actual` null means the
 * action hasn't started; `actual` set with `outcome` null means it is still running. `completion`
 * is set only by `finishLogout`.
 */
interface PendingLogout {
  readonly owner: string;
  /** Its marker is in the journal. */
  marked: boolean;
  /** The sign-out action, once it has started in this process. */
  actual: Promise<unknown> | null;
  outcome: 'done' | 'failed' | null;
  completion: PushTransitionResult | null;
}

const newLogout = (owner: string, marked: boolean): PendingLogout => ({
  owner,
  marked,
  actual: null,
  outcome: null,
  completion: null,
});

type TransitionEnd = Pick<PushTransitionResult, 'authEpoch' | 'identity'>;

/** Who owns the device's push registration, and every sign-in and sign-out that changes it. */
export function createPushCoordinator(options: PushCoordinatorOptions) {
  const { platform, journal, transport, randomUUID, clock = systemPushClock } = options;
  const pushes = isPushPlatform(platform);
  const facts: PushFacts = {
    ready: false,
    owner: null,
    authEpoch: 0,
    phase: pushes ? 'restoring' : 'ready',
    reason: null,
    registration: 'idle',
    registered: null,
  };

  let login: LoginTransition | null = null;
  let pendingLogout: PendingLogout | null = null;
  let cleaning = false;
  let signingOut: Promise<PushTransitionResult> | null = null;
  let cleanup: Promise<void> | null = null;
  /** Cleans a device that nobody is signed in on. */
  let sweep: { abort: AbortController; done: Promise<PushTransitionResult> } | null = null;

  // Read through a call, since an await may have changed it.
  const isPending = (logout: PendingLogout | null) => pendingLogout === logout;

  // Handed over as a function because these variables are reassigned; a plain object would keep
  // their first values.
  const { getPushState, subscribePushState, publish } = createStatePublisher(facts, () => ({
    login: login !== null,
    logout: pendingLogout !== null,
    cleaning,
  }));

  // Makes running work stale and aborts registration and sweep. It doesn't publish: callers do
  // that once their own changes are in place. `registration` is declared further down, so this
  // must not run before the coordinator is fully built.
  function invalidate(): void {
    facts.authEpoch += 1;
    facts.registered = null;
    registration.abort();
    sweep?.abort.abort();
  }

  function problem(error: unknown, isRevoking = false): void {
    const reason = asPushError(error, 'push_unavailable').code;
    const { restored, writerBusy, uncertain } = journal.status();
    // Without push support the state of the journal has no say in the phase.
    const isUnsure = pushes && (!restored || writerBusy || uncertain);
    const phase = phaseAfterProblem(reason, isUnsure, isRevoking);
    publish({ registered: null, reason, phase, registration: 'unavailable' });
  }

  const endNow = (): TransitionEnd => ({ authEpoch: facts.authEpoch, identity: facts.owner });

  // The default `end` is read when the result is made, so it names whoever is signed in by then.
  // Callers that must report on the state they started from pass their own.
  const unfinished = (
    status: 'stale' | 'pending' | 'failed' | 'blocked',
    end: TransitionEnd = endNow(),
  ) => Object.freeze({ status, ...end });

  const completed = <T>(value: T, end: TransitionEnd = endNow()) =>
    Object.freeze({ status: 'completed' as const, value, ...end });

  // A marker with no logout in memory opens one that counts as already marked, so a sign-out saved
  // by an earlier process is taken up again. If a logout is open, the marker must name the same
  // owner.
  function acceptMarker(marker: AuthTransitionMarker | null): void {
    if (!marker) return;
    if (!pendingLogout) {
      pendingLogout = newLogout(marker.owner, true);
      publish({ registered: null, phase: 'auth_signout_pending' });
    } else if (!pendingLogout.marked) {
      if (pendingLogout.owner !== marker.owner) fail('push_stale');
      pendingLogout.marked = true;
    }
  }

  const { isMarkerRead, discoverMarker, restored } = createJournalReader({
    journal,
    clock,
    hasMarker: pushes,
    acceptMarker,
  });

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
      // Only the restoring phase gives way to ready; a phase set for another reason meanwhile is
      // kept.
      if (!pendingLogout && facts.phase === 'restoring') publish({ phase: 'ready' });
      scheduleCleanup();
    } catch (error) {
      if (isCurrent()) problem(error);
    }
  }

  function observePushAuth({ ready, identity: seen }: PushAuthObservation): void {
    // While the sign-in state isn't ready, its identity says nothing, so the last owner is kept.
    // With owner "a", `{ ready: false, identity: null }` leaves "a" in place and changes only
    // `ready`.
    const identity = ready ? seen : facts.owner;
    if (ready && identity !== null) validateOwner(identity);
    // A repeated observation must not raise the epoch, or it would cut off work that is still
    // good.
    if (ready === facts.ready && identity === facts.owner) return;

    if (login && !ready) login.valid = false;
    if (login && identity !== facts.owner) {
      // A login may bring one change of owner, from nobody to somebody. A switch between accounts,
      // or a second change, makes it invalid.
      const signsIn = login.owner === null && login.established === null && facts.owner === null;
      if (login.valid && signsIn) login.established = identity;
      else login.valid = false;
    }
    facts.ready = ready;
    facts.owner = identity;
    invalidate();
    // The change belongs to the login, so the epoch it expects moves along; otherwise its own
    // success would look stale.
    if (login?.valid) login.epoch = facts.authEpoch;
    publish();
    if (pushes) void hydrate();
    else scheduleCleanup();
  }

  // Closes a logout whose owner is gone. It returns without effect while that owner is still
  // signed in or the action is running, so callers look at `completion` or `pendingLogout`
  // afterwards to learn what happened.
  async function finishLogout(logout: PendingLogout, caller: PushDeadline): Promise<void> {
    if (!isPending(logout)) fail('push_stale');
    const { owner, authEpoch } = facts;
    // The owner may also leave without this sign-out's action: in an earlier process, or because
    // the kit ended the session by itself.
    const isOver = () =>
      owner !== logout.owner && (logout.actual === null || logout.outcome !== null);
    if (!facts.ready || !isOver()) return;

    const deadline = new PushDeadline(
      {
        deadline: caller.end,
        signal: caller.options.signal,
        // The situation may move during each await below, so all the conditions for finishing are
        // asked again, not just the epoch.
        isCurrent: () =>
          isPending(logout) &&
          facts.ready &&
          facts.authEpoch === authEpoch &&
          facts.owner === owner &&
          isOver() &&
          caller.options.isCurrent?.() !== false,
      },
      clock,
    );
    // Revocation is recorded before the marker is cleared. If this step fails, the marker is still
    // there and the logout can be finished later.
    if (pushes) await deadline.attempt(exchange.markRevoked, STORE_LIMIT);
    if (logout.marked) {
      const marker = journal.snapshot().transition;
      if (marker) await journal.clearAuthTransition(marker.transitionId, deadline.bounds);
    }
    // A last check after the awaits, before the logout is closed in memory.
    deadline.check();
    // With nobody signed in the logout completed. With another account already in place it is over
    // as well, but its caller gets "stale".
    logout.completion = owner === null ? completed(undefined) : unfinished('stale');
    pendingLogout = null;
    publish({ phase: 'ready', reason: null, registered: null });
  }

  // Runs one cleanup at a time and gives way to a sign-out run, which calls this again when it
  // ends. A failure under an unchanged epoch isn't repeated from here, as that would loop.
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

  // Waits for background work on the journal, a logout cleanup before a sweep, and no longer than
  // the store limit.
  async function joinCleanup(deadline: PushDeadline): Promise<void> {
    const running = cleanup ?? sweep?.done;
    if (running) await deadline.wait<unknown>(() => running, STORE_LIMIT, 'push_storage');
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
      // Tries to finish an old logout before registering. If it can't be finished yet,
      // registration stays blocked, as it does during a login.
      if (pendingLogout) await finishLogout(pendingLogout, deadline);
      return pendingLogout !== null || login !== null;
    },
  });

  const registration = createRegistrationSync({
    clock,
    facts,
    enable,
    isFree: () => login === null && !cleaning,
    onFailure: (error) => problem(error, pendingLogout !== null),
  });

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
    // Set before the first await, so a sign-out or second login that arrives while the marker is
    // read is turned away.
    login = opened;
    invalidate();
    publish();
    const close = () => {
      login = null;
      publish();
    };
    const deadline = new PushDeadline({}, clock, RUN_LIMIT);
    try {
      await discoverMarker(deadline);
    } catch (error) {
      problem(error);
      close();
      return unfinished('blocked');
    }
    // Reading the marker took time: the session may have moved, or the marker may have opened an
    // earlier logout that must end first.
    if (!opened.valid || !facts.ready || pendingLogout) {
      close();
      return unfinished('blocked');
    }

    // The async wrapper turns an action that throws at once into a rejection, so `close` runs in
    // that case too.
    const actual = (async () => action())();
    // Stays open for as long as the action may still sign somebody in.
    actual.then(close, close);
    const outcome = async (): Promise<PushTransitionResult<T>> => {
      try {
        const value = await actual;
        // Success also needs the session to be where the login left it: the established owner, or
        // the original one if no change was seen.
        const isExpected =
          opened.valid &&
          facts.ready &&
          facts.authEpoch === opened.epoch &&
          facts.owner === (opened.established ?? opened.owner);
        return isExpected ? completed(value) : unfinished('stale');
      } catch {
        return unfinished(opened.valid ? 'failed' : 'stale');
      }
    };
    // Running out of time gives "pending" without stopping the action. `login` stays open until
    // the action settles, so other transitions are refused until then.
    return deadline.wait(outcome, RUN_LIMIT).catch(() => unfinished('pending'));
  }

  const device = createDeviceCleanup({
    dismissNotifications: options.dismissNotifications,
    readLegacyRecord: options.readLegacyRecord,
    legacyCutoverComplete: options.legacyCutoverComplete,
    onLegacyRecord: () =>
      publish({ reason: 'legacy_cutover_required', phase: 'ownership_recovery' }),
  });

  /** Runs as the one sign-out in flight, which later callers join. */
  function signOutInFlight(
    run: () => Promise<PushTransitionResult>,
  ): Promise<PushTransitionResult> {
    const flight = run().finally(() => {
      // A flight clears only itself. `readMarkerFirst` starts a second flight inside its own, and
      // a newer one may be in place when the outer one ends.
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
    // Holds off logins and registration while the marker is unread, as it may reveal an unfinished
    // sign-out.
    cleaning = true;
    publish();
    try {
      await discoverMarker(deadline);
    } catch (error) {
      cleaning = false;
      if (isCurrent()) problem(error, true);
      else publish();
      return isCurrent() ? unfinished('pending') : unfinished('stale', asked);
    }
    cleaning = false;
    // This run is itself the flight in `signingOut`. Left there, the call below would join it and
    // wait for itself without end. The deadline's end is passed on, so time already spent still
    // counts.
    signingOut = null;
    return signOutWithPushCleanup(action, deadline.end);
  }

  // Results carry `asked`, the state at the start, even if somebody signs in meanwhile. In that
  // case the outcome is "stale" and no problem is published, because the new session's state isn't
  // this sweep's to change.
  async function cleanSignedOutDevice(
    signal: AbortSignal,
    end: number | undefined,
  ): Promise<PushTransitionResult> {
    const asked = endNow();
    const isSignedOut = () =>
      facts.ready && facts.owner === null && facts.authEpoch === asked.authEpoch;
    const deadline = new PushDeadline(
      { deadline: end, signal, isCurrent: () => isSignedOut() && isPending(null) },
      clock,
      RUN_LIMIT,
    );
    try {
      await exchange.revokeAll(deadline);
      if (await device.isBlocked(deadline)) return unfinished('blocked', asked);
      await device.dismissNotifications(deadline);
      publish({ phase: 'ready', reason: null, registration: 'unavailable', registered: null });
      return completed(undefined, asked);
    } catch (error) {
      if (!isSignedOut()) return unfinished('stale', asked);
      problem(error, true);
      return unfinished('pending', asked);
    }
  }

  /** Keeps no sign-in waiting, which cuts it short: the next registration ends what is left. */
  function sweepDevice(end: number | undefined): Promise<PushTransitionResult> {
    // A live sweep is shared. An aborted one may still be winding down, so a new sweep waits for
    // it through `before` and the two don't overlap.
    if (sweep && !sweep.abort.signal.aborted) return sweep.done;
    // At once, and again at the end for what came meanwhile: there may be no end.
    Promise.resolve()
      .then(options.dismissNotifications)
      .catch(() => {});
    const before = sweep?.done;
    const abort = new AbortController();
    const done = (async () => {
      await before;
      return cleanSignedOutDevice(abort.signal, end);
    })();
    const own = { abort, done };
    sweep = own;
    void done.then(() => {
      // A newer sweep may have taken the place of this one and must not be cleared by it.
      if (sweep === own) sweep = null;
    });
    return done;
  }

  async function startLogout(
    logout: PendingLogout,
    action: () => unknown,
    deadline: PushDeadline,
    epoch: number,
  ): Promise<'started' | 'pending' | 'blocked'> {
    const isOwners = () => facts.ready && facts.owner === logout.owner;
    // The action belongs to the logout's owner. While another owner, nobody, or an unready state
    // is seen, it isn't run.
    if (!isOwners()) {
      publish({ phase: 'auth_signout_pending' });
      return 'pending';
    }
    if (pushes) {
      if (await device.isBlocked(deadline)) return 'blocked';
      // Saved first, so that it holds whatever ends the app or is out of reach from here on.
      await deadline.attempt(async (own) => {
        const { transition } = await restored(own);
        // A retry takes over the id of a marker already in the journal, so it goes on with the
        // same transition.
        const transitionId = transition?.transitionId ?? randomUUID();
        await journal.markAuthTransition(logout.owner, transitionId, own.bounds);
        logout.marked = true;
      }, STORE_LIMIT);
      await deadline.attempt(exchange.revokeAll, SERVICE_LIMIT);
      await device.dismissNotifications(deadline);
    }
    const isUnmoved = () => isOwners() && isPending(logout) && facts.authEpoch === epoch;
    // Storage and network took time above. A changed owner, logout or epoch means the action would
    // no longer act on the session it was asked for.
    if (!isUnmoved()) fail('push_stale');
    publish({ phase: 'auth_signout_pending', reason: null });

    // Cleared for a retry: an old "failed" would make the new action look finished while it still
    // runs.
    logout.outcome = null;
    const settle = (outcome: 'done' | 'failed') => {
      logout.outcome = outcome;
      // Turned away while a run is in flight, but needed when the action settles after its run has
      // already given up.
      scheduleCleanup();
    };
    // The action starts a microtask later, after `actual` is set. `runLogout` relies on that order
    // to accept the epoch change the action causes. The delay is also why the conditions are
    // checked once more.
    logout.actual = Promise.resolve().then(() => {
      deadline.check();
      return isUnmoved() ? action() : fail('push_stale');
    });
    logout.actual.then(
      () => settle('done'),
      () => settle('failed'),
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
      if (pushes) await deadline.attempt(restored, STORE_LIMIT);
      await joinCleanup(deadline);
      // The owner may be gone already, in which case nothing needs to be started. Otherwise an
      // action still running is waited for, and only one that never started or has failed is run
      // anew.
      await finishLogout(logout, deadline);
      if (logout.completion) return logout.completion;
      if (!logout.actual || logout.outcome === 'failed') {
        const outcome = await startLogout(logout, action, deadline, epoch);
        if (outcome !== 'started') return unfinished(outcome);
      }
      await deadline.wait<unknown>(() => logout.actual, deadline.left);
      await finishLogout(logout, deadline);
      if (logout.completion) return logout.completion;
      // The action has ended but the change of owner isn't settled here yet. The logout stays
      // open, and a later observation of the sign-in state schedules its cleanup.
      publish({ phase: 'auth_signout_pending' });
    } catch (error) {
      // A cleanup may have finished it under this run.
      if (logout.completion) return logout.completion;
      // Once the action has started, an error keeps the logout in its pending phase with a reason,
      // and doesn't go through `problem`, which would choose another phase.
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
    // The order of these checks matters. A login refuses the call, a running sign-out is joined,
    // and an unread marker is read before a new logout is opened, since it may already name one.
    if (login) return unfinished('blocked');
    if (signingOut) return signingOut;
    if (!isMarkerRead() && facts.ready) return signOutInFlight(() => readMarkerFirst(action, end));
    if (!pendingLogout) {
      if (!facts.ready) return unfinished('blocked');
      if (facts.owner === null) {
        return pushes ? sweepDevice(end) : completed(undefined);
      }
      pendingLogout = newLogout(facts.owner, false);
      // Raised once, when the logout opens. A call that resumes it skips this block and keeps the
      // epoch.
      invalidate();
      publish({ phase: 'revoke_pending', reason: null });
    }
    const logout = pendingLogout;
    return signOutInFlight(() => runLogout(logout, action, end));
  }

  let lastSlots: PushJournalState['slots'] = [];
  function slots(): PushJournalState['slots'] {
    // While the journal isn't restored, the slots last seen are used; before the first restore
    // that is an empty list.
    if (journal.status().restored) lastSlots = journal.snapshot().slots;
    return lastSlots;
  }

  const hasUnheardRevocation = () => slots().some((slot) => slot?.revoke && !isRevoked(slot));

  return {
    observePushAuth,

    async syncPushRegistration(): Promise<PushState> {
      const owesWord = facts.ready && facts.owner === null && hasUnheardRevocation();
      // With nobody signed in this leads to a sweep, or to the end of a logout still pending. The
      // empty action is only there to fill the parameter.
      if (owesWord) await signOutWithPushCleanup(() => undefined);
      else if (pushes) await registration.sync();
      return getPushState();
    },

    /** The session whose notifications are meant for whoever is signed in, as this device knows it. */
    ownSession(): string | null {
      // Takes the first open slot not marked for revocation, and gives its session only if its
      // owner is the one signed in now. With nobody signed in the result is null.
      const slot = slots().find((held) => held && isOpen(held) && !held.revoke);
      return slot?.descriptor.owner === facts.owner ? slot.descriptor.sessionId : null;
    },

    runLoginTransition,
    signOutWithPushCleanup,
    getPushState,
    subscribePushState,

    // Stays false until the marker has been read, since a sign-out left by an earlier process
    // could still be waiting.
    isCurrentAuth: (epoch: number, identity: string | null) =>
      isMarkerRead() &&
      facts.ready &&
      facts.authEpoch === epoch &&
      facts.owner === identity &&
      !pendingLogout &&
      !login &&
      !cleaning,
  };
}

/*
 * Drives the push facade from registration through sign-out to taps, against a fake store, a fake
 * service and a fake device. The store and the service outlive an app, so starting a second app on
 * them plays a restarted process. Tests bend the course by limiting store writes, by choosing the
 * service's fate for a step, or by changing the device, and then check the reported state, the
 * active sessions and the request log. `settle` and `advance` stand between steps where pending
 * work must move on before the next look.
 */
import {
  ANNA,
  accessToken,
  BERT,
  createFakePushService,
  createFakeStore,
  digest,
  settle,
  startApp,
} from './fakeDevice';
import { tokenSubject } from './tokenSubject';

// The mocked constant equals the `actionIdentifier` that `tapFor` sends. The case with 'reply'
// further down relies on the difference.
jest.mock('../platform/notifications', () => ({ DEFAULT_ACTION: 'default' }));

/**
 * Each call of `start` gives another app over the same store and service, so what the first one
 * wrote is what the second one finds.
 */
function setUp() {
  const store = createFakeStore();
  const service = createFakePushService();
  return { store, service, start: () => startApp(store, service) };
}

/**
 * Gives a world in which Anna is registered. It throws with the reported reason when no session
 * came about, so a broken registration shows here and not in a later assertion, and `sessionId` is
 * a plain string for the callers.
 */
async function registered() {
  const world = setUp();
  const app = world.start();
  app.see(ANNA);
  await app.syncPushRegistration();
  const sessionId = app.getPushState().navigation.sessionId;
  if (sessionId === null) throw new Error(`Not registered: ${app.getPushState().reason}`);
  return { ...world, app, sessionId };
}

/**
 * `extra` is spread last, so it can add a field, such as `route`, or replace one, such as
 * `notificationId`.
 */
const tapFor = (pushSessionId: string, identifier = 'n1', extra = {}) => ({
  actionIdentifier: 'default',
  notification: {
    request: { identifier, content: { data: { notificationId: '7', pushSessionId, ...extra } } },
  },
});

describe('registration', () => {
  it('records each request before it leaves and its answer after it came', async () => {
    const { app, store, service } = await registered();
    expect(app.getPushState()).toMatchObject({ registration: 'registered', phase: 'ready' });
    // The order is the point: the bootstrap is written before its answer, and each operation
    // before its checkpoint. The pair appears twice, once for bind and once for register, and the
    // current session is named last, when both are done. That makes nine writes, the number the
    // restart test below counts up to.
    expect(store.writes).toEqual([
      'installation',
      'bootstrap',
      'bootstrapAck',
      's0.descriptor',
      's0.operation',
      's0.checkpoint',
      's0.operation',
      's0.checkpoint',
      'current',
    ]);
    // The spreads only group the log for reading. After one opening look at the capabilities, each
    // mutation asks for them again and is followed by an inspection, which makes ten requests.
    expect(service.log).toEqual([
      'capabilities',
      ...['capabilities', 'bootstrap', 'inspect'],
      ...['capabilities', 'bind', 'inspect'],
      ...['capabilities', 'register', 'inspect'],
    ]);
  });

  it.each([
    ['without permission', { token: null }, {}, []],
    ['without a push service', {}, { available: false }, ['capabilities']],
  ])('stays off %s', async (_case, deviceChange, serviceChange, requests) => {
    const { store, service, start } = setUp();
    const app = start();
    Object.assign(app.device, deviceChange);
    Object.assign(service, serviceChange);
    app.see(ANNA);
    expect(await app.syncPushRegistration()).toMatchObject({
      registration: 'unavailable',
      phase: 'ready',
      reason: null,
    });
    // A missing token is noticed before the network is used, so the list is empty; a service that
    // is not available costs the one request that finds it out. Neither case may leave a record on
    // the device.
    expect(service.log).toEqual(requests);
    expect(store.writes).toEqual([]);
  });

  it('goes on after a process that died at any write, or any answer that got lost', async () => {
    // Covers the nine writes of a full registration, one stopping point per pass, each in a fresh
    // world.
    for (let stop = 1; stop <= 9; stop += 1) {
      const { store, service, start } = setUp();
      store.writesLeft = stop;
      const first = start();
      first.see(ANNA);
      // Not awaited, because a run that is cut off in the middle need not come to an end; `settle`
      // lets it get as far as it can.
      void first.syncPushRegistration();
      await settle();
      store.writesLeft = Number.POSITIVE_INFINITY;

      const next = start();
      next.see(ANNA);
      expect(await next.syncPushRegistration()).toMatchObject({ registration: 'registered' });
      // Exactly one session: the second process has to carry on from the records, or replace what
      // it finds, without leaving a second session active.
      expect(service.activeSessions()).toHaveLength(1);
    }
    // Here the process lives on and the answer is what gets lost, so the same app has to recover
    // on its next run and clear the reason it reported.
    for (const step of ['bootstrap', 'bind', 'register', 'inspect']) {
      const { service, start } = setUp();
      service.fate = (seen) => (seen === step ? 'lost' : undefined);
      const app = start();
      app.see(ANNA);
      expect(await app.syncPushRegistration()).toMatchObject({ reason: 'push_network' });
      service.fate = () => undefined;
      expect(await app.syncPushRegistration()).toMatchObject({
        registration: 'registered',
        reason: null,
      });
      expect(service.activeSessions()).toHaveLength(1);
    }
  });

  it('moves to a new token, and sends nothing when all agrees', async () => {
    const { app, service } = await registered();
    // Empties the log in place, so what follows shows only the next run: with an unchanged token a
    // single inspection is enough.
    service.log.length = 0;
    await app.syncPushRegistration();
    expect(service.log).toEqual(['inspect']);
    app.device.token = 'device-token-2';
    expect(await app.syncPushRegistration()).toMatchObject({ registration: 'registered' });
    // The array must match in length too, so the new token has raised the registration count to 2
    // without adding a second session.
    expect(service.activeSessions()).toMatchObject([
      [expect.any(String), { registration: 2, digest: digest('device-token-2') }],
    ]);
  });

  it('is made good where the service has lost the token or the session', async () => {
    const { app, service, sessionId } = await registered();
    service.dropTokens();
    expect(await app.syncPushRegistration()).toMatchObject({ registration: 'registered' });
    // Losing the token alone keeps the session: the id is the same, and only the registration
    // count has gone up.
    expect(service.activeSessions()).toMatchObject([[sessionId, { registration: 2 }]]);

    // An ended session takes two runs. The first reports that the registration is gone, the second
    // builds a new session with another id.
    service.endSessions();
    expect(await app.syncPushRegistration()).toMatchObject({
      registration: 'unavailable',
      phase: 'ready',
    });
    const { navigation } = await app.syncPushRegistration();
    expect(navigation).toMatchObject({ status: 'eligible', owner: ANNA });
    expect(navigation.sessionId).not.toBe(sessionId);
  });

  it('begins anew where the service has lost the device, also after a process that died there', async () => {
    // Each pass registers, lets the service forget the device and then stops the recovery at
    // another write. Up to twenty writes are tried, more than the nine of a first registration,
    // since the recovery starts with records already in the store.
    for (let stop = 1; stop <= 20; stop += 1) {
      const { app, store, service, start } = await registered();
      service.forgetDevices();
      store.writesLeft = stop;
      void app.syncPushRegistration();
      await settle();
      store.writesLeft = Number.POSITIVE_INFINITY;
      const next = start();
      next.see(ANNA);
      expect(await next.syncPushRegistration()).toMatchObject({ registration: 'registered' });
      expect(service.activeSessions()).toHaveLength(1);
    }
  });

  it('takes the device over for the next user', async () => {
    const { app, service, sessionId } = await registered();
    // Bert appears without a sign-out by Anna. The list of active sessions must then hold his id
    // alone, so hers has to be ended by his registration.
    app.see(BERT);
    const { navigation } = await app.syncPushRegistration();
    expect(navigation).toMatchObject({ status: 'eligible', owner: BERT });
    expect(service.activeSessions().map(([id]) => id)).toEqual([navigation.sessionId]);
    expect(navigation.sessionId).not.toBe(sessionId);
  });

  it('takes over an installation that the service never heard of', async () => {
    const { service, start } = setUp();
    const app = start();
    service.fate = (step) => (step === 'bootstrap' ? 'refused' : undefined);
    // Both users try in turn while the bootstrap is refused, so records of an installation exist
    // that the service does not know. Anna's last attempt has to get past what both of them left.
    for (const identity of [ANNA, BERT]) {
      app.see(identity);
      expect(await app.syncPushRegistration()).toMatchObject({ reason: 'push_network' });
    }
    service.fate = () => undefined;
    app.see(ANNA);
    expect(await app.syncPushRegistration()).toMatchObject({ registration: 'registered' });
  });

  it('drops a run for a user who has left, without a problem', async () => {
    const { service, start } = setUp();
    const app = start();
    app.see(ANNA);
    const run = app.syncPushRegistration();
    // Set after the run has started but before it reaches the bind, so Bert takes Anna's place
    // while her request is under way. The run still resolves, and the change of user must not show
    // up as a reason.
    service.fate = (step) => {
      if (step === 'bind') app.see(BERT);
      return undefined;
    };
    await run;
    service.fate = () => undefined;
    expect(app.getPushState()).toMatchObject({ identity: BERT, reason: null });
    expect(await app.syncPushRegistration()).toMatchObject({ registration: 'registered' });
    expect(service.activeSessions()).toHaveLength(1);
  });
});

describe('guards', () => {
  it('end with every change of the sign-in, even one that is undone', async () => {
    const app = setUp().start();
    // Nothing has been seen yet, so there is no sign-in state that a guard could hold on to.
    expect(app.capturePushAuth()).toBeNull();
    app.see(ANNA);
    expect(app.capturePushAuth()).toBeNull(); // The sign-out marker is still unread.
    await settle();
    const guard = app.capturePushAuth();
    expect(guard).toMatchObject({ identity: ANNA });
    expect(app.isCurrentPushGuard(guard)).toBe(true);

    const render = app.getPushAuthRender();
    // Recording the same identity again returns the same render object, so a mere redraw does not
    // end a guard.
    expect(app.recordPushAuthRender({ ready: true, identity: ANNA })).toBe(render);
    // Anna leaves and comes back. The identity in the old guard matches again, but the guard stays
    // ended, and only one captured afterwards is current.
    app.recordPushAuthRender({ ready: true, identity: null });
    expect(app.isCurrentPushGuard(guard)).toBe(false);
    app.see(ANNA);
    expect(app.isCurrentPushGuard(guard)).toBe(false);
    expect(app.isCurrentPushGuard(app.capturePushAuth())).toBe(true);
    app.see(null);
    // Being signed out is a state with a guard of its own; a null result means that no guard can
    // be given, not that nobody is signed in.
    expect(app.capturePushAuth()).toMatchObject({ identity: null });
  });

  // Claims that name different users, a claim of the wrong type and an id with a space give null,
  // even where `sub` alone would do. In the third row `user_id` and `userId` agree on Anna, and
  // the differing `sub` does not count.
  it.each([
    [{ sub: ANNA }, ANNA],
    [{ sub: ANNA, userId: BERT }, null],
    [{ sub: 'other', user_id: ANNA, userId: ANNA }, ANNA],
    [{ sub: ANNA, user_id: 5 }, null],
    [{ sub: 'did:privy:a b' }, null],
  ])('read %j as the token of %s', (claims, subject) => {
    expect(tokenSubject(accessToken(claims))).toBe(subject);
  });
});

describe('login', () => {
  it('holds all guards back and ends with the user who signed in', async () => {
    const app = setUp().start();
    app.see(null);
    await settle();
    const run = app.runLoginTransition(async () => {
      app.see(ANNA);
      return 'welcome';
    });
    // Checked in the same turn as the call, so guards have to be held back from the start of the
    // login and not only once its action runs.
    expect(app.capturePushAuth()).toBeNull();
    const result = await run;
    expect(result).toMatchObject({ status: 'completed', value: 'welcome', identity: ANNA });
    expect(app.isCurrentPushAuth(result.authEpoch, ANNA)).toBe(true);
  });

  it('tells a failure from a sign-in that moved, and refuses a second login', async () => {
    const app = setUp().start();
    // Blocked because no identity, not even null, has been seen yet.
    expect(await app.runLoginTransition(() => 1)).toMatchObject({ status: 'blocked' });
    app.see(ANNA);
    await settle();
    const refuse = () => Promise.reject(new Error('no'));
    expect(await app.runLoginTransition(refuse)).toMatchObject({ status: 'failed' });
    // The identity goes from Anna to Bert during the login, which ends as stale and not as
    // completed. The action that rejects above leaves Anna in place and counts as failed.
    const moved = app.runLoginTransition(() => app.see(BERT));
    // Both are asked for before anything is awaited, so they meet the running login. It keeps out
    // a sign-out as well as a second login.
    const refused = [app.runLoginTransition(() => 1), app.signOutWithPushCleanup(() => 1)];
    for (const run of refused) expect(await run).toMatchObject({ status: 'blocked' });
    expect(await moved).toMatchObject({ status: 'stale', identity: BERT });
  });

  it('stays open past its time until the action settles', async () => {
    const app = setUp().start();
    app.see(null);
    await settle();
    let finish = (_: string) => {};
    const run = app.runLoginTransition(
      () =>
        new Promise<string>((resolve) => {
          finish = resolve;
        }),
    );
    await settle();
    // The caller gets its answer when the time is up, but the login itself is not over: guards
    // stay held back until the action settles, since it could still change the user.
    await app.advance(20_000);
    expect(await run).toMatchObject({ status: 'pending' });
    expect(app.capturePushAuth()).toBeNull();
    finish('late');
    await settle();
    expect(app.capturePushAuth()).not.toBeNull();
  });
});

describe('sign-out', () => {
  it('ends the push session before the kit signs out, once for all who ask', async () => {
    const { app, store, service } = await registered();
    const leave = jest.fn(async () => {
      // Checked from inside the kit's sign-out: by then the push session has ended and the marker
      // of the transition is stored, so a process that dies here leaves a trace for the next one.
      expect(service.activeSessions()).toEqual([]);
      expect(store.values.has('murn.push.v2.transition')).toBe(true);
      setImmediate(() => app.see(null)); // The screens hear of it a little later.
    });
    // Both calls are made in one turn and share a single run, so the second gets the very same
    // result object and the kit is asked once.
    const runs = [app.signOutWithPushCleanup(leave), app.signOutWithPushCleanup(leave)];
    expect(app.capturePushAuth()).toBeNull();
    const [result, second] = await Promise.all(runs);
    expect(result).toMatchObject({ status: 'completed', identity: null });
    expect(second).toBe(result);
    expect(leave).toHaveBeenCalledTimes(1);
    expect(app.device.dismissed).toBe(1);
    expect(app.isCurrentPushAuth(result?.authEpoch ?? -1, null)).toBe(true);
    expect(store.values.has('murn.push.v2.transition')).toBe(false);
    // Nobody is signed in any more, so a further call completes without asking the kit again.
    expect(await app.signOutWithPushCleanup(leave)).toMatchObject({ status: 'completed' });
    expect(leave).toHaveBeenCalledTimes(1);
  });

  it('cuts into a registration wherever that stands', async () => {
    for (const step of ['bootstrap', 'bind', 'register', 'inspect']) {
      const { service, start } = setUp();
      const app = start();
      const asked: Promise<{ status: string }>[] = [];
      service.fate = (seen) => {
        // The length test asks for the sign-out at the first sight of the step only. A
        // registration inspects three times, and the sign-out may send requests of its own.
        if (seen === step && asked.length === 0) {
          asked.push(app.signOutWithPushCleanup(() => app.see(null)));
        }
        return undefined;
      };
      app.see(ANNA);
      await app.syncPushRegistration();
      expect(await asked[0]).toMatchObject({ status: 'completed' });
      expect(service.activeSessions()).toEqual([]);
    }
  });

  it('or a change of user meets a start-up at any turn without a false alarm', async () => {
    // Each awaited promise lets one round of microtasks pass, so `turn` moves the interruption
    // through the start-up in the smallest steps: 25 turns with two outcomes make 50 runs.
    for (let turn = 0; turn < 25; turn += 1) {
      for (const next of [null, BERT]) {
        const { service, start } = setUp();
        const app = start();
        app.see(ANNA);
        void app.syncPushRegistration();
        for (let passed = 0; passed < turn; passed += 1) await Promise.resolve();
        if (next === null) {
          const run = app.signOutWithPushCleanup(() => app.see(null));
          expect(await run).toMatchObject({ status: 'completed' });
        } else {
          app.see(next);
          const state = await app.syncPushRegistration();
          expect(state).toMatchObject({ registration: 'registered', reason: null });
        }
        // A sign-out leaves no session, while a change to Bert leaves one.
        expect(service.activeSessions()).toHaveLength(next === null ? 0 : 1);
      }
    }
  });

  it('is finished by the next process when one died in the middle', async () => {
    const { app, store, service, start } = await registered();
    // The first request of the sign-out switches the device off, so the run stops with its marker
    // already stored. It is not awaited below, because nothing is left to finish it.
    service.fate = () => {
      app.device.alive = false;
      return 'refused';
    };
    void app.signOutWithPushCleanup(jest.fn());
    await settle();
    service.fate = () => undefined;

    // Anna is still signed in at the next start, so the sign-out counts as open: no guard is given
    // and a login is refused until she asks again.
    const stillIn = start();
    stillIn.see(ANNA);
    await settle();
    expect(stillIn.getPushState()).toMatchObject({ transition: 'logout' });
    expect(stillIn.capturePushAuth()).toBeNull();
    expect(await stillIn.runLoginTransition(() => 1)).toMatchObject({ status: 'blocked' });

    // Copied before the sign-out is finished, so the two cases below can both begin from the
    // unfinished state.
    const saved = new Map(store.values);
    const again = stillIn.signOutWithPushCleanup(() => stillIn.see(null));
    expect(await again).toMatchObject({ status: 'completed' });

    for (const identity of [null, BERT]) {
      // Cleared and filled again rather than replaced, because `start` keeps using this same
      // store.
      store.values.clear();
      for (const [key, text] of saved) store.values.set(key, text);
      const later = start();
      later.see(identity);
      await settle();
      // Once Anna is gone, whether to nobody or to Bert, the next process settles the marker by
      // itself and gives out guards.
      expect(later.capturePushAuth()).toMatchObject({ identity });
      expect(store.values.has('murn.push.v2.transition')).toBe(false);
    }
  });

  it('holds at once without the push service, which hears of it when it can', async () => {
    for (const fate of ['refused', 'silent', 'forgotten'] as const) {
      const { app, service } = await registered();
      // Being forgotten is a state of the service's data, so it is set up apart from the two fates
      // that shape an answer.
      if (fate === 'forgotten') service.forgetDevices();
      else service.fate = () => fate;
      const run = app.signOutWithPushCleanup(() => app.see(null));
      await settle();
      // Three seconds have to be enough even for a service that stays silent.
      await app.advance(3_000);
      expect(await run).toMatchObject({ status: 'completed', identity: null });
      expect(app.capturePushAuth()).toMatchObject({ identity: null });
      expect(app.device.dismissed).toBe(1);

      service.fate = () => undefined;
      // Run with nobody signed in: it only makes up for the revocation that the service missed.
      await app.syncPushRegistration();
      expect(service.activeSessions()).toEqual([]);
    }
  });

  it('can be asked for again after the kit failed', async () => {
    const { app } = await registered();
    const failing = () => Promise.reject(new Error('no storage'));
    // A kit that fails leaves the sign-out pending and not failed, so the same request can be made
    // again and then completes.
    expect(await app.signOutWithPushCleanup(failing)).toMatchObject({ status: 'pending' });
    expect(app.getPushState()).toMatchObject({ phase: 'auth_signout_pending' });
    const again = app.signOutWithPushCleanup(() => app.see(null));
    expect(await again).toMatchObject({ status: 'completed' });
  });

  it('is made up for when the kit dropped the session by itself', async () => {
    const { app, service } = await registered();
    const leave = jest.fn();
    app.see(null);
    await settle();
    // Losing the sign-in does not end the session at the service by itself; the cleanup asked for
    // next does that, without calling the kit, since nobody is signed in.
    expect(service.activeSessions()).toHaveLength(1);
    expect(await app.signOutWithPushCleanup(leave)).toMatchObject({ status: 'completed' });
    expect(service.activeSessions()).toEqual([]);
    expect(app.device.dismissed).toBeGreaterThan(0);
    expect(leave).not.toHaveBeenCalled();
  });

  it('that is made up for keeps no sign-in waiting, whose registration ends what is left', async () => {
    // Two passes lose the answer to one step of the cleanup, and `undefined` matches no step, so
    // the third runs undisturbed.
    for (const step of ['revoke', 'inspect', undefined]) {
      const { app, service } = await registered();
      app.see(null);
      await settle();
      service.fate = (seen) => (seen === step ? 'lost' : undefined);
      const cleanup = app.signOutWithPushCleanup(jest.fn());
      // With nobody signed in the cleanup is no transition, so guards and Bert's login go ahead
      // beside it. His arrival makes the cleanup stale, and his registration ends what it left
      // behind.
      expect(app.getPushState()).toMatchObject({ transition: null });
      expect(app.capturePushAuth()).not.toBeNull();
      const login = await app.runLoginTransition(() => app.see(BERT));
      expect(login).toMatchObject({ status: 'completed', identity: BERT });
      expect(app.device.dismissed).toBeGreaterThan(0);
      expect(await cleanup).toMatchObject({ status: 'stale' });
      service.fate = () => undefined;
      const { navigation } = await app.syncPushRegistration();
      expect(navigation).toMatchObject({ status: 'eligible', owner: BERT });
      expect(service.activeSessions().map(([id]) => id)).toEqual([navigation.sessionId]);
    }
  });

  it('that failed ends when the kit drops the session by itself', async () => {
    for (const next of [null, BERT]) {
      const { app, service } = await registered();
      const failing = () => Promise.reject(new Error('no storage'));
      expect(await app.signOutWithPushCleanup(failing)).toMatchObject({ status: 'pending' });
      expect(app.capturePushAuth()).toBeNull();
      app.see(null);
      // Bert follows in the same turn, so the moment without a user is seen only in the recorded
      // sequence. It still has to end the pending sign-out.
      if (next) app.see(next);
      await settle();
      expect(app.capturePushAuth()).toMatchObject({ identity: next });
      expect(service.activeSessions()).toEqual([]);
    }
  });

  it('is refused while the device holds a registration of an earlier version', async () => {
    const { app, start } = await registered();
    app.device.legacy = { token: 't', userId: 'u' };
    const leave = jest.fn();
    // Refused before the kit is called, so Anna stays signed in.
    expect(await app.signOutWithPushCleanup(leave)).toMatchObject({ status: 'blocked' });
    expect(leave).not.toHaveBeenCalled();
    expect(app.getPushState()).toMatchObject({
      reason: 'legacy_cutover_required',
      phase: 'ownership_recovery',
      transition: 'logout',
    });
    // The refusal does not outlast the process: a new app with Anna signed in gives out guards
    // again.
    const next = start();
    next.see(ANNA);
    await settle();
    expect(next.capturePushAuth()).toMatchObject({ identity: ANNA });
  });
});

describe('a tap on a notification', () => {
  it('opens once, for the session it was sent to', async () => {
    const { app, sessionId } = await registered();
    const tap = tapFor(sessionId);
    app.device.last = tap;
    // Delivered twice but opened once. Afterwards the device's last response is cleared, and a
    // third delivery of the same tap opens nothing.
    app.receivePushTap(tap);
    app.receivePushTap(tap);
    expect(app.consumePendingPushTap()).toBe(true);
    await settle();
    expect(app.device.last).toBeNull();
    app.receivePushTap(tap);
    expect(app.consumePendingPushTap()).toBe(false);

    // Each entry breaks one rule: an unknown session, an id in other letter case, a field too
    // many, a zero id, another action, and no response at all.
    for (const wrong of [
      tapFor('00000000-0000-0000-0000-000000000000', 'n2'),
      tapFor(sessionId.toUpperCase(), 'n3'),
      tapFor(sessionId, 'n4', { route: '/home' }),
      tapFor(sessionId, 'n5', { notificationId: '0' }),
      { ...tapFor(sessionId, 'n6'), actionIdentifier: 'reply' },
      null,
    ]) {
      // A good tap comes first, under an identifier unique to the case, so the check also shows
      // that a wrong one takes away what was waiting.
      app.receivePushTap(tapFor(sessionId, `before ${JSON.stringify(wrong)}`));
      app.receivePushTap(wrong);
      expect(app.consumePendingPushTap()).toBe(false);
    }
  });

  it('that starts the app waits for whoever it was sent to, not for the push service', async () => {
    const { sessionId, service, start } = await registered();
    const tap = tapFor(sessionId);
    // A silent service keeps the registration from being confirmed, so Anna's tap can open only on
    // the device's own records. For Bert and for nobody it stays shut.
    service.fate = () => 'silent';
    for (const identity of [ANNA, BERT, null]) {
      const app = start();
      app.receivePushTap(tap);
      expect(app.consumePendingPushTap()).toBe(false);
      app.see(identity);
      void app.syncPushRegistration();
      await settle();
      expect(app.consumePendingPushTap()).toBe(identity === ANNA);
    }
  });

  it('opens also after a check of the registration has failed', async () => {
    const { app, sessionId, service } = await registered();
    service.fate = () => 'refused';
    // The failed check makes the registration unavailable, yet the device still knows its session,
    // and that is enough for a tap.
    expect(await app.syncPushRegistration()).toMatchObject({ registration: 'unavailable' });
    app.receivePushTap(tapFor(sessionId));
    expect(app.consumePendingPushTap()).toBe(true);
  });
});

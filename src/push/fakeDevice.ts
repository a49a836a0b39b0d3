/*
 * Simulates the surroundings of a push client in memory: a clock moved by hand, a push service, a
 * key-value store, and an app instance wired from the journal and the facade. A store and a
 * service can be passed to startApp more than once, so what they hold outlives one app while the
 * clock and device state start anew. Facade requests go through answer, which names the step,
 * applies the fate chosen for it and leaves the state change to handle. Promises that never settle
 * stand for a dead process or a silent network.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { fieldsOf, parseJson } from '../lib/record';
import type { PushClock } from './deadline';
import { createPushFacade } from './facade';
import { createPushJournal } from './journal';
import type { LegacyPushRecord } from './legacyRecord';
import type { PushReply } from './transport';

export const ORIGIN = 'http://push.test';
export const ANNA = 'did:privy:anna';
export const BERT = 'did:privy:bert';

export const digest = (text: string) => createHash('sha256').update(text).digest('hex');

/**
 * Only the middle segment carries the claims; the outer two are fixed text, so the token suits
 * code that reads claims without checking a signature.
 */
export function accessToken(claims: object): string {
  return `e30.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.sig`;
}

/** Time stands still until a test moves it. */
export function createFakeClock() {
  let now = Date.now();
  const timers = new Set<{ at: number; run: () => void }>();
  const clock: PushClock = {
    now: () => now,
    setTimer(run, ms) {
      const timer = { at: now + ms, run };
      timers.add(timer);
      return timer;
    },
    clearTimer: (timer) => {
      // The handle is matched by identity, so clearing a timer that has already run, or a handle
      // from elsewhere, changes nothing.
      for (const held of timers) if (held === timer) timers.delete(held);
    },
  };
  return {
    clock,
    async advance(ms: number) {
      now += ms;
      // The copy leaves out timers that callbacks set during this pass, even if they are already
      // due. Time jumps first: in advance(100), a timer due at 10 sees 100 as now, and one it sets
      // for 5 ms is due at 105. Callbacks run in the order they were set, not by due time.
      for (const timer of [...timers]) {
        // The delete returns false if an earlier callback in this pass cleared the timer, which
        // keeps a cleared timer from running. Removing before running also means a timer fires
        // once.
        if (timer.at > now || !timers.delete(timer)) continue;
        timer.run();
      }
      await settle();
    },
  };
}

/** Lets everything run that waits for nothing but its turn. */
export async function settle(): Promise<void> {
  // Pending promise callbacks run before each setImmediate callback, so twenty turns let fairly
  // long chains finish. Work that waits for a fake timer or a promise that never settles stays
  // pending.
  for (let turn = 0; turn < 20; turn += 1) await new Promise((done) => setImmediate(done));
}

interface Session {
  state: 'active' | 'revoked';
  /**
   * The installation's binding number right after this session was bound, or null for a session
   * revoked without ever being bound.
   */
  boundAt: number | null;
  registration: number;
  digest: string | null;
}

interface Installation {
  credential: string;
  /**
   * Goes up by one when a session is bound and when the current session is revoked; revoking any
   * other session leaves it alone.
   */
  binding: number;
  current: string | null;
  sessions: Map<string, Session>;
  /**
   * Results by request id, so that a repeated request gets its first result back instead of moving
   * a revision again.
   */
  applied: Map<string, object>;
}

type Fate = 'lost' | 'refused' | 'silent' | undefined;

/** A push service that says a little more than the device knows: revisions move by one, repeated requests apply once. */
export function createFakePushService() {
  const installations = new Map<string, Installation>();
  const log: string[] = [];
  const service = {
    log,
    available: true,
    /** Decides what becomes of a request: its answer gets lost, or it never arrives or ends. */
    fate: (_step: string): Fate => undefined,
    forgetDevices: () => installations.clear(),
    endSessions() {
      for (const [id, held] of installations) if (held.current) revoke(id, held, held.current);
    },
    dropTokens() {
      // The registration number stays as it was, so a device finds its known revision with no
      // token digest behind it.
      for (const [, session] of service.activeSessions()) session.digest = null;
    },
    activeSessions: () =>
      [...installations.values()].flatMap(({ sessions }) =>
        [...sessions].filter(([, { state }]) => state === 'active'),
      ),
    async answer(url: string, init: { method: string; headers: object; body?: string }) {
      const { pathname, searchParams } = new URL(url);
      // The path starts with a slash, so the first piece is empty: '/a/b/kind/ID/x/SID' yields
      // 'kind', 'ID' and 'SID'. Missing pieces become empty strings.
      const [, , , kind, id = '', , sessionId = ''] = pathname.split('/');
      const body = parseJson(init.body ?? '');
      const step = kind === 'capabilities' ? kind : stepOf(init.method, id, sessionId);
      const fate = service.fate(step);
      // Silent and refused requests leave here, before the log and any state change. A lost one
      // fails only after handle has run, so its change stands and a retry with the same request id
      // meets the stored result.
      if (fate === 'silent') return new Promise<never>(() => {});
      if (fate === 'refused') throw new TypeError('Network request failed');
      log.push(step);
      const reply = handle(step, id, sessionId || searchParams.get('sessionId'), body, init);
      if (fate === 'lost') throw new TypeError('Network request failed');
      return respond(typeof reply === 'number' ? reply : { ...reply, news: 1 });
    },
  };

  function stepOf(method: string, id: string, sessionId: string): string {
    if (method === 'GET') return 'inspect';
    if (method === 'DELETE') return 'revoke';
    if (method === 'PUT') return 'register';
    return id && !sessionId ? 'bind' : 'bootstrap';
  }

  function inspect(id: string, asked: string | null) {
    const { binding, current, sessions } = held(id);
    // Without a requested session the current one is shown. A requested session this installation
    // does not know gives a null session, not an error.
    const shown = asked ?? current;
    const session = shown === null ? undefined : sessions.get(shown);
    return {
      protocolVersion: 2,
      installationId: id,
      bindingRevision: String(binding),
      currentSessionId: current,
      session: session
        ? {
            sessionId: shown,
            state: session.state,
            bindingRevision: session.boundAt === null ? null : String(session.boundAt),
            registrationRevision: String(session.registration),
            currentTokenDigest: session.digest,
            news: 1,
          }
        : null,
    };
  }

  function held(id: string): Installation {
    const installation = installations.get(id);
    if (!installation) throw new Error(`Unknown installation ${id}`);
    return installation;
  }

  function handle(
    step: string,
    pathId: string,
    sessionId: string | null,
    body: unknown,
    { headers }: { headers: object },
  ): object | number {
    if (step === 'capabilities') {
      return service.available
        ? { protocolVersion: 2, available: true, reasonCode: null }
        : { protocolVersion: null, available: false, reasonCode: 'PUSH_OFF' };
    }
    const fields = fieldsOf(body);
    const id = pathId || String(fields.installationId);
    const { 'x-murn-push-installation-key': credential, Authorization: bearer } = {
      'x-murn-push-installation-key': '',
      Authorization: '',
      ...headers,
    };
    // The first bootstrap for an id creates the installation and fixes its credential; each later
    // request for that id must send the same one or gets 403.
    if (step === 'bootstrap' && !installations.has(id)) {
      const fresh = { binding: 0, current: null, sessions: new Map(), applied: new Map() };
      installations.set(id, { credential, ...fresh });
    }
    const installation = installations.get(id);
    if (!installation) return 404;
    if (installation.credential !== credential) return 403;
    if (step === 'inspect') return inspect(id, sessionId);
    if (step === 'revoke') return revoke(id, installation, String(sessionId));
    // Inspecting and revoking are answered above, so they need only the installation credential.
    // Bootstrap, bind and register need a bearer header as well.
    if (!bearer) return 401;

    const requestId = String(fields.requestId);
    const asked = step === 'bootstrap' ? null : (sessionId ?? String(fields.sessionId));
    // A stored result skips apply. Status numbers are returned before they are stored, so a
    // request refused with 409 may be tried again under the same id.
    const applied = installation.applied.get(requestId) ?? apply(installation, asked, fields, step);
    if (typeof applied === 'number') return applied;
    installation.applied.set(requestId, applied);
    // Read afresh even for a repeat, so applied may describe an older state than current.
    const current = inspect(id, asked);
    return { protocolVersion: 2, installationId: id, requestId, applied, current };
  }

  function apply(
    installation: Installation,
    sessionId: string | null,
    fields: Record<string, unknown>,
    step: string,
  ): object | number {
    const { sessions } = installation;
    if (sessionId === null) {
      return {
        sessionId,
        bindingRevision: String(installation.binding),
        registrationRevision: null,
        tokenDigest: null,
      };
    }
    // The caller must know the latest binding: one that still expects "1" after the number moved
    // to 2 gets 409.
    if (fields.expectedBindingRevision !== String(installation.binding)) return 409;
    const session = sessions.get(sessionId);
    if (step === 'bind') {
      if (session) return 409;
      installation.binding += 1;
      installation.current = sessionId;
      const boundAt = installation.binding;
      // On a fresh installation binding goes from 0 to 1, so the first session has boundAt 1,
      // registration 0 and no digest until a token is registered.
      sessions.set(sessionId, { state: 'active', boundAt, registration: 0, digest: null });
    } else {
      if (session?.state !== 'active') return 409;
      if (fields.expectedRegistrationRevision !== String(session.registration)) return 409;
      session.registration += 1;
      session.digest = digest(String(fields.token));
    }
    const { registration = 0, digest: tokenDigest = null } = sessions.get(sessionId) ?? {};
    return {
      sessionId,
      bindingRevision: String(installation.binding),
      registrationRevision: String(registration),
      tokenDigest,
    };
  }

  // An unknown session gets a revoked entry too, so a bind that arrives after its own revocation
  // is refused with 409. Repeating a revocation does not move binding again, because the session
  // is no longer current.
  function revoke(id: string, installation: Installation, sessionId: string) {
    const session = installation.sessions.get(sessionId);
    if (installation.current === sessionId) {
      installation.current = null;
      installation.binding += 1;
    }
    const { boundAt = null, registration = 0 } = session ?? {};
    const revoked = { state: 'revoked' as const, boundAt, registration, digest: null };
    installation.sessions.set(sessionId, revoked);
    const bindingRevision = String(installation.binding);
    return {
      protocolVersion: 2,
      installationId: id,
      sessionId,
      state: 'revoked',
      bindingRevision,
    };
  }

  return service;
}

export function respond(reply: object | number): PushReply {
  return {
    status: typeof reply === 'number' ? reply : 200,
    headers: { get: () => null },
    text: async () => JSON.stringify(reply),
  };
}

export type FakePushService = ReturnType<typeof createFakePushService>;

/** What outlives the process: the secure store. A process dies after `writesLeft` more writes. */
export function createFakeStore() {
  const values = new Map<string, string>();
  const writes: string[] = [];
  // Infinity minus one stays Infinity, so the process lives until a test sets a finite count. With
  // 1, the next write lands and the process dies; the count then goes below zero, so a restarted
  // app writes freely until it is set again.
  return { values, writes, writesLeft: Number.POSITIVE_INFINITY };
}

export type FakeStore = ReturnType<typeof createFakeStore>;

/** One process of the app on a device. */
export function startApp(store: FakeStore, service: FakePushService) {
  const { clock, advance } = createFakeClock();
  const device = {
    alive: true,
    token: 'device-token-1' as string | null,
    identity: null as string | null,
    legacy: null as LegacyPushRecord | null,
    dismissed: 0,
    last: null as unknown,
  };
  const living = async <T>(step: () => T | Promise<T>): Promise<T> => {
    // A dead process starts no step. If it dies during a step that yields undefined, as writes do,
    // the change remains but the caller never hears of it, just as code after a crash never runs.
    const value = device.alive ? await step() : undefined;
    return value === undefined && !device.alive ? new Promise<never>(() => {}) : (value as T);
  };
  const write = (key: string, change: () => void) =>
    living(() => {
      change();
      store.writes.push(key.replace('murn.push.v2.', ''));
      store.writesLeft -= 1;
      if (store.writesLeft === 0) device.alive = false;
    });

  const journal = createPushJournal({
    origin: ORIGIN,
    platform: 'android',
    clock,
    digest: async (text) => digest(text),
    randomUUID,
    randomBytes,
    storage: {
      get: (key) => living(() => store.values.get(key) ?? null),
      set: (key, text) => write(key, () => store.values.set(key, text)),
      remove: (key) => write(key, () => store.values.delete(key)),
    },
  });
  const facade = createPushFacade({
    origin: ORIGIN,
    journal,
    clock,
    fetch: (url, init) => living(() => service.answer(url, init)),
    digest: async (text) => digest(text),
    randomUUID,
    readAccessToken: async () => accessToken({ sub: device.identity }),
    readLegacyRecord: async () => device.legacy,
    projectId: 'project',
    notifications: {
      // A null token stands for missing permission as well as a missing token, so one field drives
      // both answers.
      isPermitted: async () => device.token !== null,
      deviceToken: async () => device.token,
      dismissAll: async () => {
        device.dismissed += 1;
      },
      lastResponse: async () => device.last,
      clearLastResponse: async () => {
        device.last = null;
      },
    },
  });
  return {
    ...facade,
    device,
    journal,
    advance,
    /** The kit now shows this user. */
    see(identity: string | null, ready = true) {
      // Set before the facade is told, so an access token read in response already carries the new
      // user.
      device.identity = identity;
      facade.observePushAuth({ ready, identity });
    },
  };
}

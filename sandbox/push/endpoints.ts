/*
 * Serves the push registration routes and keeps their state in `sandbox.world.push`: an
 * installation holds sessions, and a session holds the digest of its push token. An installation
 * is reached only with the key it was made with. The two POST routes and the PUT hand their change
 * to `applyOnce`, which remembers it by request id, so a retry changes nothing more. Opening a
 * session or replacing a token also demands the revisions the caller last saw, so a call built on
 * old state ends in a conflict. Reading and deleting need no request id.
 */
import { createHash } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { own } from '../../src/lib/record';
import { bodyOf, callerOf, textOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import type { Applied, PushInstallation } from './world';

const PROTOCOL = 2;
/**
 * Hex digits must be lower case: the same id in capitals is refused, so one id can't be stored
 * under two spellings.
 */
const ID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/;

type Path = { installationId: string; sessionId: string };

export function pushEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  // The routes that carry this never ask `callerOf` who is calling. Apart from the capabilities,
  // they rest on the installation key alone.
  const open = { config: { open: true } };

  app.get('/api/push/capabilities', open, () => ({
    protocolVersion: PROTOCOL,
    available: true,
    reasonCode: null,
  }));

  app.post('/api/push/installations', (request) => {
    const installationId = idOf(bodyOf(request).installationId);
    const installation = installationFor(sandbox, request, installationId);
    // Registering changes no revision, so this callback only reports. The installation itself is
    // made one step earlier, by `installationFor`.
    return applyOnce(sandbox, request, installationId, installation, null, () => ({
      sessionId: null,
      bindingRevision: installation.bindingRevision,
      registrationRevision: null,
      tokenDigest: null,
    }));
  });

  app.post<{ Params: Path }>('/api/push/installations/:installationId/sessions', (request) => {
    const { installationId } = request.params;
    const installation = knownInstallation(sandbox, request, installationId);
    const { sessionId: given, expectedBindingRevision } = bodyOf(request);
    const sessionId = idOf(given);
    // On a fresh installation at revision '0', the first session must expect '0' and moves it to
    // '1'. The next must expect '1', moves it to '2' and revokes the first. Both checks stand
    // before the first write, so a conflict leaves the installation as it was.
    return applyOnce(sandbox, request, installationId, installation, sessionId, () => {
      // An id can be used for one session only. Revoked sessions stay in the record, so their ids
      // are refused too.
      if (own(installation.sessions, sessionId)) throw conflict();
      if (installation.bindingRevision !== expectedBindingRevision) throw conflict();
      // This must come before `currentSessionId` is set, because it revokes whichever session that
      // field names.
      endCurrentSession(installation);
      installation.bindingRevision = next(installation.bindingRevision);
      installation.currentSessionId = sessionId;
      installation.sessions[sessionId] = {
        owner: callerOf(request).userId,
        state: 'active',
        bindingRevision: installation.bindingRevision,
        registrationRevision: '0',
        tokenDigest: null,
      };
      return {
        sessionId,
        bindingRevision: installation.bindingRevision,
        registrationRevision: '0',
        tokenDigest: null,
      };
    });
  });

  app.put<{ Params: Path }>(
    '/api/push/installations/:installationId/sessions/:sessionId/token',
    (request) => {
      const { installationId, sessionId } = request.params;
      const installation = knownInstallation(sandbox, request, installationId);
      const body = bodyOf(request);
      // The checks sit inside the callback so that a retry skips them. The first call expects
      // registration '0' and makes it '1'; the same request sent again still says '0' and would
      // otherwise be a conflict.
      return applyOnce(sandbox, request, installationId, installation, sessionId, () => {
        const session = own(installation.sessions, sessionId);
        const token = textOf(body.token) ?? '';
        if (token.length < 8 || token.length > 300) throw new Refusal(400, 'VALIDATION_FAILED');
        // Another user's session is refused as forbidden before its state or revisions are
        // compared. An unknown session falls through to the conflict below.
        if (session && session.owner !== callerOf(request).userId) {
          throw new Refusal(403, 'FORBIDDEN');
        }
        if (
          session?.state !== 'active' ||
          session.bindingRevision !== body.expectedBindingRevision ||
          session.registrationRevision !== body.expectedRegistrationRevision
        ) {
          throw conflict();
        }
        // A new token moves only the session's own revision; the installation's binding revision
        // stays.
        session.registrationRevision = next(session.registrationRevision);
        session.tokenDigest = sha256(token);
        return {
          sessionId,
          bindingRevision: installation.bindingRevision,
          registrationRevision: session.registrationRevision,
          tokenDigest: session.tokenDigest,
        };
      });
    },
  );

  app.get<{ Params: Path; Querystring: { sessionId?: string } }>(
    '/api/push/installations/:installationId',
    open,
    (request) => {
      const { installationId } = request.params;
      const installation = knownInstallation(sandbox, request, installationId);
      // Without a `sessionId` in the query the current session is shown. An id that isn't known
      // gives `session: null`, not an error.
      return inspect(installationId, installation, request.query.sessionId ?? null);
    },
  );

  app.delete<{ Params: Path }>(
    '/api/push/installations/:installationId/sessions/:sessionId',
    open,
    (request) => {
      const { installationId, sessionId } = request.params;
      const installation = knownInstallation(sandbox, request, installationId);
      // `idOf` throws before anything is written, so a malformed id can't become a key in
      // `sessions`.
      const session = own(installation.sessions, idOf(sessionId));
      // Ending the current session moves the binding revision on, so a session request that still
      // expects the old one fails. Deleting it again finds a known session that isn't current, and
      // gives the same answer without another step.
      if (installation.currentSessionId === sessionId) {
        endCurrentSession(installation);
        installation.bindingRevision = next(installation.bindingRevision);
      } else if (!session) {
        // An id that was never opened is stored as revoked. Should its opening arrive after the
        // deletion, it finds the id taken and ends in a conflict.
        installation.sessions[sessionId] = {
          owner: '',
          state: 'revoked',
          bindingRevision: null,
          registrationRevision: '0',
          tokenDigest: null,
        };
      }
      sandbox.changed();
      return {
        protocolVersion: PROTOCOL,
        installationId,
        sessionId,
        state: 'revoked',
        bindingRevision: installation.bindingRevision,
      };
    },
  );
}

/** The installation, made at its first sight: its credential is fixed from then on. */
function installationFor(sandbox: Sandbox, request: FastifyRequest, installationId: string) {
  const { installations } = sandbox.world.push;
  if (!own(installations, installationId)) {
    // `credentialOf` throws before the assignment happens, so a call with a missing or malformed
    // key leaves no installation behind.
    installations[installationId] = {
      credentialDigest: sha256(credentialOf(request)),
      bindingRevision: '0',
      currentSessionId: null,
      sessions: {},
      requests: {},
    };
    sandbox.changed();
  }
  // An installation that was there already is checked here too: knowing its id without its key
  // gives 403.
  return knownInstallation(sandbox, request, installationId);
}

function knownInstallation(sandbox: Sandbox, request: FastifyRequest, installationId: string) {
  // The key's form is judged before the lookup, so a call without a well-formed key gets 403
  // whether or not the installation exists.
  const credential = credentialOf(request);
  const installation = own(sandbox.world.push.installations, installationId);
  if (!installation) throw new Refusal(404, 'PUSH_INSTALLATION_UNKNOWN');
  if (installation.credentialDigest !== sha256(credential)) throw new Refusal(403, 'FORBIDDEN');
  return installation;
}

function credentialOf(request: FastifyRequest): string {
  const credential = request.headers['x-murn-push-installation-key'];
  if (typeof credential !== 'string' || !/^[0-9a-f]{64}$/.test(credential)) {
    throw new Refusal(403, 'FORBIDDEN');
  }
  return credential;
}

function applyOnce(
  sandbox: Sandbox,
  request: FastifyRequest,
  installationId: string,
  installation: PushInstallation,
  sessionId: string | null,
  apply: () => Applied,
) {
  // The request id belongs to one installation; another installation may use the same one.
  const requestId = idOf(bodyOf(request).requestId);
  // The digest covers user, method, URL and body. The same request id with any of them changed is
  // a conflict, and so is a body whose fields come in another order, since it serializes
  // differently.
  const asked = sha256(
    JSON.stringify([callerOf(request).userId, request.method, request.url, request.body]),
  );
  const earlier = own(installation.requests, requestId);
  if (earlier && earlier.asked !== asked) throw conflict();
  // If `apply` throws, nothing is recorded and the request id stays free for another try.
  // Otherwise `applied` repeats what happened the first time, while `current` is read anew and may
  // already show later changes.
  const applied = earlier?.applied ?? apply();
  installation.requests[requestId] = { asked, applied };
  sandbox.changed();
  return {
    protocolVersion: PROTOCOL,
    installationId,
    requestId,
    applied,
    current: inspect(installationId, installation, sessionId),
  };
}

function inspect(installationId: string, installation: PushInstallation, asked: string | null) {
  const sessionId = asked ?? installation.currentSessionId;
  const session = sessionId === null ? undefined : own(installation.sessions, sessionId);
  return {
    protocolVersion: PROTOCOL,
    installationId,
    bindingRevision: installation.bindingRevision,
    currentSessionId: installation.currentSessionId,
    session: session
      ? {
          sessionId,
          state: session.state,
          bindingRevision: session.bindingRevision,
          registrationRevision: session.registrationRevision,
          currentTokenDigest: session.tokenDigest,
        }
      : null,
  };
}

function endCurrentSession(installation: PushInstallation) {
  // The record stays, with its owner and revisions; only the state and the digest change. Moving
  // the binding revision is left to the callers, and both do it right after.
  const session = own(installation.sessions, installation.currentSessionId ?? '');
  if (session) Object.assign(session, { state: 'revoked', tokenDigest: null });
  installation.currentSessionId = null;
}

function idOf(value: unknown): string {
  if (typeof value !== 'string' || !ID.test(value)) throw new Refusal(400, 'VALIDATION_FAILED');
  return value;
}

const conflict = () => new Refusal(409, 'PUSH_CONFLICT');
/**
 * Revisions are decimal strings, counted with BigInt so that they stay exact at any size: '9'
 * becomes '10'. Compare them for equality only, since as text '10' sorts before '9'.
 */
const next = (revision: string) => String(BigInt(revision) + 1n);
const sha256 = (text: string) => createHash('sha256').update(text).digest('hex');

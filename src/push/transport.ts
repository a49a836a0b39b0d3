/*
 * Talks to a push-registration HTTP API to ask for its capability, change a registration, inspect
 * an installation and revoke a session. A call begins its own deadline, checks its inputs, sends
 * its request through one shared function that bounds time and reply size, and hands the parsed
 * JSON to a validator together with the ids it asked about. A mutation makes two requests on the
 * same deadline: the capability first, then the change itself, with the bearer fetched in between.
 * Calls share the options and the base URL, but no changing state.
 */
import { type PushBounds, type PushClock, PushDeadline, systemPushClock } from './deadline';
import { must, utf8Size, validateDigest, validateId } from './fields';
import { isPushPlatform, type PushOperation, validateOperation } from './operations';
import { normalizeOrigin } from './origin';
import { fail } from './pushError';
import {
  knownPart,
  type MutationReply,
  type PushInspection,
  type RevocationAck,
  validateCapability,
  validateInspection,
  validateMutationAck,
  validateRevocationAck,
} from './replies';

/**
 * Longest time for one request, and also for one wait on the bearer or the digest. A deadline that
 * ends sooner cuts a request shorter.
 */
const REQUEST_LIMIT = 10_000;
/**
 * A reply of 16,384 bytes passes and one of 16,385 fails. The limit is applied to the declared
 * length, to the bytes as they stream in and to the finished text.
 */
const REPLY_BYTES = 16_384;

export interface PushInstallationKey {
  readonly installationId: string;
  readonly credential: string;
}

export interface PushBearer {
  readonly owner: string;
  readonly token: string;
}

interface ByteReader {
  read(): Promise<{ done: boolean; value?: Uint8Array }>;
  cancel(): Promise<unknown>;
}

export interface PushReply {
  readonly status: number;
  readonly headers: { get(name: string): string | null };
  /** The phone's own request function offers none. */
  readonly body?: { getReader?(): ByteReader } | null;
  text(): Promise<string>;
}

export type PushFetch = (
  url: string,
  init: {
    method: string;
    headers: Record<string, string>;
    body?: string;
    signal: AbortSignal;
  },
) => Promise<PushReply>;

export interface PushTransportOptions {
  readonly origin: string;
  readonly platform: string;
  readonly fetch: PushFetch;
  /**
   * The answer names its owner, so that mutate can compare it with the owner it asked for.
   */
  readonly getBearer: (owner: string) => Promise<PushBearer | null>;
  readonly digest: (text: string) => Promise<string>;
  readonly clock?: PushClock;
}

export interface PushTransport {
  capability(bounds?: PushBounds): Promise<boolean>;
  mutate(
    installation: PushInstallationKey,
    operation: PushOperation,
    bounds?: PushBounds,
  ): Promise<MutationReply>;
  inspect(
    installation: PushInstallationKey,
    sessionId?: string | null,
    bounds?: PushBounds,
  ): Promise<PushInspection>;
  revoke(
    installation: PushInstallationKey,
    sessionId: string,
    bounds?: PushBounds,
  ): Promise<RevocationAck>;
}

/**
 * Bootstrap sends the installation id in the body, the other kinds in the path. What is neither
 * bootstrap nor bind is handled as a token registration. The ids go into the path unescaped;
 * mutate calls this after validateOperation has accepted the operation.
 */
function requestOf(operation: PushOperation): { method: string; path: string; body: object } {
  const { installationId, requestId } = operation;
  if (operation.kind === 'bootstrap') {
    return { method: 'POST', path: '/installations', body: { installationId, requestId } };
  }
  const { sessionId, expectedBindingRevision } = operation;
  const sessions = `/installations/${installationId}/sessions`;
  if (operation.kind === 'bind') {
    return {
      method: 'POST',
      path: sessions,
      body: { requestId, sessionId, expectedBindingRevision },
    };
  }
  const { expectedRegistrationRevision, token, platform } = operation;
  return {
    method: 'PUT',
    path: `${sessions}/${sessionId}/token`,
    body: { requestId, expectedBindingRevision, expectedRegistrationRevision, token, platform },
  };
}

/**
 * Both parts are checked before anything is sent, but the credential alone becomes the header. The
 * id travels in the path or the body.
 */
function installationHeader({ installationId, credential }: PushInstallationKey) {
  validateId(installationId);
  return { 'x-murn-push-installation-key': validateDigest(credential) };
}

/**
 * A 404 or a 500 both end as push_unavailable; the exact status is passed to the abort beside this
 * code.
 */
function refusal(status: number) {
  if (status === 401 || status === 403) return 'push_auth';
  return status === 409 ? 'push_conflict' : 'push_unavailable';
}

/**
 * The time left is asked for anew before each read, so a slow stream of many chunks shares one
 * limit instead of starting it again with each chunk.
 */
async function readStream(reader: ByteReader, deadline: PushDeadline, left: () => number) {
  const chunks: Uint8Array[] = [];
  let size = 0;
  try {
    for (;;) {
      const { done, value } = await deadline.wait(() => reader.read(), left());
      if (done) break;
      if (!value?.length) continue;
      // Counted before the chunk is kept: with 16,000 bytes held, a chunk of 400 makes 16,400 and
      // ends the reading.
      size += value.length;
      if (size > REPLY_BYTES) deadline.abort('push_size');
      chunks.push(value);
    }
  } catch (error) {
    // Stops the request too when the failure came from the reader and not from the deadline.
    deadline.controller.abort();
    // Not waited for: a stuck stream would hold the failure back.
    void Promise.resolve()
      .then(() => reader.cancel())
      .catch(() => {});
    throw error;
  }
  // The chunks are joined before decoding, because a character of several bytes may be split
  // between two of them.
  const bytes = new Uint8Array(size);
  let at = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, at);
    at += chunk.length;
  }
  return new TextDecoder().decode(bytes);
}

export function createPushTransport(options: PushTransportOptions): PushTransport {
  const { platform, getBearer, digest, clock = systemPushClock } = options;
  const base = `${normalizeOrigin(options.origin)}/api/push`;

  // An unsupported platform fails when a method is called, not when the transport is created.
  function begin(bounds?: PushBounds) {
    if (!isPushPlatform(platform)) fail('push_unsupported');
    return new PushDeadline(bounds, clock);
  }

  async function request(
    deadline: PushDeadline,
    method: string,
    path: string,
    headers: Record<string, string> = {},
    body?: object,
  ): Promise<unknown> {
    // The earlier end counts: with 4,000 left on the deadline the request gets 4,000, with 30,000
    // left it gets 10,000.
    const end = Math.min(deadline.end, clock.now() + REQUEST_LIMIT);
    const left = () => end - clock.now();
    const reply = await deadline.wait(
      () =>
        options.fetch(`${base}${path}`, {
          method,
          headers: {
            Accept: 'application/json',
            ...headers,
            ...(body ? { 'Content-Type': 'application/json' } : {}),
          },
          ...(body ? { body: JSON.stringify(body) } : {}),
          signal: deadline.controller.signal,
        }),
      left(),
    );
    const { status } = reply;
    // Comes before the body is touched, so the text of a refused request is not read.
    if (status < 200 || status > 299) deadline.abort(refusal(status), status);
    const length = reply.headers.get('content-length');
    // A missing length is accepted, as the bytes are counted later anyway. One that isn't plain
    // digits, such as "-1", is refused like one that is too large.
    if (length !== null && (!/^[0-9]+$/.test(length) || Number(length) > REPLY_BYTES)) {
      deadline.abort('push_size');
    }
    // With a stream, a reply that is too long is stopped midway. Without one, the whole text is
    // read first and measured below.
    const reader = reply.body?.getReader?.();
    const text = reader
      ? await readStream(reader, deadline, left)
      : await deadline.wait(() => reply.text(), left());
    deadline.check();
    if (utf8Size(text) > REPLY_BYTES) deadline.abort('push_size');
    try {
      return JSON.parse(text);
    } catch {
      // An empty body ends here as well, since it isn't valid JSON.
      return fail('push_protocol');
    }
  }

  // Takes a deadline instead of beginning one, so that within a mutation this request uses up the
  // same time as the change that follows.
  const readCapability = async (deadline: PushDeadline) =>
    validateCapability(knownPart(await request(deadline, 'GET', '/capabilities'), 'capability'));

  return {
    capability: async (bounds) => readCapability(begin(bounds)),

    async mutate(installation, given, bounds) {
      const deadline = begin(bounds);
      const operation = validateOperation(given);
      const key = installationHeader(installation);
      // The key must belong to the installation that the operation changes, or one installation's
      // credential would go out with another's id.
      must(operation.installationId === installation.installationId);
      if (!(await readCapability(deadline))) fail('push_unavailable');
      deadline.check();
      const bearer = await deadline.wait(() => getBearer(operation.owner), REQUEST_LIMIT);
      // No bearer at all and a bearer of somebody else both count as stale. This also covers an
      // account that changed while the bearer was awaited.
      if (bearer?.owner !== operation.owner) fail('push_stale');
      const { token } = bearer;
      if (typeof token !== 'string' || token === '') fail('push_auth');
      // Registrations alone carry a device token. Its digest goes to the validator of the
      // acknowledgement; the other kinds pass null.
      const tokenDigest =
        operation.kind === 'register'
          ? validateDigest(await deadline.wait(() => digest(operation.token), REQUEST_LIMIT))
          : null;
      deadline.check();
      const { method, path, body } = requestOf(operation);
      const headers = { ...key, Authorization: `Bearer ${token}` };
      const reply = await deadline.checked(request(deadline, method, path, headers, body));
      return validateMutationAck(knownPart(reply, 'mutation'), operation, tokenDigest);
    },

    async inspect(installation, sessionId = null, bounds) {
      const deadline = begin(bounds);
      const key = installationHeader(installation);
      const { installationId } = installation;
      // Without a session the whole installation is asked for and no query is added. The id is
      // checked before it enters the URL.
      const query = sessionId === null ? '' : `?sessionId=${validateId(sessionId)}`;
      const path = `/installations/${installationId}${query}`;
      const reply = await deadline.checked(request(deadline, 'GET', path, key));
      return validateInspection(knownPart(reply, 'inspection'), installationId, sessionId);
    },

    async revoke(installation, sessionId, bounds) {
      const deadline = begin(bounds);
      const key = installationHeader(installation);
      const { installationId } = installation;
      // The session id is checked while the path is built, so a bad one fails before the request
      // is made.
      const path = `/installations/${installationId}/sessions/${validateId(sessionId)}`;
      const reply = await deadline.checked(request(deadline, 'DELETE', path, key));
      return validateRevocationAck(knownPart(reply, 'revocation'), installationId, sessionId);
    },
  };
}

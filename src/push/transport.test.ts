/*
 * Runs the push transport over a hand-made fetch and a clock that moves only when told, to pin
 * down its size limit, its error codes, its cancelling and the URL of an inspection. No test
 * touches the network or waits out a real timeout.
 */
import { createFakeClock, digest, ORIGIN, respond, settle } from './fakeDevice';
import { createPushTransport, type PushFetch, type PushReply } from './transport';

jest.mock('../platform/notifications', () => ({ DEFAULT_ACTION: 'default' }));

const CAPABILITY = { protocolVersion: 2, available: true, reasonCode: null };
const good = respond(CAPABILITY);
/**
 * Answers with this length whatever header is asked for; the body itself stays the short valid
 * one.
 */
const withLength = (length: string): PushReply => ({ ...good, headers: { get: () => length } });

/**
 * Reading removes chunks from the array, so each streamed reply can be read only once.
 */
function streamed(...chunks: Uint8Array[]): PushReply {
  const read = async () => {
    const value = chunks.shift();
    return { done: value === undefined, value };
  };
  return { ...good, body: { getReader: () => ({ read, cancel: async () => undefined }) } };
}

const bytes = (text: string) => new TextEncoder().encode(text);
const json = JSON.stringify(CAPABILITY);

function transportOver(fetch: PushFetch) {
  const { clock, advance } = createFakeClock();
  const transport = createPushTransport({
    origin: ORIGIN,
    platform: 'android',
    fetch,
    clock,
    getBearer: async () => null,
    digest: async (text) => digest(text),
  });
  return { transport, advance };
}

// A string outcome is the expected error code, any other the expected result. The limit lies
// between 16384 and 16385, and twenty chunks of 1000 make 20000, which is over it. The empty chunk
// inside the streamed body checks that only done ends a stream.
test.each<[string, PushReply, unknown]>([
  ['a body of the largest length', withLength('16384'), true],
  ['a longer one', withLength('16385'), 'push_size'],
  ['an empty length', withLength(''), 'push_size'],
  [
    'a long body that names no length',
    { ...good, text: async () => ' '.repeat(16385) },
    'push_size',
  ],
  ['a streamed body', streamed(bytes(json.slice(0, 9)), bytes(''), bytes(json.slice(9))), true],
  ['an endless stream', streamed(...Array(20).fill(new Uint8Array(1000))), 'push_size'],
  ['an empty reply', { ...good, status: 204, text: async () => '' }, 'push_protocol'],
  ['401', respond(401), 'push_auth'],
  ['403', respond(403), 'push_auth'],
  ['409', respond(409), 'push_conflict'],
  ['500', respond(500), 'push_unavailable'],
])('%s', async (_case, reply, outcome) => {
  const asked = transportOver(async () => reply).transport.capability();
  if (typeof outcome === 'string') await expect(asked).rejects.toMatchObject({ code: outcome });
  else expect(await asked).toBe(outcome);
});

test('a request is cancelled after ten seconds, and at once when its caller gives up', async () => {
  const signals: AbortSignal[] = [];
  const { transport, advance } = transportOver((_url, { signal }) => {
    signals.push(signal);
    // Never settles, so the rejections can come only from the timeout or the caller's abort.
    return new Promise(() => {});
  });
  const caller = new AbortController();
  // The expectations are attached before anything rejects, so no rejection goes unhandled while
  // the clock stands still.
  const late = expect(transport.capability()).rejects.toMatchObject({ code: 'push_timeout' });
  const dropped = expect(transport.capability({ signal: caller.signal })).rejects.toMatchObject({
    code: 'push_stale',
  });
  // Both requests must have reached fetch before the abort, or their signals would not be in the
  // list.
  await settle();
  caller.abort();
  await dropped;
  // The caller's abort cancels its own request, the second, and leaves the first running.
  expect(signals.map(({ aborted }) => aborted)).toEqual([false, true]);
  await advance(10_000);
  await late;
  expect(signals.every(({ aborted }) => aborted)).toBe(true);
});

test('an installation is inspected without naming a session', async () => {
  const id = 'a1111111-1111-1111-1111-111111111111';
  // Revision '0' with no current session and a null session is a consistent reply, so it passes
  // validation unchanged.
  const inspection = {
    protocolVersion: 2,
    installationId: id,
    bindingRevision: '0',
    currentSessionId: null,
    session: null,
  };
  const asked: string[] = [];
  const { transport } = transportOver(async (url) => {
    asked.push(url);
    return respond(inspection);
  });
  const installation = { installationId: id, credential: 'e'.repeat(64) };
  expect(await transport.inspect(installation)).toEqual(inspection);
  expect(asked).toEqual([`${ORIGIN}/api/push/installations/${id}`]);
});

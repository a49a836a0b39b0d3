/** @jest-environment node */
import type { ApiError } from './apiError';
import { movingMoney } from './calls';
import { CONNECTION_LOST_TEXT } from './failures';
import { createTransport, type RequestOptions } from './request';

/**
 * What the server does with a call. Left empty, it answers 200 with {"ok":true} and no delay.
 */
type Answer = {
  lost?: boolean;
  status?: number;
  body?: string;
  headers?: Record<string, string>;
  afterMs?: number;
};

/**
 * The fake clock starts here, and outcomes are timed from it.
 */
const START = Date.UTC(2026, 0, 1);

/**
 * Builds a transport around a fetch that notes each call and then plays the given answer. A call
 * enters the list only on reaching fetch, so an empty list proves that nothing was sent.
 */
function setUp(answer: Answer = {}) {
  const sent: { url: string; init: RequestInit; headers: Headers }[] = [];
  const transport = createTransport({
    base: 'https://server.test',
    now: Date.now,
    noteHttpDate: () => {},
    fetch: (url, init) =>
      new Promise((resolve, reject) => {
        sent.push({ url, init, headers: new Headers(init.headers) });
        const { status = 200, body = '{"ok":true}', headers, afterMs = 0 } = answer;
        // A Response with status 204 must not have a body, not even an empty one, or its
        // constructor throws.
        const reply = new Response(status === 204 ? null : body, { status, headers });
        if (answer.lost) return reject(new Error('fetch failed: reset'));
        setTimeout(() => resolve(reply), afterMs);
        // An abort ends the call as a real fetch would. The timer still fires later, but a promise
        // that has settled ignores it. The odd message helps to show that timeouts are worded by
        // the transport.
        init.signal?.addEventListener('abort', () => reject(new Error('socket closed')));
      }),
  });
  return { ...transport, sent };
}

/** What a promise came to, and after how long. */
function follow(promise: Promise<unknown>) {
  // Returned empty and filled in once the promise settles, so a test must move the clock before it
  // looks.
  const outcome: { value?: unknown; error?: ApiError; atMs?: number } = {};
  const settle = (part: object) =>
    Object.assign(outcome, part, { atMs: Math.round(Date.now() - START) });
  // Handling both ways also keeps an expected rejection from being reported as unhandled.
  promise.then(
    (value) => settle({ value }),
    (error) => settle({ error }),
  );
  return outcome;
}

beforeEach(() => jest.useFakeTimers({ now: START }));
afterEach(() => jest.useRealTimers());

test('lays headers over each other in order and sends the token only when asked', async () => {
  const { request, sent, ...setters } = setUp();
  setters.setAppBuildHeaders({ 'X-Murn-Build': '7', 'X-Own': 'build' });
  setters.setAccessTokenReader(async () => 'token');
  setters.setInstallId(Promise.resolve('phone-1'));
  const headers = {
    'X-Own': 'caller',
    'content-type': 'text/plain',
    'X-Murn-Install-Id': 'forged',
  };
  const posted = follow(request('/a?b=1', { method: 'POST', body: { c: 2 }, headers }));
  // Running the timers also lets pending promises proceed, which the token and the install id need
  // before anything is sent.
  await jest.runAllTimersAsync();
  expect(posted.value).toEqual({ ok: true });
  request('/b', { auth: false, headers });
  await jest.runAllTimersAsync();
  expect(sent[0]).toMatchObject({
    url: 'https://server.test/a?b=1',
    init: { method: 'POST', body: '{"c":2}' },
  });
  // The caller's X-Own beats the one from the build, but the transport's own install id and token
  // come last, so the forged id is gone. A JSON body also overrides the caller's content type.
  expect(Object.fromEntries(sent[0]?.headers ?? [])).toEqual({
    accept: 'application/json',
    authorization: 'Bearer token',
    'content-type': 'application/json',
    'x-murn-build': '7',
    'x-murn-install-id': 'phone-1',
    'x-own': 'caller',
  });
  expect(sent[1]?.init.body).toBeUndefined();
  expect(sent[1]?.headers.get('authorization')).toBeNull();
  // Without a body the caller's content type stands.
  expect(sent[1]?.headers.get('content-type')).toBe('text/plain');
});

test('waits for a slow install id for 1.5 s and no longer', async () => {
  const { request, setInstallId, sent } = setUp();
  // The id is ready at 2000 ms. The first call leaves without it at 1500 ms; the second starts at
  // 2000 ms and has it with no wait.
  setInstallId(new Promise((resolve) => setTimeout(() => resolve('late-id'), 2000)));
  request('/first');
  await jest.advanceTimersByTimeAsync(1499);
  expect(sent).toHaveLength(0);
  await jest.advanceTimersByTimeAsync(1);
  expect(sent[0]?.headers.get('x-murn-install-id')).toBeNull();
  await jest.advanceTimersByTimeAsync(500);
  request('/second');
  await jest.advanceTimersByTimeAsync(0);
  expect(sent[1]?.headers.get('x-murn-install-id')).toBe('late-id');
});

// Text that is not JSON is kept under raw. Retry-After counts seconds, so 2 becomes 2000 ms. A
// numeric code in the body is not taken as an error code, which then comes from the status.
test.each<[string, Answer, object]>([
  ['an empty body', { status: 204 }, { value: null }],
  ['JSON null', { body: 'null' }, { value: null }],
  ['plain text', { body: 'plain' }, { value: { raw: 'plain' } }],
  [
    'a refusal with a code',
    { status: 409, body: '{"error":"HANDLE_TAKEN"}', headers: { 'Retry-After': '2' } },
    { error: { code: 'HANDLE_TAKEN', message: 'That username is taken.', retryAfterMs: 2000 } },
  ],
  [
    'a gateway’s own refusal',
    { status: 503, body: '{"error":{"code":503,"message":"Overloaded"}}' },
    { error: { status: 503, code: 'HTTP_503' } },
  ],
  [
    'a proxy page',
    { status: 502, body: '<html>' },
    { error: { status: 502, code: 'HTTP_502', details: { raw: '<html>' } } },
  ],
])('decodes %s', async (_, answer, expected) => {
  const outcome = follow(setUp(answer).request('/x'));
  await jest.runAllTimersAsync();
  expect(outcome).toMatchObject(expected);
});

// Broken JSON is a lost connection only where the call needs JSON; the plain text above, without
// that option, was an ordinary value. For a call that moves money, an empty 200 does not count as
// success.
test.each<[string, Answer, RequestOptions]>([
  ['a connection that drops', { lost: true }, {}],
  ['an answer that breaks off midway', { body: '{"orderId":"o1","sta' }, { needsJson: true }],
  ['no answer to a call that moves money', { body: '' }, movingMoney('k')],
])('reads as a lost connection: %s', async (_, answer, options) => {
  const outcome = follow(setUp(answer).request('/x', options));
  await jest.runAllTimersAsync();
  expect(outcome.error).toMatchObject({ name: 'TypeError', message: CONNECTION_LOST_TEXT });
});

test('tells a rejected session only for a call that carried a token', async () => {
  const { request, ...setters } = setUp({ status: 401 });
  // The handler throws on purpose: its failure must not replace the error that the caller gets.
  const rejected = jest.fn(() => {
    throw new Error('handler broke');
  });
  setters.setSessionRejectedHandler(rejected);
  // No token reader is set yet, so this 401 says nothing about a session.
  const signedOut = follow(request('/x'));
  await jest.runAllTimersAsync();
  expect(rejected).not.toHaveBeenCalled();
  setters.setAccessTokenReader(async () => 'token');
  const signedIn = follow(request('/x'));
  await jest.runAllTimersAsync();
  expect(rejected).toHaveBeenCalledTimes(1);
  for (const { error } of [signedOut, signedIn]) expect(error?.message).toBe('Not signed in.');
});

// The answer would take 100 s, so the limit is what ends each call. Limits are held between 1 s
// and 55 s: 0 becomes 1000 ms and 90,000 becomes 55,000 ms.
test.each<[string, RequestOptions, number]>([
  ['the default limit', {}, 20_000],
  ['a limit that is too short', { timeoutMs: 0 }, 1_000],
  ['a limit that is too long', { timeoutMs: 90_000 }, 55_000],
])('%s ends the call and its connection', async (_, options, limitMs) => {
  const { request, sent } = setUp({ afterMs: 100_000 });
  const outcome = follow(request('/x', options));
  await jest.runAllTimersAsync();
  expect(outcome).toMatchObject({ atMs: limitMs, error: { status: 0, code: 'REQUEST_TIMEOUT' } });
  // Only a call that asks for late replies may carry one.
  expect(outcome.error?.late).toBeUndefined();
  expect(sent[0]?.init.signal?.aborted).toBe(true);
});

test('sends nothing after a cancellation or an objection of the caller', async () => {
  const { request, setAccessTokenReader, sent } = setUp();
  const readToken = jest.fn(async () => 'token');
  setAccessTokenReader(readToken);
  const canceled = follow(request('/x', { signal: AbortSignal.abort() }));
  await jest.runAllTimersAsync();
  expect(canceled.error?.name).toBe('AbortError');
  // A signal that is already aborted stops the call before the token is even read.
  expect(readToken).not.toHaveBeenCalled();
  // The caller's last chance to object; its own error must come back unchanged.
  const beforeDispatch = () => {
    throw new Error('account changed');
  };
  const refused = follow(request('/x', { beforeDispatch }));
  await jest.runAllTimersAsync();
  expect(refused.error?.message).toBe('account changed');
  expect(sent).toHaveLength(0);
});

describe('a trade submission', () => {
  // With this option a timeout does not drop the connection's answer: the error carries a promise
  // for it.
  const options = { method: 'POST', lateTradeReply: true };

  test.each<[string, Answer, object]>([
    ['a late answer', { afterMs: 30_000 }, { atMs: 30_000, value: { ok: true } }],
    [
      'a late refusal',
      { afterMs: 30_000, status: 409, body: '{"error":"AGG_QUOTE_EXPIRED"}' },
      { atMs: 30_000, error: { code: 'AGG_QUOTE_EXPIRED' } },
    ],
    ['no answer', { afterMs: 100_000 }, { atMs: 60_000, error: { code: 'REQUEST_TIMEOUT' } }],
  ])('tells its timeout at once and hands over %s', async (_, answer, expected) => {
    const outcome = follow(setUp(answer).request('/orders', options));
    // The call fails at 20 s as usual, while the request goes on. Its answer at 30 s settles the
    // late promise, and with no answer that promise times out at 60 s. These times count from the
    // start of the test, not from the first timeout.
    await jest.advanceTimersByTimeAsync(20_000);
    expect(outcome).toMatchObject({ atMs: 20_000, error: { code: 'REQUEST_TIMEOUT' } });
    // If the error has no late promise, this rejection makes the test fail with a readable
    // outcome.
    const late = follow(outcome.error?.late ?? Promise.reject(new Error('not followed')));
    await jest.runAllTimersAsync();
    expect(late).toMatchObject(expected);
  });

  test('that never left the phone has no late answer', async () => {
    const { request, setAccessTokenReader, sent } = setUp();
    // A token that never comes holds the call before fetch, so there is no request whose answer
    // could still arrive.
    setAccessTokenReader(() => new Promise(() => {}));
    const outcome = follow(request('/orders', options));
    await jest.runAllTimersAsync();
    expect(outcome.error).toMatchObject({ code: 'REQUEST_TIMEOUT' });
    expect(outcome.error?.late).toBeUndefined();
    expect(sent).toHaveLength(0);
  });

  test('writes its steps to the trace without its key', async () => {
    const log = jest.spyOn(console, 'info').mockImplementation(() => {});
    const body = '{"order":{"orderId":"order-1","state":"open","terminal":false}}';
    // The timeout error is swallowed, as only the trace matters here.
    setUp({ body, afterMs: 30_000 })
      .request('/orders', {
        ...options,
        headers: { 'Idempotency-Key': 'trade-secret' },
        trace: { operation: 'order.submit', quoteId: 'quote-1' },
      })
      .catch(() => {});
    // This runs past the limit at 20 s and the answer at 30 s, so the timeout is logged before the
    // reply.
    await jest.runAllTimersAsync();
    // The lines are copied before the spy is restored, since restoring can clear its recorded
    // calls.
    const lines = log.mock.calls.map(([line]) => String(line));
    log.mockRestore();
    // Without its prefix, each line is one JSON object.
    const steps = lines.map((line) => JSON.parse(line.replace('[trade-trace] ', '')));
    expect(steps.map(({ stage }) => stage)).toEqual([
      'api.start',
      'api.dispatch',
      'api.timeout',
      'api.reply',
      'api.complete',
    ]);
    // The order's id and state come from the late answer, the quote id from the caller's trace.
    expect(steps[4]).toMatchObject({ orderId: 'order-1', quoteId: 'quote-1', state: 'open' });
    expect(lines.join()).not.toContain('trade-secret');
  });
});

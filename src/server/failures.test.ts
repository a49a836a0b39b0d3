/*
 * Runs three tables against the failure helpers: how a failure is classified, how long to wait
 * before a retry, and what the user is told. Most rows sit on a boundary, such as a hint exactly
 * at or just above the limit, or a status that competes with a code.
 */
import { ApiError } from './apiError';
import { classifyApiFailure, retryDelay, describe as userText } from './failures';

/**
 * The message stays empty because classification reads the status, code, details and wait, and not
 * the text.
 */
const unavailable = (code: string, details?: unknown, retryAfterMs?: number) =>
  new ApiError(503, code, '', details, retryAfterMs);

test.each<[unknown, object]>([
  [
    unavailable('RATE_LIMITED', { reason: 'limiter_unavailable', retryAfterMs: 5000 }, 5000),
    { kind: 'limiter_unavailable', retryAfterMs: undefined },
  ],
  [unavailable('RATE_LIMITED', { reason: 'warming' }), { kind: 'other', reason: 'warming' }],
  [unavailable('X', { reason: 'provider_rate_limited' }), { kind: 'provider_unavailable' }],
  [unavailable('AGG_PROVIDER_UNAVAILABLE'), { kind: 'provider_unavailable' }],
  [unavailable('AUTH_UNAVAILABLE'), { kind: 'auth_unavailable' }],
  [new ApiError(429, 'X', ''), { kind: 'rate_limited', retryAfterMs: 60_000 }],
  [
    new ApiError(429, 'X', '', { retryAfterMs: 900_000, bucket: 'quotes', providerStatus: 302 }, 5),
    { retryAfterMs: 900_000, bucket: 'quotes', providerStatus: undefined },
  ],
  [{ status: 500, details: { bucket: 'mine', retryAfterMs: 900_001 } }, { kind: 'other' }],
  [null, { kind: 'other' }],
])('classifies failure %#', (failure, expected) => {
  // The classifier leaves absent fields out, while toMatchObject wants a key expected as undefined
  // to exist, so both keys are filled in before comparing.
  const absent = { retryAfterMs: undefined, providerStatus: undefined };
  expect({ ...absent, ...classifyApiFailure(failure) }).toMatchObject(expected);
});

// The longest valid hint wins: '2' gives 2000, so the body's 5000 is used. A body of 900_001 is
// over the limit and dropped, which leaves 1500 from '1.5'.
test.each([
  [429, undefined, undefined, 60_000],
  [503, undefined, undefined, undefined],
  [503, '2', 5000, 5000],
  [503, '1.5', 900_001, 1500],
  [503, '0', undefined, undefined],
  [503, 'Thu, 01 Jan 2026 00:00:30 GMT', undefined, 30_000],
  [503, 'Wed, 31 Dec 2025 00:00:00 GMT', undefined, undefined],
  [503, 'soon', undefined, undefined],
])('status %s, Retry-After %s, body %s: wait %s', (status, header, retryAfterMs, expected) => {
  const headers = new Headers(header === undefined ? {} : { 'Retry-After': header });
  // The clock stands at midnight UTC on 1 January 2026, so the date header half a minute later
  // yields exactly 30_000.
  jest.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
  expect(retryDelay({ status, headers }, { retryAfterMs })).toBe(expected);
  jest.useRealTimers();
});

// A 401 wins over the code's own text, and a code's own text wins over a 429. The 'constructor'
// rows check that names inherited from Object.prototype are not taken for entries.
test.each([
  ['HANDLE_TAKEN', 401, {}, 'Not signed in.'],
  ['AGG_INSUFFICIENT_FUNDS', 429, {}, /once fees are included/],
  ['HTTP_429', 429, {}, /^Too many requests/],
  ['RATE_LIMITED', 503, { reason: 'limiter_unavailable' }, /^Requests are temporarily/],
  ['CONTENT_NOT_ALLOWED', 400, { field: 'slug' }, /^That guild name/],
  ['CONTENT_NOT_ALLOWED', 400, { field: 'constructor' }, /^This has words/],
  ['constructor', 500, null, 'Something went wrong. Try again in a moment.'],
])('says what %s with status %s means', (code, status, body, expected) => {
  const text = userText(code, status, body);
  if (typeof expected === 'string') expect(text).toBe(expected);
  else expect(text).toMatch(expected);
});

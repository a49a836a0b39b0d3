/*
 * Checks, row by row, the wait that `readRetryDelay` gives for an error after a number of failures
 * in a row, or null where retrying is pointless.
 */
import { ApiError } from './apiError';
import { readRetryDelay } from './readRetry';

// The longer of step and hint wins: a 2,000 ms hint after three failures still gives 30,000. A
// hint of 900,001 is ignored, leaving the first step of 5,000, and nine failures run past the
// steps to 60,000.
test.each([
  ['a lost connection', new TypeError('Failed to fetch'), 1, 5_000],
  ['a time-out', new ApiError(0, 'REQUEST_TIMEOUT', ''), 2, 15_000],
  ['an outage that lasts', new ApiError(503, 'DOWN', ''), 9, 60_000],
  ['a limit with a hint', new ApiError(429, 'RATE_LIMITED', '', null, 90_000), 1, 90_000],
  ['a limit without one', new ApiError(429, 'RATE_LIMITED', ''), 1, 60_000],
  ['a market that does not exist', new ApiError(404, 'NOT_FOUND', ''), 1, null],
  ['a limit that ends sooner than our own step', { status: 429, retryAfterMs: 2_000 }, 3, 30_000],
  ['a hint beyond reason', { status: 503, retryAfterMs: 900_001 }, 1, 5_000],
  ['a hint in the details', { status: 503, details: { retryAfterMs: 70_000 } }, 1, 70_000],
  ['a call that the server does not know', { status: 501 }, 1, null],
  [
    'a phone that says it is offline',
    new Error('The Internet connection appears offline'),
    1,
    5_000,
  ],
  ['a mistake of our own', new Error('oops'), 1, null],
  ['a thrown text', 'network', 1, null],
])('after %s', (_, error, failures, delay) => {
  expect(readRetryDelay(error, failures)).toBe(delay);
});

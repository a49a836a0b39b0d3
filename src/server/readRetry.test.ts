import { ApiError } from './apiError';
import { readRetryDelay } from './readRetry';

test.each([
  ['a lost connection', new TypeError('Failed to fetch'), 1, 5_000],
  ['a time-out', new ApiError(0, 'REQUEST_TIMEOUT', ''), 2, 15_000],
  ['an outage that lasts', new ApiError(503, 'DOWN', ''), 9, 60_000],
  ['a limit with a hint', new ApiError(429, 'RATE_LIMITED', '', null, 90_000), 1, 90_000],
  ['a limit without one', new ApiError(429, 'RATE_LIMITED', ''), 1, 60_000],
  ['a market that does not exist', new ApiError(404, 'NOT_FOUND', ''), 1, null],
  ['a mistake of our own', new Error('oops'), 1, null],
])('after %s', (_, error, failures, delay) => {
  expect(readRetryDelay(error, failures)).toBe(delay);
});

/*
 * Turns a failure of unknown shape into a sentence for the screen and, for a rate limit, into a
 * waiting time. The sentence is picked from the most specific source to the least: an unavailable
 * limiter, a known code, a bare limit, the error's own message, then a general text. Both exports
 * take `unknown`, so callers can pass on whatever they caught.
 */
import { isRecord, own } from '../../lib/record';
import { isFigure } from '../../lib/shape';

const USUAL_WAIT_MS = 60_000;
const LONGEST_WAIT_MS = 3_600_000;

const TEXTS: Record<string, string> = {
  COINBASE_NOT_CONFIGURED:
    'Apple Pay deposits are currently unavailable. Please choose another method.',
  COINBASE_UNAVAILABLE: 'Coinbase is currently unavailable. Please try again later.',
  COINBASE_RATE_LIMITED:
    'Coinbase’s request or purchase limit was reached. Return to Add Funds to try a new checkout later, or choose another method.',
  COINBASE_REQUEST_REJECTED:
    'Coinbase could not prepare this checkout. Please try again or choose another method.',
  COINBASE_ORDER_UNCERTAIN:
    'We could not confirm checkout creation. Please contact support before starting another payment.',
  COINBASE_ORDER_STATUS_UNAVAILABLE:
    'We could not verify your saved payment status. Please check again later. Do not start another payment.',
  COINBASE_TEST_MODE_REQUIRED:
    'This test checkout is no longer available. Return to Add Funds to start again.',
  PAYMENT_PENDING: 'A previous payment is still active. Return to Add Funds to resume it.',
  WALLETS_NOT_FOUND: 'Your deposit wallet is still getting ready. Please try again.',
  SESSION_NOT_REPLACEABLE:
    'This checkout cannot be replaced while its payment status is unresolved. Return to Add Funds to check the original payment.',
};

/** How long a limited request has to wait; null when the failure is no limit. */
export function coinbaseRetryDelayMs(failure: unknown): number | null {
  // The status alone decides here; the code plays no part, so a limit with an unfamiliar code
  // still yields a wait.
  if (!isRecord(failure) || failure.status !== 429) return null;
  const { retryAfterMs } = failure;
  // Zero, negative or missing hints count as none and give the usual 60,000 ms. A real hint is
  // rounded up, so the wait is not cut short, and then capped: 1.5 becomes 2, and 7,200,000
  // becomes 3,600,000.
  const isHint = isFigure(retryAfterMs) && retryAfterMs > 0;
  return isHint ? Math.min(Math.ceil(retryAfterMs), LONGEST_WAIT_MS) : USUAL_WAIT_MS;
}

export const coinbaseLimiterUnavailable = (failure: unknown): boolean =>
  isRecord(failure) &&
  failure.status === 503 &&
  isRecord(failure.details) &&
  failure.details.reason === 'limiter_unavailable';

export function coinbaseErrorMessage(failure: unknown): string {
  // Has to precede the lookup by code: such a failure can also carry COINBASE_UNAVAILABLE, whose
  // text would otherwise win.
  if (coinbaseLimiterUnavailable(failure)) {
    return 'Checkout is temporarily unavailable. Please try again shortly. Your saved payment has not been replaced.';
  }
  const known = isRecord(failure) ? own(TEXTS, failure.code) : undefined;
  if (known) return known;
  if (coinbaseRetryDelayMs(failure) !== null) {
    return 'Checkout requests are temporarily limited. Please wait before trying again.';
  }
  // An empty message falls through to the general text as well, because `||` is used and not `??`.
  const message = failure instanceof Error ? failure.message : '';
  return message || 'Could not prepare Apple Pay. Please try again.';
}

import { fieldsOf } from '../lib/record';
import { retryHint } from '../server/readRetry';

/** Why no quote may be asked for, and for how long. */
export type QuoteHold = { kind: 'quotes' | 'provider' | 'general'; delayMs: number };

const RATE_LIMIT_MS = 60_000;
/** Limits that are not about quotes. */
const OTHER_BUCKETS = [
  'reads',
  'mobile_reads',
  'account_reads',
  'funding_reads',
  'execution',
  'push_recovery',
  'push_enable',
];

/** How long the server asks to wait. */
export const recoveryDelay = (failure: unknown): number | null => retryHint(failure) || null;

/** The server or the provider has had too many requests. */
export function isRateLimit(failure: unknown): boolean {
  const { status, code, details } = fieldsOf(failure);
  const isProvider =
    fieldsOf(details).reason === 'provider_rate_limited' || code === 'AGG_PROVIDER_UNAVAILABLE';
  return status === 429 || (status === 503 && isProvider);
}

/** Null for a failure that holds nothing back: a provider that is down counts only with a hint. */
export function quoteHoldOf(failure: unknown): QuoteHold | null {
  const { status, details } = fieldsOf(failure);
  const { bucket } = fieldsOf(details);
  const delayMs = recoveryDelay(failure);
  if (status === 429) {
    const isGeneral = OTHER_BUCKETS.some((other) => other === bucket);
    return { kind: isGeneral ? 'general' : 'quotes', delayMs: delayMs ?? RATE_LIMIT_MS };
  }
  return isRateLimit(failure) && delayMs !== null ? { kind: 'provider', delayMs } : null;
}

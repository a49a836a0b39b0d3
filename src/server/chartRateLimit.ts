/*
 * Measures how long reads must wait after a rate limit was met, and tells whose limit it was. A
 * deadline is kept in wall time and, where possible, in monotonic time too, and the monotonic one
 * decides whenever the limit has it and its clock can be read. Making, measuring and checking a
 * limit share one pair of clocks, which the caller hands in; the functions exported by name run on
 * the device's own.
 */
import { fieldsOf } from '../lib/record';
import { isFigure } from '../lib/shape';
import { monotonicNow } from '../platform/monotonic';
import { isRetryHint } from './failures';

/** Who holds reads back: the provider of market data the server, or the server this app. */
export type RateLimitSource = 'provider' | 'service';

export type ChartRateLimit = {
  source: RateLimitSource;
  retryAtMs: number;
  /** Holds when the phone's clock is set while the limit runs. */
  retryAtMonotonicMs?: number;
};

export type ReadClock = { now: () => number; monotonic: () => number };

export const deviceReadClock: ReadClock = { now: () => Date.now(), monotonic: monotonicNow };

const isTime = (value: unknown): value is number => isFigure(value) && value >= 0;

export function createRateLimits({ now, monotonic }: ReadClock) {
  function monotonicMs(): number | null {
    try {
      const at = monotonic();
      return isTime(at) ? at : null;
    } catch {
      return null;
    }
  }

  function remainingMs(limit: ChartRateLimit | null | undefined, wallMs = now()): number {
    // No limit, or a deadline that is no positive safe integer, leaves nothing to wait. A deadline
    // made from a fractional delay therefore counts as over at once.
    if (!limit || !Number.isSafeInteger(limit.retryAtMs) || limit.retryAtMs <= 0) return 0;
    const { retryAtMs, retryAtMonotonicMs: until } = limit;
    if (until !== undefined) {
      if (!isTime(until)) return 0;
      const at = monotonicMs();
      // A deadline of 5000 leaves 800 at 4200 and 0 at 6000, whatever the wall clock says.
      if (at !== null) return Math.max(0, until - at);
    }
    return Number.isFinite(wallMs) ? Math.max(0, retryAtMs - wallMs) : 0;
  }

  return {
    remainingMs,
    chartRateLimitDeadline(source: RateLimitSource, delayMs: number): ChartRateLimit {
      const at = monotonicMs();
      return {
        source,
        retryAtMs: now() + delayMs,
        ...(at !== null && { retryAtMonotonicMs: at + delayMs }),
      };
    },
    /** A copy of a remembered limit that is still to be waited out. */
    validChartRateLimit(limit: ChartRateLimit | null | undefined): ChartRateLimit | null {
      if (!limit || (limit.source !== 'provider' && limit.source !== 'service')) return null;
      const { source, retryAtMs, retryAtMonotonicMs } = limit;
      // Rounded up, so that 0.4 ms left is judged as 1.
      if (!isRetryHint(Math.ceil(remainingMs(limit)))) return null;
      return { source, retryAtMs, ...(retryAtMonotonicMs !== undefined && { retryAtMonotonicMs }) };
    },
  };
}

export const {
  remainingMs: chartRateLimitRemainingMs,
  chartRateLimitDeadline,
  validChartRateLimit,
} = createRateLimits(deviceReadClock);

/** Whose limit a failed read met, if any. */
export function chartRateLimitSource(failure: unknown): RateLimitSource | null {
  const { status, code, details } = fieldsOf(failure);
  const { reason, providerStatus } = fieldsOf(details);
  if (status === 429) return 'service';
  if (status !== 503) return null;
  // Must come before the provider's signs: a limiter that is out is no limit met, even with a
  // providerStatus of 429.
  if (code === 'RATE_LIMITED' && reason === 'limiter_unavailable') return null;
  const isProviders =
    reason === 'provider_rate_limited' ||
    code === 'AGG_PROVIDER_UNAVAILABLE' ||
    providerStatus === 429;
  return isProviders ? 'provider' : null;
}

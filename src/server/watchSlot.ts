/*
 * Defines the state kept for one watched target and turns a list of such slots into the updates
 * passed to onChange. A slot starts from newSlot, with a known value or null; changeOf then builds
 * the plain update and chartChangeOf extends it with chart details. Each list in an update has one
 * entry per slot, in slot order, so the slots must stand in the order of the targets. These
 * functions only read the slots: they start no reads and set no timers.
 */
import type { ChartRateLimit } from './chartRateLimit';
import type { Provenance, ServerProvenance } from './observation';

/** A reply that the server marks as an old copy. */
export type StaleInfo = { observedAtMs: number; reason?: string; retryAfterMs?: number };

export type ChartRecovery<Value> = {
  slowAfterMs: number;
  stale: (value: Value) => StaleInfo | null | undefined;
  observedAt?: (value: Value) => number | null | undefined;
  /** The clock by which values were observed. */
  now?: () => number;
};

type RefreshState = 'complete' | 'partial' | 'failed';
type ReadStatus = 'complete' | 'stale' | 'partial' | 'failed' | 'loading';

/** One entry for each target, in their order. */
export type MarketWatchUpdate<Value> = {
  values: (Value | null)[];
  /**
   * True as soon as one target has failed, even if that target still holds an earlier value.
   */
  unavailable: boolean;
  pending: boolean;
};

export type ChartWatchUpdate<Value> = MarketWatchUpdate<Value> & {
  /** Only what is being read has changed, and no value. */
  activityOnly?: true;
  retrieving: boolean[];
  recoveryPending: boolean[];
  rateLimits: (ChartRateLimit | null)[];
  slow: boolean[];
  expired: boolean[];
  refreshState: (RefreshState | null)[];
  status: ReadStatus[];
  observedAtMs: (number | null)[];
  serverProvenance: (ServerProvenance | null)[];
};

type Given<T> = readonly (T | null | undefined)[];

export type MarketWatchOptions<Value> = {
  targets: readonly string[];
  load: (target: string, signal: AbortSignal) => Promise<Value>;
  /** Left out: a target is read until it succeeds, and then left alone. */
  pollMs?: number;
  initialValues?: Given<Value>;
  initialServerProvenance?: Given<ServerProvenance>;
  initialRateLimits?: Given<ChartRateLimit>;
  emptyRetry?: { isEmpty: (value: Value) => boolean; delayMs?: number };
} & (
  | { chartRecovery?: undefined; onChange: (update: MarketWatchUpdate<Value>) => void }
  | { chartRecovery: ChartRecovery<Value>; onChange: (update: ChartWatchUpdate<Value>) => void }
);

type Timer = ReturnType<typeof setTimeout>;

export type WatchSlot<Value> = {
  target: string;
  value: Value | null;
  failed: boolean;
  delayed: boolean;
  expired: boolean;
  refreshState: RefreshState | null;
  /** To be read again as soon as the connection is back. */
  awaitsReturn: boolean;
  failures: number;
  warmingRetries: number;
  provenance: Provenance;
  emptyRetried: boolean;
  recoveryPending: boolean;
  rateLimit: ChartRateLimit | null;
  slow: boolean;
  slowAnnounced: boolean;
  /**
   * Not null while a read is running; chartChangeOf reports exactly this as retrieving.
   */
  reading: AbortController | null;
  timer?: Timer;
  expiryTimer?: Timer;
  slowTimer?: Timer;
};

/**
 * With a null value the slot reports 'loading', and with a given value 'complete' at once. Each
 * call makes its own provenance object, so slots never share one.
 */
export const newSlot = <Value>(target: string, value: Value | null): WatchSlot<Value> => ({
  target,
  value,
  failed: false,
  delayed: false,
  expired: false,
  refreshState: null,
  awaitsReturn: false,
  failures: 0,
  warmingRetries: 0,
  provenance: { last: null, server: null },
  emptyRetried: false,
  recoveryPending: false,
  rateLimit: null,
  slow: false,
  slowAnnounced: false,
  reading: null,
});

/**
 * A value outweighs a failure: a failed slot that still holds a value is 'stale' or 'complete',
 * depending on delayed alone. Without a value, 'loading' means only that no failure is recorded;
 * it doesn't prove that a read is running.
 */
function statusOf({ value, delayed, failed, refreshState }: WatchSlot<unknown>): ReadStatus {
  if (value !== null) return delayed ? 'stale' : 'complete';
  if (!failed) return 'loading';
  return refreshState === 'partial' ? 'partial' : 'failed';
}

/**
 * Values are compared with null, so 0 or an empty string counts as present. For one slot with a
 * value, one failed without a value and one still waiting, both unavailable and pending are true.
 */
export const changeOf = <Value>(slots: readonly WatchSlot<Value>[]): MarketWatchUpdate<Value> => ({
  values: slots.map(({ value }) => value),
  unavailable: slots.some(({ failed }) => failed),
  pending: slots.some(({ value, failed }) => value === null && !failed),
});

/**
 * The rate limit and server provenance are copied one level deep, so replacing a field in an
 * update leaves the slot as it was.
 */
export const chartChangeOf = <Value>(
  slots: readonly WatchSlot<Value>[],
): ChartWatchUpdate<Value> => ({
  ...changeOf(slots),
  retrieving: slots.map(({ reading }) => reading !== null),
  recoveryPending: slots.map(({ recoveryPending }) => recoveryPending),
  rateLimits: slots.map(({ rateLimit }) => rateLimit && { ...rateLimit }),
  slow: slots.map(({ slow }) => slow),
  expired: slots.map(({ expired }) => expired),
  refreshState: slots.map(({ refreshState }) => refreshState),
  status: slots.map(statusOf),
  observedAtMs: slots.map(({ provenance }) => provenance.last?.atMs ?? null),
  serverProvenance: slots.map(({ provenance: { server } }) => server && { ...server }),
});

/*
 * Follows the prices of one round by reading them again and again, where the outcome of each read
 * sets the wait before the next. `read` is the loop: it hands a reply to `waitAfter` or an error
 * to `waitAfterFailure` and schedules itself, and a wait of null ends it. Accepted tapes are
 * merged into what is held, kept in a cache that watches share, and handed out as copies. The
 * caller must call the returned function to end the timers, the pending read and the listening for
 * the connection.
 */
import { sleep } from '../lib/abort';
import { createBoundedCache } from '../lib/boundedCache';
import { LONGEST_TIMER_MS } from '../lib/longestTimer';
import { fieldsOf } from '../lib/record';
import { someTimeWithin } from '../lib/someTimeWithin';
import {
  type ChartRateLimit,
  chartRateLimitDeadline,
  chartRateLimitRemainingMs,
  chartRateLimitSource,
  validChartRateLimit,
} from '../server/chartRateLimit';
import { onConnectionBack } from '../server/connection';
import { getCryptoBucket } from '../server/endpoints/markets';
import { endsWithReturn, readRetryDelay, retryHint } from '../server/readRetry';
import { serverNow } from '../server/serverClock';
import { type CryptoBucket, type CryptoBucketWindow, cryptoBucketOf } from './cryptoBucket';
import { mergeBucket } from './mergeBucket';

/**
 * Any finite interval that is asked for is brought within these two: 500 becomes 2,000 and 60,000
 * becomes 20,000.
 */
const FASTEST_MS = 2_000;
const SLOWEST_MS = 20_000;

/** The first prices of a round come late; for so long they are asked for at every turn. */
const YOUNG_MS = 15_000;
/**
 * Enough for reads at 0, 2, and so on up to 14 seconds, which fills the young time.
 */
const MOST_YOUNG_READS = 8;

const LONGEST_EMPTY_WAIT_MS = 60_000;
/**
 * Counts reads in a row that brought nothing new to go on, failures included. It ends the watch
 * only once the round is over.
 */
const MOST_EMPTY_READS = 6;
const REFUSED_WAIT_MS = 120_000;
const LIMITED_WAIT_MS = 60_000;

/** Shared by all who show a round, so that the next screen draws at once. */
const tapes = createBoundedCache<string, { tape: CryptoBucket; savedAt: number }>({ max: 8 });
/**
 * A quarter of an hour, counted from the last time the tape was saved.
 */
const KEPT_MS = 900_000;

const LONGEST_SCOPE = 2048;

/** The scope names the person who is signed in; without one nothing is shared. */
function tapeKey(scope: string, window: CryptoBucketWindow): string | null {
  // Without a key, `retained` finds nothing and `retain` keeps nothing, so the watch still works
  // but shares no prices.
  if (!scope || scope.length > LONGEST_SCOPE) return null;
  const { conditionId, symbol, variant, startMs, endMs } = window;
  return JSON.stringify([scope, conditionId.toLowerCase(), symbol, variant, startMs, endMs]);
}

function retained(scope: string, window: CryptoBucketWindow, now: number): CryptoBucket | null {
  const key = tapeKey(scope, window);
  const kept = key ? tapes.get(key) : undefined;
  // The kept tape goes through the same check as a reply from the server, against the window that
  // is asked for now.
  return kept && now - kept.savedAt <= KEPT_MS ? cryptoBucketOf(kept.tape, window, now) : null;
}

function retain(scope: string, tape: CryptoBucket, savedAt: number): void {
  const key = tapeKey(scope, tape);
  if (key) tapes.set(key, { tape, savedAt });
}

/** Whoever is given a tape may do with it as they like. */
const copyOf = ({ points, provisionalAtMs, ...tape }: CryptoBucket): CryptoBucket => ({
  ...tape,
  points: points.map((point) => ({ ...point })),
  ...(provisionalAtMs && { provisionalAtMs: [...provisionalAtMs] }),
});

export const retainedCryptoBucket = (
  window: CryptoBucketWindow,
  scope: string,
): CryptoBucket | null => retained(scope, window, serverNow());

export async function preloadCryptoBucket(
  window: CryptoBucketWindow,
  scope: string,
  signal: AbortSignal,
): Promise<void> {
  const { symbol, startMs, variant, conditionId } = window;
  const reply = await getCryptoBucket(symbol, startMs, variant, conditionId, { signal });
  const now = serverNow();
  const bucket = cryptoBucketOf(reply, window, now);
  // A caller that gave up during the read leaves no trace in the cache. The tape replaces the one
  // kept under its key; it isn't merged as in `waitAfter`.
  if (bucket && !signal.aborted) retain(scope, bucket, now);
}

type Timer = ReturnType<typeof setTimeout>;

export type BucketWatchOptions = {
  window: CryptoBucketWindow;
  cacheScope: string;
  pollIntervalMs?: number;
  /** How long a round that has begun may be without a price before it counts as slow. */
  slowAfterMs?: number;
  /** Met by an earlier watch, and still to be waited out. */
  initialRateLimit?: ChartRateLimit | null;
  now?: () => number;
  load?: typeof getCryptoBucket;
  schedule?: (run: () => void, ms: number) => Timer;
  cancel?: (timer: Timer | undefined) => void;
  isCurrent?: () => boolean;
  /** Rounds begin for everybody at once; untold, this watch is the first to read. */
  chance?: () => number;
  onChange: (bucket: CryptoBucket) => void;
  onActivity?: (loading: boolean, slow: boolean, rateLimit: ChartRateLimit | null) => void;
};

/** Reads a round's prices until the round is over and told whole. */
export function watchCryptoBucket({
  window,
  cacheScope,
  pollIntervalMs = SLOWEST_MS,
  slowAfterMs = 0,
  initialRateLimit,
  now = serverNow,
  load = getCryptoBucket,
  schedule = setTimeout,
  cancel = clearTimeout,
  isCurrent = () => true,
  chance = () => 0,
  onChange,
  onActivity,
}: BucketWatchOptions): () => void {
  const { conditionId, symbol, variant, startMs, endMs } = window;
  const pollMs = Number.isFinite(pollIntervalMs)
    ? Math.min(SLOWEST_MS, Math.max(FASTEST_MS, pollIntervalMs))
    : SLOWEST_MS;
  const tellsSlow = Number.isFinite(slowAfterMs) && slowAfterMs > 0;
  const reading = new AbortController();
  // Changes only by merging, and its `marketId` decides which later replies are accepted.
  let held = retained(cacheScope, window, now());
  let limit = validChartRateLimit(initialRateLimit);
  let isReading = false;
  let awaitsReturn = false;
  let emptyReads = 0;
  let youngReads = 0;
  let isSlow = false;
  let wasSlow = false;
  let readTimer: Timer | undefined;
  let slowTimer: Timer | undefined;

  // Asked again after every wait, because the watch may have been stopped or overtaken meanwhile.
  const isWanted = () => !reading.signal.aborted && isCurrent();
  const report = () => {
    if (!isWanted()) return;
    try {
      onActivity?.(isReading, isSlow, limit);
    } catch {
      // Whoever shows the reading must not end it.
    }
  };
  const hasPoints = () => held !== null && held.points.length > 0;

  function endSlowness(): void {
    cancel(slowTimer);
    slowTimer = undefined;
    isSlow = false;
  }

  function watchForSlowness(): void {
    // One timer runs across several reads, so the time counts from the first read after the round
    // began and not from the latest. `wasSlow` lets slowness be told once in a watch.
    if (!tellsSlow || slowTimer || wasSlow || hasPoints() || now() < startMs) return;
    slowTimer = schedule(() => {
      slowTimer = undefined;
      if (hasPoints()) return;
      isSlow = true;
      wasSlow = true;
      report();
    }, slowAfterMs);
  }

  /** Null: the round is over, and waiting longer is no use. */
  function waitAfterEmpty(): number | null {
    // The waits grow as 20, 40, 60, 60 and 60 seconds. While the round runs, reading goes on at
    // 60; from its end on, a sixth empty read gives null.
    emptyReads += 1;
    if (emptyReads < MOST_EMPTY_READS || now() < endMs) {
      return Math.min(LONGEST_EMPTY_WAIT_MS, SLOWEST_MS * emptyReads);
    }
    endSlowness();
    return null;
  }

  function waitAfter(reply: unknown): number | null {
    const at = now();
    // Reads `held` at the moment of the call, so after the shared tape is merged in, the reply is
    // measured against the result.
    const isOurs = (bucket: CryptoBucket) => !held || bucket.marketId === held.marketId;
    const told = cryptoBucketOf(reply, window, at);
    // Another watch of the same round may have saved more since this one last read. Merging it
    // first keeps the save below from losing those points.
    const shared = retained(cacheScope, window, at);
    if (shared && isOurs(shared)) held = mergeBucket(held, shared);
    // A reply that doesn't fit the window, or comes from another market, changes nothing and
    // counts as empty.
    if (!told || !isOurs(told)) return waitAfterEmpty();

    const tape = mergeBucket(held, told);
    held = tape;
    retain(cacheScope, tape, at);
    if (hasPoints()) endSlowness();
    onChange(copyOf(tape));
    // Being marked as completed isn't enough: both prices and a point exactly at the end must be
    // there, or reading goes on.
    const hasEnd = tape.points.at(-1)?.atMs === endMs;
    if (tape.completed && tape.openPrice && tape.closePrice && hasEnd) return null;
    // Sleeps until the start. A wait beyond the longest timer is cut short, and the read after it
    // works out the rest. Early reads don't count as empty ones.
    if (at < startMs) {
      emptyReads = 0;
      return Math.min(LONGEST_TIMER_MS, startMs - at);
    }
    // Applies to watches at the fastest pace, and not to hourly rounds. These reads leave
    // `emptyReads` alone, so the slower waits afterwards still begin at 20 seconds.
    const isYoung = variant !== '1h' && pollMs === FASTEST_MS && at < startMs + YOUNG_MS;
    if (isYoung && !hasPoints() && youngReads < MOST_YOUNG_READS) {
      youngReads += 1;
      return pollMs;
    }
    // After the end even a reply with points counts as empty, since its ending is still missing.
    // That bounds how long a round that is never completed is read.
    if (told.points.length === 0 || at >= endMs) return waitAfterEmpty();
    emptyReads = 0;
    return pollMs;
  }

  function waitAfterFailure(failure: unknown): number | null {
    // Refused means that the server answered with a status for which no retry is due. A lost
    // connection has no status and so takes the growing waits.
    const { status } = fieldsOf(failure);
    const isRefused = Boolean(status) && readRetryDelay(failure, 1) === null;
    if (isRefused) endSlowness();
    // No timer follows here. After a 401 the loop can still be started again by the connection's
    // return, if `endsWithReturn` says so.
    if (status === 401 || (isRefused && now() >= endMs)) return null;
    const emptyWait = waitAfterEmpty();
    if (emptyWait === null) return null;
    // The longest demand wins. A first 429 without a hint gives 20 seconds from the empty count
    // and 60 from the limit, so the wait is 60.
    const asked = Math.max(retryHint(failure), status === 429 ? LIMITED_WAIT_MS : 0);
    const wait = Math.max(isRefused ? REFUSED_WAIT_MS : emptyWait, asked);
    const source = chartRateLimitSource(failure);
    limit = source && chartRateLimitDeadline(source, wait);
    return wait;
  }

  /** Phones that begin a round in step would go on in step, turn after turn. */
  async function loadInTurn(): Promise<unknown> {
    // Delays the read that falls in the first two seconds of a round. The shift then carries over,
    // as each later wait is counted from the end of the read before.
    const sinceStart = now() - startMs;
    const isBeginning = sinceStart >= 0 && sinceStart < FASTEST_MS;
    const wait = isBeginning ? someTimeWithin(FASTEST_MS, chance) : 0;
    if (wait > 0) await sleep(wait, reading.signal);
    return load(symbol, startMs, variant, conditionId, {
      signal: reading.signal,
      // Time may have passed since `read` looked. If this error comes back through `load`, `read`
      // drops it, because the watch is no longer wanted.
      beforeDispatch() {
        if (!isWanted()) throw new Error('Crypto window read is no longer current');
      },
    });
  }

  async function read(): Promise<void> {
    if (!isWanted()) return;
    // The connection's return can start a read while a timer is still pending. Left alone, that
    // timer would start a second loop beside this one.
    cancel(readTimer);
    limit = null;
    // Cleared before loading, so that another return of the connection during this read doesn't
    // start one more.
    awaitsReturn = false;
    isReading = true;
    watchForSlowness();
    report();
    let wait: number | null;
    try {
      const reply = await loadInTurn();
      if (!isWanted()) return;
      wait = waitAfter(reply);
    } catch (failure) {
      // Stopping the watch aborts its read, and the error from that must neither be reported nor
      // schedule anything.
      if (!isWanted()) return;
      wait = waitAfterFailure(failure);
      awaitsReturn = endsWithReturn(failure);
    }
    isReading = false;
    if (wait !== null) readTimer = schedule(() => void read(), wait);
    report();
  }

  // Runs before the watch has returned its stop function, so `onChange` must not count on having
  // it yet. A kept tape doesn't replace the first read, even when it is whole.
  if (held && isWanted()) onChange(copyOf(held));
  // The first read waits out the earlier limit, which is reported meanwhile; `read` clears it when
  // it begins.
  if (limit) {
    readTimer = schedule(() => void read(), chartRateLimitRemainingMs(limit));
    report();
  } else {
    void read();
  }
  const stopWaiting = onConnectionBack(() => awaitsReturn && void read());
  return () => {
    stopWaiting();
    reading.abort();
    cancel(readTimer);
    cancel(slowTimer);
  };
}

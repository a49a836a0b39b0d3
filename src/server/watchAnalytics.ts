/*
 * Keeps a set of targets read and tells a listener when something about them changes. Each target
 * has a slot that goes from run through read to take or fail, which update it, publish and plan
 * the next read where one is due. A set timer means that a read is planned and a set reading that
 * one is under way, and several decisions rest on these two. With chart rules, values also have an
 * age after which they are withdrawn, and updates carry details of retries and limits.
 */
import { fieldsOf, isRecord } from '../lib/record';
import {
  chartRateLimitSource,
  createRateLimits,
  deviceReadClock,
  type RateLimitSource,
  type ReadClock,
} from './chartRateLimit';
import { onConnectionBack } from './connection';
import { isRetryHint } from './failures';
import {
  mayFollow,
  type Observation,
  provenanceAfter,
  rememberedProvenance,
  sourceOf,
} from './observation';
import { endsWithReturn, readRetryDelay, retryHint, retryStep } from './readRetry';
import {
  changeOf,
  chartChangeOf,
  type MarketWatchOptions,
  newSlot,
  type StaleInfo,
  type WatchSlot,
} from './watchSlot';

export const EMPTY_RETRY_MS = 3_000;
export const HISTORY_SLOW_AFTER_MS = 5_000;
const WARMING_MS = 1_000;
const MOST_WARMING_RETRIES = 2;

/**
 * Warming is the narrower case: such a failure also counts as partial, but partial alone gets no
 * quick retry.
 */
function factsOf(failure: unknown) {
  const { status, code, details } = fieldsOf(failure);
  const detail = fieldsOf(details);
  const isWarming = status === 503 && code === 'AGG_CHART_EMPTY' && detail.reason === 'warming';
  const isPartial = isWarming || code === 'AGG_HISTORY_PARTIAL' || detail.status === 'partial';
  return { isWarming, isPartial };
}

/** Reads every target, and keeps reading them, until the function it gives is called. */
export function createMarketWatcher(clock: ReadClock) {
  const limits = createRateLimits(clock);

  return function watchMarketAnalytics<Value>(options: MarketWatchOptions<Value>): () => void {
    const { chartRecovery: chart, emptyRetry, pollMs = 0 } = options;
    const slots = options.targets.map((target, at) =>
      newSlot(target, options.initialValues?.[at] ?? null),
    );
    let stopped = false;
    // While the watch is being set up, updates are only remembered as flags; afterwards at most
    // one of each kind is sent, built from the slots as they are then.
    let heldBack: { full: boolean; activity: boolean } | null = { full: false, activity: false };

    // Timers are set by the device time, while observation times are judged by recoveryMs, which
    // may come from the chart's own clock.
    const clocks = () => {
      const deviceMs = clock.now();
      return { deviceMs, recoveryMs: chart?.now?.() ?? deviceMs };
    };
    const isEmpty = (value: Value) => emptyRetry?.isEmpty(value) === true;
    const isUsable = ({ value }: WatchSlot<Value>) => value !== null && !isEmpty(value);

    function publish(activityOnly = false): void {
      if (stopped) return;
      if (heldBack) {
        heldBack[activityOnly ? 'activity' : 'full'] = true;
        return;
      }
      if (!options.chartRecovery) options.onChange(changeOf(slots));
      else options.onChange({ ...chartChangeOf(slots), ...(activityOnly && { activityOnly }) });
    }

    const publishActivity = () => {
      if (chart) publish(true);
    };

    // Replaces a read that is already planned. The limit is set together with the timer, and a
    // null source clears it, so slot.rateLimit belongs to the current wait.
    function schedule(slot: WatchSlot<Value>, delayMs: number, source: RateLimitSource | null) {
      clearTimeout(slot.timer);
      slot.rateLimit = source && limits.chartRateLimitDeadline(source, delayMs);
      slot.timer = setTimeout(() => run(slot), delayMs);
    }

    // A slot that is being read is not read a second time. What described the wait is cleared,
    // while value and failure state stay until the outcome is known.
    function run(slot: WatchSlot<Value>): void {
      if (stopped || slot.reading) return;
      clearTimeout(slot.timer);
      slot.timer = undefined;
      slot.rateLimit = null;
      slot.awaitsReturn = false;
      slot.recoveryPending = false;
      const reading = new AbortController();
      slot.reading = reading;
      watchForSlowness(slot);
      publishActivity();
      void read(slot, reading);
    }

    async function read(slot: WatchSlot<Value>, reading: AbortController): Promise<void> {
      // Puts the load off until the current code has finished, so a watch that is stopped right
      // away loads nothing.
      await null;
      if (stopped) return;
      let outcome: { value: Value } | { failure: unknown };
      try {
        outcome = { value: await options.load(slot.target, reading.signal) };
      } catch (failure) {
        outcome = { failure };
      }
      if (stopped) return;
      // Cleared before take or fail, since run and the empty retry pass over a slot that is still
      // reading.
      slot.reading = null;
      if ('value' in outcome) take(slot, outcome.value);
      else fail(slot, outcome.failure);
    }

    function watchForSlowness(slot: WatchSlot<Value>): void {
      const afterMs = chart?.slowAfterMs ?? 0;
      if (!(Number.isFinite(afterMs) && afterMs > 0)) return;
      // A running timer is kept across retries, so slowness counts from the first attempt, and
      // slowAnnounced limits it to one announcement per slot.
      if (slot.slowTimer !== undefined || slot.slowAnnounced || isUsable(slot)) return;
      const isSettledEmpty =
        slot.value !== null && slot.emptyRetried && !slot.failed && !slot.delayed;
      if (isSettledEmpty) return;
      slot.slowTimer = setTimeout(() => {
        slot.slowTimer = undefined;
        if (isUsable(slot)) return;
        slot.slow = true;
        slot.slowAnnounced = true;
        publishActivity();
      }, afterMs);
    }

    function endSlowness(slot: WatchSlot<Value>): void {
      clearTimeout(slot.slowTimer);
      slot.slowTimer = undefined;
      slot.slow = false;
    }

    function observe(value: Value, stale: StaleInfo | null): Observation {
      // The time of a stale reply comes first, then the value's own, then the present.
      const atMs = stale?.observedAtMs ?? chart?.observedAt?.(value) ?? clocks().recoveryMs;
      return { atMs, source: sourceOf(value) };
    }

    const staleInfo = (value: Value) => chart?.stale(value) ?? null;

    function take(slot: WatchSlot<Value>, value: Value) {
      const stale = staleInfo(value);
      const observed = observe(value, stale);
      // A refused reply is handled as a failed read: the old value stays, and a wait asked for by
      // the server is passed on.
      if (chart && !mayFollow(slot.provenance, observed, clocks().recoveryMs)) {
        const { retryAfterMs } = stale ?? {};
        return fail(slot, { status: 502, code: 'INVALID_HISTORY_PROVENANCE', retryAfterMs });
      }
      slot.value = value;
      if (isUsable(slot) || (!stale && slot.emptyRetried)) endSlowness(slot);
      slot.failed = false;
      slot.expired = false;
      slot.delayed = stale !== null;
      slot.recoveryPending = stale !== null;
      if (stale) {
        // Stale replies move the retry step on just as failures do, until a fresh one sets it back
        // to 0.
        slot.failures += 1;
        const isPartial = isRecord(value) && value.refreshState === 'partial';
        slot.refreshState = isPartial ? 'partial' : 'failed';
      } else {
        slot.failures = 0;
        slot.warmingRetries = 0;
        slot.refreshState = 'complete';
      }
      const hint = isRetryHint(stale?.retryAfterMs) ? stale.retryAfterMs : 0;
      const staleDelay = Math.max(retryStep(slot.failures), hint);
      // The limit and the age are settled before publishing, so the update already shows them.
      if (stale?.reason === 'provider_rate_limited') schedule(slot, staleDelay, 'provider');
      if (chart) armAge(slot, observed);
      publish();
      retrySettledEmpties();
      // The limit above or the empty retry may have planned a read that a poll must not overwrite,
      // and onChange may have stopped the watch.
      if (stopped || slot.timer !== undefined) return;
      if (stale) schedule(slot, staleDelay, null);
      else if (pollMs > 0) schedule(slot, pollMs, null);
    }

    function fail(slot: WatchSlot<Value>, failure: unknown): void {
      const { isWarming, isPartial } = factsOf(failure);
      slot.failed = true;
      slot.awaitsReturn = endsWithReturn(failure);
      slot.delayed = slot.value !== null;
      slot.refreshState = isPartial ? 'partial' : 'failed';
      let delay: number | null;
      // The first two warming answers wait 1 second each, unless the server asks for longer, and
      // leave failures alone, so the ordinary steps begin after them.
      if (chart && isWarming && slot.warmingRetries < MOST_WARMING_RETRIES) {
        slot.warmingRetries += 1;
        delay = Math.max(WARMING_MS, retryHint(failure));
      } else {
        slot.failures += 1;
        delay = readRetryDelay(failure, slot.failures);
      }
      // Without a delay no further read is planned; only a returning connection can start one, if
      // awaitsReturn is set.
      if (delay === null) endSlowness(slot);
      else {
        slot.recoveryPending = true;
        schedule(slot, delay, chartRateLimitSource(failure));
      }
      publish();
      retrySettledEmpties();
    }

    function armAge(slot: WatchSlot<Value>, observed: Observation): void {
      const at = clocks();
      const { untilMs, ...provenance } = provenanceAfter(slot.provenance, observed, at);
      slot.provenance = provenance;
      // The timer of an earlier value must not withdraw this one.
      clearTimeout(slot.expiryTimer);
      const withdraw = () => {
        slot.value = null;
        slot.failed = true;
        slot.expired = true;
        publish();
      };
      if (untilMs <= at.deviceMs) withdraw();
      else slot.expiryTimer = setTimeout(withdraw, untilMs - at.deviceMs);
    }

    /** A chart without points may only be late: once the others have theirs, it is read once more. */
    function retrySettledEmpties(): void {
      if (!emptyRetry || stopped) return;
      // Goes on when every target has a value or has failed, or as soon as one has something to
      // show.
      const isSettled = slots.every(({ value, failed }) => value !== null || failed);
      if (!isSettled && !slots.some(isUsable)) return;
      const due = slots.filter((slot) => {
        const { value, failed, rateLimit, emptyRetried, reading, timer, recoveryPending } = slot;
        if (value === null || !isEmpty(value) || failed || rateLimit || emptyRetried) return false;
        // A poll may come sooner than planned, a retry may not.
        const waitsForPoll = pollMs > 0 && !recoveryPending;
        return !reading && (timer === undefined || waitsForPoll);
      });
      for (const slot of due) {
        // Nothing here sets this back, so a target that stays empty is not read again and again
        // for this reason.
        slot.emptyRetried = true;
        slot.recoveryPending = true;
        schedule(slot, emptyRetry.delayMs ?? EMPTY_RETRY_MS, null);
      }
      if (due.length > 0) publishActivity();
    }

    function startFrom(slot: WatchSlot<Value>, at: number): void {
      if (chart) {
        const given = options.initialServerProvenance?.[at];
        // The remembered observation must be in place before the initial value is compared with
        // it.
        slot.provenance.server = rememberedProvenance(given, clocks());
        if (slot.value !== null) startFromValue(slot, slot.value);
      }
      const limit = limits.validChartRateLimit(options.initialRateLimits?.[at]);
      if (!limit) return;
      slot.rateLimit = limit;
      slot.recoveryPending = true;
      // Set directly, since schedule would work out a new deadline and the given one is to be
      // kept. The timer also keeps the first round of reads from starting this slot.
      slot.timer = setTimeout(() => run(slot), limits.remainingMs(limit));
      publish(true);
    }

    function startFromValue(slot: WatchSlot<Value>, value: Value): void {
      const stale = staleInfo(value);
      const observed = observe(value, stale);
      if (mayFollow(slot.provenance, observed, clocks().recoveryMs)) {
        slot.delayed = stale !== null;
        armAge(slot, observed);
        return;
      }
      // The refused value is dropped, yet the slot is read at once unless a rate limit holds it
      // back.
      slot.value = null;
      slot.failed = true;
      slot.refreshState = 'failed';
      publish();
    }

    slots.forEach(startFrom);
    const { full, activity } = heldBack;
    heldBack = null;
    if (full) publish();
    if (activity) publish(true);
    for (const slot of slots) if (slot.timer === undefined) run(slot);

    const stopWaiting = onConnectionBack(() => {
      // The slot may still be waiting for its retry; run clears that timer, so the two do not both
      // lead to a read.
      for (const slot of slots) if (slot.awaitsReturn) run(slot);
    });
    return () => {
      // Set first, so nothing that the aborts below set off can publish or plan a read.
      stopped = true;
      stopWaiting();
      for (const { timer, expiryTimer, slowTimer, reading } of slots) {
        for (const each of [timer, expiryTimer, slowTimer]) clearTimeout(each);
        reading?.abort();
      }
    };
  };
}

export const watchMarketAnalytics = createMarketWatcher(deviceReadClock);

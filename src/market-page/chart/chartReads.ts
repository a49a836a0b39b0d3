/*
 * Holds the read state of charts so that it outlasts the screens that show them. A chart is found
 * by its scope and arguments; following it starts a watch seeded with the values, provenance and
 * limits kept so far, and each update of the watch is turned into one state that listeners are
 * told of when it has changed. Limits are kept apart from the charts, by scope and target, so a
 * change of range does not get round them. The function that following returns ends the watch but
 * leaves the values for the next visit.
 */
import { createBoundedCache } from '../../lib/boundedCache';
import { createListeners } from '../../lib/listeners';
import { sameValue } from '../../lib/sameValue';
import {
  type ChartRateLimit,
  chartRateLimitRemainingMs,
  deviceReadClock,
} from '../../server/chartRateLimit';
import { CHART_STALE_MAX_AGE_MS } from '../../server/observation';
import { serverNow } from '../../server/serverClock';
import { createMarketWatcher, HISTORY_SLOW_AFTER_MS } from '../../server/watchAnalytics';
import type { ChartWatchUpdate } from '../../server/watchSlot';

const POLL_MS = 30_000;
/**
 * From this age on, a remembered value is handed to the next watch marked as stale.
 */
const DELAYED_AFTER_MS = 30_000;
const MOST_CHARTS = 16;
const MOST_LIMITS = 200;

type Reply = {
  points: readonly unknown[];
  observedAtMs: number;
  stale?: boolean;
  staleReason?: string;
  retryAfterMs?: number;
};

export type ChartFeedback = {
  /** The chart that is held back. */
  scope: string;
  rateLimit: ChartRateLimit;
  /** The limit has been waited out for one line at least. */
  retrieving: boolean;
};

export type ChartReadsState<Value> = {
  /** One for each target, in their order. */
  values: readonly (Value | null)[];
  unavailable: boolean;
  pending: boolean;
  refreshing: boolean;
  delayed: boolean;
  slow: boolean;
  /** The targets that are on their way and not held back by a limit. */
  awaited: readonly boolean[];
  feedback: ChartFeedback | null;
};

type Wanted = { range: string; targets: readonly string[] };

type Setup<Args, Value> = {
  load: (target: string, range: string, signal: AbortSignal) => Promise<Value>;
  /** For the lines that developers read. */
  report: (args: Args, update: ChartWatchUpdate<Value>) => void;
  clock?: typeof deviceReadClock;
  serverTime?: () => number;
};

/**
 * Passes on a limit that still has time left, and null for one that has run out or is missing.
 */
export const retainedChartRateLimit = (
  limit: ChartRateLimit | null | undefined,
): ChartRateLimit | null => (limit && chartRateLimitRemainingMs(limit) > 0 ? limit : null);

/**
 * The limit with the least time left wins, and of two equal ones the earlier in the list. Gaps are
 * skipped; with no limits the result is null.
 */
export function nextChartRateLimit(
  limits: readonly (ChartRateLimit | null | undefined)[],
): ChartRateLimit | null {
  const left = (limit: ChartRateLimit) => chartRateLimitRemainingMs(limit);
  return limits.reduce<ChartRateLimit | null>(
    (next, limit) => (limit && (!next || left(limit) < left(next)) ? limit : next),
    null,
  );
}

export function rateLimitFeedback(
  previous: ChartFeedback | null,
  scope: string,
  limits: readonly (ChartRateLimit | null | undefined)[],
  retrieving: boolean,
): ChartFeedback | null {
  const rateLimit = nextChartRateLimit(limits);
  if (rateLimit) return { scope, rateLimit, retrieving };
  // Once the limit is gone, the earlier feedback stays for as long as a read of the same chart is
  // running, so the message does not vanish before the retry has ended.
  return retrieving && previous?.scope === scope ? { ...previous, retrieving: true } : null;
}

/**
 * Takes whole seconds: 65 gives "1m 5s", 120 gives "2m" and 7 gives "7s".
 */
function timeText(seconds: number): string {
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60];
  if (minutes === 0) return `${rest}s`;
  return rest > 0 ? `${minutes}m ${rest}s` : `${minutes}m`;
}

export function chartRateLimitLabel({ rateLimit, retrieving }: ChartFeedback, now: number): string {
  // Rounded up, so 200 ms still reads as 1s and zero is reached only when no time is left.
  const seconds = Math.ceil(chartRateLimitRemainingMs(rateLimit, now) / 1000);
  if (seconds === 0 && retrieving) return 'Retrying price history…';
  const lead =
    rateLimit.source === 'provider'
      ? 'Market data provider is limiting updates.'
      : 'Chart updates are temporarily limited.';
  const next =
    seconds > 0 ? `Next retry in ${timeText(seconds)}.` : 'Automatic retry will resume shortly.';
  return `${lead} ${next} You can keep browsing.`;
}

/**
 * Reads the lines of charts. A chart that was shown lately comes back at once, as old as it is, and
 * a limit that the server set is waited out whatever screens open and close meanwhile.
 */
export function createChartReads<Args extends Wanted, Value extends Reply>({
  load,
  report,
  clock = deviceReadClock,
  serverTime = serverNow,
}: Setup<Args, Value>) {
  const watch = createMarketWatcher(clock);
  const charts = createBoundedCache<string, ReturnType<typeof holdChart>>({ max: MOST_CHARTS });
  const limits = createBoundedCache<string, ChartRateLimit>({ max: MOST_LIMITS });

  // Under 30 seconds the value is passed on as the same object, from there a copy is marked stale,
  // and from the greatest age on it is dropped. The age is taken by the server's time, as the
  // observation time is compared with it.
  function aged(value: Value | null): Value | null {
    const age = value ? serverTime() - value.observedAtMs : 0;
    if (!value || age >= CHART_STALE_MAX_AGE_MS) return null;
    return age >= DELAYED_AFTER_MS ? { ...value, stale: true } : value;
  }

  function holdChart(key: string, scope: string | number, args: Args) {
    const { range, targets } = args;
    const changed = createListeners();
    // The range is left out on purpose: a limit met in one range also holds back the same target
    // in the others.
    const limitKeys = targets.map((target) => JSON.stringify([scope, target]));
    // Kept beside the values because the next watch is seeded with both.
    let provenance: ChartWatchUpdate<Value>['serverProvenance'] = [];
    // Before the first update every target counts as awaited, so a new chart looks as if it is
    // loading and not empty.
    let state: ChartReadsState<Value> = {
      values: targets.map(() => null),
      unavailable: false,
      pending: true,
      refreshing: false,
      delayed: false,
      slow: false,
      awaited: targets.map(() => true),
      feedback: null,
    };

    function publish(change: Partial<ChartReadsState<Value>>) {
      const next = { ...state, ...change };
      // Equal values keep their old array, so a memo that depends on it does not run again when
      // just a flag has changed.
      if (sameValue(next.values, state.values)) next.values = state.values;
      // Listeners hear nothing of an update that leaves the state equal.
      if (sameValue(next, state)) return;
      state = next;
      changed.emit();
    }

    // Translates an update of the watch into the state. The lists of the update run parallel to
    // the targets, so the same index means the same target in all of them.
    function take(update: ChartWatchUpdate<Value>) {
      const { values, retrieving, recoveryPending, rateLimits } = update;
      provenance = update.serverProvenance;
      // Limits are stored as they come in, so a later follow of any range can start with them.
      for (const [at, limitKey] of limitKeys.entries()) {
        const limit = rateLimits[at];
        if (limit) limits.set(limitKey, limit);
      }
      // A target is coming while it is being read or while a retry is planned for it.
      const isComing = targets.map((_, at) => retrieving[at] || recoveryPending[at] || false);
      const feedback = rateLimitFeedback(
        state.feedback,
        key,
        rateLimits,
        retrieving.includes(true),
      );
      // Trying again and again must not look like a history on its way.
      const isMissing = !feedback && update.status.every((status) => status === 'failed');
      // An empty reply that is to be tried again counts as pending, so the chart does not settle
      // on being empty too early.
      const isWithoutPoints = (at: number) => {
        const value = values[at];
        return value ? recoveryPending[at] && value.points.length === 0 : false;
      };
      // Refreshing and awaited part ways on purpose. If two targets have both failed and await a
      // retry, refreshing is false while awaited is [true, true]; a limited target is not awaited,
      // though it may be coming.
      publish({
        values,
        unavailable: update.unavailable,
        pending:
          update.pending ||
          targets.some((_, at) => update.status[at] === 'partial' || isWithoutPoints(at)),
        refreshing: isComing.includes(true) && !isMissing,
        // An old copy from last time is not delayed while the first read of this visit is under way.
        delayed: update.status.some(
          (status, at) => status === 'stale' && update.refreshState[at] !== null,
        ),
        slow: update.slow.includes(true),
        awaited: isComing.map((coming, at) => coming && !rateLimits[at]),
        feedback,
      });
      // Updates that tell of activity alone change the state but are not reported.
      if (!update.activityOnly) report(args, update);
    }

    return {
      state: () => state,
      subscribe: changed.add,
      // Starts a watch on each call; the caller must call the returned function to end it.
      follow() {
        // The held values go through the age check first, so the watch starts with fresh, stale or
        // missing ones as their age demands.
        const stop = watch<Value>({
          targets,
          load: (target, signal) => load(target, range, signal),
          pollMs: POLL_MS,
          initialValues: state.values.map(aged),
          initialServerProvenance: provenance,
          initialRateLimits: limitKeys.map((limitKey) => limits.get(limitKey)),
          emptyRetry: { isEmpty: ({ points }) => points.length === 0 },
          chartRecovery: {
            slowAfterMs: HISTORY_SLOW_AFTER_MS,
            now: serverTime,
            observedAt: ({ observedAtMs }) => observedAtMs,
            stale: ({ stale, observedAtMs, staleReason, retryAfterMs }) =>
              stale ? { observedAtMs, reason: staleReason, retryAfterMs } : null,
          },
          onChange: take,
        });
        // The flags of running work are cleared, as nothing is watched any more. The values stay,
        // and with them the quick return of the chart.
        return () => {
          stop();
          publish({ slow: false, refreshing: false, delayed: false, feedback: null });
        };
      },
    };
  }

  return {
    of(scope: string | number, args: Args) {
      // Arguments are compared by their JSON text, so new but equal objects find the same chart,
      // while the same targets in another order make a different one.
      const key = JSON.stringify([scope, args]);
      const held = charts.get(key) ?? holdChart(key, scope, args);
      charts.set(key, held);
      return held;
    },
  };
}

export type ChartReads<Args extends Wanted, Value extends Reply> = ReturnType<
  typeof createChartReads<Args, Value>
>;

import { createListeners } from '../lib/listeners';
import { sameValue } from '../lib/sameValue';
import {
  type ChartRateLimit,
  createRateLimits,
  deviceReadClock,
  type ReadClock,
} from './chartRateLimit';
import { onConnectionBack } from './connection';
import { retryHint } from './readRetry';
import { createMarketWatcher } from './watchAnalytics';

export type ReadingState<Value> = {
  /** The last good one; a failure leaves it. */
  value?: Value;
  /** What the last read failed with. */
  error?: unknown;
  /** Somebody waits for a read under way; the regular ones behind a good value go unseen. */
  busy: boolean;
  /** Somebody asked for news of the value that stands, and they are on their way. */
  refreshing: boolean;
};

export type Known<Value> = { value: Value; readAt: number };

type Options<Args, Value> = {
  /** How old a value may be when a screen comes back to it, before it is read again. */
  freshMs?: number;
  /** What can be shown before the first read. */
  known?: (args: Args) => Known<Value> | null | undefined;
  clock?: ReadClock;
};

export type Read<Args, Value> = (args: Args, signal: AbortSignal) => Promise<Value>;

export type HeldReading<Value> = {
  state: () => ReadingState<Value>;
  subscribe: (listener: () => void) => () => void;
  /** Reads, and reads on at the shortest interval that anybody asked for, until given up. */
  follow: (everyMs?: number) => () => void;
  again: () => void;
};

export type Reading<Args, Value> = {
  /** All who ask for the same thing in the same scope share one reading. */
  of: (scope: string | number, args: Args) => HeldReading<Value>;
};

/** Something that screens read from the server. `args` are plain data, and name what is read. */
export function createReading<Args, Value>(
  read: Read<Args, Value>,
  options: Options<Args, Value> = {},
): Reading<Args, Value> {
  const held = new Map<string, HeldReading<Value>>();
  return {
    of(scope, args) {
      const key = JSON.stringify([scope, args]);
      const shared = held.get(key);
      if (shared) return shared;
      const reading = holdReading((signal) => read(args, signal), {
        ...options,
        known: options.known?.(args),
        onHeld: (isHeld) => {
          if (isHeld) held.set(key, reading);
          else if (held.get(key) === reading) held.delete(key);
        },
      });
      held.set(key, reading);
      return reading;
    },
  };
}

type HoldOptions<Value> = {
  freshMs?: number;
  known?: Known<Value> | null;
  clock?: ReadClock;
  onHeld: (isHeld: boolean) => void;
};

function holdReading<Value>(
  read: (signal: AbortSignal) => Promise<Value>,
  { freshMs = 0, known, clock = deviceReadClock, onHeld }: HoldOptions<Value>,
): HeldReading<Value> {
  // It says when to read; what came of it is noted here.
  const watch = createMarketWatcher(clock);
  const limits = createRateLimits(clock);
  const changed = createListeners();
  const followers = new Set<{ everyMs: number }>();
  let state: ReadingState<Value> = {
    value: known?.value,
    error: undefined,
    busy: false,
    refreshing: false,
  };
  let readAt = known?.readAt ?? Number.NEGATIVE_INFINITY;
  let limit: ChartRateLimit | null = null;
  let pollMs = Number.POSITIVE_INFINITY;
  let stop: (() => void) | null = null;
  let stopListening: (() => void) | null = null;

  function publish(change: Partial<ReadingState<Value>>): void {
    const next = { ...state, ...change };
    if (sameValue(next, state)) return;
    state = next;
    changed.emit();
  }

  async function load(signal: AbortSignal): Promise<Value> {
    limit = null;
    const isAwaited = state.value === undefined || state.error !== undefined || state.refreshing;
    publish({ busy: isAwaited });
    try {
      const value = await read(signal);
      if (!signal.aborted) {
        readAt = clock.now();
        // The same news again keep their identity, so that nothing is drawn for them.
        const steady = sameValue(value, state.value) ? state.value : value;
        publish({ value: steady, error: undefined, busy: false, refreshing: false });
      }
      return value;
    } catch (error) {
      if (!signal.aborted) {
        readAt = Number.NEGATIVE_INFINITY;
        const hint = retryHint(error);
        if (hint > 0) limit = limits.after('service', hint);
        publish({ error, busy: false, refreshing: false });
      }
      throw error;
    }
  }

  const startWatch = () =>
    watch({
      targets: [''],
      load: (_, signal) => load(signal),
      pollMs: Number.isFinite(pollMs) ? pollMs : undefined,
      initialRateLimits: [limit],
      onChange: () => {},
    });

  function restart(): void {
    stop?.();
    stop = null;
    pollMs = Math.min(...[...followers].map(({ everyMs }) => everyMs));
    if (followers.size === 0) {
      stopListening?.();
      stopListening = null;
      publish({ busy: false, refreshing: false });
      return;
    }
    stopListening ??= onConnectionBack(() => {
      if (state.error !== undefined && !state.busy) restart();
    });
    const age = clock.now() - readAt;
    if (age < 0 || age >= freshMs) {
      stop = startWatch();
    } else if (Number.isFinite(pollMs)) {
      const timer = setTimeout(
        () => {
          stop = startWatch();
        },
        Math.max(0, pollMs - age),
      );
      stop = () => clearTimeout(timer);
    }
  }

  return {
    state: () => state,
    subscribe(listener) {
      onHeld(true);
      const remove = changed.add(listener);
      return () => {
        remove();
        if (changed.size() === 0) onHeld(false);
      };
    },
    follow(everyMs = Number.POSITIVE_INFINITY) {
      const follower = { everyMs };
      followers.add(follower);
      if (followers.size === 1 || everyMs < pollMs) restart();
      return () => {
        followers.delete(follower);
        if (followers.size === 0) restart();
      };
    },
    again() {
      readAt = Number.NEGATIVE_INFINITY;
      limit = null;
      if (followers.size === 0) return;
      publish({ refreshing: state.value !== undefined });
      restart();
    },
  };
}

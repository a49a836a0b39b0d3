/*
 * Bounds asynchronous push work by a point in time, an outside abort signal and a callback that
 * tells whether the work is still wanted. A deadline fixes its absolute end once and passes it on
 * through `bounds`, so nested work can shorten the time but not extend it. `wait` races a step
 * against a timer and the signal, while `checked` only looks again after work that keeps its own
 * time. Ending through `abort` aborts the controller, so later checks on the same deadline fail
 * too.
 */
import { asPushError, fail, PushError, type PushErrorCode } from './pushError';

export interface PushClock {
  now(): number;
  setTimer(run: () => void, ms: number): unknown;
  clearTimer(timer: unknown): void;
}

export const systemPushClock: PushClock = {
  now: () => Date.now(),
  setTimer: (run, ms) => setTimeout(run, ms),
  clearTimer: (timer) => clearTimeout(timer as ReturnType<typeof setTimeout>),
};

export interface PushBounds {
  readonly deadline?: number;
  readonly signal?: AbortSignal;
  /** Only an explicit false ends the work. */
  readonly isCurrent?: () => boolean | undefined;
}

export class PushDeadline {
  readonly controller = new AbortController();
  readonly end: number;

  constructor(
    readonly options: PushBounds = {},
    readonly clock: PushClock = systemPushClock,
    budget = 20_000,
  ) {
    // With a deadline of 5,000 and the clock at 1,000, the default budget reaches 21,000, so the
    // end is 5,000; without a deadline it is 21,000.
    this.end = Math.min(options.deadline ?? Number.POSITIVE_INFINITY, clock.now() + budget);
  }

  /** What work started under this deadline is bounded by. */
  get bounds(): PushBounds {
    return { ...this.options, deadline: this.end };
  }

  get left(): number {
    return this.end - this.clock.now();
  }

  check(): void {
    // Tested before the time, so work that is both unwanted and late reports push_stale.
    if (this.options.signal?.aborted || this.options.isCurrent?.() === false) {
      this.abort('push_stale');
    }
    if (this.controller.signal.aborted || this.left <= 0) this.abort('push_timeout');
  }

  abort(code: PushErrorCode, status?: number): never {
    this.controller.abort();
    fail(code, status);
  }

  /** The result of work that keeps its own time, if it is still wanted once it arrives. */
  async checked<T>(work: Promise<T>): Promise<T> {
    const value = await work;
    this.check();
    return value;
  }

  /** Does without the work where it fails or takes longer. */
  async attempt(work: (own: PushDeadline) => Promise<unknown>, limit: number): Promise<void> {
    // The inner deadline has its own controller, so running out of `limit` leaves this one usable.
    await work(new PushDeadline(this.bounds, this.clock, limit)).catch(() => {});
    this.check();
  }

  async wait<T>(
    step: () => T | PromiseLike<T>,
    limit: number,
    code: PushErrorCode = 'push_network',
  ): Promise<T> {
    this.check();
    const { clock, controller } = this;
    const { signal } = this.options;
    const bound = Math.min(limit, this.left);
    if (bound <= 0) this.abort('push_timeout');
    const stepEnd = clock.now() + bound;
    const checkStep = () => {
      this.check();
      // Catches a value that arrives after its time but before the timer callback has run.
      if (clock.now() >= stepEnd) this.abort('push_timeout');
    };

    let release = () => {};
    const interrupted = new Promise<never>((_, reject) => {
      const interrupt = (reason: PushErrorCode) => {
        controller.abort();
        reject(new PushError(reason));
      };
      const stop = () => interrupt('push_stale');
      const timer = clock.setTimer(() => interrupt('push_timeout'), bound);
      signal?.addEventListener('abort', stop, { once: true });
      release = () => {
        clock.clearTimer(timer);
        signal?.removeEventListener('abort', stop);
      };
    });
    // Starting in a microtask turns a synchronous throw of `step` into a rejection, which the
    // catch below then maps.
    const run = Promise.resolve().then(() => {
      checkStep();
      return step();
    });

    try {
      const value = await Promise.race([run, interrupted]);
      checkStep();
      return value;
    } catch (error) {
      throw asPushError(error, code);
    } finally {
      release();
    }
  }
}

import { sleep } from '../lib/abort';
import { fieldsOf, isRecord } from '../lib/record';
import { isRetryHint, MAX_RETRY_MS } from './failures';

const STEPS_MS = [5_000, 15_000, 30_000];
const LONGEST_STEP_MS = 60_000;
const LIMITED_MS = 60_000;
const REPEAT_AFTER_MS = [0, 1_000];

const LOST_CONNECTION = /network|offline|fetch|timeout|time out|timed out/i;

/** The longest wait that the server asks for; 0 when it asks for none. */
export function retryHint(failure: unknown): number {
  const { retryAfterMs, details } = fieldsOf(failure);
  const stated = isRecord(details) ? details.retryAfterMs : undefined;
  return Math.max(0, ...[retryAfterMs, stated].filter(isRetryHint));
}

/** Until a time that a hint set. One further ahead than any hint is from a clock set back since. */
export function hintLeft(until: number, now: number): number {
  const left = until - now;
  return left > 0 && left <= MAX_RETRY_MS ? left : 0;
}

export const retryStep = (failures: number): number => STEPS_MS[failures - 1] ?? LONGEST_STEP_MS;

function mayPass({ status, name, message }: Record<string, unknown>): boolean {
  if (typeof status === 'number' && status !== 0) {
    return status === 408 || status === 429 || (status >= 500 && status !== 501);
  }
  return status === 0 || name === 'TypeError' || LOST_CONNECTION.test(String(message));
}

/**
 * It can be read again as soon as the connection is back, whatever was planned: nobody answered, or
 * the session was refused, which may prove a mistake.
 */
export const endsWithReturn = (failure: unknown): boolean =>
  !isRecord(failure) || !failure.status || failure.status === 401;

/** The server has no such thing, or the app hides it. A 404 without a code is a path gone wrong. */
export const isMissing = (failure: unknown): boolean =>
  isRecord(failure) && failure.status === 404 && failure.code !== 'HTTP_404';

/** How long to wait after so many failed reads in a row; null for a failure that will not pass. */
export function readRetryDelay(failure: unknown, failures: number): number | null {
  if (!isRecord(failure) || !mayPass(failure)) return null;
  const hint = retryHint(failure);
  if (failure.status === 429 && hint === 0) return LIMITED_MS;
  return Math.max(retryStep(failures), hint);
}

/** Asks again when the call or its answer was lost: for reads, and what is done once under its key. */
export async function repeatIfLost<T>(ask: () => Promise<T>): Promise<T> {
  for (const pauseMs of REPEAT_AFTER_MS) {
    try {
      return await ask();
    } catch (error) {
      if (!isRecord(error) || error.name !== 'TypeError') throw error;
      await sleep(pauseMs);
    }
  }
  return ask();
}

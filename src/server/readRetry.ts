import { isRecord } from '../lib/record';
import { classifyApiFailure } from './failures';

const STEPS_MS = [5_000, 15_000, 30_000];
const LONGEST_STEP_MS = 60_000;

/** How long to wait after so many failed reads in a row; null for a failure that will not pass. */
export function readRetryDelay(error: unknown, failures: number): number | null {
  const { status = 0, retryAfterMs = 0 } = classifyApiFailure(error);
  const lostConnection = isRecord(error) && (error.name === 'TypeError' || error.status === 0);
  const passes = status === 408 || status === 429 || (status >= 500 && status !== 501);
  if (!lostConnection && !passes) return null;
  return Math.max(STEPS_MS[failures - 1] ?? LONGEST_STEP_MS, retryAfterMs);
}

import { serverNow as estimatedNow } from '../server/serverClock';

export const LIVE_MAX_AGE_MS = 15_000;
export const LIVE_MAX_LEAD_MS = 5_000;
export const LIVE_PRIORITY_MS = 10_000;

/** How long one update counts: its life starts when the server saw it, not when it arrived. */
export type LiveObservation = {
  /** Server time. */
  ts: number;
  /** Device time until which it may be shown. */
  expiresAt: number;
  /** Device time until which it keeps less exact kinds out. */
  priorityUntil: number;
};

/** Null for an update that is too old, too far ahead, or older than the last of its kind. */
export function feedObservation(
  ts: number,
  last?: LiveObservation | null,
  { now, serverNow } = { now: Date.now(), serverNow: estimatedNow() },
): LiveObservation | null {
  const lag = serverNow - ts;
  if (!(lag >= -LIVE_MAX_LEAD_MS && lag <= LIVE_MAX_AGE_MS)) return null;
  if (last && ts < last.ts) return null;
  const age = Math.max(0, lag);
  let expiresAt = now + LIVE_MAX_AGE_MS - age;
  let priorityUntil = now + Math.max(0, LIVE_PRIORITY_MS - age);
  if (last?.ts === ts) {
    expiresAt = Math.min(expiresAt, last.expiresAt);
    priorityUntil = Math.min(priorityUntil, last.priorityUntil);
  }
  return expiresAt < now ? null : { ts, expiresAt, priorityUntil };
}

// A time further ahead than any update gets means that the device clock was set back.

export const isFresh = (expiresAt: number, now: number) =>
  now <= expiresAt && expiresAt - now <= LIVE_MAX_AGE_MS;

export const hasPriority = (priorityUntil: number, now: number) =>
  now < priorityUntil && priorityUntil - now <= LIVE_PRIORITY_MS;

import { isRecord } from '../lib/record';

/** No chart value is shown for longer than this after it was observed. */
export const CHART_STALE_MAX_AGE_MS = 630_000;
const MOST_AHEAD_MS = 300_000;

/** When a value was observed, by the server's word or, for want of it, as the app received it. */
export type Observation = { atMs: number; source: 'server' | 'receipt' };

/** The server's time for a value, and the device time until which the value may be shown. */
export type ServerProvenance = { observedAtMs: number; untilMs: number };

/** What is known of a slot's value: enough to refuse an older one, and to withdraw it in time. */
export type Provenance = {
  last: (Observation & { untilMs: number }) | null;
  server: ServerProvenance | null;
};

type Clocks = { deviceMs: number; recoveryMs: number };

const isTimeUpTo = (value: number, mostMs: number) =>
  Number.isSafeInteger(value) && value >= 0 && value <= mostMs;

export const sourceOf = (value: unknown): Observation['source'] =>
  isRecord(value) && value.observedAtSource === 'receipt' ? 'receipt' : 'server';

export function rememberedProvenance(
  given: ServerProvenance | null | undefined,
  { deviceMs, recoveryMs }: Clocks,
): ServerProvenance | null {
  if (!given || !isTimeUpTo(given.observedAtMs, recoveryMs + MOST_AHEAD_MS)) return null;
  if (!isTimeUpTo(given.untilMs, deviceMs + CHART_STALE_MAX_AGE_MS)) return null;
  return { observedAtMs: given.observedAtMs, untilMs: given.untilMs };
}

/** False for a time that cannot be, and for a reply that would take the chart back in time. */
export function mayFollow(
  { last, server }: Provenance,
  { atMs, source }: Observation,
  recoveryMs: number,
): boolean {
  if (!isTimeUpTo(atMs, recoveryMs + MOST_AHEAD_MS)) return false;
  if (source === 'server' && server && atMs < server.observedAtMs) return false;
  // The time of receipt is later than that of observation, so the server's word may lie before it.
  const isBetterWord = last?.source === 'receipt' && source === 'server';
  return !last || isBetterWord || atMs >= last.atMs;
}

/** Reading the same observation again never lengthens its life. */
export function provenanceAfter(
  { last, server }: Provenance,
  { atMs, source }: Observation,
  { deviceMs, recoveryMs }: Clocks,
): Provenance & { untilMs: number } {
  const age = Math.max(0, recoveryMs - atMs);
  const fresh = deviceMs + Math.max(0, CHART_STALE_MAX_AGE_MS - age);
  const byServer = source === 'server' && server?.observedAtMs === atMs ? server.untilMs : fresh;
  const byLast = last?.atMs === atMs && last.source === source ? last.untilMs : fresh;
  const untilMs = Math.min(fresh, byServer, byLast);
  return {
    untilMs,
    last: { atMs, source, untilMs },
    server: source === 'server' ? { observedAtMs: atMs, untilMs } : server,
  };
}

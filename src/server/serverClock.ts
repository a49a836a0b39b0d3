/*
 * Estimates how far the server's clock is ahead of the device's from timestamps in replies. Each
 * accepted sample bounds the offset from both sides, and agreeing samples narrow one shared range,
 * which is read as a single number. Without a sample the offset is null and the device time is
 * used unchanged.
 */
import { parseHttpDate } from './httpDate';

const MAX_OFFSET_MS = 365 * 24 * 60 * 60 * 1000;

type ReplyHeaders = { get(name: string): string | null };

export function createServerClock({ now }: { now: () => number }) {
  let estimate: { lowMs: number; highMs: number } | null = null;

  function noteServerTime(serverMs: number, startedMs: number, precisionMs = 0): void {
    const nowMs = now();
    if (!Number.isSafeInteger(serverMs) || serverMs <= 0) return;
    if (!Number.isFinite(startedMs) || startedMs > nowMs) return;
    // The server wrote its time between the start of the call and now. A stamp of 10_000 for a
    // call from 9_000 to 9_400 puts the offset between 600 and 1_000.
    const lowMs = serverMs - nowMs;
    const highMs = serverMs + precisionMs - startedMs;
    if (lowMs < -MAX_OFFSET_MS || highMs > MAX_OFFSET_MS) return;
    const agrees = estimate && lowMs <= estimate.highMs && highMs >= estimate.lowMs;
    // A sample that shares nothing with the range replaces it, so a changed device clock is
    // followed at once.
    estimate =
      estimate && agrees
        ? { lowMs: Math.max(lowMs, estimate.lowMs), highMs: Math.min(highMs, estimate.highMs) }
        : { lowMs, highMs };
  }

  function serverClockOffsetMs(): number | null {
    if (!estimate) return null;
    const { lowMs, highMs } = estimate;
    // A range that includes zero does not prove the device wrong, so its time is left alone.
    return lowMs <= 0 && highMs >= 0 ? 0 : Math.round((lowMs + highMs) / 2);
  }

  return {
    noteServerTime,
    serverClockOffsetMs,
    serverNow: () => now() + (serverClockOffsetMs() ?? 0),
    resetServerClock: () => {
      estimate = null;
    },
    noteHttpDate(headers: ReplyHeaders | null | undefined, sentMs: number): void {
      try {
        // A cached reply tells the time at which it was stored.
        if (!headers || typeof headers.get('Age') === 'string') return;
        const serverMs = parseHttpDate((headers.get('Date') ?? '').trim());
        // The Date header has whole seconds, so the true time may lie up to 1000 ms later.
        if (serverMs !== null) noteServerTime(serverMs, sentMs, 1000);
      } catch {
        // The clock is a by-product: it never fails the call that carried it.
      }
    },
  };
}

export const { noteServerTime, noteHttpDate, serverClockOffsetMs, serverNow, resetServerClock } =
  createServerClock({ now: () => Date.now() });

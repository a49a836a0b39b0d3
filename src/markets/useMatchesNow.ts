import { useEffect, useReducer } from 'react';
import type { VenueMatch } from '../server/records/markets';
import { serverNow } from '../server/serverClock';

type Match = VenueMatch | null | undefined;

/** A timer holds no longer delay: one that is too long would fire at once. */
const LONGEST_DELAY_MS = 2 ** 31 - 1;

/** The server's time, against which matches expire; draws its caller again when the next one does. */
export function useMatchesNow(market: Match, outcomes: readonly Match[] = []): number {
  const [round, drawAgain] = useReducer((count: number) => count + 1, 0);
  const now = serverNow();
  const ends = [market, ...outcomes].map((record) => record?.matchesExpiresAtMs ?? Number.NaN);
  const nextEnd = Math.min(...ends.filter((end) => Number.isFinite(end) && end > now));

  // biome-ignore lint/correctness/useExhaustiveDependencies: a cut timer is set again by its own round
  useEffect(() => {
    if (nextEnd === Number.POSITIVE_INFINITY) return;
    const delay = Math.min(LONGEST_DELAY_MS, Math.max(0, nextEnd - serverNow()));
    const timer = setTimeout(drawAgain, delay);
    return () => clearTimeout(timer);
  }, [nextEnd, round]);

  return now;
}

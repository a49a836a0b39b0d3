import { createBoundedCache } from '../lib/boundedCache';
import { serverNow } from './serverClock';

export const QUOTE_WINDOW_MS = 60_000;
export const COMPARE_UNSUPPORTED_MS = 600_000;

const MAX_LOGGED = 64;
const MAX_REMEMBERED = 8;

function createRequestLog() {
  let times: number[] = [];
  const inWindow = (at: number) => {
    times = times.filter((time) => time > at - QUOTE_WINDOW_MS);
    return times;
  };
  return {
    note(at: number): void {
      times = [...inWindow(at), at].slice(-MAX_LOGGED);
    },
    recent: (at: number) => inWindow(at).length,
    freeAt(limit: number, at: number): number {
      const newest = [...inWindow(at)].sort((a, b) => b - a);
      const oldestThatCounts = newest[limit - 1];
      return oldestThatCounts === undefined ? at : oldestThatCounts + QUOTE_WINDOW_MS;
    },
    keepAfter(sinceMs: number): void {
      times = times.filter((time) => time > sinceMs);
    },
    clear(): void {
      times = [];
    },
  };
}

/** A time that only grows until it is set anew, also where the clock was set back. */
function createHold() {
  let end = 0;
  return {
    end: () => end,
    extend(until: number): void {
      if (Number.isFinite(until)) end = Math.max(end, until);
    },
    set(until: number): void {
      end = until;
    },
  };
}

/** Whoever waits for one of its times asks `hintLeft`: the clock may have been set back since. */
export function createQuoteBudget(now: () => number = () => Date.now()) {
  const quotes = createRequestLog();
  const compares = createRequestLog();
  // Only writing renews an entry: what is read often but no longer refreshed must still leave.
  const kept = { max: MAX_REMEMBERED, byWriting: true };
  const starts = createBoundedCache<string, Map<string, number>>(kept);
  const answers = createBoundedCache<string, unknown>(kept);
  const quoteHold = createHold();
  const providerHold = createHold();
  const compareHold = createHold();
  const unsupported = createHold();
  let owner: string | null = null;
  let ownerSince = Number.NEGATIVE_INFINITY;

  return {
    note: (at = now()) => quotes.note(at),
    recent: (at = now()) => quotes.recent(at),
    freeAt: (limit: number, at = now()) => quotes.freeAt(limit, at),
    noteCompare: (at = now()) => compares.note(at),
    recentCompare: (at = now()) => compares.recent(at),
    compareFreeAt: (limit: number, at = now()) => compares.freeAt(limit, at),

    hold(until: number, scope: 'quotes' | 'provider' = 'quotes'): void {
      quoteHold.extend(until);
      if (scope === 'provider') providerHold.extend(until);
    },
    holdUntil: quoteHold.end,
    providerHoldUntil: providerHold.end,
    holdCompare: compareHold.extend,
    compareHoldUntil: compareHold.end,
    compareUnsupported: (at = now()) => at < unsupported.end(),
    markCompareUnsupported: (until = now() + COMPARE_UNSUPPORTED_MS) => unsupported.extend(until),

    started: (key: string, part: string): number | null => starts.get(key)?.get(part) ?? null,
    start(key: string, part: string, at = now()): void {
      starts.set(key, new Map(starts.get(key)).set(part, at));
    },
    remember: answers.set,
    remembered: (key: string) => answers.get(key) ?? null,

    /** What one account asked for never slows the next one; a hold of the provider does. */
    account(next: string | null | undefined, at = now()): void {
      if (!next) return;
      if (owner !== null && owner !== next) {
        quotes.keepAfter(ownerSince);
        compares.keepAfter(ownerSince);
        quoteHold.set(providerHold.end());
        compareHold.set(0);
        starts.clear();
        answers.clear();
      }
      owner = next;
      ownerSince = at;
    },
    reset(): void {
      quotes.clear();
      compares.clear();
      starts.clear();
      answers.clear();
      for (const hold of [quoteHold, providerHold, compareHold, unsupported]) hold.set(0);
      owner = null;
      ownerSince = Number.NEGATIVE_INFINITY;
    },
  };
}

/** On the server's clock, as are the quotes whose requests it paces. */
export const quoteBudget = createQuoteBudget(serverNow);
export const resetQuoteBudget = quoteBudget.reset;

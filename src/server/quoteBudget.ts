import { dropOldest } from '../lib/boundedCache';
import { createPause } from '../lib/pause';
import { serverNow } from './serverClock';

export const QUOTE_WINDOW_MS = 60_000;
export const COMPARE_UNSUPPORTED_MS = 600_000;

const MAX_LOGGED = 64;
const MAX_REMEMBERED = 8;

function createRequestLog() {
  let times: number[] = [];
  const inWindow = (at: number) => {
    // Times far ahead were noted before the device clock went back.
    times = times.filter((time) => Math.abs(at - time) < QUOTE_WINDOW_MS);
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

/** Only writing renews an entry: what is read often but no longer refreshed must still leave. */
function createMemo<Value>() {
  const held = new Map<string, Value>();
  return {
    get: (key: string) => held.get(key) ?? null,
    set(key: string, value: Value): void {
      held.delete(key);
      held.set(key, value);
      dropOldest(held, MAX_REMEMBERED);
    },
    clear: () => held.clear(),
  };
}

export function createQuoteBudget(now: () => number = () => Date.now()) {
  const quotes = createRequestLog();
  const compares = createRequestLog();
  const starts = createMemo<Map<string, number>>();
  const answers = createMemo<unknown>();
  const quotePause = createPause(now);
  const providerPause = createPause(now);
  const comparePause = createPause(now);
  const unsupported = createPause(now);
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
      quotePause.extend(until);
      if (scope === 'provider') providerPause.extend(until);
    },
    holdUntil: quotePause.end,
    providerHoldUntil: providerPause.end,
    holdCompare: comparePause.extend,
    compareHoldUntil: comparePause.end,
    compareUnsupported: (at = now()) => at < unsupported.end(),
    markCompareUnsupported: (until = now() + COMPARE_UNSUPPORTED_MS) => unsupported.extend(until),

    started(key: string, part: string): number | null {
      const at = starts.get(key)?.get(part);
      return at === undefined || at - now() > QUOTE_WINDOW_MS ? null : at;
    },
    start(key: string, part: string, at = now()): void {
      starts.set(key, new Map(starts.get(key)).set(part, at));
    },
    remember: answers.set,
    remembered: answers.get,

    /** What one account asked for never slows the next one; a hold of the provider does. */
    account(next: string, at = now()): void {
      if (next === '') return;
      if (owner !== null && owner !== next) {
        quotes.keepAfter(ownerSince);
        compares.keepAfter(ownerSince);
        quotePause.set(providerPause.end());
        comparePause.set(0);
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
      for (const pause of [quotePause, providerPause, comparePause, unsupported]) pause.set(0);
      owner = null;
      ownerSince = Number.NEGATIVE_INFINITY;
    },
  };
}

/** On the server's clock, as are the quotes whose requests it paces. */
export const quoteBudget = createQuoteBudget(serverNow);
export const resetQuoteBudget = quoteBudget.reset;

/*
 * Works out when a comparison target may next be requested, from the shared budget and a local set
 * of forced targets. Callers ask freeAt before sending and must call note when they send, since
 * spacing and counts rest on it.
 */
import type { quoteBudget } from '../server/quoteBudget';
import { SPACING_MS } from './comparisonParams';
import type { Target } from './comparisonPlan';

export const PREFETCH_COMPARE_LIMIT = 6;
export const SHORT_SPACING_MS = 10_000;
const MAX_RECENT_QUOTES = 20;

type Setup = { budget: typeof quoteBudget; now: () => number; key: () => string };

/** When each thing may be asked for again. */
export function createComparisonLimits({ budget, now, key }: Setup) {
  /** What may follow its last request sooner than usual. */
  const forced = new Set<Target>();
  const startOf = (target: Target) => budget.started(key(), target);
  const compareHold = () => Math.max(budget.providerHoldUntil(), budget.compareHoldUntil());

  return {
    startOf,
    compareHold,
    freeAt(target: Target, prefetch: boolean): number {
      const at = now();
      const isCompare = target === 'compare';
      const hold = isCompare ? compareHold() : budget.holdUntil();
      // A hold outranks the count limits, and these outrank the spacing. A time at or before now
      // means the target is free.
      if (hold > at) return hold;
      if (!isCompare && budget.recent(at) >= MAX_RECENT_QUOTES)
        return budget.freeAt(MAX_RECENT_QUOTES, at);
      if (isCompare && prefetch && budget.recentCompare(at) >= PREFETCH_COMPARE_LIMIT)
        return budget.compareFreeAt(PREFETCH_COMPARE_LIMIT, at);
      const start = startOf(target);
      // A target started at 0 is free at 30000, or at 10000 when forced.
      return start == null ? at : start + (forced.has(target) ? SHORT_SPACING_MS : SPACING_MS);
    },
    mayForce: (target: Target) => now() - (startOf(target) ?? 0) >= SHORT_SPACING_MS,
    force: (target: Target) => void forced.add(target),
    note(target: Target): void {
      // Forcing shortens the spacing for one request only.
      forced.delete(target);
      budget.start(key(), target, now());
      if (target === 'compare') budget.noteCompare(now());
    },
    clear: () => forced.clear(),
  };
}

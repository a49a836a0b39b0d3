import { otherVenues, type VenueComparisonParams } from './comparisonParams';
import type { LearnedRows } from './learnedRows';

/** A venue, "all" for the Auto route, or "compare" for all venues at once. */
export type Target = string;
export type FailureKind = 'error' | 'held' | 'refused';

export const LAPSE_MS = 10_000;

type Known = {
  now: number;
  hasPreview: boolean;
  /** The selected quote comes first. */
  isWaiting: boolean;
  canCompare: boolean;
  isCompareDue: boolean;
  isCompareSent: boolean;
  autoUntil: number;
  learned: Pick<LearnedRows, 'get' | 'entries'>;
  failures: ReadonlyMap<Target, FailureKind>;
  /** Venues that a comparison can't price, because they list several markets. */
  splitVenues: ReadonlySet<string>;
};

/** When prices that only another venue's quote told must be asked for anew. */
export function lapsingAt(
  { input }: VenueComparisonParams,
  learned: Pick<LearnedRows, 'entries'>,
): number {
  const ends = learned.entries().flatMap(([venue, { row, source, until }]) => {
    const isTold = venue !== input.venue && row.status === 'ready' && source === null;
    return isTold && until !== null ? [until - LAPSE_MS] : [];
  });
  return input.venue === 'all' ? Number.POSITIVE_INFINITY : Math.min(...ends);
}

/** What would be useful to ask for now, the most useful first. */
export function comparisonPlan(asked: VenueComparisonParams, known: Known): Target[] {
  const { now, canCompare, isCompareDue, learned, failures, splitVenues } = known;
  const { venue: selected } = asked.input;
  if ((selected === 'all' && !known.hasPreview) || known.isWaiting) return [];
  const others = otherVenues(asked);
  const gaps = others.filter((venue) => !learned.get(venue) && !failures.has(venue));
  const hasPlainGap = gaps.some((venue) => !splitVenues.has(venue));

  if (asked.prefetch) {
    const isUseful = canCompare && isCompareDue && hasPlainGap;
    return isUseful && !known.isCompareSent ? ['compare'] : [];
  }
  if (!canCompare) {
    if (gaps.length === 0 || selected === 'all') return gaps;
    const auto = failures.get('all');
    if (auto === 'error' || auto === 'held') return [];
    return auto === 'refused' || known.autoUntil > now ? gaps : ['all'];
  }
  const renewals = [...splitVenues].filter((venue) => {
    const row = learned.get(venue);
    const isDue = !row || (row.renewAt !== undefined && row.renewAt <= now);
    return venue !== selected && !failures.has(venue) && isDue;
  });
  const isUseful =
    hasPlainGap ||
    others.some((venue) => learned.get(venue)?.source === 'compare') ||
    lapsingAt(asked, learned) <= now;
  return isCompareDue && isUseful ? ['compare', ...renewals] : renewals;
}

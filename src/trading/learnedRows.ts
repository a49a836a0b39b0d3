import type { VenueComparisonQuote } from './venueReviewTypes';

type LearnedRow = {
  row: VenueComparisonQuote;
  at: number;
  /** When it lapses; a failure stays until it is cleared. */
  until: number | null;
  /** The request whose failure wrote it. */
  failed: string | null;
  /** The venue's own quote, a comparison, or else another quote that mentioned it. */
  source: 'own' | 'compare' | null;
  renewAt?: number;
};

const isPriced = ({ row, failed }: LearnedRow) => row.status === 'ready' && failed === null;

/** What is known of each venue, by the newest that told it. */
export function createLearnedRows(now: () => number) {
  const rows = new Map<string, LearnedRow>();
  return {
    get: (venue: string) => rows.get(venue),
    entries: () => [...rows],
    clear: () => rows.clear(),

    dropLapsed(): void {
      for (const [venue, { until }] of rows) {
        if (until !== null && until <= now()) rows.delete(venue);
      }
    },
    learn(venue: string, next: Omit<LearnedRow, 'failed'>): void {
      const held = rows.get(venue);
      const isLesser = next.source !== 'own' && next.row.status !== 'ready';
      if (held && held.source === 'own' && isPriced(held) && isLesser) return;
      // A venue that was not compared says less than an earlier price.
      if (held && isPriced(held) && next.row.reason === 'not_compared') return;
      if (!held || held.failed !== null || held.at <= next.at) {
        rows.set(venue, { ...next, failed: null });
      }
    },
    fail(venue: string, row: VenueComparisonQuote, target: string, replacesOwn: boolean): void {
      const held = rows.get(venue);
      if (held && !(replacesOwn && held.source === 'own' && held.failed === null)) return;
      rows.set(venue, { row, at: now(), until: null, failed: target, source: null });
    },
    clearFailure(target: string): void {
      for (const [venue, { failed }] of rows) if (failed === target) rows.delete(venue);
    },
  };
}

export type LearnedRows = ReturnType<typeof createLearnedRows>;

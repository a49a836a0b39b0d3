/*
 * Holds in memory the last data of each period, the newest read, the closed trade history and the
 * mark of the last bundle. Loads put data in with the `keep` methods; `reusable` tells whether a
 * period can replace a read, and `standIn` gives something to show meanwhile. The closed history
 * and the bundle carry a user id and are ignored for anyone else.
 */
import type { InsightsTimeframe } from '../server/records/insights';
import type { ClosedTradeHistory, InsightsData } from './insightsData';

const CLOSED_FRESH_MS = 60_000;
const BUNDLE_FRESH_MS = 30_000;

type Closed = { userId: string; history: ClosedTradeHistory; at: number };

/** An entry of another period, with what doesn't depend on the period taken from the newest read. */
function withNewest(entry: InsightsData, latest: InsightsData): InsightsData {
  const { positions, accountRestricted, totals, closedHistory, closedHistoryError } = latest;
  const openPositionsValueUsd = totals?.openPositionsValueUsd ?? null;
  // Profit and loss stay the entry's own; of the totals just the value of open positions is
  // renewed. A closed history replaces the entry's when the newest read has one, so a missing one
  // erases nothing.
  return {
    ...entry,
    positions,
    accountRestricted,
    cashBasis: latest.cashBasis,
    cashTotalUsd: latest.cashTotalUsd,
    availableUsd: latest.availableUsd,
    cashAgedAt: latest.cashAgedAt,
    cashStale: latest.cashStale,
    totals: entry.totals && { ...entry.totals, openPositionsValueUsd },
    ...(closedHistory && { closedHistory, closedHistoryError }),
  };
}

/** What one person's portfolio was when last read, for each period. */
export function createInsightsCache() {
  let entries = new Map<InsightsTimeframe, InsightsData>();
  let latest: InsightsData | null = null;
  let closed: Closed | null = null;
  let bundle: { userId: string; readAt: number } | null = null;

  const closedFor = (userId: string) => (closed?.userId === userId ? closed : null);

  return {
    latest: () => latest,
    entry: (timeframe: InsightsTimeframe) => entries.get(timeframe) ?? null,

    forget(): void {
      entries = new Map();
      latest = null;
      closed = null;
      bundle = null;
    },

    keep(data: InsightsData): void {
      entries.set(data.timeframe, data);
      // An older read that arrives late fills its period but doesn't become the newest. On equal
      // times the later call wins.
      if (!latest || latest.readAt <= data.readAt) latest = data;
    },

    // Replaces all periods at once and leaves `latest` alone. `reusable` gives null until `latest`
    // belongs to the same user.
    keepBundle(periods: readonly InsightsData[], userId: string, readAt: number): void {
      entries = new Map(periods.map((data) => [data.timeframe, data]));
      bundle = { userId, readAt };
    },

    /** No period may stand for a read any more. */
    outdate(): void {
      bundle = null;
      // The age becomes infinite, so the history isn't fresh any more, yet `closedHistory` can
      // still show it.
      if (closed) closed = { ...closed, at: Number.NEGATIVE_INFINITY };
    },

    keepClosed(userId: string, history: ClosedTradeHistory, at: number): void {
      closed = { userId, history, at };
    },
    closedHistory: (userId: string) => closedFor(userId)?.history ?? null,
    freshClosedHistory(userId: string, now: number): ClosedTradeHistory | null {
      const held = closedFor(userId);
      return held && now - held.at < CLOSED_FRESH_MS ? held.history : null;
    },
    // Measured by the 60 seconds of closed trades, so a bundle can count here after `reusable` has
    // given it up at 30.
    hasRecentBundle: (userId: string, now: number): boolean =>
      bundle?.userId === userId && now - bundle.readAt < CLOSED_FRESH_MS,

    /** A period of the last bundle, while that still tells how things stand. */
    reusable(timeframe: InsightsTimeframe, now: number, cashMovedAt: number): InsightsData | null {
      const entry = entries.get(timeframe);
      if (!bundle || !entry?.agg?.pnlBasis || latest?.userId !== bundle.userId) return null;
      // Cash that moved at the very moment of the read already rules the bundle out.
      const isRecent = now - bundle.readAt < BUNDLE_FRESH_MS && cashMovedAt < bundle.readAt;
      // A period read on its own since then has another `readAt` and isn't the bundle's.
      const isOfBundle = entry.userId === bundle.userId && entry.readAt === bundle.readAt;
      return isRecent && isOfBundle ? entry : null;
    },

    /** What can stand on the screen until the period itself is read. */
    standIn(timeframe: InsightsTimeframe): InsightsData | null {
      const entry = entries.get(timeframe);
      // Without an entry the newest data of another period is returned, so its `timeframe` can
      // differ from the one asked for.
      if (!entry || !latest || entry === latest) return entry ?? latest;
      return withNewest(entry, latest);
    },
  };
}

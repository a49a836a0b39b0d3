import { createListeners } from '../../lib/listeners';
import type { MarketPage, MarketSummary } from '../../server/records/markets';

export type PagedMarketsState = {
  rows: readonly MarketSummary[];
  cursor: string | null;
  hasMore: boolean;
  /** The first page is awaited, and nothing stands in for it. */
  loading: boolean;
  refreshing: boolean;
  paging: boolean;
  error: boolean;
};

type Setup = {
  read: (cursor?: string) => Promise<MarketPage>;
  now: () => number;
  /** Rows to open with, until the first page is there. */
  seed?: readonly MarketSummary[];
};

/** Where the next page begins, or null when there is none. */
export const nextCursorOf = ({ hasMore, nextCursor }: MarketPage): string | null =>
  hasMore && nextCursor ? nextCursor : null;

/** Each market once, where it first stood and as it was last read. */
export function mergeMarkets(
  held: readonly MarketSummary[],
  added: readonly MarketSummary[],
): MarketSummary[] {
  const rows = new Map(held.map((market) => [market.conditionId, market]));
  for (const market of added) rows.set(market.conditionId, market);
  return [...rows.values()];
}

const AT_REST = { loading: false, refreshing: false, paging: false, error: false };

/** A list of markets that is read page by page, as far as someone asks for. */
export function createPagedMarkets({ read, now, seed = [] }: Setup) {
  const changed = createListeners();
  const start: PagedMarketsState = {
    ...AT_REST,
    rows: seed,
    cursor: null,
    hasMore: false,
    loading: seed.length === 0,
  };
  let state = start;
  let readAt: number | null = null;
  /** The read that the list waits for; replies to any other come too late. */
  let run = {};

  function publish(change: Partial<PagedMarketsState>): void {
    state = { ...state, ...change };
    changed.emit();
  }

  function show(page: MarketPage, rows: readonly MarketSummary[], sent?: string): void {
    const cursor = nextCursorOf(page);
    // A server that sends the same place again has come to its end.
    publish({ ...AT_REST, rows, cursor, hasMore: cursor !== null && cursor !== sent });
  }

  async function readFirst(): Promise<void> {
    const own = {};
    run = own;
    try {
      const page = await read();
      if (run !== own) return;
      readAt = now();
      show(page, page.markets);
    } catch {
      if (run === own) publish({ ...AT_REST, error: true });
    }
  }

  return {
    subscribe: changed.add,
    state: () => state,

    /** Reads the first page, unless good rows are younger than `freshMs`, until closed. */
    open(freshMs = 0): () => void {
      const isGood = state.rows.length > 0 && !state.error;
      const age = readAt === null ? Number.NaN : now() - readAt;
      publish(isGood ? AT_REST : start);
      if (!(isGood && age >= 0 && age < freshMs)) void readFirst();
      return () => {
        run = {};
      };
    },

    async refresh(): Promise<void> {
      if (state.refreshing) return;
      publish({ ...AT_REST, refreshing: true });
      await readFirst();
    },

    async loadMore(): Promise<void> {
      const { rows, cursor, hasMore, loading, refreshing, paging } = state;
      if (!hasMore || cursor === null || loading || refreshing || paging) return;
      const own = run;
      publish({ paging: true, error: false });
      try {
        const page = await read(cursor);
        if (run === own) show(page, mergeMarkets(rows, page.markets), cursor);
      } catch {
        if (run === own) publish({ paging: false, error: true });
      }
    },
  };
}

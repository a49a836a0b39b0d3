import { type QueryClient, QueryObserver } from '@tanstack/react-query';
import { createGate } from '../lib/gate';
import { createListeners } from '../lib/listeners';
import { fieldsOf, isRecord, parseJson } from '../lib/record';
import { hideOnIos } from '../money/hiddenMarkets';
import { cache, type TextFiles } from '../platform/files';
import { getDiscover } from '../server/endpoints/markets';
import { retryHint } from '../server/readRetry';
import { type DiscoverLists, readDiscoverLists } from '../server/records/markets';
import { EVERYONE, queries } from '../ui/queries';
import { type DiscoverSnapshot, readSnapshot, snapshotOf } from './discoverSnapshot';

export const DISCOVER_FRESH_MS = 30_000;
export const DISCOVER_REFRESH_MS = 60_000;
export const DISCOVER_RETRY_MS = [5_000, 15_000, 30_000];
export const DISCOVER_UNAVAILABLE_MS = 15_000;

const FILE = 'discover-v1.json';

export type DiscoverState = {
  sections: DiscoverLists | null;
  /** A snapshot is what the last run of the app left behind. */
  source: 'network' | 'snapshot' | null;
  fetchedAt: number | null;
  status: 'idle' | 'loading' | 'ready' | 'error';
  error: unknown;
};

type Setup = { read: () => Promise<DiscoverLists>; files: TextFiles; client: QueryClient };

/** How long after the last failure the lists are read again, or after a good read without one. */
export function discoverRetryDelay(error: unknown, failures: number): number {
  if (failures <= 0) return DISCOVER_REFRESH_MS;
  const step = DISCOVER_RETRY_MS[failures - 1] ?? DISCOVER_REFRESH_MS;
  const { status, details } = fieldsOf(error);
  if (status !== 429 && status !== 503) return step;
  const isLimiterDown = isRecord(details) && details.reason === 'limiter_unavailable';
  const hint = isLimiterDown ? 0 : retryHint(error);
  const least = status === 429 ? DISCOVER_REFRESH_MS : DISCOVER_UNAVAILABLE_MS;
  return Math.max(step, hint || least);
}

/** What is left of a span. A clock that was set back ends it. */
function timeLeft(since: number, span: number): number {
  const age = Date.now() - since;
  return age >= 0 ? Math.max(0, span - age) : 0;
}

const shownOf = ({ fetchedAt, trending, popular }: DiscoverSnapshot) => ({
  sections: readDiscoverLists({ trending: hideOnIos(trending), popular: hideOnIos(popular) }),
  source: 'snapshot' as const,
  fetchedAt,
});

const NOTHING = { sections: null, source: null, fetchedAt: null };
const STATUS = { pending: 'idle', success: 'ready', error: 'error' } as const;

/** The lists are the same for whoever is signed in, and outlast the screens that show them. */
export function createDiscoverStore({ read, files, client }: Setup) {
  const changed = createListeners();
  let snapshot: ReturnType<typeof shownOf> | null = null;
  let failure: { error: unknown; count: number; at: number } | null = null;
  let startedAt = 0;
  let restoring: Promise<void> | null = null;
  const inTurn = createGate(1);

  /** Reads and writes of the file follow one another; the lists do without it when one fails. */
  const withFile = (work: () => Promise<void>) => inTurn(work).catch(() => {});

  async function readLists(): Promise<DiscoverLists> {
    void restore();
    startedAt = Date.now();
    try {
      const sections = await read();
      failure = null;
      const text = JSON.stringify(snapshotOf(Date.now(), sections));
      void withFile(() => files.write(FILE, text));
      return sections;
    } catch (error) {
      failure = { error, count: (failure?.count ?? 0) + 1, at: Date.now() };
      throw error;
    }
  }

  const retryDelay = () => discoverRetryDelay(failure?.error, failure?.count ?? 0);

  const reader = new QueryObserver(client, {
    queryKey: [EVERYONE, 'discover'],
    queryFn: readLists,
    gcTime: Number.POSITIVE_INFINITY,
    // The next regular read is the next try.
    retry: false,
    retryOnMount: false,
    refetchOnMount: false,
    refetchOnWindowFocus: false,
    // Whoever holds the lists lets go of them in the background.
    refetchIntervalInBackground: true,
    refetchInterval: ({ state: { fetchStatus } }) =>
      fetchStatus === 'idle' && Math.max(1, timeLeft(failure?.at ?? startedAt, retryDelay())),
  });
  const query = reader.getCurrentQuery();

  function stateNow(): DiscoverState {
    const { data, dataUpdatedAt, fetchStatus, status } = query.state;
    const live = data && { sections: data, source: 'network' as const, fetchedAt: dataUpdatedAt };
    return {
      ...(live ?? snapshot ?? NOTHING),
      status: fetchStatus === 'idle' ? STATUS[status] : 'loading',
      error: failure?.error ?? null,
    };
  }
  let state = stateNow();

  /** Markets of a snapshot may close while it is shown. */
  function pruneSnapshot(): void {
    if (!snapshot) return;
    const { fetchedAt, sections } = snapshot;
    const { trending, popular = [] } = sections;
    const open = readSnapshot({ v: 1, fetchedAt, trending, popular }, Date.now());
    const isWhole =
      open?.trending.length === trending.length && open.popular.length === popular.length;
    if (!isWhole) snapshot = open && shownOf(open);
  }

  function publish(): void {
    pruneSnapshot();
    state = stateNow();
    changed.emit();
  }
  client.getQueryCache().subscribe((event) => {
    if (event.type === 'updated' && event.query.queryHash === query.queryHash) publish();
  });

  function restore(): Promise<void> {
    restoring ??= withFile(async () => {
      const text = await files.read(FILE);
      const saved = text === null ? null : readSnapshot(parseJson(text), Date.now());
      if (!saved || query.state.data) return;
      snapshot = shownOf(saved);
      publish();
      if (!failure) prefetch();
    });
    return restoring;
  }

  async function load({ force = false } = {}): Promise<DiscoverLists> {
    if (state.source === 'snapshot') publish();
    const { data, dataUpdatedAt, fetchStatus } = query.state;
    if (fetchStatus === 'idle' && !force) {
      if (data && timeLeft(dataUpdatedAt, DISCOVER_FRESH_MS) > 0) return data;
      if (failure && timeLeft(failure.at, retryDelay()) > 0) throw failure.error;
    }
    return query.fetch();
  }

  /** Has the lists ready for a screen that will soon want them. */
  function prefetch(): void {
    load().catch(() => {});
  }

  return {
    getDiscoverState: () => state,
    subscribeDiscover: changed.add,
    loadDiscover: load,
    restoreDiscoverSnapshot: restore,
    prefetchDiscover: prefetch,
    /** Keeps the lists fresh until released. */
    retainDiscoverRefresh: () => reader.subscribe(() => {}),
  };
}

export const {
  getDiscoverState,
  subscribeDiscover,
  loadDiscover,
  restoreDiscoverSnapshot,
  prefetchDiscover,
  retainDiscoverRefresh,
} = createDiscoverStore({ read: getDiscover, files: cache, client: queries });

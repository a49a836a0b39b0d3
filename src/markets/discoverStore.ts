import { createListeners } from '../lib/listeners';
import { isRecord, parseJson } from '../lib/record';
import { hideOnIos } from '../money/hiddenMarkets';
import { cache, type TextFiles } from '../platform/files';
import { getDiscover } from '../server/endpoints/markets';
import { retryHint } from '../server/readRetry';
import { type DiscoverLists, readDiscoverLists } from '../server/records/markets';
import { readSnapshot, snapshotOf } from './discoverSnapshot';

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

type Setup = { read: () => Promise<DiscoverLists>; files: TextFiles; now: () => number };

/** How long after the last failure the lists are read again, or after a good read without one. */
export function discoverRetryDelay(error: unknown, failures: number): number {
  if (failures <= 0) return DISCOVER_REFRESH_MS;
  const step = DISCOVER_RETRY_MS[failures - 1] ?? DISCOVER_REFRESH_MS;
  const { status, details } = isRecord(error) ? error : {};
  if (status !== 429 && status !== 503) return step;
  const isLimiterDown = isRecord(details) && details.reason === 'limiter_unavailable';
  const hint = isLimiterDown ? 0 : retryHint(error);
  const least = status === 429 ? DISCOVER_REFRESH_MS : DISCOVER_UNAVAILABLE_MS;
  return Math.max(step, hint || least);
}

export function createDiscoverStore({ read, files, now }: Setup) {
  const changed = createListeners();
  let state: DiscoverState = {
    sections: null,
    source: null,
    fetchedAt: null,
    status: 'idle',
    error: null,
  };
  let reading: Promise<DiscoverLists> | null = null;
  let restoring: Promise<void> | null = null;
  let lastFileWork: Promise<void> = Promise.resolve();
  let failures = 0;
  let startedAt: number | null = null;
  let settledAt = 0;
  let holds = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function publish(change: Partial<DiscoverState>): void {
    state = { ...state, ...change };
    changed.emit();
  }

  /** What is left of a span. A clock that was set back ends it. */
  function timeLeft(since: number, span: number): number {
    const age = now() - since;
    return age >= 0 ? Math.max(0, span - age) : 0;
  }

  /** Reads and writes of the file follow one another; the lists do without it when one fails. */
  function withFile(work: () => Promise<void>): Promise<void> {
    lastFileWork = lastFileWork.then(work).catch(() => {});
    return lastFileWork;
  }

  const retryDelay = () => discoverRetryDelay(state.error, failures);

  const readQuietly = () => {
    load({ force: true }).catch(() => {});
  };

  function schedule(): void {
    clearTimeout(timer);
    if (holds === 0 || reading) return;
    const since = failures > 0 ? settledAt : startedAt;
    timer = setTimeout(readQuietly, since === null ? 0 : timeLeft(since, retryDelay()));
  }

  /** Markets of a snapshot may close while it is shown. */
  function pruneSnapshot(): void {
    const { sections, source, fetchedAt } = state;
    if (source !== 'snapshot' || !sections) return;
    const { trending, popular = [] } = sections;
    const open = readSnapshot({ v: 1, fetchedAt, trending, popular }, now());
    if (!open) {
      publish({ sections: null, source: null, fetchedAt: null });
    } else if (open.trending.length < trending.length || open.popular.length < popular.length) {
      publish({ sections: { ...sections, trending: open.trending, popular: open.popular } });
    }
  }

  async function readOnce(): Promise<DiscoverLists> {
    try {
      const sections = await read();
      const fetchedAt = now();
      failures = 0;
      publish({ sections, source: 'network', fetchedAt, status: 'ready', error: null });
      void withFile(() => files.write(FILE, JSON.stringify(snapshotOf(fetchedAt, sections))));
      return sections;
    } catch (error) {
      failures++;
      publish({ status: 'error', error });
      throw error;
    } finally {
      reading = null;
      settledAt = now();
      pruneSnapshot();
      schedule();
    }
  }

  function restore(): Promise<void> {
    restoring ??= withFile(async () => {
      const text = await files.read(FILE);
      const snapshot = text === null ? null : readSnapshot(parseJson(text), now());
      if (!snapshot || state.source === 'network') return;
      const { fetchedAt, trending, popular } = snapshot;
      const sections = readDiscoverLists({
        trending: hideOnIos(trending),
        popular: hideOnIos(popular),
      });
      publish({ sections, source: 'snapshot', fetchedAt });
      if (!reading && failures === 0) readQuietly();
    });
    return restoring;
  }

  async function load({ force = false } = {}): Promise<DiscoverLists> {
    void restore();
    pruneSnapshot();
    if (reading) return reading;
    if (!force) {
      const { sections, source, fetchedAt, error } = state;
      const isFresh = fetchedAt !== null && timeLeft(fetchedAt, DISCOVER_FRESH_MS) > 0;
      if (source === 'network' && sections && isFresh) return sections;
      if (failures > 0 && timeLeft(settledAt, retryDelay()) > 0) throw error;
    }
    clearTimeout(timer);
    startedAt = now();
    publish({ status: 'loading' });
    reading = readOnce();
    return reading;
  }

  return {
    getDiscoverState: () => state,
    subscribeDiscover: changed.add,
    loadDiscover: load,
    restoreDiscoverSnapshot: restore,
    /** Has the lists ready for a screen that will soon want them. */
    prefetchDiscover(): void {
      load().catch(() => {});
    },
    /** Keeps the lists fresh until released. */
    retainDiscoverRefresh(): () => void {
      holds++;
      schedule();
      let isHeld = true;
      return () => {
        if (!isHeld) return;
        isHeld = false;
        holds--;
        if (holds === 0) clearTimeout(timer);
      };
    },
  };
}

export const {
  getDiscoverState,
  subscribeDiscover,
  loadDiscover,
  restoreDiscoverSnapshot,
  prefetchDiscover,
  retainDiscoverRefresh,
} = createDiscoverStore({ read: getDiscover, files: cache, now: Date.now });

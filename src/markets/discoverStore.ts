import { isRecord } from '../lib/record';
import { singleFlight } from '../lib/singleFlight';
import { ApiError } from '../server/apiError';
import { getDiscover } from '../server/endpoints/markets';
import type { DiscoverLists } from '../server/records/markets';

export const DISCOVER_FRESH_MS = 30_000;
const RETRY_MS = 5_000;

type Setup = { read: () => Promise<DiscoverLists>; now: () => number };

function createDiscoverStore({ read, now }: Setup) {
  let lists: DiscoverLists | null = null;
  let readAt = 0;
  let waitUntil = 0;

  const load = singleFlight(async () => {
    try {
      lists = await read();
      readAt = now();
      waitUntil = readAt + DISCOVER_FRESH_MS;
    } catch {
      waitUntil = now() + RETRY_MS;
    }
  });

  return {
    lists: () => lists,
    readAt: () => readAt,
    /** Starts a read unless the lists are fresh or the last failure is too recent. */
    prefetch(): void {
      if (now() >= waitUntil) void load();
    },
  };
}

/** Fails on a reply without lists, which would pass for a day without markets. */
export async function readDiscover(): Promise<DiscoverLists> {
  const lists = await getDiscover();
  if (isRecord(lists) && Array.isArray(lists.trending)) return lists;
  throw new ApiError(502, 'INVALID_DISCOVER', 'Discover response unavailable');
}

export const discoverStore = createDiscoverStore({ read: readDiscover, now: Date.now });
export const prefetchDiscover = discoverStore.prefetch;

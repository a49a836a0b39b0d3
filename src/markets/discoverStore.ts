import { singleFlight } from '../lib/singleFlight';
import { getDiscover } from '../server/endpoints/markets';
import type { DiscoverLists } from '../server/records/markets';

export const DISCOVER_FRESH_MS = 30_000;
const RETRY_MS = 5_000;

type Setup = { read: () => Promise<DiscoverLists>; now: () => number };

export function createDiscoverStore({ read, now }: Setup) {
  let lists: DiscoverLists | null = null;
  let waitUntil = 0;

  const load = singleFlight(async () => {
    try {
      lists = await read();
      waitUntil = now() + DISCOVER_FRESH_MS;
    } catch {
      waitUntil = now() + RETRY_MS;
    }
  });

  return {
    lists: () => lists,
    /** Starts a read unless the lists are fresh or the last failure is too recent. */
    prefetch(): void {
      if (now() >= waitUntil) void load();
    },
  };
}

export const discoverStore = createDiscoverStore({ read: getDiscover, now: Date.now });
export const prefetchDiscover = discoverStore.prefetch;

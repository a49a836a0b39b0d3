/*
 * Subscribes a component to the shared discover store, restoring its snapshot on mount whether
 * enabled or not.
 */
import { useEffect, useSyncExternalStore } from 'react';
import {
  type DiscoverState,
  getDiscoverState,
  prefetchDiscover,
  restoreDiscoverSnapshot,
  retainDiscoverRefresh,
  subscribeDiscover,
} from '../markets/discoverStore';

/** The discover lists, kept fresh while enabled. */
export function useDiscover(enabled = true): DiscoverState {
  useEffect(() => void restoreDiscoverSnapshot(), []);
  useEffect(() => {
    if (!enabled) return;
    prefetchDiscover();
    // The returned function is the effect's cleanup, run on unmount or when disabled.
    return retainDiscoverRefresh();
  }, [enabled]);
  return useSyncExternalStore(subscribeDiscover, getDiscoverState, getDiscoverState);
}

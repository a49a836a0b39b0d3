/*
 * Reads the discover lists in a loop while the screen has focus and someone is signed in. Each
 * read tells the loop how long to wait: a minute after success, a retry delay after failure. The
 * loop, refresh and retry share one read counter, so only the latest read may change the state.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { DISCOVER_FRESH_MS, discoverStore, readDiscover } from '../markets/discoverStore';
import { useSignIn } from '../platform/signIn';
import { readRetryDelay } from '../server/readRetry';
import type { DiscoverLists } from '../server/records/markets';

const REFRESH_MS = 60_000;

/** The market lists, read again while they are on screen; a failed read keeps the last ones. */
export function useMarketLists() {
  const isSignedIn = useSignIn().user !== null;
  const isShown = useLivePriceFocus() && isSignedIn;
  // Starts from what the store holds, so a screen opened later needn't begin without lists.
  const [lists, setLists] = useState<DiscoverLists | null>(discoverStore.lists);
  const [failed, setFailed] = useState(false);
  const [refreshing, setRefreshing] = useState(false);
  const lastRead = useRef(0);
  const lastGood = useRef(discoverStore.readAt());
  const failures = useRef(0);

  /** Gives the time to wait before the next read. */
  const read = useCallback(async (): Promise<number> => {
    lastRead.current += 1;
    const thisRead = lastRead.current;
    // An answer overtaken by a newer read, or by leaving the screen, is dropped, whether it
    // succeeded or failed.
    const isWanted = () => thisRead === lastRead.current;
    try {
      const next = await readDiscover();
      if (!isWanted()) return REFRESH_MS;
      failures.current = 0;
      lastGood.current = Date.now();
      setLists(next);
      setFailed(false);
      return REFRESH_MS;
    } catch (error) {
      if (!isWanted()) return REFRESH_MS;
      failures.current += 1;
      setFailed(true);
      // The count of failures in a row goes into the delay; when no delay comes back, the usual
      // minute applies.
      return readRetryDelay(error, failures.current) ?? REFRESH_MS;
    }
  }, []);

  useEffect(() => {
    if (!isShown) return;
    let ended = false;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const follow = async () => {
      const wait = await read();
      if (!ended) timer = setTimeout(follow, wait);
    };
    // Coming back within moments needs no new lists.
    const age = Date.now() - lastGood.current;
    // Lists that are 5 s old and still fresh are read again after 55 s. A negative age, from a
    // clock set back, counts as stale.
    if (age >= 0 && age < DISCOVER_FRESH_MS) timer = setTimeout(follow, REFRESH_MS - age);
    else void follow();
    return () => {
      ended = true;
      clearTimeout(timer);
      // Outdates a read still under way; `ended` keeps that read from starting another timer.
      lastRead.current += 1;
    };
  }, [isShown, read]);

  const refresh = useCallback(async () => {
    setRefreshing(true);
    await read();
    setRefreshing(false);
  }, [read]);

  const retry = useCallback(() => {
    setFailed(false);
    void read();
  }, [read]);

  return { lists, failed, refreshing, refresh, retry };
}

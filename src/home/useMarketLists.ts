import { useCallback, useEffect, useRef, useState } from 'react';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { discoverStore } from '../markets/discoverStore';
import { useSignIn } from '../platform/signIn';
import { getDiscover } from '../server/endpoints/markets';
import type { DiscoverLists } from '../server/records/markets';

const REFRESH_MS = 60_000;

/** The market lists, read again while they are on screen; a failed read keeps the last ones. */
export function useMarketLists() {
  const isSignedIn = useSignIn().user !== null;
  const isShown = useLivePriceFocus() && isSignedIn;
  const [lists, setLists] = useState<DiscoverLists | null>(discoverStore.lists);
  const [failed, setFailed] = useState(false);
  const [refreshing, setRefreshing] = useState(false);
  const lastRead = useRef(0);

  const read = useCallback(async () => {
    lastRead.current += 1;
    const thisRead = lastRead.current;
    const isWanted = () => thisRead === lastRead.current;
    try {
      const next = await getDiscover();
      if (!isWanted()) return;
      setLists(next);
      setFailed(false);
    } catch {
      if (isWanted()) setFailed(true);
    }
  }, []);

  useEffect(() => {
    if (!isShown) return;
    void read();
    const timer = setInterval(read, REFRESH_MS);
    return () => {
      clearInterval(timer);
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

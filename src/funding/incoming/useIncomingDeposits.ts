/*
 * Ties a deposit watch to the life of a screen and hands its findings to the component. The flags
 * armed and active start its two stages, and confirmed deposits are reported to the wallet from
 * here.
 */
import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { isAppActive, onAppActive } from '../../platform/appState';
import { getAggDeposits, getDeposits } from '../../server/endpoints/funding';
import { serverNow } from '../../server/serverClock';
import { awaitCash } from '../../wallet/awaitedCash';
import { moneySettled } from '../../wallet/tradingAccount';
import { incomingPhase } from './incoming';
import { createIncomingWatch, type WatchedAccount } from './incomingWatch';

type Input = {
  /** The user is about to send, or has sent. */
  armed: boolean;
  /** The status is on screen. */
  active: boolean;
  authority: string;
  userId: string | null;
  openedAt: number;
  since: number;
};

const SETUP = { now: serverNow, isAppActive, onAppActive, getAggDeposits, getDeposits };

export type IncomingWatch = ReturnType<typeof useIncomingDeposits>;

/** Follows a crypto deposit from its first sighting into the balance. */
export function useIncomingDeposits(input: Input) {
  const { armed, active, authority, userId, openedAt, since } = input;
  // Made once and kept while the component is mounted: what the watch remembers of earlier waits
  // lives inside it.
  const [watch] = useState(() => createIncomingWatch(SETUP));
  const found = useSyncExternalStore(watch.subscribe, watch.get);
  const [refreshing, setRefreshing] = useState(false);
  // Has to keep its identity: a new object at each render would restart both effects and with them
  // the reading.
  const account = useMemo<WatchedAccount | null>(
    () =>
      userId && (authority === 'agg' || authority === 'legacy') ? { authority, userId } : null,
    [authority, userId],
  );

  // Declared before the watching effect, as React runs them in order: when both flags turn on
  // together, watch already finds the wait armed.
  useEffect(() => {
    if (armed && account) watch.arm(account, openedAt);
  }, [account, armed, openedAt, watch]);
  useEffect(() => {
    if (!active || !account) return;
    const stop = watch.watch(account, { openedAt, since });
    return () => {
      // Taken before the stop, which empties the state; after it the phase would always be
      // 'waiting'.
      const { rows } = watch.get();
      stop();
      const isOver = incomingPhase(rows) === 'received';
      if (account.authority === 'agg' && !isOver) awaitCash();
    };
  }, [account, active, openedAt, since, watch]);

  const { rows, earlier } = found;
  useEffect(() => {
    // Runs again after each good read, so the same id can be reported more than once.
    for (const { id, confirmed } of [...rows, ...earlier]) {
      if (confirmed) moneySettled(`deposit:${id}`);
    }
  }, [rows, earlier]);

  const refresh = useCallback(async () => {
    setRefreshing(true);
    await watch.refresh();
    setRefreshing(false);
  }, [watch]);

  return { ...found, phase: incomingPhase(rows), refreshing, refresh };
}

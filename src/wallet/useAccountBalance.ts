import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { createListeners } from '../lib/listeners';
import { isAppActive, onAppActive } from '../platform/appState';
import { onConnectionBack } from '../server/connection';
import { serverNow } from '../server/serverClock';
import { useSignedIn } from '../session/signedIn';
import { getBalance } from './balance';
import { type AccountBalance, createBalanceScreens } from './balanceScreen';
import { lastKnownBalances } from './lastKnownBalance';
import { sharedMe, subscribeMoneySettled, tradingAccounts } from './tradingAccount';

export type { AccountBalance } from './balanceScreen';

const { createBalanceScreen, bindIdentity } = createBalanceScreens({
  // A phone whose clock is wrong would take every figure for an old one.
  now: serverNow,
  isAppActive,
  getMe: sharedMe,
  getBalance,
  accounts: tradingAccounts,
  lastKnown: lastKnownBalances,
});

const AGE_CHECK_MS = 10_000;

const balancePulls = createListeners();

/** For a screen that is pulled, and whose balance stands in a part of it. */
export const refreshShownBalance = () => balancePulls.emit();

function everyAgeCheck(check: () => void): () => void {
  const timer = setInterval(check, AGE_CHECK_MS);
  return () => clearInterval(timer);
}

export function useAccountBalance(): AccountBalance {
  const { identity } = useSignedIn();
  // During render, so that no figure of the user before is drawn even once.
  bindIdentity(identity);
  const screen = useMemo(() => createBalanceScreen(identity), [identity]);

  useFocusEffect(
    useCallback(() => {
      screen.focus();
      return screen.blur;
    }, [screen]),
  );
  useEffect(() => onAppActive(screen.appActive), [screen]);
  useEffect(() => onConnectionBack(screen.connectionBack), [screen]);
  useEffect(() => balancePulls.add(() => void screen.pullRefresh(screen.visit())), [screen]);
  useEffect(() => subscribeMoneySettled(screen.moneySettled), [screen]);
  useSyncExternalStore(screen.subscribe, screen.published, screen.published);
  const lastKnown = () => lastKnownBalances.lastKnownBalance(identity);
  useSyncExternalStore(lastKnownBalances.subscribeLastKnownBalance, lastKnown, lastKnown);

  // "Updated just now" is true for a minute.
  const age = () => {
    const { aged, lastKnown } = screen.figures();
    return (aged ?? lastKnown)?.label;
  };
  useSyncExternalStore(everyAgeCheck, age, age);

  const visit = useSyncExternalStore(screen.subscribe, screen.visit, screen.visit);
  const actions = useMemo(
    () => ({
      refresh: screen.refresh,
      refreshFunds: () => screen.refreshFunds(visit),
      pullRefresh: () => screen.pullRefresh(visit),
    }),
    [screen, visit],
  );
  return { ...screen.figures(), ...actions };
}

import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { isAppActive, onAppActive } from '../platform/appState';
import { useSignIn } from '../platform/signIn';
import { getMe } from '../server/endpoints/accounts';
import { serverNow } from '../server/serverClock';
import { getBalance } from './balance';
import { type AccountBalance, createBalanceScreens } from './balanceScreen';
import { lastKnownBalances } from './lastKnownBalance';
import { subscribeMoneyStatus } from './openMoney';
import { tradingAccounts } from './tradingAccount';

export type { AccountBalance } from './balanceScreen';

const { createBalanceScreen, bindIdentity } = createBalanceScreens({
  // A phone whose clock is wrong would take every figure for an old one.
  now: serverNow,
  isAppActive,
  getMe,
  getBalance,
  accounts: tradingAccounts,
  lastKnown: lastKnownBalances,
});

export function useAccountBalance(): AccountBalance {
  const identity = useSignIn().user?.id ?? null;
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
  useEffect(
    () =>
      subscribeMoneyStatus((closed) => {
        if (closed) screen.moneyClosed();
      }),
    [screen],
  );
  useSyncExternalStore(screen.subscribe, screen.published, screen.published);
  const lastKnown = () => lastKnownBalances.lastKnownBalance(identity);
  useSyncExternalStore(lastKnownBalances.subscribeLastKnownBalance, lastKnown, lastKnown);

  const epoch = useSyncExternalStore(screen.subscribe, screen.epoch, screen.epoch);
  const actions = useMemo(
    () => ({
      refresh: screen.refresh,
      refreshFunds: () => screen.refreshFunds(epoch),
      pullRefresh: () => screen.pullRefresh(epoch),
    }),
    [screen, epoch],
  );
  return { ...screen.figures(), ...actions };
}

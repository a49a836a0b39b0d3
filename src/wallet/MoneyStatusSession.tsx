/*
 * Keeps the money status of the signed-in person current and lets components read it. One effect
 * per identity points the shared stores at that person, follows saved work, and reads again when
 * the app becomes active, the connection returns or money settles. Another hook reads whenever a
 * screen gains focus. Components take the result through a store subscription, and the two
 * components here render nothing and only run the hooks.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { onAppActive } from '../platform/appState';
import { onConnectionBack } from '../server/connection';
import { getMe } from '../server/endpoints/accounts';
import { useSignedIn } from '../session/signedIn';
import { discardLastKnownBalance, setLastKnownBalanceIdentity } from './lastKnownBalance';
import { lookout } from './lookout';
import { followSavedMigration } from './openMigration';
import {
  type MoneyStatus,
  moneyStatus,
  readOpenMoney,
  setMoneyStatusIdentity,
  subscribeMoneyStatus,
} from './openMoney';
import { followSavedOrder } from './openOrder';
import {
  setTradingAccountIdentity,
  subscribeCashMoved,
  subscribeMoneySettled,
} from './tradingAccount';

export function useMoneyStatusSession(): void {
  const userId = useSignedIn().identity;
  useEffect(() => {
    setMoneyStatusIdentity(userId);
    const endLookout = lookout.setPerson(userId);
    setTradingAccountIdentity(userId);
    setLastKnownBalanceIdentity(userId);
    // Signed out, the stores above have already been given null, and nothing is read or subscribed
    // to.
    if (userId === null) return;
    // Cleared by the cleanup, so that a look which ends after the person changed doesn't start
    // following the account for the former one.
    let isCurrent = true;
    let knowsOrder = false;
    /** Gives false while the server can't tell whose money it is. */
    async function look(person: string): Promise<boolean> {
      await readOpenMoney(person, 'foreground');
      const owner = moneyStatus(person).userId;
      if (owner !== null && !knowsOrder) {
        // Set before the await, or a second look running meanwhile would follow the same saved
        // order again.
        knowsOrder = true;
        await followSavedOrder(owner);
      }
      return owner !== null;
    }
    async function resume(person: string): Promise<void> {
      lookout.resume();
      if ((await look(person)) || !isCurrent) return;
      // Tried again until it gives true, which takes an owner to be known. Asking live() after
      // getMe spares a look that nobody waits for.
      lookout.follow('account', async (live) => {
        await getMe();
        return live() && look(person);
      });
    }
    void followSavedMigration(userId);
    void resume(userId);
    const removers = [
      onAppActive((active) => {
        if (active) void resume(userId);
      }),
      onConnectionBack(() => void resume(userId)),
      // The next start must not show the money from before either.
      subscribeCashMoved(() => discardLastKnownBalance(userId)),
      // The pause that something open put on other money ends with it.
      subscribeMoneySettled(() => {
        if (moneyStatus(userId).open.length > 0) void readOpenMoney(userId, 'send');
      }),
    ];
    return () => {
      isCurrent = false;
      endLookout();
      for (const remove of removers) remove();
    };
  }, [userId]);
}

export function useMoneyStatusFocus(): void {
  const userId = useSignedIn().identity;
  useFocusEffect(
    useCallback(() => {
      if (userId !== null) void readOpenMoney(userId, 'focus');
    }, [userId]),
  );
}

export function useOpenMoney(identity: string | null): MoneyStatus {
  // Every poll replaces the list, so it stands for the whole status.
  const openNow = () => moneyStatus(identity).open;
  useSyncExternalStore(subscribeMoneyStatus, openNow, openNow);
  return moneyStatus(identity);
}

export function MoneyStatusSession(): null {
  useMoneyStatusSession();
  return null;
}

export function MoneyStatusOnFocus(): null {
  useMoneyStatusFocus();
  return null;
}

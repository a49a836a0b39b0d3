import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { onAppActive } from '../platform/appState';
import { useSignedIn } from '../session/signedIn';
import {
  type MoneyStatus,
  moneyStatus,
  readOpenMoney,
  setMoneyStatusIdentity,
  subscribeMoneyStatus,
} from './openMoney';

export function useMoneyStatusSession(): void {
  const userId = useSignedIn().identity;
  useEffect(() => {
    setMoneyStatusIdentity(userId);
    if (userId === null) return;
    void readOpenMoney(userId, 'foreground');
    return onAppActive((active) => {
      if (active) void readOpenMoney(userId, 'foreground');
    });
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

/*
 * Connects a withdraw object, which holds the state and does the work, to React, navigation and
 * the device. The hook creates the object, draws from its state and passes on focus, the app's
 * return, a regained connection and settled money. Three smaller hooks read the same state and set
 * the timers for the review, the status checks and the balance. A change of state clears or
 * restarts those timers, so the state decides when work is due and the hooks only wait.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { isAppActive, onAppActive } from '../platform/appState';
import { pasteText } from '../platform/clipboard';
import { randomUuid } from '../platform/crypto';
import { haptics } from '../platform/haptics';
import { onConnectionBack } from '../server/connection';
import { getMe } from '../server/endpoints/accounts';
import { getAggDepositAddresses } from '../server/endpoints/funding';
import { getAggWithdrawals, previewAggWithdrawal } from '../server/endpoints/trading';
import { serverNow } from '../server/serverClock';
import { getSignedIn } from '../session/signedIn';
import { getBalance } from '../wallet/balance';
import { lastKnownBalance } from '../wallet/lastKnownBalance';
import { openMoneyBeforeSend, openMoneyBehind, readOpenMoney } from '../wallet/openMoney';
import {
  invalidateTradingAccount,
  releaseRecentTradingAccount,
  subscribeMoneySettled,
  tradingCashMovedAt,
} from '../wallet/tradingAccount';
import {
  readPendingWithdrawal,
  readWithdrawal,
  recoverWithdrawal,
  refreshWithdrawalHistory,
  submitWithdrawal,
} from '../wallet/withdrawals';
import type { WithdrawSetup } from './core';
import { requoteDue } from './quoteRules';
import type { WithdrawState } from './state';
import { checkPlan } from './statusView';
import { createWithdraw, type Withdraw } from './withdraw';

/**
 * Handing these over as one object lets the tests run the same logic with a fake server, clock and
 * device.
 */
const SETUP: WithdrawSetup = {
  now: () => Date.now(),
  serverNow,
  isAppActive,
  // The session is read anew at each call, so a change of user between two steps of a withdrawal
  // is noticed.
  isSignedIn: (identity) => getSignedIn().identity === identity,
  randomUuid,
  pasteText,
  haptics,
  getMe,
  getBalance,
  getAggDepositAddresses,
  getAggWithdrawals,
  previewAggWithdrawal,
  readPendingWithdrawal,
  readWithdrawal,
  recoverWithdrawal,
  refreshWithdrawalHistory,
  submitWithdrawal,
  openMoneyBeforeSend,
  openMoneyBehind,
  readOpenMoney,
  invalidateTradingAccount,
  releaseRecentTradingAccount,
  tradingCashMovedAt,
  lastKnownBalance,
};

const CLOCK_MS = 1_000;

/** `withdrawalId` opens the status of that withdrawal. */
export function useWithdraw(identity: string, withdrawalId?: string, system?: string) {
  // The initialiser runs once per mount, so a different identity takes effect only with a new
  // mount.
  const [withdraw] = useState(() => createWithdraw(identity, SETUP));
  // Both methods are passed without their object, so they can't rely on `this`, and get must
  // return the same object until something changes.
  const state = useSyncExternalStore(withdraw.subscribe, withdraw.get);

  useFocusEffect(
    useCallback(() => {
      // Whatever isn't exactly 'legacy', a missing value included, counts as agg.
      const source = system === 'legacy' ? 'legacy' : 'agg';
      withdraw.focus(withdrawalId ? { id: withdrawalId, source } : null);
      // blur also runs when the id or system changes on a focused screen, before focus is called
      // with the new target.
      return withdraw.blur;
    }, [system, withdraw, withdrawalId]),
  );
  useEffect(
    () =>
      onAppActive((active) => {
        if (active && withdraw.get().phase === 'form') void withdraw.load();
      }),
    [withdraw],
  );
  useEffect(() => onConnectionBack(withdraw.loadMissing), [withdraw]);
  useEffect(() => subscribeMoneySettled(withdraw.moneySettled), [withdraw]);
  useReviewClock(withdraw, state);
  useStatusChecks(withdraw, state);
  useBalanceUpkeep(withdraw, state);
  return { withdraw, state };
}

function useReviewClock(withdraw: Withdraw, state: WithdrawState): void {
  // The effect hangs on this boolean and not on the state, so that changes during a review don't
  // restart the one-second interval.
  const runs = state.focused && state.phase === 'review' && state.review !== null;
  useEffect(() => {
    if (!runs) return;
    const timer = setInterval(withdraw.tick, CLOCK_MS);
    return () => clearInterval(timer);
  }, [runs, withdraw]);

  useEffect(() => {
    // There is no timer here: the question is asked again after each change of state, and not
    // answered while the app is in the background.
    if (isAppActive() && requoteDue(state)) void withdraw.requote();
  }, [state, withdraw]);
}

function useStatusChecks(withdraw: Withdraw, state: WithdrawState): void {
  const { phase, record, pending, userId, focused } = state;
  useEffect(() => {
    const plan = checkPlan({ record, pending });
    if (!focused || phase !== 'status' || !userId || !plan) return;
    const check = () => void withdraw.check();
    // One variable holds first the timeout and then the interval. Both kinds share their ids, so
    // clearTimeout ends whichever is running. A new record or pending object restarts the effect:
    // a named request is checked at 0 ms, and once its open record is there, the next check waits
    // 4 s.
    let timer = setTimeout(() => {
      check();
      timer = setInterval(check, plan.everyMs);
    }, plan.firstMs);
    return () => clearTimeout(timer);
  }, [focused, pending, phase, record, userId, withdraw]);
}

/** Keeps the evidence behind the balance current while an amount is chosen. */
function useBalanceUpkeep(withdraw: Withdraw, state: WithdrawState): void {
  const { focused, phase, busy, userId, balance, evidenceFailures, staleCashTries } = state;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of these sets the wait anew.
  useEffect(() => {
    const evidence = withdraw.evidenceDelay();
    const staleCash = withdraw.staleCashDelay();
    // Evidence goes before stale cash, and one timer runs at a time. A delay of 0 is valid, which
    // is why the checks here compare with null.
    const delay = evidence ?? staleCash;
    if (delay === null) return;
    const work = evidence === null ? withdraw.rereadStaleCash : withdraw.renewEvidence;
    const timer = setTimeout(() => void work(), delay);
    return () => clearTimeout(timer);
  }, [balance, busy, evidenceFailures, focused, phase, staleCashTries, userId, withdraw]);
}

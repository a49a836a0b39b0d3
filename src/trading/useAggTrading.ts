/*
 * Gives a trade screen the signed-in user's trading account, its figures and the actions that send
 * a trade. A screen object is made for the identity and follows the focus of the route; React
 * redraws when its record or turn, the last known balance or the error text changes. A trade goes
 * from submit, submitExit or recover through the screen's act to attemptTrade, together with the
 * turn that was drawn. The screen's setup and the attempt functions are built once for the module,
 * so mounted screens share them.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import type { AggQuote, TradeSelection } from '../money/quote';
import { onAppActive } from '../platform/appState';
import { randomUuid } from '../platform/crypto';
import { haptics } from '../platform/haptics';
import { onConnectionBack } from '../server/connection';
import { getMe } from '../server/endpoints/accounts';
import { getAggAccount, refreshAggFunding, verifyAggFunding } from '../server/endpoints/trading';
import { serverNow } from '../server/serverClock';
import { useSignedIn } from '../session/signedIn';
import {
  lastKnownBalance,
  lastKnownBalances,
  setLastKnownBalanceIdentity,
  subscribeLastKnownBalance,
} from '../wallet/lastKnownBalance';
import {
  moneyClosedCopy,
  moneyLockCopy,
  moneyStatus,
  openMoneyBeforeSend,
  readOpenMoney,
  subscribeMoneyStatus,
} from '../wallet/openMoney';
import { followOrder } from '../wallet/openOrder';
import { clearPendingTrade, readPendingTrade, submitAggTrade } from '../wallet/pendingTrade';
import {
  invalidateTradingAccount,
  setTradingAccountIdentity,
  subscribeMoneySettled,
  tradingAccounts,
} from '../wallet/tradingAccount';
import { earlierBalance } from './earlierBalance';
import { createTradeAttempts, noSavedTrade } from './tradeAttempt';
import { type TradingFigures, tradingFigures } from './tradingFigures';
import { freshRecord, type SubmittedTrade, type TradingRecord } from './tradingRecord';
import { canVerify, createTradingScreen } from './tradingScreen';

// Freshness is the server's to judge, whatever the phone's clock says.
const now = serverNow;

/**
 * A constant of the module, so the memo that makes the screen needn't depend on it.
 */
const screenSetup = {
  now,
  getMe,
  getAggAccount,
  refreshAggFunding,
  verifyAggFunding,
  readPendingTrade,
  readOpenMoney,
  accounts: tradingAccounts,
  lastKnown: lastKnownBalances,
};

const { attemptTrade, marketTrade } = createTradeAttempts({
  now,
  randomUuid,
  playError: haptics.error,
  getAggAccount,
  readPendingTrade,
  clearPendingTrade,
  submitAggTrade,
  followOrder,
  openMoneyBeforeSend,
  readOpenMoney,
  invalidateTradingAccount,
});

/** Null at once when nothing may start now; later, null for a trade that was not sent. */
type Attempt = Promise<SubmittedTrade | null> | null;

/**
 * The hook takes the three omitted fields out before it returns; fencedCopy can still reach a
 * screen as the error text.
 */
export type AggTradingState = Omit<TradingRecord, 'displayAccount' | 'readAt' | 'fencedCopy'> &
  TradingFigures & {
    canVerify: boolean;
    /** The account's evidence ran out, and a read that may renew it is on its way. */
    rechecking: boolean;
    refresh: () => void;
    refreshIfStale: () => void;
    recheck: () => void;
    onRestriction: (code: string | null) => void;
    refreshFunds: () => Promise<boolean>;
    verify: () => Promise<void>;
    submit: (selection: TradeSelection, quote: AggQuote | null) => Attempt;
    submitExit: (selection: TradeSelection, quote: AggQuote | null) => Attempt;
    recover: () => Attempt;
  };

/**
 * Picks one message, the strongest first: a lock on open money, then the fence around a pending
 * trade, then the record's own error.
 */
function errorOf(record: TradingRecord | null, identity: string): string | null {
  if (!record) return null;
  const { open, closed } = moneyStatus(identity);
  const lock = moneyLockCopy(open);
  if (lock) return lock;
  // Closed money is told of only while a fenced trade is pending; without one, record.error is
  // shown even if closed is set.
  if (record.fencedCopy && record.pending) {
    return closed ? moneyClosedCopy(closed) : record.fencedCopy;
  }
  return record.error;
}

/** The trading account as every trade screen sees it, and the one way to send a trade. */
export function useAggTrading({ recentAccount = false } = {}): AggTradingState {
  const { identity } = useSignedIn();
  // During render, so that no figure of the user before is drawn even once.
  setTradingAccountIdentity(identity);
  // Set in the same render, before lastKnownBalance is read below, so that both stores agree on
  // whose figures these are.
  setLastKnownBalanceIdentity(identity);
  // Another identity makes another screen, and the focus effect below then blurs the old one and
  // focuses the new.
  const screen = useMemo(
    () => createTradingScreen(identity, screenSetup, recentAccount),
    [identity, recentAccount],
  );

  useFocusEffect(
    useCallback(() => {
      screen.focus();
      const stopListening = onAppActive((active) => {
        if (active) screen.refresh();
      });
      const stopWaiting = onConnectionBack(screen.connectionBack);
      const stopHearing = subscribeMoneySettled(screen.moneySettled);
      // Runs on blur, on unmount and when the screen is replaced. The listeners go first, so that
      // none of them reaches a screen already blurred.
      return () => {
        stopListening();
        stopWaiting();
        stopHearing();
        screen.blur();
      };
    }, [screen]),
  );
  const focused = useSyncExternalStore(screen.subscribe, screen.record, screen.record);
  const turn = useSyncExternalStore(screen.subscribe, screen.turn, screen.turn);
  const lastKnown = () => lastKnownBalance(identity);
  // The value itself isn't used: the subscription brings about a redraw, in which the figures are
  // worked out anew.
  useSyncExternalStore(subscribeLastKnownBalance, lastKnown, lastKnown);
  // The snapshot is the message, so a change of money status redraws only when the text differs.
  const lock = () => (identity === null ? null : errorOf(screen.record(), identity));
  const error = useSyncExternalStore(subscribeMoneyStatus, lock, lock);

  // Tied to the turn as it was drawn, not the one current at the moment of the tap. A new turn
  // gives new functions, so an old set must not be kept.
  const actions = useMemo(
    () => ({
      refresh: screen.refresh,
      refreshIfStale: screen.refreshIfStale,
      recheck: screen.recheck,
      onRestriction: screen.onRestriction,
      refreshFunds: () => screen.refreshFunds(turn),
      verify: () => screen.verify(turn),
      submit: (selection: TradeSelection, quote: AggQuote | null) =>
        screen.act(turn, (scope, userId) =>
          attemptTrade(scope, marketTrade(selection, quote, false), userId),
        ),
      submitExit: (selection: TradeSelection, quote: AggQuote | null) =>
        screen.act(turn, (scope, userId) =>
          attemptTrade(scope, marketTrade(selection, quote, true), userId),
        ),
      recover: () => screen.act(turn, (scope, userId) => attemptTrade(scope, noSavedTrade, userId)),
    }),
    [screen, turn],
  );

  // Before the first record, a signed-in user counts as loading and a signed-out one doesn't.
  const record = focused ?? { ...freshRecord, loading: identity !== null };
  const { displayAccount, readAt, fencedCopy, ...shown } = record;
  // Handed over as a function, so the earlier balance is looked up only if the figures ask for it.
  const earlier = () => earlierBalance(identity, record.userId);
  return {
    ...shown,
    ...tradingFigures(record, { ...screen.memory(), earlier }, now()),
    ...actions,
    error,
    canVerify: canVerify(record),
    rechecking: screen.rechecking(),
  };
}

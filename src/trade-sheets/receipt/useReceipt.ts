/*
 * Connects a receipt reader to a React screen. The reader is made once per identity and order,
 * started when the screen gains focus and stopped when it loses it, while the component follows
 * its state through an external store subscription. The reader's methods are handed over detached,
 * so they must not depend on `this`.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { ownMarketRecord } from '../../markets/marketRecord';
import { monotonicNow } from '../../platform/monotonic';
import { onConnectionBack } from '../../server/connection';
import { getMe } from '../../server/endpoints/accounts';
import {
  getAggInsights,
  getAggOrder,
  getOrder,
  positionSnapshotsFor,
} from '../../server/endpoints/trading';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import { readQuotedSaving } from '../../trading/quotedSavings';
import { clearPendingTrade } from '../../wallet/pendingTrade';
import { moneySettled } from '../../wallet/tradingAccount';
import { playOrderEnd } from '../orderEnd';
import { consumeTradeHapticFeedback, discardTradeHapticFeedback } from '../tradeHaptics';
import type { ReceiptParams } from './naming';
import { createReceiptReader } from './receiptReader';

/**
 * Kept at module level so that the reader gets the same dependencies on each render and the memo
 * below need not list them.
 */
const setup = {
  now: serverNow,
  monotonic: monotonicNow,
  getMe,
  getAggOrder: (orderId: string) => getAggOrder(orderId),
  getOrder: (userId: string, orderId: string) => getOrder(userId, orderId),
  getAggInsights,
  getMarket: ownMarketRecord.read,
  positionSnapshotsFor,
  clearPendingTrade,
  moneySettled,
  readQuotedSaving,
  consumeTradeHapticFeedback,
  discardTradeHapticFeedback,
  playOrderEnd,
};

/** The receipt of one order, read while its screen has the focus. */
export function useReceipt(orderId: string, isAgg: boolean, params: ReceiptParams) {
  const { identity } = useSignedIn();
  const reader = useMemo(
    () => createReceiptReader({ identity, orderId, isAgg }, setup),
    [identity, orderId, isAgg],
  );
  // Params are compared by their text. A caller may pass a new object on each render, which would
  // otherwise stop and restart the reader every time.
  const key = JSON.stringify(params);
  useFocusEffect(
    useCallback(() => {
      reader.start(JSON.parse(key));
      return reader.stop;
    }, [reader, key]),
  );
  // Bound to mounting and not to focus, so the reader can be told of a returned connection while
  // it is stopped.
  useEffect(() => onConnectionBack(reader.connectionBack), [reader]);
  // `get` has to return the same object until something changes, or React would keep rendering
  // again.
  const { receipt, failed } = useSyncExternalStore(reader.subscribe, reader.get, reader.get);
  return {
    receipt,
    failed,
    checkAgain: reader.checkAgain,
    /** Whether a button drawn for a receipt may still act. */
    isCurrent: () => receipt !== null && reader.get().receipt === receipt,
  };
}

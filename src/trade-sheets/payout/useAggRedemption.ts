/*
 * Connects a payout claim to a React screen. The hook makes one claim store for each identity and
 * target, lets screen focus start and stop it, and renders from its state. Its `act` passes back
 * the data that was rendered, which the store compares with its own before anything is sent.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { randomUuid } from '../../platform/crypto';
import { onConnectionBack } from '../../server/connection';
import { getMe } from '../../server/endpoints/accounts';
import { getAggInsights, getAggRedemptions } from '../../server/endpoints/trading';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import {
  moneyStatus,
  openMoneyBeforeSend,
  openMoneyBehind,
  readOpenMoney,
  subscribeMoneyStatus,
} from '../../wallet/openMoney';
import { followOrder } from '../../wallet/openOrder';
import {
  readPendingRedemption,
  readRedemption,
  resolvePendingRedemption,
  submitRedemption,
} from '../../wallet/redemptions';
import { subscribeMoneySettled } from '../../wallet/tradingAccount';
import { claimOutcome, createClaim } from './claim';

/**
 * Kept outside the hook so it is the same object on each render and needs no place among the
 * memo's dependencies.
 */
const setup = {
  now: serverNow,
  randomUuid,
  getMe,
  getAggInsights,
  getAggRedemptions,
  readPendingRedemption,
  readRedemption,
  resolvePendingRedemption,
  submitRedemption,
  openMoneyBeforeSend,
  openMoneyBehind,
  readOpenMoney,
  followOrder,
  openRows: (identity: string) => moneyStatus(identity).open,
  subscribeMoneyStatus,
  subscribeMoneySettled,
};

export function useAggRedemption(outcomeIds?: string, redemptionId?: string) {
  const { identity } = useSignedIn();
  // A change of user or target makes a new store, so no state of the former one carries over.
  const claim = useMemo(
    () => createClaim({ identity, outcomeIds, redemptionId }, setup),
    [identity, outcomeIds, redemptionId],
  );
  useFocusEffect(useCallback(() => claim.focus(), [claim]));
  useEffect(
    () =>
      onConnectionBack(() => {
        // Only an empty sheet reads again when the connection returns; one that shows data stays
        // undisturbed.
        if (claim.get().data === null) void claim.refresh();
      }),
    [claim],
  );
  const state = useSyncExternalStore(claim.subscribe, claim.get, claim.get);
  return {
    ...state,
    outcome: claimOutcome(state.data),
    refresh: claim.refresh,
    act: () => claim.act(state.data),
    isCurrent: claim.isCurrent,
  };
}

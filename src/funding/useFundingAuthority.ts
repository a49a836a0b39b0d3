/*
 * Ties a funding scope to the life of a screen. The scope is the store: focus, a returning
 * connection and settled money are passed to it, and its snapshots come back through the
 * subscription to be turned into a record.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { onConnectionBack } from '../server/connection';
import { getMe } from '../server/endpoints/accounts';
import { getLegacyBalance, verifyAggFunding } from '../server/endpoints/trading';
import { useSignedIn } from '../session/signedIn';
import { subscribeMoneySettled } from '../wallet/tradingAccount';
import { createFundingScope, type FundingAuthority } from './fundingAuthority';

const CALLS = { getMe, getLegacyBalance, verifyAggFunding };

/** Which money system takes this person's deposits, read anew whenever the screen gains focus. */
export function useFundingAuthority(enabled = true): FundingAuthority {
  const { identity } = useSignedIn();
  // A new person or a change of `enabled` makes a new scope, and the effects below move over to
  // it.
  const scope = useMemo(
    () => createFundingScope(enabled ? identity : null, CALLS),
    [enabled, identity],
  );
  const snapshot = useSyncExternalStore(scope.subscribe, scope.get);
  useFocusEffect(
    useCallback(() => {
      scope.focus();
      return scope.blur;
    }, [scope]),
  );
  useEffect(() => onConnectionBack(scope.connectionBack), [scope]);
  useEffect(() => subscribeMoneySettled(scope.moneySettled), [scope]);
  // Memoized, so the object stays the same between renders until the snapshot, scope or identity
  // changes.
  return useMemo(() => ({ ...scope.record(snapshot), identity }), [identity, scope, snapshot]);
}

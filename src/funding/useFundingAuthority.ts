import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { useSignIn } from '../platform/signIn';
import { onConnectionBack } from '../server/connection';
import { getMe } from '../server/endpoints/accounts';
import { getLegacyBalance, verifyAggFunding } from '../server/endpoints/trading';
import { createFundingScope, type FundingAuthority } from './fundingAuthority';

const CALLS = { getMe, getLegacyBalance, verifyAggFunding };

/** Which money system takes this person's deposits, read anew whenever the screen gains focus. */
export function useFundingAuthority(enabled = true): FundingAuthority {
  const identity = useSignIn().user?.id ?? null;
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
  return useMemo(() => ({ ...scope.record(snapshot), identity }), [identity, scope, snapshot]);
}

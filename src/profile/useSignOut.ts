import { router } from 'expo-router';
import { useCallback } from 'react';
import { useSignIn } from '../platform/signIn';
import { getPushState, signOutWithPushCleanup } from '../push/session';
import { useLatest } from '../ui/useLatest';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';

/** Signs the viewer out and leaves for the start screen; false when they are still signed in. */
export function useSignOut() {
  const { user, logout } = useSignIn();
  const latest = useLatest({ identity: user?.id ?? null, logout });
  return useCallback(
    async (params?: { deleted: '1' }): Promise<boolean> => {
      const { identity } = latest.current;
      if (identity !== null) forgetLastKnownBalance(identity);
      await signOutWithPushCleanup(() => latest.current.logout()).catch(() => null);
      const state = getPushState();
      // The start screen sees a sign-out through that takes its time.
      const isLeaving = state.identity === null || state.transition === 'logout';
      if (isLeaving) router.dismissTo({ pathname: '/', params });
      return isLeaving;
    },
    [latest],
  );
}

import { useCallback } from 'react';
import { useSignIn } from '../platform/signIn';
import { getPushState, signOutWithPushCleanup } from '../push/session';
import { getSignedIn } from '../session/signedIn';
import { useLeave } from '../session/useLeave';
import { useLatest } from '../ui/useLatest';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';

/** Signs the viewer out and leaves for the start screen; false when they are still signed in. */
export function useSignOut() {
  const { logout } = useSignIn();
  const leave = useLeave();
  const latest = useLatest(logout);
  return useCallback(
    async (params?: { deleted: '1' }): Promise<boolean> => {
      const { identity } = getSignedIn();
      if (identity !== null) forgetLastKnownBalance(identity);
      await signOutWithPushCleanup(() => latest.current()).catch(() => null);
      const state = getPushState();
      // The start screen sees a sign-out through that takes its time.
      const isLeaving = state.identity === null || state.transition === 'logout';
      if (isLeaving) leave(params);
      return isLeaving;
    },
    [latest, leave],
  );
}

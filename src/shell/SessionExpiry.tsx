import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { readAccessToken, useSignIn } from '../platform/signIn';
import {
  getPushState,
  isCurrentPushAuth,
  signOutWithPushCleanup,
  subscribePushState,
} from '../push/session';
import { getMe } from '../server/endpoints/accounts';
import { setSessionRejectedHandler } from '../server/request';
import { wasAccountDeleted } from '../session/deletedAccount';
import { createSessionWatch } from '../session/sessionWatch';
import { useLatest } from '../ui/useLatest';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';

export function SessionExpiry(): null {
  const { ready, user, logout } = useSignIn();
  const router = useRouter();
  const latest = useLatest({ identity: ready ? (user?.id ?? null) : null, logout, router });

  useEffect(() => {
    const watch = createSessionWatch({
      identity: () => latest.current.identity,
      accessToken: readAccessToken,
      readAccount: () => getMe(),
      forgetBalance: forgetLastKnownBalance,
      signOut: () => signOutWithPushCleanup(() => latest.current.logout()),
      pushState: getPushState,
      isCurrent: isCurrentPushAuth,
      wasDeleted: wasAccountDeleted,
      // A turn later: the gate leaves a shareable screen first, and would take the reason away.
      leave: (reason) =>
        setTimeout(() =>
          latest.current.router.dismissTo({ pathname: '/', params: { [reason]: '1' } }),
        ),
    });
    setSessionRejectedHandler(watch.rejected);
    const unsubscribe = subscribePushState(watch.settle);
    watch.settle();
    return () => {
      setSessionRejectedHandler(null);
      unsubscribe();
    };
  }, [latest]);

  return null;
}

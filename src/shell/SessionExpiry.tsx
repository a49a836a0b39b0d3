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
import { getSignedIn } from '../session/signedIn';
import { useLeave } from '../session/useLeave';
import { useLatest } from '../ui/useLatest';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';

export function SessionExpiry(): null {
  const kit = useSignIn();
  const leave = useLeave();
  const latest = useLatest(kit);

  useEffect(() => {
    const watch = createSessionWatch({
      identity: () => {
        const { ready, identity } = getSignedIn();
        return ready ? identity : null;
      },
      hasStoredSession: () => latest.current.storedUsers.length > 0,
      accessToken: readAccessToken,
      readAccount: () => getMe(),
      forgetBalance: forgetLastKnownBalance,
      signOut: () => signOutWithPushCleanup(() => latest.current.logout()),
      pushState: getPushState,
      isCurrent: isCurrentPushAuth,
      wasDeleted: wasAccountDeleted,
      // A turn later: the gate leaves a shareable screen first, and would take the reason away.
      leave: (reason) => setTimeout(() => leave({ [reason]: '1' })),
    });
    setSessionRejectedHandler(watch.rejected);
    const unsubscribe = subscribePushState(watch.settle);
    watch.settle();
    return () => {
      setSessionRejectedHandler(null);
      unsubscribe();
    };
  }, [latest, leave]);

  return null;
}

/*
 * Draws nothing and ties one session watch to the events that may show that a session has ended or
 * can go on: a rejected request, a change of push state, a returning connection, the app coming to
 * the front, and a change in the number of stored users. The watch gets its readings and actions
 * as functions, so it asks for them when it needs them. A separate effect takes up a sign-out that
 * is still pending.
 */
import { useEffect, useMemo, useRef } from 'react';
import { onAppActive } from '../platform/appState';
import { monotonicNow } from '../platform/monotonic';
import { readAccessToken, useSignIn } from '../platform/signIn';
import {
  getPushState,
  isCurrentPushAuth,
  signOutWithPushCleanup,
  subscribePushState,
  usePushSession,
} from '../push/session';
import { askForSignsOfLife, onConnectionBack, tellConnectionBack } from '../server/connection';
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
  // The watch reads the kit through `latest`, so it calls the current `logout` without being built
  // again whenever the kit changes.
  const latest = useLatest(kit);

  const watch = useMemo(
    () =>
      createSessionWatch({
        // Null is also the answer while the session isn't ready, so an identity that is still
        // unsettled is not passed on.
        identity: () => {
          const { ready, identity } = getSignedIn();
          return ready ? identity : null;
        },
        hasStoredSession: () => latest.current.storedUsers.length > 0,
        accessToken: readAccessToken,
        readAccount: getMe,
        forgetBalance: forgetLastKnownBalance,
        signOut: () => signOutWithPushCleanup(() => latest.current.logout()),
        pushState: getPushState,
        isCurrent: isCurrentPushAuth,
        wasDeleted: wasAccountDeleted,
        // A turn later: the gate leaves a shareable screen first, and would take the reason away.
        leave: (reason) => setTimeout(() => leave({ [reason]: '1' })),
        goOn: tellConnectionBack,
        now: monotonicNow,
      }),
    [latest, leave],
  );

  useEffect(askForSignsOfLife, []);
  useEffect(() => {
    // Each call returns its own remover. All of them run before a new watch is tied in, or the old
    // one would go on answering the same events.
    const removers = [
      setSessionRejectedHandler(watch.rejected),
      subscribePushState(watch.settle),
      onConnectionBack(watch.retry),
      onAppActive((active) => active && watch.retry()),
    ];
    return () => {
      for (const remove of removers) remove();
    };
  }, [watch]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a stored session may turn out to have ended.
  useEffect(watch.settle, [watch, kit.storedUsers.length]);

  const { ready, identity, phase } = usePushSession().state;
  const isCutShort = ready && identity !== null && phase === 'auth_signout_pending';
  const isResumed = useRef(false);
  useEffect(() => {
    // The ref is set before the call, so a later change of state can't start the same sign-out
    // twice while this component stays mounted.
    if (!isCutShort || isResumed.current) return;
    // A link may have opened the app on another screen than the one that shows how it goes on.
    isResumed.current = true;
    void signOutWithPushCleanup(() => latest.current.logout());
  }, [isCutShort, latest]);

  return null;
}

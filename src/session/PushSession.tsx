import { usePathname, useRootNavigationState, useRouter } from 'expo-router';
import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { onAppActive } from '../platform/appState';
import { lastResponse, onResponse, onTokenChange } from '../platform/notifications';
import {
  consumePendingPushTap,
  getPushAuthRender,
  receivePushTap,
  reconcilePendingPushTap,
  syncPushRegistration,
  usePushSession,
} from '../push/session';

/** A device without a push facility still gets the others. */
function attempt<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}

function syncSignedIn() {
  const { ready, identity } = getPushAuthRender();
  if (ready && identity !== null) void syncPushRegistration().catch(() => undefined);
}

export function PushSession(): null {
  const { auth, state } = usePushSession();
  const router = useRouter();
  const path = usePathname();
  const navigationKey = useRootNavigationState()?.key;
  const screen = useRef({ path, navigationKey, router });
  useLayoutEffect(() => {
    screen.current = { path, navigationKey, router };
  });

  const openTap = useCallback(() => {
    reconcilePendingPushTap();
    const { path: shown, navigationKey: ready, router: latest } = screen.current;
    if (!ready || shown === '/' || shown === '/setup') return;
    if (consumePendingPushTap() && shown !== '/notifications') latest.push('/notifications');
  }, []);

  useEffect(() => {
    const take = (response: unknown) => {
      receivePushTap(response);
      openTap();
    };
    const removers = [
      attempt(() => onAppActive((active) => active && syncSignedIn())),
      attempt(() => onTokenChange(syncSignedIn)),
      attempt(() => onResponse(take)),
    ];
    attempt(() => {
      const opening = lastResponse();
      if (opening) take(opening);
    });
    return () => {
      for (const remove of removers) remove?.();
    };
  }, [openTap]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every new version of the sign-in syncs.
  useEffect(() => {
    if (state.transition === null) syncSignedIn();
  }, [auth.version, state.transition]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: any of these can free a waiting tap.
  useEffect(openTap, [openTap, state, auth.version, path, navigationKey]);

  return null;
}

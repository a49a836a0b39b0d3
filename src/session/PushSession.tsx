import { useGlobalSearchParams, usePathname, useRootNavigationState, useRouter } from 'expo-router';
import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { createListeners } from '../lib/listeners';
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
import { onConnectionBack } from '../server/connection';

/** Somebody wants to see a notification, which an inbox that is open doesn't show yet. */
export const notificationTapped = createListeners();

/** A device without a push facility still gets the others. */
function attempt<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}

function sync() {
  if (getPushAuthRender().ready) void syncPushRegistration().catch(() => undefined);
}

export function PushSession(): null {
  const { auth, state } = usePushSession();
  const router = useRouter();
  const path = usePathname();
  const { view } = useGlobalSearchParams();
  const navigationKey = useRootNavigationState()?.key;
  // The first steps come first; who only adds funds has taken them.
  const isStarting = path === '/' || (path === '/setup' && view !== 'funds');
  const screen = useRef({ path, isStarting, navigationKey, router });
  useLayoutEffect(() => {
    screen.current = { path, isStarting, navigationKey, router };
  });

  const openTap = useCallback(() => {
    reconcilePendingPushTap();
    const shown = screen.current;
    if (!shown.navigationKey || shown.isStarting || !consumePendingPushTap()) return;
    notificationTapped.emit();
    if (shown.path !== '/notifications') shown.router.push('/notifications');
  }, []);

  useEffect(() => {
    const take = (response: unknown) => {
      receivePushTap(response);
      openTap();
    };
    const removers = [
      onConnectionBack(sync),
      attempt(() => onAppActive((active) => active && sync())),
      attempt(() => onTokenChange(sync)),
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
    if (state.transition === null) sync();
  }, [auth.version, state.transition]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: any of these can free a waiting tap.
  useEffect(openTap, [openTap, state, auth.version, path, navigationKey]);

  return null;
}

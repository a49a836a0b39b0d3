/*
 * Builds one push facade when the module loads, wires it to the platform modules and exports its
 * functions, so every importer works on the same push state. The hook feeds sign-in changes into
 * that facade: it records an auth while rendering, announces it after commit and subscribes to the
 * resulting state.
 */
import { useLayoutEffect, useMemo, useSyncExternalStore } from 'react';
import { appInfo } from '../platform/appInfo';
import { randomUuid, sha256Hex } from '../platform/crypto';
import * as notifications from '../platform/notifications';
import { secureStore } from '../platform/secureStore';
import { readAccessToken, useSignIn } from '../platform/signIn';
import { followCall } from '../server/connection';
import { API_BASE } from '../server/releaseProfile';
import type { PushAuthRender } from './authRenders';
import { createPushFacade } from './facade';
import { readLegacyRecord } from './legacyRecord';
import { getNativePushJournal } from './nativeJournal';
import type { PushState } from './pushState';

export type { PushAuthRender } from './authRenders';
export type { PushAuthGuard } from './facade';
export type { PushState, PushTransitionResult } from './pushState';

export const {
  recordPushAuthRender,
  getPushAuthRender,
  observePushAuth,
  getPushState,
  subscribePushState,
  isCurrentPushAuth,
  getPushAuthGuard,
  capturePushAuth,
  isCurrentPushGuard,
  syncPushRegistration,
  runLoginTransition,
  signOutWithPushCleanup,
  receivePushTap,
  reconcilePendingPushTap,
  consumePendingPushTap,
  discardPendingPushTap,
} = createPushFacade({
  origin: API_BASE,
  journal: getNativePushJournal(API_BASE, 'android'),
  fetch: (url, init) => followCall(fetch(url, init)),
  digest: sha256Hex,
  randomUUID: randomUuid,
  readAccessToken,
  // The reader is passed as a function, so loading this module does not touch the secure store.
  readLegacyRecord: () => readLegacyRecord(() => secureStore.get('murn.push.registration')),
  projectId: appInfo.projectId,
  notifications: {
    // Any access other than 'granted' counts as not permitted.
    isPermitted: async () => (await notifications.pushAccess()) === 'granted',
    deviceToken: notifications.devicePushToken,
    dismissAll: notifications.dismissAll,
    // The async wrapper turns a synchronous throw into a rejected promise.
    lastResponse: async () => notifications.lastResponse(),
    clearLastResponse: async () => notifications.clearLastResponse(),
  },
});

export function usePushSession(): { auth: PushAuthRender; state: PushState } {
  const { ready, user } = useSignIn();
  const identity = user?.id ?? null;
  // Recorded during render, so the auth exists before the layout effect announces it, and again
  // only when readiness or identity changes, not on each render.
  const auth = useMemo(() => recordPushAuthRender({ ready, identity }), [ready, identity]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new version is handed over once.
  useLayoutEffect(() => observePushAuth(), [auth.version]);
  const state = useSyncExternalStore(subscribePushState, getPushState, getPushState);
  // Keeps the returned object the same until one of its parts changes, so callers can use it as a
  // dependency.
  return useMemo(() => ({ auth, state }), [auth, state]);
}

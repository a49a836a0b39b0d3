import { useEffect, useSyncExternalStore } from 'react';
import { singleFlight } from '../lib/singleFlight';
import { createState } from '../lib/state';
import { appInfo } from '../platform/appInfo';
import { onAppActive } from '../platform/appState';
import {
  askForPushAccess,
  type PushAccess,
  pushAccess as readAccess,
} from '../platform/notifications';
import { syncPushRegistration } from './session';

type Parts = {
  /** Null where no push can come anyway. */
  read: () => Promise<PushAccess | null>;
  ask: () => Promise<PushAccess>;
  register: () => Promise<unknown>;
};

export function createPushAccess({ read, ask, register }: Parts) {
  const state = createState<{ access: PushAccess | null }>({ access: null });
  return {
    get: () => state.get().access,
    subscribe: state.subscribe,

    /** The user may have changed it in the settings meanwhile. */
    async look(): Promise<void> {
      const access = await read().catch(() => null);
      if (access !== state.get().access) state.set({ access });
    },

    ask: singleFlight(async () => {
      const access = await ask().catch(() => null);
      if (access === null) return;
      state.set({ access });
      if (access === 'granted') register().catch(() => undefined);
    }),
  };
}

export const pushAccess = createPushAccess({
  read: async () => (appInfo.projectId === null ? null : readAccess()),
  ask: askForPushAccess,
  register: syncPushRegistration,
});

/** Null until it is known. */
export function usePushAccess(): PushAccess | null {
  useEffect(() => {
    void pushAccess.look();
    return onAppActive((active) => {
      if (active) void pushAccess.look();
    });
  }, []);
  return useSyncExternalStore(pushAccess.subscribe, pushAccess.get);
}

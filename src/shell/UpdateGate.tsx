/*
 * Holds the app back until the update gate is ready, then draws it, with the update screen on top
 * for as long as the gate says `blocked`. The gate is a store outside React that is created once
 * per mount, started in an effect and read as a snapshot. It gets the policy request, the storage
 * and the app's activity handed in. The children stay mounted below the cover, so a block that is
 * lifted gives them back with their state.
 */
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { BackHandler, Keyboard, StyleSheet, View } from 'react-native';
import { appInfo } from '../platform/appInfo';
import { isAppActive, onAppActive } from '../platform/appState';
import { secureStore } from '../platform/secureStore';
import { API_BASE } from '../server/releaseProfile';
import { AppCovered } from '../ui/Overlay';
import { unspoken } from '../ui/unspoken';
import './buildIdentity';
import { UpdateRequired } from './UpdateRequired';
import { createUpdateGate, type GateState } from './updateGateStore';
import { parseBuild } from './updatePolicy';

// This build is updated by its store, never by us.
const STORE_APPLICATION_ID = 'app.murn.mobile';
const REQUEST_LIMIT_MS = 8_000;

/**
 * Rejects on a timeout, a failed connection, an error status or a body that isn't JSON, so the
 * gate has one kind of failure to deal with.
 */
async function fetchPolicy(): Promise<unknown> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), REQUEST_LIMIT_MS);
  try {
    const reply = await fetch(`${API_BASE}/app-version`, {
      headers: { Accept: 'application/json' },
      signal: limit.signal,
    });
    if (!reply.ok) throw new Error(`No update policy: ${reply.status}`);
    // The `await` keeps `finally` from clearing the timer before the body is read, so the limit
    // covers the body as well.
    return await reply.json();
  } finally {
    clearTimeout(timer);
  }
}

const appGate = () =>
  createUpdateGate({
    platform: appInfo.platform,
    installed:
      appInfo.applicationId === STORE_APPLICATION_ID ? null : parseBuild(appInfo.buildVersion),
    storage: secureStore,
    fetchPolicy,
    isActive: isAppActive,
    onActive: onAppActive,
  });

export function useUpdateGate(): GateState {
  // The function itself is passed, so React calls it for the first render only.
  const [gate] = useState(appGate);
  // `start` returns its own stop function, which the effect hands on as its cleanup.
  useEffect(() => gate.start(), [gate]);
  return useSyncExternalStore(gate.subscribe, gate.get);
}

export function UpdateGate({ children }: { children: ReactNode }) {
  const { ready, blocked, downloadUrl } = useUpdateGate();

  useEffect(() => {
    if (!blocked) return;
    Keyboard.dismiss();
    // The newest handler is asked first, and `true` ends the round. Back therefore leaves the app
    // instead of moving the screens under the cover.
    const back = BackHandler.addEventListener('hardwareBackPress', () => {
      BackHandler.exitApp();
      return true;
    });
    return () => back.remove();
  }, [blocked]);

  if (!ready) return null;
  return (
    <View style={styles.fill}>
      <View
        style={styles.fill}
        {...(blocked ? unspoken : null)}
        // Only browsers know it: keeps the keyboard out of the covered app.
        {...{ inert: blocked }}
      >
        <AppCovered.Provider value={blocked}>{children}</AppCovered.Provider>
      </View>
      {blocked ? (
        <View style={StyleSheet.absoluteFill}>
          <UpdateRequired downloadUrl={downloadUrl} />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

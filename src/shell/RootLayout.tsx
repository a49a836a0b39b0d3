/*
 * Keeps the splash screen up from import on and mounts FontGate beneath it.
 */
import './polyfills';
import './longLived';
import * as SplashScreen from 'expo-splash-screen';
import { useState } from 'react';
import { FontGate } from './FontGate';

SplashScreen.preventAutoHideAsync().catch(() => undefined);

export function RootLayout() {
  const [attempt, setAttempt] = useState(0);
  // A new key remounts FontGate on each retry, so its font loading state starts afresh.
  return <FontGate key={attempt} onRetry={() => setAttempt((last) => last + 1)} />;
}

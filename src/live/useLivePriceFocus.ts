import { useIsFocused } from 'expo-router';
import { useSyncExternalStore } from 'react';
import { appActivity, onAppActive } from '../platform/appState';

const isPresent = () => appActivity() !== 'background';

/** True while the screen is focused and the app is not in the background. */
export function useLivePriceFocus(): boolean {
  const present = useSyncExternalStore(onAppActive, isPresent);
  return useIsFocused() && present;
}

import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { BackHandler } from 'react-native';
import { useLatest } from './useLatest';

/** While the screen is focused and a handler is given, the hardware back button runs it instead. */
export function useAndroidBack(onBack?: () => void) {
  const latest = useLatest(onBack);
  const present = Boolean(onBack);
  useFocusEffect(
    useCallback(() => {
      if (!present) return;
      const listener = BackHandler.addEventListener('hardwareBackPress', () => {
        if (!latest.current) return false;
        latest.current();
        return true;
      });
      return () => listener.remove();
    }, [latest, present]),
  );
}

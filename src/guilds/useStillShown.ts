import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/** Tells, after a request, whether its screen is still the one in front, and may lead on. */
export function useStillShown(): () => boolean {
  const isShown = useRef(false);
  useFocusEffect(
    useCallback(() => {
      isShown.current = true;
      return () => {
        isShown.current = false;
      };
    }, []),
  );
  return useCallback(() => isShown.current, []);
}

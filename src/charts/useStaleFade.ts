import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';

export const STALE_OPACITY = 0.3;
export const STALE_FADE_MS = 180;

/** Lines dim when their data has gone stale, and are back at once when it is fresh. */
export function useStaleFade(stale: boolean, animate: boolean) {
  const [opacity] = useState(() => new Animated.Value(stale ? STALE_OPACITY : 1));
  useEffect(() => {
    if (!stale || !animate) {
      opacity.setValue(stale ? STALE_OPACITY : 1);
      return;
    }
    const fade = Animated.timing(opacity, {
      toValue: STALE_OPACITY,
      duration: STALE_FADE_MS,
      easing: Easing.out(Easing.quad),
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    fade.start();
    return () => fade.stop();
  }, [opacity, stale, animate]);
  return opacity;
}

import { useMemo } from 'react';
import type { Animated } from 'react-native';

/** The two copies of a page's title row swap within the first point of scroll. */
export function useHandover(scrollY: Animated.Value, restingOffset: number) {
  return useMemo(() => {
    const over = (outputRange: [number, number]) =>
      scrollY.interpolate({
        inputRange: [restingOffset, restingOffset + 1],
        outputRange,
        extrapolate: 'clamp',
      });
    return { pinned: over([0, 1]), inPage: over([1, 0]) };
  }, [restingOffset, scrollY]);
}

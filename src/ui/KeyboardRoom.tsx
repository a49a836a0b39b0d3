import { useEffect } from 'react';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { watchKeyboard } from './KeyboardWatch';
import { keyboardMotion } from './keyboardMotion';

/**
 * Keeps a column clear of the keyboard. Stands last in one that reaches the window's bottom edge,
 * `atRest` points high, and grows with the keyboard; a scroll view above it shrinks by as much.
 */
export function KeyboardRoom({ atRest = 0 }: { atRest?: number }) {
  useEffect(watchKeyboard, []);
  const room = useAnimatedStyle(() => ({ height: Math.max(atRest, keyboardMotion.get()) }));
  return <Animated.View style={room} />;
}

/*
 * Loops one animated value from 0 to 1 and hands it out as an angle, so 0.25 reads as 90deg. The
 * value outlives redraws, while the loop starts and stops with the reduce-motion setting.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from './nativeDriver';
import { useReduceMotion } from './useReduceMotion';

const TURN_MS = 900;

/** The angle of a ring that turns only while motion is known to be wanted. */
export function useTurn() {
  const reduceMotion = useReduceMotion();
  const [turn] = useState(() => new Animated.Value(0));

  useEffect(() => {
    // Null, the setting not yet known, also keeps the ring still.
    if (reduceMotion !== false) return;
    const loop = Animated.loop(
      Animated.timing(turn, {
        toValue: 1,
        duration: TURN_MS,
        easing: Easing.linear,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      }),
    );
    loop.start();
    // Stopping alone would leave the ring tilted at its last angle.
    return () => {
      loop.stop();
      turn.setValue(0);
    };
  }, [reduceMotion, turn]);

  return turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });
}

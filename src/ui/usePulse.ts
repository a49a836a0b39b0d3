import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { nativeDriver } from './nativeDriver';
import { useReduceMotion } from './useReduceMotion';

const LEG_MS = 600;
const LOW = 0.45;

/** An opacity that breathes while `active` and motion is known to be wanted, and otherwise rests at 1. */
export function usePulse(active = true) {
  const reduceMotion = useReduceMotion();
  const [opacity] = useState(() => new Animated.Value(1));
  const runs = active && reduceMotion === false;

  useEffect(() => {
    if (!runs) return;
    const leg = (toValue: number) =>
      Animated.timing(opacity, {
        toValue,
        duration: LEG_MS,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      });
    const loop = Animated.loop(Animated.sequence([leg(LOW), leg(1)]));
    loop.start();
    return () => {
      loop.stop();
      opacity.setValue(1);
    };
  }, [opacity, runs]);

  return opacity;
}

import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from './nativeDriver';
import { useReduceMotion } from './useReduceMotion';

type Breath = { low: number; legMs: number; easing?: (value: number) => number };

const BREATH: Breath = { low: 0.45, legMs: 600 };
const SLOW_BREATH: Breath = { low: 0.55, legMs: 750, easing: Easing.inOut(Easing.quad) };

/** An opacity that breathes while `active` and motion is known to be wanted, and otherwise rests at 1. */
export function usePulse(active = true, { low, legMs, easing } = BREATH) {
  const reduceMotion = useReduceMotion();
  const [opacity] = useState(() => new Animated.Value(1));
  const runs = active && reduceMotion === false;

  useEffect(() => {
    if (!runs) return;
    const leg = (toValue: number) =>
      Animated.timing(opacity, {
        toValue,
        duration: legMs,
        easing,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      });
    const loop = Animated.loop(Animated.sequence([leg(low), leg(1)]));
    loop.start();
    return () => {
      loop.stop();
      opacity.setValue(1);
    };
  }, [easing, legMs, low, opacity, runs]);

  return opacity;
}

/** A slower one, for the placeholders of a receipt. */
export const useSkeletonPulse = (enabled = true) => usePulse(enabled, SLOW_BREATH);

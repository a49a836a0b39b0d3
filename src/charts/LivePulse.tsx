/*
 * Repeats a growing, fading ring around a point, driven by one phase that runs from 0 to 1.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { useReduceMotion } from '../ui/useReduceMotion';

export const PULSE_R = 12;
export const PULSE_MS = 1600;

const DOT_R = 4;

type Props = { x: number; y: number; color: string };

function PulsingRing({ x, y, color }: Props) {
  const phase = useSharedValue(0);
  useEffect(() => {
    const turn = { duration: PULSE_MS, easing: Easing.linear, reduceMotion: ReduceMotion.Never };
    // The -1 repeats without end, and false starts each turn at 0 instead of running back.
    phase.set(withRepeat(withTiming(1, turn), -1, false, undefined, ReduceMotion.Never));
    return () => cancelAnimation(phase);
  }, [phase]);
  // The radius grows from 4 to 12 while the opacity falls from 0.35 to 0, so the jump back to the
  // start happens unseen.
  const ring = useAnimatedStyle(() => ({
    opacity: (1 - phase.get()) * 0.35,
    transform: [{ scale: (DOT_R + phase.get() * (PULSE_R - DOT_R)) / PULSE_R }],
  }));
  const place = { left: x - PULSE_R, top: y - PULSE_R, backgroundColor: color };
  return <Animated.View testID="live-price-pulse" style={[styles.ring, place, ring]} />;
}

/** A ring that breathes out of a line's end. */
export function LivePulse(props: Props) {
  // Only a definite false shows the ring; an answer still unknown shows none.
  return useReduceMotion() === false ? <PulsingRing {...props} /> : null;
}

const styles = StyleSheet.create({
  ring: {
    position: 'absolute',
    width: 2 * PULSE_R,
    height: 2 * PULSE_R,
    borderRadius: PULSE_R,
    pointerEvents: 'none',
  },
});

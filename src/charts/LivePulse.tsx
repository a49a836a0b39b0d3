import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedProps,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg from 'react-native-svg';
import { useReduceMotion } from '../ui/useReduceMotion';
import { AnimatedCircle } from './animatedShapes';

export const PULSE_R = 12;
export const PULSE_MS = 1600;

const DOT_R = 4;

type Props = { x: number; y: number; color: string };

function PulsingRing({ x, y, color }: Props) {
  const phase = useSharedValue(0);
  useEffect(() => {
    const turn = { duration: PULSE_MS, easing: Easing.linear, reduceMotion: ReduceMotion.Never };
    phase.set(withRepeat(withTiming(1, turn), -1, false, undefined, ReduceMotion.Never));
    return () => cancelAnimation(phase);
  }, [phase]);
  const ring = useAnimatedProps(() => ({
    r: DOT_R + phase.get() * (PULSE_R - DOT_R),
    opacity: (1 - phase.get()) * 0.35,
  }));
  return (
    <View testID="live-price-pulse" style={[styles.box, { left: x - PULSE_R, top: y - PULSE_R }]}>
      <Svg width={2 * PULSE_R} height={2 * PULSE_R}>
        <AnimatedCircle cx={PULSE_R} cy={PULSE_R} fill={color} animatedProps={ring} />
      </Svg>
    </View>
  );
}

/** A ring that breathes out of a line's end. */
export function LivePulse(props: Props) {
  return useReduceMotion() === false ? <PulsingRing {...props} /> : null;
}

const styles = StyleSheet.create({
  box: { position: 'absolute', width: 2 * PULSE_R, height: 2 * PULSE_R, pointerEvents: 'none' },
});

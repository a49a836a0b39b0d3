/*
 * Draws a small ring that empties as a quote runs out. One shared value, `left`, holds the share
 * of life remaining, from 1 down to 0; the effect sets and animates it, and the animated props
 * turn it into a dash offset on the upper circle. During a refresh the ring fills up instead, and
 * the end of the refresh starts the run down again.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedProps,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { AnimatedCircle } from '../charts/animatedShapes';
import { serverNow } from '../server/serverClock';
import { colors } from '../ui/theme';
import { unspoken } from '../ui/unspoken';

type Props = { quoteKey: string; expiresAt: number; quotedAt: number; refreshing: boolean };

/**
 * Circumference for a radius of 8, about 50.27. It serves as dash length and as full offset, so it
 * must change together with the `r` of the circles.
 */
export const RING_C = 2 * Math.PI * 8;
const REFILL_MS = 250;

/** Runs down over the life of a quote. */
export function QuoteRing({ quoteKey, expiresAt, quotedAt, refreshing }: Props) {
  const left = useSharedValue(1);
  // At 1 the offset is 0 and the ring is full; at 0.25 it is about 37.7, which leaves a quarter
  // drawn.
  const arc = useAnimatedProps(() => ({ strokeDashoffset: RING_C * (1 - left.get()) }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new quote starts afresh even with the same times.
  useEffect(() => {
    // It tells the time, so it runs for everyone.
    const reduceMotion = ReduceMotion.Never;
    const remaining = expiresAt - serverNow();
    const life = expiresAt - quotedAt;
    if (refreshing) {
      left.set(
        withTiming(1, { duration: REFILL_MS, easing: Easing.out(Easing.ease), reduceMotion }),
      );
    } else {
      // A quote that lives 30 s and has 12 s left starts at 0.4. The clamp covers a clock that
      // lies outside the quote's life, and a life of zero or less shows an empty ring instead of
      // dividing by it.
      left.set(life > 0 ? Math.min(1, Math.max(0, remaining / life)) : 0);
      if (remaining > 0) {
        // Linear over exactly the time left, so the ring is empty at the moment of expiry.
        left.set(withTiming(0, { duration: remaining, easing: Easing.linear, reduceMotion }));
      }
    }
    // Stops the running animation before the next quote sets its own, and on unmount.
    return () => cancelAnimation(left);
  }, [expiresAt, left, quoteKey, quotedAt, refreshing]);

  return (
    <View {...unspoken}>
      <Svg width={20} height={20} viewBox="0 0 20 20" fill="none">
        <Circle cx={10} cy={10} r={8} stroke={colors.neutralTapped} strokeWidth={2.5} />
        <AnimatedCircle
          animatedProps={arc}
          cx={10}
          cy={10}
          r={8}
          stroke={colors.textHigh}
          strokeWidth={2.5}
          strokeLinecap="round"
          strokeDasharray={[RING_C, RING_C]}
          transform="rotate(-90 10 10)"
        />
      </Svg>
    </View>
  );
}

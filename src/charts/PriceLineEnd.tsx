/*
 * Draws the dot at a line's end, with an optional guide across the plot and an optional halo. Each
 * part reads the shared tip in its own animated style, so a moving tip needs no React render.
 * While the tip is null the parts stay mounted at opacity 0.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Line } from 'react-native-svg';
import { PULSE_MS } from './LivePulse';
import { PLOT_INSET } from './plot';

const DOT_R = 4;
const HALO_R = 11;

/** Where a line ends, and whether it still goes on. */
export type LineTip = { x: number; y: number; beats: boolean };

type Props = {
  tip: Readonly<Pick<SharedValue<LineTip | null>, 'get'>>;
  clock: SharedValue<number>;
  color: string;
  width: number;
  /** A dashed line across the plot at the current price. */
  hasGuide: boolean;
  hasHalo: boolean;
};

/** A line's end: views of their own, so that their movement repaints nothing. */
export const PriceLineEnd = memo(function PriceLineEnd({
  tip,
  clock,
  color,
  width,
  hasGuide,
  hasHalo,
}: Props) {
  const guide = useAnimatedStyle(() => {
    const end = tip.get();
    return { opacity: end ? 0.5 : 0, transform: [{ translateY: end?.y ?? 0 }] };
  });
  const dot = useAnimatedStyle(() => {
    const end = tip.get();
    return {
      opacity: end ? 1 : 0,
      transform: [{ translateX: end?.x ?? 0 }, { translateY: end?.y ?? 0 }],
    };
  });
  const halo = useAnimatedStyle(() => {
    const end = tip.get();
    // The beat is read off the shared clock and needs no animation of its own. At 4000 the
    // remainder by 1600 is 800, so the phase is 0.5, the radius 7.5 and the opacity 0.1.
    const phase = (clock.get() % PULSE_MS) / PULSE_MS;
    // A tip that no longer beats loses its halo but keeps its dot.
    return {
      opacity: end?.beats ? (1 - phase) * 0.2 : 0,
      transform: [
        { translateX: end?.x ?? 0 },
        { translateY: end?.y ?? 0 },
        { scale: (DOT_R + (HALO_R - DOT_R) * phase) / HALO_R },
      ],
    };
  });
  const backgroundColor = color;
  return (
    <>
      {hasGuide ? (
        <Animated.View testID="price-line-current-guide" style={[styles.guide, guide]}>
          <Svg width={width - 2 * PLOT_INSET} height={1}>
            <Line
              x1={0}
              x2={width - 2 * PLOT_INSET}
              y1={0.5}
              y2={0.5}
              stroke={color}
              strokeWidth={1}
              strokeDasharray={[3, 3]}
            />
          </Svg>
        </Animated.View>
      ) : null}
      <Animated.View style={[styles.dot, { backgroundColor }, dot]} />
      {hasHalo ? (
        <Animated.View testID="live-price-halo" style={[styles.halo, { backgroundColor }, halo]} />
      ) : null}
    </>
  );
});

/**
 * Shifting by minus the radius puts the centre on the parent's origin. A translation by the tip's
 * x and y then lands the centre there, and the halo scales around it.
 */
const circle = (radius: number) =>
  ({
    position: 'absolute',
    left: -radius,
    top: -radius,
    width: 2 * radius,
    height: 2 * radius,
    borderRadius: radius,
  }) as const;

const styles = StyleSheet.create({
  guide: { position: 'absolute', left: PLOT_INSET, top: -0.5, height: 1 },
  dot: circle(DOT_R),
  halo: circle(HALO_R),
});

/*
 * Holds its children at the height of one value on a moving scale. The position is worked out in
 * an animated style from the shared scale, so it follows without a React render.
 */
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { PLOT_INSET } from './plot';
import type { PriceLineScale } from './usePriceLineScale';

type Props = {
  scale: PriceLineScale;
  value: number;
  height: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
  clampToPlot?: boolean;
};

/** A marker that stays at its value while the scale moves. */
export function AnimatedPriceReference({
  scale,
  value,
  height,
  style,
  children,
  clampToPlot = false,
}: Props) {
  const place = useAnimatedStyle(() => {
    const [min, max] = scale.get();
    // On a scale from 10 to 20, 15 has a share of 0.5 and lands at mid-height. The tiny divisor
    // keeps a flat scale from dividing by zero.
    const share = (value - min) / Math.max(1e-9, max - min);
    const y = PLOT_INSET + (1 - share) * (height - 2 * PLOT_INSET);
    // In a plot lower than two insets, the top inset wins.
    const lowest = Math.max(PLOT_INSET, height - PLOT_INSET);
    const top = clampToPlot ? Math.max(PLOT_INSET, Math.min(lowest, y)) : y;
    return { transform: [{ translateY: top }] };
  });
  return (
    <Animated.View style={[style, { top: 0, pointerEvents: 'none' }, place]}>
      {children}
    </Animated.View>
  );
}

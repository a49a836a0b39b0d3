/*
 * Shows a faint, pulsing bar at a given height while a line is awaited. One effect drives its
 * opacity and another its height; the pulse is multiplied into the opacity, so fade and pulse can
 * run at once.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import { unspoken } from '../ui/unspoken';
import { usePulse } from '../ui/usePulse';
import { DRAW_ON_MS } from './drawOn';
import { SCALE_FADE_MS } from './labelFade';
import { PLOT_INSET } from './plot';

const FAINT = 0.4;

type Props = { visible: boolean; y: number; color: string; width: number; animate: boolean };

function moveTo(value: Animated.Value, toValue: number, duration: number) {
  const move = Animated.timing(value, {
    toValue,
    duration,
    easing: Easing.out(Easing.quad),
    useNativeDriver: nativeDriver,
    isInteraction: false,
  });
  move.start();
  // The returned stop function serves as the cleanup of the effects that call this.
  return () => move.stop();
}

/** Stands in for a line whose history is on its way. */
export const LoadingPriceLine = memo(function LoadingPriceLine({
  visible,
  y,
  color,
  width,
  animate,
}: Props) {
  const hasPlace = Number.isFinite(y);
  const [fade] = useState(() => new Animated.Value(0));
  const [top] = useState(() => new Animated.Value(hasPlace ? y : 0));
  const isPlaced = useRef(false);
  const pulse = usePulse(visible && animate);

  useEffect(() => {
    const opacity = visible ? FAINT : 0;
    // Leaving takes three quarters of the draw-on time, so the bar is gone before a draw-on of
    // that length ends.
    if (animate) return moveTo(fade, opacity, visible ? SCALE_FADE_MS : 0.75 * DRAW_ON_MS);
    fade.setValue(opacity);
  }, [fade, visible, animate]);

  useEffect(() => {
    // Forgetting the place on hiding makes the next showing start at its own y instead of gliding
    // over from the old one.
    if (!visible) isPlaced.current = false;
    if (!visible || !hasPlace) return;
    const glides = isPlaced.current && animate;
    isPlaced.current = true;
    if (glides) return moveTo(top, y, SCALE_FADE_MS);
    top.setValue(y);
  }, [top, visible, animate, hasPlace, y]);

  // At twice the inset or less, no width would remain for the bar.
  if (!hasPlace || width <= 2 * PLOT_INSET) return null;
  return (
    <Animated.View
      {...unspoken}
      style={[
        styles.line,
        {
          width: width - 2 * PLOT_INSET,
          backgroundColor: color,
          opacity: Animated.multiply(fade, pulse),
          transform: [{ translateY: top }],
        },
      ]}
    />
  );
});

const styles = StyleSheet.create({
  line: {
    position: 'absolute',
    left: PLOT_INSET,
    top: -1,
    height: 2,
    borderRadius: 1,
    pointerEvents: 'none',
  },
});

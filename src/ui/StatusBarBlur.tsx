import { LinearGradient } from 'expo-linear-gradient';
import { useMemo } from 'react';
import { Animated, type ColorValue, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { taperedFill } from './taperedFill';
import { unspoken } from './unspoken';

export const STATUS_BAR_BLUR_TAPER = 28;
export const STATUS_BAR_BLUR_FADE = 24;
export const TITLE_BAR_BLUR_INTENSITY = 30;

type TaperedBlurProps = {
  /** Height of the fully covered part. */
  solid: number;
  /** Height of the part below it that fades out. */
  taper?: number;
  veil?: ColorValue;
  /** The caller's wish for strength; the band looks the same at every value. */
  intensity?: number;
};

/** A light band over the top of its parent that tapers off downwards. */
export function TaperedBlur({ solid, taper = STATUS_BAR_BLUR_TAPER, veil }: TaperedBlurProps) {
  const { height, colors, locations } = useMemo(
    () => taperedFill(solid, taper, veil),
    [solid, taper, veil],
  );
  return <LinearGradient colors={colors} locations={locations} style={[styles.band, { height }]} />;
}

type ScrollValue = Animated.Value | Animated.AnimatedInterpolation<number>;

/** Opacity that rises as content scrolls away from where it rests. */
export function useScrollFade(scrollY: ScrollValue, restingOffset = 0) {
  return useMemo(
    () =>
      scrollY.interpolate({
        inputRange: [restingOffset, restingOffset + STATUS_BAR_BLUR_FADE],
        outputRange: [0, 1],
        extrapolate: 'clamp',
      }),
    [scrollY, restingOffset],
  );
}

type StatusBarBlurProps = {
  scrollY: ScrollValue;
  restingOffset?: number;
  /** How far below the status bar the band must reach, for a screen with its own top strip. */
  extraHeight?: number;
};

export function StatusBarBlur({ scrollY, restingOffset, extraHeight = 0 }: StatusBarBlurProps) {
  const opacity = useScrollFade(scrollY, restingOffset);
  const covered = useSafeAreaInsets().top + extraHeight;
  if (covered <= 0) return null;
  const solid = Math.max(0, covered - STATUS_BAR_BLUR_TAPER / 2);
  return (
    <Animated.View
      {...unspoken}
      style={[styles.band, { height: solid + STATUS_BAR_BLUR_TAPER, opacity }]}
    >
      <TaperedBlur solid={solid} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  band: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
});

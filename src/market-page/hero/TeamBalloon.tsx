import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { Image } from '../../ui/Image';
import { unspoken } from '../../ui/unspoken';
import { useReduceMotion } from '../../ui/useReduceMotion';

const SWAY = {
  duration: 2400,
  easing: Easing.inOut(Easing.sin),
  // The library knows only the setting that the app started with.
  reduceMotion: ReduceMotion.Never,
};

type Props = { source: number; side: 'left' | 'right'; animate?: boolean };

/** One team's balloon, swaying against its neighbour on the other side. */
export function TeamBalloon({ source, side, animate = true }: Props) {
  const isMoving = useReduceMotion() === false && animate;
  const sway = useSharedValue(0);

  useEffect(() => {
    if (!isMoving) return;
    // A loop resumed halfway would turn back there; it starts over from the bottom of its sway.
    sway.set(0);
    sway.set(withRepeat(withTiming(1, SWAY), -1, true, undefined, ReduceMotion.Never));
    return () => cancelAnimation(sway);
  }, [isMoving, sway]);

  const isLeft = side === 'left';
  const swaying = useAnimatedStyle(() => ({
    transform: [
      { translateY: interpolate(sway.get(), [0, 1], isLeft ? [0, -4] : [-4, 0]) },
      { rotate: `${interpolate(sway.get(), [0, 1], isLeft ? [-7, -4] : [4, 7])}deg` },
    ],
  }));

  return (
    <Animated.View style={[styles.balloon, swaying]} {...unspoken}>
      <Image source={source} contentFit="contain" style={StyleSheet.absoluteFill} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ balloon: { width: 64, height: 64 } });

/*
 * Shows a short piece sliding through a track without end while a transfer runs, and a full bar
 * once it is done. The slide needs the track's width in points, so it starts only after layout has
 * reported one; until then, or without animation, the piece rests at the left.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { nativeDriver } from '../nativeDriver';
import { colors } from '../theme';
import { unspoken } from '../unspoken';

const SEGMENT = 0.4;
const SLIDE_MS = 1600;

/** The thin bar of one transfer. */
export function ProgressBar({ done, animate }: { done: boolean; animate: boolean }) {
  const [width, setWidth] = useState(0);
  const [slide] = useState(() => new Animated.Value(0));
  // One boolean for the effect to depend on: a later change of width moves the ends of the slide
  // without starting the loop again.
  const slides = !done && animate && width > 0;

  useEffect(() => {
    if (!slides) return;
    const loop = Animated.loop(
      Animated.timing(slide, {
        toValue: 1,
        duration: SLIDE_MS,
        easing: Easing.inOut(Easing.quad),
        useNativeDriver: nativeDriver,
        isInteraction: false,
      }),
    );
    loop.start();
    return () => loop.stop();
  }, [slide, slides]);

  // In a track of 300 the piece is 120 wide and goes from -120 to 300. Both ends lie outside the
  // clipped track, so the jump back isn't seen. A full bar must stay at 0 to cover the track.
  const translateX = slides
    ? slide.interpolate({ inputRange: [0, 1], outputRange: [-SEGMENT * width, width] })
    : 0;
  return (
    <View
      {...unspoken}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.track}
    >
      <Animated.View
        style={[styles.segment, done ? styles.full : null, { transform: [{ translateX }] }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: '#f1f5f9' },
  segment: { width: `${SEGMENT * 100}%`, height: 4, borderRadius: 2, backgroundColor: '#f5a524' },
  full: { width: '100%', backgroundColor: colors.success },
});

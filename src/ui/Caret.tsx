/*
 * Blinks a thin bar by looping its opacity while `animate` is true; otherwise the bar stands still
 * and fully visible.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { nativeDriver } from './nativeDriver';

type Props = { height: number; lift: number; animate: boolean };

const WIDTH = 3;
const FADE_MS = 100;

/** The blinking bar after an amount that is drawn rather than typed. */
export function Caret({ height, lift, animate }: Props) {
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    if (!animate) return;
    // `isInteraction: false` keeps the endless loop from holding back work that waits for
    // `InteractionManager`.
    const fade = (toValue: number, delay: number) =>
      Animated.timing(opacity, {
        toValue,
        delay,
        duration: FADE_MS,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      });
    // One round takes 450 + 100 + 350 + 100 = 1000 ms: shown, fading out, gone, fading in.
    const blink = Animated.loop(Animated.sequence([fade(0, 450), fade(1, 350)]));
    blink.start();
    return () => {
      blink.stop();
      // The loop may stop in mid-fade, which would leave the bar faint or unseen.
      opacity.setValue(1);
    };
  }, [animate, opacity]);
  return <Animated.View style={[styles.caret, { height, marginBottom: lift / 2, opacity }]} />;
}

const styles = StyleSheet.create({
  caret: {
    width: WIDTH,
    marginLeft: 2,
    borderRadius: WIDTH / 2,
    backgroundColor: '#007aff',
    pointerEvents: 'none',
  },
});

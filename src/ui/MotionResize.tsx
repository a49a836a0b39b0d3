/*
 * Wraps content in a clipping frame whose height follows that of the content, measured on the
 * inner view, which the frame's own height doesn't limit. The first measurement is applied at
 * once; later ones are animated, unless motion is reduced.
 */
import { type ReactNode, useState } from 'react';
import { Animated, Easing, type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useReduceMotion } from './useReduceMotion';

const RESIZE_MS = 220;

/** Lets what it holds grow and shrink smoothly. */
export function MotionResize({ children }: { children?: ReactNode }) {
  const reduceMotion = useReduceMotion();
  const [height] = useState(() => new Animated.Value(0));
  const [isMeasured, setMeasured] = useState(false);

  const follow = ({ nativeEvent }: LayoutChangeEvent) => {
    const toValue = nativeEvent.layout.height;
    setMeasured(true);
    // `isMeasured` is still the value of this render, so the first layout takes its height
    // directly and doesn't grow from 0.
    if (!isMeasured || reduceMotion !== false) {
      height.setValue(toValue);
      return;
    }
    Animated.timing(height, {
      toValue,
      duration: RESIZE_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
      isInteraction: false,
    }).start();
  };

  return (
    <Animated.View style={[styles.frame, isMeasured && { height }]}>
      <View onLayout={follow}>{children}</View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ frame: { overflow: 'hidden' } });

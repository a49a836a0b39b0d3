/*
 * Moves a panel with the finger and, on release, either slides it off and calls onAway or springs
 * it back to 0. The pan handlers are kept across renders and read the current options through a
 * ref, which a layout effect refreshes after every render.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Animated, Easing, PanResponder } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import { useReduceMotion } from '../ui/useReduceMotion';

type Options = {
  /** Points, or points per ms, beyond which a release takes the panel away. */
  distance: number;
  speed: number;
  /** How far it then slides, and for how long. */
  travel: number;
  duration: number;
  onAway: () => void;
};

/** A panel that can be dragged down and away. */
export function useDragDown(options: Options) {
  const reduceMotion = useReduceMotion();
  const [drag] = useState(() => new Animated.Value(0));
  const latest = useRef({ ...options, reduceMotion });
  useLayoutEffect(() => {
    latest.current = { ...options, reduceMotion };
  });

  return useMemo(() => {
    // True while the panel slides off: a second leave is ignored and no new drag is claimed.
    let leaving = false;
    const leave = () => {
      if (leaving) return;
      leaving = true;
      const { travel, duration, reduceMotion: still } = latest.current;
      Animated.timing(drag, {
        toValue: travel,
        duration: still ? 0 : duration,
        easing: Easing.out(Easing.quad),
        useNativeDriver: nativeDriver,
      }).start(() => {
        leaving = false;
        // Read again here, as the options may have changed during the slide.
        latest.current.onAway();
      });
    };
    const settle = () =>
      Animated.spring(drag, { toValue: 0, bounciness: 5, useNativeDriver: nativeDriver }).start();
    const { panHandlers } = PanResponder.create({
      // Claims only clearly downward drags: with dy 20, dx 10 passes (20 > 15) and dx 15 doesn't
      // (20 < 22.5).
      onMoveShouldSetPanResponder: (_, { dx, dy }) => !leaving && dy > 8 && dy > 1.5 * Math.abs(dx),
      onPanResponderTerminationRequest: () => false,
      // Held at 0, so an upward drag can't lift the panel above its place.
      onPanResponderMove: (_, { dy }) => drag.setValue(Math.max(0, dy)),
      onPanResponderRelease: (_, { dy, vy }) => {
        const { distance, speed } = latest.current;
        if (dy > distance || vy > speed) leave();
        else settle();
      },
      onPanResponderTerminate: settle,
    });
    return { drag, leave, panHandlers };
  }, [drag]);
}

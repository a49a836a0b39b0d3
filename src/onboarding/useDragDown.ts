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
        latest.current.onAway();
      });
    };
    const settle = () =>
      Animated.spring(drag, { toValue: 0, bounciness: 5, useNativeDriver: nativeDriver }).start();
    const pullsDown = (dx: number, dy: number) => dy > 8 && dy > 1.5 * Math.abs(dx);
    let dragging = false;
    const { panHandlers } = PanResponder.create({
      // A touch beside the controls is the panel's from the start; from a control it takes over.
      onStartShouldSetPanResponder: () => !leaving,
      onMoveShouldSetPanResponder: (_, { dx, dy }) => !leaving && pullsDown(dx, dy),
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => {
        dragging = false;
      },
      onPanResponderMove: (_, { dx, dy }) => {
        dragging ||= pullsDown(dx, dy);
        if (dragging) drag.setValue(Math.max(0, dy));
      },
      onPanResponderRelease: (_, { dy, vy }) => {
        const { distance, speed } = latest.current;
        if (!dragging) return;
        if (dy > distance || vy > speed) leave();
        else settle();
      },
      onPanResponderTerminate: settle,
    });
    return { drag, leave, panHandlers };
  }, [drag]);
}

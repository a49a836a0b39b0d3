import { useEffect, useMemo, useRef, useState } from 'react';
import { Animated } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { ignoreClick } from './browserPress';
import { nativeDriver } from './nativeDriver';
import { motion } from './overlayMotion';
import { useLatest } from './useLatest';
import { useReduceMotion } from './useReduceMotion';

type Options = {
  /** Points, or points per ms, beyond which a release closes. */
  distance: number;
  speed: number;
  /** How far down a finger moves before the surface follows it. */
  slop: number;
  /** How the surface goes back to its place. */
  comeBack: 'glide' | 'spring';
  enabled?: boolean;
  onClose: () => void;
};

/** A surface that follows a finger down, and closes when it was meant: hand `gesture` to a detector. */
export function useDragToClose(options: Options) {
  const { slop, enabled = true } = options;
  const reduceMotion = useReduceMotion();
  const [drag] = useState(() => new Animated.Value(0));
  const latest = useLatest({ ...options, reduceMotion });
  const startY = useRef(0);

  useEffect(() => {
    if (reduceMotion !== false) drag.setValue(0);
  }, [drag, reduceMotion]);
  useEffect(() => () => drag.stopAnimation(), [drag]);

  const gesture = useMemo(() => {
    const comeBack = () => {
      if (latest.current.reduceMotion !== false) return drag.setValue(0);
      const rest = { toValue: 0, useNativeDriver: nativeDriver, isInteraction: false };
      const back =
        latest.current.comeBack === 'spring'
          ? Animated.spring(drag, { ...rest, bounciness: 5 })
          : Animated.timing(drag, { ...rest, duration: motion.exit });
      back.start();
    };
    return Gesture.Pan()
      .runOnJS(true)
      .enabled(enabled)
      .activeOffsetY(slop)
      .failOffsetX([-slop, slop])
      .onBegin(({ absoluteY }) => {
        startY.current = absoluteY;
      })
      .onUpdate(({ absoluteY }) => drag.setValue(Math.max(0, absoluteY - startY.current)))
      .onEnd(({ absoluteY, velocityY }, ended) => {
        ignoreClick();
        const { distance, speed, onClose } = latest.current;
        const meant = absoluteY - startY.current > distance || velocityY / 1000 > speed;
        if (ended && meant) onClose();
        else comeBack();
      });
  }, [drag, enabled, latest, slop]);

  return { drag, gesture };
}

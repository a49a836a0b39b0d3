/*
 * Plays a short eased run on one lasting animated value when its key differs from the one last
 * drawn. The first key plays nothing, and neither does a change while reduced motion is on or
 * unknown.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from './nativeDriver';
import { useReduceMotion } from './useReduceMotion';

const MOVE_MS = 220;

/** A progress that rests at 1 and runs up from 0 each time the key changes. */
export function useUpdateMotion(key: string | null) {
  const reduceMotion = useReduceMotion();
  const [progress] = useState(() => new Animated.Value(1));
  const drawn = useRef(key);

  useLayoutEffect(() => {
    const changed = drawn.current !== key;
    // Noted before the motion check, so a change that was skipped is not played later when the
    // setting turns.
    drawn.current = key;
    if (!changed || reduceMotion !== false) return;
    progress.setValue(0);
    const motion = Animated.timing(progress, {
      toValue: 1,
      duration: MOVE_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    motion.start();
    // A run cut short jumps to its resting 1.
    return () => {
      motion.stop();
      progress.setValue(1);
    };
  }, [key, progress, reduceMotion]);

  return progress;
}

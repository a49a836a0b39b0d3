/*
 * Animates a lock over a track and a sideways shake. A change of locked starts a timed slide, and
 * onUnlocked is called once an unlocking slide has run to its end. With reduced motion the lock
 * jumps and shake does nothing.
 */
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { useReduceMotion } from '../ui/useReduceMotion';

const LOCK_MS = 280;
const UNLOCK_AFTER_MS = 200;
const UNLOCK_MS = 380;
const SHAKE = [8, -6, 5, -2, 0];
const SHAKE_MS = 80;

/** The lock that slides over a track: `progress` is 1 while it covers all of it. */
export function useLock(locked: boolean, onUnlocked: () => void) {
  const still = useReduceMotion() === true;
  const [progress] = useState(() => new Animated.Value(locked ? 1 : 0));
  const [shift] = useState(() => new Animated.Value(0));
  const drawn = useRef(locked);

  useLayoutEffect(() => {
    const changed = drawn.current !== locked;
    drawn.current = locked;
    // onUnlocked must keep its identity between renders: a new one reruns this effect, which stops
    // the slide and jumps to its end without calling back.
    if (still || !changed) {
      progress.setValue(locked ? 1 : 0);
      shift.setValue(0);
      return;
    }
    const motion = Animated.timing(progress, {
      toValue: locked ? 1 : 0,
      delay: locked ? 0 : UNLOCK_AFTER_MS,
      duration: locked ? LOCK_MS : UNLOCK_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    });
    motion.start(({ finished }) => {
      // A slide stopped by a new lock ends with finished false, so it reports nothing.
      if (finished && !locked) onUnlocked();
    });
    return () => motion.stop();
  }, [locked, onUnlocked, progress, shift, still]);

  const shake = useCallback(() => {
    if (still) return;
    shift.setValue(0);
    const legs = SHAKE.map((toValue) =>
      Animated.timing(shift, { toValue, duration: SHAKE_MS, useNativeDriver: false }),
    );
    Animated.sequence(legs).start();
  }, [shift, still]);

  return { progress, shift, shake };
}

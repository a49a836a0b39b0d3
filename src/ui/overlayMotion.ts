import { useCallback, useEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from './nativeDriver';
import { useLatest } from './useLatest';
import { useReduceMotion } from './useReduceMotion';

/** Durations in ms and travel in points that every overlay shares. */
export const motion = {
  enter: 360,
  exit: 200,
  sheetOffset: 240,
  dialogOffset: 16,
} as const;

const enterEasing = Easing.bezier(0.2, 0.85, 0.25, 1);
const exitEasing = Easing.bezier(0.4, 0, 0.9, 0.6);
const RETURN_AFTER_MS = 300;

/**
 * Entrance and exit of an overlay. `dismiss` plays the exit and then calls `onClose`; without an
 * `onClose` it leaves the overlay where it is.
 */
export function useOverlayMotion(onClose?: () => void, animateEntrance = true) {
  const reduceMotion = useReduceMotion();
  const [progress] = useState(() => new Animated.Value(animateEntrance ? 0 : 1));
  const [closing, setClosing] = useState(false);
  const leaving = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const latest = useLatest({ onClose, reduceMotion });

  const moveTo = useCallback(
    (toValue: 0 | 1) => {
      progress.stopAnimation();
      if (latest.current.reduceMotion === true) {
        progress.setValue(toValue);
        return 0;
      }
      const duration = toValue ? motion.enter : motion.exit;
      const easing = toValue ? enterEasing : exitEasing;
      Animated.timing(progress, {
        toValue,
        duration,
        easing,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      }).start();
      return duration;
    },
    [latest, progress],
  );

  useEffect(() => {
    if (animateEntrance) moveTo(1);
    return () => {
      clearTimeout(timer.current);
      progress.stopAnimation();
    };
  }, [animateEntrance, moveTo, progress]);

  const dismiss = useCallback(() => {
    if (leaving.current || !latest.current.onClose) return;
    leaving.current = true;
    setClosing(true);
    timer.current = setTimeout(() => {
      // An owner that is busy may refuse to close; an invisible overlay must not lock the screen then.
      timer.current = setTimeout(() => {
        leaving.current = false;
        setClosing(false);
        moveTo(1);
      }, RETURN_AFTER_MS);
      latest.current.onClose?.();
    }, moveTo(0));
  }, [latest, moveTo]);

  return { progress, dismiss, closing };
}

/** How an overlay's surface looks at a given progress: fading and travelling `offset` points. */
export function overlaySurfaceStyle(
  progress: Animated.Value,
  closing: boolean,
  offset: number = motion.sheetOffset,
) {
  return {
    opacity: closing
      ? progress.interpolate({ inputRange: [0, 0.6, 1], outputRange: [0, 1, 1] })
      : progress.interpolate({ inputRange: [0, 0.3, 1], outputRange: [0, 1, 1] }),
    transform: [
      { translateY: progress.interpolate({ inputRange: [0, 1], outputRange: [offset, 0] }) },
    ],
  };
}

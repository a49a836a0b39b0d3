import { useEffect, useMemo } from 'react';
import { Animated, Easing } from 'react-native';
import { monotonicNow } from '../../platform/monotonic';
import { nativeDriver } from '../../ui/nativeDriver';
import { useLatest } from '../../ui/useLatest';

const STORY_MS = 5_000;

/** How far a story has run, from 0 to 1. Every new `turn` begins anew; time stands still while not running. */
export function useStoryClock(turn: unknown, running: boolean, onEnd: () => void): Animated.Value {
  const end = useLatest(onEnd);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each turn has its own.
  const run = useMemo(() => ({ progress: new Animated.Value(0), spentMs: 0 }), [turn]);
  useEffect(() => {
    if (!running) return;
    const since = monotonicNow();
    const left = Math.max(0, STORY_MS - run.spentMs);
    const timer = setTimeout(() => end.current(), left);
    const motion = Animated.timing(run.progress, {
      toValue: 1,
      duration: left,
      easing: Easing.linear,
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    motion.start();
    return () => {
      clearTimeout(timer);
      motion.stop();
      run.spentMs += monotonicNow() - since;
    };
  }, [run, running, end]);
  return run.progress;
}

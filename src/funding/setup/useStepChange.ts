/*
 * Swaps steps behind a fade: opacity runs to 0 in 140 ms and back to 1 in 240 ms, while a separate
 * timer sets the new step at the turn, when the old one has faded out.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '../../ui/nativeDriver';

const OUT_MS = 140;
const IN_MS = 240;

/** Fades one step out and the next one in. */
export function useStepChange<Step>(first: Step) {
  const [step, setStep] = useState(first);
  const [opacity] = useState(() => new Animated.Value(1));
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const go = useCallback(
    (next: Step) => {
      const fade = (toValue: number, duration: number, easing: (value: number) => number) =>
        Animated.timing(opacity, { toValue, duration, easing, useNativeDriver: nativeDriver });
      Animated.sequence([
        fade(0, OUT_MS, Easing.out(Easing.quad)),
        fade(1, IN_MS, Easing.in(Easing.quad)),
      ]).start();
      // A second go within 140 ms drops the first target, so only the latest step gets shown.
      clearTimeout(timer.current);
      // The step is wrapped in a function because setStep would call a Step that is itself a
      // function.
      timer.current = setTimeout(() => setStep(() => next), OUT_MS);
    },
    [opacity],
  );
  return { step, go, opacity };
}

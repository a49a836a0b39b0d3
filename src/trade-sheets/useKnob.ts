import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { haptics } from '../platform/haptics';
import { nativeDriver } from '../ui/nativeDriver';
import { useLatest } from '../ui/useLatest';

const SLOP = 4;
const ENOUGH = 0.7;
const SLIDE_MS = 120;
const HOLD_MS = 600;
const NUDGE = 14;
const NUDGE_MS = 350;

type Options = {
  /** What it confirms: a swipe that began for something else is none. */
  job: string;
  locked: boolean;
  travel: number;
  onConfirm?: () => void;
};

/** The knob of a swipe: drawn at `offset`, moved by `gesture`, and sent all the way by `complete`. */
export function useKnob({ job, locked, travel, onConfirm }: Options) {
  const [offset] = useState(() => new Animated.Value(0));
  const latest = useLatest({ job, locked, travel, onConfirm });
  const run = useRef({ mounted: false, confirming: false, dragging: false, startX: 0, job });
  const hold = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => {
    const state = run.current;
    state.mounted = true;
    return () => {
      state.mounted = false;
      state.confirming = false;
      clearTimeout(hold.current);
      offset.stopAnimation();
    };
  }, [offset]);

  // Setting the value also ends a slide under way, whose end then confirms nothing.
  useLayoutEffect(() => {
    if (!locked) return;
    run.current.dragging = false;
    offset.setValue(0);
  }, [locked, offset]);

  const complete = useCallback(() => {
    const state = run.current;
    const { job, locked, travel } = latest.current;
    if (!state.mounted || locked || state.confirming) return;
    state.confirming = true;
    // A browser takes a key for a touch too, whose end would spring the knob back.
    state.dragging = false;
    Animated.timing(offset, {
      toValue: travel,
      duration: SLIDE_MS,
      useNativeDriver: nativeDriver,
    }).start(({ finished }) => {
      if (!state.mounted) return;
      hold.current = setTimeout(() => {
        offset.setValue(0);
        state.confirming = false;
      }, HOLD_MS);
      // Drawn anew meanwhile, perhaps for a newer quote, it still does what the swipe was made for.
      const now = latest.current;
      if (!finished || now.locked || now.job !== job || !now.onConfirm) return;
      haptics.confirm();
      now.onConfirm();
    });
  }, [latest, offset]);

  const gesture = useMemo(
    () =>
      Gesture.Pan()
        .withTestId('swipe-knob')
        .runOnJS(true)
        .activeOffsetX([-SLOP, SLOP])
        .onBegin(({ absoluteX }) => {
          run.current.startX = absoluteX;
          run.current.job = latest.current.job;
          run.current.dragging = !latest.current.locked && !run.current.confirming;
        })
        .onUpdate(({ absoluteX }) => {
          if (!run.current.dragging) return;
          const distance = absoluteX - run.current.startX;
          offset.setValue(Math.min(Math.max(0, distance), latest.current.travel));
        })
        .onFinalize(({ absoluteX }, ended) => {
          if (!run.current.dragging) return;
          run.current.dragging = false;
          const distance = absoluteX - run.current.startX;
          // A tap is no swipe, not even on a track too short to swipe on.
          const isWhole = distance > SLOP && distance >= ENOUGH * latest.current.travel;
          if (ended && isWhole && run.current.job === latest.current.job) complete();
          else
            Animated.spring(offset, {
              toValue: 0,
              bounciness: 4,
              useNativeDriver: nativeDriver,
            }).start();
        }),
    [complete, latest, offset],
  );

  /** Invites to swipe, unless someone is at it already. */
  const nudge = useCallback(() => {
    if (run.current.dragging || run.current.confirming) return;
    const leg = (toValue: number, easing: (value: number) => number) =>
      Animated.timing(offset, {
        toValue,
        duration: NUDGE_MS,
        easing,
        useNativeDriver: nativeDriver,
      });
    Animated.sequence([
      leg(NUDGE, Easing.out(Easing.quad)),
      leg(0, Easing.inOut(Easing.quad)),
    ]).start();
  }, [offset]);

  return { offset, gesture, complete, nudge };
}

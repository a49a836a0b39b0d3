/*
 * Turns a changing price text into a short slide from the old text to the new one. A layout effect
 * compares each new value with the last published state, then either publishes a text that stands
 * still or starts an animation of progress from 0 to 1 and publishes the leaving text with its
 * direction. When the animation ends, the state without a leaving text is published. The ref
 * mirrors that state, so the effect can read it without running again on each publish.
 */
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { sameValue } from '../lib/sameValue';
import { monotonicNow } from '../platform/monotonic';
import { nativeDriver } from '../ui/nativeDriver';
import { useReduceMotion } from '../ui/useReduceMotion';
import { numericPrice, reservedPrice } from './priceText';

const SLIDE_MS = 220;
const easing = Easing.out(Easing.cubic);

type Shown = {
  scopeKey: string;
  target: string;
  /** The text that slides out; null while the price stands still. */
  from: string | null;
  direction: -1 | 0 | 1;
  reserve: string;
};

/** 1 for a rise, -1 for a fall, 0 when the texts cannot be compared or say the same. */
function directionOf(from: string, to: string): Shown['direction'] {
  const [before, after] = [numericPrice(from), numericPrice(to)];
  if (!before || !after || before.unit !== after.unit || before.value === after.value) return 0;
  return after.value > before.value ? 1 : -1;
}

/** Which texts a changing price shows, and how far the new one has taken the old one's place. */
export function useSlidingPrice(value: string, scopeKey: string) {
  const reduceMotion = useReduceMotion();
  const [progress] = useState(() => new Animated.Value(1));
  const [shown, setShown] = useState<Shown>(() => ({
    scopeKey,
    target: value,
    from: null,
    direction: 0,
    reserve: reservedPrice(value),
  }));
  const latest = useRef(shown);
  const startedAt = useRef(0);
  // The ref is written before the state is set, so an effect that runs next compares with what was
  // published last, not with an older render.
  const publish = useCallback((next: Shown) => {
    if (sameValue(next, latest.current)) return;
    latest.current = next;
    setShown(next);
  }, []);

  useLayoutEffect(() => {
    const before = latest.current;
    const sameScope = before.scopeKey === scopeKey;
    const mask = reservedPrice(value);
    // Within one scope the longer mask is kept, so the reserved room doesn't shrink when a price
    // gets shorter; a new scope starts afresh.
    const reserve = sameScope && before.reserve.length > mask.length ? before.reserve : mask;
    const still: Shown = { scopeKey, target: value, from: null, direction: 0, reserve };

    // Read from the clock, as the native side tells only later where it stopped.
    const elapsed = Math.min(1, (monotonicNow() - startedAt.current) / SLIDE_MS);
    // Decides what a new change pushes out while a slide still runs. The cubic ease-out passes 0.5
    // after about 45 of the 220 ms: before that the old text still dominates and goes on leaving,
    // afterwards the interrupted target does.
    const leaving = before.from !== null && easing(elapsed) < 0.5 ? before.from : before.target;
    const moves = reduceMotion === false && sameScope && directionOf(before.target, value) !== 0;
    // Measured from the text that leaves, not from the last target: 50 to 52 and back to 50 within
    // 45 ms gives 0, so the price stands still at once.
    const direction = moves ? directionOf(leaving, value) : 0;
    if (direction === 0) {
      progress.setValue(1);
      publish(still);
      return;
    }

    publish({ ...still, from: leaving, direction });
    progress.setValue(0);
    startedAt.current = monotonicNow();
    let current = true;
    const slide = Animated.timing(progress, {
      toValue: 1,
      duration: SLIDE_MS,
      easing,
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    slide.start(({ finished }) => {
      // Only a slide that ran to its end clears the leaving text. One that was cut short has a
      // successor, whose state must not be overwritten.
      if (finished && current) publish(still);
    });
    return () => {
      current = false;
      slide.stop();
    };
  }, [value, scopeKey, reduceMotion, progress, publish]);

  // Motion is allowed only once reduceMotion is exactly false. A new scope shows its own value
  // already in this render, before the effect has published it, so a price of the former scope is
  // not shown under it.
  const standsStill =
    reduceMotion !== false || shown.scopeKey !== scopeKey || numericPrice(value) === null;
  return standsStill
    ? { progress, text: value, reserve: reservedPrice(value), from: null, direction: 0 }
    : { progress, text: shown.target, ...shown };
}

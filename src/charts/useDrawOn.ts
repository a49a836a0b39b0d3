/*
 * Runs a progress from 0 to 1 each time a new snapshot calls for a line to be drawn on. Every such
 * drawing gets the next epoch, and it counts as rested once restedEpoch has caught up. A snapshot
 * that calls for no drawing replaces the one seen but keeps the running progress.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import {
  DOT_IN_MS,
  DRAW_ON_MS,
  type DrawOnKind,
  type DrawSnapshot,
  drawOnFor,
  sameDrawSnapshot,
} from './drawOn';

/** A completion that is never reported must not leave a line half drawn. */
export const ANIMATION_SETTLE_SLACK_MS = 400;

type DrawOn = { seen: DrawSnapshot; epoch: number; kind: DrawOnKind; progress: Animated.Value };

/** The progress with which a line draws itself on, whenever its data really changes. */
export function useDrawOn(snapshot: DrawSnapshot, live: boolean, animate: boolean) {
  // A first snapshot without a kind gives epoch 0 and progress 1, which is at rest from the start.
  // One with a kind gives epoch 1 and progress 0, and rests when restedEpoch becomes 1.
  const next = (before: DrawOn | null): DrawOn => {
    const kind = drawOnFor(before?.seen ?? null, snapshot, { live, reduceMotion: !animate });
    if (before && !kind) return { ...before, seen: snapshot };
    const epoch = (before?.epoch ?? 0) + (kind ? 1 : 0);
    return { seen: snapshot, epoch, kind, progress: new Animated.Value(kind ? 0 : 1) };
  };
  const [held, setHeld] = useState(() => next(null));
  const [restedEpoch, setRestedEpoch] = useState(0);
  let draw = held;
  if (!sameDrawSnapshot(held.seen, snapshot)) {
    draw = next(held);
    setHeld(draw);
  }

  const { epoch, kind, progress } = draw;
  const rested = restedEpoch >= epoch;
  useEffect(() => {
    if (rested) return;
    const rest = () => {
      progress.stopAnimation();
      progress.setValue(1);
      setRestedEpoch(epoch);
    };
    if (!animate || live) {
      rest();
      return;
    }
    const duration = kind === 'dot' ? DOT_IN_MS : DRAW_ON_MS;
    // Vector properties: no native driver moves them.
    const animation = Animated.timing(progress, {
      toValue: 1,
      duration,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
      isInteraction: false,
    });
    // Stopping the animation in the cleanup reports finished as false, so an interrupted drawing
    // is not marked as rested.
    animation.start(({ finished }) => finished && setRestedEpoch(epoch));
    const settle = setTimeout(rest, duration + ANIMATION_SETTLE_SLACK_MS);
    return () => {
      clearTimeout(settle);
      animation.stop();
    };
  }, [epoch, kind, progress, rested, animate, live]);

  return { progress, kind, drawn: epoch > 0, rested };
}

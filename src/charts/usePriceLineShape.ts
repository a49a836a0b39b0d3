/*
 * Keeps the coordinates of a line as a shape with an old end, a new end and a progress from 0 to
 * 1. An effect hands new geometry to the UI thread, which takes the line as it stands at that
 * moment as the new start and runs progress up again. The derived value mixes the two ends, so a
 * change in mid-glide goes on from where the line is.
 */
import { useLayoutEffect, useRef } from 'react';
import {
  cancelAnimation,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';
import { type PriceLineGeometry, rebasePriceCoordinates } from './priceLine';
import { QUOTE_DRAW } from './usePriceLineClock';
import { SHAPE_CHANGE } from './usePriceLineScale';

type ShapeOptions = {
  scopeKey: string;
  mayMove: boolean;
  isTrace: boolean;
  preserveHistoryShape: boolean;
  followUpdatesOnly: boolean;
};

/** A line on its way from one set of coordinates to the next. */
type Shape = { times: number[]; from: number[]; to: number[] };

function shownCoordinates({ from, to }: Shape, progress: number): number[] {
  'worklet';
  // Arrays of unequal length cannot be paired, so the target is shown as it is.
  if (progress >= 1 || from.length !== to.length) return to;
  const shown: number[] = [];
  for (let i = 0; i < to.length; i++) {
    const start = from[i] ?? 0;
    // At progress 0.25, a way from 10 to 20 gives 12.5.
    shown.push(start + ((to[i] ?? 0) - start) * progress);
  }
  return shown;
}

/** The end moves out of the point before it when a point was added, and from where it stood otherwise. */
function onlyEndMoves(shown: number[], next: number[], isAppended: boolean): number[] {
  'worklet';
  // Coordinates are flat pairs: with next [0,5, 10,7, 20,9] and a point added, the end is [10,7]
  // and the line starts as [0,5, 10,7, 10,7].
  const end = isAppended ? next.slice(-4, -2) : shown.slice(-2);
  return next.slice(0, -2).concat(end);
}

/** The coordinates of a line that glides into every new shape. */
export function usePriceLineShape(geometry: PriceLineGeometry, options: ShapeOptions) {
  const { scopeKey, mayMove, isTrace, preserveHistoryShape, followUpdatesOnly } = options;
  const shape = useSharedValue<Shape>({
    times: geometry.times,
    from: [],
    to: isTrace ? [] : geometry.coordinates,
  });
  const progress = useSharedValue(1);
  const lastKey = useRef(scopeKey);

  useLayoutEffect(() => {
    const canAnimate = mayMove && lastKey.current === scopeKey;
    lastKey.current = scopeKey;
    if (isTrace) return;
    const change = followUpdatesOnly ? QUOTE_DRAW : SHAPE_CHANGE;
    scheduleOnUI(
      (times: number[], to: number[]) => {
        'worklet';
        // Read before progress is set below, or the line would jump to another start.
        const before = shape.get();
        const shown = shownCoordinates(before, progress.get());
        let from = rebasePriceCoordinates(before.times, shown, times);
        if (preserveHistoryShape && to.length >= 2 && shown.length >= 2) {
          const lastMs = before.times[before.times.length - 1] ?? 0;
          from = onlyEndMoves(shown, to, (times[times.length - 1] ?? 0) > lastMs);
        }
        cancelAnimation(progress);
        const isChanged = from.length === to.length && from.some((value, i) => value !== to[i]);
        const glides = canAnimate && from.length > 0 && isChanged;
        progress.set(glides ? 0 : 1);
        // An empty start makes shownCoordinates return the target at once.
        shape.set({ times, from: glides ? from : [], to });
        if (glides) progress.set(withTiming(1, change));
      },
      geometry.times,
      geometry.coordinates,
    );
  }, [
    geometry,
    scopeKey,
    mayMove,
    isTrace,
    preserveHistoryShape,
    followUpdatesOnly,
    shape,
    progress,
  ]);
  useLayoutEffect(() => () => cancelAnimation(progress), [progress]);

  return useDerivedValue(() => shownCoordinates(shape.get(), progress.get()));
}

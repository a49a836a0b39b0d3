import { useLayoutEffect, useRef } from 'react';
import {
  cancelAnimation,
  Easing,
  ReduceMotion,
  type SharedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useReduceMotion } from '../ui/useReduceMotion';
import type { ValueRange } from './types';

/** How a new shape or value range is taken. */
export const SHAPE_CHANGE = {
  duration: 360,
  easing: Easing.out(Easing.cubic),
  reduceMotion: ReduceMotion.Never,
};

export type PriceLineScale = SharedValue<[number, number]>;

type ScaleOptions = {
  yDomain: ValueRange;
  /** What the line shows: a new key makes the scale jump. */
  scopeKey: string;
  paused?: boolean;
  motionActive?: boolean;
  scrubAtMs?: number | null;
  enabled?: boolean;
};

/** The value range that lines and markers share, so that they move as one when it changes. */
export function usePriceLineScale({
  yDomain: { min, max },
  scopeKey,
  paused = false,
  motionActive = true,
  scrubAtMs,
  enabled = true,
}: ScaleOptions): PriceLineScale {
  const reduceMotion = useReduceMotion();
  const scale = useSharedValue<[number, number]>([min, max]);
  const mayMove = enabled && reduceMotion === false && !paused && motionActive && scrubAtMs == null;

  const last = useRef<{ scopeKey: string; enabled: boolean }>(null);
  useLayoutEffect(() => {
    const isSame = last.current?.scopeKey === scopeKey && last.current.enabled;
    last.current = { scopeKey, enabled };
    cancelAnimation(scale);
    scale.set(
      mayMove && isSame ? withTiming<[number, number]>([min, max], SHAPE_CHANGE) : [min, max],
    );
    return () => cancelAnimation(scale);
  }, [scale, min, max, scopeKey, enabled, mayMove]);

  return scale;
}

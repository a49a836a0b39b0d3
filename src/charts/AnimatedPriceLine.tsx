/*
 * Draws a price line whose end can move between renders. React works out the points, their
 * geometry and a `stage` of sizes and windows; shared values for clock, scale, shape and stage
 * then carry these to the UI thread, where the tip is derived. The picture and the end marker both
 * read that one tip, so they agree on where the line stops. A trace is placed from its
 * observations, any other line from its shaped coordinates.
 */
import { memo, useLayoutEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type SharedValue, useDerivedValue, useSharedValue } from 'react-native-reanimated';
import { useReduceMotion } from '../ui/useReduceMotion';
import { type LineTip, PriceLineEnd } from './PriceLineEnd';
import { PriceLinePicture } from './PriceLinePicture';
import {
  followingPriceCoordinates,
  liveOddsViewport,
  livePriceViewport,
  priceLineGeometry,
  revealedTip,
  thinnedPriceLine,
} from './priceLine';
import { heldPriceLine } from './priceTrace';
import type { ChartDomain, PricePoint, ValueRange } from './types';
import { CONTINUATION_MS, usePriceLineClock, type ViewportReader } from './usePriceLineClock';
import { type PriceLineScale, usePriceLineScale } from './usePriceLineScale';
import { usePriceLineShape } from './usePriceLineShape';

type Props = {
  points: PricePoint[];
  color: string;
  width: number;
  height: number;
  domain: ChartDomain;
  yDomain: ValueRange;
  /** What the line shows: a new key makes every value jump in place of gliding. */
  scopeKey: string;
  paused?: boolean;
  /** The window through which a following line moves. */
  followingWindow?: ChartDomain | null;
  motionActive?: boolean;
  scrubAtMs?: number | null;
  viewportReader?: ViewportReader;
  followingClock?: SharedValue<number>;
  /** Take the history's new shape at once, and move only the end. */
  preserveHistoryShape?: boolean;
  /** Follow the newest point, not the server's time. */
  followUpdatesOnly?: boolean;
  followingScale?: PriceLineScale;
  area?: boolean;
  dashed?: boolean;
};

/** One live price line, drawn and moved on the UI thread. */
export const AnimatedPriceLine = memo(function AnimatedPriceLine({
  points,
  color,
  width,
  height,
  domain,
  yDomain,
  scopeKey,
  paused = false,
  followingWindow,
  motionActive = true,
  scrubAtMs,
  viewportReader,
  followingClock,
  preserveHistoryShape = false,
  followUpdatesOnly = false,
  followingScale,
  area = false,
  dashed = false,
}: Props) {
  const reduceMotion = useReduceMotion();
  // Only both flags together make a trace, which has its own thinning, scale and tip.
  const isTrace = preserveHistoryShape && followUpdatesOnly;
  // Taken apart into numbers, so that a new window object with the same bounds doesn't rebuild the
  // camera and all that depends on it.
  const windowStart = followingWindow?.startMs;
  const windowEnd = followingWindow?.endMs;
  const camera = useMemo(
    () =>
      windowStart === undefined || windowEnd === undefined
        ? null
        : { startMs: windowStart, endMs: windowEnd },
    [windowStart, windowEnd],
  );

  const drawn = useMemo(
    () => (isTrace && camera ? thinnedPriceLine(heldPriceLine(points), camera) : points),
    [points, isTrace, camera],
  );
  const { startMs, endMs } = domain;
  const { min, max } = yDomain;
  const geometry = useMemo(
    () => priceLineGeometry(drawn, width, height, { startMs, endMs }, { min, max }),
    [drawn, width, height, startMs, endMs, min, max],
  );
  // Undefined while there are no points.
  const latestAtMs = geometry.times[geometry.times.length - 1];

  const motion = { scopeKey, paused, motionActive, scrubAtMs };
  // Hooks must run on every render, so the line's own clock and scale are called even when shared
  // ones are passed in, and are merely switched off.
  const ownClock = usePriceLineClock({
    ...motion,
    followingWindow,
    latestAtMs,
    viewportReader,
    followUpdatesOnly,
    enabled: !followingClock,
  });
  const ownScale = usePriceLineScale({
    ...motion,
    yDomain,
    enabled: isTrace && !followingScale && latestAtMs !== undefined,
  });
  const clock = followingClock ?? ownClock;
  const scale = followingScale ?? ownScale;

  // Motion waits until the setting is known to be off: anything but `false` holds the shape still.
  // A scrub time of 0 still counts as scrubbing.
  const mayMove = reduceMotion === false && !paused && motionActive && scrubAtMs == null;
  const coordinates = usePriceLineShape(geometry, {
    scopeKey,
    mayMove,
    isTrace,
    preserveHistoryShape,
    followUpdatesOnly,
  });

  // Bundled into one object, so that the UI thread gets points, windows and size in a single write
  // and can't mix a new width with old points. Without a latest point the limit is 0, which keeps
  // the tip from beating.
  const stage = useMemo(
    () => ({
      // Only a trace is drawn from its points; they are many to hand over.
      observations: isTrace ? drawn : [],
      domain: { startMs, endMs },
      camera,
      width,
      height,
      continuationLimit: latestAtMs === undefined ? 0 : latestAtMs + CONTINUATION_MS,
    }),
    [isTrace, drawn, startMs, endMs, camera, width, height, latestAtMs],
  );
  const plot = useSharedValue(stage);
  // Shared values aren't to be written during render; a layout effect hands the stage over right
  // after the commit.
  useLayoutEffect(() => plot.set(stage), [plot, stage]);

  const tip = useDerivedValue<LineTip | null>(() => {
    const { observations, domain: whole, camera: window, continuationLimit, ...at } = plot.get();
    const atMs = clock.get();
    const beats = atMs < continuationLimit;
    if (isTrace) {
      const viewport = window ? livePriceViewport(window, atMs) : whole;
      const end = revealedTip(observations, at.width, at.height, viewport, scale.get(), atMs);
      return end && { ...end, beats };
    }
    // Coordinates lie flat as x, y, x, y, so the last two numbers are the end of the line.
    let end = coordinates.get().slice(-2);
    if (window) {
      const viewport = liveOddsViewport(window, atMs);
      // Without newer points the window moves on only until the limit, `CONTINUATION_MS` past the
      // latest one, and then halts along with the beat.
      viewport.atMs = Math.min(viewport.atMs, continuationLimit);
      end = followingPriceCoordinates(end, window, at.width, viewport, !followUpdatesOnly);
    }
    const [x, y] = end.slice(-2);
    // No coordinates means no tip.
    return x === undefined || y === undefined ? null : { x, y, beats };
  });

  return (
    <View style={styles.canvas}>
      <PriceLinePicture
        plot={plot}
        clock={clock}
        scale={scale}
        coordinates={coordinates}
        tip={tip}
        color={color}
        width={width}
        height={height}
        isTrace={isTrace}
        continues={!followUpdatesOnly}
        area={area}
        dashed={dashed}
      />
      <PriceLineEnd
        tip={tip}
        clock={clock}
        color={color}
        width={width}
        hasGuide={isTrace}
        hasHalo={camera !== null && reduceMotion === false}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  canvas: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});

import { memo, useId, useLayoutEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  cancelAnimation,
  type SharedValue,
  useAnimatedProps,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Stop } from 'react-native-svg';
import { scheduleOnUI } from 'react-native-worklets';
import { useReduceMotion } from '../ui/useReduceMotion';
import { AnimatedCircle, AnimatedLine, AnimatedPath, NO_ONE_DASH } from './animatedShapes';
import { PULSE_MS } from './LivePulse';
import { PLOT_INSET } from './plot';
import {
  followingPriceCoordinates,
  liveOddsViewport,
  livePriceViewport,
  type PriceLineGeometry,
  priceLineGeometry,
  priceLinePath,
  rebasePriceCoordinates,
  revealedPriceLine,
  thinnedPriceLine,
} from './priceLine';
import { heldPriceLine } from './priceTrace';
import type { ChartDomain, PricePoint, ValueRange } from './types';
import {
  CONTINUATION_MS,
  QUOTE_DRAW,
  usePriceLineClock,
  type ViewportReader,
} from './usePriceLineClock';
import { type PriceLineScale, SHAPE_CHANGE, usePriceLineScale } from './usePriceLineScale';

const DOT_R = 4;
const HALO_GROWTH = 7;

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
  followingWindow?: ChartDomain;
  motionActive?: boolean;
  scrubAtMs?: number;
  viewportReader?: ViewportReader;
  followingClock?: SharedValue<number>;
  /** Take the history's new shape at once, and move only the end. */
  preserveHistoryShape?: boolean;
  /** Follow the newest point, not the device's clock. */
  followUpdatesOnly?: boolean;
  followingScale?: PriceLineScale;
  area?: boolean;
  dashed?: boolean;
};

/** A line on its way from one set of coordinates to the next. */
type Shape = { times: number[]; from: number[]; to: number[] };

function shownCoordinates({ from, to }: Shape, progress: number): number[] {
  'worklet';
  if (progress >= 1 || from.length !== to.length) return to;
  const shown: number[] = [];
  for (let i = 0; i < to.length; i++) {
    const start = from[i] ?? 0;
    shown.push(start + ((to[i] ?? 0) - start) * progress);
  }
  return shown;
}

/** The end moves out of the point before it when a point was added, and from where it stood otherwise. */
function onlyEndMoves(shown: number[], next: number[], isAppended: boolean): number[] {
  'worklet';
  const end = isAppended ? next.slice(-4, -2) : shown.slice(-2);
  return next.slice(0, -2).concat(end);
}

function useShape(
  geometry: PriceLineGeometry,
  options: { scopeKey: string; mayMove: boolean; isTrace: boolean } & Required<
    Pick<Props, 'preserveHistoryShape' | 'followUpdatesOnly'>
  >,
) {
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

  return { shape, progress };
}

type Frame = {
  path: string;
  area: string;
  x: number;
  y: number;
  shows: boolean;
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
  const gradient = `price-line-area-${useId().replace(/\W/g, '')}`;
  const isTrace = preserveHistoryShape && followUpdatesOnly;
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
  const latestAtMs = geometry.times[geometry.times.length - 1];

  const motion = { scopeKey, paused, motionActive, scrubAtMs };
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

  const mayMove = reduceMotion === false && !paused && motionActive && scrubAtMs === undefined;
  const { shape, progress } = useShape(geometry, {
    scopeKey,
    mayMove,
    isTrace,
    preserveHistoryShape,
    followUpdatesOnly,
  });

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
  useLayoutEffect(() => plot.set(stage), [plot, stage]);

  const frame = useDerivedValue<Frame>(() => {
    const { observations, domain: whole, camera: window, ...at } = plot.get();
    if (isTrace) {
      const atMs = clock.get();
      const viewport = window ? livePriceViewport(window, atMs) : whole;
      const line = revealedPriceLine(
        observations,
        at.width,
        at.height,
        viewport,
        scale.get(),
        atMs,
      );
      const { path, startX, tipX, tipY, visible } = line;
      const fill = `${path} L${tipX},${at.height} L${startX},${at.height} Z`;
      return { path, area: area && visible ? fill : '', x: tipX, y: tipY, shows: visible };
    }
    let shown = shownCoordinates(shape.get(), progress.get());
    if (window) {
      const viewport = liveOddsViewport(window, clock.get());
      viewport.atMs = Math.min(viewport.atMs, at.continuationLimit);
      shown = followingPriceCoordinates(shown, window, at.width, viewport, !followUpdatesOnly);
    }
    const path = priceLinePath(shown);
    const x = shown[shown.length - 2] ?? 0;
    const closes = area && path !== '' && shown.length >= 4;
    const fill = `${path} L${x},${at.height} L${shown[0] ?? 0},${at.height} Z`;
    return {
      path,
      area: closes ? fill : '',
      x,
      y: shown[shown.length - 1] ?? 0,
      shows: shown.length > 0,
    };
  });

  const line = useAnimatedProps(() => ({ d: frame.get().path }));
  const fill = useAnimatedProps(() => ({ d: frame.get().area }));
  const guide = useAnimatedProps(() => {
    const { y, shows } = frame.get();
    return { y1: y, y2: y, opacity: shows ? 0.5 : 0 };
  });
  const dot = useAnimatedProps(() => {
    const { x, y, shows } = frame.get();
    return { cx: x, cy: y, opacity: shows ? 1 : 0 };
  });
  const halo = useAnimatedProps(() => {
    const { x, y, shows } = frame.get();
    const atMs = clock.get();
    const phase = (atMs % PULSE_MS) / PULSE_MS;
    const beats = shows && atMs < plot.get().continuationLimit;
    return {
      cx: x,
      cy: y,
      r: DOT_R + HALO_GROWTH * phase,
      opacity: beats ? (1 - phase) * 0.2 : 0,
    };
  });

  return (
    <View style={styles.canvas}>
      <Svg width={width} height={height}>
        {area ? (
          <>
            <Defs>
              <LinearGradient id={gradient} x1="0" y1="0" x2="0" y2="1">
                <Stop offset="0" stopColor={color} stopOpacity={0.2} />
                <Stop offset="1" stopColor={color} stopOpacity={0} />
              </LinearGradient>
            </Defs>
            <AnimatedPath
              testID="price-line-area"
              animatedProps={fill}
              fill={`url(#${gradient})`}
            />
          </>
        ) : null}
        <AnimatedPath
          animatedProps={line}
          fill="none"
          stroke={color}
          strokeWidth={2}
          strokeLinecap="round"
          strokeLinejoin="round"
          strokeDasharray={dashed ? NO_ONE_DASH : undefined}
        />
        {isTrace ? (
          <AnimatedLine
            testID="price-line-current-guide"
            animatedProps={guide}
            x1={PLOT_INSET}
            x2={width - PLOT_INSET}
            stroke={color}
            strokeWidth={1}
            strokeDasharray={[3, 3]}
          />
        ) : null}
        <AnimatedCircle animatedProps={dot} r={DOT_R} fill={color} />
        {camera && reduceMotion === false ? (
          <AnimatedCircle testID="live-price-halo" animatedProps={halo} fill={color} />
        ) : null}
      </Svg>
    </View>
  );
});

const styles = StyleSheet.create({
  canvas: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});

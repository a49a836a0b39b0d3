/*
 * Draws live traces onto a strip that slides left with the server's clock, so passing time needs
 * no new paths. The axis supplies the scale from time to pixels, which both the scroll and the
 * mapping of points use; the two must agree, or the traces would drift from the present moment.
 * Paths are rebuilt when the data or the axis changes. The head dots lie outside the strip and
 * move only up and down as it runs.
 */
import { memo, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import Reanimated, {
  Easing as Curve,
  cancelAnimation,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Path } from 'react-native-svg';
import { serverNow } from '../server/serverClock';
import { nativeDriver } from '../ui/nativeDriver';
import { chartHistory } from './history';
import { chartDomainValid, isDrawable, onPlot, plotY, polylinePath, valueRangeValid } from './plot';
import type { ChartSeries, PlotPoint, ValueRange } from './types';
import { type LiveTapeAxis, useLiveTapeAxis } from './useLiveTapeAxis';

const DOT = 8;
const DOT_MOVE_MS = 220;

type TapeHit = { id: string; color: string; pct: number; atMs: number };

type Props = {
  series: Pick<ChartSeries, 'points' | 'color'>[];
  yDomain: ValueRange;
  startMs: number;
  endMs: number;
  /** How much time the visible width shows. */
  visibleMs?: number | null;
  width: number;
  height: number;
  axis?: LiveTapeAxis;
  scrubHits?: TapeHit[];
};

const NO_HITS: TapeHit[] = [];

/** The head of a tape: it stays at the present moment and glides to each new value. */
export function TapeDot({ color, x, y }: { color: string; x: number; y: number }) {
  // Starts at the first y, so a new dot appears in place. Later values reach it only through the
  // effect below.
  const [top] = useState(() => new Animated.Value(y));
  useEffect(() => {
    const move = Animated.timing(top, {
      toValue: y,
      duration: DOT_MOVE_MS,
      easing: Easing.out(Easing.quad),
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    move.start();
    // Stops the running glide before the next begins, which then sets out from wherever the dot
    // has got to.
    return () => move.stop();
  }, [top, y]);
  return (
    <Animated.View
      style={[
        styles.dot,
        { left: x - DOT / 2, backgroundColor: color, transform: [{ translateY: top }] },
      ]}
    />
  );
}

/** Keeps the present moment at its place by moving the whole tape, never by drawing it again. */
function useScroll({ totalMs, span, scale, closed }: LiveTapeAxis, startMs: number, runs: boolean) {
  // Elapsed time is held between 0 and totalMs. With a span of 200, a scale of 0.001 and 60,000 ms
  // elapsed, the offset is 200 - 60 = 140, which puts the tape's x of 60 at 200, the place of the
  // present.
  const offsetAt = (nowMs: number) =>
    closed ? 0 : span - Math.min(totalMs, Math.max(0, nowMs - startMs)) * scale;
  // Only the first render's value is used here; it puts the tape in place from the start. Later
  // changes go through the layout effect.
  const offset = useSharedValue(runs ? offsetAt(serverNow()) : 0);

  useLayoutEffect(() => {
    if (!runs || closed) {
      offset.set(0);
      return;
    }
    const elapsed = Math.min(totalMs, Math.max(0, serverNow() - startMs));
    // The jump to the present place must come before the timing, which starts from the current
    // offset. The remaining distance over the remaining time then gives exactly the speed of the
    // scale: 240 pixels in 240,000 ms at 0.001.
    offset.set(span - elapsed * scale);
    if (elapsed < totalMs) {
      // The tape is a clock: it runs with reduced motion too.
      const duration = totalMs - elapsed;
      offset.set(
        withTiming(span - totalMs * scale, {
          duration,
          easing: Curve.linear,
          reduceMotion: ReduceMotion.Never,
        }),
      );
    }
    return () => cancelAnimation(offset);
  }, [offset, runs, closed, startMs, totalMs, span, scale]);

  return useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
}

/** The part of a trace from an edge on, measured from there; it enters from the left. */
function seenPart(places: PlotPoint[], edge: number): PlotPoint[] {
  // Keeps the last point before the edge too, so the line crosses the left border instead of
  // starting inside it. With x at 0, 50 and 120 and an edge of 80, the result is -30 and 40. If no
  // point lies before the edge, the -1 becomes 0 and all stay.
  const entry = places.findLastIndex(({ x }) => x < edge);
  return places.slice(Math.max(0, entry)).map(({ x, y }) => ({ x: x - edge, y }));
}

/** The traces of a live window on a tape that runs left in real time. */
export const LiveTapePlot = memo(function LiveTapePlot({
  series,
  yDomain,
  startMs,
  endMs,
  visibleMs,
  width,
  height,
  axis: givenAxis,
  scrubHits = NO_HITS,
}: Props) {
  // Called even when an axis is given, since hooks must run in the same order on each render; the
  // last argument says whether this one is needed.
  const ownAxis = useLiveTapeAxis(startMs, endMs, width, visibleMs, !givenAxis);
  const axis = givenAxis ?? ownAxis;
  const { totalMs, span, scale, canvasW, closed } = axis;
  const isValid =
    isDrawable({ width, height }) &&
    chartDomainValid({ startMs, endMs }) &&
    valueRangeValid(yDomain) &&
    (visibleMs == null || (Number.isFinite(visibleMs) && visibleMs > 0)) &&
    [scale, canvasW, span - totalMs * scale].every(Number.isFinite);
  const scroll = useScroll(axis, startMs, isValid);

  const { traces, left } = useMemo(() => {
    // An empty history, or a single place that fails onPlot, drops that series alone. The key is
    // the index in the full list, so the remaining traces keep theirs.
    const drawn = isValid
      ? series.flatMap(({ points, color }, key) => {
          const places = chartHistory(points).map(({ atMs, pct }) => ({
            x: (atMs - startMs) * scale,
            y: plotY(pct, yDomain, height),
          }));
          const end = places[places.length - 1];
          return end && places.every(onPlot) ? [{ key, color, end, places }] : [];
        })
      : [];
    // Time only ever moves the tape on: what lies further back than this has left the screen.
    const edge = Math.max(0, ...drawn.map(({ end }) => end.x - span));
    // Paths are measured from the edge and the picture is moved right by the same amount. With a
    // span of 200 and the furthest end at 260, both are 60, so the picture need only be as wide as
    // the plot.
    return {
      left: edge,
      traces: drawn.map(({ places, ...trace }) => ({
        ...trace,
        path: polylinePath(seenPart(places, edge)),
      })),
    };
  }, [isValid, series, yDomain, startMs, scale, span, height]);

  // Comes after the hooks, so that their order holds when validity changes.
  if (!isValid) return null;
  // While the tape runs, each dot stands at the span, where the present lies. On a closed tape the
  // offset is 0, so a dot goes to its trace's own end, held to the span.
  return (
    <View style={styles.plot}>
      <Reanimated.View style={[styles.tape, { width: canvasW, height }, scroll]}>
        <Svg width={width} height={height} style={[styles.picture, { left }]}>
          {traces.map(({ key, color, path }) => (
            <Path
              key={key}
              d={path}
              fill="none"
              stroke={color}
              strokeWidth={2}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          ))}
          {scrubHits.map(({ id, color, pct, atMs }) => (
            <Circle
              key={id}
              cx={(atMs - startMs) * scale - left}
              cy={plotY(pct, yDomain, height)}
              r={5}
              fill={color}
            />
          ))}
        </Svg>
      </Reanimated.View>
      {traces.map(({ key, color, end }) => (
        <TapeDot key={key} color={color} x={closed ? Math.min(span, end.x) : span} y={end.y} />
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  plot: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  tape: { position: 'absolute', left: 0, top: 0 },
  picture: { position: 'absolute', top: 0 },
  dot: {
    position: 'absolute',
    top: -DOT / 2,
    width: DOT,
    height: DOT,
    borderRadius: DOT / 2,
    pointerEvents: 'none',
  },
});

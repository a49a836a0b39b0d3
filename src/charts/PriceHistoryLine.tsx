/*
 * Turns a price history into a line with an end dot and, if asked, a filled area below it. Points
 * are checked and mapped to the plot, then made into a path; without a drawable line, the current
 * value may still give a lone dot. A snapshot of the same data goes to the draw-on hook, whose
 * progress drives the line, the area and the dot together. The pulse waits until that motion has
 * come to rest.
 */
import { memo, useId, useMemo } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import Svg, {
  Circle,
  type CircleProps,
  Defs,
  LinearGradient,
  Path,
  type PathProps,
  Stop,
} from 'react-native-svg';
import { NO_ONE_DASH } from './animatedShapes';
import { type DrawOnKind, drawOnDash, drawSnapshot } from './drawOn';
import { chartHistory } from './history';
import { LivePulse } from './LivePulse';
import { monotonePath, monotonePathLength } from './monotone';
import {
  chartDomainValid,
  isDrawable,
  LIVE_LINE_MAX_POINTS,
  lttb,
  onPlot,
  PLOT_INSET,
  plotX,
  plotY,
  valueRangeValid,
} from './plot';
import type { ChartDomain, PlotPoint, PricePoint, ValueRange } from './types';
import { useDrawOn } from './useDrawOn';

const WHOLE: ValueRange = { min: 0, max: 100 };
const DOT_R = 4;

type Collapsable = { collapsable?: boolean };

// Animated views carry a layout hint that a browser's vector elements refuse.
const DrawnPath = Animated.createAnimatedComponent(
  ({ collapsable: _, ...props }: PathProps & Collapsable) => <Path {...props} />,
);
const DrawnCircle = Animated.createAnimatedComponent(
  ({ collapsable: _, ...props }: CircleProps & Collapsable) => <Circle {...props} />,
);

type Frame = {
  width: number;
  height: number;
  domain?: ChartDomain | null;
  yDomain?: ValueRange | null;
};

type Props = Frame & {
  points: PricePoint[];
  color: string;
  area?: boolean;
  live?: boolean;
  /** The latest value: a lone dot while there is no history to draw. */
  current?: number | null;
  animate?: boolean;
  /** Keep every point, even on a live line. */
  exact?: boolean;
  pulse?: boolean;
  /** Names what the chart shows; another view draws its line on anew. */
  view?: string | null;
  dashed?: boolean;
};

type DrawnLine = { path: string; area: string; length: number; end: PlotPoint };

const oneDecimal = (value: number) => Number(value.toFixed(1));

function drawLine(
  points: PricePoint[],
  { width, height, domain, yDomain }: Frame,
  { area, thins, measures }: { area: boolean; thins: boolean; measures: boolean },
): DrawnLine | null {
  const [first, last] = [points[0], points[points.length - 1]];
  if (!first || !last) return null;
  // Without a domain, the history's own first and last times are used as the span.
  const span = domain ?? { startMs: first.atMs, endMs: last.atMs };
  const mapped = points.map(({ atMs, pct }) => ({
    x: plotX(atMs, span, width),
    y: plotY(pct, yDomain ?? WHOLE, height),
  }));
  const end = mapped[mapped.length - 1];
  // One place that fails the check drops the whole line, and the caller then tries the lone dot.
  if (!end || !mapped.every(onPlot)) return null;
  const drawn = thins ? lttb(mapped, LIVE_LINE_MAX_POINTS) : mapped;
  const path = monotonePath(drawn);
  const [from, to] = [drawn[0], drawn[drawn.length - 1]];
  // An area needs at least two points. It follows the line, drops to the bottom and returns: from
  // x 10 to 200 at height 100 the added part is L200.0,100L10.0,100Z.
  const closes = area && drawn.length > 1 && from && to;
  // The length matters only for drawing the line on; 0 means it was not measured, and the reveal
  // below is then skipped.
  return {
    path,
    area: closes ? `${path}L${to.x.toFixed(1)},${height}L${from.x.toFixed(1)},${height}Z` : '',
    length: measures ? drawOnDash(monotonePathLength(drawn)) : 0,
    end: { x: oneDecimal(end.x), y: oneDecimal(end.y) },
  };
}

function loneDot(current: number | null | undefined, { width, height, yDomain }: Frame) {
  // Zero is a real value and gets its dot; null, undefined and numbers that are not finite get
  // none.
  if (current == null || !Number.isFinite(current)) return null;
  const y = plotY(current, yDomain ?? WHOLE, height);
  return Number.isFinite(y) ? { x: oneDecimal(width - PLOT_INSET), y: oneDecimal(y) } : null;
}

/** The end dot shows as the line reaches it, overshoots a little and settles. */
function dotMotion(progress: Animated.Value, kind: DrawOnKind) {
  // Without a draw-on the dot has plain numbers and does not depend on the progress.
  if (!kind) return { r: DOT_R, opacity: 1 };
  const follow = (inputRange: number[], outputRange: number[]) =>
    progress.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });
  // A lone dot grows to radius 5 by 60% and settles at 4. At the end of a line it stays hidden
  // until 93%, peaks at 98% and then settles, so it does not show ahead of the stroke.
  return kind === 'dot'
    ? { r: follow([0, 0.6, 1], [0, 5, DOT_R]), opacity: follow([0, 0.6], [0, 1]) }
    : {
        r: follow([0, 0.93, 0.98, 1], [0, 0, 5, DOT_R]),
        opacity: follow([0, 0.93, 0.98], [0, 0, 1]),
      };
}

/** One history as a smooth line that ends in a dot. */
export const PriceHistoryLine = memo(function PriceHistoryLine({
  points,
  color,
  width,
  height,
  domain,
  yDomain,
  area = false,
  live = false,
  current,
  animate = false,
  exact = false,
  pulse = false,
  view,
  dashed = false,
}: Props) {
  // React's ids can hold characters that do not suit a url(#...) reference, so only word
  // characters are kept. Each line needs an id of its own, or charts on one page could share a
  // gradient.
  const gradient = `phl-${useId().replace(/\W/g, '')}`;
  const isValid =
    isDrawable({ width, height }) &&
    chartDomainValid(domain) &&
    (!yDomain || valueRangeValid(yDomain));
  // A null frame carries bad dimensions or ranges on: no line, no lone dot and an empty snapshot
  // follow from it.
  const frame = useMemo(
    () => (isValid ? { width, height, domain, yDomain } : null),
    [isValid, width, height, domain, yDomain],
  );
  const line = useMemo(() => {
    // Thinning applies to live lines unless exact is set, and measuring only to animated lines
    // that are not live.
    const look = { area, thins: live && !exact, measures: animate && !live };
    return frame && drawLine(chartHistory(points), frame, look);
  }, [frame, points, area, live, exact, animate]);
  // The line's own end wins; the current value places a dot only when no line could be drawn.
  const end = line?.end ?? (frame && loneDot(current, frame));

  const snapshot = useMemo(
    () =>
      drawSnapshot(frame ? chartHistory(points) : [], color, frame?.domain, frame && current, view),
    [frame, points, color, current, view],
  );
  const { progress, kind, drawn, rested } = useDrawOn(snapshot, live, animate);
  const dot = useMemo(() => dotMotion(progress, kind), [progress, kind]);
  const length = line?.length ?? 0;
  const reveal = useMemo(() => {
    // A dashed line already uses its dash pattern, so it fades in with the progress instead of
    // being drawn along its length.
    if (dashed) return { strokeDasharray: NO_ONE_DASH, opacity: drawn ? progress : 1 };
    if (!drawn || length === 0) return null;
    const offset = { inputRange: [0, 1], outputRange: [length, 0] };
    // One dash as long as the path is shifted into view. At length 300 and half the progress the
    // offset is 150, so the first half shows.
    return {
      strokeDasharray: [length, length],
      strokeDashoffset: progress.interpolate(offset),
    };
  }, [dashed, drawn, progress, length]);

  if (!end) return null;
  // The pulse is placed before the canvas and so lies beneath the line and its dot.
  return (
    <>
      {pulse && rested ? <LivePulse x={end.x} y={end.y} color={color} /> : null}
      <View style={styles.canvas}>
        <Svg width={width} height={height}>
          {line?.area ? (
            <>
              <Defs>
                <LinearGradient id={gradient} x1="0" y1="0" x2="0" y2="1">
                  <Stop offset="0" stopColor={color} stopOpacity={0.28} />
                  <Stop offset="1" stopColor={color} stopOpacity={0.02} />
                </LinearGradient>
              </Defs>
              <DrawnPath d={line.area} fill={`url(#${gradient})`} opacity={drawn ? progress : 1} />
            </>
          ) : null}
          {line ? (
            <DrawnPath
              d={line.path}
              fill="none"
              stroke={color}
              strokeWidth={2}
              strokeLinecap="round"
              strokeLinejoin="round"
              {...reveal}
            />
          ) : null}
          <DrawnCircle cx={end.x} cy={end.y} fill={color} {...dot} />
        </Svg>
      </View>
    </>
  );
});

const styles = StyleSheet.create({
  canvas: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});

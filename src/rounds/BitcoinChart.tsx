/*
 * Draws a coin's price over one round, with a dashed line at the opening price. Points from the
 * bucket are added to a trace kept for that round; the trace sets the vertical range, and a shared
 * clock and scale move the line and the dashed reference together. Without points, the chart shows
 * a loading line or a message, with a retry button if one is offered. Drawing waits until the
 * layout has reported a width.
 */
import { memo, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Line } from 'react-native-svg';
import { AnimatedPriceLine } from '../charts/AnimatedPriceLine';
import { AnimatedPriceReference } from '../charts/AnimatedPriceReference';
import { LoadingPriceLine } from '../charts/LoadingPriceLine';
import { followingFitPoints } from '../charts/priceLine';
import { appendDrawnPoints, heldPriceLine } from '../charts/priceTrace';
import type { ChartDomain, PricePoint, ValueRange } from '../charts/types';
import { usePriceLineClock } from '../charts/usePriceLineClock';
import { usePriceLineScale } from '../charts/usePriceLineScale';
import { type CoinSymbol, FIVE_MINUTE_THEMES } from '../markets/coins';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import type { CryptoBucket } from './cryptoBucket';
import { usd } from './usd';

const HEIGHT = 74;
/** Narrower than this, nothing can be drawn. */
const LEAST_WIDTH = 10;
/**
 * Share of the price range left free above the highest and below the lowest price.
 */
const MARGIN = 0.2;

type Props = {
  coin: CoinSymbol;
  bucket: CryptoBucket | null;
  /** The last price is of this moment. */
  fresh: boolean;
  active: boolean;
  motion: boolean;
  emptyLabel: string;
  loading: boolean;
  onRetry?: () => void;
  retryBlocked: boolean;
};

/**
 * scope names the round, source is the bucket's array that was last taken in, and points is what
 * has been drawn so far.
 */
type Trace = { scope: string; source: CryptoBucket['points'] | null; points: PricePoint[] };

/** What has been drawn of a round: the line grows, and what stands never moves. */
function useTrace(bucket: CryptoBucket | null): Trace {
  const scope = bucket
    ? `${bucket.conditionId.toLowerCase()}:${bucket.startMs}:${bucket.endMs}`
    : '';
  // Written while drawing, so that new points are in the same frame and not one later.
  const trace = useRef<Trace>({ scope, source: null, points: [] });
  // Another round, or no round, starts an empty trace, so that prices of two rounds never share a
  // line.
  if (trace.current.scope !== scope) trace.current = { scope, source: null, points: [] };
  // Compares the array itself, not its contents. If it is the same, the points keep their identity
  // too, and the range computed from them isn't worked out again.
  if (bucket && trace.current.source !== bucket.points) {
    // The charts call their value pct, but here it holds a price in dollars.
    const told = bucket.points.map(({ atMs, usd: pct }) => ({ atMs, pct }));
    const points = appendDrawnPoints(trace.current.points, told);
    trace.current = { scope, source: bucket.points, points };
  }
  return trace.current;
}

/**
 * Fits the range to the points in view. With prices from 100 to 110 and a minSpan of 20, the
 * margin is 0.2 × 20 = 4 and the range 96 to 114. With prices from 100 to 150, the margin is 0.2 ×
 * 50 = 10. The least span keeps a flat line from getting a range of no height.
 */
function fittedRange(points: PricePoint[], domain: ChartDomain, minSpan: number): ValueRange {
  const latestAtMs = points.at(-1)?.atMs;
  // Without points there is nothing to fit; the minimum of an empty list would be Infinity.
  if (latestAtMs === undefined) return { min: 0, max: 1 };
  const shown = followingFitPoints(heldPriceLine(points), domain, latestAtMs);
  const values = shown.map(({ pct }) => pct);
  const [min, max] = [Math.min(...values), Math.max(...values)];
  const margin = MARGIN * Math.max(minSpan, max - min);
  return { min: min - margin, max: max + margin };
}

/** A coin's price since its round began. */
export const BitcoinChart = memo(function BitcoinChart({
  coin,
  bucket,
  fresh,
  active,
  motion,
  emptyLabel,
  loading,
  onRetry,
  retryBlocked,
}: Props) {
  const { name, line, digits, minSpan } = FIVE_MINUTE_THEMES[coin];
  const [width, setWidth] = useState(0);
  const { scope, points } = useTrace(bucket);
  // Without a bucket the times are 0 and 1, so the domain still has a length.
  const { startMs = 0, endMs = 1, openPrice } = bucket ?? {};
  // Depends on the two numbers, so a new bucket of the same round keeps the same domain object.
  const domain = useMemo(() => ({ startMs, endMs }), [startMs, endMs]);
  const yDomain = useMemo(() => fittedRange(points, domain, minSpan), [points, domain, minSpan]);
  const latest = points.at(-1);

  // Given to the clock, the scale and the line alike, so that they change rounds and pause
  // together. The movement stops when the price is no longer fresh.
  const movement = {
    scopeKey: scope,
    paused: !fresh,
    motionActive: active && motion,
  };
  const clock = usePriceLineClock({
    ...movement,
    followingWindow: bucket ? domain : undefined,
    latestAtMs: latest?.atMs,
    followUpdatesOnly: true,
  });
  const scale = usePriceLineScale({ ...movement, yDomain, enabled: latest !== undefined });

  const spoken = latest
    ? `${name} price chart. Latest price ${usd(latest.pct, digits)}. Price to beat ${usd(openPrice, digits)}.`
    : emptyLabel;
  // The width is 0 until the first layout, so nothing is drawn in the first frame.
  const isDrawn = width > LEAST_WIDTH;
  // The opening price doesn't widen the range. With a range of 96 to 114, an opening price of 120
  // gets no line.
  const showsOpen = openPrice && openPrice >= yDomain.min && openPrice <= yDomain.max;
  // With a retry button the chart isn't one single accessible element, because a screen reader
  // could then not reach the button inside it.
  return (
    <View
      accessible={!onRetry}
      accessibilityRole={onRetry ? undefined : 'image'}
      accessibilityLabel={spoken}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.chart}
    >
      <Grid />
      {isDrawn ? (
        <LoadingPriceLine
          visible={loading && !latest}
          y={HEIGHT / 2}
          color={line}
          width={width}
          animate={movement.motionActive}
        />
      ) : null}
      {isDrawn && latest ? (
        <View style={[styles.plot, !fresh && styles.dimmed]}>
          {showsOpen ? (
            <AnimatedPriceReference
              scale={scale}
              value={openPrice}
              height={HEIGHT}
              style={styles.open}
              clampToPlot
            >
              <Dashes />
            </AnimatedPriceReference>
          ) : null}
          <AnimatedPriceLine
            {...movement}
            points={points}
            color={line}
            width={width}
            height={HEIGHT}
            domain={domain}
            yDomain={yDomain}
            followingWindow={domain}
            followingClock={clock}
            followingScale={scale}
            preserveHistoryShape
            followUpdatesOnly
            area
          />
        </View>
      ) : null}
      {latest ? null : (
        <View style={styles.message}>
          <Text style={styles.empty}>{emptyLabel}</Text>
          {onRetry ? <Retry coin={coin} blocked={retryBlocked} onPress={onRetry} /> : null}
        </View>
      )}
    </View>
  );
});

type RetryProps = { coin: CoinSymbol; blocked: boolean; onPress: () => void };

/**
 * The button is at least 28 high; 8 more on each side make a touch area of 44.
 */
const Retry = ({ coin, blocked, onPress }: RetryProps) => (
  <InteractionPressable
    accessibilityRole="button"
    accessibilityLabel={blocked ? 'Retrying shortly' : `Retry ${coin} prices`}
    disabled={blocked}
    hitSlop={8}
    onPress={onPress}
    style={styles.retry}
  >
    <Text style={styles.retryText}>{blocked ? 'Retrying shortly' : 'Retry ↻'}</Text>
  </InteractionPressable>
);

/**
 * Drawn 320 wide and stretched to the real width. The height isn't scaled, so the lines stand at
 * 18.5 and 55.5 of 74. It has no props, so the memo spares it the drawing with each new price.
 */
const Grid = memo(function Grid() {
  return (
    <Svg
      width="100%"
      height={HEIGHT}
      viewBox={`0 0 320 ${HEIGHT}`}
      preserveAspectRatio="none"
      style={StyleSheet.absoluteFill}
    >
      {[HEIGHT / 4, (3 * HEIGHT) / 4].map((y) => (
        <Line
          key={y}
          x1={5}
          x2={315}
          y1={y}
          y2={y}
          stroke={colors.borderMid}
          strokeDasharray={[2, 5]}
        />
      ))}
    </Svg>
  );
});

/**
 * A line of 1 needs its centre at 0.5 to lie fully inside a picture 1 high.
 */
const Dashes = () => (
  <Svg width="100%" height={1}>
    <Line x1="0" x2="100%" y1={0.5} y2={0.5} stroke="#9aa8b8" strokeDasharray={[4, 4]} />
  </Svg>
);

/**
 * The plot takes no touches. The message lets them through around its contents, but its button can
 * still be pressed.
 */
const styles = StyleSheet.create({
  chart: { height: HEIGHT, alignSelf: 'stretch' },
  plot: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  dimmed: { opacity: 0.55 },
  open: { position: 'absolute', left: 0, right: 0, height: 1 },
  message: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    pointerEvents: 'box-none',
  },
  empty: {
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderRadius: 12,
    overflow: 'hidden',
    ...textStyles.footnote,
    color: colors.textMid,
    backgroundColor: colors.white,
  },
  retry: {
    minHeight: 28,
    paddingHorizontal: 12,
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: colors.neutral,
  },
  retryText: { ...textStyles.captionStrong, color: colors.textHigh },
});

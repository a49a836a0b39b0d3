/*
 * Draws a history chart, or a sample picture when it gets neither series nor a sign that data is
 * on its way. The series and options go through one hook that yields lines, ranges and scale;
 * others add the live axis, the touch readout and the loading lines, and the results are stacked
 * in one plot view. Grid, lines and reference wait until the plot has a width, either remembered
 * or reported by layout. Scrub state and viewport are held by the plot component, because the
 * history hook reads them before the scrub hook, which needs its result, can run.
 */
import { useState } from 'react';
import {
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { BusyIndicator, ChartMessage, PausedNotice } from './ChartActivity';
import { ChartGrid, labelColumn } from './ChartGrid';
import { ChartLines } from './ChartLines';
import { ChartReference } from './ChartReference';
import { hasLine } from './chartSeries';
import { LiveTapePlot } from './LiveTapePlot';
import { LoadingPriceLine } from './LoadingPriceLine';
import { type PlotSize, plotY } from './plot';
import { plotTouch, type ScrubActivation } from './plotTouch';
import { chartReading } from './reading';
import { SampleChart } from './SampleChart';
import { ScrubLayer, type ScrubPlacement } from './ScrubLayer';
import type { ScrubState } from './scrub';
import type { ChartDomain, ChartRefLine, ChartSeries, ChartValueMode } from './types';
import { useChartScrub } from './useChartScrub';
import { type ScrubViewport, useHistoryChart } from './useHistoryChart';
import { useLiveTapeAxis } from './useLiveTapeAxis';
import { useLoadingLines } from './useLoadingLines';

export type ProbabilityChartProps = {
  series?: ChartSeries[];
  domain?: ChartDomain;
  valueMode?: ChartValueMode;
  /** Decimals of a coin's price. */
  priceDigits?: number;
  scrubPlacement?: ScrubPlacement;
  scrubActivation?: ScrubActivation;
  onScrubChange?: (isScrubbing: boolean) => void;
  /** Names what the chart shows: its market, range and mode. */
  scrubScope?: string;
  refLine?: ChartRefLine;
  referenceAppearance?: 'crypto';
  fullProbabilityRange?: boolean;
  /** Glide to new prices in place of drawing the line anew. */
  animateUpdates?: boolean;
  fitToLatest?: boolean;
  /** Let the lines follow the clock through the window. */
  followTime?: boolean;
  motionActive?: boolean;
  /** No grid and no labels; the chart fills its parent. */
  bare?: boolean;
  area?: boolean;
  live?: boolean;
  /** How much time the width of a live chart shows. */
  liveWindowMs?: number;
  pulse?: boolean;
  /**
   * Also serves as the label of the paused notice when there is no `activityLabel`.
   */
  emptyLabel?: string;
  singlePointLabel?: string;
  loading?: boolean;
  refreshing?: boolean;
  activityLabel?: string;
  activityPaused?: boolean;
  stale?: boolean;
  /** A key under which the plot's size is remembered, so that the next chart draws at once. */
  plotMemory?: string;
  style?: StyleProp<ViewStyle>;
};

/**
 * One shared array, so that renders without series pass on the same reference and nothing that
 * compares lists by identity sees a change.
 */
const NO_SERIES: ChartSeries[] = [];
const UNMEASURED: PlotSize = { width: 0, height: 0 };
/**
 * Lives at module level, so a size outlasts the chart that measured it. Charts with the same key
 * share an entry, and the last layout wins.
 */
const plotSizes = new Map<string, PlotSize>();

/** The app's history chart: probabilities, a coin's price or an account's money over time. */
export function ProbabilityChart(props: ProbabilityChartProps) {
  const { series, loading, refreshing, activityPaused, bare, scrubPlacement, style } = props;
  // Missing series become an empty list while something is loading, refreshing or paused, so that
  // the plot can show that activity; otherwise null leads to the sample picture. An empty array
  // from the caller is not missing: it goes to the plot, which then explains that there is no
  // history.
  const list = series ?? (loading || refreshing || activityPaused ? NO_SERIES : null);
  if (!list) {
    return (
      <View style={[styles.chart, style]}>
        <SampleChart />
      </View>
    );
  }
  const room = scrubPlacement === 'above' && styles.chartWithRoom;
  return (
    <View style={[styles.chart, room, bare && styles.bareChart, style]}>
      <Plot {...props} list={list} />
    </View>
  );
}

/**
 * The remembered size is read once, when the state is created. If the key changes later, the old
 * size stays until a layout reports another one.
 */
function usePlotSize(memory: string | null) {
  const [size, setSize] = useState(() => (memory && plotSizes.get(memory)) || UNMEASURED);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout;
    // Stored before the comparison, so that a new key gets its entry even when the size itself has
    // not changed.
    if (memory) plotSizes.set(memory, { width, height });
    // React compares state by identity, so a fresh object with equal numbers would cause a
    // needless render after a layout.
    if (width !== size.width || height !== size.height) setSize({ width, height });
  };
  return { size, onLayout };
}

/** One thing to a screen reader, where there is something to tell. */
const spokenChart = (reading: string | undefined) =>
  reading === undefined
    ? null
    : ({ accessible: true, accessibilityRole: 'image', accessibilityLabel: reading } as const);

function Plot({
  list,
  domain: givenDomain,
  valueMode = 'percent',
  priceDigits,
  scrubPlacement = 'overlay',
  scrubActivation = 'press',
  onScrubChange,
  scrubScope,
  refLine,
  referenceAppearance,
  fullProbabilityRange = false,
  animateUpdates = false,
  fitToLatest = false,
  followTime = false,
  motionActive = true,
  bare = false,
  area = false,
  live = false,
  liveWindowMs,
  pulse = false,
  emptyLabel,
  singlePointLabel = 'Not enough price history in this range yet',
  loading = false,
  refreshing = false,
  activityLabel,
  activityPaused = false,
  stale = false,
  plotMemory,
}: ProbabilityChartProps & { list: ChartSeries[] }) {
  // The value mode is part of the key because the right margin depends on it through the label
  // column: the same chart can have a different plot width in percent than in money.
  const { size, onLayout } = usePlotSize(plotMemory ? `${plotMemory}:${valueMode}` : null);
  const [scrub, setScrub] = useState<ScrubState | null>(null);
  // Closes a loop between two hooks: the scrub hook below gets the setter, and the history hook
  // above it reads the value on the next render.
  const [viewport, setViewport] = useState<ScrubViewport | null>(null);
  // Stale data stops the chart as a pause does, but the paused notice further down looks at
  // `activityPaused` alone.
  const paused = stale || activityPaused;
  const chart = useHistoryChart(
    list,
    {
      domain: givenDomain,
      valueMode,
      scrubScope,
      refLine,
      cryptoLook: referenceAppearance === 'crypto',
      fullProbabilityRange,
      animateUpdates,
      fitToLatest,
      followTime,
      motionActive,
      live,
      paused,
    },
    { viewport, isScrubbing: scrub !== null },
  );
  const { lines, hasPoints, domain, yDomain, animate, cryptoPrice } = chart;
  // Hooks must run on every render, so a chart without a domain still calls this one, with NaN for
  // its times and the last argument false.
  const axis = useLiveTapeAxis(
    domain?.startMs ?? Number.NaN,
    domain?.endMs ?? Number.NaN,
    size.width,
    liveWindowMs,
    live && domain !== undefined,
  );
  const readout = useChartScrub({
    chart,
    size,
    axis,
    liveWindowMs,
    activation: scrubActivation,
    onScrubChange,
    state: scrub,
    setState: setScrub,
    setViewport,
  });

  // A pause outranks loading, so the busy indicator and the paused notice do not appear together.
  const busy = (loading || refreshing) && !activityPaused;
  const standIns = useLoadingLines({
    lines,
    size,
    yDomain,
    never: live || valueMode === 'money',
    busy,
    stale,
    hasLabel: Boolean(activityLabel),
  });
  const form = { mode: valueMode, priceDigits };
  const isMeasured = size.width > 0;
  // A live chart that has no domain yet has no tape either and falls back to the ordinary lines.
  // The scrub layer gets the same decision, so both agree on who draws the dots.
  const tape = live ? domain : undefined;
  const reference = chart.refLine;
  // Built once and placed in one of two spots below: behind the chart's lines, or after the
  // notices when `inFront` says so. Later siblings paint over earlier ones, so the spot decides
  // what covers what.
  const loadingLines = isMeasured
    ? standIns.lines.map(({ key, ...line }) => (
        <LoadingPriceLine key={key} {...line} width={size.width} animate={animate} />
      ))
    : null;

  // Messages wait until nothing is loading or paused. No points at all comes first; a chart whose
  // lines have one point each gets the single point text, unless it is live, where one point is
  // accepted.
  let message = '';
  if (!busy && !activityPaused) {
    if (!hasPoints) message = emptyLabel ?? 'No price history in this range yet';
    else if (!live && !hasLine(lines)) message = singlePointLabel;
  }

  // A screen reader hears the values when no activity or message stands in for the chart;
  // otherwise the plot is not grouped into one image, and its children remain reachable.
  const isDrawn = !busy && !activityPaused && !message;
  return (
    <View
      testID="chart-plot"
      {...spokenChart(isDrawn ? chartReading(lines, form) : undefined)}
      onLayout={onLayout}
      hitSlop={16}
      style={[
        styles.plot,
        bare ? styles.barePlot : { marginRight: labelColumn(valueMode, chart.scale.labels) },
        scrubPlacement === 'above' && styles.plotWithRoom,
        plotTouch(live ? null : scrubActivation),
      ]}
      {...readout.handlers}
    >
      {isMeasured && !bare ? (
        <ChartGrid
          size={size}
          labels={chart.scale.labels}
          valueMode={valueMode}
          animate={animate}
          chipY={cryptoPrice && reference ? plotY(reference.value, yDomain, size.height) : null}
        />
      ) : null}
      {isMeasured && tape ? (
        <LiveTapePlot
          series={lines}
          scrubHits={readout.hits}
          axis={axis}
          yDomain={yDomain}
          startMs={tape.startMs}
          endMs={tape.endMs}
          visibleMs={liveWindowMs}
          width={size.width}
          height={size.height}
        />
      ) : null}
      {standIns.inFront ? null : loadingLines}
      {isMeasured && !tape ? (
        <ChartLines
          chart={chart}
          size={size}
          animateUpdates={animateUpdates}
          motionActive={motionActive}
          stale={stale}
          paused={paused}
          area={area}
          pulse={pulse}
        />
      ) : null}
      {isMeasured && reference ? (
        <ChartReference
          chart={chart}
          size={size}
          value={reference.value}
          label={reference.label}
          moves={cryptoPrice && animateUpdates}
        />
      ) : null}
      <ScrubLayer
        x={readout.x}
        hits={readout.hits}
        size={size}
        window={chart.window}
        yDomain={yDomain}
        form={form}
        placement={scrubPlacement}
        isTape={tape !== undefined}
      />
      {activityPaused ? (
        <PausedNotice label={activityLabel || emptyLabel} hasPoints={hasPoints} live={live} />
      ) : null}
      {busy ? (
        <BusyIndicator label={activityLabel} loading={loading} hasPoints={hasPoints} />
      ) : null}
      {standIns.inFront ? loadingLines : null}
      {message ? <ChartMessage>{message}</ChartMessage> : null}
    </View>
  );
}

/**
 * The room for a readout above the plot is counted twice: 232 is 180 plus the 52 of
 * `plotWithRoom`. Change them together, or the plot no longer fits its frame as before. The bare
 * styles come later in the style arrays than the fixed heights, which is how `auto` wins over
 * them.
 */
const styles = StyleSheet.create({
  chart: { height: 180, alignSelf: 'stretch', paddingHorizontal: 16, gap: 4 },
  chartWithRoom: { height: 232 },
  bareChart: { height: 'auto', flex: 1, paddingHorizontal: 0 },
  plot: { height: 158, alignSelf: 'stretch' },
  barePlot: { height: 'auto', flex: 1 },
  plotWithRoom: { marginTop: 52 },
});

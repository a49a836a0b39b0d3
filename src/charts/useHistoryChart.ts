/*
 * Works out what a history chart draws from its series and options. The series are normalised into
 * lines; these and the domain give the time window, and lines and window bounds then feed the
 * value scale. A following chart moves by a clock and an animated scale, both of which are handed
 * a scrub time while a scrub holds the viewport. useChartScrub reads the result, including the
 * reader through which it learns what is on screen.
 */
import { useMemo, useRef, useState } from 'react';
import { useReduceMotion } from '../ui/useReduceMotion';
import { createChartSeries, drawnWindow, latestInWindow, seriesId } from './chartSeries';
import { chartDomainValid } from './plot';
import { followingFitPoints } from './priceLine';
import { heldPriceLine } from './priceTrace';
import { type ChartYScale, chartScale, valueFits } from './scale';
import type {
  ChartDomain,
  ChartRefLine,
  ChartSeries,
  ChartValueMode,
  PriceLineViewport,
  ValueRange,
} from './types';
import { usePriceLineClock } from './usePriceLineClock';
import { usePriceLineScale } from './usePriceLineScale';

const WHOLE_SCALE: ChartYScale = { yMin: 0, yMax: 100, labels: ['100%', '50%', '0%'] };

/** Where the camera of a following chart stood when a scrub began. It holds only for that chart. */
export type ScrubViewport = PriceLineViewport & {
  scopeKey: string;
  windowStartMs: number;
  windowEndMs: number;
  yDomain?: ValueRange;
};

type HistoryChartOptions = {
  domain?: ChartDomain;
  valueMode: ChartValueMode;
  scrubScope?: string;
  refLine?: ChartRefLine;
  cryptoLook: boolean;
  fullProbabilityRange: boolean;
  animateUpdates: boolean;
  fitToLatest: boolean;
  followTime: boolean;
  motionActive: boolean;
  live: boolean;
  /** The data stands still: it is stale, or its updates are paused. */
  paused: boolean;
};

/** What a history chart draws: its lines, the time and the values it spans, and what moves them. */
export function useHistoryChart(
  list: ChartSeries[],
  options: HistoryChartOptions,
  scrub: { viewport: ScrubViewport | null; isScrubbing: boolean },
) {
  const { valueMode, scrubScope, refLine, live, animateUpdates, motionActive, paused } = options;
  const reduceMotion = useReduceMotion();
  const startMs = options.domain?.startMs;
  const endMs = options.domain?.endMs;
  // Rebuilt from its two numbers, so a caller that passes an equal domain in a new object does not
  // upset the memos below.
  const domain = useMemo(
    () => (startMs === undefined || endMs === undefined ? undefined : { startMs, endMs }),
    [startMs, endMs],
  );
  const validDomain = chartDomainValid(domain) ? domain : undefined;
  const cryptoPrice = options.cryptoLook && valueMode === 'price';
  const scopeKey = `${scrubScope ?? 'chart'}:${valueMode}`;

  // The normaliser is made once and kept for the life of the hook, as it is among the dependencies
  // of the lines.
  const [normalise] = useState(createChartSeries);
  const lines = useMemo(
    () => normalise(list, { valueMode, cryptoPrice, domain: validDomain }),
    [normalise, list, valueMode, cryptoPrice, validDomain],
  );
  const hasPoints = lines.some(({ points }) => points.length > 0);

  const mayFollow = options.followTime && animateUpdates && valueMode !== 'money' && !live;
  const following = mayFollow ? validDomain : undefined;
  // A held viewport counts only while scope and window bounds are those it was taken with. When a
  // chart moves on to its next window, the old hold is ignored at once, even before the scrub
  // state is cleared.
  const viewport =
    following &&
    scrub.viewport?.scopeKey === scopeKey &&
    scrub.viewport.windowStartMs === startMs &&
    scrub.viewport.windowEndMs === endMs
      ? scrub.viewport
      : null;

  const latestAtMs = useMemo(
    () => (following ? latestInWindow(lines, following) : undefined),
    [lines, following],
  );
  const viewportReader = useRef<(() => PriceLineViewport) | null>(null);
  const clock = usePriceLineClock({
    followingWindow: following,
    latestAtMs,
    scopeKey,
    paused,
    motionActive,
    scrubAtMs: viewport?.atMs,
    viewportReader,
    enabled: following !== undefined,
    followUpdatesOnly: cryptoPrice,
  });

  // A following chart has a moving camera of its own, so fitting to the latest point is left to
  // charts that stand still.
  const fitsToLatest = options.fitToLatest && !following;
  const window = useMemo(
    () =>
      viewport
        ? { startMs: viewport.startMs, endMs: viewport.endMs }
        : drawnWindow(lines, domain, fitsToLatest),
    [viewport, lines, domain, fitsToLatest],
  );

  // A reference value that does not fit the mode is left out of the scale and of the returned
  // refLine alike.
  const refValue = valueFits(valueMode, refLine?.value) ? refLine?.value : undefined;
  const wholeRange = options.fullProbabilityRange && valueMode === 'percent';
  const heldYDomain = viewport?.yDomain;
  const scale = useMemo(() => {
    if (wholeRange) return WHOLE_SCALE;
    // A following price line is fitted by the points that count for its window at the newest time,
    // not by its whole history. The spread makes new line objects, so the shared ones stay as they
    // are.
    const fitted =
      cryptoPrice && following && latestAtMs !== undefined
        ? lines.map((line) => ({
            ...line,
            points: followingFitPoints(heldPriceLine(line.points), following, latestAtMs),
          }))
        : lines;
    return chartScale(fitted, {
      live,
      valueMode,
      cryptoPrice,
      heldYDomain,
      refLine: refValue === undefined ? undefined : { value: refValue, label: '' },
    });
  }, [
    wholeRange,
    cryptoPrice,
    following,
    latestAtMs,
    lines,
    live,
    valueMode,
    heldYDomain,
    refValue,
  ]);
  const { yMin, yMax } = scale;
  // Keeps its identity while both bounds stay equal, even if chartScale returns a new object.
  const yDomain = useMemo(() => ({ min: yMin, max: yMax }), [yMin, yMax]);

  const ids = lines.map(seriesId).join(',');
  // The key joins scope, window and line ids, so a change in any of them counts as another scale.
  // During a scrub without a held viewport, 0 is passed in place of a time, because undefined
  // would mean that nobody is scrubbing.
  const animatedScale = usePriceLineScale({
    yDomain,
    scopeKey: `${scopeKey}:${startMs}:${endMs}:${ids}`,
    enabled: cryptoPrice && animateUpdates && hasPoints,
    paused,
    motionActive,
    scrubAtMs: viewport?.atMs ?? (scrub.isScrubbing ? 0 : undefined),
  });

  return {
    lines,
    hasPoints,
    domain,
    window,
    following,
    viewport,
    viewportReader,
    clock,
    scale,
    yDomain,
    animatedScale,
    scopeKey,
    valueMode,
    scrubScope,
    cryptoPrice,
    live,
    refLine: refValue === undefined ? undefined : refLine,
    animate: reduceMotion === false && !live,
  };
}

export type HistoryChart = ReturnType<typeof useHistoryChart>;

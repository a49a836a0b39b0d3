/*
 * Turns touches on a plot into a scrub state that the caller holds, and that state into the hits
 * to show. A grant freezes the viewport, notes the scope being scrubbed and picks anchors for the
 * time under the finger; moves pick again, and release or termination clears everything. While
 * rendering, the stored anchors are looked up in the current lines, so the values follow new data
 * even when the finger rests. The scrubbing ref tells whether the caller is still owed a report
 * that scrubbing has ended.
 */
import { useEffect, useMemo, useRef } from 'react';
import type { GestureResponderEvent, ViewProps } from 'react-native';
import { serverNow } from '../server/serverClock';
import { useLatest } from '../ui/useLatest';
import { latestOf } from './chartSeries';
import { monotoneSampler } from './monotone';
import {
  chartDomainValid,
  clampToPlot,
  isDrawable,
  PLOT_INSET,
  type PlotSize,
  valueRangeValid,
} from './plot';
import type { ScrubActivation } from './plotTouch';
import { liveOddsViewport, livePriceViewport } from './priceLine';
import {
  isSidewaysDrag,
  type ScrubAnchor,
  type ScrubHit,
  type ScrubState,
  scrubAnchors,
  scrubHit,
  type TouchPoint,
} from './scrub';
import type { ChartDomain } from './types';
import type { HistoryChart, ScrubViewport } from './useHistoryChart';
import type { LiveTapeAxis } from './useLiveTapeAxis';

type Options = {
  chart: HistoryChart;
  size: PlotSize;
  axis: LiveTapeAxis;
  liveWindowMs?: number;
  activation: ScrubActivation;
  onScrubChange?: (isScrubbing: boolean) => void;
  state: ScrubState | null;
  setState: (state: ScrubState | null) => void;
  setViewport: (viewport: ScrubViewport | null) => void;
};

const NO_SAMPLERS: ReturnType<typeof monotoneSampler>[] = [];

function isGeometryValid({ chart, size, axis, liveWindowMs }: Options): boolean {
  const { window, yDomain, live, domain } = chart;
  if (!isDrawable(size) || !chartDomainValid(window) || !valueRangeValid(yDomain)) return false;
  if (!live || !domain) return true;
  const windowFits = liveWindowMs === undefined || (liveWindowMs > 0 && liveWindowMs < Infinity);
  // timeAt divides by the scale on a live tape, so a zero or endless one must be ruled out here.
  return axis.scale > 0 && Number.isFinite(axis.scale + axis.canvasW) && windowFits;
}

/** The time under a finger. */
function timeAt(x: number, { chart, size, axis }: Options, viewport?: ChartDomain | null): number {
  const { live, domain, lines } = chart;
  if (live && domain) {
    // The present stands at axis.span, and pixels to its left are earlier: at a scale of 0.01, 100
    // pixels left of it is 10,000 ms ago. The elapsed time is held between zero and the window's
    // length, so the tape stops at its end.
    const elapsed = Math.min(axis.totalMs, Math.max(0, serverNow() - domain.startMs));
    return domain.startMs + (x - axis.span) / axis.scale + elapsed;
  }
  const window = viewport ?? chart.window;
  const startMs = window?.startMs ?? lines.find(({ points }) => points[0])?.points[0]?.atMs ?? 0;
  // A window of no length counts as 1 ms, which keeps the result within a millisecond of its
  // start.
  const length = window ? Math.max(1, window.endMs - window.startMs) : 1;
  return startMs + ((x - PLOT_INSET) / (size.width - 2 * PLOT_INSET)) * length;
}

/** Pressing or dragging across the plot reads the values under the finger. */
export function useChartScrub(options: Options) {
  const { chart, size, activation, onScrubChange, state, setState, setViewport } = options;
  const { lines, window, valueMode, scrubScope, scopeKey, live, following } = chart;
  const isValid = isGeometryValid(options);

  // One sampler per line and in the same order, because scrubHit picks them by index. Building
  // them walks through all points, hence the memo.
  const samplers = useMemo(
    () =>
      valueMode === 'money'
        ? lines.map(({ points }) =>
            monotoneSampler(points.map(({ atMs, pct }) => ({ x: atMs, y: pct }))),
          )
        : NO_SAMPLERS,
    [lines, valueMode],
  );

  const isCurrent = state?.scope === scrubScope && state?.valueMode === valueMode;
  const anchors = state?.anchors;
  const found = useMemo(() => {
    const pairs: { anchor: ScrubAnchor; hit: ScrubHit }[] = [];
    if (!isCurrent || !isValid || !anchors) return pairs;
    for (const anchor of anchors) {
      const hit = scrubHit(anchor, { list: lines, window, samplers });
      if (hit) pairs.push({ anchor, hit });
    }
    return pairs;
  }, [isCurrent, isValid, anchors, lines, window, samplers]);
  const hits = useMemo(() => found.map(({ hit }) => hit), [found]);

  // What the data under the finger no longer holds is dropped.
  const isOutdated = state && (!isCurrent || found.length !== state.anchors.length);
  // Setting state during render makes React render again before anything is shown. That settles,
  // because the kept anchors are the ones that were just found. An empty list from selectAt is not
  // outdated, so a finger that moves off a line's span does not end the scrub.
  if (isOutdated) {
    const kept = found.map(({ anchor }) => anchor);
    setState(kept.length > 0 ? { ...state, anchors: kept } : null);
  }

  const report = useLatest(onScrubChange);
  // A chart that unmounts in the middle of a scrub still tells its caller that scrubbing is over.
  useEffect(() => () => report.current?.(false), [report]);

  /** The scope that the finger now down is scrubbing. */
  const scrubbing = useRef<string | null>(null);
  const touchStart = useRef<TouchPoint | null>(null);

  const end = () => {
    touchStart.current = null;
    setState(null);
    setViewport(null);
    if (scrubbing.current === null) return;
    // Cleared before the effect below runs, so the same scrub is not reported as ended twice.
    scrubbing.current = null;
    report.current?.(false);
  };
  const isDropped = state === null;
  // Covers a state that was dropped while the finger is still down, for example because its data
  // went away. With the ref cleared, further moves of that finger are ignored until a new grant.
  useEffect(() => {
    if (!isDropped || scrubbing.current === null) return;
    scrubbing.current = null;
    setViewport(null);
    report.current?.(false);
  }, [isDropped, report, setViewport]);

  // The grant passes its viewport in, since the one it has just set reaches chart.viewport only
  // with the next render.
  const selectAt = (x: number, viewport: ChartDomain | null = chart.viewport) => {
    if (!Number.isFinite(x)) return;
    const atMs = timeAt(clampToPlot(x, size.width), options, viewport);
    const how = {
      valueMode,
      isFollowing: following !== undefined,
      isTape: live && chart.domain !== undefined,
    };
    // The raw x is stored, not the clamped one, so that onResponderMove can compare it with the
    // next locationX.
    setState({
      x,
      scope: scrubScope,
      valueMode,
      anchors: isValid ? scrubAnchors(lines, atMs, how) : [],
    });
  };

  /** The camera stands still while a finger is down. */
  const holdViewport = (): ScrubViewport | null => {
    if (!following) return null;
    const viewportOf = chart.cryptoPrice ? livePriceViewport : liveOddsViewport;
    const shown = chart.viewportReader.current?.();
    const [min, max] = chart.animatedScale.get();
    // The viewport on screen comes first; one worked out from the newest point serves when no
    // reader is set. The window's bounds and the scope go along so that useHistoryChart can
    // discard the hold once the chart shows something else. Price charts freeze their value range
    // too.
    return {
      ...(shown ?? viewportOf(following, latestOf(lines, following))),
      scopeKey,
      windowStartMs: following.startMs,
      windowEndMs: following.endMs,
      ...(chart.cryptoPrice && { yDomain: { min, max } }),
    };
  };

  const pageOf = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => ({
    x: pageX,
    y: pageY,
  });
  const handlers: ViewProps = {
    // Returning false leaves the touch to others; the capture phase is used just to note where it
    // began.
    onStartShouldSetResponderCapture: (event) => {
      touchStart.current = pageOf(event);
      return false;
    },
    onStartShouldSetResponder: () => !live && activation === 'press',
    onMoveShouldSetResponder: (event) => {
      if (live) return false;
      if (activation === 'press') return true;
      const start = touchStart.current;
      const fingers = event.nativeEvent.touches.length;
      return fingers <= 1 && start !== null && isSidewaysDrag(start, pageOf(event));
    },
    // Once a scrub has begun, another responder that asks for the touch is refused.
    onResponderTerminationRequest: () => scrubbing.current === null,
    onResponderGrant: ({ nativeEvent }) => {
      if (live) return false;
      const viewport = holdViewport();
      setViewport(viewport);
      scrubbing.current = scopeKey;
      selectAt(nativeEvent.locationX, viewport);
      report.current?.(true);
      // Only this keeps Android's scroll views from taking the touch as soon as it drifts.
      return true;
    },
    onResponderMove: ({ nativeEvent }) => {
      const { locationX } = nativeEvent;
      if (scrubbing.current === scopeKey && locationX !== state?.x) selectAt(locationX);
    },
    onResponderRelease: end,
    onResponderTerminate: end,
  };

  return { hits, handlers, x: state ? clampToPlot(state.x, size.width) : 0 };
}

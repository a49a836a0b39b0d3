import { type PreparedHistory, prepareChartHistory } from './history';
import { appendDrawnPoints } from './priceTrace';
import { readableChartColor } from './readableColor';
import { valueFits } from './scale';
import type { ChartDomain, ChartSeries, ChartValueMode, PricePoint } from './types';

const NO_POINTS: PricePoint[] = [];

export const seriesId = (series: ChartSeries, index: number) => series.id ?? String(index);

function historyFits(mode: ChartValueMode, { inputMin, inputMax }: PreparedHistory): boolean {
  if (mode === 'percent') return inputMin >= 0 && inputMax <= 100;
  return mode === 'money' || inputMin > 0;
}

const sameLine = (a: ChartSeries, b: ChartSeries) =>
  a.id === b.id &&
  a.scrubId === b.scrubId &&
  a.points === b.points &&
  a.current === b.current &&
  a.standIn === b.standIn &&
  a.color === b.color &&
  a.dashed === b.dashed &&
  a.bounded === b.bounded;

type SeriesOptions = {
  valueMode: ChartValueMode;
  cryptoPrice: boolean;
  domain?: ChartDomain;
};

/**
 * Makes a chart's series fit to draw. What hasn't changed keeps its identity, so that nothing that
 * is built on it is built again.
 */
export function createChartSeries() {
  let previous: ChartSeries[] = [];
  let drawn: { key: string; traces: Map<string, PricePoint[]> } = { key: '', traces: new Map() };

  /** A coin's line keeps the shape it was drawn with, even when a later reply is thinner. */
  function keepDrawn(points: PricePoint[], key: string, { startMs, endMs }: ChartDomain) {
    const inWindow = points.filter(({ atMs }) => atMs >= startMs && atMs <= endMs);
    const trace = appendDrawnPoints(drawn.traces.get(key) ?? NO_POINTS, inWindow);
    drawn.traces.set(key, trace);
    return trace;
  }

  return function normalise(list: ChartSeries[], options: SeriesOptions): ChartSeries[] {
    const { valueMode, cryptoPrice, domain } = options;
    const kept = cryptoPrice && list.length > 0 ? domain : undefined;
    const keys = list.map((series, index) => series.id ?? series.scrubId ?? String(index));
    const key = JSON.stringify([kept?.startMs, kept?.endMs, keys]);
    if (kept && drawn.key !== key) drawn = { key, traces: new Map() };

    const next = list.map((series, index) => {
      const history = prepareChartHistory(series.points);
      let points = historyFits(valueMode, history) ? history.points : NO_POINTS;
      if (kept) points = keepDrawn(points, keys[index] ?? '', kept);
      const line = {
        ...series,
        points,
        current: valueFits(valueMode, series.current) ? series.current : undefined,
        standIn: valueFits(valueMode, series.standIn) ? series.standIn : undefined,
        color: cryptoPrice ? series.color : readableChartColor(series.color),
      };
      const before = previous[index];
      return before && sameLine(before, line) ? before : line;
    });
    const unchanged =
      next.length === previous.length && next.every((line, index) => line === previous[index]);
    if (!unchanged) previous = next;
    return previous;
  };
}

const lastAtMs = ({ points }: ChartSeries) => points[points.length - 1]?.atMs;

/** The newest time that a line has within the window. */
export function latestInWindow(
  list: ChartSeries[],
  { startMs, endMs }: ChartDomain,
): number | undefined {
  const times = list.flatMap(({ points }) => {
    let index = points.length - 1;
    while (index >= 0 && (points[index]?.atMs ?? endMs) > endMs) index -= 1;
    const atMs = points[index]?.atMs;
    return atMs !== undefined && atMs >= startMs ? [atMs] : [];
  });
  return times.length > 0 ? Math.max(...times) : undefined;
}

/** The newest time of any line, or the window's start. */
export const latestOf = (list: ChartSeries[], { startMs }: ChartDomain) =>
  Math.max(startMs, ...list.map((series) => lastAtMs(series) ?? startMs));

/** The time range that the plot shows; none when the data spans none. */
export function drawnWindow(
  list: ChartSeries[],
  domain: ChartDomain | undefined,
  fitsToLatest: boolean,
): ChartDomain | undefined {
  if (domain) {
    if (!fitsToLatest) return domain;
    const latest = latestOf(list, domain);
    if (latest <= domain.startMs) return domain;
    return { startMs: domain.startMs, endMs: Math.min(domain.endMs, latest) };
  }
  const startMs = Math.min(
    ...list.map(({ points }) => points[0]?.atMs ?? Number.POSITIVE_INFINITY),
  );
  const endMs = Math.max(...list.map((series) => lastAtMs(series) ?? Number.NEGATIVE_INFINITY));
  return endMs > startMs ? { startMs, endMs } : undefined;
}

/** Whether any line has two points to draw between. */
export const hasLine = (list: ChartSeries[]) => list.some(({ points }) => points.length > 1);

const BAND_GAP = 4;

const isClear = (top: number, band: number, height: number, levels: number[]) =>
  top >= 0 &&
  top + band <= height &&
  levels.every((level) => level <= top - BAND_GAP || level >= top + band + BAND_GAP);

/**
 * Keeps a band of the plot free of loading lines. When there is no room for one, the lines are drawn
 * in front of everything else.
 */
export function placeBand(
  previousTop: number | null,
  band: number,
  height: number,
  levels: number[],
): { top: number; clear: boolean } {
  if (previousTop !== null && isClear(previousTop, band, height, levels)) {
    return { top: previousTop, clear: true };
  }
  const edges = [0, ...[...levels].sort((a, b) => a - b), height];
  let widest = { start: 0, size: Number.NEGATIVE_INFINITY };
  edges.forEach((edge, index) => {
    const start = edges[index - 1];
    if (start !== undefined && edge - start > widest.size) widest = { start, size: edge - start };
  });
  const centred = widest.start + (widest.size - band) / 2;
  const top = Math.max(BAND_GAP, Math.min(height - band - BAND_GAP, centred));
  return { top, clear: isClear(top, band, height, levels) };
}

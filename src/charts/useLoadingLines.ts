import { useRef } from 'react';
import { placeBand, seriesId } from './chartSeries';
import { type PlotSize, plotY } from './plot';
import type { ChartSeries, ValueRange } from './types';

const BAND_WITH_LABEL = 52;
const BAND = 32;

type LoadingLine = { key: string; color: string; y: number; visible: boolean };

type Options = {
  lines: ChartSeries[];
  size: PlotSize;
  yDomain: ValueRange;
  /** No line ever loads flat on this chart. */
  never: boolean;
  busy: boolean;
  stale: boolean;
  hasLabel: boolean;
};

/** The flat lines that stand in for histories on their way, and whether they go in front. */
export function useLoadingLines(options: Options): { lines: LoadingLine[]; inFront: boolean } {
  const { size, busy } = options;
  const standIns = useRef(new Map<string, number>());
  const bandTop = useRef<number | null>(null);
  if (options.never) return { lines: [], inFront: false };

  const lines = options.lines.flatMap((series, index) => {
    const key = seriesId(series, index);
    if (series.standIn !== undefined) standIns.current.set(key, series.standIn);
    const value = standIns.current.get(key);
    if (value === undefined) return [];
    const isMissing = series.standIn !== undefined && series.points.length === 0;
    return [
      {
        key,
        color: series.color,
        y: plotY(value, options.yDomain, size.height),
        visible: busy && !options.stale && isMissing,
      },
    ];
  });

  // Hidden lines do not take part in placing the band.
  const levels = lines.flatMap(({ y, visible }) => (visible ? [y] : []));
  if (!busy || levels.length === 0 || size.height <= 0) return { lines, inFront: false };
  const band = options.hasLabel ? BAND_WITH_LABEL : BAND;
  // The previous top is passed in as the starting point, and it survives renders in which nothing
  // is loading.
  const { top, clear } = placeBand(bandTop.current, band, size.height, levels);
  bandTop.current = top;
  return { lines, inFront: !clear };
}

/*
 * Maps times and values to pixels inside an inset, checks that sizes and ranges can be drawn, and
 * writes or thins polylines. The mapping functions only guard against division by zero; the
 * validity checks are separate and left to the caller.
 */
import type { ChartDomain, PlotPoint, ValueRange } from './types';

export const PLOT_INSET = 5;
/** How many points a thinned live line keeps. */
export const LIVE_LINE_MAX_POINTS = 400;

/**
 * Stands in for the height of a flat range, so that `plotY` does not divide by zero.
 */
const LEAST_RANGE = 1e-9;

export type PlotSize = { width: number; height: number };

/**
 * Ten is twice the inset: anything larger leaves some room to draw in.
 */
export const isDrawable = ({ width, height }: PlotSize) =>
  Number.isFinite(width) && Number.isFinite(height) && width > 10 && height > 10;

export const plotX = (atMs: number, { startMs, endMs }: ChartDomain, width: number) =>
  PLOT_INSET + ((atMs - startMs) / Math.max(1, endMs - startMs)) * (width - 2 * PLOT_INSET);

/**
 * Pixels count downwards, so the share is turned round: `max` lands on the top inset and `min` on
 * the bottom one.
 */
export const plotY = (value: number, { min, max }: ValueRange, height: number) =>
  PLOT_INSET + (1 - (value - min) / Math.max(LEAST_RANGE, max - min)) * (height - 2 * PLOT_INSET);

export const clampToPlot = (position: number, size: number) =>
  Math.max(PLOT_INSET, Math.min(size - PLOT_INSET, position));

/** No domain is valid too: the chart then spans its data. */
export function chartDomainValid(domain?: ChartDomain | null): boolean {
  if (!domain) return true;
  const { startMs, endMs } = domain;
  // The difference is checked as well, since two finite numbers far apart can overflow to
  // infinity.
  return (
    Number.isFinite(startMs) &&
    Number.isFinite(endMs) &&
    endMs > startMs &&
    Number.isFinite(endMs - startMs)
  );
}

export const valueRangeValid = ({ min, max }: ValueRange) =>
  Number.isFinite(min) && Number.isFinite(max) && max > min && Number.isFinite(max - min);

export const onPlot = ({ x, y }: PlotPoint) => Number.isFinite(x) && Number.isFinite(y);

export function polylinePath(points: PlotPoint[]): string {
  const places = points.map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`);
  return places.length > 0 ? `M${places.join(' L')}` : '';
}

/** Largest-Triangle-Three-Buckets: fewer points that keep the line's look. */
export function lttb(points: PlotPoint[], threshold: number): PlotPoint[] {
  const count = points.length;
  const first = points[0];
  const last = points[count - 1];
  // The first and last points are fixed, so fewer than three leaves no bucket to fill. The given
  // list itself comes back, not a copy.
  if (threshold >= count || threshold < 3 || !first || !last) return points;
  const every = (count - 2) / (threshold - 2);
  // Ten points thinned to four give a bucket size of 4 and edges 1, 5, 9 and 10: two buckets to
  // choose from, and the last point alone as the final neighbour.
  const edge = (bucket: number) => Math.min(Math.floor(bucket * every) + 1, count);
  const kept = [first];
  let chosen = first;
  for (let bucket = 0; bucket < threshold - 2; bucket++) {
    const [start, end, nextEnd] = [edge(bucket), edge(bucket + 1), edge(bucket + 2)];
    let [sumX, sumY] = [0, 0];
    for (let i = end; i < nextEnd; i++) {
      sumX += points[i]?.x ?? 0;
      sumY += points[i]?.y ?? 0;
    }
    const size = Math.max(1, nextEnd - end);
    const [averageX, averageY] = [sumX / size, sumY / size];
    let best = chosen;
    // Starts below zero so that a bucket whose triangles are all flat still yields its first
    // point.
    let largest = -1;
    for (let i = start; i < end; i++) {
      const point = points[i];
      if (!point) break;
      // Twice the area of the triangle between the last kept point, this one and the next bucket's
      // average. Only the order matters, so it is not halved.
      const area = Math.abs(
        (chosen.x - averageX) * (point.y - chosen.y) - (chosen.x - point.x) * (averageY - chosen.y),
      );
      if (area > largest) [best, largest] = [point, area];
    }
    kept.push(best);
    chosen = best;
  }
  kept.push(last);
  return kept;
}

/*
 * Turns the time under a finger into anchors on the lines, and turns anchors back into values.
 * scrubAnchors stores times and no values, so scrubHit can look an anchor up again after the lines
 * have changed. An anchor between two points of a money line carries both neighbours, and its
 * value is then read from the drawn curve instead of from a point.
 */
import { seriesId } from './chartSeries';
import { nearestPoint, pointAt, pointIndex } from './history';
import type { ChartDomain, ChartSeries, ChartValueMode } from './types';

/** A time on one line. An estimate stands between two points. */
export type ScrubAnchor = {
  id: string;
  scrubId?: string;
  atMs: number;
  beforeMs?: number;
  afterMs?: number;
};

export type ScrubState = {
  x: number;
  scope?: string;
  valueMode: ChartValueMode;
  anchors: ScrubAnchor[];
};

export type ScrubHit = {
  id: string;
  color: string;
  pct: number;
  atMs: number;
  estimated: boolean;
};

type AnchorOptions = {
  valueMode: ChartValueMode;
  /** A following chart takes a time past a line's end for that end. */
  isFollowing: boolean;
  isTape: boolean;
};

function anchorOf(
  series: ChartSeries,
  index: number,
  atMs: number,
  { valueMode, isFollowing, isTape }: AnchorOptions,
): ScrubAnchor | null {
  const { points, scrubId } = series;
  const [first, last] = [points[0], points[points.length - 1]];
  const nearest = nearestPoint(points, atMs);
  if (!first || !last || !nearest) return null;
  const isBounded = series.bounded || valueMode !== 'money';
  // Percent and price lines are bounded whatever their flag says. With points from 1000 to 5000, a
  // time of 900 gives no anchor, and 6000 gives one only on a following chart.
  if (isBounded && (atMs < first.atMs || (atMs > last.atMs && !isFollowing))) return null;
  const anchor = { id: seriesId(series, index), ...(scrubId !== undefined && { scrubId }) };
  const isBetween = atMs > first.atMs && atMs < last.atMs && nearest.atMs !== atMs;
  if (valueMode === 'money' && !isTape && isBetween) {
    // The two neighbours are kept so that scrubHit can later check that the line still holds both.
    const after = pointIndex(points, atMs);
    const [beforeMs, afterMs] = [points[after - 1]?.atMs, points[after]?.atMs];
    return { ...anchor, atMs, beforeMs, afterMs };
  }
  return { ...anchor, atMs: nearest.atMs };
}

export function scrubAnchors(
  list: ChartSeries[],
  atMs: number,
  options: AnchorOptions,
): ScrubAnchor[] {
  return list.flatMap((series, index) => anchorOf(series, index, atMs, options) ?? []);
}

type HitSource = {
  list: ChartSeries[];
  window?: ChartDomain;
  /** The height of the drawn money curves. */
  samplers: ((atMs: number) => number | null)[];
};

export function scrubHit(
  { id, scrubId, atMs, beforeMs, afterMs }: ScrubAnchor,
  { list, window, samplers }: HitSource,
): ScrubHit | null {
  if (window && (atMs < window.startMs || atMs > window.endMs)) return null;
  const estimated = beforeMs !== undefined && afterMs !== undefined;
  const needed = estimated ? [beforeMs, afterMs] : [atMs];
  // A shared scrubId lets an anchor resolve in another segment of the same history, provided that
  // segment holds the needed times.
  const index = list.findIndex(
    (series, position) =>
      ((scrubId !== undefined && series.scrubId === scrubId) ||
        seriesId(series, position) === id) &&
      needed.every((time) => pointAt(series.points, time)),
  );
  const series = list[index];
  if (!series) return null;
  // Samplers are matched to lines by position, so both lists must keep the same order.
  const pct = estimated ? samplers[index]?.(atMs) : pointAt(series.points, atMs)?.pct;
  if (pct == null || !Number.isFinite(pct)) return null;
  return { id, color: series.color, pct, atMs, estimated };
}

export type TouchPoint = { x: number; y: number };

/** A sideways drag scrubs; anything steeper is left to the page. */
export function isSidewaysDrag(start: TouchPoint, now: TouchPoint): boolean {
  const across = Math.abs(now.x - start.x);
  // 12 across and 6 down passes, since 12 > 9; 12 across and 8 down fails, since 12 is not above
  // 12.
  return across > 8 && across > 1.5 * Math.abs(now.y - start.y);
}

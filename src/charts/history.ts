/*
 * Turns a value of unknown shape into a chart history in strict time order with its value range,
 * then finds points in it by time. `prepareChartHistory` hands a list it has not met to `prepare`,
 * which checks and measures it in one pass and sorts only if it must. The result is remembered by
 * list identity, so a list must not be changed in place once it has been prepared. The lookups all
 * rest on the binary search in `pointIndex`, which needs the ascending order made here.
 */
import { isRecord } from '../lib/record';
import type { PricePoint } from './types';

/**
 * The furthest time from 1970, either way, that a JavaScript `Date` can hold.
 */
const MAX_DATE_MS = 8.64e15;

export type PreparedHistory = {
  points: PricePoint[];
  min: number;
  max: number;
  /** Over every point given, those of a repeated time included. */
  inputMin: number;
  inputMax: number;
};

/**
 * Shared by every rejected input. Its range is inside out, with `min` above `max`, so the first
 * real value compared with it replaces either end.
 */
const EMPTY: PreparedHistory = {
  points: [],
  min: Number.POSITIVE_INFINITY,
  max: Number.NEGATIVE_INFINITY,
  inputMin: Number.POSITIVE_INFINITY,
  inputMax: Number.NEGATIVE_INFINITY,
};

/**
 * A prepared list is a key as well, so handing it in again gives back the same result without
 * another pass.
 */
const prepared = new WeakMap<object, PreparedHistory>([[EMPTY.points, EMPTY]]);

/** One point a time, the last one given, earliest first. */
export function chronologicalHistory<Point extends PricePoint>(points: Point[]): Point[] {
  // A `Map` keeps the last point of a time but at the place of the first, so the sort has to come
  // after it.
  return [...new Map(points.map((point) => [point.atMs, point])).values()].sort(
    (a, b) => a.atMs - b.atMs,
  );
}

function prepare(input: unknown[]): PreparedHistory {
  const count = input.length;
  const points: PricePoint[] = new Array(count);
  let min = Number.POSITIVE_INFINITY;
  let max = Number.NEGATIVE_INFINITY;
  let before = Number.NEGATIVE_INFINITY;
  let inOrder = true;
  for (let i = 0; i < count; i++) {
    const point = input[i];
    if (!isPoint(point)) return EMPTY;
    const { atMs, pct } = point;
    // An equal time counts as out of order too, which sends repeated times through the path that
    // drops them.
    if (atMs <= before) inOrder = false;
    before = atMs;
    if (pct < min) min = pct;
    if (pct > max) max = pct;
    points[i] = point;
  }
  if (inOrder) return { points, min, max, inputMin: min, inputMax: max };
  const ordered = chronologicalHistory(points);
  // Measured again because a dropped point may have set the range: 5 and then 7 at one time give
  // `min` 7 but `inputMin` 5.
  const values = ordered.reduce(
    (range, { pct }) => ({ min: Math.min(range.min, pct), max: Math.max(range.max, pct) }),
    { min: Number.POSITIVE_INFINITY, max: Number.NEGATIVE_INFINITY },
  );
  return { points: ordered, ...values, inputMin: min, inputMax: max };
}

function isPoint(point: unknown): point is PricePoint {
  if (!isRecord(point)) return false;
  const { atMs, pct } = point;
  return (
    typeof atMs === 'number' &&
    atMs >= -MAX_DATE_MS &&
    atMs <= MAX_DATE_MS &&
    typeof pct === 'number' &&
    Number.isFinite(pct)
  );
}

/** Checks and orders a history once per list; one bad point rejects it whole. */
export function prepareChartHistory(history: unknown): PreparedHistory {
  if (!Array.isArray(history)) return EMPTY;
  let result = prepared.get(history);
  if (!result) {
    result = prepare(history);
    prepared.set(history, result);
    prepared.set(result.points, result);
  }
  return result;
}

export const chartHistory = (history: unknown): PricePoint[] => prepareChartHistory(history).points;

/** Where the first point at or after the time stands; the number of points when there is none. */
export function pointIndex(points: PricePoint[], atMs: number): number {
  let low = 0;
  let high = points.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((points[middle]?.atMs ?? atMs) < atMs) low = middle + 1;
    else high = middle;
  }
  return low;
}

export function nearestPoint(points: PricePoint[], atMs: number): PricePoint | null {
  const index = pointIndex(points, atMs);
  const before = points[index - 1];
  const after = points[index];
  if (!before || !after) return after ?? before ?? null;
  // A tie goes to the earlier point.
  return atMs - before.atMs <= after.atMs - atMs ? before : after;
}

/** The point exactly at the time. */
export function pointAt(points: PricePoint[], atMs: number): PricePoint | null {
  const point = points[pointIndex(points, atMs)];
  return point?.atMs === atMs ? point : null;
}

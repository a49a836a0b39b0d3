/*
 * Decides whether a chart's next shape is drawn on with an animation or simply shown. A snapshot
 * reduces what was drawn to a few plain values, and the decision compares the one before with the
 * next. Nothing is stored here, so the caller has to keep the earlier snapshot.
 */
import type { ChartDomain, PricePoint } from './types';

export const DRAW_ON_MS = 600;
export const DOT_IN_MS = 300;

/** What a drawn line showed, to decide whether its next shape is drawn on or simply shown. */
export type DrawSnapshot = {
  color: string;
  startMs: number | null;
  endMs: number | null;
  count: number;
  firstAtMs: number | null;
  lastAtMs: number | null;
  dotOnly: boolean;
  view: string | null;
};

export type DrawOnKind = 'line' | 'dot' | null;

/** A dash long enough that neither of its ends ever shows on the line. */
export const drawOnDash = (length: number) => Math.ceil(Math.max(0, length) * 1.02 + 2);

export function drawSnapshot(
  points: PricePoint[],
  color: string,
  domain?: ChartDomain | null,
  current?: number | null,
  view?: string | null,
): DrawSnapshot {
  return {
    color,
    startMs: domain?.startMs ?? null,
    endMs: domain?.endMs ?? null,
    count: points.length,
    firstAtMs: points[0]?.atMs ?? null,
    lastAtMs: points[points.length - 1]?.atMs ?? null,
    dotOnly: points.length === 0 && Number.isFinite(current),
    view: view ?? null,
  };
}

/**
 * Compares field by field, because each snapshot is a new object.
 */
export function sameDrawSnapshot(a: DrawSnapshot | null, b: DrawSnapshot): boolean {
  return (
    a !== null &&
    a.color === b.color &&
    a.startMs === b.startMs &&
    a.endMs === b.endMs &&
    a.count === b.count &&
    a.firstAtMs === b.firstAtMs &&
    a.lastAtMs === b.lastAtMs &&
    a.dotOnly === b.dotOnly &&
    a.view === b.view
  );
}

/** Whether the new data only continues what was there: it grew, or its window slid on a little. */
function onlyExtends(before: DrawSnapshot, next: DrawSnapshot): boolean {
  const { firstAtMs: first, lastAtMs: last } = before;
  const { firstAtMs: nextFirst, lastAtMs: nextLast } = next;
  if (first === null || last === null || nextFirst === null || nextLast === null) return false;
  // The start may move forward by at most half of the old span, so that enough of the old line
  // remains in view. With points from 0 to 10 hours, a new start at 3 continues the line and one
  // at 6 does not. An earlier start gives a negative shift and fails.
  const shift = nextFirst - first;
  const moved = next.count > before.count || nextLast > last || shift > 0;
  return moved && nextLast >= last && shift >= 0 && shift <= (last - first) / 2;
}

export function drawOnFor(
  before: DrawSnapshot | null,
  next: DrawSnapshot,
  { live, reduceMotion }: { live: boolean; reduceMotion: boolean },
): DrawOnKind {
  if (live || reduceMotion) return null;
  if (next.count === 0) {
    // A dot that is already there in the same colour does not appear again, even if its value has
    // changed.
    const shown = before?.dotOnly && before.color === next.color;
    return next.dotOnly && !shown ? 'dot' : null;
  }
  if (!before || before.count === 0 || before.color !== next.color) return 'line';
  // The same window means an update in place, whatever happened to the points.
  if (before.startMs === next.startMs && before.endMs === next.endMs) return null;
  const sameData =
    before.count === next.count &&
    before.firstAtMs === next.firstAtMs &&
    before.lastAtMs === next.lastAtMs;
  // Comes before the view check: with equal count and end times, a new window or view alone starts
  // no drawing.
  if (sameData) return null;
  if (before.view !== next.view) return 'line';
  return onlyExtends(before, next) ? null : 'line';
}

/*
 * Finds holes in a time-ordered price trace, holds the last price across them for drawing, and
 * merges late points into a trace already drawn. A gap is judged against the spacing of its
 * neighbours, and the same holes decide both where the line goes flat and where older points may
 * still be filled in. Holes and held lines are cached by array identity, so a trace must not be
 * changed in place once it has been passed in.
 */
import type { PricePoint } from './types';

export const TRACE_HOLE_MIN_GAP_MS = 6000;
export const TRACE_HOLE_SPACING_FACTOR = 2.5;
export const TRACE_SPACING_NEIGHBOURS = 3;
export const TRACE_HOLD_FALLBACK_MS = 2000;
export const DRAWN_POINTS_MAX = 5000;

type Hole = { startMs: number; endMs: number };

const holesByTrace = new WeakMap<PricePoint[], Hole[]>();
const heldByTrace = new WeakMap<PricePoint[], PricePoint[]>();

/** How long the stretch that ends at the point lasts. */
const gapBefore = (points: PricePoint[], index: number) =>
  (points[index]?.atMs ?? 0) - (points[index - 1]?.atMs ?? 0);

/** The usual time between the points around a gap. */
export function spacingAround(points: PricePoint[], index: number): number | null {
  const gaps: number[] = [];
  const first = Math.max(1, index - TRACE_SPACING_NEIGHBOURS);
  const last = Math.min(points.length - 1, index + TRACE_SPACING_NEIGHBOURS);
  // The gap itself is left out, or a long one would raise the measure it is judged by.
  for (let i = first; i <= last; i++) if (i !== index) gaps.push(gapBefore(points, i));
  gaps.sort((a, b) => a - b);
  // The upper median, so that one odd gap doesn't decide; null when there are no other gaps, as in
  // a trace of two points.
  return gaps[Math.floor(gaps.length / 2)] ?? null;
}

export function isTraceHole(points: PricePoint[], index: number): boolean {
  if (index < 1 || index >= points.length) return false;
  const gap = gapBefore(points, index);
  if (!(gap > TRACE_HOLE_MIN_GAP_MS)) return false;
  const spacing = spacingAround(points, index);
  return spacing === null || gap > TRACE_HOLE_SPACING_FACTOR * spacing;
}

export function holesOf(points: PricePoint[]): Hole[] {
  let holes = holesByTrace.get(points);
  if (!holes) {
    holes = points.flatMap((point, index) => {
      const before = points[index - 1];
      return before && isTraceHole(points, index)
        ? [{ startMs: before.atMs, endMs: point.atMs }]
        : [];
    });
    holesByTrace.set(points, holes);
  }
  return holes;
}

function hold(points: PricePoint[]): PricePoint[] {
  if (holesOf(points).length === 0) return points;
  return points.flatMap((point, index) => {
    const before = points[index - 1];
    if (!before || !isTraceHole(points, index)) return [point];
    const usual = spacingAround(points, index) ?? TRACE_HOLD_FALLBACK_MS;
    const moveMs = Math.min(usual, gapBefore(points, index) / 2);
    // With points at 3 s and 10 s and a spacing of 1 s, the price of 3 s is repeated at 9 s, so
    // the line is flat until there.
    return [{ ...before, atMs: point.atMs - moveMs }, point];
  });
}

/** The trace with its price held across every hole, so that a gap draws flat and then steps. */
export function heldPriceLine(points: PricePoint[]): PricePoint[] {
  let held = heldByTrace.get(points);
  if (!held) {
    held = hold(points);
    heldByTrace.set(points, held);
  }
  return held;
}

function newPoints(drawn: PricePoint[], incoming: PricePoint[]): PricePoint[] {
  // With an empty trace the infinities let any finite time through.
  const first = drawn[0]?.atMs ?? Number.POSITIVE_INFINITY;
  const last = drawn[drawn.length - 1]?.atMs ?? Number.NEGATIVE_INFINITY;
  const holes = holesOf(drawn);
  const taken: PricePoint[] = [];
  let takenMs = Number.NEGATIVE_INFINITY;
  let next = 0;
  for (const point of incoming) {
    const { atMs } = point;
    // Drops a second point for a time just taken, and NaN, which fails the comparison.
    if (!(atMs > takenMs)) continue;
    // Only moves forward, which needs the incoming points in time order. A point exactly on a
    // hole's end steps past that hole and is refused, as that time is already drawn.
    while ((holes[next]?.endMs ?? Number.POSITIVE_INFINITY) <= atMs) next += 1;
    const startMs = holes[next]?.startMs ?? Number.POSITIVE_INFINITY;
    if (atMs < first || atMs > last || atMs > startMs) {
      taken.push({ ...point });
      takenMs = atMs;
    }
  }
  return taken;
}

function merge(drawn: PricePoint[], taken: PricePoint[]): PricePoint[] {
  const merged: PricePoint[] = [];
  let next = 0;
  for (const point of drawn) {
    for (let add = taken[next]; add && add.atMs < point.atMs; add = taken[next]) {
      merged.push(add);
      next += 1;
    }
    merged.push(point);
  }
  return merged.concat(taken.slice(next));
}

/** Adds points only where the trace has nothing yet: what has been drawn is never rewritten. */
export function appendDrawnPoints(drawn: PricePoint[], incoming: PricePoint[]): PricePoint[] {
  const inOrder = incoming.every((point, i) => point.atMs >= (incoming[i - 1]?.atMs ?? point.atMs));
  const taken = newPoints(
    drawn,
    inOrder ? incoming : [...incoming].sort((a, b) => a.atMs - b.atMs),
  );
  if (taken.length === 0) return drawn;
  const trace = merge(drawn, taken).slice(-DRAWN_POINTS_MAX);
  // A full trace that gets only older points loses them again in the slice. The same length and
  // the same end points show that, and returning the old array keeps its cached holes in use.
  const unchanged =
    trace.length === drawn.length &&
    trace[0] === drawn[0] &&
    trace[trace.length - 1] === drawn[drawn.length - 1];
  return unchanged ? drawn : trace;
}

import type { PlotPoint } from './types';

/**
 * Takes the place of a width of zero, which would make the slope infinite or `NaN`.
 */
const LEAST_WIDTH = 0.000001;
const STEPS = 8;

type Segment = { from: PlotPoint; to: PlotPoint; width: number; leave: number; arrive: number };

const widthOf = (from: PlotPoint, to: PlotPoint) => to.x - from.x || LEAST_WIDTH;

/** The curve's slope at each point: none where the points turn, so that it never overshoots them. */
export function monotoneTangents(points: PlotPoint[]): number[] {
  const tangents: number[] = [];
  let before: { width: number; slope: number } | null = null;
  for (let i = 1; i < points.length; i++) {
    const from = points[i - 1];
    const to = points[i];
    if (!from || !to) break;
    const width = widthOf(from, to);
    const slope = (to.y - from.y) / width;
    let tangent = slope;
    if (before) {
      const w1 = 2 * width + before.width;
      const w2 = width + 2 * before.width;
      // The product is positive only when both slopes run the same way; a turn or a flat side
      // gives a level tangent.
      const goesOn = before.slope * slope > 0;
      // A weighted harmonic mean, which leans to the gentler slope: widths of 1 with slopes 1 and
      // 3 give 6 / (3 + 1) = 1.5, not 2. It stays within three times either slope, which is what
      // prevents overshoot.
      tangent = goesOn ? (w1 + w2) / (w1 / before.slope + w2 / slope) : 0;
    }
    tangents.push(tangent);
    before = { width, slope };
  }
  // The ends have one neighbour and take its slope. This makes one tangent per point, but none at
  // all for a single point.
  if (before) tangents.push(before.slope);
  return tangents;
}

/**
 * The segments of a monotone cubic through the points. `leave` and `arrive` are how far the curve's
 * tangents rise over a third of the segment: the control points lie at its thirds.
 */
function monotoneSegments(points: PlotPoint[]): Segment[] {
  const tangents = monotoneTangents(points);
  return points.flatMap((to, i) => {
    const from = points[i - 1];
    if (!from) return [];
    const width = widthOf(from, to);
    const rise = (tangent = 0) => (tangent * width) / 3;
    return { from, to, width, leave: rise(tangents[i - 1]), arrive: rise(tangents[i]) };
  });
}

const place = (x: number, y: number) => `${x.toFixed(1)},${y.toFixed(1)}`;

/** A smooth path that never rises above or falls below the points it joins. */
export function monotonePath(points: PlotPoint[]): string {
  const first = points[0];
  if (!first) return '';
  let path = `M${place(first.x, first.y)}`;
  for (const { from, to, width, leave, arrive } of monotoneSegments(points)) {
    // With control points at the thirds, x runs evenly with the curve's parameter. The sampler
    // relies on this to get `t` by plain division.
    const third = width / 3;
    path += `C${place(from.x + third, from.y + leave)} ${place(to.x - third, to.y - arrive)} ${place(to.x, to.y)}`;
  }
  return path;
}

/** The height of the drawn curve at any x. */
export function monotoneSampler(points: PlotPoint[]): (x: number) => number | null {
  const segments = monotoneSegments(points);
  const first = points[0];
  const last = points[points.length - 1];
  return (x) => {
    if (!first || !last || !Number.isFinite(x)) return null;
    if (x <= first.x) return first.y;
    if (x >= last.x) return last.y;
    let low = 0;
    let high = segments.length - 1;
    while (low < high) {
      const middle = (low + high) >> 1;
      // Searches for the first segment that ends at or after `x`.
      if ((segments[middle]?.to.x ?? x) < x) low = middle + 1;
      else high = middle;
    }
    const segment = segments[low];
    if (!segment) return null;
    const { from, to, width, leave, arrive } = segment;
    // An exact hit returns the point's own height, free of rounding, and spares a division by the
    // tiny width of a repeated x.
    if (to.x === x) return to.y;
    const t = (x - from.x) / width;
    const u = 1 - t;
    const rise = to.y - from.y;
    // The cubic measured from the segment's start, with control heights 0, `leave`, `rise -
    // arrive` and `rise`.
    return from.y + 3 * u * u * t * leave + 3 * u * t * t * (rise - arrive) + t ** 3 * rise;
  };
}

/**
 * Adds up `steps` straight chords per segment, so a bent curve comes out slightly short; more
 * steps bring it closer.
 */
export function monotonePathLength(points: PlotPoint[], steps = STEPS): number {
  let length = 0;
  for (const { from, to, width, leave, arrive } of monotoneSegments(points)) {
    const rise = to.y - from.y;
    let [x, y] = [0, 0];
    for (let step = 1; step <= steps; step++) {
      const t = step / steps;
      const u = 1 - t;
      const nextX = t * width;
      const nextY = 3 * u * u * t * leave + 3 * u * t * t * (rise - arrive) + t ** 3 * rise;
      length += Math.hypot(nextX - x, nextY - y);
      [x, y] = [nextX, nextY];
    }
  }
  return length;
}

export function polylineLength(points: PlotPoint[]): number {
  return points.reduce((length, point, index) => {
    const before = points[index - 1];
    return before ? length + Math.hypot(point.x - before.x, point.y - before.y) : length;
  }, 0);
}

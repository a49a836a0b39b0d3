/*
 * Works out what a live price line looks like at a given clock. A viewport follows the clock; the
 * line is either laid out once and moved into that viewport, or revealed as a path that ends at
 * the clock. `quotePlaybackStep` advances such a clock frame by frame behind the newest quote. The
 * later functions prepare the points beforehand, thinning them and choosing those to fit the scale
 * to. Lists of points are expected in ascending time order, and coordinates travel as flat lists
 * of x and y in turn.
 */
import type { ChartDomain, PriceLineViewport, PricePoint, ValueRange } from './types';

// These functions draw on the UI thread, once a frame: they call nothing but each other.

export const QUOTE_PLAYBACK_SNAP_MS = 10_000;
/**
 * The distance behind the newest quote at which playback runs in real time.
 */
export const QUOTE_PLAYBACK_LEAD_MS = 3000;
export const QUOTE_PLAYBACK_MAX_SPEED = 3;
/**
 * How much extra distance adds one to the speed.
 */
export const QUOTE_PLAYBACK_STEER_MS = 4000;
/**
 * Near the target the speed is capped at the distance divided by this, so that the clock slows to
 * a stop.
 */
export const QUOTE_PLAYBACK_BRAKE_MS = 600;
/**
 * Time constant with which the speed approaches the one wanted.
 */
export const QUOTE_PLAYBACK_SMOOTH_MS = 400;

/**
 * Has the same value as `PLOT_INSET`, with which `pictureMove` shifts pictures between these
 * viewports; the two must change together.
 */
const INSET = 5;
export const MIN_HISTORY_MS = 10_000;
const ODDS_HISTORY_MS = 60_000;
/**
 * Finished segments that end left of this are not drawn.
 */
export const HIDDEN_LEFT_X = -4;
/**
 * Finished segments narrower than this are drawn straight, since the easing would hardly show.
 */
export const STRAIGHT_SEGMENT_PX = 4;

export type RevealedPriceLine = {
  path: string;
  startX: number;
  tipX: number;
  tipY: number;
  visible: boolean;
};

export function followingViewport(
  { startMs, endMs }: ChartDomain,
  clockMs: number,
  maxHistoryMs: number,
): PriceLineViewport {
  'worklet';
  const atMs = Math.max(startMs, Math.min(endMs, clockMs));
  // The lower bound wins over the upper one. Early on, the viewport therefore begins before the
  // window does.
  const history = Math.max(MIN_HISTORY_MS, Math.min(maxHistoryMs, atMs - startMs));
  // A ninth of the history ahead puts the clock at nine tenths of the viewport, however long the
  // history is.
  return { startMs: atMs - history, endMs: atMs + history / 9, atMs };
}

export function livePriceViewport(window: ChartDomain, atMs: number): PriceLineViewport {
  'worklet';
  return followingViewport(window, atMs, (window.endMs - window.startMs) / 5);
}

export function liveOddsViewport(window: ChartDomain, atMs: number): PriceLineViewport {
  'worklet';
  return followingViewport(window, atMs, ODDS_HISTORY_MS);
}

/** Moves a line that was laid across the whole window into the viewport, and on to the clock. */
export function followingPriceCoordinates(
  coordinates: number[],
  window: ChartDomain,
  width: number,
  viewport: PriceLineViewport,
  extendToClock = true,
): number[] {
  'worklet';
  const viewportMs = viewport.endMs - viewport.startMs;
  // Written as a negation so that a `NaN` length is turned away too.
  if (coordinates.length === 0 || width <= 2 * INSET || !(viewportMs > 0)) return [];
  const span = width - 2 * INSET;
  const windowMs = window.endMs - window.startMs;
  const moved: number[] = [];
  for (let i = 0; i + 1 < coordinates.length; i += 2) {
    // Turns x back into a time, which only works with the same width and window that the line was
    // laid out with.
    const atMs = window.startMs + (((coordinates[i] ?? 0) - INSET) / span) * windowMs;
    moved.push(INSET + ((atMs - viewport.startMs) / viewportMs) * span, coordinates[i + 1] ?? 0);
  }
  const tipX = INSET + ((viewport.atMs - viewport.startMs) / viewportMs) * span;
  const lastX = moved[moved.length - 2] ?? tipX;
  // Repeats the last height at the clock. A line that already reaches the clock gets no extra
  // point.
  if (extendToClock && tipX > lastX) moved.push(tipX, moved[moved.length - 1] ?? 0);
  return moved;
}

/** The line on screen, sampled at the times of the next one, so that it can glide from there. */
export function rebasePriceCoordinates(
  times: number[],
  coordinates: number[],
  nextTimes: number[],
): number[] {
  'worklet';
  if (times.length === 0 || coordinates.length !== 2 * times.length) return [];
  const rebased: number[] = [];
  const first = times[0] ?? 0;
  let right = 0;
  for (const atMs of nextTimes) {
    // `right` never goes back, so both lists of times must ascend; in return, one walk serves them
    // all.
    while (right < times.length - 1 && (times[right] ?? 0) < atMs) right += 1;
    // At or before the first time both sides are point 0, the span is zero and the share stays 0.
    // Past the last time the share is held at 1.
    const left = atMs <= first ? 0 : Math.max(0, right - 1);
    const leftMs = times[left] ?? 0;
    const span = (times[right] ?? 0) - leftMs;
    const share = span > 0 ? Math.max(0, Math.min(1, (atMs - leftMs) / span)) : 0;
    const [x0, y0] = [coordinates[2 * left] ?? 0, coordinates[2 * left + 1] ?? 0];
    const [x1, y1] = [coordinates[2 * right] ?? 0, coordinates[2 * right + 1] ?? 0];
    rebased.push(x0 + (x1 - x0) * share, y0 + (y1 - y0) * share);
  }
  return rebased;
}

export function priceLinePath(coordinates: number[]): string {
  'worklet';
  let path = '';
  for (let i = 0; i < coordinates.length; i += 2) {
    const x = coordinates[i];
    const y = coordinates[i + 1];
    // One bad number empties the whole path. An x left over at the end without a y is not bad: the
    // next line just stops there.
    if (!Number.isFinite(x) || (i + 1 < coordinates.length && !Number.isFinite(y))) return '';
    if (x === undefined || y === undefined) break;
    path += `${i === 0 ? 'M' : ' L'}${Math.round(x * 100) / 100},${Math.round(y * 100) / 100}`;
  }
  return path;
}

/** The part of a cubic Bézier curve up to the parameter `t`. */
export function cubicPrefix(
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  x3: number,
  y3: number,
  t: number,
): { command: string; x: number; y: number } {
  'worklet';
  const u = 1 - t;
  const x = u * u * u * x0 + 3 * u * u * t * x1 + 3 * u * t * t * x2 + t * t * t * x3;
  const y = u * u * u * y0 + 3 * u * u * t * y1 + 3 * u * t * t * y2 + t * t * t * y3;
  // De Casteljau's construction: the new control points lie at `t` along the old legs, so the
  // shortened curve follows the full one exactly. Only the written command is rounded; the
  // returned end is not.
  const firstX = Math.round((x0 + (x1 - x0) * t) * 1000) / 1000;
  const firstY = Math.round((y0 + (y1 - y0) * t) * 1000) / 1000;
  const secondX = Math.round((u * u * x0 + 2 * u * t * x1 + t * t * x2) * 1000) / 1000;
  const secondY = Math.round((u * u * y0 + 2 * u * t * y1 + t * t * y2) * 1000) / 1000;
  const endX = Math.round(x * 1000) / 1000;
  const endY = Math.round(y * 1000) / 1000;
  return { command: ` C${firstX},${firstY} ${secondX},${secondY} ${endX},${endY}`, x, y };
}

/** The line up to the clock, each price easing into the next. */
export function revealedPriceLine(
  points: PricePoint[],
  width: number,
  height: number,
  viewport: ChartDomain,
  [min, max]: [number, number],
  atMs: number,
): RevealedPriceLine {
  'worklet';
  const line: RevealedPriceLine = { path: '', startX: 0, tipX: 0, tipY: 0, visible: false };
  const span = viewport.endMs - viewport.startMs;
  const range = max - min;
  // A single `NaN` or infinity among these makes the sum non-finite, so one check covers them all.
  const sum = width + height + span + range + atMs + min + viewport.startMs;
  if (!Number.isFinite(sum) || width <= 2 * INSET || height <= 2 * INSET) return line;
  if (span <= 0 || range <= 0) return line;
  const perMs = (width - 2 * INSET) / span;
  const perUnit = (height - 2 * INSET) / range;

  let before: PricePoint | null = null;
  let x0 = 0;
  let y0 = 0;
  for (const point of points) {
    if (!Number.isFinite(point.atMs) || !Number.isFinite(point.pct)) continue;
    // Before the first point nothing shows yet. Later, a clock that stands on the point before has
    // no more line to reveal.
    if (before ? atMs <= before.atMs : atMs < point.atMs) break;
    // Of points at one time the first is kept; going on would divide by zero below.
    if (before && point.atMs <= before.atMs) continue;
    const x1 = INSET + (point.atMs - viewport.startMs) * perMs;
    const y1 = INSET + (max - point.pct) * perUnit;
    // Finished segments off to the left are skipped, but the one the clock is in is drawn wherever
    // it lies, because it carries the tip.
    if (before && (point.atMs > atMs || x1 >= HIDDEN_LEFT_X)) {
      if (line.path === '') {
        line.path = `M${Math.round(x0 * 1000) / 1000},${Math.round(y0 * 1000) / 1000}`;
        line.startX = x0;
      }
      // How much of the segment's time has passed, held at 1 once the clock is beyond it.
      const share = Math.min(1, (atMs - before.atMs) / (point.atMs - before.atMs));
      const dx = x1 - x0;
      if (share === 1 && dx < STRAIGHT_SEGMENT_PX) {
        line.path += ` L${Math.round(x1 * 1000) / 1000},${Math.round(y1 * 1000) / 1000}`;
        line.tipX = x1;
        line.tipY = y1;
      } else {
        // The segment is two cubics that mirror each other about its middle. Their control points
        // are evenly spaced in x, so x keeps pace with time, while the heights ease as in
        // `priceLineValueAt`. The two must stay in step, or scrubbing would read values off the
        // line.
        const middleX = x0 + dx / 2;
        const middleY = y0 + (y1 - y0) / 2;
        const rising = Math.min(1, 2 * share);
        let tip = cubicPrefix(x0, y0, x0 + dx / 6, y0, x0 + dx / 3, y0, middleX, middleY, rising);
        line.path += tip.command;
        if (share > 0.5) {
          // The second half is drawn only once the first is complete, and runs from 0 to 1 over
          // the remaining time.
          const settling = 2 * share - 1;
          tip = cubicPrefix(
            middleX,
            middleY,
            x0 + (2 * dx) / 3,
            y1,
            x0 + (5 * dx) / 6,
            y1,
            x1,
            y1,
            settling,
          );
          line.path += tip.command;
        }
        line.tipX = tip.x;
        line.tipY = tip.y;
      }
      if (share < 1) break;
    }
    before = point;
    x0 = x1;
    y0 = y1;
  }
  // No segment was drawn: the clock is on the first point, there is just one point, or all
  // finished segments lie off to the left. The path is then a bare move to the last point reached.
  if (before && line.path === '') {
    line.path = `M${Math.round(x0 * 1000) / 1000},${Math.round(y0 * 1000) / 1000}`;
    line.startX = x0;
    line.tipX = x0;
    line.tipY = y0;
  }
  line.visible = line.path !== '';
  return line;
}

/** The first index at or after the time. What is asked for is near the end, so the walk starts there. */
function indexFromEnd(points: PricePoint[], atMs: number): number {
  'worklet';
  let index = points.length;
  while (index > 0 && (points[index - 1]?.atMs ?? atMs) >= atMs) index -= 1;
  return index;
}

/** The value of the revealed curve, which leaves and reaches every point flat. */
export function priceLineValueAt(points: PricePoint[], atMs: number): number | null {
  'worklet';
  const index = indexFromEnd(points, atMs);
  const after = points[index];
  const before = points[index - 1];
  // There is no value after the last point; `revealedTip` holds its clock back for that reason.
  if (!after) return null;
  if (after.atMs === atMs) return after.pct;
  if (!before) return null;
  const share = (atMs - before.atMs) / (after.atMs - before.atMs);
  // Both halves meet at 0.5. At three quarters of the way the result is 1 - 4 × 0.25³ = 0.9375.
  const eased = share < 0.5 ? 4 * share ** 3 : 1 - 4 * (1 - share) ** 3;
  return before.pct + (after.pct - before.pct) * eased;
}

/** Where the revealed line ends at the time. */
export function revealedTip(
  points: PricePoint[],
  width: number,
  height: number,
  { startMs, endMs }: ChartDomain,
  [min, max]: [number, number],
  clockMs: number,
): { x: number; y: number } | null {
  'worklet';
  const atMs = Math.min(clockMs, points[points.length - 1]?.atMs ?? clockMs);
  const value = priceLineValueAt(points, atMs);
  if (value === null || width <= 2 * INSET || height <= 2 * INSET) return null;
  const x = INSET + ((atMs - startMs) / (endMs - startMs)) * (width - 2 * INSET);
  const y = INSET + ((max - value) / (max - min)) * (height - 2 * INSET);
  // A viewport or range of zero length divides to infinity or `NaN`, and ends here as null.
  return Number.isFinite(x + y) ? { x, y } : null;
}

/** One frame of a clock that glides after the newest quote, a little behind it and never past it. */
export function quotePlaybackStep(
  atMs: number,
  speed: number,
  targetAtMs: number,
  elapsedMs: number,
): { atMs: number; speed: number } {
  'worklet';
  const lead = targetAtMs - atMs;
  // With nothing ahead the clock stops, and is pulled back if it is past the target.
  if (!(lead > 0)) return { atMs: Math.min(atMs, targetAtMs), speed: 0 };
  if (lead > QUOTE_PLAYBACK_SNAP_MS) return { atMs: targetAtMs - QUOTE_PLAYBACK_LEAD_MS, speed: 1 };
  // A lead of 5000 asks for speed 1.5 and one of 1000 for 0.5. Steering alone would still ask for
  // 0.25 at the target; the brake below takes over in the last 180 ms or so.
  const steer = 1 + (lead - QUOTE_PLAYBACK_LEAD_MS) / QUOTE_PLAYBACK_STEER_MS;
  const aim = Math.min(
    Math.max(0, Math.min(QUOTE_PLAYBACK_MAX_SPEED, steer)),
    lead / QUOTE_PLAYBACK_BRAKE_MS,
  );
  // The exponential makes the approach depend on time passed, not on the number of frames. A 16 ms
  // frame closes about 4% of the gap.
  const next = speed + (aim - speed) * (1 - Math.exp(-elapsedMs / QUOTE_PLAYBACK_SMOOTH_MS));
  const moved = atMs + next * elapsedMs;
  // Less than half a millisecond short counts as arrived, and so does a step that would go beyond.
  return targetAtMs - moved < 0.5 ? { atMs: targetAtMs, speed: 0 } : { atMs: moved, speed: next };
}

// From here on the script thread calls.

export const THIN_LINE_POINTS = 75;

/**
 * `coordinates` holds an x and a y for each time, so it is twice as long; `rebasePriceCoordinates`
 * refuses lists that do not match.
 */
export type PriceLineGeometry = { times: number[]; coordinates: number[] };

export function priceLineGeometry(
  points: PricePoint[],
  width: number,
  height: number,
  { startMs, endMs }: ChartDomain,
  { min, max }: ValueRange,
): PriceLineGeometry {
  const geometry: PriceLineGeometry = { times: [], coordinates: [] };
  const span = endMs - startMs;
  const range = max - min;
  if (![width, height, startMs, endMs, min, max, span, range].every(Number.isFinite)) {
    return geometry;
  }
  if (width <= 2 * INSET || height <= 2 * INSET || span <= 0 || range <= 0) return geometry;
  for (const { atMs, pct } of points) {
    // The negated test also drops a time that is `NaN`.
    if (!Number.isFinite(pct) || !(atMs >= startMs && atMs <= endMs)) continue;
    geometry.times.push(atMs);
    geometry.coordinates.push(
      INSET + ((atMs - startMs) / span) * (width - 2 * INSET),
      INSET + (1 - (pct - min) / range) * (height - 2 * INSET),
    );
  }
  return geometry;
}

function longestHistoryMs({ startMs, endMs }: ChartDomain, lastAtMs: number) {
  // The same fifth of the window that `livePriceViewport` shows at most.
  const cap = (endMs - startMs) / 5;
  return { cap, history: Math.max(MIN_HISTORY_MS, Math.min(cap, lastAtMs - startMs)) };
}

/** The lowest and the highest point of a stretch, in time order. */
function extremes(run: PricePoint[]): PricePoint[] {
  // Of equal values the earlier point is kept. An empty stretch gives nothing, which the first
  // flush in `thinnedPriceLine` relies on.
  let [low, high] = [run[0], run[0]];
  for (const point of run) {
    if (low && point.pct < low.pct) low = point;
    if (high && point.pct > high.pct) high = point;
  }
  if (!low || !high) return [];
  if (low === high) return [low];
  return low.atMs < high.atMs ? [low, high] : [high, low];
}

/**
 * Bounds a long trace and keeps the extremes of each stretch. Stretches only ever merge in pairs as
 * the history grows, so the shape that was drawn holds still.
 */
export function thinnedPriceLine(points: PricePoint[], window: ChartDomain): PricePoint[] {
  const last = points[points.length - 1];
  if (!last || points.length <= THIN_LINE_POINTS) return points;
  const { cap, history } = longestHistoryMs(window, last.atMs);
  let width = cap / THIN_LINE_POINTS;
  // For a 300 s window the width starts at 800 ms; with 10 s of history it halves to 200.
  // Stretches are counted from the window's start, so each doubling joins two neighbours and moves
  // no other edge.
  while (width / 2 >= history / THIN_LINE_POINTS) width /= 2;
  const bucketOf = ({ atMs }: PricePoint) => Math.floor((atMs - window.startMs) / width);

  const lastBucket = bucketOf(last);
  const kept: PricePoint[] = [];
  let run: PricePoint[] = [];
  // `NaN` equals nothing, so the first point always opens a stretch.
  let runBucket = Number.NaN;
  for (const point of points) {
    const bucket = bucketOf(point);
    if (bucket !== runBucket) {
      kept.push(...extremes(run));
      run = [];
      runBucket = bucket;
    }
    // The last two stretches are kept whole, so the newest part of the line is not thinned while
    // it grows.
    if (bucket >= lastBucket - 1) kept.push(point);
    else run.push(point);
  }
  kept.push(...extremes(run));
  // Nothing was dropped, so the caller gets its own list back, uncut.
  if (kept.length === points.length) return points;
  // A fifth more than the history, because the playback clock trails the newest point and its
  // viewport reaches further back.
  const cutoff = last.atMs - 1.2 * history;
  // One point before the cutoff stays, so that the line enters from the left.
  return kept.slice(Math.max(0, indexFromEnd(kept, cutoff) - 1));
}

/** What a live price viewport shows once its clock runs at the usual distance behind the newest point. */
export function followingFitPoints(
  points: PricePoint[],
  window: ChartDomain,
  latestAtMs: number,
): PricePoint[] {
  const { startMs } = livePriceViewport(window, latestAtMs - QUOTE_PLAYBACK_LEAD_MS);
  const index = indexFromEnd(points, startMs);
  const first = points[index];
  // All points are older than the viewport: the newest alone sets the fit. An empty list stays
  // empty.
  if (!first) return points.slice(-1);
  const shown = points.slice(index);
  // The height at which the curve crosses the left edge, so that the fit covers the part that
  // enters from outside. It is null when no point lies before the edge.
  const entry = first.atMs === startMs ? null : priceLineValueAt(points, startMs);
  return entry === null ? shown : [{ atMs: startMs, pct: entry }, ...shown];
}

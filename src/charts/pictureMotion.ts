import { PLOT_INSET } from './plot';
import { MIN_HISTORY_MS } from './priceLine';
import type { ChartDomain, PriceLineViewport } from './types';

// To paint a line is dear, to move its picture is not: a picture reaches a little past the clock,
// and slides under it until that room is used up.

/** The clock for which a following line is painted: it steps where the line's own clock runs. */
export function pictureClock(window: ChartDomain, { startMs, atMs }: PriceLineViewport): number {
  'worklet';
  const elapsed = atMs - window.startMs;
  const history = atMs - startMs;
  // A viewport that still widens squeezes its picture: by 5% at most.
  const widening = elapsed === history && history >= MIN_HISTORY_MS;
  const stepMs = widening
    ? (MIN_HISTORY_MS / 20) * 2 ** Math.floor(Math.log2(history / MIN_HISTORY_MS))
    : history / 10;
  return window.startMs + Math.floor(elapsed / stepMs) * stepMs;
}

/** How a picture that was painted for one viewport is moved to show another. */
export function pictureMove(width: number, painted: ChartDomain, shown: ChartDomain) {
  'worklet';
  const shownMs = shown.endMs - shown.startMs;
  const scaleX = (painted.endMs - painted.startMs) / shownMs;
  const left = ((painted.startMs - shown.startMs) / shownMs) * (width - 2 * PLOT_INSET);
  // Views are scaled about their middle.
  return { translateX: left - (width / 2 - PLOT_INSET) * (1 - scaleX), scaleX };
}

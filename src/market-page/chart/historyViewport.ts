/*
 * Works out the stretch of time that a chart shows: the span of the known points within the
 * window, or the whole window when it is fixed or no line can be drawn.
 */
import type { ChartDomain } from '../../charts/types';
import { dateText, isSameYear } from '../../lib/dateText';

type Viewport = { domain?: ChartDomain; rangeLabel?: string };

function datesText({ startMs, endMs }: ChartDomain): string {
  const form = isSameYear(startMs, endMs) ? 'Mar 4' : 'Mar 4, 2026';
  const texts = [startMs, endMs].map((atMs) => dateText(atMs, form));
  // The set drops a repeated text, so a span within one day reads "Mar 3".
  return [...new Set(texts)].join(' – ');
}

/** Shows a young market's own days in place of a window that is mostly empty. */
export function historyViewport(
  lines: readonly { points: readonly { atMs: number }[] }[],
  window?: ChartDomain,
  fixed = false,
): Viewport {
  const whole: Viewport = window ? { domain: window } : {};
  if (fixed) return whole;

  let startMs = Number.POSITIVE_INFINITY;
  let endMs = Number.NEGATIVE_INFINITY;
  let hasLine = false;
  for (const { points } of lines) {
    let first: number | undefined;
    for (const { atMs } of points) {
      if (!Number.isFinite(atMs)) continue;
      // The start belongs to the window and the end does not.
      if (window && (atMs < window.startMs || atMs >= window.endMs)) continue;
      first ??= atMs;
      // Drawing a line takes two different times within one history; points of separate histories
      // don't add up to one.
      hasLine ||= atMs !== first;
      startMs = Math.min(startMs, atMs);
      endMs = Math.max(endMs, atMs);
    }
  }
  if (!hasLine) return whole;
  const domain = { startMs, endMs };
  return window ? { domain, rangeLabel: datesText(domain) } : { domain };
}

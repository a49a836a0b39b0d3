/*
 * Turns a range name into the reply a chart reads. The name picks a span, `times` lays a grid of
 * moments over it, and each moment is priced by `chanceOf` for a market or `coinUsd` for a coin.
 * Nothing is kept between calls: the points are worked out anew from the sandbox's clock.
 */
import type { Sandbox } from '../sandbox';
import { DAY, HOUR, MINUTE, SECOND } from './calendar';
import { type Coin, coinUsd } from './coins';
import { chanceOf } from './marketState';
import type { Market } from './types';

type Span = { lengthMs: number; stepMs: number };
const SPANS: Record<string, Span> = {
  '1D': { lengthMs: DAY, stepMs: MINUTE },
  '1W': { lengthMs: 7 * DAY, stepMs: 5 * MINUTE },
  '1M': { lengthMs: 30 * DAY, stepMs: 20 * MINUTE },
  '3M': { lengthMs: 91 * DAY, stepMs: HOUR },
};
const MAX_POINTS = 3000;
const COIN_MAX_MS = 2 * 365 * DAY;

/**
 * `Object.hasOwn` keeps inherited names such as 'toString' from passing as ranges.
 */
export const isRange = (range: string): boolean =>
  range === 'MAX' || range === 'LIVE' || Object.hasOwn(SPANS, range);

/** Steps lie on a fixed grid, so that a chart read again keeps its points; the last is now. */
export function times(fromMs: number, toMs: number, stepMs: number): number[] {
  const list: number[] = [];
  // The grid counts from the epoch, not from `fromMs`. From minute 7 to 21 in steps of 5 it gives
  // 10, 15 and 20, and then 21 as the end. The strict comparison keeps an end that lies on the
  // grid from appearing twice.
  for (let at = Math.ceil(fromMs / stepMs) * stepMs; at < toMs; at += stepMs) list.push(at);
  // A span that begins after its end, as for a market settled before the window, gives no points.
  if (toMs >= fromMs) list.push(toMs);
  return list;
}

/**
 * Rounding up to whole ten minutes holds the grid to about MAX_POINTS: two years need 350.4
 * minutes a step, which becomes 360 and gives some 2920 points.
 */
const evenStep = (lengthMs: number): number =>
  Math.ceil(lengthMs / MAX_POINTS / (10 * MINUTE)) * 10 * MINUTE;

/** A round shows itself from its beginning, anything else its last hours. */
function liveSpan({ beginsAtMs = 0 }: Market, now: number): Span {
  // Without a beginning the difference is huge and four hours remain; a round that has not begun
  // still gets one minute.
  const lengthMs = Math.min(4 * HOUR, Math.max(MINUTE, now - beginsAtMs));
  // Whole seconds, about a thousand points at most: five minutes step by 1 s, four hours by 15 s.
  return { lengthMs, stepMs: Math.ceil(lengthMs / 1000 / SECOND) * SECOND };
}

export function marketHistory(
  sandbox: Sandbox,
  market: Market,
  conditionId: string,
  range: string,
) {
  const now = sandbox.now();
  // 'MAX' has no entry in SPANS, so the span is undefined and the chart runs from the opening,
  // without window bounds.
  const span = range === 'LIVE' ? liveSpan(market, now) : SPANS[range];
  const start = now - (span?.lengthMs ?? 0);
  // After settlement the chance stands still, so the points end there while the window goes on to
  // now.
  const until = Math.min(now, market.settlesAtMs);
  const opened = Math.min(market.opensAtMs, now);
  const from = span ? Math.max(start, opened) : opened;
  return {
    conditionId,
    range,
    windowStartMs: span ? start : null,
    windowEndMs: span ? now + 1 : null,
    points: times(from, until, span?.stepMs ?? evenStep(until - from)).map((atMs) => ({
      atMs,
      pct: Math.round(chanceOf(sandbox, market, atMs) * 1000) / 10,
    })),
    timestampUnit: 'ms',
    valueUnit: 'percent',
    complete: true,
    status: 'complete',
    observedAtMs: now,
  };
}

export function coinHistory(sandbox: Sandbox, coin: Coin, range: string) {
  const endMs = sandbox.now();
  // 'LIVE' has no span of its own here and gets the same two years as 'MAX'.
  const span = SPANS[range] ?? { lengthMs: COIN_MAX_MS, stepMs: evenStep(COIN_MAX_MS) };
  const startMs = endMs - span.lengthMs;
  return {
    symbol: coin,
    range,
    startMs,
    endMs,
    points: times(startMs, endMs, span.stepMs).map((atMs) => ({ atMs, usd: coinUsd(coin, atMs) })),
    timestampUnit: 'ms',
    valueUnit: 'usd',
    complete: true,
    status: 'complete',
    observedAtMs: endMs,
  };
}

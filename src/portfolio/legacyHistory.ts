/*
 * Turns the reply to a balance history request into points to draw, and tells how complete they
 * are. `legacyHistory` first decides by the metadata whether the reply can be used, then checks
 * its window, filters the points one by one and derives completeness from what is left. A history
 * that calls itself native must pass a strict check as a whole, while in other accepted replies a
 * bad point costs only itself. An unusable reply gives an empty history with a reason instead of
 * an error.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord, type UnknownRecord } from '../lib/record';
import { figureOrNull, isFigure, isFlag, only, orAbsent, orNull, shape } from '../lib/shape';
import { DAY_MS, isPointTime } from '../server/insightsSnapshot';
import type { InsightsTimeframe } from '../server/records/insights';
import type { HistoryPoint, InsightsData } from './insightsData';

type LegacyHistory = Pick<
  InsightsData,
  'history' | 'historyRecorded' | 'historyComplete' | 'historyReason' | 'historyStartedAt'
>;

const MOST_POINTS = 10_000;
/**
 * Leeway for the window's start and end only. The points themselves, and the native check, may not
 * lie past `now` at all.
 */
const CLOCK_SLACK_MS = 5_000;
/**
 * The largest amount whose millionths still fit an exact integer, roughly 9.007 billion dollars.
 */
const MOST_USD = Number.MAX_SAFE_INTEGER / 1e6;

/**
 * There is no range of one day, so '1d' asks for a week and `legacyHistory` hides what is older
 * than a day.
 */
export const LEGACY_RANGES: Readonly<Record<InsightsTimeframe, string>> = {
  lifetime: 'MAX',
  '1d': '1W',
  '7d': '1W',
  '30d': '1M',
};
/**
 * 'MAX' has no entry, which `hasWindow` takes to mean that the window has no start.
 */
const RANGE_DAYS: Readonly<Record<string, number>> = { '1W': 7, '1M': 30 };

const isUnavailableList = (value: unknown) =>
  Array.isArray(value) &&
  value.length <= 32 &&
  value.every((each) => typeof each === 'string' && each.length <= 100);

/**
 * Values must match exactly. A native history that claims to be complete fails here, so an
 * accepted one is always reported as partial.
 */
const hasNativeMetadata = shape({
  source: only('native_observations'),
  basis: only('murn_ledger_and_polymarket_wallet'),
  valuation: only('marked_equity'),
  cadence: only('on_demand'),
  cohortId: orNull(isOpaqueId),
  complete: only(false),
  priorHistory: only('unavailable'),
  unavailable: isUnavailableList,
  components: shape({
    ledgerCash: only('complete', 'partial'),
    polymarket: only('partial', 'unavailable'),
    otherWallets: only('excluded'),
    combosAndLp: only('unknown'),
  }),
});

const hasNativePoint = shape({
  atMs: isPointTime,
  usd: orNull(isFigure),
  breakBefore: orAbsent(isFlag),
});

/** The strict form of a history that was observed from within the app. */
export function validNativeObservedHistory(reply: unknown, userId: string, now: number): boolean {
  if (!isRecord(reply) || reply.userId !== userId || reply.fundingAuthority !== 'legacy') {
    return false;
  }
  const isTime = (value: unknown): value is number =>
    isPointTime(value) && value > 0 && value <= now;
  const { windowStartMs: start, windowEndMs: end, metadata, points } = reply;
  // The start may be null, but a missing one fails.
  if (!isTime(end) || !(start === null || (isTime(start) && start <= end))) return false;
  if (!isRecord(metadata) || !hasNativeMetadata(metadata)) return false;
  const { trackedSinceMs: since, asOfMs: asOf, cohortId } = metadata;
  if (since !== null && !isTime(since)) return false;
  if (asOf !== null && !(isTime(asOf) && asOf <= end)) return false;
  if (!Array.isArray(points) || points.length > MOST_POINTS) return false;
  // An empty history may do without a cohort id, but one with points may not.
  if (points.length > 0 && cohortId === null) return false;

  let last = 0;
  return points.every((point) => {
    if (!hasNativePoint(point) || !isTime(point.atMs)) return false;
    const { atMs, usd } = point;
    // Times must strictly rise, so a single duplicate refuses the whole native history.
    if (atMs <= last || atMs > end) return false;
    last = atMs;
    const isTracked = since !== null && asOf !== null && atMs >= since && atMs <= asOf;
    // A point without a figure may lie anywhere in the window, but a figure must fall within the
    // tracked span. Tracked from 100 to 200 in a window that ends at 300, a null at 250 passes and
    // a figure at 250 fails.
    return usd === null || (usd >= 0 && usd <= MOST_USD && isTracked);
  });
}

const nothing = (historyReason: string): LegacyHistory => ({
  history: [],
  historyRecorded: false,
  historyComplete: false,
  historyReason,
  historyStartedAt: null,
});

/**
 * Fields that are absent are let through, but those that are present must agree with what was
 * asked.
 */
function hasWindow(reply: UnknownRecord, asked: string, userId: string, now: number): boolean {
  const { range, points, windowStartMs: start, windowEndMs: end } = reply;
  const isTime = (value: unknown): value is number =>
    isPointTime(value) && value <= now + CLOCK_SLACK_MS;
  const isOwn =
    (range === undefined || range === asked) &&
    (reply.userId === undefined || reply.userId === userId) &&
    (reply.fundingAuthority === undefined || reply.fundingAuthority === 'legacy');
  if (!isOwn || !Array.isArray(points) || points.length > MOST_POINTS) return false;
  if (end !== undefined && !isTime(end)) return false;
  if (start != null) {
    if (!isTime(start) || (end !== undefined && start > end)) return false;
  }
  // The length can be checked only when range, start and end are all given. A null start counts as
  // given.
  if (range === undefined || start === undefined || end === undefined) return true;
  const days = RANGE_DAYS[asked];
  // For '1W' the window must span exactly seven days, and a null start fails. For 'MAX' only a
  // null start passes.
  return days === undefined ? start === null : start !== null && end - start === days * DAY_MS;
}

type Shown = { points: HistoryPoint[]; dropped: boolean };

/** A point that can't be trusted leaves a gap, never a line drawn over it. */
function pointsOf(
  rows: readonly unknown[],
  { from, to, shownFrom, now }: { from: number; to: number; shownFrom: number; now: number },
  isNative: boolean,
): Shown {
  const points: HistoryPoint[] = [];
  let last = Number.NEGATIVE_INFINITY;
  let dropped = false;
  let hasGap = false;
  for (const row of rows) {
    const atMs = isRecord(row) ? row.atMs : null;
    // A refused row doesn't move `last`, so later rows are measured against the last good one. Of
    // the times 10, 30, 20, 40 only 20 is dropped, and 40 gets the break.
    const fits = isPointTime(atMs) && atMs <= now && atMs > last && atMs >= from && atMs <= to;
    if (!isRecord(row) || !fits) {
      dropped = true;
      hasGap = true;
      continue;
    }
    last = atMs;
    // Older rows are hidden only after their order was checked. They don't clear `hasGap`, so a
    // bad row among them still puts a break before the first point shown.
    if (atMs < shownFrom) continue;
    // `pct` carries the amount in dollars here. A figure that can't be read stays as a null point
    // and isn't counted as dropped.
    const pct = figureOrNull(row.usd);
    const breaks = hasGap || (isNative && row.breakBefore === true);
    points.push({ atMs, pct, ...(breaks && { breakBefore: true }) });
    hasGap = false;
  }
  return { points, dropped };
}

function reasonOf(complete: boolean | null, isNative: boolean): string | null {
  if (complete === null) return 'LEGACY_HISTORY_COVERAGE_UNKNOWN';
  if (complete) return null;
  return isNative ? 'NATIVE_HISTORY_PARTIAL' : 'LEGACY_HISTORY_PARTIAL';
}

const isoOf = (atMs: unknown) => (typeof atMs === 'number' ? new Date(atMs).toISOString() : null);

/** What an older account was worth over a period, as far as the reply can be trusted. */
export function legacyHistory(
  reply: unknown,
  { userId, timeframe, now }: { userId: string; timeframe: InsightsTimeframe; now: number },
): LegacyHistory {
  if (!isRecord(reply)) return nothing('HISTORY_STORAGE_UNAVAILABLE');
  const metadata = isRecord(reply.metadata) ? reply.metadata : null;
  const isNative =
    metadata?.source === 'native_observations' && validNativeObservedHistory(reply, userId, now);
  const isComposite =
    metadata?.source === 'legacy_composite' && metadata.valuation === 'marked_equity';
  // Absent metadata is accepted. Metadata that claims native observations but fails the strict
  // check refuses the reply, which isn't then read as a looser form.
  const isTrusted = reply.metadata == null || isNative || isComposite;
  if (!isTrusted || !hasWindow(reply, LEGACY_RANGES[timeframe], userId, now)) {
    return nothing('HISTORY_STORAGE_UNAVAILABLE');
  }

  const { windowStartMs: start, windowEndMs: end, points: rows } = reply;
  const { points, dropped } = pointsOf(
    Array.isArray(rows) ? rows : [],
    {
      from: typeof start === 'number' ? start : 0,
      to: typeof end === 'number' ? end : now,
      shownFrom: timeframe === '1d' ? now - DAY_MS : 0,
      now,
    },
    isNative,
  );
  const isWhole = !dropped && points.every(({ pct }) => pct !== null);
  const told = typeof metadata?.complete === 'boolean' ? metadata.complete : null;
  // The reply's own word counts only if nothing was dropped and no figure is null. Told true with
  // one null point gives false, and a whole history without a word gives null, meaning unknown. An
  // empty list counts as whole.
  const historyComplete = isWhole ? told : false;
  const firstKnown = points.find(({ pct }) => pct !== null)?.atMs;
  return {
    history: points,
    historyRecorded: isNative,
    historyComplete,
    historyReason: reasonOf(historyComplete, isNative),
    historyStartedAt: isoOf(isNative ? metadata.trackedSinceMs : firstKnown),
  };
}

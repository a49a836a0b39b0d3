/*
 * Turns a period's history into chart lines and the words around them. `historyChart` cuts the
 * points at their gaps into separate series that share a scrub id, and `historyTexts` chooses
 * title, caption and labels from the same period. In both, agg data is profit and loss and other
 * data is account value, which decides color, names and wording.
 */
import type { ChartDomain, ChartSeries } from '../charts/types';
import { dateText } from '../lib/dateText';
import { insightsReason } from '../money/insightsReasons';
import type { InsightsSnapshot } from '../server/records/insights';
import { colors } from '../ui/theme';
import type { HistoryPoint, InsightsData } from './insightsData';
import type { Period } from './period';
import { pnlBasisOf } from './pnlHeadline';

type Point = HistoryPoint & { pct: number };

/** The stretches of a history that may be drawn as one line; a gap stays a gap. */
function stretchesOf(history: readonly HistoryPoint[]): Point[][] {
  const stretches: Point[][] = [];
  let current: Point[] | null = null;
  for (const { atMs, pct, breakBefore } of history) {
    // A break ends the line but keeps its own point, which starts the next one. A null or
    // non-finite value ends the line and is left out. So 1, 2, null, 3 and a 4 with a break before
    // it give [1, 2], [3] and [4].
    if (breakBefore) current = null;
    if (pct === null || !Number.isFinite(pct)) {
      current = null;
      continue;
    }
    if (!current) {
      current = [];
      stretches.push(current);
    }
    current.push({ atMs, pct });
  }
  return stretches;
}

/**
 * `domain` is absent when the history has fewer than two points, as there is no span to show.
 */
export type HistoryChart = { scope: string; series: ChartSeries[]; domain?: ChartDomain };

/** Build it once for each answer: the chart tells its lines apart by their identity. */
export function historyChart(data: InsightsData | null, timeframe: string): HistoryChart {
  const isAgg = data?.agg != null;
  // Whose data, which period and which kind of figure together make the identity, so a change in
  // one of them gives the chart new lines. Missing data becomes null in the JSON.
  const scope = [data?.source, data?.userId, timeframe, isAgg ? 'pnl' : 'equity'];
  const scrubId = JSON.stringify(scope);
  const history = data?.history ?? [];
  const stretches = stretchesOf(history);
  // The last drawable value sets the color of all stretches. Zero and an empty history count as no
  // loss, and account value isn't colored as a loss.
  const last = stretches.at(-1)?.at(-1)?.pct ?? 0;
  const color = isAgg && last < 0 ? colors.redText : colors.success;
  // The time of its first point tells one stretch from another, and the id stays the same when
  // points are added at its end.
  const series = stretches.map((points) => ({
    id: JSON.stringify([...scope, points[0]?.atMs]),
    scrubId,
    // What a history with gaps did on the whole can't be told from its ends.
    name: stretches.length > 1 ? undefined : isAgg ? 'P&L' : 'Portfolio',
    color,
    bounded: !isAgg,
    points,
  }));
  // With nothing to draw the chart still gets one series, without points.
  const empty = { id: JSON.stringify([...scope, 'empty']), color: colors.success, points: [] };
  // The domain comes from the whole history and not from the stretches, so unknown points at
  // either end still take up their time.
  const [first] = history;
  const end = history.at(-1);
  return {
    scope: scrubId,
    series: series.length > 0 ? series : [empty],
    ...(first && end && first !== end && { domain: { startMs: first.atMs, endMs: end.atMs } }),
  };
}

const pausedText = (history: InsightsSnapshot['history'] | undefined): string | null => {
  const reason = history?.recordingBlockedReason;
  return reason ? `Recording paused · ${insightsReason(reason)}` : null;
};

function recordingText({ history }: InsightsSnapshot): string {
  const { lastRecordedAt: last, recordingBlockedReason: blocked } = history;
  // Null means that nothing was recorded yet; another empty value means that the time is unknown.
  const missing = last === null ? 'No recorded samples yet.' : 'Last recorded time unavailable.';
  // Likewise null says that recording isn't blocked, while a missing status isn't taken for that.
  // A real reason replaces this sentence with the paused text below.
  const sampled =
    blocked === null ? 'Sampled when you view Insights.' : 'Recording status unavailable.';
  const told = last ? `Last recorded ${dateText(last, '3/4/2026, 3:05:09 PM')}.` : missing;
  return `${told} ${pausedText(history) ?? sampled}`;
}

/**
 * The realized basis is asked first because such a period is agg too. `isAgg` comes from the
 * caller, so the title can be right before there is data.
 */
function titleOf({ data }: Period, isAgg: boolean, isRealizedBasis: boolean): string {
  if (isRealizedBasis) return 'P&L by day';
  if (isAgg) return 'Recorded P&L';
  if (!data) return 'History';
  return data.historyRecorded ? 'Recorded account equity' : 'Portfolio history';
}

const PARTIAL = 'Partial history · some balances unavailable.';

/**
 * The order runs from the most specific basis to the least: realized by day, agg, recorded equity,
 * then older history.
 */
function captionOf(period: Period): string {
  const { data, agg, isLifetime } = period;
  if (!data) return '';
  const { isRealizedBasis, realizedOnly, hasTradingFigure } = pnlBasisOf(period);
  const since = data.historyStartedAt && dateText(data.historyStartedAt, '3/4/2026');
  if (isRealizedBasis) {
    const open = isLifetime ? 'your open positions' : 'the change in your open positions';
    // With realized figures alone the last point has no open positions in it, so the sentence is
    // dropped.
    const last = realizedOnly ? '' : ` The last point adds ${open}.`;
    return `Realized P&L by day (UTC), before fees.${last} Cash transfers excluded.`;
  }
  if (agg) {
    const start = since ? ` History since ${since}.` : '';
    const hero = hasTradingFigure
      ? ' The hero shows estimated P&L from recorded fills; fees may be missing.'
      : '';
    return `Realized + unrealized P&L. Cash transfers excluded.${start}${hero}`;
  }
  if (data.historyRecorded) {
    const start = since ? ` since ${since}` : '';
    // Only a plain false adds the warning; null means the coverage is unknown, which the
    // unrecorded case below tells in its own words.
    const gaps = data.historyComplete === false ? ` ${PARTIAL}` : '';
    return `Murn cash + reported Polymarket equity. Sampled when viewed${start}. Earlier balances unavailable.${gaps}`;
  }
  if (data.historyComplete === null) return 'History coverage unverified.';
  return data.historyComplete ? 'Portfolio value over time includes cash flows.' : PARTIAL;
}

function emptyLabelOf({ data, agg, waiting }: Period): string {
  if (!data) return waiting ? 'Loading history…' : 'History unavailable';
  if (data.historyRecorded) return 'History builds as you view Insights';
  if (!agg && !data.historyComplete) return 'Portfolio history unavailable';
  // `||` and not `??`, so that an empty reason text also gives way to the default.
  return insightsReason(data.historyReason) || 'No history in this range yet';
}

/** Everything that is said around the chart. */
export function historyTexts(period: Period, isAgg: boolean) {
  const { agg } = period;
  const { isRealizedBasis, partialStart } = pnlBasisOf(period);
  // Without agg data `total` is undefined, which isn't null, so no reason is shown. A partial
  // start suppresses the reason as well.
  const total = agg?.metrics.totalPnlUsd;
  // A pause outranks the other explanations of an empty or one-point chart.
  const paused = pausedText(agg?.history);
  return {
    title: titleOf(period, isAgg, isRealizedBasis),
    recording: agg && !isRealizedBasis ? recordingText(agg) : '',
    caption: captionOf(period),
    missing: !partialStart && total?.value === null ? insightsReason(total.reason) : '',
    emptyLabel: paused ?? emptyLabelOf(period),
    singlePointLabel:
      paused ??
      (isAgg
        ? 'One recorded sample; another is needed for a line.'
        : 'Not enough price history in this range yet'),
  };
}

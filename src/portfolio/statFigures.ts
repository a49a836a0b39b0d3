/*
 * Turns a period into the labels, values and details of the stat cards, and into the text that is
 * shared. `pnlBasisOf` decides for cards and message alike whether profit is counted from realized
 * trades and since when, so the two agree in their wording. A missing number is shown as a dash or
 * as unavailable, never as zero. Where the period carries a note, it replaces the detail of every
 * card.
 */
import { dateText } from '../lib/dateText';
import { insightsReason } from '../money/insightsReasons';
import type { InsightsMetric } from '../server/records/insights';
import { money } from './amounts';
import type { Period } from './period';
import { pnlBasisOf } from './pnlHeadline';

export type StatCard = { label: string; value: string; detail: string; isGain?: boolean };

const pastOf = ({ isLifetime, label }: Period) => (isLifetime ? 'All time' : `Past ${label}`);

/**
 * `reason` explains a figure and `own` describes it; `isOpenFigure` marks one that is about the
 * positions held now, whatever the period.
 */
type Figure = {
  label: string;
  value: number | null;
  text: (value: number) => string;
  reason?: string | null;
  isEstimated?: boolean;
  /** What it says when there is nothing to explain. */
  own?: string;
  isOpenFigure?: boolean;
};

/**
 * The detail is the first of these that has text: the period's note, the reason, the figure's own
 * note, the hint at an estimate, and last the plain span. An open figure says "Current open
 * positions" even without a value; others then say "Not reported".
 */
function figureCard(period: Period, figure: Figure): StatCard {
  const { label, value, text, reason, isEstimated, own, isOpenFigure } = figure;
  const plain = value === null ? 'Not reported' : pastOf(period);
  return {
    label,
    value: value === null ? '—' : text(value),
    detail:
      period.note ||
      insightsReason(reason) ||
      own ||
      (isEstimated && value !== null && 'Estimated from current prices') ||
      (isOpenFigure ? 'Current open positions' : plain),
  };
}

function unrealizedLabel(
  { agg, isLifetime }: Period,
  isRealizedBasis: boolean,
  metric: InsightsMetric | undefined,
): string {
  // Comes first because within a limited period the figure is a change and not a level, and that
  // matters more than whether it is estimated.
  if (isRealizedBasis && !isLifetime) return 'Change in open positions';
  if (agg && metric?.estimated) return 'Estimated unrealized P&L';
  return agg && !isRealizedBasis ? 'Reported unrealized P&L' : 'Unrealized P&L';
}

/**
 * A start date wins over the rest, since a figure that covers part of the period must say from
 * when.
 */
function realizedLabel({ agg }: Period, isRealizedBasis: boolean, start: string | null): string {
  if (start) return `Realized P&L since ${start}`;
  if (isRealizedBasis) return 'Realized P&L · before fees';
  return agg ? 'Reported realized P&L' : 'Realized P&L';
}

/**
 * Undefined lets `figureCard` go on to its hint at an estimate or to the plain span.
 */
function volumeNote(period: Period, isRecorded: boolean, isRealizedBasis: boolean) {
  const when = period.isLifetime ? 'all time' : `in the past ${period.label}`;
  if (isRecorded) return `Executed principal of orders created ${when}.`;
  return isRealizedBasis ? 'Your filled buys and sells.' : undefined;
}

/** What was earned, what may yet be, and how much was traded for it. */
export function pnlCards(period: Period): StatCard[] {
  const { data, agg } = period;
  const { isRealizedBasis, partialStart } = pnlBasisOf(period);
  const metrics = agg?.metrics;
  // Recorded order volume is preferred to the general one; label and note change along with it.
  const volume = metrics?.recordedOrderVolumeUsd ?? metrics?.volumeUsd;
  const isRecorded = metrics?.recordedOrderVolumeUsd !== undefined;
  const unrealized = metrics?.unrealizedPnlUsd;
  return [
    figureCard(period, {
      label: realizedLabel(period, isRealizedBasis, partialStart),
      value: data?.totals?.realizedPnlUsd ?? null,
      text: money,
      reason: metrics?.realizedPnlUsd.reason,
      isEstimated: metrics?.realizedPnlUsd.estimated,
    }),
    figureCard(period, {
      label: unrealizedLabel(period, isRealizedBasis, unrealized),
      value: data?.totals?.unrealizedPnlUsd ?? null,
      text: money,
      reason: unrealized?.reason,
      isEstimated: unrealized?.estimated,
      isOpenFigure: true,
    }),
    figureCard(period, {
      label: isRecorded ? 'Order-created volume' : 'Traded volume',
      value: volume?.value ?? null,
      text: (value) => `$${value.toFixed(2)}`,
      reason: volume?.reason,
      isEstimated: metrics?.volumeUsd.estimated,
      own: volumeNote(period, isRecorded, isRealizedBasis),
    }),
  ];
}

/**
 * Takes the first source that applies: settled positions on a realized basis, then the closed
 * results of the statistics, then the plain totals.
 */
function winRateNote(period: Period): string {
  const { agg, data, isLifetime } = period;
  const { isRealizedBasis, windowStart } = pnlBasisOf(period);
  const { marketsWon, marketsTraded } = data?.totals ?? {};
  const reason = insightsReason(agg?.metrics.winRatePct.reason);
  if (isRealizedBasis) {
    // Zero and a missing count are treated alike here, so "0 of 0 settled" can't appear.
    if (!marketsTraded) return reason || 'No settled positions';
    const since = isLifetime ? 'All time' : `Since ${windowStart}`;
    return `${marketsWon} of ${marketsTraded} settled · ${since}`;
  }
  const closed = agg?.statistics?.closedResults;
  if (closed) {
    // Results that are unavailable are taken out of the count: 6 wins of 12 with 2 unavailable
    // read "6 of 10 closed positions", followed by "2 unavailable".
    const known = closed.total - closed.unavailable;
    const missing = closed.unavailable > 0 ? ` · ${closed.unavailable} unavailable` : '';
    return `${closed.wins} of ${known} closed positions · All time${missing} · fees may be missing`;
  }
  // Tests for null and undefined alone, so a real zero is still told as a count.
  if (marketsWon == null || marketsTraded == null) {
    return agg ? reason : 'No closed-market results available';
  }
  return `${marketsWon} of ${marketsTraded} markets`;
}

function returnText(percent: number): string {
  const text = percent.toFixed(1);
  // The sign is chosen after rounding. A return of -0.04 becomes "-0.0", which equals zero, and is
  // shown as "0.0%"; 0.04 and an exact 0 give "+0.0%".
  if (Number(text) === 0) return percent < 0 ? '0.0%' : '+0.0%';
  return `${percent > 0 ? '+' : ''}${text}%`;
}

function returnCard(period: Period): StatCard {
  const { agg, data, note } = period;
  const onCost = agg?.metrics.returnOnBuyCostPct;
  // Once `onCost` exists its value is used even when it is null. Falling back to the total return
  // would put that number under the label "Return on buy cost".
  const value = (onCost ? onCost.value : data?.totals?.totalPnlPct) ?? null;
  const costNote =
    onCost?.value == null
      ? insightsReason(onCost?.reason)
      : 'All time · recorded fills; fees may be missing';
  const missing = agg && value === null ? insightsReason(agg.metrics.returnPct.reason) : null;
  // Periods of one read all carry the return of the account's whole life.
  const span = agg?.pnlBasis ? 'All time' : pastOf(period);
  return {
    label: onCost ? 'Return on buy cost' : 'Total return',
    value: value === null ? '—' : returnText(value),
    detail: note ?? (onCost ? costNote : (missing ?? span)),
    isGain: (value ?? 0) > 0,
  };
}

/**
 * `isAgg` is passed in rather than derived from `agg`, so the card keeps the label "Orders
 * created" and shows a dash while `agg` is missing.
 */
function ordersCard(period: Period, isAgg: boolean, openHoldings: number): StatCard {
  const { agg, data, note, isLifetime } = period;
  const count = isAgg ? agg?.metrics.ordersCreated.value : data?.totals?.marketsTraded;
  const { windowStart } = pnlBasisOf(period);
  const since = isLifetime || !windowStart ? pastOf(period) : `Since ${windowStart}`;
  // Nothing that was read is no zero.
  const holdings = data ? `${openHoldings} open holdings` : 'Not reported';
  return {
    label: isAgg ? 'Orders created' : 'Markets traded',
    value: count == null ? '—' : String(Math.round(count)),
    detail: note ?? (isAgg ? since : holdings),
  };
}

/** How the trades turned out. */
export function resultCards(
  period: Period,
  { isAgg, openHoldings }: { isAgg: boolean; openHoldings: number },
): StatCard[] {
  // Null becomes a dash, but a rate of 0 is shown as "0%". Others are rounded to whole percents,
  // so 66.7 reads "67%".
  const rate = period.data?.totals?.marketWinRatePct ?? null;
  return [
    {
      label: period.agg?.statistics ? 'Win rate (recorded)' : 'Win rate',
      value: rate === null ? '—' : `${Math.round(rate)}%`,
      detail: period.note ?? winRateNote(period),
    },
    returnCard(period),
    ordersCard(period, isAgg, openHoldings),
  ];
}

/** What "Share stats" sends. */
export function statsMessage(period: Period, openHoldings: number): string {
  const { data, agg, isLifetime, label } = period;
  const basis = pnlBasisOf(period);
  const { figure, isRealizedBasis, windowStart, partialStart, hasTradingFigure } = basis;
  const when = isLifetime ? 'All-time performance' : `Past ${label}`;
  const partial = partialStart && `P&L since ${partialStart} · Partial ${label}`;
  // A realized basis within a limited period names its start; otherwise a partial start is told if
  // there is one, and the plain period if not.
  const span = isRealizedBasis && !isLifetime ? `${label} · since ${windowStart}` : partial || when;
  const estimate = basis.metric?.estimated ? 'Estimated P&L' : 'P&L';
  const name = hasTradingFigure ? 'Estimated trading P&L' : estimate;
  const realizedName = basis.realizedOnly ? 'Realized P&L' : 'P&L';
  // Null is tested first and by itself, so a profit of exactly zero is still told as a figure.
  const told =
    figure === null
      ? 'P&L unavailable'
      : isRealizedBasis
        ? `${realizedName} ${money(figure)} (before fees)`
        : `${name} ${money(figure)}`;
  const startedAt = agg?.history.startedAt;
  // Lines that don't apply are false, null or empty here and are filtered out before joining,
  // which leaves no blank lines in the message.
  return [
    `@${data?.profile.handle ?? 'trader'} on Murn`,
    span,
    told,
    hasTradingFigure && 'Based on recorded fills; fees may be missing.',
    `${openHoldings} open holdings`,
    !isRealizedBasis && startedAt && `Recorded history since ${dateText(startedAt, '3/4/2026')}`,
  ]
    .filter(Boolean)
    .join('\n');
}

/*
 * Turns the figures of a period into its profit headline: amount, tone, caption, chips and
 * details. pnlBasisOf runs first, and the other steps work from its result. The main fork is
 * whether the snapshot has the agg_realized_v1 basis: it decides the caption, when a reason is
 * worth telling and which function writes the notes. Those functions leave false or an empty text
 * where a note doesn't apply, and present removes these at the end, so the order in the arrays is
 * the order on the screen.
 */
import { dateText } from '../lib/dateText';
import { own } from '../lib/record';
import { insightsReason } from '../money/insightsReasons';
import type { InsightsMetric } from '../server/records/insights';
import { money, roundedMoney } from './amounts';
import type { Period } from './period';

/**
 * For these reasons the chip says that the figure is updating, where it would otherwise announce a
 * calculation note.
 */
const UPDATING = ['AGG_PNL_DAY_PENDING', 'AGG_PNL_REFRESH_PENDING'];
const FEES_MAY_BE_MISSING = 'Based on recorded fills; fees may be missing.';

/** On what basis a period's profit is told. */
export function pnlBasisOf({ agg, data }: Period) {
  const totals = data?.totals ?? null;
  const isRealizedBasis = agg?.pnlBasis === 'agg_realized_v1';
  // The strict null test matters: without totals the left side is undefined, so a missing record
  // isn't taken for a missing total.
  const realizedOnly =
    isRealizedBasis && totals?.totalPnlUsd === null && totals.realizedPnlUsd !== null;
  const trading = agg?.metrics.tradingPnlUsd;
  const partial = agg?.metrics.partialPeriodPnlUsd;
  // The start of the window is kept for the realized basis alone; elsewhere it becomes null, and
  // so does an empty one.
  const windowStart = (isRealizedBasis && agg.pnlWindow?.fromAt) || null;
  // The period's start counts as partial just where the snapshot has a partial metric.
  const partialStart = (partial && agg?.period?.fromAt) || null;
  return {
    isRealizedBasis,
    /** Open positions can't be told, so only what was sold or settled counts. */
    realizedOnly,
    figure: (realizedOnly ? totals?.realizedPnlUsd : totals?.totalPnlUsd) ?? null,
    hasTradingFigure: trading !== undefined,
    metric: trading ?? partial ?? agg?.metrics.totalPnlUsd,
    windowStart: windowStart && dateText(windowStart, 'Mar 4, 3:05 PM'),
    partialStart: partialStart && dateText(partialStart, 'Mar 4, 3:05 PM'),
  };
}

export type PnlBasis = ReturnType<typeof pnlBasisOf>;

function reasonOf({ settled, agg }: Period, basis: PnlBasis): string {
  const { metric, isRealizedBasis, figure } = basis;
  // While a read is under way or after one has failed, the reason would belong to older figures,
  // so none is given.
  if (!settled || !agg || !metric) return '';
  // On the realized basis an estimated figure with a value needs no reason unless its refresh is
  // pending; realizedNotes explains estimates itself. On the other basis an estimate is reason
  // enough.
  const counts = isRealizedBasis
    ? metric.value === null || metric.reason === 'AGG_PNL_REFRESH_PENDING'
    : figure === null || metric.estimated;
  return counts ? insightsReason(metric.reason) : '';
}

function captionOf({ waiting, isLifetime, label }: Period, basis: PnlBasis): string {
  const { isRealizedBasis, windowStart, partialStart, metric, figure } = basis;
  if (waiting) return isLifetime ? 'Loading P&L…' : `Loading ${label} P&L…`;
  if (isRealizedBasis) {
    return isLifetime ? 'All-time P&L' : `${label} P&L · since ${windowStart}`;
  }
  // The tests run from the most specific to the plainest: a partial start is named even where
  // there is a trading figure too.
  if (partialStart) return `P&L since ${partialStart}`;
  if (basis.hasTradingFigure) return `Estimated trading P&L · ${label}`;
  if (figure !== null && metric?.estimated) return `Estimated P&L · ${label}`;
  return isLifetime ? 'All-time P&L' : `Past ${label} P&L`;
}

const PRICE_CHIPS: Readonly<Record<string, string>> = {
  CACHED_POSITION_PRICES: 'Some prices: last known',
  POSITION_PRICES_UNAVAILABLE: 'Some prices unavailable',
  PERIOD_PNL_UNAVAILABLE: 'Baseline unavailable',
};

/**
 * Reasons that aren't about prices or the baseline share the general chip.
 */
const chipFor = ({ reason }: InsightsMetric) => own(PRICE_CHIPS, reason) ?? 'Calculation note';

type Notes = { chips: (string | false)[]; details: (string | false)[] };

/**
 * The realized-only chip takes the place of the one for estimates and also suppresses the one for
 * the reason; the reason is then told in the details, after a sentence that says what is shown.
 */
function realizedNotes({ isLifetime }: Period, basis: PnlBasis, reason: string): Notes {
  const { realizedOnly, metric, windowStart } = basis;
  const isEstimated = metric?.estimated === true;
  const isUpdating = UPDATING.includes(metric?.reason ?? '');
  return {
    chips: [
      'Before fees',
      realizedOnly ? 'Realized only' : isEstimated && 'Estimated prices',
      reason !== '' && !realizedOnly && (isUpdating ? 'Updating' : 'Calculation note'),
    ],
    details: [
      'P&L before venue and app fees.',
      isLifetime
        ? "All realized P&L plus your open positions' unrealized P&L."
        : `Realized since ${windowStart} (the start of the UTC day), plus the change in your open positions' value since then.`,
      isEstimated &&
        (isLifetime
          ? insightsReason('CACHED_POSITION_PRICES')
          : 'Some prices are estimates: positions held at the start use the hourly price from then, and some current prices may be the last available.'),
      reason !== '' && `${realizedOnly ? 'Showing realized P&L only. ' : ''}${reason}`,
    ],
  };
}

function recordedNotes({ label }: Period, basis: PnlBasis, reason: string): Notes {
  const { partialStart, hasTradingFigure, metric } = basis;
  return {
    chips: [
      partialStart !== null && `Partial ${label}`,
      hasTradingFigure && 'Recorded fills',
      hasTradingFigure && 'Fees may be missing',
      reason !== '' && metric !== undefined && chipFor(metric),
    ],
    details: [
      partialStart !== null &&
        `Partial ${label} · earlier baseline unavailable. P&L since ${partialStart}.`,
      hasTradingFigure && FEES_MAY_BE_MISSING,
      reason,
    ],
  };
}

/**
 * An empty array adds nothing in flatMap, which removes false and empty texts in one step.
 */
const present = (texts: Notes['chips']): string[] => texts.flatMap((text) => text || []);

export type PnlHeadline = {
  figure: string;
  /** Below, above or at zero to the cent; null when there is no figure. */
  tone: 'loss' | 'gain' | 'even' | null;
  caption: string;
  chips: string[];
  details: string[];
};

/** The answer to "how am I doing?", and everything that it rests on. */
export function pnlHeadline(period: Period): PnlHeadline {
  const basis = pnlBasisOf(period);
  const { figure } = basis;
  const reason = reasonOf(period, basis);
  const notes = (basis.isRealizedBasis ? realizedNotes : recordedNotes)(period, basis, reason);
  // The sign is read after rounding: -0.004 comes to zero cents and is even, not a loss. No figure
  // gives a null tone and a dash, which keeps unknown apart from zero.
  const cents = figure === null ? null : roundedMoney(figure);
  return {
    figure: figure === null ? '—' : money(figure),
    tone: cents === null ? null : cents === 0 ? 'even' : cents < 0 ? 'loss' : 'gain',
    caption: captionOf(period, basis),
    chips: present(notes.chips),
    details: present(notes.details),
  };
}

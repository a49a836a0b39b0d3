import { figureOrNull, isFigure } from '../lib/shape';
import { signedMoney } from '../money/format';
import { venueName } from '../money/venueNames';
import type { AggPosition } from '../server/records/insights';
import { centsText } from './chanceText';

/** One venue's part of a position that is held on several. */
export type VenueLeg = {
  venue: string;
  venueMarketOutcomeId: string | null;
  shares: number;
  /** From recorded fills; null where they don't tell. */
  entryPrice: number | null;
  valueUsd: number | null;
};

/** A position as screens show it. A figure that can't be stated is null, never zero. */
export type Holding = {
  positionId: string | null;
  conditionId: string | null;
  category?: string | null;
  title?: string | null;
  question?: string | null;
  imageUrl?: string | null;
  outcome: string | null;
  currentSharesBalance: number | null;
  currentPrice: number | null;
  avgEntryPrice: number | null;
  currentValueUsd: number | null;
  totalPnlUsd: number | null;
  unrealizedPnlUsd: number | null;
  realizedPnlUsd: number | null;
  /** Names of its venues. */
  venue?: string;
  agg?: AggPosition;
  venueLegs?: VenueLeg[];
  /** Parts too small to count as held. */
  venueDust?: { venue: string; shares: number }[];
  /** Venues that nothing is held at any more, with the time of the last sale. */
  venueSold?: { venue: string; soldAt: string | null; paidOut?: boolean }[];
  /** The row is one venue's part of a position. */
  venueScoped?: boolean;
  /** The row is one venue's part, whose own figures nobody keeps. */
  venueMetricsUnavailable?: boolean;
};

export type HoldingPnl = {
  pnl: number | null;
  label: string | null;
  note: string;
  estimatedValue: boolean;
};

export type ReasonText = (code: string) => string;

const HALF_A_CENT = 0.005;

/** A position's figures as screens show them. */
export function holdingFigures(agg: AggPosition) {
  const isCostKnown = agg.costBasisUnknown !== true;
  const unrealizedPnlUsd = isCostKnown ? figureOrNull(agg.unrealizedPnlUsd) : null;
  const openPnlUsd = agg.status === 'active' ? unrealizedPnlUsd : null;
  return {
    agg,
    currentSharesBalance: figureOrNull(agg.shares),
    avgEntryPrice: isCostKnown ? figureOrNull(agg.averageEntryPrice) : null,
    currentPrice: figureOrNull(agg.currentPrice),
    currentValueUsd: figureOrNull(agg.valueUsd),
    unrealizedPnlUsd,
    totalPnlUsd: agg.totalPnlUsd === undefined ? openPnlUsd : figureOrNull(agg.totalPnlUsd),
    realizedPnlUsd: figureOrNull(agg.realizedPnlUsd),
  };
}

function venuesText({ venues = [] }: AggPosition): string {
  const held = venues.filter(({ size }) => size > 0);
  const names = (held.length > 0 ? held : venues).map(({ venue }) => venueName(venue));
  return [...new Set(names)].join(' · ') || 'Market';
}

export const aggHoldings = ({ positions }: { positions: readonly AggPosition[] }): Holding[] =>
  positions.map((agg) => ({
    positionId: agg.id,
    conditionId: null,
    category: null,
    title: agg.question,
    question: agg.question,
    imageUrl: agg.image,
    outcome: agg.outcome,
    venue: venuesText(agg),
    ...holdingFigures(agg),
  }));

/** The one profit-and-loss figure of a position, and what it counts. */
export function holdingPnl(holding: Holding, reasonText: ReasonText): HoldingPnl {
  const { agg, currentSharesBalance, currentValueUsd } = holding;
  const { totalPnlUsd: total, unrealizedPnlUsd: unrealized } = holding;
  const isHeld = (currentSharesBalance ?? 0) > 0;
  const hasServerTotal = agg?.totalPnlUsd !== undefined && isFigure(total);
  const hasUnrealized = isHeld && isFigure(unrealized);

  const ownFigure = hasUnrealized ? unrealized : holding.realizedPnlUsd;
  const pnl = figureOrNull(agg && !hasServerTotal ? ownFigure : total);

  const restsOnValue = hasServerTotal ? isHeld : hasUnrealized;
  const isEstimated = agg?.pnlEstimated || (agg?.valuationEstimated && restsOnValue);
  const openKind = hasServerTotal ? 'Trading' : 'Unrealized';
  const kind = restsOnValue ? openKind : 'Realized';
  const label = isEstimated ? `Est. ${kind.toLowerCase()} P&L` : `${kind} P&L`;

  const notes = [];
  if (holding.venueMetricsUnavailable) {
    const missing = isFigure(currentValueUsd)
      ? 'P&L for this venue is unavailable.'
      : 'Value and P&L for this venue are unavailable.';
    notes.push(`${missing} Portfolio totals include all venues.`);
  }
  if (agg?.pnlBasis === 'trade_principal' && pnl !== null) {
    notes.push('Based on recorded fills; fees may be missing.');
  }
  if (agg?.pnlReason) notes.push(reasonText(agg.pnlReason));

  return {
    pnl,
    label: agg && pnl !== null ? label : null,
    note: notes.join(' '),
    estimatedValue: agg?.valuationEstimated === true,
  };
}

/** What explains the position's profit and loss; empty when there is nothing to say. */
export function pnlNote(holding: Holding, reasonText: ReasonText): string {
  const { pnl, note } = holdingPnl(holding, reasonText);
  const { venueLegs, totalPnlUsd, unrealizedPnlUsd: held } = holding;
  if (!venueLegs || pnl === null) return note;
  // The parts of several venues leave room for one thing: what sales have brought.
  if (!isFigure(held) || pnl !== totalPnlUsd) return '';
  const earlier = pnl - held;
  return Math.abs(earlier) >= HALF_A_CENT
    ? `${signedMoney(held)} held · ${signedMoney(earlier)} earlier sales`
    : '';
}

/** What a share cost on average; only a price that is nothing or a dollar reads so. */
export const entryCents = ({ avgEntryPrice: price }: Holding): string | null =>
  isFigure(price) ? centsText(price, Math.round(price * 100)) : null;

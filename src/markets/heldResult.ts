import { sameText } from '../lib/sameText';
import { sideOf } from '../money/marketSides';
import type { Holding } from './holding';

/** How far from $1 or nothing a share may still be priced once its market has ended. */
const NEAR = 0.02;

/** Null where the two names can't be compared. */
function hasWon(outcome: string, winner: string): boolean | null {
  if (sameText(outcome.trim(), winner.trim())) return true;
  const [side, winningSide] = [sideOf(outcome), sideOf(winner)];
  return Boolean(side) === Boolean(winningSide) ? side !== null && side === winningSide : null;
}

/** Whether the position's figures are still those from before its market was decided. */
export function isBeforeResult({ agg, outcome, currentPrice }: Holding, winner: string): boolean {
  const isTold = agg && (agg.winner !== null || agg.settled === true || agg.payoutEligible);
  if (isTold) return false;
  if (currentPrice === null) return true;
  const won = hasWon(outcome ?? '', winner);
  const isWorthAll = won !== false && currentPrice >= 1 - NEAR;
  const isWorthNothing = won !== true && currentPrice <= NEAR;
  return !isWorthAll && !isWorthNothing;
}

/** The position with what it cost, and without what it was worth before the result. */
export function withoutFigures(holding: Holding): Holding {
  const { agg, venueLegs } = holding;
  return {
    ...holding,
    currentPrice: null,
    currentValueUsd: null,
    unrealizedPnlUsd: null,
    realizedPnlUsd: null,
    totalPnlUsd: null,
    ...(agg && { agg: { ...agg, pnlReason: 'AGG_PNL_DAY_PENDING' } }),
    ...(venueLegs && { venueLegs: venueLegs.map((leg) => ({ ...leg, valueUsd: null })) }),
  };
}

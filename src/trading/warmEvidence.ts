import { isFigure } from '../lib/shape';
import type { QuoteTotals } from '../money/quote';
import type { VenueReviewRow } from './venueReviewTypes';

/** What the review shows for a venue. */
export type WarmEvidence = {
  status: VenueReviewRow['status'];
  estimatedAvgPrice: number | null;
  estimatedShares: number | null;
};

/** What a person saw on the row they tapped. */
export type SeenRow = { quote: QuoteTotals | null; unitCostUsd: number | null };

const PRICE_TOLERANCE = 0.005;
const RELATIVE_TOLERANCE = 0.005;

type Figure = number | null | undefined;

const differs = (before: Figure, after: Figure, tolerance: number): boolean =>
  isFigure(before) && isFigure(after)
    ? Math.abs(after - before) > tolerance
    : isFigure(before) !== isFigure(after);

/** Whether the review shows something new since, so that a refused venue may be asked again. */
export function moved(before: WarmEvidence | null, after: WarmEvidence | null): boolean {
  if (!before || !after) return Boolean(before) !== Boolean(after);
  return (
    before.status !== after.status ||
    differs(before.estimatedAvgPrice, after.estimatedAvgPrice, PRICE_TOLERANCE) ||
    differs(
      before.estimatedShares,
      after.estimatedShares,
      RELATIVE_TOLERANCE * Math.abs(before.estimatedShares ?? 0),
    )
  );
}

/** Nobody gets a worse price than the one they tapped on. */
export function worse(
  { estimatedAvgPrice, estimatedShares, totalUsd }: QuoteTotals,
  seen?: SeenRow,
) {
  const shownPrice = seen?.quote?.estimatedAvgPrice;
  if (!isFigure(shownPrice)) return false;
  if (!isFigure(estimatedAvgPrice) || estimatedAvgPrice - shownPrice > PRICE_TOLERANCE) return true;
  const unitCostUsd = seen?.unitCostUsd;
  if (!isFigure(unitCostUsd) || unitCostUsd <= 0) return false;
  const unitCost =
    isFigure(totalUsd) && estimatedShares > 0 ? totalUsd / estimatedShares : Number.NaN;
  return !(unitCost <= unitCostUsd * (1 + RELATIVE_TOLERANCE));
}

import { isConditionId } from '../../lib/conditionId';
import { sideLabelTitle } from '../../markets/sides';
import type { AggPosition, InsightsSnapshot } from '../../server/records/insights';

/** What is sold, as the server's own record has it. */
export type SaleRecord = {
  title: string;
  outcome: string;
  sideLabel?: string | null;
  imageUrl?: string | null;
  category?: string | null;
  /** Where the market's own record is to be had. */
  conditionId?: string;
};

export const saleNames = ({
  title,
  outcome,
  sideLabel = null,
  imageUrl,
  category,
}: SaleRecord) => ({
  title: sideLabelTitle(title || 'Market', sideLabel),
  side: sideLabel ?? outcome,
  outcome,
  sideLabel,
  imageUrl,
  category,
});

const holds = ({ venues }: AggPosition, outcomeId: string): boolean =>
  Array.isArray(venues) && venues.some((leg) => leg.venueMarketOutcomeId === outcomeId);

export function heldRecord(
  { userId, positions }: InsightsSnapshot,
  owner: string,
  outcomeId: string,
): SaleRecord | null {
  if (userId !== owner || !Array.isArray(positions)) return null;
  const position = positions.find((each) => holds(each, outcomeId));
  return position
    ? {
        title: position.question,
        outcome: position.outcome,
        imageUrl: position.image,
        conditionId: position.venues.map((leg) => leg.venueMarketId).find(isConditionId),
      }
    : null;
}

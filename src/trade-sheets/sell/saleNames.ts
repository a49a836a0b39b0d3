import { isConditionId } from '../../lib/conditionId';
import { sameText } from '../../lib/sameText';
import { lineOutcomes, sideLabelTitle } from '../../markets/sides';
import type { SideIndex } from '../../money/marketSides';
import type { InsightsSnapshot } from '../../server/records/insights';
import type { MarketDetail } from '../../server/records/markets';
import type { HeldLeg } from '../../trading/heldPosition';
import { matchedOutcomeIds } from '../../trading/heldShares';
import { marketNaming } from '../receipt/naming';
import { overUnderSide, tradeOutcomeLabel } from '../sideLabels';
import type { SellTarget } from './sellParams';

/** What the server's records add to the words of the screen that opened the sheet. */
export type SaleRecord = {
  sideLabel: string | null;
  imageUrl?: string | null;
  category?: string | null;
};

/** A holding among its owner's: where it is held, and where its market's own record is to be had. */
export type HeldRecord = { conditionId?: string; leg: HeldLeg; imageUrl?: string | null };

export const saleNames = (
  { title, outcome }: SellTarget,
  { sideLabel, imageUrl, category }: SaleRecord,
) => ({
  title: sideLabelTitle(title, sideLabel),
  side: sideLabel ?? outcome,
  outcome,
  sideLabel,
  imageUrl,
  category,
});

/** Which side is held, by the ids that the market's record lists for it at the venue. */
function heldIndex(market: MarketDetail, marketId: string, leg: HeldLeg): SideIndex | null {
  const id = leg.venueMarketOutcomeId ?? '';
  if (market.kind !== 'multi' || !market.event) {
    const [first, second] = lineOutcomes(market);
    if (first && matchedOutcomeIds(first).includes(id)) return 0;
    return second && matchedOutcomeIds(second).includes(id) ? 1 : null;
  }
  const answer = market.outcomes.find((outcome) => sameText(outcome.id, marketId));
  const listings = answer?.matchStatus === 'verified' ? answer.matchedMarkets : null;
  const listing = listings?.find(
    ({ venue, venueMarketId }) => venue === leg.venue && venueMarketId === leg.venueMarketId,
  );
  // An answer's listing names its first side alone.
  const [first] = listing?.venueMarketOutcomeIds ?? [];
  if (!first) return null;
  return first === id ? 0 : 1;
}

/** What its market calls a held side; a holding may only say "No" or "Under". */
export function heldSideLabel(
  market: MarketDetail,
  { conditionId, leg }: HeldRecord,
): string | null {
  const outcomeIndex = conditionId ? heldIndex(market, conditionId, leg) : null;
  if (!conditionId || outcomeIndex === null) return null;
  const { sideLabel, roundName, selection } =
    marketNaming(conditionId, market, { outcomeIndex }) ?? {};
  const isTotal = overUnderSide(roundName) !== null;
  return sideLabel ?? (isTotal ? tradeOutcomeLabel(roundName, selection) : null);
}

export function heldRecord(
  { userId, positions }: InsightsSnapshot,
  owner: string,
  outcomeId: string,
): HeldRecord | null {
  if (userId !== owner || !Array.isArray(positions)) return null;
  for (const { venues, image } of positions) {
    const leg = Array.isArray(venues)
      ? venues.find(({ venueMarketOutcomeId }) => venueMarketOutcomeId === outcomeId)
      : undefined;
    if (!leg) continue;
    const conditionId = venues.map(({ venueMarketId }) => venueMarketId).find(isConditionId);
    return { imageUrl: image, conditionId, leg };
  }
  return null;
}

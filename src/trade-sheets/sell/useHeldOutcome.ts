import { useEffect, useState } from 'react';
import { recentMarketDetail } from '../../markets/recentDetails';
import { marketSideLabel } from '../../markets/sides';
import { heldOutcomeIndex } from '../../money/tradeAmounts';
import { getMarket } from '../../server/endpoints/markets';
import { matchedOutcomeIds } from '../../trading/heldShares';
import type { SaleRecord } from './saleNames';
import type { SellTarget } from './sellParams';

/** The held outcome as the market's own record has it. */
export type VerifiedSellOutcome = SaleRecord & {
  index: 0 | 1;
  /** Its ids at every venue that lists the same. */
  outcomeIds: string[];
};

async function verify(conditionId: string, outcome: string): Promise<VerifiedSellOutcome> {
  const market =
    recentMarketDetail(conditionId) ?? (await getMarket(conditionId, undefined, { own: true }));
  const index = heldOutcomeIndex(market.outcomes, outcome);
  const held = market.outcomes.find(({ name }) => name.toLowerCase() === outcome.toLowerCase());
  if (index === null || !held) throw new Error('No such outcome.');
  return {
    index,
    title: market.question,
    outcome: held.name,
    sideLabel: marketSideLabel(market, index),
    imageUrl: market.imageUrl,
    category: market.category,
    outcomeIds: matchedOutcomeIds(held),
  };
}

type Found = { key: string; outcome: VerifiedSellOutcome | null };

/** Makes sure which outcome is sold; a venue's own id needs no proof. */
export function useHeldOutcome(
  { conditionId, outcome, heldOutcomeId, exit }: SellTarget,
  isSignedIn: boolean,
) {
  const key = JSON.stringify([conditionId, outcome]);
  const [found, setFound] = useState<Found | null>(null);
  const isNeeded = !exit && heldOutcomeId === null;
  const known = isNeeded && found?.key === key ? found : null;
  const isWanted = isNeeded && isSignedIn && !known;

  useEffect(() => {
    if (!isWanted) return;
    let current = true;
    const keep = (verified: VerifiedSellOutcome | null) => {
      if (current) setFound({ key, outcome: verified });
    };
    verify(conditionId, outcome).then(keep, () => keep(null));
    return () => {
      current = false;
    };
  }, [isWanted, key, conditionId, outcome]);

  let error: string | null = null;
  if (exit && heldOutcomeId === null) error = 'Open a specific held venue position from Portfolio.';
  else if (known && !known.outcome) error = 'The held outcome could not be verified.';
  return {
    verified: known?.outcome ?? null,
    error,
    /** Looks again after a failure. */
    again: () => setFound((last) => (last?.outcome ? last : null)),
  };
}

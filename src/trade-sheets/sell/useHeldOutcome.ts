import { useMemo } from 'react';
import { ownMarketRecord } from '../../markets/marketRecord';
import { marketSideLabel, outcomesInOrder } from '../../markets/sides';
import { heldOutcomeIndex } from '../../money/tradeAmounts';
import type { MarketDetail } from '../../server/records/markets';
import { matchedOutcomeIds } from '../../trading/heldShares';
import { useReading } from '../../ui/useReading';
import type { SaleRecord } from './saleNames';
import type { SellTarget } from './sellParams';

/** The held outcome as the market's own record has it. */
export type VerifiedSellOutcome = SaleRecord & {
  index: 0 | 1;
  /** Its ids at every venue that lists the same. */
  outcomeIds: string[];
};

function heldIn(market: MarketDetail, outcome: string): VerifiedSellOutcome | null {
  const index = heldOutcomeIndex(outcomesInOrder(market), outcome);
  const held = market.outcomes.find(({ name }) => name.toLowerCase() === outcome.toLowerCase());
  if (index === null || !held) return null;
  return {
    index,
    sideLabel: marketSideLabel(market, index),
    imageUrl: market.imageUrl,
    category: market.category,
    outcomeIds: matchedOutcomeIds(held),
  };
}

/** Makes sure which outcome is sold; a venue's own id needs no proof. */
export function useHeldOutcome({ conditionId, outcome, heldOutcomeId, exit }: SellTarget) {
  const isNeeded = !exit && heldOutcomeId === null;
  const reading = useReading(ownMarketRecord, isNeeded ? conditionId : null);
  const { value: market } = reading;
  const verified = useMemo(() => (market ? heldIn(market, outcome) : null), [market, outcome]);
  const hasFailed = !verified && (market !== undefined || reading.error !== undefined);

  let error: string | null = null;
  if (exit && heldOutcomeId === null) error = 'Open a specific held venue position from Portfolio.';
  else if (hasFailed) error = 'The held outcome could not be verified.';
  return {
    verified,
    error,
    /** Looks again after a failure. */
    again: () => {
      if (hasFailed) reading.again();
    },
  };
}

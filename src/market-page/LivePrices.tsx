import { useLayoutEffect, useMemo } from 'react';
import { useLivePriceState } from '../live/useLivePriceState';
import { outcomesInOrder } from '../markets/sides';
import { inSideOrder } from '../money/marketSides';
import type { MarketDetail } from '../server/records/markets';
import { roundThemeOf } from './marketClass';
import { usePage } from './page';
import { isLadder } from './positions/positionProofs';
import { coherentOddsPair } from './round/roundOdds';

const keyOf = (id: string) => id.toLowerCase();

/** What the trades of a market are told by, its first side first. */
export function tradedNames(market: MarketDetail): string[] {
  // An event may have the id of one of its markets, whose sides its answers are not.
  if (isLadder(market)) return [];
  return inSideOrder(outcomesInOrder(market)).map(({ name }) => name);
}

/** Follows the page's prices. It draws nothing, so that each of them redraws nothing but itself. */
export function LivePrices() {
  const { conditionId, view, followedIds, live, marketClass } = usePage();
  const roundId = conditionId && roundThemeOf(marketClass) ? keyOf(conditionId) : null;
  const names = useMemo(() => {
    const { matches: market } = view;
    return conditionId && market ? new Map([[keyOf(conditionId), tradedNames(market)]]) : undefined;
  }, [conditionId, view]);
  const state = useLivePriceState(followedIds, names, conditionId !== null, roundId);
  useLayoutEffect(() => {
    const { prices, books, decided, held, frozen } = state;
    const isKnown = (id: string) => !frozen && (id !== roundId || coherentOddsPair(prices.get(id)));
    live.set({
      quotes: (id) =>
        isKnown(keyOf(id)) && !held.has(keyOf(id)) ? prices.get(keyOf(id)) : undefined,
      freshBookQuotes: (id) => (isKnown(keyOf(id)) ? books.get(keyOf(id)) : undefined),
      decidedWinner: (id) => (frozen ? null : (decided.get(keyOf(id)) ?? null)),
    });
  }, [live, state, roundId]);
  return null;
}

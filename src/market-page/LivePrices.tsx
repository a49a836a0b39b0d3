import { useLayoutEffect, useMemo } from 'react';
import { useLivePriceState } from '../live/useLivePriceState';
import { roundThemeOf } from './marketClass';
import { usePage } from './page';
import { coherentOddsPair } from './round/roundOdds';

const keyOf = (id: string) => id.toLowerCase();

/** Follows the page's prices. It draws nothing, so that each of them redraws nothing but itself. */
export function LivePrices() {
  const { conditionId, view, followedIds, live, marketClass } = usePage();
  const roundId = conditionId && roundThemeOf(marketClass) ? keyOf(conditionId) : null;
  const names = useMemo(() => {
    // An event may have the id of one of its markets, whose sides its answers are not.
    const isKnown = conditionId !== null && view.kind !== 'multi';
    if (!isKnown) return undefined;
    // The page shows the likeliest first; a trade goes by the market's own order.
    const inOrder = [...view.outcomes].sort(
      (a, b) => (a.outcomeIndex ?? 0) - (b.outcomeIndex ?? 0),
    );
    return new Map([[keyOf(conditionId), inOrder.map(({ name }) => name)]]);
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

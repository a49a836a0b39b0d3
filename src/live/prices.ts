/*
 * Turns lists of cards or positions into the same lists at live prices. Each hook works out which
 * condition ids to follow, takes their state from useLivePriceState, and makes copies through
 * useSteadyCopies, so that items without news can keep their identity and memoized rows needn't
 * redraw. Cards use the full state, held and frozen prices included; positions go through
 * useLivePrices, which leaves those out.
 */
import { useCallback, useMemo } from 'react';
import type { MarketSummary } from '../server/records/markets';
import {
  followedByCards,
  type LivePriceFields,
  outcomeNamesOfCards,
  withLivePrices,
} from './liveCards';
import { atLivePrice, type LivePosition } from './livePositions';
import type { LiveQuote } from './quotes';
import { type OutcomeNames, useLivePriceState } from './useLivePriceState';
import { useSteadyCopies } from './useSteadyCopies';

export { boundedLiveConditionIds } from './ids';
export { useLivePriceFocus } from './useLivePriceFocus';

/**
 * One shared map, so that its identity doesn't change from render to render while the state is
 * frozen.
 */
const NO_PRICES: ReadonlyMap<string, readonly LiveQuote[]> = new Map();

/** Live prices by condition id in lower case; none while the screen is out of focus. */
export function useLivePrices(ids: readonly string[], names?: OutcomeNames, enabled?: boolean) {
  const { prices, held, frozen } = useLivePriceState(ids, names, enabled);
  return useMemo(() => {
    if (frozen) return NO_PRICES;
    return held.size === 0 ? prices : new Map([...prices].filter(([id]) => !held.has(id)));
  }, [prices, held, frozen]);
}

/** The cards with live prices. A card without news keeps its identity. */
export function useLiveCards<Card extends MarketSummary>(
  cards: readonly Card[],
  enabled = true,
): readonly (Card & LivePriceFields)[] {
  const ids = useMemo(() => followedByCards(cards), [cards]);
  const names = useMemo(() => outcomeNamesOfCards(cards), [cards]);
  const live = useLivePriceState(ids, names, enabled);
  const followed = useMemo(() => new Set(ids), [ids]);
  // A new function stands for new prices or a new set of followed markets; between those, its
  // identity holds.
  const copy = useCallback((card: Card) => withLivePrices(card, live, followed), [live, followed]);
  return useSteadyCopies(cards, copy);
}

/** The positions at live prices. A position without news keeps its identity. */
export function useLivePositions<Position extends LivePosition>(
  positions: readonly Position[],
): readonly Position[] {
  // Positions without a condition id have no market to follow, but they stay in the returned list.
  const ids = useMemo(
    () => positions.flatMap(({ conditionId }) => (conditionId ? [conditionId] : [])),
    [positions],
  );
  const prices = useLivePrices(ids);
  const copy = useCallback((position: Position) => atLivePrice(position, prices), [prices]);
  // The copies are made before the size is looked at, because hooks must run in the same order on
  // each render. Without prices the caller gets its own array back.
  const copies = useSteadyCopies(positions, copy);
  return prices.size === 0 ? positions : copies;
}

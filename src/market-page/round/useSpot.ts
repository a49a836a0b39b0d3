/*
 * Finds the price store for the coin of a page and shares it through a context, from which
 * components read the parts they select. A page without such a price gets a store that stays null,
 * so readers need no separate case.
 */
import { createContext, useContext, useEffect, useMemo } from 'react';
import { createListeners } from '../../lib/listeners';
import { deviceClock } from '../../live/clock';
import { liveFeed } from '../../live/feed';
import type { CryptoSpot } from '../../server/records/markets';
import { useShown } from '../../ui/useShown';
import type { Page } from '../page';
import { fetchSpot } from './cryptoMarket';
import { createSpotPrice } from './spotPrice';

type SpotStore = { get: () => CryptoSpot | null; subscribe: (listener: () => void) => () => void };

const NO_SPOT: SpotStore = { get: () => null, subscribe: createListeners().add };

export const SpotContext = createContext(NO_SPOT);

/** The price of the coin that a market names; an up-or-down market has prices of its own. */
export function useSpotPrice({
  conditionId,
  focused,
  marketClass,
}: Pick<Page, 'conditionId' | 'focused' | 'marketClass'>): SpotStore {
  // An empty coin makes the memo below falsy, and then no price is created.
  const coin = conditionId && !marketClass.upOrDown ? marketClass.coin : null;
  const price = useMemo(
    () => coin && createSpotPrice({ coin, feed: liveFeed, clock: deviceClock, read: fetchSpot }),
    [coin],
  );
  // Only a focused page follows the price; what follow returns serves as the effect's cleanup when
  // focus or coin changes.
  useEffect(() => (focused && price ? price.follow() : undefined), [focused, price]);
  return price ?? NO_SPOT;
}

/** A part of what the coin's price says. */
export function useSpot<T>(select: (spot: CryptoSpot | null) => T): T {
  const spot = useContext(SpotContext);
  return useShown(spot.subscribe, () => select(spot.get()));
}

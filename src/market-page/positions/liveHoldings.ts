import { useMemo } from 'react';
import { sameText } from '../../lib/sameText';
import { isFigure } from '../../lib/shape';
import type { Holding } from '../../markets/holding';
import { usePage } from '../page';
import { useLive } from '../pageLive';
import type { LiveLines } from '../sports/liveLines';

/**
 * The position at another price. Its gains move by what its value moves: sales, fees and an
 * unknown cost stay as the server counted them.
 */
export function holdingAt(holding: Holding, price: number | undefined): Holding {
  const { currentSharesBalance: shares, currentValueUsd: before, venueLegs } = holding;
  if (price === undefined || !isFigure(shares) || !isFigure(before)) return holding;
  const currentValueUsd = shares * price;
  const moved = (gain: number | null) => (isFigure(gain) ? gain + currentValueUsd - before : gain);
  return {
    ...holding,
    currentPrice: price,
    currentValueUsd,
    unrealizedPnlUsd: moved(holding.unrealizedPnlUsd),
    totalPnlUsd: moved(holding.totalPnlUsd),
    ...(venueLegs && {
      venueLegs: venueLegs.map((leg) =>
        isFigure(leg.valueUsd) ? { ...leg, valueUsd: leg.shares * price } : leg,
      ),
    }),
  };
}

function priceOf({ conditionId, outcome }: Holding, { quotes }: LiveLines): number | undefined {
  const named = conditionId
    ? quotes(conditionId)?.filter(({ name }) => sameText(name, outcome))
    : undefined;
  return named?.length === 1 ? named[0]?.price : undefined;
}

/** What the viewer holds, at the odds that a coin's market shows; elsewhere as the server told it. */
export function useLiveHoldings(): readonly Holding[] {
  const { viewer, marketClass } = usePage();
  const { holdings } = viewer;
  const prices = useLive((lines) =>
    marketClass.coinMarket ? holdings.map((holding) => priceOf(holding, lines)) : [],
  );
  return useMemo(
    () => holdings.map((holding, at) => holdingAt(holding, prices[at])),
    [holdings, prices],
  );
}

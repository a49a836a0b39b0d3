/*
 * Recalculates a position's value and profit from the live quote for its market and outcome,
 * leaving the given record unchanged.
 */
import { figureOrNull, isFigure } from '../lib/shape';
import type { LiveQuote } from './quotes';

type Figure = number | null;

export type LivePosition = {
  conditionId?: string | null;
  outcome?: string | null;
  currentSharesBalance: Figure;
  avgEntryPrice: Figure;
  currentPrice: Figure;
  currentValueUsd: Figure;
  unrealizedPnlUsd: Figure;
  realizedPnlUsd: Figure;
  totalPnlUsd: Figure;
};

/** The position at its live price; the very same record when it has none. */
export function atLivePrice<Position extends LivePosition>(
  position: Position,
  prices: ReadonlyMap<string, readonly LiveQuote[]>,
): Position {
  const { conditionId, outcome, currentSharesBalance: shares, avgEntryPrice } = position;
  if (!conditionId || !outcome) return position;
  const quotes = prices.get(conditionId.toLowerCase());
  // The map is keyed by lower-case ids, while outcome names may differ in case on either side.
  const price = quotes?.find(({ name }) => name.toLowerCase() === outcome.toLowerCase())?.price;
  if (price === undefined) return position;
  // Without a usable share count the price is still shown, but the recorded value and profits stay
  // as they were.
  if (!isFigure(shares) || shares < 0) return { ...position, currentPrice: price };

  // For 10 shares bought at 0.40 and now at 0.55, the value is 5.50 and this is 1.50; with 2.00
  // realized, the total is 3.50.
  const unrealizedPnlUsd = figureOrNull(
    typeof avgEntryPrice === 'number'
      ? (price - avgEntryPrice) * shares
      : position.unrealizedPnlUsd,
  );
  const realized = figureOrNull(position.realizedPnlUsd);
  return {
    ...position,
    currentPrice: price,
    currentValueUsd: figureOrNull(shares * price),
    unrealizedPnlUsd,
    totalPnlUsd:
      realized === null || unrealizedPnlUsd === null ? null : realized + unrealizedPnlUsd,
  };
}

import { areMarkets } from '../lib/conditionId';
import { lineOutcomes } from '../markets/sides';
import type { TradeSideName } from '../money/marketSides';
import { type MarketPageOutcome, type MarketPageView, sideOfRow } from './pageView';

type View = Pick<MarketPageView, 'outcomes' | 'matches'>;

/** Whether the outcomes are bought on the page's own market, and as what can be told. */
function areItsOwn({ outcomes, matches }: View): boolean {
  // Beside answers that are markets, one that came without its id is another market too.
  if (areMarkets(outcomes.map(({ outcomeId: id }) => ({ id })))) return false;
  if (matches?.kind === 'multi' && (matches.event?.marketCount ?? 0) > 1) return false;
  // A player's prop may not tell which side is which.
  if (matches && !lineOutcomes(matches)[0]) return false;
  const [first, second, ...others] = outcomes.map(sideOfRow);
  return first !== second && others.length === 0;
}

/**
 * What a button of a row buys: a row, and the side of its market that it stands for. Of two
 * answers, "No" to the one is the other. Null where something else would be bought.
 */
export function rowPurchase(
  view: View,
  row: MarketPageOutcome,
  pressed: TradeSideName,
): { row: MarketPageOutcome; side: TradeSideName } | null {
  if (row.id) return { row, side: pressed };
  if (!areItsOwn(view)) return null;
  if (view.outcomes.length === 1) return { row, side: pressed };
  const own = sideOfRow(row);
  if (pressed === (row.buySide ?? 'yes')) return { row, side: own };
  const other = view.outcomes.find((each) => sideOfRow(each) !== own);
  return other ? { row: other, side: sideOfRow(other) } : null;
}

export const canBuyOn = (view: View, row: MarketPageOutcome): boolean =>
  rowPurchase(view, row, 'yes') !== null;

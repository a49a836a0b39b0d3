/*
 * Prepares the related markets of a page as cards. One function sifts the list, another turns a
 * single record into a card, and the chip on that card tells the market's liquidity or, failing
 * that, its volume. Nothing here keeps state or changes the records.
 */
import { isFigure } from '../lib/shape';
import { marketPaints } from '../markets/marketPaints';
import { cardOutcome } from '../markets/railCard';
import { outcomeSideLabel, sideLabelTitle } from '../markets/sides';
import type { RailCard } from '../markets/types';
import { fmtUsd } from '../money/format';
import type { MarketSummary } from '../server/records/markets';

/** Samples have no market behind them and a picture of the app. */
export type RelatedCard = Omit<RailCard, 'matches' | 'venues' | 'teams'> & {
  matches?: MarketSummary;
  venues?: string[];
  thumb?: number;
};

type Figures = Pick<MarketSummary, 'liquidityUsd' | 'volumeUsd' | 'volume24hUsd'>;

/**
 * Liquidity wins whenever it is a figure of zero or more, so a market with none says so and its
 * volume stays out. 0.5 gives "$0.50 Liquidity" and 0.004 gives "<$0.01 Liquidity".
 */
export function relatedChipLabel({ liquidityUsd, volumeUsd, volume24hUsd }: Figures): string {
  if (isFigure(liquidityUsd) && liquidityUsd >= 0) {
    if (liquidityUsd === 0 || liquidityUsd >= 1) return `${fmtUsd(liquidityUsd)} Liquidity`;
    const cents = liquidityUsd.toFixed(2);
    return cents === '0.00' ? '<$0.01 Liquidity' : `$${cents} Liquidity`;
  }
  // A total volume of 0 still counts as given: the 24-hour figure isn't tried, and the label is
  // empty.
  const volume = volumeUsd ?? volume24hUsd;
  return isFigure(volume) && volume >= 1 ? `${fmtUsd(volume)} Vol` : '';
}

/** The page of a game lists its other lines already. */
export const relatedOtherThanThisGame = (
  gameKey: string | undefined,
  related: readonly MarketSummary[] = [],
) => related.filter(({ sports }) => !gameKey || sports?.gameKey !== gameKey);

export function relatedCard(market: MarketSummary): RelatedCard {
  const { conditionId, question, category, imageUrl, venues, outcomes } = market;
  const paints = marketPaints(market, outcomes);
  // Undefined for a market without outcomes, whose title is then made without a side.
  const [first] = outcomes;
  return {
    key: conditionId,
    matches: market,
    title: sideLabelTitle(question, first ? outcomeSideLabel(market, first) : null),
    category: category ?? undefined,
    meta: category ?? '',
    thumbUri: imageUrl ?? undefined,
    venues,
    tvl: relatedChipLabel(market),
    outcomes: outcomes.slice(0, 2).map((outcome, at) => cardOutcome(market, outcome, paints[at])),
  };
}

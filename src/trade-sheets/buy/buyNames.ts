import { sameText } from '../../lib/sameText';
import { marketSideLabel, sideLabelTitle } from '../../markets/sides';
import type { AggQuote } from '../../money/quote';
import type { MarketDetail } from '../../server/records/markets';
import { sideLabelParam, tradeOutcomeLabel } from '../sideLabels';
import type { BuyTarget } from './buyParams';

export type BuyNames = {
  title: string;
  /** The outcome's own name, such as "Yes". */
  side: string;
  sideLabel: string | null;
  /** What the side is about, where the title doesn't say it. */
  selection: string | null;
  /** All of it in words: "Yes on Lakers". */
  outcome: string;
  badge: string;
};

export function buyNames(
  target: BuyTarget,
  market: MarketDetail | null,
  quote: AggQuote | null,
): BuyNames {
  const { outcomeIndex } = target;
  const side = quote?.outcomeName || target.sideNames[outcomeIndex];
  const sideLabel = target.sideLabel ?? (market && marketSideLabel(market, outcomeIndex));
  const title = sideLabelTitle(target.title || market?.question || 'Market', sideLabel);
  const tapped = sideLabelParam(target.outcome);
  const isSaid = tapped === null || sameText(tapped, side) || sameText(tapped, title.trim());
  const selection = sideLabel || isSaid ? null : tapped;
  return {
    title,
    side,
    sideLabel,
    selection,
    outcome: tradeOutcomeLabel(side, selection, sideLabel),
    badge: sideLabel ?? tradeOutcomeLabel(side),
  };
}

import { sameText } from '../../lib/sameText';
import { sideLabelTitle } from '../../markets/sides';
import type { AggQuote } from '../../money/quote';
import type { MarketDetail } from '../../server/records/markets';
import { marketNaming } from '../receipt/naming';
import { sideLabelParam, totalSide, tradeOutcomeLabel } from '../sideLabels';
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

const PLAIN_SIDES = ['Yes', 'No'] as const;

/** In the words of the screen that opened the sheet; the market's record adds what they leave out. */
export function buyNames(
  target: BuyTarget,
  market: MarketDetail | null,
  quote: AggQuote | null,
): BuyNames {
  const { conditionId, outcomeIndex, sideNames } = target;
  const naming = market && marketNaming(conditionId, market, { outcomeIndex });
  const recorded = naming?.roundName;
  const named =
    quote?.outcomeName || sideNames[outcomeIndex] || recorded || PLAIN_SIDES[outcomeIndex];
  const side = totalSide(named, recorded) || named;
  const sideLabel = target.sideLabel ?? naming?.sideLabel ?? null;
  const title = sideLabelTitle(target.title || naming?.title || 'Market', sideLabel);
  const tapped = sideLabelParam(target.outcome);
  const isSaid = sameText(tapped, side) || sameText(tapped, title.trim());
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

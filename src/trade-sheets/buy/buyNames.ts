import { sameText } from '../../lib/sameText';
import { lineOutcomes, sideLabelTitle } from '../../markets/sides';
import { sideOf } from '../../money/marketSides';
import type { AggQuote } from '../../money/quote';
import type { MarketDetail } from '../../server/records/markets';
import { marketNaming, type ReceiptNaming } from '../receipt/naming';
import { overUnderSide, sideLabelParam, tradeOutcomeLabel } from '../sideLabels';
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

function recordedSide(market: MarketDetail, index: 0 | 1, { roundName }: ReceiptNaming): string {
  const isEvent = market.kind === 'multi' && market.event;
  const name = isEvent ? roundName : lineOutcomes(market)[index]?.name;
  return name || PLAIN_SIDES[index];
}

/** As the market's own record and the quote have it; the address only speaks without a record. */
export function buyNames(
  target: BuyTarget,
  market: MarketDetail | null,
  quote: AggQuote | null,
): BuyNames {
  const { conditionId, outcomeIndex } = target;
  const own = market && marketNaming(conditionId, market, { outcomeIndex });
  const recorded = own ? recordedSide(market, outcomeIndex, own) : null;
  // Of a total, a bare "Yes" may stand for either side.
  const isBare = overUnderSide(recorded) !== null && sideOf(quote?.outcomeName) !== null;
  const side = (!isBare && quote?.outcomeName) || (recorded ?? target.sideNames[outcomeIndex]);
  const sideLabel = own ? own.sideLabel : target.sideLabel;
  const title = sideLabelTitle(own?.title ?? (target.title || 'Market'), sideLabel);
  const tapped = own ? own.selection : sideLabelParam(target.outcome);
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

import { hasControlCharacter } from '../../lib/opaqueId';
import { sameText } from '../../lib/sameText';
import { lineOutcomes, marketSideLabel, sideLabelTitle } from '../../markets/sides';
import { inSideOrder, type SideIndex, sideIndexNamed, totalSides } from '../../money/marketSides';
import type { MarketDetail } from '../../server/records/markets';
import type { AggOrder } from '../../server/records/trading';
import { overUnderSide, receiptSide, sideLabelParam, tradeOutcomeLabel } from '../sideLabels';

/** What the screen that opened a receipt knew of the trade. */
export type ReceiptParams = {
  side?: string;
  title?: string;
  selection?: string;
  sideLabel?: string;
  imageUrl?: string;
  refusal?: string;
};

/** The same as the market's own record has it. */
export type ReceiptNaming = {
  title: string;
  imageUrl: string | null;
  sideLabel: string | null;
  roundName: string | null;
  selection: string | null;
};

export type ReceiptCard = { title: string; side: string; imageUrl?: string };

const MAX_NAME = 512;

const plainName = (value: unknown): string | null =>
  typeof value === 'string' &&
  value.trim() !== '' &&
  value.length <= MAX_NAME &&
  !hasControlCharacter(value)
    ? value
    : null;

/** The title as given, unless it could stand for any market. */
function specificTitle(
  title: unknown,
  { marketTitle }: Pick<AggOrder, 'marketTitle'>,
): string | null {
  const name = plainName(title);
  const isGeneral = name === 'Order' || name === 'Market' || name === plainName(marketTitle);
  return isGeneral ? null : name;
}

function tradedSide(
  { outcomeIndex, outcome }: Pick<AggOrder, 'outcomeIndex' | 'outcome'>,
  outcomes: MarketDetail['outcomes'],
): SideIndex | null {
  if (outcomeIndex === 0 || outcomeIndex === 1) return outcomeIndex;
  return sideIndexNamed(
    outcome,
    inSideOrder(outcomes).map(({ name }) => name),
  );
}

export function marketNaming(
  marketId: string,
  market: MarketDetail,
  order: Pick<AggOrder, 'outcomeIndex' | 'outcome'>,
): ReceiptNaming | null {
  const title = plainName(market.question);
  if (!title) return null;
  const naming: ReceiptNaming = {
    title,
    imageUrl: market.imageUrl || null,
    sideLabel: null,
    roundName: null,
    selection: null,
  };
  const { outcomes } = market;
  const traded = outcomes.find(({ id }) => sameText(id, marketId));
  if (market.kind === 'multi' && market.event && traded) {
    const selection = sideLabelParam(traded.name);
    const index = tradedSide(order, []);
    return {
      ...naming,
      selection: sameText(selection, title.trim()) ? null : selection,
      roundName: (index !== null && totalSides(traded.sides)?.[index]) || null,
    };
  }
  const index = sameText(market.conditionId, marketId) ? tradedSide(order, outcomes) : null;
  if (index === null) return naming;
  return {
    ...naming,
    sideLabel: marketSideLabel(market, index),
    roundName: plainName(lineOutcomes(market)[index]?.name),
  };
}

/** What came with the address stands in until the market's own record is there. */
export function receiptNames(
  order: Pick<AggOrder, 'outcome' | 'marketTitle'>,
  params: ReceiptParams,
  naming: ReceiptNaming | null,
): { side: string; card: ReceiptCard | undefined } {
  const sideLabel = naming ? naming.sideLabel : sideLabelParam(params.sideLabel);
  // The record tells a total's side by its index, where a bare "Yes" may stand for either.
  const total = overUnderSide(naming?.roundName) ? naming?.roundName : null;
  const side = tradeOutcomeLabel(
    total ?? receiptSide(order.outcome, naming ? naming.roundName : params.side) ?? params.side,
    naming ? naming.selection : params.selection,
    sideLabel,
  );
  const title =
    naming?.title ??
    specificTitle(params.title, order) ??
    plainName(order.marketTitle) ??
    plainName(params.title);
  const imageUrl = naming ? naming.imageUrl : params.imageUrl;
  const card = title && {
    title: sideLabelTitle(title, sideLabel),
    side,
    ...(imageUrl && { imageUrl }),
  };
  return { side, card: card || undefined };
}

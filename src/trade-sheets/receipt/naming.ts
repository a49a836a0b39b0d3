import { hasControlCharacter } from '../../lib/opaqueId';
import { sameText } from '../../lib/sameText';
import { marketSideLabel, sideLabelTitle, tradedOutcomeIndex } from '../../markets/sides';
import type { MarketDetail } from '../../server/records/markets';
import type { AggOrder } from '../../server/records/trading';
import { overUnderPair, receiptSide, sideLabelParam, tradeOutcomeLabel } from '../sideLabels';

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
export function specificTitle(title: unknown, { marketTitle }: AggOrder): string | null {
  const name = plainName(title);
  const isGeneral = name === 'Order' || name === 'Market' || name === plainName(marketTitle);
  return isGeneral ? null : name;
}

export function marketNaming(
  marketId: string,
  market: MarketDetail,
  { outcomeIndex, outcome }: AggOrder,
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
  if (market.kind === 'multi' && market.event) {
    const traded = outcomes.find(({ id }) => sameText(id, marketId));
    const selection = sideLabelParam(traded?.name);
    const index = tradedOutcomeIndex(outcomeIndex, outcome, []);
    const pair = overUnderPair(traded?.sides);
    return {
      ...naming,
      selection: sameText(selection, title.trim()) ? null : selection,
      roundName: (index !== null && pair?.[index]) || null,
    };
  }
  const index = sameText(market.conditionId, marketId)
    ? tradedOutcomeIndex(outcomeIndex, outcome, outcomes)
    : null;
  if (index === null) return naming;
  return {
    ...naming,
    sideLabel: marketSideLabel(market, index),
    roundName: plainName(outcomes[index]?.name),
  };
}

export function receiptNames(
  order: AggOrder,
  params: ReceiptParams,
  naming: ReceiptNaming | null,
): { side: string; card: ReceiptCard | undefined } {
  const sideLabel = sideLabelParam(params.sideLabel) ?? naming?.sideLabel ?? null;
  const side = tradeOutcomeLabel(
    receiptSide(order.outcome, params.side, naming?.roundName),
    sideLabelParam(params.selection) ?? naming?.selection,
    sideLabel,
  );
  const title =
    specificTitle(params.title, order) ??
    naming?.title ??
    plainName(order.marketTitle) ??
    plainName(params.title);
  const imageUrl = params.imageUrl || naming?.imageUrl;
  const card = title && {
    title: sideLabelTitle(title, sideLabel),
    side,
    ...(imageUrl && { imageUrl }),
  };
  return { side, card: card || undefined };
}

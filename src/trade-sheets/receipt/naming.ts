/*
 * Settles what a receipt calls its market and side from three sources: the texts of the route, the
 * order and the market's record. `marketNaming` reads the market first and may give null.
 * `receiptNames` then merges all three and works without the market's part, so names can be shown
 * before or without that record.
 */
import { hasControlCharacter } from '../../lib/opaqueId';
import { sameText } from '../../lib/sameText';
import { lineOutcomes, marketSideLabel, sideLabelTitle } from '../../markets/sides';
import { inSideOrder, type SideIndex, sideIndexNamed, totalSides } from '../../money/marketSides';
import type { MarketDetail } from '../../server/records/markets';
import type { AggOrder } from '../../server/records/trading';
import { receiptSide, sideLabelParam, totalSide, tradeOutcomeLabel } from '../sideLabels';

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

/**
 * Text that is blank, too long or holds control characters counts as absent, which lets the `??`
 * chains move on to the next source. A name that passes is returned untrimmed.
 */
const plainName = (value: unknown): string | null =>
  typeof value === 'string' &&
  value.trim() !== '' &&
  value.length <= MAX_NAME &&
  !hasControlCharacter(value)
    ? value
    : null;

/** The title as given, unless it could stand for any market. */
export function specificTitle(
  title: unknown,
  { marketTitle }: Pick<AggOrder, 'marketTitle'>,
): string | null {
  // A title equal to the order's own counts as general too: it adds nothing to the order, and
  // giving it up lets the market's record supply a better one.
  const name = plainName(title);
  const isGeneral = name === 'Order' || name === 'Market' || name === plainName(marketTitle);
  return isGeneral ? null : name;
}

function tradedSide(
  { outcomeIndex, outcome }: Pick<AggOrder, 'outcomeIndex' | 'outcome'>,
  outcomes: MarketDetail['outcomes'],
): SideIndex | null {
  // A stated index of 0 or 1 settles the side. Only without it is the outcome's name matched
  // against the names in side order.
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
  // Without a usable title the market's whole naming is dropped, image included.
  if (!title) return null;
  const naming: ReceiptNaming = {
    title,
    imageUrl: market.imageUrl || null,
    sideLabel: null,
    roundName: null,
    selection: null,
  };
  const { outcomes } = market;
  // In a market with several selections the traded id is that of one outcome, whereas the last
  // case compares it with the market's condition id.
  const traded = outcomes.find(({ id }) => sameText(id, marketId));
  if (market.kind === 'multi' && market.event && traded) {
    const selection = sideLabelParam(traded.name);
    // The outcomes here are the selections of an event, not two sides, so none are handed over for
    // matching by name.
    const index = tradedSide(order, []);
    // A selection that only repeats the title is dropped, so the card doesn't say the same thing
    // twice.
    return {
      ...naming,
      selection: sameText(selection, title.trim()) ? null : selection,
      roundName: (index !== null && totalSides(traded.sides)?.[index]) || null,
    };
  }
  // If the ids differ, or the side can't be told, the title and image still hold but no side is
  // named.
  const index = sameText(market.conditionId, marketId) ? tradedSide(order, outcomes) : null;
  if (index === null) return naming;
  return {
    ...naming,
    sideLabel: marketSideLabel(market, index),
    roundName: plainName(lineOutcomes(market)[index]?.name),
  };
}

/** What an order is for, by its own record and by those who know it better. */
export const orderSide = (
  { outcome }: Pick<AggOrder, 'outcome'>,
  side?: string,
  roundName?: string | null,
): string | undefined =>
  receiptSide(totalSide(outcome, roundName, side) || outcome, side, roundName);

/** In the words of the screen that opened the receipt; the market's record adds what they leave out. */
export function receiptNames(
  order: Pick<AggOrder, 'outcome' | 'marketTitle'>,
  params: ReceiptParams,
  naming: ReceiptNaming | null,
): { side: string; card: ReceiptCard | undefined } {
  // The route's label comes first, then the market's. The same value goes into both the side and
  // the card's title, which keeps the two in step.
  const sideLabel = sideLabelParam(params.sideLabel) ?? naming?.sideLabel ?? null;
  const side = tradeOutcomeLabel(
    orderSide(order, params.side, naming?.roundName),
    sideLabelParam(params.selection) ?? naming?.selection,
    sideLabel,
  );
  // The route's title appears twice on purpose. A general one such as "Market" is passed over at
  // first and returns only when neither the market nor the order has a title.
  const title =
    specificTitle(params.title, order) ??
    naming?.title ??
    plainName(order.marketTitle) ??
    plainName(params.title);
  // `||` rather than `??`, so that an empty address from the route also gives way to the market's
  // image.
  const imageUrl = params.imageUrl || naming?.imageUrl;
  // Without a title there is no card, but the side is still returned for use on its own.
  const card = title && {
    title: sideLabelTitle(title, sideLabel),
    side,
    ...(imageUrl && { imageUrl }),
  };
  return { side, card: card || undefined };
}

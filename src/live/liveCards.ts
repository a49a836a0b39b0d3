import { areMarkets } from '../lib/conditionId';
import { sameText } from '../lib/sameText';
import { inSideOrder } from '../money/marketSides';
import type { MarketOutcome, MarketSummary } from '../server/records/markets';
import type { LivePriceState } from './heldPrices';
import { boundedLiveConditionIds } from './ids';
import type { LiveStatus } from './priceFollower';
import { type LiveQuote, sideQuotes } from './quotes';

export type LivePriceFields = {
  /** The leading outcomes show catalog prices. */
  catalogPriceOnly?: true;
  livePriceStatus?: LiveStatus;
  /** A leading price is the one shown before the screen was left. */
  livePriceHeld?: true;
  /** The outcome, by the market's own name, that its order book treats as the winner. */
  liveDecided?: string;
};

/** Each outcome of such a market is a Yes/No market of its own, and has its own price. */
const isMultiMarketEvent = ({ event, kind, outcomes }: MarketSummary) =>
  (event?.marketCount ?? 0) > 1 || (kind === 'multi' && areMarkets(outcomes));

const leadingOutcomes = (outcomes: readonly MarketOutcome[]) =>
  [...outcomes].sort((a, b) => (b.probability ?? 0) - (a.probability ?? 0)).slice(0, 2);

const idsOf = (outcomes: readonly MarketOutcome[]) =>
  outcomes.flatMap(({ id }) => (id ? [id] : []));

/** What every card shows first comes before the rest, for when there is too much to follow. */
export function followedByCards(cards: readonly MarketSummary[]): string[] {
  const leading = cards.flatMap((card) =>
    isMultiMarketEvent(card) ? idsOf(leadingOutcomes(card.outcomes)) : [card.conditionId],
  );
  const rest = cards.flatMap((card) => [
    card.conditionId,
    ...(isMultiMarketEvent(card) ? idsOf(card.outcomes) : []),
  ]);
  return boundedLiveConditionIds([...leading, ...rest]);
}

/** Without events, whose id may be that of a market in them, with sides of its own. */
export const outcomeNamesOfCards = (cards: readonly MarketSummary[]) =>
  new Map(
    cards
      .filter((card) => !isMultiMarketEvent(card))
      .map(({ conditionId, outcomes }) => [
        conditionId.toLowerCase(),
        inSideOrder(outcomes).map(({ name }) => name),
      ]),
  );

function quoteOf(
  card: MarketSummary,
  outcome: MarketOutcome,
  { prices }: LivePriceState,
): LiveQuote | undefined {
  if (isMultiMarketEvent(card)) {
    return sideQuotes(prices.get(outcome.id?.toLowerCase() ?? ''), outcome.sides).yes;
  }
  const quotes = prices.get(card.conditionId.toLowerCase());
  return quotes?.find(({ name }) => sameText(name, outcome.name));
}

/** The card with its live prices; the very same record when there is nothing to add. */
export function withLivePrices<Card extends MarketSummary>(
  card: Card,
  live: LivePriceState,
  followed: ReadonlySet<string>,
): Card & LivePriceFields {
  const outcomes = card.outcomes.map((outcome) => {
    const quote = quoteOf(card, outcome, live);
    if (!quote) return outcome;
    return { ...outcome, probability: quote.price, priceCents: Math.round(quote.price * 100) };
  });
  const event = isMultiMarketEvent(card);
  const leading = event ? leadingOutcomes(outcomes).map(({ id }) => id) : [card.conditionId];
  const leadingIds = leading.map((id) => id?.toLowerCase() ?? '');

  const statuses = leadingIds.map((id) => live.statuses.get(id));
  const status = statuses.find((each) => each === 'unavailable') ?? statuses.find(Boolean);
  const catalogPriceOnly = status !== undefined || leadingIds.some((id) => !followed.has(id));
  const winner = event ? undefined : live.decided.get(card.conditionId.toLowerCase());
  const decided =
    winner === undefined ? undefined : outcomes.find(({ name }) => sameText(name, winner));

  const replaced = outcomes.some((outcome, at) => outcome !== card.outcomes[at]);
  if (!replaced && !catalogPriceOnly && !decided) return card;
  return {
    ...card,
    outcomes,
    ...(catalogPriceOnly && { catalogPriceOnly }),
    ...(status && { livePriceStatus: status }),
    ...(leadingIds.some((id) => live.held.has(id)) && { livePriceHeld: true }),
    ...(decided && { liveDecided: decided.name }),
  };
}

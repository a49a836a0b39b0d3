/*
 * Builds the full page of a market or ladder: its summary, rules, related markets and smallest
 * orders. The related ones are given as cards, because a full detail would look up its own related
 * markets in turn, without end.
 */
import type { Sandbox } from '../sandbox';
import { venueMarketId, venueOutcomeId } from '../venueOutcome';
import { listingsAt } from './catalogue';
import { tokenId } from './ids';
import { stateOf } from './marketState';
import { cardOf, summaryOf } from './summary';
import type { Listing } from './types';

const RELATED = 6;
export const MINIMUM_SHARES = '1';

export function detailOf(sandbox: Sandbox, listing: Omit<Listing, 'inLists'>) {
  const { market, ladder } = listing;
  const summary = summaryOf(sandbox, listing, true);
  // Each rung gets a minimum order for both outcomes, so a ladder of seven yields fourteen
  // entries. The rules below come from `market` alone.
  const markets = ladder?.rungs ?? [market];
  return {
    ...summary,
    rules: {
      resolvesAtMs: market.closesAtMs,
      source: market.source,
      text: market.rules,
      disputed: market.disputed === true && stateOf(sandbox, market).status === 'closed',
    },
    related: relatedTo(sandbox, listing).map((other) => cardOf(other, summaryOf(sandbox, other))),
    minimumOrders: markets.flatMap(({ conditionId }) =>
      [0, 1].map((outcomeIndex) => ({
        conditionId,
        outcomeIndex,
        venue: 'polymarket',
        tokenId: tokenId(conditionId, outcomeIndex),
        venueMarketId: venueMarketId('polymarket', conditionId),
        venueMarketOutcomeId: venueOutcomeId({ venue: 'polymarket', conditionId, outcomeIndex }),
        amount: MINIMUM_SHARES,
        unit: 'shares',
      })),
    ),
  };
}

/** Those that share most tags, never the market's own event. */
function relatedTo(sandbox: Sandbox, { market, ladder }: Omit<Listing, 'inLists'>): Listing[] {
  // Compares by condition id, so a rung shown without its ladder still keeps that whole ladder out
  // of its related markets.
  const own = new Set((ladder?.rungs ?? [market]).map(({ conditionId }) => conditionId));
  const shared = (other: Listing) =>
    other.market.tags.filter((tag) => market.tags.includes(tag)).length;
  // More shared tags rank higher. The sort is stable, so listings with equally many keep the order
  // of listingsAt, and the cut to RELATED must come after it.
  return listingsAt(sandbox.now())
    .filter(
      (other) =>
        other.inLists &&
        shared(other) > 0 &&
        stateOf(sandbox, other.market).tradeable &&
        !(other.ladder?.rungs ?? [other.market]).some(({ conditionId }) => own.has(conditionId)),
    )
    .sort((a, b) => shared(b) - shared(a))
    .slice(0, RELATED);
}

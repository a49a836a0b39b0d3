import { BUY_QUOTE_VENUES } from '../server/endpoints/trading';

/** One venue's part of an outcome that is held at several. */
export type SellLeg = { venue: string; venueMarketOutcomeId: string; shares: number };

/** The least that every venue still takes. */
const MIN_SHARES = 0.01;

export const isQuotableSellVenue = (venue: unknown): venue is string =>
  venue !== 'all' && BUY_QUOTE_VENUES.some((known) => known === venue);

export const heldSellLegs = (
  venues: readonly { venue: string; venueMarketOutcomeId?: unknown; size: unknown }[],
): SellLeg[] =>
  venues
    .flatMap(({ venue, venueMarketOutcomeId, size }) => {
      const canSell =
        isQuotableSellVenue(venue) && Number.isFinite(size) && Number(size) >= MIN_SHARES;
      return canSell && typeof venueMarketOutcomeId === 'string' && venueMarketOutcomeId
        ? [{ venue, venueMarketOutcomeId, shares: Number(size) }]
        : [];
    })
    .sort((a, b) => b.shares - a.shares);

/** The legs as a route carries them. */
export const sellLegsParam = (legs: readonly SellLeg[]): string =>
  JSON.stringify(
    legs.map(({ venue, venueMarketOutcomeId, shares }) => ({
      venue,
      venueMarketOutcomeId,
      shares,
    })),
  );

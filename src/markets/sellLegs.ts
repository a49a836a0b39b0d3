import { BUY_QUOTE_VENUES } from '../server/endpoints/trading';

/** One venue's part of an outcome that is held at several. */
export type SellLeg = { venue: string; venueMarketOutcomeId: string; shares: number };

/** The least that every venue still takes. */
const MIN_SHARES = 0.01;
/** The sell sheet takes no more venues at once. */
export const MAX_SELL_LEGS = 8;
const MICRO_SHARES = 1_000_000;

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

/** What one sale takes in of a holding at many venues. */
export const largestSellLegs = (legs: readonly SellLeg[]): SellLeg[] =>
  [...legs].sort((a, b) => b.shares - a.shares).slice(0, MAX_SELL_LEGS);

/** Millionths are summed whole: 0.1 and 0.2 shares are 0.3. */
export const sharesOfLegs = (legs: readonly SellLeg[]): number =>
  legs.reduce((sum, { shares }) => sum + Math.round(shares * MICRO_SHARES), 0) / MICRO_SHARES;

/** The legs as a route carries them. */
export const sellLegsParam = (legs: readonly SellLeg[]): string =>
  JSON.stringify(
    legs.map(({ venue, venueMarketOutcomeId, shares }) => ({
      venue,
      venueMarketOutcomeId,
      shares,
    })),
  );

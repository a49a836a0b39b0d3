import { own } from '../lib/record';

/** Each venue, and whether it can be asked for a price. */
const VENUES = {
  polymarket: { name: 'Polymarket', quotes: true },
  kalshi: { name: 'Kalshi', quotes: true },
  limitless: { name: 'Limitless', quotes: true },
  opinion: { name: 'Opinion', quotes: true },
  predict: { name: 'Predict.fun', quotes: true },
  probable: { name: 'Probable', quotes: true },
  myriad: { name: 'Myriad', quotes: true },
  hyperliquid: { name: 'Hyperliquid', quotes: true },
  novig: { name: 'Novig', quotes: true },
  prophetx: { name: 'ProphetX', quotes: true },
  pred: { name: 'Pred', quotes: false },
};
export type VenueId = keyof typeof VENUES;

export const quotingVenues: readonly string[] = Object.entries(VENUES).flatMap(
  ([id, { quotes }]) => (quotes ? [id] : []),
);

export const venueDisplayName = (venue: string): string =>
  venue === 'agg' ? 'Multiple venues' : (own(VENUES, venue)?.name ?? venue);

/** A venue id as others write it; "all" has the same form. */
export const isVenueId = (value: unknown): value is string =>
  typeof value === 'string' && /^[a-z][a-z\d]{0,31}$/.test(value);

/** One venue that the app knows by name. */
export const isNamedVenue = (venue: unknown): venue is string => own(VENUES, venue) !== undefined;

/** A venue's name in the portfolio, where "agg" is no venue and one more is known. */
export const venueName = (venue: string): string => {
  if (venue === 'agg') return venue;
  return venue === 'myprize' ? 'MyPrize' : venueDisplayName(venue);
};

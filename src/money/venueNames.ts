import { own } from '../lib/record';

const VENUE_NAMES: Record<string, string> = {
  agg: 'Multiple venues',
  polymarket: 'Polymarket',
  kalshi: 'Kalshi',
  limitless: 'Limitless',
  opinion: 'Opinion',
  predict: 'Predict.fun',
  probable: 'Probable',
  myriad: 'Myriad',
  hyperliquid: 'Hyperliquid',
  novig: 'Novig',
  prophetx: 'ProphetX',
  pred: 'Pred',
};

export const venueDisplayName = (venue: string): string => own(VENUE_NAMES, venue) ?? venue;

/** A venue id as others write it; "all" has the same form. */
export const isVenueId = (value: unknown): value is string =>
  typeof value === 'string' && /^[a-z][a-z\d]{0,31}$/.test(value);

/** One venue that the app knows by name. */
export const isNamedVenue = (venue: unknown): venue is string =>
  isVenueId(venue) && venue !== 'agg' && venueDisplayName(venue) !== venue;

/** A venue's name in the portfolio, where "agg" is no venue and one more is known. */
export const venueName = (venue: string): string => {
  if (venue === 'agg') return venue;
  return venue === 'myprize' ? 'MyPrize' : venueDisplayName(venue);
};

import type { AggQuote, QuoteTotals } from '../../money/quote';
import { positiveFills } from '../../trading/routeLegs';
import { isQuotableVenue } from './buyParams';

/** The venues that quotes of one sheet have named. */
export type QuotedVenues = { sheetKey: string; quote: AggQuote | null; venues: readonly string[] };

export const noVenues: QuotedVenues = { sheetKey: '', quote: null, venues: [] };

export const singleVenues = (venues: readonly string[]): string[] =>
  [...new Set(venues)].filter((venue) => venue !== 'all' && isQuotableVenue(venue));

export const quoteFillVenues = (quote: QuoteTotals | null): string[] =>
  singleVenues(positiveFills(quote).map(({ venue }) => venue));

/** A quote of one venue only adds to what the Auto route has found. */
export function learnVenues(known: QuotedVenues, sheetKey: string, quote: AggQuote): QuotedVenues {
  const named = [...quote.matchedMarkets, ...quote.venueComparisons].map(({ venue }) => venue);
  const before = known.sheetKey === sheetKey && quote.selectedVenue !== 'all' ? known.venues : [];
  return { sheetKey, quote, venues: singleVenues([...before, ...named]) };
}

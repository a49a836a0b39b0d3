/*
 * Gathers, quote by quote, where the holding can be sold and how many shares each venue has.
 * learnHeldVenues changes nothing in place: it returns a new record built on the previous one, or
 * on noHeldVenues when the sheet key is another.
 */
import { isQuotableSellVenue } from '../../markets/sellLegs';
import type { AggQuote } from '../../money/quote';

export type HeldVenue = { venue: string; availableShares: number };

/** Where the holding can be sold, as the quotes have told so far. */
export type HeldVenues = {
  sheetKey: string;
  /**
   * The quote learned from last; useSellOffer compares it by identity, so as to learn from a quote
   * once.
   */
  quote: AggQuote | null;
  /**
   * Null before any quote was learned; an empty list means that none told of shares.
   */
  venues: HeldVenue[] | null;
  /** A quote over all venues has told of every one. */
  complete: boolean;
};

export const noHeldVenues: HeldVenues = {
  sheetKey: '',
  quote: null,
  venues: null,
  complete: false,
};

export function learnHeldVenues(before: HeldVenues, sheetKey: string, quote: AggQuote): HeldVenues {
  const known = before.sheetKey === sheetKey ? before : noHeldVenues;
  const told = new Map<string, number>();
  for (const { venue, availableShares } of quote.sellVenueAvailability ?? []) {
    if (!isQuotableSellVenue(venue) || !Number.isFinite(availableShares) || availableShares < 0)
      continue;
    // Entries for the same venue add up: 2 and 3.5 make 5.5.
    told.set(venue, (told.get(venue) ?? 0) + availableShares);
  }
  const isAuto = quote.selectedVenue === 'all';
  // An Auto quote replaces the list, while a single venue's quote keeps the venues that it doesn't
  // mention. A venue told with 0 shares loses its old entry here and is filtered out below.
  const kept = isAuto ? [] : (known.venues ?? []).filter(({ venue }) => !told.has(venue));
  const held = [...told].map(([venue, availableShares]) => ({ venue, availableShares }));
  return {
    sheetKey,
    quote,
    venues: [...kept, ...held.filter(({ availableShares }) => availableShares > 0)],
    complete: known.complete || isAuto,
  };
}

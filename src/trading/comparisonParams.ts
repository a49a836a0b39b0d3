/*
 * Derives what the venue comparison needs from its parameters: an identity key, the venues to
 * price, the first rows and the requests to send. The functions keep no state, so equal parameters
 * give equal results.
 */
import type { AggQuote, ComparisonRequest, TradeSelection } from '../money/quote';
import { initialBuyQuoteState } from '../money/quoteState';
import { LOADING, QUOTE_VENUES } from './comparisonRows';
import type { VenueComparisonQuote } from './venueReviewTypes';

/** Between two requests for one thing, and the life of an answer that names no end. */
export const SPACING_MS = 30_000;

export type VenueComparisonParams = {
  scope: string;
  input: TradeSelection;
  venues: readonly string[];
  preview: AggQuote | null;
  owner: string | null;
  enabled: boolean;
  /** Before the review opens, one comparison is all that is fetched. */
  prefetch: boolean;
  /** The selected quote is held back by a limit. */
  primaryBlocked: boolean;
};

export type VenueComparisonQuotesState = {
  key: string;
  quotes: Record<string, VenueComparisonQuote>;
};

/**
 * The selected venue is left out, so switching venues keeps the key and the quotes stored under
 * it. Upper and lower case in conditionId make no difference.
 */
export const venueComparisonQuotesKey = ({ scope, input }: VenueComparisonParams): string =>
  JSON.stringify([
    scope,
    input.conditionId.toLowerCase(),
    input.outcomeIndex,
    input.amountUsd,
    input.side ?? 'buy',
    input.venueMarketOutcomeId ?? null,
    input.positionExit === true,
  ]);

/**
 * Only plain buys whose input can be quoted are compared; exits and orders tied to one venue
 * outcome are not.
 */
export const isEligible = ({ enabled, input }: VenueComparisonParams): boolean =>
  enabled &&
  (input.side ?? 'buy') === 'buy' &&
  !input.positionExit &&
  !input.venueMarketOutcomeId &&
  initialBuyQuoteState(input).status === 'loading';

/**
 * Removes duplicates, keeping the order of first appearance, and drops venues that cannot be
 * quoted.
 */
export const listedVenues = ({ venues }: VenueComparisonParams): string[] =>
  [...new Set(venues)].filter((venue) => QUOTE_VENUES.includes(venue));

export const otherVenues = (params: VenueComparisonParams): string[] =>
  listedVenues(params).filter((venue) => venue !== params.input.venue);

export function initialVenueComparisonQuotesState(
  params: VenueComparisonParams,
): VenueComparisonQuotesState {
  // An ineligible input gets a key but no rows, so nothing is shown as loading that will never be
  // fetched.
  const venues = isEligible(params) ? otherVenues(params) : [];
  return {
    key: venueComparisonQuotesKey(params),
    quotes: Object.fromEntries(venues.map((venue) => [venue, LOADING])),
  };
}

export const comparisonRequest = ({ input }: VenueComparisonParams): ComparisonRequest => {
  const { conditionId, outcomeIndex, amountUsd } = input;
  return { conditionId, outcomeIndex, amountUsd };
};

export const requestOf = (params: VenueComparisonParams, venue: string): TradeSelection => ({
  ...comparisonRequest(params),
  side: 'buy',
  venue,
});

/**
 * A quote fetched at 1000 without a finite end counts as ending at 31000.
 */
export const endOf = ({ fetchedAtMs, expiresAtMs }: AggQuote): number =>
  expiresAtMs !== null && Number.isFinite(expiresAtMs) ? expiresAtMs : fetchedAtMs + SPACING_MS;

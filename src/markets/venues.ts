/*
 * Decides which venues to name for a market, a card or a trade. Match records pass through one
 * check, which lets venues through only while the match is verified and unexpired; the functions
 * differ in what they show when little or nothing passes. Callers may pass the time themselves to
 * judge several records at the same moment.
 */
import { venueDisplayName } from '../money/venueNames';
import type { VenueMatch } from '../server/records/markets';
import { serverNow } from '../server/serverClock';

const MATCH_FIELDS = [
  'matchStatus',
  'matchedVenues',
  'matchedMarkets',
  'matchesCheckedAtMs',
  'matchesExpiresAtMs',
] as const;

/**
 * Tells a record that carries match data, even null or expired, from one that never had any. Only
 * the latter lets a card fall back on its own venues.
 */
const wasMatched = (record: VenueMatch | null | undefined) =>
  Boolean(record) && MATCH_FIELDS.some((field) => record?.[field] !== undefined);

const distinct = (venues: readonly string[]) => [...new Set(venues)];

function verifiedVenues(record: VenueMatch | null | undefined, now: number): string[] {
  const expiresAtMs = record?.matchesExpiresAtMs;
  // A missing or non-finite expiry counts as expired, so a match without an end is not shown.
  const isCurrent = Number.isFinite(expiresAtMs) && Number(expiresAtMs) > now;
  return record?.matchStatus === 'verified' && isCurrent
    ? distinct(record.matchedVenues ?? [])
    : [];
}

/** The venues that list the same question; one venue alone is no match. */
export function matchedVenueIds(
  record: VenueMatch | null | undefined,
  now = serverNow(),
): string[] {
  const venues = verifiedVenues(record, now);
  return venues.length > 1 ? venues : [];
}

export const matchedVenueNames = (record: VenueMatch | null | undefined, now = serverNow()) =>
  matchedVenueIds(record, now).map(venueDisplayName);

export function cardVenueIds(
  venues: readonly string[],
  market: VenueMatch | null | undefined,
  outcomes: readonly (VenueMatch | null | undefined)[],
  now = serverNow(),
): string[] {
  // Outcomes take precedence as a group: one with match data is enough to leave the market's
  // record out.
  const matched = outcomes.some(wasMatched) ? outcomes : [market].filter(wasMatched);
  if (matched.length === 0) return distinct(venues);
  // Starts with polymarket whatever the records hold, so a card whose matches have all expired
  // still shows one venue.
  return distinct(['polymarket', ...matched.flatMap((record) => verifiedVenues(record, now))]);
}

export function filledVenues(
  tradeVenue: string | null | undefined,
  marketVenues?: readonly string[] | null,
  tradeVenues?: readonly string[] | null,
): string[] {
  // The id agg stands for several venues, so it is replaced by those of the trade, or by an empty
  // list if they are not known.
  if (tradeVenue === 'agg') return [...(tradeVenues ?? [])];
  return tradeVenue ? [tradeVenue] : [...(marketVenues ?? [])];
}

export function matchedVenueBadges(
  venues: string[],
  market: VenueMatch | null | undefined,
  now = serverNow(),
): string[] {
  if (!wasMatched(market)) return venues;
  // Only kalshi earns a second badge; other verified venues are not shown here.
  return verifiedVenues(market, now).includes('kalshi') ? ['polymarket', 'kalshi'] : ['polymarket'];
}

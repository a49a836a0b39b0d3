/*
 * Works out which holdings a sale can draw on, and reads a sale's legs back from text. A holding
 * counts when its venue can be quoted and some of its shares can be executed; the picker builds
 * its list from those. Parsing tests the length, then the list, each leg and the set as a whole.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord, parseJson } from '../lib/record';
import { isQuotableSellVenue, MAX_SELL_LEGS, type SellLeg } from '../markets/sellLegs';
import { executableSellShares } from './sellShares';

const MAX_PARAM_LENGTH = 4096;

export function sellableHoldings(
  held: readonly { venue: string; availableShares: unknown }[],
): { venue: string; shares: string }[] {
  return held.flatMap(({ venue, availableShares }) => {
    const shares = isQuotableSellVenue(venue) ? executableSellShares(availableShares, venue) : null;
    return shares ? [{ venue, shares }] : [];
  });
}

/** The venues that a sale may choose from. */
export function sellPickerVenues({
  venue,
  heldVenues,
  fixed,
}: {
  venue: string;
  heldVenues: readonly { venue: string; availableShares: unknown }[];
  fixed: boolean;
}): string[] {
  if (fixed) return [venue];
  const held = sellableHoldings(heldVenues).map((holding) => holding.venue);
  // The set removes a second copy when the position's own venue is also held. That venue is added
  // even if its holding was left out as too small.
  return [...new Set(['all', ...held, ...(isQuotableSellVenue(venue) ? [venue] : [])])];
}

function legOf(value: unknown): SellLeg | null {
  if (!isRecord(value) || !isQuotableSellVenue(value.venue)) return null;
  const { venue, venueMarketOutcomeId, shares } = value;
  if (!isOpaqueId(venueMarketOutcomeId) || typeof shares !== 'number') return null;
  return Number.isFinite(shares) && shares > 0 ? { venue, venueMarketOutcomeId, shares } : null;
}

/** Reads the legs back for the outcome that the sale was opened for; one bad leg spoils them all. */
export function parseSellLegs(text: unknown, venueMarketOutcomeId: unknown): SellLeg[] {
  if (typeof text !== 'string' || text.length > MAX_PARAM_LENGTH || !venueMarketOutcomeId)
    return [];
  const values = parseJson(text);
  if (!Array.isArray(values) || values.length < 2 || values.length > MAX_SELL_LEGS) return [];
  const legs = values.map(legOf).filter((leg) => leg !== null);
  const venues = new Set(legs.map(({ venue }) => venue));
  // Catches rejected legs and repeated venues at once: three values with one rejected leave two
  // venues, and 2 is not 3.
  const isWhole = venues.size === values.length;
  return isWhole && legs.some((leg) => leg.venueMarketOutcomeId === venueMarketOutcomeId)
    ? legs
    : [];
}

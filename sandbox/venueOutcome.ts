export type VenueOutcome = { venue: string; conditionId: string; outcomeIndex: number };

/** The id under which a venue lists an outcome: readable, and enough to find it again. */
export const venueOutcomeId = ({ venue, conditionId, outcomeIndex }: VenueOutcome) =>
  `${venue}:${conditionId.toLowerCase()}:${outcomeIndex}`;

/** Polymarket's markets go by their condition id itself. */
export const venueMarketId = (venue: string, conditionId: string) =>
  `${venue === 'polymarket' ? '' : `${venue}:`}${conditionId.toLowerCase()}`;

export function parseVenueOutcomeId(id: string): VenueOutcome | null {
  const [, venue, conditionId, index] = /^([a-z]+):(0x[0-9a-f]+):(\d{1,3})$/.exec(id) ?? [];
  if (!venue || !conditionId || !index) return null;
  return { venue, conditionId, outcomeIndex: Number(index) };
}

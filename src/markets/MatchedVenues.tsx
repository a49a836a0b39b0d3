import type { VenueMatch } from '../server/records/markets';
import { useMatchesNow } from './useMatchesNow';
import { VenueIcons } from './VenueIcons';
import { matchedVenueIds } from './venues';

/** The other venues that list the same question, for as long as that is verified. */
export function MatchedVenues({ matches }: { matches?: VenueMatch | null }) {
  const now = useMatchesNow(matches);
  return <VenueIcons venues={matchedVenueIds(matches, now)} />;
}

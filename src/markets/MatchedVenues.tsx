import type { StyleProp, ViewStyle } from 'react-native';
import type { VenueMatch } from '../server/records/markets';
import { useMatchesNow } from './useMatchesNow';
import { VenueIcons } from './VenueIcons';
import { matchedVenueIds } from './venues';

type Props = { matches?: VenueMatch | null; style?: StyleProp<ViewStyle> };

/** The other venues that list the same question, for as long as that is verified. */
export function MatchedVenues({ matches, style }: Props) {
  const now = useMatchesNow(matches);
  return <VenueIcons venues={matchedVenueIds(matches, now)} style={style} />;
}

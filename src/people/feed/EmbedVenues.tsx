/*
 * Shows venues as a row of small overlapping circles, each with a badge, a logo or an initial. To
 * a screen reader the row is one image, labelled with the display names joined by commas.
 */
import { StyleSheet, Text, View } from 'react-native';
import { own } from '../../lib/record';
import { venueLogos } from '../../markets/venueLooks';
import { venueDisplayName } from '../../money/venueNames';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';

/** These two have badges that fill their circle. */
const badges: Readonly<Record<string, number>> = {
  polymarket: murnAssets.co2Venue1,
  kalshi: murnAssets.co2Venue2,
};

/**
 * ring should be the colour behind the row: as the border of each circle it makes the overlaps
 * look cut out.
 */
type Props = { venues: readonly string[]; ring: string };

export function EmbedVenues({ venues, ring }: Props) {
  if (venues.length === 0) return null;
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={venues.map(venueDisplayName).join(', ')}
      style={styles.row}
    >
      {venues.map((venue, at) => (
        <View key={venue} style={[styles.circle, { borderColor: ring }, at > 0 && styles.tucked]}>
          <VenueMark venue={venue} />
        </View>
      ))}
    </View>
  );
}

/**
 * Goes from the best mark to the plainest: a badge fills the circle, a logo is fitted with its own
 * style, and a venue with neither gets the first letter of its display name.
 */
function VenueMark({ venue }: { venue: string }) {
  const badge = own(badges, venue);
  if (badge) return <Image source={badge} contentFit="cover" style={StyleSheet.absoluteFill} />;
  const logo = own(venueLogos, venue);
  if (logo) return <Image source={logo.source} contentFit="contain" style={logo.style} />;
  return (
    <Text allowFontScaling={false} style={styles.initial}>
      {venueDisplayName(venue).charAt(0).toUpperCase()}
    </Text>
  );
}

/**
 * Each circle after the first is pulled back by 8, so three take 22 + 14 + 14 = 50 in width.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  circle: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: '#17191f',
  },
  tucked: { marginLeft: -8 },
  initial: { ...textStyles.micro, color: colors.white },
});

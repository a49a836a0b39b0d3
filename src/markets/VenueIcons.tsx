/*
 * Shows a row of small overlapping circles, one for each venue in the list. A circle holds the
 * venue's logo or, where there is none, an initial. Screen readers get the row as a single image
 * with one label, so the circles inside are kept out of speech.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { own } from '../lib/record';
import { venueDisplayName } from '../money/venueNames';
import { Image } from '../ui/Image';
import { colors, fonts, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { venueLogos } from './venueLooks';

type Props = {
  venues: readonly string[];
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
};

export function VenueIcons({ venues, style, accessibilityLabel }: Props) {
  // Without this, an empty list would leave a row with a top margin and a label that names nobody.
  if (venues.length === 0) return null;
  const names = venues.map(venueDisplayName).join(', ');
  // The falling zIndex lays earlier circles over later ones: three venues get 3, 2 and 1. Each
  // circle after the first is pulled back by 6, so three of 18 take 42 points instead of 54.
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel ?? `Matched venues: ${names}`}
      style={[styles.row, style]}
    >
      {venues.map((venue, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a caller's list may name a venue twice
          key={`${venue}-${index}`}
          {...unspoken}
          style={[styles.circle, index > 0 && styles.tucked, { zIndex: venues.length - index }]}
        >
          <VenueIcon venue={venue} />
        </View>
      ))}
    </View>
  );
}

/** A venue's logo, or the first letter of its name, for a round frame. */
const VenueIcon = memo(function VenueIcon({ venue }: { venue: string }) {
  const logo = own(venueLogos, venue);
  return logo ? (
    <Image source={logo.source} contentFit="contain" style={logo.style} />
  ) : (
    <Text allowFontScaling={false} style={styles.initial}>
      {venueDisplayName(venue).charAt(0).toUpperCase()}
    </Text>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', marginTop: 3 },
  circle: {
    width: 18,
    height: 18,
    borderRadius: 9,
    borderWidth: 1,
    borderColor: colors.white,
    backgroundColor: '#17191f',
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  tucked: { marginLeft: -6 },
  initial: { ...textStyles.micro, fontFamily: fonts.regular, color: colors.white },
});

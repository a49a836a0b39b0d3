/*
 * Draws a navy tile with the venue's logo or, where there is none, the first letter of its name.
 * The size depends on header: 80 with a logo of 52, or else 64 with one of 40.
 */
import { StyleSheet, Text, View } from 'react-native';
import { own } from '../lib/record';
import { venueLogos } from '../markets/venueLooks';
import { Image } from '../ui/Image';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { tradeReviewVenueName } from './routeLegs';

/** Stands for a venue that no artwork was drawn for. */
export function VenueMark({ venue, header = false }: { venue: string; header?: boolean }) {
  const size = header ? 80 : 64;
  const logoSize = header ? 52 : 40;
  const logo = own(venueLogos, venue);
  // The value 'all' is no single venue and gets a fixed letter. For an empty name charAt gives an
  // empty string, which leaves the tile blank but doesn't throw.
  const initial = venue === 'all' ? 'A' : tradeReviewVenueName(venue).charAt(0);
  return (
    <View {...unspoken} style={[styles.mark, { width: size, height: size }]}>
      {logo ? (
        <Image
          source={logo.source}
          contentFit="contain"
          style={{ width: logoSize, height: logoSize }}
        />
      ) : (
        <Text style={styles.initial}>{initial}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  mark: {
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.navy,
  },
  initial: { ...textStyles.hero, color: colors.white },
});

/*
 * Offers the choice of venue and, for an executable quote, names the venues that its fills come
 * from. A choice goes out through chooseVenue and comes back in as venue, so nothing is stored
 * here. The memo only helps while the parent passes the same options list and callback.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { AggQuote } from '../../money/quote';
import { colors, textStyles } from '../../ui/theme';
import { VenuePicker, venueChoiceName } from '../VenuePicker';
import { quoteFillVenues } from './quotedVenues';

type Props = {
  preview: AggQuote | null;
  options: readonly string[];
  venue: string;
  /** There is no choice to offer. */
  fixed: boolean;
  disabled: boolean;
  chooseVenue: (venue: string) => void;
};

export const BuyVenues = memo(function BuyVenues({
  preview,
  options,
  venue,
  fixed,
  disabled,
  chooseVenue,
}: Props) {
  // A quote that can't be executed names no venue, since its fills would announce a purchase that
  // can't be made.
  const filled = preview?.executable ? quoteFillVenues(preview.quote) : [];
  const buyingOn =
    filled.length > 0 ? (
      <Text style={styles.caption}>Buying on {filled.map(venueChoiceName).join(', ')}</Text>
    ) : null;
  // The caption may still be null here, in which case nothing is drawn.
  if (fixed) return buyingOn;
  return (
    <View style={styles.venues}>
      <VenuePicker
        options={options}
        venue={venue}
        disabled={disabled}
        onChoose={chooseVenue}
        note="Auto may split your purchase across venues. Choose a venue to buy only there. Availability is checked with a fresh quote."
      />
      {buyingOn}
    </View>
  );
});

const styles = StyleSheet.create({
  venues: { gap: 10 },
  caption: { ...textStyles.footnote, color: colors.textMid },
});

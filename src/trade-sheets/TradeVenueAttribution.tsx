/*
 * Names the venue or venues of a trade in a row of pills and, where there is a saving to tell,
 * makes that row a button that unfolds how it was worked out. The same row is used in both forms;
 * only what surrounds it differs. Whether the breakdown is open is the caller's state, changed
 * through the toggle callback.
 */
import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { VenueIcons } from '../markets/VenueIcons';
import { displayMoney } from '../money/format';
import { venueDisplayName } from '../money/venueNames';
import { receiptRouteLabel } from '../trading/quotedSavings';
import { SavingBreakdown } from '../trading/SavingBreakdown';
import type { QuotedSaving } from '../trading/venueReviewTypes';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, fonts, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { withHaptic } from '../ui/withHaptic';
import { tradePlacementAssets } from './placementArt';

type Props = {
  /**
   * Used only when the list of venues has fewer than two entries.
   */
  venue: string;
  /** Every venue of an order that went to several. */
  venues?: readonly string[];
  /**
   * Shown only if a toggle callback is given as well; either one alone leaves the plain row.
   */
  saving?: QuotedSaving | null;
  open?: boolean;
  onToggle?: () => void;
  /** Pushes the saving to the far end of the row. */
  spread?: boolean;
};

export function TradeVenueAttribution({
  venue,
  venues = [],
  saving = null,
  open = false,
  onToggle,
  spread = false,
}: Props) {
  // An empty list or a list of one falls back to the single venue, so there is at least one pill.
  // With two or more entries the list is shown as it is and the single venue is ignored.
  const shown = venues.length > 1 ? venues : [venue];
  // Two venues are spoken as "via A + B", the same wording that the row shows.
  const spoken = `via ${shown.map(venueDisplayName).join(' + ')}`;
  // The venue id is the key of each pill, so a list must not name the same venue twice.
  const row = (
    <View style={styles.row}>
      <Text style={styles.word}>via</Text>
      {shown.map((id, place) => (
        <Fragment key={id}>
          {place > 0 ? <Text style={styles.word}>+</Text> : null}
          <View style={styles.pill}>
            {id === 'polymarket' ? (
              <Image source={tradePlacementAssets.polymarketBadge} style={styles.mark} />
            ) : (
              <View {...unspoken}>
                <VenueIcons venues={[id]} style={styles.icon} />
              </View>
            )}
            <Text numberOfLines={1} style={styles.name}>
              {venueDisplayName(id)}
            </Text>
          </View>
        </Fragment>
      ))}
    </View>
  );

  // The wrapper is one accessible element with one label, so a screen reader reads the sentence
  // once instead of stepping through words and pills.
  if (!saving || !onToggle) {
    return (
      <View accessible accessibilityLabel={spoken}>
        {row}
      </View>
    );
  }
  // Formatted once, so the spoken and the visible amount can't differ.
  const saved = displayMoney(saving.savedUsd);
  // The dot before the saving joins it to the venues. When spread is set, an automatic left margin
  // moves the saving to the far end, and the dot is dropped.
  return (
    <View style={styles.block}>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel={`${spoken}. Saved ${saved} versus ${saving.name} alone, at quote`}
        accessibilityHint="Shows how the saving is worked out."
        accessibilityState={{ expanded: open }}
        hitSlop={4}
        onPress={withHaptic(onToggle)}
        style={styles.button}
      >
        {row}
        <Text style={[styles.saved, spread && styles.spread]}>
          {spread ? '' : '· '}Saved {saved}
        </Text>
        <Text style={[styles.chevron, open && styles.turned]}>›</Text>
      </InteractionPressable>
      {open ? (
        <SavingBreakdown
          saving={saving}
          routeLabel={receiptRouteLabel(saving)}
          ruled={false}
          style={styles.panel}
        />
      ) : null}
    </View>
  );
}

/**
 * The row of venues may shrink and wrap while the saving may not, so long venue names give way
 * before the amount does.
 */
const styles = StyleSheet.create({
  block: { width: '100%', gap: 8 },
  button: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
  row: { flexShrink: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  word: { ...textStyles.bodySmallStrong, color: colors.textMid },
  pill: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingVertical: 4,
    paddingLeft: 5,
    paddingRight: 10,
    borderWidth: 1,
    borderColor: colors.black,
    borderRadius: 20,
  },
  mark: { width: 18, height: 18 },
  icon: { marginTop: 0 },
  name: { ...textStyles.captionStrong, flexShrink: 1, color: colors.textHigh },
  saved: {
    ...textStyles.bodySmallStrong,
    fontFamily: fonts.semibold,
    flexShrink: 0,
    color: colors.greenText,
  },
  spread: { marginLeft: 'auto' },
  chevron: { ...textStyles.subheading, color: colors.textMid },
  turned: { transform: [{ rotate: '90deg' }] },
  panel: { padding: 12, borderRadius: 12, backgroundColor: colors.onBrand },
});

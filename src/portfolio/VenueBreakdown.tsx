/*
 * Shows how a position is spread over venues: a coloured bar, then a row for each leg, then a row
 * for each venue where it was sold or paid out. Bar and rows are drawn from the same legs in the
 * same order, so a segment can be matched to its row. Figures that aren't known are left out of a
 * row and not shown as zero.
 */
import { StyleSheet, Text, View } from 'react-native';
import { dateText } from '../lib/dateText';
import { isFigure } from '../lib/shape';
import { edgeMark } from '../markets/chanceText';
import type { Holding, VenueLeg } from '../markets/holding';
import { VenueIcons } from '../markets/VenueIcons';
import { venueLook } from '../markets/venueLooks';
import { displayMoney } from '../money/format';
import { venueName } from '../money/venueNames';
import { colors, textStyles } from '../ui/theme';
import { formatShares } from './amounts';

/**
 * Callers may leave out `sold`, which then counts as an empty list.
 */
type Props = { legs: readonly VenueLeg[]; sold?: Holding['venueSold'] };

/** 0.5 as 50¢ and 0.123 as 12.3¢. */
export const legCents = (price: number): string =>
  `${(price * 100).toFixed(1).replace(/\.0$/, '')}¢`;

/** What was paid for is never shown as 0¢, nor as a whole dollar when it was less. */
const entryText = (price: number) => edgeMark(price, '¢', 1) ?? legCents(price);

/**
 * If no date text comes back, the trailing space is trimmed and just "Sold" remains.
 */
const soldText = (soldAt: string | null): string =>
  `Sold ${dateText(soldAt ?? '', 'Mar 4')}`.trimEnd();

/** How a position is split between venues, and where it was sold. */
export function VenueBreakdown({ legs, sold = [] }: Props) {
  // Sold venues don't count towards this total, so the percentages split what is still held.
  const total = legs.reduce((sum, { shares }) => sum + shares, 0);
  // Each leg is rounded by itself, so the parts need not add up to 100: three equal legs read 33%
  // each. The check on the total keeps an empty or all-zero position from dividing by zero.
  const percent = ({ shares }: VenueLeg) => (total > 0 ? Math.round((shares / total) * 100) : 0);
  // The bar says nothing to a screen reader by its colours, so it is announced as one image with
  // this text, such as a venue's name and "75%" for 15 of 20 shares.
  const spoken = legs.map((leg) => `${venueName(leg.venue)} ${percent(leg)}%`).join(', ');
  // Legs are keyed by venue and outcome together, so one venue may have several. Sold rows are
  // keyed by venue alone and need one entry per venue. Their dividers count on from the legs, so
  // the very first row, whichever list it comes from, has no line above it.
  return (
    <View style={styles.block}>
      <View accessible accessibilityRole="image" accessibilityLabel={spoken} style={styles.bar}>
        {legs.map(({ venue, venueMarketOutcomeId, shares }, place) => (
          <View
            key={`${venue}:${venueMarketOutcomeId}`}
            style={[
              {
                flexGrow: shares,
                backgroundColor: venueLook(venue)?.holdingColor ?? colors.textLow,
              },
              styles.part,
              place > 0 && styles.gap,
            ]}
          />
        ))}
      </View>
      <View>
        {legs.map(({ venue, venueMarketOutcomeId, shares, entryPrice, valueUsd }, place) => (
          <View
            key={`${venue}:${venueMarketOutcomeId}`}
            style={[styles.row, place > 0 && styles.rule]}
          >
            <VenueIcons venues={[venue]} style={styles.icon} />
            <Text numberOfLines={1} style={styles.name}>
              {venueName(venue)}
            </Text>
            <Text style={styles.shares}>
              {formatShares(shares)} sh{isFigure(entryPrice) ? ` · ${entryText(entryPrice)}` : ''}
            </Text>
            {isFigure(valueUsd) ? (
              <Text style={styles.value}>≈ {displayMoney(valueUsd)}</Text>
            ) : null}
          </View>
        ))}
        {sold.map(({ venue, soldAt, paidOut }, place) => (
          <View key={venue} style={[styles.row, legs.length + place > 0 && styles.rule]}>
            <VenueIcons venues={[venue]} style={[styles.icon, styles.dim]} />
            <Text numberOfLines={1} style={[styles.name, styles.soldName]}>
              {venueName(venue)}
            </Text>
            <Text style={styles.shares}>{paidOut ? 'Paid out' : soldText(soldAt)}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * With a `flexBasis` of 0, the growth factor alone sets a segment's width, so 30 and 10 shares
 * take three quarters and one quarter of the bar. The white gap is a border on the left of a
 * segment.
 */
const styles = StyleSheet.create({
  block: { gap: 4 },
  bar: {
    height: 8,
    borderRadius: 4,
    flexDirection: 'row',
    overflow: 'hidden',
    backgroundColor: colors.slate200,
  },
  part: { flexBasis: 0, height: 8 },
  gap: { borderLeftWidth: 2, borderLeftColor: colors.white },
  row: {
    minHeight: 36,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    columnGap: 8,
  },
  rule: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.borderMid },
  icon: { marginTop: 0 },
  dim: { opacity: 0.45 },
  name: { flexGrow: 1, flexShrink: 1, ...textStyles.captionStrong, color: colors.textHigh },
  soldName: { color: colors.textLow },
  shares: { ...textStyles.footnote, fontVariant: ['tabular-nums'], color: colors.textMid },
  // Where it doesn't fit beside the others, it stands below them.
  value: {
    marginLeft: 'auto',
    ...textStyles.captionStrong,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
});

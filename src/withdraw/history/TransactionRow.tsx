/*
 * Draws one transaction as a row that unfolds: title and date on the left, amount and status badge
 * on the right, details below when open. It holds no state of its own. The parent says whether it
 * is open and where it stands in its month, and a press hands the id back up. Rows of a month join
 * into one card through their borders and corners.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { dateText } from '../../lib/dateText';
import type { HistoryTone, WalletHistoryItem } from '../../money/history/item';
import { FitText } from '../../ui/FitText';
import { Icon, type Picture } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, textStyles } from '../../ui/theme';
import { walletHistoryAssets } from './categories';
import { TransactionDetails } from './TransactionDetails';

type Props = {
  item: WalletHistoryItem;
  /**
   * Closing removes the details altogether, and their feedback text with them.
   */
  open: boolean;
  /** The first and last of a month round off their card. */
  first: boolean;
  /**
   * The last row closes the card; the others draw a dividing line instead.
   */
  last: boolean;
  /**
   * Takes the id so that one function can serve all rows; a new one per row would defeat the memo
   * below.
   */
  onToggle: (id: string) => void;
};

/**
 * The ink colours both the icon and the status text. Neutral has no icon, and the badge then shows
 * its text alone.
 */
const BADGES: Record<HistoryTone, { icon?: Picture; fill: string; ink: string }> = {
  success: { icon: walletHistoryAssets.check, fill: '#e8f8ed', ink: colors.greenDark },
  pending: { icon: walletHistoryAssets.clock, fill: '#fff2d8', ink: '#915700' },
  danger: { icon: walletHistoryAssets.failed, fill: '#ffeaed', ink: '#c52336' },
  neutral: { fill: colors.neutral, ink: colors.textMid },
};

/**
 * Drawn again only when a prop changes. If a press moves the open row from one to another, those
 * two change and the rest are skipped, as long as item and onToggle stay the same objects.
 */
export const TransactionRow = memo(function TransactionRow({
  item,
  open,
  first,
  last,
  onToggle,
}: Props) {
  const { id, title, amount, at, status, tone } = item;
  const date = dateText(at, 'Mar 4, 2026, 3:05 PM');
  const badge = BADGES[tone];
  // A month with a single row gets both the first and the last style, and so is round at all four
  // corners. Income is told by the text of the amount: a leading plus turns it green.
  return (
    <View style={[styles.row, first && styles.first, last ? styles.last : styles.divided]}>
      <InteractionPressable
        testID={`transaction-${id}`}
        accessibilityRole="button"
        accessibilityLabel={[title, amount, status, date].join(', ')}
        accessibilityHint={open ? 'Collapse transaction details' : 'Expand transaction details'}
        accessibilityState={{ expanded: open }}
        onPress={() => onToggle(id)}
        style={styles.head}
      >
        <View style={styles.texts}>
          <Text numberOfLines={2} style={styles.title}>
            {title}
          </Text>
          <Text style={styles.date}>{date}</Text>
        </View>
        <View style={styles.figures}>
          <FitText
            minimumFontScale={0.5}
            style={[styles.amount, amount.startsWith('+') && styles.incoming]}
          >
            {amount}
          </FitText>
          <View style={[styles.badge, { backgroundColor: badge.fill }]}>
            {badge.icon ? <Icon source={badge.icon} size={11} color={badge.ink} /> : null}
            <Text style={[styles.status, { color: badge.ink }]}>{status}</Text>
          </View>
        </View>
        <View style={open ? styles.up : styles.down}>
          <Icon source={walletHistoryAssets.right} size={16} color={colors.textLow} />
        </View>
      </InteractionPressable>
      {open ? <TransactionDetails item={item} /> : null}
    </View>
  );
});

/**
 * One radius for top and bottom, so that the first and last row make an even card.
 */
const RADIUS = 24;

/**
 * The figures take at most 46% of the width, so a long amount shrinks instead of pushing out the
 * title. The arrow icon points right by itself: turned by 90 degrees it points down on a closed
 * row, by -90 up on an open one.
 */
const styles = StyleSheet.create({
  row: {
    marginHorizontal: 16,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderColor: colors.borderLow,
    backgroundColor: colors.white,
  },
  first: { borderTopWidth: 1, borderTopLeftRadius: RADIUS, borderTopRightRadius: RADIUS },
  last: { borderBottomWidth: 1, borderBottomLeftRadius: RADIUS, borderBottomRightRadius: RADIUS },
  divided: { borderBottomWidth: 1 },
  head: {
    minHeight: 72,
    paddingHorizontal: 16,
    paddingVertical: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  texts: { flex: 1, minWidth: 0, gap: 4 },
  title: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  date: { ...textStyles.footnote, color: colors.textMid },
  figures: { maxWidth: '46%', alignItems: 'flex-end', gap: 4 },
  amount: {
    ...textStyles.bodyStrong,
    maxWidth: '100%',
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
  incoming: { color: colors.greenDark },
  badge: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
  },
  status: { ...textStyles.badge },
  up: { transform: [{ rotate: '-90deg' }] },
  down: { transform: [{ rotate: '90deg' }] },
});

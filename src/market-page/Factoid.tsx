/*
 * Lays out one labelled fact as a row: icon and label at the left, an optional badge and the value
 * at the right. The tone colours the value alone, while the badge takes its colours from its side.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type Picture } from '../ui/Icon';
import { murnAssets } from '../ui/murnAssets';
import { colors, fonts, textStyles } from '../ui/theme';

/**
 * An empty value is allowed and draws no text, so that a badge can stand alone as the answer.
 */
type Props = {
  label: string;
  value: string;
  icon?: Picture;
  badge?: { side: string; label: string };
  tone?: keyof typeof TONES;
};

const TONES = {
  up: colors.success,
  down: colors.red600,
  flat: colors.textMid,
  plain: colors.textHigh,
};

/** One fact about a market or a position: what it is on the left, its value on the right. */
export function Factoid({
  label,
  value,
  icon = murnAssets.mIconGeneric,
  badge,
  tone = 'flat',
}: Props) {
  // Only lower-case "no" turns the badge red; every other side keeps the green base style.
  const isNo = badge?.side === 'no';
  return (
    <View style={styles.row}>
      <View style={styles.part}>
        <Icon source={icon} size={16} color={colors.textMid} />
        <Text style={styles.text}>{label}</Text>
      </View>
      <View style={[styles.part, styles.value]}>
        {badge ? (
          <View style={[styles.badge, isNo && styles.noBadge]}>
            <Text numberOfLines={1} style={[styles.badgeLabel, isNo && styles.noLabel]}>
              {badge.label}
            </Text>
          </View>
        ) : null}
        {value ? (
          <Text
            numberOfLines={1}
            // A figure is never cut to make room for a long badge.
            style={[styles.text, badge ? styles.figure : styles.value, { color: TONES[tone] }]}
          >
            {value}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

/**
 * The shrink factors decide what gives way in a narrow row. Without a badge the value shrinks and
 * is cut to one line; with one, the badge shrinks (1) and the figure doesn't (0).
 */
const styles = StyleSheet.create({
  row: {
    alignSelf: 'stretch',
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  part: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  value: { flexShrink: 1 },
  figure: { flexShrink: 0 },
  text: { ...textStyles.button, fontFamily: fonts.regular, color: colors.textMid },
  badge: {
    flexShrink: 1,
    minHeight: 24,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 8,
    backgroundColor: colors.buyYesBg,
  },
  noBadge: { backgroundColor: colors.buyNoBg },
  badgeLabel: { ...textStyles.button, color: colors.green700 },
  noLabel: { color: colors.red600 },
});

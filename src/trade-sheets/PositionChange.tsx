/*
 * Sets two cards side by side with the shares, average price and invested sum of a position before
 * and after a trade. The figures are shown as they come; nothing is computed or compared here.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { PositionFigures } from '../trading/positionUpdate';
import { FitText } from '../ui/FitText';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';

type Props = { before: PositionFigures; after: PositionFigures };

/** A position on either side of a trade that added to it. */
export const PositionChange = ({ before, after }: Props) => (
  <View style={styles.cards}>
    <Card title="Before" figures={before} />
    <Card title="After" figures={after} grown />
  </View>
);

/**
 * The caller's word that this is the larger side: it tints the card and turns two of its values
 * green.
 */
type CardProps = { title: string; figures: PositionFigures; grown?: boolean };

function Card({ title, figures, grown = false }: CardProps) {
  const { shares, avgPrice, invested } = figures;
  // The average price is never green: buying more can move it either way, so a change in it is no
  // growth.
  const stats = [
    { label: 'Shares', value: shares, up: grown },
    { label: 'Avg price', value: avgPrice, up: false },
    { label: 'Invested', value: invested, up: grown },
  ];
  // Made one element for screen readers, which hear a whole sentence per card instead of six
  // separate texts.
  return (
    <View
      accessible
      accessibilityLabel={`${title}: ${shares} shares, average price ${avgPrice}, ${invested} invested`}
      style={[styles.card, grown && styles.grown]}
    >
      <Text style={styles.title}>{title}</Text>
      {stats.map(({ label, value, up }) => (
        <View key={label}>
          <Text style={styles.label}>{label}</Text>
          <FitText style={[styles.value, up && styles.up]}>{value}</FitText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { flexDirection: 'row', gap: 12 },
  card: {
    ...CARD_SURFACE,
    flex: 1,
    gap: 12,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  grown: { backgroundColor: '#f0fdf4' },
  title: { ...textStyles.label, color: colors.textMid },
  label: { ...textStyles.footnote, color: colors.textMid },
  value: { ...textStyles.heading, color: colors.textHigh },
  up: { color: colors.greenText },
});

/*
 * Lays out stat cards in a row, sharing the width evenly and wrapping when they would become too
 * narrow for their labels. The minimum width follows the system's text size, so larger text leads
 * to fewer cards on a line.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { FitText } from '../ui/FitText';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import type { StatCard } from './statFigures';

const PADDING = 12;
/** Of a label, at the usual text size: a card is never too narrow for it. */
const LONGEST_WORD = 66;

/**
 * The label is also the React key, so two cards in one list must not share it.
 */
export function StatCards({ cards }: { cards: readonly StatCard[] }) {
  const { fontScale } = useWindowDimensions();
  // The word grows with the text size but the padding doesn't: 24 + 66 = 90 at a scale of 1, and
  // 24 + 99 = 123 at 1.5.
  const minWidth = 2 * PADDING + LONGEST_WORD * fontScale;
  return (
    <View style={styles.row}>
      {cards.map(({ label, value, detail, isGain }) => (
        <View key={label} accessible style={[styles.card, { minWidth }]}>
          <FitText minimumFontScale={0.6} style={[styles.value, isGain && styles.gain]}>
            {value}
          </FitText>
          <Text style={styles.label}>{label}</Text>
          <Text style={styles.detail}>{detail}</Text>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  card: {
    ...CARD_SURFACE,
    flex: 1,
    padding: PADDING,
    gap: 2,
    borderRadius: 20,
    backgroundColor: colors.white,
  },
  value: { ...textStyles.heading, fontVariant: ['tabular-nums'], color: colors.textHigh },
  gain: { color: colors.greenText },
  label: { ...textStyles.captionStrong, color: colors.textHigh },
  detail: { marginTop: 2, ...textStyles.tiny, color: colors.textMid },
});

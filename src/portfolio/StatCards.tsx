import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '../ui/FitText';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import type { StatCard } from './statCards';

export function StatCards({ cards }: { cards: readonly StatCard[] }) {
  return (
    <View style={styles.row}>
      {cards.map(({ label, value, detail, isGain }) => (
        <View key={label} accessible style={styles.card}>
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
  row: { flexDirection: 'row', gap: 8 },
  card: {
    ...CARD_SURFACE,
    flex: 1,
    padding: 12,
    gap: 2,
    borderRadius: 20,
    backgroundColor: colors.white,
  },
  value: { ...textStyles.heading, fontVariant: ['tabular-nums'], color: colors.textHigh },
  gain: { color: colors.greenText },
  label: { ...textStyles.captionStrong, color: colors.textHigh },
  detail: { marginTop: 2, ...textStyles.tiny, color: colors.textMid },
});

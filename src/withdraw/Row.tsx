/*
 * Lays out one line of a card, with a muted label on the left and a selectable single-line value
 * on the right.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../ui/theme';

type Props = { label: string; value: string; divided?: boolean };

export function Row({ label, value, divided = false }: Props) {
  return (
    <View style={[styles.row, divided && styles.divided]}>
      <Text style={styles.label}>{label}</Text>
      <Text selectable numberOfLines={1} style={styles.value}>
        {value}
      </Text>
    </View>
  );
}

/**
 * Only the value may shrink, so a long one is cut short instead of pushing the label out. The
 * divider is a top border: left off the first row, it draws no line along the upper edge of a
 * stack.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 16,
  },
  divided: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  label: { ...textStyles.bodySmall, color: colors.textMid },
  value: {
    ...textStyles.bodyStrong,
    flexShrink: 1,
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
});

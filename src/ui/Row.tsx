/*
 * Draws one label and value pair, with the value selectable and an optional line along the top
 * edge.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from './theme';

type Props = { label: string; value: string; divided?: boolean };

/** An amount is never cut: where it doesn't fit beside its label it has the next line. */
export function Row({ label, value, divided = false }: Props) {
  return (
    <View style={[styles.row, divided && styles.divided]}>
      <Text style={styles.label}>{label}</Text>
      <Text selectable style={styles.value}>
        {value}
      </Text>
    </View>
  );
}

/**
 * The automatic left margin takes up the free space, so the value keeps to the right edge both
 * beside its label and alone on a wrapped line. Tabular figures make digits equally wide, so they
 * line up from row to row.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 48,
    paddingVertical: 10,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    columnGap: 16,
  },
  divided: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  label: { ...textStyles.bodySmall, color: colors.textMid },
  value: {
    ...textStyles.bodyStrong,
    marginLeft: 'auto',
    textAlign: 'right',
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
});

/*
 * Draws a short label in a small pill that can't be pressed.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from './theme';

export function Chip({ label }: { label: string }) {
  return (
    <View style={styles.chip}>
      <Text style={styles.label}>{label}</Text>
    </View>
  );
}

/**
 * Without `flex-start` a column parent would stretch the pill to its full width.
 */
const styles = StyleSheet.create({
  chip: {
    alignSelf: 'flex-start',
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 999,
    backgroundColor: colors.neutralLow,
  },
  label: {
    ...textStyles.micro,
    color: colors.slate600,
  },
});

/*
 * Shows a short status text in a filled pill, sized by its text and centred across its parent's
 * cross axis.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../../ui/theme';

export function MarketStatusBadge({ label }: { label: string }) {
  return (
    <View style={styles.pill}>
      <Text style={styles.label}>{label}</Text>
    </View>
  );
}

/**
 * The radius far exceeds half the height, so the ends stay round when larger text makes the pill
 * taller.
 */
const styles = StyleSheet.create({
  pill: {
    alignSelf: 'center',
    minHeight: 20,
    justifyContent: 'center',
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 999,
    backgroundColor: colors.primary,
  },
  label: { ...textStyles.badge, color: colors.white },
});

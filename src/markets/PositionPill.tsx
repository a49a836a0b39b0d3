/*
 * Draws a label on a rounded background in the colour that the caller passes. The pill is as wide
 * as its text, up to its parent's width, where the label is cut to one line.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../ui/theme';

/** The position that its author held while writing. */
export function PositionPill({ label, fill }: { label: string; fill: string }) {
  return (
    <View style={[styles.pill, { backgroundColor: fill }]}>
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderRadius: 999,
  },
  label: {
    ...textStyles.bodySmallStrong,
    color: colors.onSuccess,
  },
});

import { StyleSheet, Text, View } from 'react-native';
import { Image } from '../ui/Image';
import { colors, textStyles } from '../ui/theme';
import { rankBadgeForLabel } from './rankBadges';

/** A person's rank beside their name: its badge, or the label itself when it is no rank of ours. */
export function RankChip({ label }: { label: string }) {
  const badge = rankBadgeForLabel(label);
  if (badge !== null) {
    return (
      <Image
        source={badge}
        contentFit="contain"
        style={styles.badge}
        accessible
        accessibilityLabel={`${label} rank`}
      />
    );
  }
  return (
    <View style={styles.chip}>
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  // Overhangs the row, so that the badge reads well without making the row taller.
  badge: { width: 28, height: 28, marginVertical: -6, marginHorizontal: -4 },
  chip: {
    minHeight: 20,
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRadius: 999,
    backgroundColor: colors.sky100,
  },
  label: {
    ...textStyles.badge,
    color: colors.sky700,
  },
});

/*
 * Lays out label and value pairs side by side, wrapping onto further lines when they don't fit.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { GuildStatItem } from '../people/guilds/guildFigures';
import { colors, textStyles } from '../ui/theme';

/**
 * The label serves as the key, so no two stats in one list may share it.
 */
export const GuildStatRow = ({ stats }: { stats: readonly GuildStatItem[] }) => (
  <View style={styles.row}>
    {stats.map(({ label, value }) => (
      <View key={label} style={styles.item}>
        <Text style={styles.label}>{label}</Text>
        <Text style={styles.value}>{value}</Text>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 4 },
  item: { flexDirection: 'row', gap: 4 },
  label: { ...textStyles.caption, color: colors.textMid },
  value: { ...textStyles.captionStrong, color: colors.textHigh },
});

/*
 * Lays out labelled figures in one row of equal columns, falling back on a fixed sample when none
 * are given.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { colors, textStyles } from '../../ui/theme';
import type { GuildStatItem } from './guildFigures';

/** A sample, for where no guild is chosen. */
export const GUILD_STATS: readonly GuildStatItem[] = [
  { label: 'Winrate', value: '56.82%' },
  { label: 'Volume', value: '$272.5k' },
  { label: 'PnL', value: '$12,489' },
];

/**
 * The sample replaces undefined alone; an empty list stays empty and draws a bare row. Labels are
 * the React keys, so they must differ within a list.
 */
type Props = { stats?: readonly GuildStatItem[]; style?: StyleProp<ViewStyle> };

export const GuildStats = ({ stats = GUILD_STATS, style }: Props) => (
  <View style={[styles.row, style]}>
    {stats.map(({ label, value }) => (
      <View key={label} style={styles.item}>
        <Text style={styles.label}>{label}</Text>
        <Text style={styles.value}>{value}</Text>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row' },
  item: { flex: 1, alignItems: 'center' },
  label: { ...textStyles.caption, color: colors.textMid },
  value: { ...textStyles.heading, color: colors.textHigh },
});

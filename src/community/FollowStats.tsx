/*
 * Draws a row of figures with their labels in one card. While loading, a bone takes the place of
 * each figure but the labels stay, so the card keeps its layout when the values come in.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '../ui/FitText';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';

/**
 * The label is also the React key, so labels within one card have to differ.
 */
export type FollowStatsItem = { value: string; label: string; green?: boolean };

type Props = { stats: readonly FollowStatsItem[]; loading?: boolean };

export function FollowStats({ stats, loading = false }: Props) {
  return (
    <View style={styles.card}>
      {stats.map(({ value, label, green }, at) => {
        // Tested before the first place, so a single figure takes the last style and grows over
        // the full width.
        const isLast = at === stats.length - 1;
        // The bone for the third figure is 52 wide instead of 36.
        return (
          <View key={label} style={isLast ? styles.last : at === 0 ? styles.first : styles.next}>
            {loading ? (
              <SkeletonGroup fill={false}>
                <Bone width={at === 2 ? 52 : 36} height={22} radius={8} style={styles.bone} />
              </SkeletonGroup>
            ) : (
              <Text style={[styles.value, green && styles.green]}>{value}</Text>
            )}
            <FitText style={styles.label}>{label}</FitText>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    borderRadius: 20,
    flexDirection: 'row',
    backgroundColor: colors.white,
  },
  // On a narrow phone the last label keeps its room.
  first: { width: 112, flexShrink: 1 },
  next: { width: 113, flexShrink: 1 },
  last: { flexGrow: 1 },
  value: { ...textStyles.title, fontVariant: ['tabular-nums'], color: colors.textHigh },
  green: { color: colors.green },
  bone: { marginVertical: 4 },
  label: { ...textStyles.caption, color: colors.textMid },
});

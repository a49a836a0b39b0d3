/*
 * Draws two grey placeholder cards under a caption while a list is loading. The kind picks one of
 * two card shapes, and each shape scales its bars by a length, so that the second card looks
 * shorter than the first.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';

type Props = { kind: 'position' | 'allocation'; caption: string };

export function LoadingCards({ kind, caption }: Props) {
  // Decides both the shape and the space between cards, 12 for positions and 10 for allocations.
  const isPosition = kind === 'position';
  return (
    <View style={styles.block}>
      <Text style={styles.caption}>{caption}</Text>
      <SkeletonGroup fill={false} contentStyle={{ gap: isPosition ? 12 : 10 }}>
        {[1, 0.7].map((length) =>
          isPosition ? (
            <PositionBones key={length} length={length} />
          ) : (
            <AllocationBones key={length} length={length} />
          ),
        )}
      </SkeletonGroup>
    </View>
  );
}

/**
 * The picture and the card repeat the sizes in PositionCard: 64 square, radius 16, padding 16. At
 * length 0.7 the title bars shrink from 90% and 60% to 63% and 42%.
 */
const PositionBones = ({ length }: { length: number }) => (
  <View style={styles.card}>
    <View style={styles.head}>
      <Bone width={64} height={64} radius={16} />
      <View style={styles.texts}>
        <Bone width={72} height={10} />
        <Bone width={`${90 * length}%`} height={14} />
        <Bone width={`${60 * length}%`} height={14} />
        <Bone width={96 * length} height={20} />
      </View>
    </View>
    <View style={styles.body}>
      <Bone width={120 * length} height={16} />
      <Bone width={80 * length} height={16} />
    </View>
  </View>
);

/**
 * The two text bars shrink with the length, 168 becoming 117.6 at 0.7, while the bar below them
 * spans the card in both.
 */
const AllocationBones = ({ length }: { length: number }) => (
  <View style={styles.card}>
    <Bone width={128 * length} height={16} />
    <Bone width={168 * length} height={12} />
    <Bone width="100%" height={8} soft />
  </View>
);

const styles = StyleSheet.create({
  block: { gap: 12 },
  caption: { ...textStyles.caption, color: colors.textMid },
  card: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 12,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  head: { flexDirection: 'row', gap: 12 },
  texts: { flex: 1, gap: 8 },
  body: { flexDirection: 'row', justifyContent: 'space-between' },
});

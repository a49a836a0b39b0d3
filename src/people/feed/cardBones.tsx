/*
 * Draws the resting shapes that stand in for a person's head and for a market box. Both set a
 * fixed picture beside the same `texts` column, which takes whatever width is left.
 */
import { StyleSheet, View } from 'react-native';
import { Bone } from '../../ui/Skeleton';
import { colors } from '../../ui/theme';

/** Stands for a person and the line under the name. */
export function HeadBones({ avatar, line }: { avatar: number; line: number }) {
  // Half the avatar's size as the radius makes a circle: 40 gives 20.
  return (
    <View style={styles.head}>
      <Bone width={avatar} height={avatar} radius={avatar / 2} />
      <View style={styles.texts}>
        <View style={styles.spread}>
          <Bone width={96} height={14} />
          <Bone width={36} height={10} />
        </View>
        <Bone width={line} height={10} />
      </View>
    </View>
  );
}

/**
 * The percentages count from the `texts` column, not from the whole box, so its `flex: 1` has to
 * stay.
 */
export function MarketBones() {
  return (
    <View style={styles.market}>
      <Bone width={40} height={40} radius={10} />
      <View style={styles.texts}>
        <Bone width="80%" height={12} />
        <Bone width="45%" height={10} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1, gap: 8 },
  spread: { flexDirection: 'row', justifyContent: 'space-between' },
  market: {
    padding: 14,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: colors.borderLow,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
});

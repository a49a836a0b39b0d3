/*
 * Draws how far the viewer has come: bars before the current one are full, later ones empty, and
 * the current one follows the animated `progress`.
 */
import { Animated, StyleSheet, View } from 'react-native';
import { colors } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { useReduceMotion } from '../../ui/useReduceMotion';

type Props = { count: number; current: number; progress: Animated.Value };

/** One bar for each of the author's stories. */
export function StoryProgress({ count, current, progress }: Props) {
  // Unless reduced motion is known to be off, the current bar is full from the start.
  const isMoving = useReduceMotion() === false;
  return (
    <View {...unspoken} style={styles.bars}>
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place.
        <View key={index} style={styles.bar}>
          {index <= current ? (
            <Animated.View
              style={[
                styles.done,
                index === current && isMoving && { transform: [{ scaleX: progress }] },
              ]}
            />
          ) : null}
        </View>
      ))}
    </View>
  );
}

/**
 * `done` scales from its left edge, so a progress of 0.25 fills the left quarter; from the default
 * centre it would grow both ways.
 */
const styles = StyleSheet.create({
  bars: { flexDirection: 'row', gap: 4 },
  bar: {
    flex: 1,
    height: 3,
    borderRadius: 2,
    overflow: 'hidden',
    backgroundColor: colors.alphaWhite38,
  },
  done: { flex: 1, backgroundColor: colors.white, transformOrigin: 'left' },
});

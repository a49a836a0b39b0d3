/*
 * Draws progress as a filled track and announces it as a percentage.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { BONUS_GREEN } from '../../people/guildBonus/bonusArt';
import { colors } from '../../ui/theme';

/**
 * `value` is a fraction: 0.5 fills 50% and is announced as 50. At 0 the fill is still 3% wide, but
 * 0 is announced; above 1 the fill stops at 100%.
 */
type Props = { value: number; color?: string; style?: StyleProp<ViewStyle> };

/** Shows a stub even where nothing is done yet. */
export const BonusBar = ({ value, color = BONUS_GREEN, style }: Props) => (
  <View
    accessible
    accessibilityRole="progressbar"
    accessibilityValue={{ min: 0, max: 100, now: Math.round(100 * value) }}
    style={[styles.track, style]}
  >
    <View
      style={[
        styles.done,
        { width: `${Math.min(100, Math.max(3, 100 * value))}%`, backgroundColor: color },
      ]}
    />
  </View>
);

/**
 * `overflow` clips the fill to the track's rounded ends.
 */
const styles = StyleSheet.create({
  track: {
    alignSelf: 'stretch',
    height: 6,
    borderRadius: 3,
    overflow: 'hidden',
    backgroundColor: colors.slate200,
  },
  done: { height: 6, borderRadius: 3 },
});

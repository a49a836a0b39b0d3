/*
 * Draws a small round plus button that follows a person; it keeps no state, so the caller takes it
 * away by no longer drawing it.
 */
import { StyleSheet } from 'react-native';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { colors } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';

type Props = { name: string; onPress: () => void };

/** Follows the person whose name it stands beside. */
export function FollowPlus({ name, onPress }: Props) {
  // The disc is 20 wide, and the slop of 12 on each side brings the touch area to 44.
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={`Follow ${name}`}
      hitSlop={12}
      onPress={withHaptic(onPress)}
      style={styles.disc}
    >
      <Icon source={murnAssets.iconPlus} size={9} color={colors.white} />
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  disc: {
    width: 20,
    height: 20,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
});

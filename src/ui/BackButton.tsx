/*
 * Draws the back arrow as a small button with a haptic, and leaves the going back to its caller.
 */
import { StyleSheet } from 'react-native';
import { Icon } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { withHaptic } from './withHaptic';

/**
 * `hitSlop` widens the touch area beyond the 24-point box on each side: 10 makes it 44 by 44.
 */
type Props = { onPress: () => void; hitSlop: number };

export function BackButton({ onPress, hitSlop }: Props) {
  return (
    <InteractionPressable
      accessibilityLabel="Back"
      hitSlop={hitSlop}
      onPress={withHaptic(onPress)}
      style={styles.button}
    >
      <Icon source={murnAssets.mIconBack} size={12} />
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  button: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center' },
});

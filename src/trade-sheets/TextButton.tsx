/*
 * A small underlined text that works as a button. Unlike the footer's buttons, it passes
 * `disabled` on to the pressable itself.
 */
import { StyleSheet, Text } from 'react-native';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

/**
 * `unknown` lets a caller hand over a function that returns something, such as a promise.
 */
type Props = { label: string; onPress: () => unknown; disabled?: boolean };

export const TextButton = ({ label, onPress, disabled = false }: Props) => (
  <InteractionPressable
    accessibilityRole="button"
    disabled={disabled}
    hitSlop={8}
    onPress={withHaptic(onPress)}
    style={styles.button}
  >
    <Text style={[styles.label, disabled && styles.off]}>{label}</Text>
  </InteractionPressable>
);

/**
 * The least height of 28 and a `hitSlop` of 8 above and below give 44 to the touch.
 */
const styles = StyleSheet.create({
  button: { alignSelf: 'flex-start', minHeight: 28, justifyContent: 'center' },
  label: { ...textStyles.captionStrong, textDecorationLine: 'underline', color: colors.textHigh },
  off: { color: colors.textLow },
});

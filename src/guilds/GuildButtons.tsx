/*
 * Draws a row with Cancel and one confirming button of equal width. The row holds no state: the
 * caller decides when either is off and what the second one says, and both handlers are wrapped to
 * give a haptic.
 */
import {
  Animated,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

type Props = {
  onCancel: () => void;
  /**
   * Left out, Cancel stays usable even while the confirming action runs.
   */
  cancelDisabled?: boolean;
  label: string;
  onConfirm: () => void;
  disabled: boolean;
  /**
   * Only announced to screen readers. It doesn't turn the button off, so a caller that wants no
   * second press has to set `disabled` as well.
   */
  busy?: boolean;
  /** Over the usual look of the second button. */
  look?: { button: StyleProp<ViewStyle>; label: StyleProp<TextStyle> };
};

/** An animated opacity isn't lowered for a button that is off. */
const UNDIMMED = { opacity: new Animated.Value(1) };

/** The two ways out of a guild's sheets. */
export function GuildButtons(props: Props) {
  // `look` is laid over the dark style, and the fixed opacity comes last in the list, so it also
  // wins over an opacity given in `look.button`.
  const { onCancel, cancelDisabled, label, onConfirm, disabled, busy = false, look } = props;
  return (
    <View style={styles.row}>
      <InteractionPressable
        accessibilityRole="button"
        disabled={cancelDisabled}
        onPress={withHaptic(onCancel)}
        style={styles.button}
      >
        <Text style={styles.label}>Cancel</Text>
      </InteractionPressable>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityState={{ busy }}
        disabled={disabled}
        onPress={withHaptic(onConfirm)}
        style={[styles.button, styles.dark, look && [look.button, UNDIMMED]]}
      >
        <Text style={[styles.label, styles.onDark, look?.label]}>{label}</Text>
      </InteractionPressable>
    </View>
  );
}

/**
 * `flex: 1` on both buttons splits the width evenly whatever the labels' lengths; the radius is
 * half the minimum height, which rounds the ends fully.
 */
const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row', gap: 8 },
  button: {
    flex: 1,
    minHeight: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  dark: { backgroundColor: colors.primary },
  label: { ...textStyles.subheading, color: colors.textHigh },
  onDark: { color: colors.white },
});

/*
 * Draws a compact rounded button with an optional icon, a label and an optional chevron in one
 * row. The label is also passed on as the `job` of `InteractionPressable`, so a button whose label
 * changes is handed a new job as well. The caller's `style` comes last and overrides both the pill
 * and its dark variant.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FitText } from './FitText';
import { Icon, type Picture } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { colors, textStyles } from './theme';
import { withHaptic } from './withHaptic';

type Props = {
  label: string;
  icon?: Picture;
  /** Says that it leads to another screen. */
  chevron?: boolean;
  onPress?: () => void;
  dark?: boolean;
  /** Read out in place of the label. */
  spoken?: string;
  disabled?: boolean;
  /**
   * Blocks presses just as `disabled` does, and is also reported to screen readers as a busy
   * state.
   */
  busy?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function PillButton({
  label,
  icon,
  chevron = false,
  onPress,
  dark = false,
  spoken = label,
  disabled,
  busy = false,
  style,
}: Props) {
  const ink = dark ? colors.white : colors.textHigh;
  return (
    <InteractionPressable
      job={label}
      accessibilityRole="button"
      accessibilityLabel={spoken}
      disabled={disabled || busy}
      accessibilityState={{ busy }}
      hitSlop={{ top: 6, bottom: 6 }}
      onPress={withHaptic(onPress)}
      style={[styles.pill, dark && styles.dark, style]}
    >
      {icon ? <Icon source={icon} size={16} color={ink} /> : null}
      <FitText style={[styles.label, { color: ink }]}>{label}</FitText>
      {chevron ? <Icon source={murnAssets.mIconChevronRight} size={16} color={ink} /> : null}
    </InteractionPressable>
  );
}

/**
 * The hit slop adds 6 above and below the least height of 32, which gives a touch area at least 44
 * high.
 */
const styles = StyleSheet.create({
  pill: {
    minHeight: 32,
    paddingHorizontal: 12,
    borderRadius: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    backgroundColor: colors.neutral,
  },
  dark: { backgroundColor: colors.black },
  label: {
    flexShrink: 1,
    ...textStyles.button,
  },
});

/*
 * A square button around one icon, with haptics on its press and a touch area larger than its
 * looks. `busy` travels as accessibility state, from which `InteractionPressable` takes the busy
 * look.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Icon, type Picture } from './Icon';
import { InteractionPressable, type InteractionPressableProps } from './InteractionPressable';
import { withHaptic } from './withHaptic';

type Props = {
  icon: Picture;
  onPress?: () => void;
  job?: InteractionPressableProps['job'];
  accessibilityLabel?: string;
  busy?: boolean;
  disabled?: boolean;
  size?: number;
  iconSize?: number;
  hitSlop?: InteractionPressableProps['hitSlop'];
  style?: StyleProp<ViewStyle>;
};

/**
 * The default `hitSlop` fills a button up to this on each side, but is at least 8. A size of 24
 * gets 10 and reaches 44; the usual 32 would need only 6, gets 8 and reaches 48.
 */
const LEAST_TARGET = 44;

export function IconButton({
  icon,
  onPress,
  job,
  accessibilityLabel,
  busy = false,
  disabled,
  size = 32,
  iconSize = 18,
  hitSlop = Math.max(8, Math.ceil((LEAST_TARGET - size) / 2)),
  style,
}: Props) {
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ busy }}
      disabled={disabled}
      hitSlop={hitSlop}
      job={job}
      onPress={withHaptic(onPress)}
      style={[styles.button, { width: size, height: size }, style]}
    >
      <Icon source={icon} size={iconSize} />
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  button: { borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
});

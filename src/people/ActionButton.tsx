/*
 * Draws a pressable icon with an optional count, using the touch margin and the styles it shares
 * with the like button.
 */
import { Text } from 'react-native';
import { Icon, type Picture } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { ACTION_SLOP, actionStyles } from './LikeButton';

/**
 * Without onPress the button keeps its place but is disabled. A count of 0 is shown; only an
 * undefined one leaves the number out.
 */
type Props = { icon: Picture; label: string; count?: number; onPress?: () => void };

/** A small button under a text: a glyph, and how often it was used. */
export function ActionButton({ icon, label, count, onPress }: Props) {
  return (
    <InteractionPressable
      feedback="opacity"
      hitSlop={ACTION_SLOP}
      disabled={!onPress}
      onPress={withHaptic(onPress)}
      accessibilityRole="button"
      accessibilityLabel={label}
      style={actionStyles.button}
    >
      <Icon source={icon} size={16} color={colors.textMid} />
      {count === undefined ? null : <Text style={actionStyles.count}>{count}</Text>}
    </InteractionPressable>
  );
}

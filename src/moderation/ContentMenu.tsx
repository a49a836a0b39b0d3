import { useContext } from 'react';
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import type { ModerationTarget } from '../people/moderationSlot';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { ModerationContext, useModerationState } from './useModeration';

type Props = {
  target?: ModerationTarget;
  style?: StyleProp<ViewStyle>;
  /** For dark backgrounds. */
  light?: boolean;
};

/** Opens the safety options for what somebody else has made. */
export function ContentMenu({ target, style, light = false }: Props) {
  const controller = useContext(ModerationContext);
  const { authorId = '', subjectType } = target ?? {};
  const isOffered = useModerationState(
    controller,
    ({ viewerId, blocked }) =>
      viewerId !== null &&
      viewerId !== authorId &&
      // A guild is more than its owner: it stays in view after a block, and can be reported.
      (subjectType === 'group' || !blocked.includes(authorId)),
  );
  if (!target || !controller || !isOffered) return null;
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={`Safety options for ${target.label}`}
      feedback="opacity"
      hitSlop={8}
      // A record of its own, as the same thing may still be open on another screen.
      onPress={withHaptic(() => controller.open({ ...target }))}
      style={[styles.button, style]}
    >
      <Text allowFontScaling={false} style={[styles.dots, light && styles.light]}>
        •••
      </Text>
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  button: { minWidth: 32, minHeight: 32, alignItems: 'center', justifyContent: 'center' },
  dots: { ...textStyles.badge, letterSpacing: 1, color: colors.textMid },
  light: { color: colors.white },
});

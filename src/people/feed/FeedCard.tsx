import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { CARD_SURFACE, colors } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';

export const feedCard = {
  alignSelf: 'stretch',
  borderRadius: 24,
  backgroundColor: colors.white,
  overflow: 'hidden',
  ...CARD_SURFACE,
} as const;

type Props = {
  /** A press anywhere beside the card's own buttons. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

export function FeedCard({ onPress, style, children }: Props) {
  if (!onPress) return <View style={[feedCard, style]}>{children}</View>;
  return (
    <InteractionPressable
      // Its own buttons are what a screen reader and a keyboard find, one by one.
      accessible={false}
      accessibilityRole="none"
      tabIndex={-1}
      feedback="opacity"
      onPress={withHaptic(onPress)}
      style={[feedCard, style]}
    >
      {children}
    </InteractionPressable>
  );
}

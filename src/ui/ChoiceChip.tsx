/*
 * Draws a pill that stands for one choice. It holds no selection itself: the caller passes
 * `selected`, and a press gives a haptic and then calls `onPress`, also when the chip is selected
 * already.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from './InteractionPressable';
import { colors, textStyles } from './theme';

type Props = {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  selected?: boolean;
  icon?: ReactNode;
};

/** One of a few things to choose from. */
export function ChoiceChip({ label, onPress, disabled = false, selected = false, icon }: Props) {
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected, disabled }}
      disabled={disabled}
      hitSlop={4}
      onPress={() => {
        haptics.selection();
        onPress();
      }}
      style={[styles.chip, selected && styles.chosen]}
    >
      {icon}
      <Text style={styles.label}>{label}</Text>
    </InteractionPressable>
  );
}

/**
 * The border keeps its width and changes only its colour, so choosing a chip doesn't move its
 * neighbours. A height of 40 and a `hitSlop` of 4 on each side give 48 to touch.
 */
const styles = StyleSheet.create({
  chip: {
    minWidth: 64,
    minHeight: 40,
    paddingHorizontal: 14,
    borderRadius: 20,
    borderWidth: 1.5,
    borderColor: 'transparent',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    backgroundColor: colors.neutral,
  },
  chosen: { borderColor: colors.primary, backgroundColor: colors.white },
  label: { ...textStyles.button, color: colors.textHigh },
});

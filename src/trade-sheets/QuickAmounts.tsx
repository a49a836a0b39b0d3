/*
 * Shows a row of chips for picking a ready-made amount, with an optional text at the end. A chip
 * hands its own text to onPick, and what that means is left to the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';

type Props = {
  /**
   * Each text serves as key, label and picked value at once, so it must not occur twice.
   */
  options: readonly string[];
  onPick: (option: string) => void;
  /**
   * Matched by the exact text: "50 %" here would not disable an option "50%".
   */
  disabledOptions?: readonly string[];
  /**
   * Without it nothing stands at the end, even if staleLabel is set.
   */
  trailing?: string;
  /** Read out in place of `trailing`, which it also dims. */
  staleLabel?: string | null;
};

export function QuickAmounts({
  options,
  onPick,
  disabledOptions = [],
  trailing,
  staleLabel,
}: Props) {
  return (
    <View style={styles.row}>
      <View style={styles.options}>
        {options.map((option) => {
          // A disabled chip stays in its place at half opacity, so the others don't move when it
          // changes.
          const disabled = disabledOptions.includes(option);
          return (
            <InteractionPressable
              key={option}
              accessibilityRole="button"
              accessibilityLabel={option}
              disabled={disabled}
              hitSlop={6}
              onPress={() => {
                haptics.selection();
                onPick(option);
              }}
              style={[styles.chip, disabled && styles.disabled]}
            >
              <Text style={styles.option}>{option}</Text>
            </InteractionPressable>
          );
        })}
      </View>
      {trailing ? (
        <Text
          accessibilityLabel={staleLabel ?? trailing}
          style={[styles.trailing, staleLabel ? styles.stale : null]}
        >
          {trailing}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * Both the row and the chips may wrap, so on a narrow screen or with large type the trailing text
 * moves to a line of its own.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
  },
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minWidth: 52,
    minHeight: 32,
    paddingHorizontal: 12,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  disabled: { opacity: 0.5 },
  option: { ...textStyles.button, color: colors.textHigh },
  trailing: { ...textStyles.captionStrong, color: colors.textMid },
  stale: { color: colors.textLow },
});

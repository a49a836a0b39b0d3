/*
 * Draws a sheet's title with a close button at its right. The title takes the free width, so a
 * long one wraps and doesn't push the button out.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

type Props = { title: string; onClose: () => void };

/**
 * `memo` skips a render only while `title` and `onClose` are both unchanged; a caller that makes a
 * new `onClose` on each render gets no gain from it.
 */
export const SheetHeading = memo(function SheetHeading({ title, onClose }: Props) {
  // The arrow function keeps the press event from reaching `onClose`. The button is 32 wide and
  // high, and a `hitSlop` of 10 on each side makes that 52 to the touch.
  return (
    <View style={styles.row}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel="Close"
        hitSlop={10}
        onPress={withHaptic(() => onClose())}
        style={styles.close}
      >
        <Icon source={murnAssets.trClose} size={12} color={colors.textMid} />
      </InteractionPressable>
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { ...textStyles.hero, flex: 1, color: colors.textHigh },
  close: {
    width: 32,
    height: 32,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
});

/*
 * Draws a pressable row and leaves the folding to its owner: open comes in, onToggle asks for the
 * change, and both the chevron and the accessibility state follow open. The chevron is turned a
 * quarter clockwise when closed and a quarter back when open, so it points down, then up.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';

type Props = { label: string; open: boolean; onToggle: () => void; children?: ReactNode };

/** The row that folds a part of a sheet out and away. */
export const FoldToggle = ({ label, open, onToggle, children }: Props) => (
  <InteractionPressable
    accessibilityRole="button"
    accessibilityLabel={label}
    accessibilityState={{ expanded: open }}
    onPress={withHaptic(onToggle)}
    style={styles.row}
  >
    <Text style={styles.label}>{label}</Text>
    <View style={styles.end}>
      {children}
      <View style={{ transform: [{ rotate: open ? '-90deg' : '90deg' }] }}>
        <Icon source={murnAssets.mIconChevronRight} size={16} color={colors.textMid} />
      </View>
    </View>
  </InteractionPressable>
);

/**
 * The minimum height keeps the row easy to hit. Only the end group may shrink, so wide children
 * give way before the label does.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  label: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  end: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
});

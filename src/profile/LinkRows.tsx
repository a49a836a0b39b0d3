/*
 * Draws the given rows as one card of pressable lines, each with a chevron at its end. Every row
 * brings its own handler, so the component holds no state and knows nothing about where a press
 * leads.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DimPressable } from '../ui/DimPressable';
import { Icon, type Picture } from '../ui/Icon';
import { murnAssets } from '../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

export type LinkRow = {
  /**
   * Also the React key and the spoken label, so it has to be unique within a list. A row whose
   * label changes is mounted anew.
   */
  label: string;
  icon?: Picture;
  text?: string;
  danger?: boolean;
  /**
   * Blocks presses and is announced as busy, while the row keeps its place and its look.
   */
  busy?: boolean;
  onPress: () => void;
};

/** Ways to other places, one under the other. */
export function LinkRows({ rows }: { rows: readonly LinkRow[] }) {
  // The dividing line belongs to the top of each row after the first, so three rows show two lines
  // and a single row shows none.
  return (
    <View style={styles.card}>
      {rows.map(({ label, icon, text, danger = false, busy = false, onPress }, place) => (
        <DimPressable
          key={label}
          accessibilityRole="button"
          accessibilityLabel={label}
          accessibilityState={{ busy }}
          disabled={busy}
          pressedOpacity={0.6}
          onPress={withHaptic(onPress)}
          style={[styles.row, place > 0 && styles.ruled]}
        >
          {icon ? <Icon source={icon} size={22} color={colors.textHigh} /> : null}
          <View style={styles.texts}>
            <Text style={[styles.label, danger && styles.danger]}>{label}</Text>
            {text ? <Text style={styles.text}>{text}</Text> : null}
          </View>
          <Icon source={murnAssets.mIconChevronRight} size={16} color={colors.textLow} />
        </DimPressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { ...CARD_SURFACE, borderRadius: 24, backgroundColor: colors.white },
  row: {
    minHeight: 56,
    paddingHorizontal: 16,
    paddingVertical: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  ruled: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  texts: { flex: 1, gap: 2 },
  label: { ...textStyles.subheading, color: colors.textHigh },
  danger: { color: colors.red600 },
  text: { ...textStyles.caption, color: colors.textMid },
});

/*
 * Lists label and value pairs in rows, under an optional heading. Values are drawn as given, so
 * the caller formats them and picks their tone.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { colors, fonts, textStyles } from '../ui/theme';

export type FactoidRow = {
  label: string;
  value: string;
  /**
   * Doubles as the name of a style below, so a new tone needs a style of the same name. Without
   * one the value is in the middle text colour.
   */
  tone?: 'high' | 'up' | 'down';
  /**
   * Gives weight to the label; the value's font stays the same.
   */
  strong?: boolean;
};

type Props = { rows: readonly FactoidRow[]; heading?: string; style?: StyleProp<ViewStyle> };

export function FactoidList({ rows, heading, style }: Props) {
  return (
    <View style={style}>
      {heading ? (
        <Text accessibilityRole="header" style={styles.heading}>
          {heading}
        </Text>
      ) : null}
      {rows.map(({ label, value, tone, strong }, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a label may come more than once
        <View key={`${label}-${place}`} style={styles.row}>
          <Text style={[styles.label, strong && styles.strong]}>{label}</Text>
          <Text style={[styles.value, tone && styles[tone]]}>{value}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * The label takes the free width, and a value wraps beyond 60% of the row instead of squeezing the
 * label out.
 */
const styles = StyleSheet.create({
  heading: { ...textStyles.label, marginBottom: 4, color: colors.textHigh },
  row: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 16 },
  label: { ...textStyles.bodySmall, flex: 1, color: colors.textHigh },
  strong: { fontFamily: fonts.medium },
  value: {
    ...textStyles.bodySmallStrong,
    maxWidth: '60%',
    textAlign: 'right',
    color: colors.textMid,
  },
  high: { color: colors.textHigh },
  up: { color: colors.greenText },
  down: { color: colors.redText },
});

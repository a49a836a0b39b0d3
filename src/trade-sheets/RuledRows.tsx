/*
 * Lays each row out as a label that takes the free width and a right-aligned value of at most 60%,
 * then puts any children in a padded block underneath. A row's `tone` is also the name of the
 * style that colours its value.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../ui/theme';
import type { FactoidRow } from './FactoidList';

type Props = { rows: readonly FactoidRow[]; children?: ReactNode };

/** Figures with a rule between them; what else belongs to them follows below a last rule. */
export function RuledRows({ rows, children }: Props) {
  // The label is the React key, so labels have to differ within one list. With three rows and no
  // children, places 0 and 1 get a rule and place 2 doesn't; with children, place 2 gets one too.
  return (
    <View>
      {rows.map(({ label, value, tone }, place) => (
        <View
          key={label}
          style={[styles.row, (place < rows.length - 1 || !!children) && styles.rule]}
        >
          <Text style={styles.label}>{label}</Text>
          <Text style={[styles.value, tone && styles[tone]]}>{value}</Text>
        </View>
      ))}
      {children ? <View style={styles.last}>{children}</View> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 16 },
  rule: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.borderMid },
  label: { ...textStyles.bodySmall, flex: 1, color: colors.textHigh },
  value: { ...textStyles.bodyStrong, maxWidth: '60%', textAlign: 'right', color: colors.textMid },
  high: { color: colors.textHigh },
  up: { color: colors.greenText },
  down: { color: colors.redText },
  last: { paddingTop: 16 },
});

/*
 * Lays out the figures behind a saving as labelled rows, with the total and a note on the quotes
 * below. It calculates nothing: every amount comes finished from the saving and is just formatted,
 * so the rows and the total agree only as far as the caller's figures do.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { displayShares } from '../markets/shares';
import { displayMoney } from '../money/format';
import { colors, fonts, textStyles } from '../ui/theme';
import type { RouteSaving } from './venueReviewTypes';

type Props = {
  saving: RouteSaving;
  /**
   * Names the route in the second row, where the caller knows whether it was split.
   */
  routeLabel: string;
  /** A rule above the first row too. */
  ruled?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** How a saving was worked out, line by line, on a dark card. */
export function SavingBreakdown({ saving, routeLabel, ruled = true, style }: Props) {
  const budget = displayMoney(saving.budgetUsd);
  const shares = `${displayShares(saving.routeShares)} shares`;
  // Two comparisons, in pairs. The first pair spends the same budget and sets the shares side by
  // side; the second takes the route's shares and sets the costs side by side. The labels also
  // serve as keys, so they have to differ from one another.
  const rows = [
    [`${saving.name} alone, ${budget}`, `${displayShares(saving.aloneShares)} shares`],
    [`${routeLabel}, ${budget}`, shares],
    [`${shares} on ${saving.name} alone`, displayMoney(saving.aloneCostUsd)],
    [`${shares} via Auto`, displayMoney(saving.routeCostUsd)],
  ] as const;
  // With ruled set to false only the first row loses its line; the later ones and the total keep
  // theirs.
  return (
    <View style={style}>
      {rows.map(([label, value], place) => (
        <View key={label} style={[styles.row, (ruled || place > 0) && styles.rule]}>
          <Text style={styles.label}>{label}</Text>
          <Text style={styles.value}>{value}</Text>
        </View>
      ))}
      <View style={[styles.row, styles.rule]}>
        <Text style={[styles.label, styles.total]}>You save</Text>
        <Text style={[styles.value, styles.total]}>{displayMoney(saving.savedUsd)}</Text>
      </View>
      <Text style={styles.note}>
        Both are live quotes for the same {budget}, venue fees included. Final fills can differ
        slightly.
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 36, flexDirection: 'row', alignItems: 'center', gap: 12 },
  rule: { borderTopWidth: 1, borderTopColor: 'rgba(255,255,255,0.12)' },
  label: { ...textStyles.caption, flex: 1, color: colors.alphaWhite70 },
  value: { ...textStyles.captionStrong, color: colors.white },
  total: { ...textStyles.bodyStrong, fontFamily: fonts.bold, color: colors.brand },
  note: { ...textStyles.tiny, marginTop: 4, color: colors.alphaWhite55 },
});

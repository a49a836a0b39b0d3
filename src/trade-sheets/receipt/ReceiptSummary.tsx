/*
 * Lays out summary rows on a card, lifting one gain out of the list into large type while the rows
 * before and after it keep their order.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '../../ui/FitText';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { FactoidList, type FactoidRow } from '../FactoidList';
import { CASHBACK } from './rows';

/** The figures of a trade on a card, with the one that it was made for in large. */
export function ReceiptSummary({ rows }: { rows: readonly FactoidRow[] }) {
  // The first row in the 'up' tone wins, and cashback is passed over even if it has that tone.
  // With no such row `place` is -1, `rows[-1]` is undefined, and the rows are shown as a plain
  // list.
  const place = rows.findIndex(({ label, tone }) => tone === 'up' && label !== CASHBACK);
  const main = rows[place];
  if (rows.length === 0) return null;
  if (!main) return <FactoidList rows={rows} style={styles.card} />;
  return (
    <View style={styles.card}>
      <FactoidList rows={rows.slice(0, place)} />
      <View style={styles.main}>
        <Text style={styles.label}>{main.label}</Text>
        <FitText style={styles.value}>{main.value}</FitText>
      </View>
      <FactoidList rows={rows.slice(place + 1)} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 28,
    backgroundColor: colors.white,
  },
  main: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 16 },
  label: { ...textStyles.bodyStrong, flex: 1, color: colors.textHigh },
  value: { ...textStyles.pageTitle, flexShrink: 1, color: colors.greenText },
});

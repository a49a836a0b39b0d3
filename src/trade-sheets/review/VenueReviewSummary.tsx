/*
 * Shows the shares, the payout or proceeds, and a list of figures for the venue under review. A
 * firm quote is preferred, an estimate comes next and is marked with "~", and dashes stand where
 * neither is known.
 */
import { StyleSheet, Text, View } from 'react-native';
import { displayedShareQuantity, displayShares } from '../../markets/shares';
import { displayMoney } from '../../money/format';
import type { QuoteTotals } from '../../money/quote';
import type { TradeAction, TradeVenueReviewModel } from '../../trading/venueReviewTypes';
import { colors, fonts, textStyles } from '../../ui/theme';
import { FactoidList, type FactoidRow } from '../FactoidList';
import { saleFigures } from '../saleFigures';

type Props = {
  model: TradeVenueReviewModel;
  action: TradeAction;
  outcome: string;
  summaryRows: readonly FactoidRow[];
  estimateRows?: (estimate: QuoteTotals) => FactoidRow[];
  note?: string;
};

/** What the trade gives, as far as it is known. */
export function VenueReviewSummary({
  model,
  action,
  outcome,
  summaryRows,
  estimateRows,
  note,
}: Props) {
  const { quote, estimate } = model;
  const isBuy = action === 'buy';
  const shares = (quote ?? estimate)?.estimatedShares;
  // Marks figures as approximate only when they really come from the estimate; a quote takes over
  // even if an estimate is still present.
  const about = !quote && estimate ? '~' : '';
  // Counts each share as one dollar, so the share quantity goes straight into the money format.
  // Used for buys only.
  const payout = shares === undefined ? '—' : about + displayMoney(displayedShareQuantity(shares));
  // Worked out from the quote alone, so an estimate does not feed the proceeds of a sale.
  const { proceeds } = saleFigures(quote);

  // With neither a quote nor usable estimate rows, the labels stay and the values become dashes,
  // so the list keeps its shape while figures are awaited.
  const figures = quote
    ? summaryRows
    : estimate && estimateRows
      ? estimateRows(estimate)
      : summaryRows.map((row) => ({ ...row, value: '—' }));
  // The list depends on the length of summaryRows, not of `figures`, so a caller that gives only
  // estimateRows sees no list.
  return (
    <View style={styles.summary}>
      <View style={styles.columns}>
        <View style={styles.column}>
          <Text style={styles.label}>{isBuy ? 'You get' : 'You sell'}</Text>
          <Text style={styles.figure}>
            {shares === undefined ? '—' : `${about}${displayShares(shares)} shares`}
          </Text>
        </View>
        <View style={[styles.column, styles.right]}>
          <Text numberOfLines={2} style={[styles.label, styles.rightText]}>
            {isBuy ? `Payout if ${outcome}` : 'Estimated proceeds'}
          </Text>
          <Text style={[styles.figure, isBuy && styles.payout]}>{isBuy ? payout : proceeds}</Text>
          {isBuy ? null : (
            <Text style={[styles.label, styles.rightText]}>Other costs excluded</Text>
          )}
        </View>
      </View>
      {summaryRows.length > 0 ? <FactoidList rows={figures} /> : null}
      {note ? <Text style={styles.note}>{note}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { gap: 12 },
  columns: { flexDirection: 'row', gap: 16 },
  column: { flex: 1, gap: 2 },
  right: { alignItems: 'flex-end' },
  rightText: { textAlign: 'right' },
  label: { ...textStyles.caption, color: colors.textMid },
  figure: { ...textStyles.heading, fontFamily: fonts.semibold, color: colors.textHigh },
  payout: { color: colors.greenText },
  note: { ...textStyles.footnote, color: colors.textMid },
});

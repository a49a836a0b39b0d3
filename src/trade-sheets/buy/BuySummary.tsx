/*
 * Lays out the estimates of one quote: a status line, the value rows, fees and total, a fold with
 * the cost breakdown, and cashback where there is a label for it. The figures come from
 * preview.quote, shaped by summaryRows and costRows. Without a quote the same rows are drawn from
 * null totals, so the layout doesn't wait for the first answer. Only the fold's state is kept
 * here.
 */
import { memo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { displayMoney } from '../../money/format';
import type { AggQuote } from '../../money/quote';
import { MotionCollapse } from '../../ui/MotionCollapse';
import { Spinner } from '../../ui/Spinner';
import { colors, textStyles } from '../../ui/theme';
import { FactoidList } from '../FactoidList';
import { costRows, summaryRows } from './buyRows';
import { FoldToggle } from './FoldToggle';
import { QUOTE_FIGURES_NOTE } from './quoteFigures';

type Props = {
  preview: AggQuote | null;
  /** A newer quote is on its way. */
  busy: boolean;
  outcome: string;
  /**
   * Gives the rows the heading "This trade" and the label "Added value", so that they aren't read
   * as figures for the whole holding.
   */
  adds: boolean;
  /** Null where the account has none to speak of. */
  cashback: string | null;
};

/** What the trade would bring and cost. */
export const BuySummary = memo(function BuySummary({
  preview,
  busy,
  outcome,
  adds,
  cashback,
}: Props) {
  // Kept apart from the quote, so a fold that was opened stays open while newer figures come in.
  const [open, setOpen] = useState(false);
  // There may be no preview, or a preview without a quote; both end up as null.
  const totals = preview?.quote ?? null;
  // Null when the quote has no fee breakdown. The fold then holds a sentence instead of rows,
  // while the venue fees and total above it are still drawn.
  const costs = costRows(totals);
  return (
    <View style={styles.summary}>
      <View style={styles.status}>
        <Text style={styles.note}>
          {preview?.executable ? 'Estimated · prices may change until confirmed' : 'Price estimate'}
        </Text>
        {busy ? <Spinner size={14} color={colors.textLow} /> : null}
      </View>
      <FactoidList
        heading={adds ? 'This trade' : undefined}
        rows={summaryRows(totals, outcome, adds)}
      />
      <Text style={styles.note}>Winning payout is before settlement fees.</Text>
      <View style={styles.ruled}>
        <FactoidList
          rows={[
            { label: 'Venue fees', value: displayMoney(totals?.venueFeesUsd) },
            {
              label: 'Total cost',
              value: displayMoney(totals?.totalUsd),
              strong: true,
              tone: 'high',
            },
          ]}
        />
        <FoldToggle label="Cost details" open={open} onToggle={() => setOpen(!open)} />
        <MotionCollapse open={open}>
          <View style={styles.costs}>
            {costs ? (
              <FactoidList rows={costs} />
            ) : (
              <Text style={styles.note}>Cost breakdown unavailable for this quote.</Text>
            )}
            <Text style={styles.note}>{QUOTE_FIGURES_NOTE}</Text>
          </View>
        </MotionCollapse>
      </View>
      {cashback ? (
        <View style={styles.ruled}>
          <FactoidList rows={[{ label: 'Cashback rewards', value: cashback }]} />
        </View>
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  summary: { gap: 8 },
  status: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  note: { ...textStyles.footnote, color: colors.textMid },
  ruled: { paddingTop: 8, borderTopWidth: 1, borderTopColor: colors.borderLow },
  costs: { gap: 4 },
});

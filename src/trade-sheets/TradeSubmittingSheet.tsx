/*
 * Fills the sheet while an order is being sent or an earlier one is being checked. The recovering
 * flag picks between these two cases: it changes the hero's wording, takes away the market card
 * and goes into the building of the summary rows. The footer button is disabled and loading
 * throughout, so it reports progress and offers no action.
 */
import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { FactoidList } from './FactoidList';
import { SheetFooter } from './SheetFooter';
import { TradeConfirmationBackground } from './TradeConfirmationBackground';
import { TradeMarketCard } from './TradeMarketCard';
import { TradeSheet } from './TradeSheet';
import { TradeStatusHero } from './TradeStatusHero';
import { type TradeSubmissionDetails, tradeSubmissionRows } from './tradeSubmissionRows';

type Props = {
  title: string;
  side: string;
  imageUrl?: string | null;
  /** An earlier trade is being checked, or it isn't known what is being sent. */
  recovering?: boolean;
  /**
   * May be absent; the summary then depends on whether the row builder still returns anything.
   */
  details?: TradeSubmissionDetails | null;
};

/** Can't be left: whoever shows it goes on with what the order became. */
export function TradeSubmittingSheet({
  title,
  side,
  imageUrl,
  recovering = false,
  details,
}: Props) {
  // Keyed on the identity of the details object, so a caller that builds a new one on each render
  // has the rows worked out each time.
  const rows = useMemo(() => tradeSubmissionRows(details, recovering), [details, recovering]);
  // The note about estimates sits inside the summary, so it goes away together with the rows when
  // there are none.
  return (
    <TradeSheet
      expanded
      animateEntrance={false}
      background={<TradeConfirmationBackground />}
      footer={<SheetFooter label="Checking trade…" disabled loading />}
    >
      <TradeStatusHero
        status="processing"
        title={recovering ? 'Checking trade' : 'Placing trade'}
        subtitle={
          recovering
            ? 'Checking your previous order before continuing.'
            : 'Submitting your order. This can take a moment.'
        }
      />
      {recovering ? null : <TradeMarketCard title={title} side={side} imageUrl={imageUrl} />}
      {rows.length > 0 ? (
        <View style={styles.summary}>
          <FactoidList rows={rows} />
          <Text style={styles.note}>
            Quote estimates may change. The venue confirms your final fills and fees.
          </Text>
        </View>
      ) : null}
    </TradeSheet>
  );
}

const styles = StyleSheet.create({
  summary: {
    ...CARD_SURFACE,
    gap: 8,
    padding: 16,
    borderRadius: 24,
    backgroundColor: 'rgba(255,255,255,0.68)',
  },
  note: { ...textStyles.footnote, color: colors.textMid },
});

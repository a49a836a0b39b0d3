/*
 * Shows the finer points of a quote behind a fold: shares and average price, minimum orders, a
 * comparison of venues, the single fills, warnings and a refresh button. All figures come from the
 * buy offer that is passed in, and the only state kept here is whether the fold is open. Choosing
 * a venue in the comparison goes up through the callback and returns as a changed offer.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { displayShares } from '../../markets/shares';
import { VenueIcons } from '../../markets/VenueIcons';
import { displayMoney, displaySharePrice } from '../../money/format';
import type { MinimumOrder, QuoteFill, VenueComparisonRow } from '../../money/quote';
import { marketMinimumOrderOf, minimumOrderOf } from '../../money/quoteRefusals';
import { isQuoteBusy } from '../../money/quoteState';
import { venueDisplayName } from '../../money/venueNames';
import { minimumOrderReason } from '../../trading/quoteReason';
import { quoteWarning } from '../../trading/venueWarnings';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { MotionCollapse } from '../../ui/MotionCollapse';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { withHaptic } from '../../ui/withHaptic';
import { FactoidList } from '../FactoidList';
import { FieldNote } from '../FieldNote';
import { venueChoiceName } from '../VenuePicker';
import { isQuotableVenue } from './buyParams';
import { comparisonReason, comparisonRows } from './buyRows';
import { quoteNoteOf } from './buyTexts';
import { FoldToggle } from './FoldToggle';
import { quoteFillVenues } from './quotedVenues';
import { QUOTE_FIGURES_NOTE } from './quoteFigures';
import type { BuyOffer } from './useBuyOffer';

type Props = { offer: BuyOffer; chooseVenue: (venue: string) => void };

/**
 * The folded line names the chosen venue beside icons of the venues that the quote really fills
 * from, which can be several under Auto. The contents are passed as a function, so their element
 * is made only when the collapse calls for it.
 */
export function BuyDetails({ offer, chooseVenue }: Props) {
  const { preview, venue } = offer;
  const [open, setOpen] = useState(false);
  const filled = quoteFillVenues(preview?.quote ?? null);
  return (
    <View style={styles.ruled}>
      <FoldToggle label="Trade details" open={open} onToggle={() => setOpen(!open)}>
        <VenueIcons
          venues={filled}
          accessibilityLabel={`Quoted venues: ${filled.map(venueDisplayName).join(', ')}`}
          style={styles.icons}
        />
        <Text numberOfLines={1} style={styles.venue}>
          {venueChoiceName(venue)}
        </Text>
      </FoldToggle>
      <MotionCollapse open={open}>
        {() => <OpenDetails offer={offer} chooseVenue={chooseVenue} />}
      </MotionCollapse>
    </View>
  );
}

/** The market's own minimum, and the one that a refusal named where that is another. */
function minimumsOf({ market, selection, quote }: BuyOffer): MinimumOrder[] {
  // A refusal is read only while the quote is in error, so a minimum it named disappears once the
  // quote moves on to another state.
  const refused = quote.status === 'error' ? quote.refusal : null;
  const named =
    refused?.providerStatus === 'min_order_size_violated'
      ? minimumOrderOf(refused.minimumOrder, selection)
      : null;
  // Comes from the market itself and needs no refusal, so it can be told before a quote has
  // failed.
  const listed = marketMinimumOrderOf(market, selection);
  // Both the venue and its outcome id must match. If both minimums are null, undefined equals
  // undefined and this is true, which does no harm because the filter below removes both nulls.
  const isSame =
    named?.venue === listed?.venue && named?.venueMarketOutcomeId === listed?.venueMarketOutcomeId;
  // With only a listed minimum the result is that one; with two for the same outcome, only the one
  // the refusal named; with two different ones, both, the listed one first.
  return [isSame ? null : listed, named].filter((minimum) => minimum !== null);
}

/**
 * Works without a preview too: the share and price rows stay in place and their formatters get
 * undefined.
 */
function OpenDetails({ offer, chooseVenue }: Props) {
  const { target, preview, quote, venue: current, busy } = offer;
  const { onlyVenue, adds } = target;
  const totals = preview?.quote ?? null;
  const note = totals && quoteNoteOf(preview);
  const quoteBusy = isQuoteBusy(quote);
  // After an error the quote can be asked for again. While idle or invalid the button is disabled,
  // as it is while a quote is already on its way.
  const canRefresh = !quoteBusy && quote.status !== 'idle' && quote.status !== 'invalid';
  // Each warning turns into one line or none. Where the trade is bound to one venue, warnings
  // about others are dropped, and so are reasons that have no text.
  const warnings = (preview?.warnings ?? []).flatMap(({ venue, reason }) => {
    const text = onlyVenue && venue !== onlyVenue ? null : quoteWarning(reason);
    return text ? [`${venueDisplayName(venue)}: ${text}`] : [];
  });
  // The comparison is left out when the target allows a single venue, since there is nothing to
  // choose. Otherwise each row can be pressed unless the offer is busy or its venue can't be
  // quoted by itself.
  return (
    <View style={styles.details}>
      <FactoidList
        rows={[
          { label: adds ? 'New shares' : 'Shares', value: displayShares(totals?.estimatedShares) },
          { label: 'Avg price per share', value: displaySharePrice(totals?.estimatedAvgPrice) },
        ]}
      />
      {minimumsOf(offer).map((minimum) => (
        <Text key={minimum.venueMarketOutcomeId} style={styles.caption}>
          {minimumOrderReason(minimum)}
        </Text>
      ))}
      {note ? <Text style={styles.caption}>{note}</Text> : null}
      {onlyVenue ? null : (
        <View style={styles.group}>
          <Text style={styles.label}>Compare venues</Text>
          {comparisonRows(preview).map((row, place) => (
            <Comparison
              // biome-ignore lint/suspicious/noArrayIndexKey: a venue may list the outcome more than once
              key={`${row.venue}-${place}`}
              row={row}
              selected={row.venue === current}
              disabled={busy || !isQuotableVenue(row.venue)}
              onPress={() => chooseVenue(row.venue)}
            />
          ))}
        </View>
      )}
      {totals?.fills.map((fill, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a venue may fill in several parts
        <Fill key={`${fill.venue}-${place}`} fill={fill} />
      ))}
      <Text style={styles.caption}>{QUOTE_FIGURES_NOTE}</Text>
      {warnings.map((text) => (
        <FieldNote key={text} label={text} />
      ))}
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel="Refresh quote"
        disabled={!canRefresh}
        onPress={withHaptic(quote.refresh)}
        style={styles.refresh}
      >
        <Text style={styles.refreshLabel}>{quoteBusy ? 'Updating quote…' : 'Refresh quote'}</Text>
      </InteractionPressable>
    </View>
  );
}

type ComparisonProps = {
  row: VenueComparisonRow;
  selected: boolean;
  /**
   * Decided by the caller from the offer and the venue. A missing quote doesn't disable a row, so
   * a venue without one can still be chosen.
   */
  disabled: boolean;
  onPress: () => void;
};

/**
 * A row without a quote is still drawn: the price formatter gets undefined, and a sentence stands
 * where shares and total would be.
 */
function Comparison({ row, selected, disabled, onPress }: ComparisonProps) {
  const { venue, quote } = row;
  const name = venueDisplayName(venue);
  // Asked for whether or not there is a quote, so a reason can also stand below a row that has
  // figures.
  const reason = comparisonReason(row);
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={`Compare ${name}`}
      accessibilityState={{ selected, disabled }}
      disabled={disabled}
      onPress={withHaptic(onPress)}
      style={[styles.comparison, selected && styles.selected]}
    >
      <View style={styles.line}>
        <View {...unspoken}>
          <VenueIcons venues={[venue]} style={styles.icons} />
        </View>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text style={styles.price}>{displaySharePrice(quote?.estimatedAvgPrice)}</Text>
      </View>
      <Text style={styles.caption}>
        {quote
          ? `${displayShares(quote.estimatedShares)} shares · total ${displayMoney(quote.totalUsd)}`
          : 'No quote available for this amount'}
      </Text>
      {reason ? <Text style={styles.caption}>{reason}</Text> : null}
    </InteractionPressable>
  );
}

/**
 * One part of the quote at one venue. The trade cost is the subtotal, with the venue's fee listed
 * apart from it.
 */
const Fill = ({ fill }: { fill: QuoteFill }) => (
  <View>
    <Text style={styles.name}>{venueDisplayName(fill.venue)}</Text>
    <Text style={styles.caption}>
      {displayShares(fill.shares)} shares · {displaySharePrice(fill.avgPrice)} average
    </Text>
    <Text style={styles.caption}>
      Trade cost {displayMoney(fill.subtotalUsd)} · venue fee {displayMoney(fill.venueFeeUsd)}
    </Text>
  </View>
);

/**
 * Comparison rows have a border of the same width whether selected or not; selection changes only
 * its colour, so choosing a venue doesn't shift the layout.
 */
const styles = StyleSheet.create({
  ruled: { paddingTop: 4, borderTopWidth: 1, borderTopColor: colors.borderLow },
  icons: { marginTop: 0 },
  venue: { ...textStyles.bodySmallStrong, flexShrink: 1, color: colors.textMid },
  details: { gap: 12, paddingTop: 4 },
  group: { gap: 8 },
  label: { ...textStyles.label, color: colors.textHigh },
  caption: { ...textStyles.footnote, color: colors.textMid },
  comparison: {
    gap: 2,
    padding: 12,
    borderWidth: 1,
    borderRadius: 18,
    borderColor: colors.borderMid,
    backgroundColor: colors.white,
  },
  selected: { borderColor: colors.primary },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { ...textStyles.bodySmallStrong, flex: 1, color: colors.textHigh },
  price: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  refresh: {
    minHeight: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  refreshLabel: { ...textStyles.button, color: colors.textHigh },
});

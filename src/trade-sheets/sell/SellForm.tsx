/*
 * Lays out the sell sheet up to the review: market card, venue, amount, notes, estimate and
 * details. Nearly all it shows is read from a single offer object, and what the user types, picks
 * or refreshes goes back through that object's methods, so the form holds no sale data itself. Its
 * only own state is whether the details are open. The estimate is worked out again from the
 * current preview on each render.
 */
import { type RefObject, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isQuotableSellVenue } from '../../markets/sellLegs';
import { displayShares } from '../../markets/shares';
import { displaySharePrice, spendableMoney } from '../../money/format';
import { venueDisplayName } from '../../money/venueNames';
import { quoteReason } from '../../trading/quoteReason';
import { positiveFills } from '../../trading/routeLegs';
import type { MaxShortfall } from '../../trading/sellQuoteStore';
import type { SellMode } from '../../trading/sellSizing';
import { goBack } from '../../ui/goBack';
import { MotionCollapse } from '../../ui/MotionCollapse';
import { openTab } from '../../ui/openTab';
import { colors, textStyles } from '../../ui/theme';
import { AmountField } from '../AmountField';
import { DetailsToggle } from '../DetailsToggle';
import { FactoidList, type FactoidRow } from '../FactoidList';
import { FieldNote } from '../FieldNote';
import { QuickAmounts } from '../QuickAmounts';
import { SheetHeading } from '../SheetHeading';
import { saleFigures } from '../saleFigures';
import { TextButton } from '../TextButton';
import { TradeMarketCard } from '../TradeMarketCard';
import { VenuePicker } from '../VenuePicker';
import { VerifyTrading } from '../VerifyTrading';
import type { SellOffer } from './useSellOffer';

/**
 * The keys are at once the button labels, in this order, and the way back from a tapped label to
 * its mode. Renaming one changes both. A label not found here would be picked as 'max'.
 */
const MODES: Record<string, SellMode> = { '25%': '25%', '50%': '50%', Max: 'max' };

/**
 * With 60 sold, 100 held and 40 as the remainder, the note says that 60 of 100 shares can be sold
 * and 40 stay. The remainder is taken as given, not worked out from the other two.
 */
export const maxShortfallNote = ({ sold, held, remainder }: MaxShortfall): string =>
  `Only ${displayShares(sold)} of your ${displayShares(held)} shares can be sold near the current price. Max sells only those and leaves ${displayShares(remainder)} shares in your position.`;

/** Names the venue that a holding is tied to, where the sheet was told it. */
export const ownedAt = (venue: string): string =>
  venue === 'all' ? '' : `${venueDisplayName(venue)} `;

const openPortfolio = () => openTab('/insights');

type Part = RefObject<View | null>;
/**
 * The note ref goes to one FieldNote at a time: to the one about the previous trade while that is
 * pending, otherwise to the general note. Both at once would compete for the same ref.
 */
type Props = { offer: SellOffer; autoFocus: boolean; amount: Part; note: Part };

/** What the sell sheet shows until the sale is reviewed. */
export function SellForm({ offer, autoFocus, amount, note }: Props) {
  const { target, names, trading, texts } = offer;
  // No single holding is identified: either the held outcome is missing or the starting venue is
  // still 'all'.
  const isLost = !target.heldOutcomeId || target.startVenue === 'all';
  // Only a definite true bars the sale, so a restriction that is not yet known does not. An exit
  // is let through even on a restricted account.
  const isBarred = trading.accountRestricted === true && !target.exit;
  // Decides on the "Open Portfolio" button. A lost holding counts only for an exit, since an
  // ordinary sale may well start from 'all'.
  const leadsAway = isBarred || offer.gone || (target.exit && isLost);
  return (
    <>
      <SheetHeading title={target.exit ? 'Exit position' : 'Sell position'} onClose={goBack} />
      <TradeMarketCard
        title={names.title}
        side={names.side}
        isNo={offer.verifiedIndex === 1 || undefined}
        imageUrl={names.imageUrl}
        category={names.category}
      />
      <SellVenues offer={offer} />
      <View style={styles.fields}>
        <SellAmount offer={offer} autoFocus={autoFocus} amount={amount} />
        <FieldNote
          ref={trading.pending ? null : note}
          label={texts.note?.text ?? null}
          tone={texts.note?.tone}
          retrying={offer.retrying}
        />
        {offer.shortfall ? <FieldNote label={maxShortfallNote(offer.shortfall)} /> : null}
        {leadsAway ? <TextButton label="Open Portfolio" onPress={openPortfolio} /> : null}
        {trading.pending ? (
          <FieldNote
            ref={note}
            label="Checking resolves the previous trade. If it was never sent, it will be closed so you can request a new quote."
          />
        ) : null}
      </View>
      <Estimate offer={offer} />
      <SellDetails offer={offer} />
      <View style={styles.fields}>
        <TextButton
          label="Refresh quote and funds"
          disabled={trading.loading}
          onPress={async () => {
            // The sale is refreshed only after the funds were, and only if refreshFunds reports
            // success; otherwise the present quote is left as it is.
            if (await trading.refreshFunds()) offer.refreshSale();
          }}
        />
        <VerifyTrading trading={trading} />
      </View>
    </>
  );
}

/**
 * Tells where the sale takes place: a fixed sentence when the target is tied to a venue, a picker
 * when it is not. The caption below follows the quote and not the choice, so under Auto it names
 * the venues the quote really uses.
 */
function SellVenues({ offer }: { offer: SellOffer }) {
  const { target, venue, options, preview, trading } = offer;
  // The set names a venue once, even if several fills go there.
  const sold = new Set(positiveFills(preview?.quote).map((fill) => fill.venue));
  // 'pred' is admitted by name, beside the venues that isQuotableSellVenue accepts. Others in the
  // quote are left out of the caption, and with none left the caption is not shown.
  const sellingOn = [...sold].filter((id) => id === 'pred' || isQuotableSellVenue(id));
  // A list with nothing but 'all' offers no choice, so the picker's note then leaves out the
  // advice to choose a venue.
  const hasChoice = options.some((option) => option !== 'all');
  return (
    <View style={styles.fields}>
      {target.exit ? (
        <Text style={styles.text}>
          Sell only this held venue position. Murn checks your available position and pending orders
          before accepting the exit.
        </Text>
      ) : null}
      {target.fixed ? (
        <Text style={styles.text}>
          This sale is tied to your {ownedAt(venue)}position. To sell on another venue, open that
          holding in Portfolio.
        </Text>
      ) : (
        <VenuePicker
          options={options}
          venue={venue}
          disabled={trading.submitting}
          onChoose={offer.chooseVenue}
          note={
            hasChoice
              ? 'Auto may sell across venues where you hold shares. Choose a venue to sell only there. Availability is checked with a fresh quote.'
              : 'Auto sells across the venues where you hold shares. Availability is checked with a fresh quote.'
          }
        />
      )}
      {sellingOn.length > 0 ? (
        <Text style={styles.caption}>Selling on {sellingOn.map(venueDisplayName).join(', ')}</Text>
      ) : null}
    </View>
  );
}

/**
 * The amount ref sits on a wrapping View with collapsable off, because Android may otherwise drop
 * a plain wrapper from the native tree and leave nothing to measure or scroll to.
 */
function SellAmount({ offer, autoFocus, amount }: Omit<Props, 'note'>) {
  const { sale, trading, texts } = offer;
  const options = Object.keys(MODES);
  // The quick amounts are switched on or off together: they need a sale that can be preset, and
  // they stay off while a trade is being submitted.
  const mayPick = sale.canPreset && !trading.submitting;
  return (
    <>
      <View ref={amount} collapsable={false}>
        <AmountField
          autoFocus={autoFocus}
          label="Sell amount"
          value={sale.displayedAmountUsd}
          onChange={offer.type}
        />
      </View>
      <Text style={styles.caption}>
        Choose the dollar value to sell before fees. The quoted value may be slightly lower due to
        venue sizing.
      </Text>
      <QuickAmounts
        options={options}
        disabledOptions={mayPick ? [] : options}
        onPick={(option) => offer.pick(MODES[option] ?? 'max')}
        trailing={`Estimated available ${spendableMoney(sale.availableUsd)}`}
      />
      {sale.canPreset || texts.matchStarted ? null : (
        <Text style={styles.caption}>
          Your available position value will be checked with a fresh quote.
        </Text>
      )}
    </>
  );
}

/**
 * Every mode but 'dollars' counts as a picked part. The value is then rounded down like the field,
 * so 8.5386 reads $8.53 in both places and not $8.54 here.
 */
function Estimate({ offer: { preview, wish } }: { offer: SellOffer }) {
  // A part that was picked stands in the field rounded down.
  const { value, fees, proceeds } = saleFigures(preview?.quote ?? null, wish.mode !== 'dollars');
  return (
    <View>
      <FactoidList rows={[{ label: 'Estimated sale value', value, tone: 'up' }]} />
      <Text style={styles.caption}>Estimated · other costs excluded</Text>
      <FactoidList
        rows={[
          { label: 'Venue fees', value: fees },
          { label: 'Estimated proceeds', value: proceeds, strong: true, tone: 'high' },
        ]}
      />
    </View>
  );
}

/**
 * Lists the share counts behind the estimate, folded away until asked for. The first row comes
 * from the quote, the next two from the sale's own record of the holding, so they can be known
 * before there is a quote.
 */
function SellDetails({ offer }: { offer: SellOffer }) {
  const { sale, preview, refusal, insufficient } = offer;
  const [open, setOpen] = useState(false);
  // The loose comparison catches null and undefined alike, while a count of 0 is still shown as a
  // number.
  const shares = (count: string | number | null | undefined) =>
    count == null ? '—' : `${displayShares(count)} shares`;
  // These counts are strings and are printed as they come, without the rounding of displayShares.
  // When the offer is marked insufficient they are hidden even if known.
  const exact = (count: string | null) =>
    count === null || insufficient ? '—' : `${count} shares`;
  const rows: FactoidRow[] = [
    { label: 'Shares to sell', value: shares(preview?.quote?.estimatedShares) },
    { label: 'Held shares', value: exact(sale.exactHeldShares) },
    { label: 'Remainder at Max', value: exact(sale.maxRemainderShares) },
    {
      label: 'Average price per share',
      value: displaySharePrice(preview?.quote?.estimatedAvgPrice),
    },
  ];
  // The row appears only when a refusal carries a minimum. quoteReason puts it into words, and a
  // dash stands in if it returns none.
  if (refusal?.minimumOrder) {
    const minimum = quoteReason('min_order_size_violated', undefined, refusal.minimumOrder);
    rows.push({ label: 'Venue minimum', value: minimum ?? '—' });
  }
  return (
    <View>
      <DetailsToggle label="Trade details" open={open} onToggle={() => setOpen(!open)} />
      <MotionCollapse open={open}>
        <FactoidList rows={rows} />
      </MotionCollapse>
    </View>
  );
}

const styles = StyleSheet.create({
  fields: { gap: 12 },
  text: { ...textStyles.bodySmall, color: colors.textMid },
  caption: { ...textStyles.footnote, color: colors.textMid },
});

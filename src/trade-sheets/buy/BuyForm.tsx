/*
 * Lays out the buy form: heading, market card, amount entry, summary, venues and details, all fed
 * from one offer object. Typing or picking an amount writes to that offer, and the new quote and
 * texts come back through it on a later render. The amount part also decides which notes on funds,
 * errors and balance are shown, so that they don't repeat or contradict each other.
 */
import type { RefObject } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { spendableMoney } from '../../money/format';
import { isQuoteBusy } from '../../money/quoteState';
import { goBack } from '../../ui/goBack';
import { colors, textStyles } from '../../ui/theme';
import { AmountField } from '../AmountField';
import { FieldNote } from '../FieldNote';
import { formatNewYorkInstant } from '../newYorkTime';
import { QuickAmounts } from '../QuickAmounts';
import { SheetHeading } from '../SheetHeading';
import { TextButton } from '../TextButton';
import { TradeMarketCard } from '../TradeMarketCard';
import { VerifyTrading } from '../VerifyTrading';
import { BuyDetails } from './BuyDetails';
import { BuySummary } from './BuySummary';
import { BuyVenues } from './BuyVenues';
import { balanceStatus } from './buyBalance';
import type { BuyOffer } from './useBuyOffer';

/**
 * The refs are made by the caller, which can then reach the amount field and the current note from
 * outside.
 */
type Part = RefObject<View | null>;
type FieldsProps = { offer: BuyOffer; autoFocus: boolean; amount: Part; note: Part };
type Props = FieldsProps & { chooseVenue: (venue: string) => void };

/** What the buy sheet shows until the trade is reviewed. */
export function BuyForm({ chooseVenue, ...fields }: Props) {
  const { offer } = fields;
  const { target, names, market, preview } = offer;
  return (
    <>
      <SheetHeading title={target.adds ? 'Add to position' : 'Place trade'} onClose={goBack} />
      <TradeMarketCard
        title={names.title}
        subtitle={names.selection}
        side={names.badge}
        isNo={target.outcomeIndex === 1}
        imageUrl={market?.imageUrl}
        category={market?.category}
      />
      <BuyFields {...fields} />
      <BuySummary
        preview={preview}
        busy={isQuoteBusy(offer.quote)}
        outcome={names.outcome}
        adds={target.adds}
        cashback={offer.cashback}
      />
      <BuyVenues
        preview={preview}
        options={offer.options}
        venue={offer.venue}
        fixed={target.onlyVenue !== null}
        disabled={offer.busy}
        chooseVenue={chooseVenue}
      />
      <BuyDetails offer={offer} chooseVenue={chooseVenue} />
    </>
  );
}

/**
 * The keys are the button labels and the values the amounts to enter. Max isn't listed, as its
 * amount depends on the balance.
 */
const QUICK = { $50: '50', $100: '100' } as const;

function BuyFields({ offer, autoFocus, amount: amountPart, note }: FieldsProps) {
  const { target, amount, balance, busy, needsFunds, quote, selection, trading, texts } = offer;
  const { lastKnown, readCash, loading } = trading;
  // Less than a cent doesn't count: 0.004 would be entered as "0.00".
  const hasMax = balance.max !== null && balance.max >= 0.01;

  // Only stores the text and lets the funds be renewed if stale; unlike a quick amount, it doesn't
  // ask for a quote at once.
  function type(text: string): void {
    if (busy) return;
    offer.setAmount(text);
    trading.refreshIfStale();
  }

  function pick(option: string): void {
    if (busy) return;
    // A balance of 12.5 gives "12.50" for Max. Without a usable maximum the result is null, and
    // the tap is ignored below.
    const picked =
      option === 'Max'
        ? hasMax
          ? balance.max?.toFixed(2)
          : null
        : QUICK[option as keyof typeof QUICK];
    if (!picked) return;
    offer.setAmount(picked);
    // The amount is passed explicitly because the selection held by this render may still carry
    // the former one.
    quote.requestNow({ ...selection, amountUsd: picked });
    trading.refreshIfStale();
  }

  const available = spendableMoney(balance.available);
  let staleLabel: string | null = null;
  // A last known balance takes precedence over a cash reading. It is labelled as updating in any
  // case, the reading only while a load is running.
  if (lastKnown) {
    const known = spendableMoney(lastKnown.availableUsd);
    staleLabel = `Last known available balance ${known}. ${lastKnown.label}. Updating.`;
  } else if (readCash?.label) {
    staleLabel = `Available balance ${available}. ${readCash.label}.${loading ? ' Updating.' : ''}`;
  }
  const resolvesAt = formatNewYorkInstant(target.resolvesAtMs);
  const status = balanceStatus(trading);
  // An error text hides the balance status, unless the balance shown is a last known or labelled
  // one, whose status is then still told.
  const showsStatus = !texts.error || lastKnown !== null || Boolean(readCash?.label);
  // Offered once loading has ended, if there is neither a balance nor a cash reading, or if the
  // offer still isn't ready.
  const needsRefresh = !loading && ((trading.balance === null && !readCash) || !offer.ready);

  // The note ref sits on one element at a time: on the pending note while an earlier trade is
  // unresolved, otherwise on the error note. An empty amount isn't marked as wrong even if the
  // quote calls it invalid. The wrapper of the amount isn't collapsable, since Android may
  // otherwise drop a view that only does layout and leave its ref with nothing native to measure.
  return (
    <View style={styles.fields}>
      <View ref={amountPart} collapsable={false}>
        <AmountField
          autoFocus={autoFocus}
          label="Amount"
          value={amount}
          onChange={type}
          error={needsFunds || (quote.status === 'invalid' && amount !== '')}
        />
      </View>
      {needsFunds ? <FieldNote label="Not enough funds" tone="error" icon="blocked" /> : null}
      <QuickAmounts
        options={[...Object.keys(QUICK), 'Max']}
        disabledOptions={hasMax ? [] : ['Max']}
        onPick={pick}
        trailing={
          needsFunds ? `Balance ${spendableMoney(balance.shortUsd)}` : `Available ${available}`
        }
        staleLabel={staleLabel}
      />
      {resolvesAt ? <FieldNote label={`Resolves by ${resolvesAt}`} icon="calendar" /> : null}
      <Text style={styles.caption}>Buys under $5 may be too small for a verified quote.</Text>
      <FieldNote
        ref={trading.pending ? null : note}
        label={needsFunds ? null : texts.error}
        tone="error"
        retrying={offer.retrying}
      />
      {texts.shortFill ? <FieldNote label={texts.shortFill} /> : null}
      {texts.routeNote ? <FieldNote label={texts.routeNote} /> : null}
      {status && showsStatus ? <FieldNote label={status} /> : null}
      {trading.pending ? (
        <FieldNote
          ref={note}
          label="Checking resolves the previous trade. If it was never sent, it will be closed so you can request a new quote."
        />
      ) : null}
      {needsRefresh ? <TextButton label="Refresh funds" onPress={trading.refreshFunds} /> : null}
      <VerifyTrading trading={trading} />
    </View>
  );
}

const styles = StyleSheet.create({
  fields: { gap: 12 },
  caption: { ...textStyles.footnote, color: colors.textMid },
});

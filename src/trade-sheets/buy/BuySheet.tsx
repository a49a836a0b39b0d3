/*
 * Shows one of three screens, fed by two hooks: the offer (amount, quote, texts) and the review
 * built on that offer. A submission wins over a ticket and a ticket over the form, so the person
 * moves from form to venue review to progress sheet, and falls back as those fields clear. The
 * form's swipe only begins a review; the order is confirmed from the review screen. Both hooks run
 * before the early returns, so the typed amount outlives a change of screen.
 */
import { router } from 'expo-router';
import { useCallback, useRef } from 'react';
import type { View } from 'react-native';
import { displayMoney } from '../../money/format';
import type { QuoteTotals } from '../../money/quote';
import { tradeAmountAtomic } from '../../money/tradeAmounts';
import { goBack } from '../../ui/goBack';
import { useLatest } from '../../ui/useLatest';
import type { FactoidRow } from '../FactoidList';
import { TradeVenueReview } from '../review/TradeVenueReview';
import { SheetFooter, SwipeFooter } from '../SheetFooter';
import { SwipeConfirm } from '../SwipeConfirm';
import { SWIPE_LABELS } from '../swipeLabels';
import { TradeSheet } from '../TradeSheet';
import { TradeSubmittingSheet } from '../TradeSubmittingSheet';
import { BuyForm } from './BuyForm';
import { type BuyOffer, useBuyOffer } from './useBuyOffer';
import { type BuyReview, useBuyReview } from './useBuyReview';

/** Buys one outcome: type an amount, swipe, review the venues, confirm. */
export function BuySheet() {
  const offer = useBuyOffer();
  const review = useBuyReview(offer);
  const latest = useLatest(review);
  // Reads the newest review at call time, so the callback can keep one identity across renders
  // without calling an outdated chooseVenue.
  const chooseVenue = useCallback((venue: string) => latest.current.chooseVenue(venue), [latest]);
  // Only the first sheet of a visit slides in and asks to be typed in.
  const replaced = useRef(false);
  const amount = useRef<View>(null);
  const note = useRef<View>(null);
  // Set during render, ahead of the returns below, so that a form that comes back after a review
  // neither slides in nor takes focus again.
  if (review.submission || review.ticket) replaced.current = true;
  if (review.submission) {
    const { trade, recovering } = review.submission;
    const { title, outcome } = offer.names;
    return <TradeSubmittingSheet title={title} side={outcome} {...trade} recovering={recovering} />;
  }
  if (review.ticket)
    return <Review offer={offer} review={review} awaitFresh={!review.ticket.attempted} />;
  // A pending trade or an error makes the sheet keep the note in sight instead of the amount. A
  // lack of funds doesn't count, since the footer then turns into "Add funds".
  const hasNews =
    offer.trading.pending !== null || (offer.texts.error !== null && !offer.needsFunds);
  return (
    <TradeSheet
      animateEntrance={!replaced.current}
      onClose={goBack}
      inSight={hasNews ? note : amount}
      footer={<Footer offer={offer} onConfirm={review.beginReview} />}
    >
      <BuyForm
        offer={offer}
        chooseVenue={chooseVenue}
        autoFocus={!replaced.current}
        amount={amount}
        note={note}
      />
    </TradeSheet>
  );
}

function Footer({ offer, onConfirm }: { offer: BuyOffer; onConfirm: () => void }) {
  // needsFunds is false while a trade is being sent or is pending, so this button doesn't replace
  // the swipe that a pending trade still needs.
  if (offer.needsFunds) {
    const addFunds = () => router.push({ pathname: '/setup', params: { view: 'funds' } });
    return <SheetFooter label="Add funds" tone="dark" onPress={addFunds} />;
  }
  const { canSwipe, swipe } = offer.texts;
  return (
    <SwipeFooter>
      <SwipeConfirm
        label={swipe.label}
        disabled={!canSwipe}
        lockedLabel={swipe.lockedLabel}
        tone={swipe.tone}
        busy={swipe.busy}
        onConfirm={canSwipe ? onConfirm : undefined}
        onLockedPress={swipe.offersRetry ? offer.quote.refresh : undefined}
      />
    </SwipeFooter>
  );
}

/**
 * Zero is a real amount and gets formatted; undefined, NaN and infinities become a dash, without
 * the "about" mark in front.
 */
const money = (amount: number | undefined, about = ''): string =>
  amount !== undefined && Number.isFinite(amount) ? about + displayMoney(amount) : '—';

const costs = (totals: QuoteTotals | null, about?: string): FactoidRow[] => [
  { label: 'Venue fees', value: money(totals?.venueFeesUsd, about) },
  { label: 'Total cost', value: money(totals?.totalUsd, about), strong: true, tone: 'high' },
];

type ReviewProps = { offer: BuyOffer; review: BuyReview; awaitFresh: boolean };

/**
 * review.input is spread first, so the props named after it win over fields of the same name.
 * Confirming is disabled unless the form's own swipe would be allowed, the review has loaded and
 * the quote is clear of its expiry. A venue outside the current options is ignored when its row is
 * picked.
 */
function Review({ offer, review, awaitFresh }: ReviewProps) {
  const { names, amount, target, preview, texts } = offer;
  const { conditionId, outcomeIndex } = target;
  // An amount that doesn't convert, or converts to an empty value, leaves the review with a null
  // trade.
  const amountAtomic = tradeAmountAtomic(amount);
  return (
    <TradeVenueReview
      {...review.input}
      trade={amountAtomic ? { conditionId, outcomeIndex, amountAtomic } : null}
      outcome={names.outcome}
      marketTitle={names.title}
      amountLabel={displayMoney(Number(amount))}
      error={texts.error}
      updating={review.updating}
      retrying={offer.retrying}
      disabled={!texts.canSwipe || review.loading || !offer.clearOfExpiry}
      locked={offer.busy}
      awaitFresh={awaitFresh}
      pendingLabel={texts.checkingFunds ? SWIPE_LABELS.checkingFunds : null}
      summaryRows={costs(preview?.quote ?? null)}
      estimateRows={(estimate) => costs(estimate, '~')}
      note={
        texts.routeNote ||
        'Estimates include the current route. Final fills and fees are confirmed by the venue.'
      }
      shortfall={texts.shortFill}
      onSelect={(venue, row) => offer.options.includes(venue) && review.chooseVenue(venue, row)}
      onCancel={review.cancel}
      onConfirm={review.confirm}
      onRefresh={review.refreshAll}
    />
  );
}

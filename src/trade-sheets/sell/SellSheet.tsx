/*
 * Shows one of three screens for a sale: the submitting sheet while there is a submission, else
 * the venue review while there is a ticket, else the amount form with its swipe footer.
 * useSellOffer gathers the wish, the quote and the texts, and useSellReview builds on that offer
 * with the ticket, the submission and the handlers. The swipe on the form leads to beginReview;
 * cancelling, confirming and refreshing on the review screen go back to the same review object, so
 * this code keeps no step of its own.
 */
import { useRef } from 'react';
import type { View } from 'react-native';
import { displayMoney } from '../../money/format';
import { sellableHoldings } from '../../trading/sellLegs';
import { goBack } from '../../ui/goBack';
import { TradeVenueReview } from '../review/TradeVenueReview';
import { SwipeFooter } from '../SheetFooter';
import { SwipeConfirm } from '../SwipeConfirm';
import { saleFigures } from '../saleFigures';
import { SWIPE_LABELS } from '../swipeLabels';
import { TradeSheet } from '../TradeSheet';
import { TradeSubmittingSheet } from '../TradeSubmittingSheet';
import { maxShortfallNote, ownedAt, SellForm } from './SellForm';
import { type SellOffer, useSellOffer } from './useSellOffer';
import { type SellReview, useSellReview } from './useSellReview';

/** Sells a held outcome, whole or in part: choose how much, swipe, review the venues, confirm. */
export function SellSheet() {
  const offer = useSellOffer();
  const review = useSellReview(offer);
  // Only the first sheet of a visit slides in and asks to be typed in.
  const replaced = useRef(false);
  // Both refs go to SellForm and one of them to the sheet's inSight, so that the sheet can point
  // at a view which it doesn't render itself.
  const amount = useRef<View>(null);
  const note = useRef<View>(null);
  // Set while rendering and ahead of the early returns, so that a form drawn again after a review
  // neither slides in nor takes the focus. Nothing has to be redrawn for it, hence a ref and not
  // state.
  if (review.submission || review.ticket) replaced.current = true;
  // Asked before the ticket: if both exist, the submitting sheet wins.
  if (review.submission) {
    const { trade, recovering } = review.submission;
    return <TradeSubmittingSheet {...offer.names} {...trade} recovering={recovering} />;
  }
  if (review.ticket)
    return <Review offer={offer} review={review} awaitFresh={!review.ticket.attempted} />;
  const { canSwipe, swipe } = offer.texts;
  // A saved trade or an error moves the note into sight instead of the amount. A note of tone
  // 'mid', such as a balance update, doesn't.
  const hasNews = offer.trading.pending !== null || offer.texts.note?.tone === 'error';
  return (
    <TradeSheet
      animateEntrance={!replaced.current}
      onClose={goBack}
      inSight={hasNews ? note : amount}
      footer={
        <SwipeFooter>
          <SwipeConfirm
            label={swipe.label}
            disabled={!canSwipe}
            lockedLabel={swipe.lockedLabel}
            tone={swipe.tone}
            busy={swipe.busy}
            onConfirm={canSwipe ? review.beginReview : undefined}
          />
        </SwipeFooter>
      }
    >
      <SellForm offer={offer} autoFocus={!replaced.current} amount={amount} note={note} />
    </TradeSheet>
  );
}

/**
 * A fixed sale names the holding that it is tied to. Otherwise the first sentence depends on
 * legsKnown, because until then the list of venues may still grow.
 */
function noteOf({ target, venue, legsKnown }: SellOffer): string {
  if (target.fixed)
    return `This sale stays tied to your ${ownedAt(venue)}holding. Estimates exclude other costs.`;
  const choice = legsKnown
    ? 'Only venues where you hold shares are available.'
    : 'Other venues where you hold shares appear after an Auto quote.';
  return `${choice} Estimates exclude other costs. Final fills and fees are confirmed by the venue.`;
}

type ReviewProps = { offer: SellOffer; review: SellReview; awaitFresh: boolean };

function Review({ offer, review, awaitFresh }: ReviewProps) {
  const { target, names, wish, venue, options, trading, preview, refusal, texts } = offer;
  // Becomes a lookup by venue: 3 shares at "a" and 5 at "b" give { a: 3, b: 5 }. A fixed sale has
  // no other venue to compare, so it passes none.
  const holdings = target.fixed
    ? undefined
    : Object.fromEntries(
        sellableHoldings(offer.heldVenues).map((held) => [held.venue, held.shares]),
      );
  // Both labels are made each time but only the one for the current mode is used; a mode without
  // an entry here is shown by its own name.
  const amountLabels = { dollars: displayMoney(Number(wish.amount)), max: 'Max' };
  const { value, fees } = saleFigures(preview?.quote ?? null);
  return (
    <TradeVenueReview
      action="sell"
      outcome={names.side}
      marketTitle={names.title}
      amountLabel={
        wish.mode === 'dollars' || wish.mode === 'max' ? amountLabels[wish.mode] : wish.mode
      }
      selectedVenue={venue}
      options={options}
      preview={preview}
      selectedQuote={preview?.quote ?? null}
      holdings={holdings}
      refusal={refusal?.providerStatus ?? null}
      loading={review.loading}
      updating={review.updating}
      retrying={offer.retrying}
      error={texts.error}
      disabled={!texts.canSwipe || review.loading || !offer.clearOfExpiry}
      locked={trading.submitting || trading.pending !== null}
      awaitFresh={awaitFresh}
      pendingLabel={texts.checkingFunds ? SWIPE_LABELS.checkingFunds : null}
      summaryRows={[
        { label: 'Estimated sale value', value, tone: 'up' },
        { label: 'Estimated venue fees', value: fees },
      ]}
      note={noteOf(offer)}
      shortfall={offer.shortfall && maxShortfallNote(offer.shortfall)}
      onSelect={offer.chooseVenue}
      onCancel={review.cancel}
      onConfirm={review.confirm}
      onRefresh={review.refreshAll}
    />
  );
}

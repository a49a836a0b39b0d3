/*
 * Takes a sale from the first swipe to a sent order. beginReview opens the review and asks for a
 * new quote; confirm then sends through startSubmit, which returns at once and leads on to the
 * routing screen when the submitted trade arrives. A pending trade skips the review, and
 * startSubmit recovers it instead of sending another.
 */
import { router } from 'expo-router';
import type { SubmittedTrade } from '../../trading/tradingRecord';
import { useLeadOn } from '../../ui/useLeadOn';
import { armTradeHapticFeedback } from '../tradeHaptics';
import { submissionDetails, useTradeReview } from '../useTradeReview';
import type { SellOffer } from './useSellOffer';

/** The two confirmations of a sale, and the order that comes of them. */
export function useSellReview(offer: SellOffer) {
  const { target, identity, names, venue, verifiedIndex } = offer;
  const { trading, sale, preview, canSubmit, texts } = offer;
  const { pending } = trading;
  const leadOn = useLeadOn();
  const review = useTradeReview({
    identity,
    scope: offer.reviewScope,
    renderKey: JSON.stringify([
      identity,
      offer.reviewScope,
      venue,
      sale.input,
      preview?.quoteId,
      preview?.expiresAtMs,
      canSubmit,
      pending,
    ]),
    trading,
    preview,
    requote: sale.refresh,
  });

  // Confirm refuses while loading but not while updating, so a refresh blocks the swipe unless the
  // preview is still for the chosen venue and the other conditions hold.
  const updating =
    sale.quoteState.status === 'refreshing' &&
    preview?.selectedVenue === venue &&
    review.isNews &&
    offer.clearOfExpiry;
  const loading = texts.quoteBusy && !updating;
  const checkFunds = () => (offer.ready ? trading.refreshIfStale() : trading.recheck());

  // A recovered trade may belong to another market. A held outcome is matched by its own venue id
  // or that of a leg, anything else by market and outcome index; without a match, follow passes
  // the order id without any names.
  function isHere({ conditionId, outcomeIndex, venueMarketOutcomeId }: SubmittedTrade['intent']) {
    const { heldOutcomeId, legs } = target;
    if (heldOutcomeId === null)
      return conditionId === target.conditionId && outcomeIndex === verifiedIndex;
    const ids = [heldOutcomeId, ...legs.map((leg) => leg.venueMarketOutcomeId)];
    return venueMarketOutcomeId !== undefined && ids.includes(venueMarketOutcomeId);
  }

  function follow({ orderId, intent }: SubmittedTrade): void {
    armTradeHapticFeedback(identity, intent.userId, orderId);
    const about = isHere(intent) && {
      title: names.title,
      side: names.outcome,
      ...(names.sideLabel && { sideLabel: names.sideLabel }),
      ...(names.imageUrl && { imageUrl: names.imageUrl }),
    };
    router.replace({
      pathname: '/trade/routing',
      params: { orderId, provider: 'agg', ...about },
    });
  }

  // True means that a submission is under way, not that an order exists: the promise may still
  // yield nothing, and then no screen follows.
  function startSubmit(): boolean {
    if (!canSubmit || !review.isCurrent() || !(pending || offer.isExecutable)) return false;
    const submit = target.exit ? trading.submitExit : trading.submit;
    // Whoever is shown a saved trade only asks about that one.
    const submission = pending ? trading.recover() : sale.input && submit(sale.input, preview);
    if (!submission) return false;
    review.noteSent({ ...names, details: submissionDetails('sell', venue, preview) });
    void submission.then((submitted) => submitted && leadOn(() => follow(submitted)));
    return true;
  }

  return {
    ticket: review.ticket,
    submission: review.submission,
    loading,
    updating,
    beginReview(): void {
      if (!texts.canSwipe || !review.isCurrent()) return;
      if (pending) {
        startSubmit();
        return;
      }
      review.open();
      sale.refresh();
      trading.refreshIfStale();
    },
    confirm(): boolean {
      // The checks run first, so review.attempt is not called while loading or too near expiry.
      // Each refusal redraws and checks the funds again.
      if (!loading && offer.clearOfExpiry && review.attempt(startSubmit)) return true;
      offer.redraw();
      checkFunds();
      return false;
    },
    cancel(): boolean {
      review.close();
      return true;
    },
    refreshAll(): boolean {
      review.awaitNews();
      offer.refreshSale();
      checkFunds();
      return true;
    },
  };
}

export type SellReview = ReturnType<typeof useSellReview>;

/*
 * Carries a buy through a first swipe that opens a review ticket and a second that sends the
 * order. The quote, the venue comparisons and the warm quotes are all asked for the same
 * `selection`, and their state is gathered into one `input` for the ticket. `beginReview` opens
 * the ticket and renews the quote, then `confirm` hands `startSubmit` to the review, which sends a
 * new trade or takes up a pending one. Once the submission resolves, the saving is remembered and
 * the person is led to the order's routing screen.
 */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import type { AggQuote } from '../../money/quote';
import { isQuoteBusy } from '../../money/quoteState';
import { serverNow } from '../../server/serverClock';
import { rememberQuotedSaving } from '../../trading/quotedSavings';
import type { SubmittedTrade } from '../../trading/tradingRecord';
import { useVenueComparisonQuotes } from '../../trading/useVenueComparisonQuotes';
import { useWarmQuote } from '../../trading/useWarmQuote';
import { buildTradeVenueReview } from '../../trading/venueReview';
import type { TradeVenueReviewInput, VenueReviewRow } from '../../trading/venueReviewTypes';
import { useLeadOn } from '../../ui/useLeadOn';
import { armTradeHapticFeedback } from '../tradeHaptics';
import { submissionDetails, useTradeReview } from '../useTradeReview';
import type { BuyOffer } from './useBuyOffer';

const STILL_MS = 1_000;

/** Whether the input has stood unchanged for a second: only then is it worth comparing venues. */
function useIsStill(inputKey: string): boolean {
  // Holds the key that stood still rather than a flag, so a changed input reads as not still in
  // the very render that brings it, before any effect has run.
  const [still, setStill] = useState<string | null>(null);
  useEffect(() => {
    // Each new key clears the timer of the one before: typing 1, 10 and 100 within a second starts
    // three timers, and only the last runs out.
    const timer = setTimeout(() => setStill(inputKey), STILL_MS);
    return () => clearTimeout(timer);
  }, [inputKey]);
  return still === inputKey;
}

/** The two confirmations of a buy, and the order that comes of them. */
export function useBuyReview(offer: BuyOffer) {
  const { target, identity, inputKey, names, market, venue, options, selection } = offer;
  const { trading, quote, preview, roundClosed, busy, canSubmit, clearOfExpiry, texts } = offer;
  const { onlyVenue, conditionId, outcomeIndex } = target;
  const { pending, refreshIfStale } = trading;
  const { canSwipe } = texts;

  const leadOn = useLeadOn();
  const isStill = useIsStill(inputKey);

  // Written out as text so that it compares by value: another quote id, expiry or `canSubmit`
  // gives a new key, while fresh objects with equal values do not.
  const renderKey = JSON.stringify([
    identity,
    conditionId,
    outcomeIndex,
    venue,
    selection.amountUsd,
    preview?.quoteId,
    preview?.expiresAtMs,
    canSubmit,
    pending,
  ]);
  const review = useTradeReview({
    identity,
    scope: inputKey,
    renderKey,
    trading,
    preview,
    requote: quote.refresh,
  });

  // A refresh that still has a preview for the chosen venue, clear of its expiry, counts as
  // updating and not as loading. `confirm` refuses while loading, so this keeps a quote
  // confirmable during its own renewal.
  const isRenewed =
    quote.status === 'refreshing' &&
    preview?.selectedVenue === venue &&
    review.isNews &&
    typeof preview.expiresAtMs === 'number' &&
    clearOfExpiry;
  const loading = isQuoteBusy(quote) && !isRenewed;
  // The first two errors block whether or not a preview is left. An unavailable quote blocks only
  // when there is no earlier preview to fall back on.
  const primaryBlocked =
    quote.status === 'error' &&
    (quote.errorCode === 'RATE_LIMITED' ||
      quote.errorCode === 'AGG_PROVIDER_UNAVAILABLE' ||
      (quote.errorCode === 'AGG_QUOTE_UNAVAILABLE' && !preview));

  // The user id is part of the scope, so the same input under another account does not share a
  // scope with this one.
  const scope = JSON.stringify([inputKey, trading.userId]);
  // An open review compares venues at once. Before that the input must have stood still, with a
  // preview, a possible swipe and no pending trade. A target bound to one venue, or a busy sheet,
  // rules comparison out in both cases.
  const comparisons = useVenueComparisonQuotes({
    scope,
    input: selection,
    venues: options,
    preview,
    owner: trading.userId,
    enabled:
      !onlyVenue &&
      !busy &&
      (review.isOpen || (isStill && canSwipe && preview !== null && !pending)),
    prefetch: !review.isOpen,
    primaryBlocked,
  });
  const input: TradeVenueReviewInput = {
    action: 'buy',
    selectedVenue: venue,
    options,
    preview,
    selectedQuote: preview?.quote ?? null,
    loading,
    comparisonQuotes: comparisons.quotes,
    refusal: quote.refusal?.providerStatus ?? null,
  };
  const warm = useWarmQuote({
    scope,
    input: selection,
    review: review.ticket && input,
    enabled: review.ticket !== null && !busy && offer.ready,
    locked: busy,
    blocked: primaryBlocked,
    session: review.ticket?.token ?? null,
  });

  const checkFunds = () => (offer.ready ? refreshIfStale() : trading.recheck());

  function chooseVenue(next: string, row: VenueReviewRow | null = null): boolean {
    if (busy) return false;
    offer.setVenue(next);
    // `selection` still names the former venue in this render, even after `setVenue`, so the
    // request for the new one is put together by hand.
    const moved = { ...selection, venue: next };
    const seen = row ? { quote: row.quote, unitCostUsd: row.unitCostUsd } : undefined;
    quote.requestNow(moved, warm.take(moved, seen) ?? undefined);
    refreshIfStale();
    return true;
  }

  const isHere = ({ intent }: SubmittedTrade): boolean =>
    intent.conditionId === conditionId && intent.outcomeIndex === outcomeIndex;

  function remember(trade: SubmittedTrade, saving: Saving): void {
    const { userId, quoteId, amountAtomic } = trade.intent;
    // The trade that comes back must carry the quote id and amount the saving was worked out for.
    // Otherwise the receipt would show a saving that belongs to another quote.
    if (!isHere(trade) || quoteId !== saving.quoteId || amountAtomic !== saving.amount) return;
    rememberQuotedSaving(userId, trade.orderId, {
      ...saving.saving,
      routeVenue: saving.routeVenue,
      conditionId,
      outcomeIndex,
      amountAtomic,
    });
  }

  function follow(trade: SubmittedTrade): void {
    const { orderId, intent } = trade;
    armTradeHapticFeedback(identity, intent.userId, orderId);
    // False for a trade in another market, as a recovered one may be. Spreading false adds
    // nothing, so the route then gets just the order id and provider and not this sheet's names.
    const about = isHere(trade) && {
      title: names.title,
      side: names.side,
      ...(names.sideLabel && { sideLabel: names.sideLabel }),
      ...(names.selection && { selection: names.selection }),
      ...(market?.imageUrl && { imageUrl: market.imageUrl }),
    };
    router.replace({
      pathname: '/trade/routing',
      params: { orderId, provider: 'agg', ...about },
    });
  }

  function startSubmit(): boolean {
    // A pending trade needs no executable offer, because it is recovered and not bought again.
    if (!canSubmit || !review.isCurrent() || !(pending || offer.isExecutable)) return false;
    warm.halt();
    // Worked out before sending, since it is judged by the server's present time and belongs to
    // the quote that was on show. A recovered trade gets none.
    const saving = pending ? null : savingOf(input, preview);
    // Whoever is shown a saved trade only asks about that one.
    const submission = pending ? trading.recover() : trading.submit(selection, preview);
    if (!submission) return false;
    review.noteSent({
      title: names.title,
      side: names.outcome,
      imageUrl: market?.imageUrl,
      details: submissionDetails('buy', venue, preview),
    });
    // `startSubmit` returns true without waiting for this, so true means that a submission has
    // begun, not that an order exists.
    void submission.then((submitted) => {
      if (!submitted) return;
      // The receipt tells of it, also to somebody who has left by now.
      if (saving) remember(submitted, saving);
      leadOn(() => follow(submitted));
    });
    return true;
  }

  function beginReview(): void {
    if (!canSwipe || !review.isCurrent()) return;
    // A pending trade skips the ticket, as there is no new quote to look over.
    if (pending) {
      startSubmit();
      return;
    }
    review.open();
    quote.refresh();
    refreshIfStale();
  }

  function confirm(): boolean {
    // The checks run before `attempt`, so a loading quote, a closed round or a near expiry never
    // reaches `startSubmit`. Any refusal redraws the offer and looks at the funds again.
    if (!loading && !roundClosed && clearOfExpiry && review.attempt(startSubmit)) return true;
    offer.redraw();
    checkFunds();
    return false;
  }

  function refreshAll(): boolean {
    review.awaitNews();
    comparisons.refresh();
    quote.refresh();
    warm.touch();
    checkFunds();
    return true;
  }

  return {
    ticket: review.ticket,
    input,
    loading,
    updating: isRenewed,
    submission: review.submission,
    beginReview,
    chooseVenue,
    cancel: () => {
      review.close();
      return true;
    },
    confirm,
    refreshAll,
  };
}

export type BuyReview = ReturnType<typeof useBuyReview>;

type Saving = {
  saving: NonNullable<ReturnType<typeof buildTradeVenueReview>['saving']>;
  routeVenue: string | null;
  quoteId: string;
  amount: string;
};

/** What the Auto route saves with exactly this quote. */
function savingOf(input: TradeVenueReviewInput, preview: AggQuote | null): Saving | null {
  const { saving, split, activeVenue } = buildTradeVenueReview(input, serverNow());
  if (!saving || !preview?.quoteId) return null;
  // One venue is named only where it takes the whole order. A split route, or 'all', is kept as
  // null.
  const routeVenue = split || activeVenue === 'all' ? null : activeVenue;
  return { saving, routeVenue, quoteId: preview.quoteId, amount: preview.amountAtomic };
}

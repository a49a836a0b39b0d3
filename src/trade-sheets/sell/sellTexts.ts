/*
 * Turns the state of the account, the quote and the holding into the words and flags of the sell
 * sheet. Three helpers each give one text or null, for the account, the quote and the balance.
 * sellTexts ranks these into one error and one note, then works out the step that an open swipe
 * names and the lock that explains a closed one. The order of the checks is the priority of the
 * messages, so moving one changes what the user reads.
 */
import { ACCOUNT_RESTRICTED_MESSAGE, tradingReadinessMessage } from '../../money/evidence';
import type { AggQuote } from '../../money/quote';
import { isQuoteBusy } from '../../money/quoteState';
import { lockedTradeLabel } from '../../money/tradeAmounts';
import { MATCH_STARTED_NO_BOOK } from '../../trading/matchStart';
import { quoteReason } from '../../trading/quoteReason';
import { minimumRefusalReason } from '../../trading/refusalReason';
import type { DollarSellQuote } from '../../trading/sellQuoteStore';
import type { AggTradingState } from '../../trading/useAggTrading';
import { lastTryError } from '../lastTry';
import type { LockTone } from '../SwipeConfirm';
import { isBlockedStep, SWIPE_LABELS, type SwipeStep } from '../swipeLabels';

type Facts = {
  trading: AggTradingState;
  sale: DollarSellQuote;
  /** The quote in hand: none after the server refused it. */
  preview: AggQuote | null;
  /** Why the quote in hand was refused for the user's region. */
  regionText: string | null;
  ready: boolean;
  mayTrade: boolean;
  canSubmit: boolean;
  /**
   * Null while the held outcome is unproven, which holds back quote errors and can lock the swipe
   * as 'checkingPosition'.
   */
  verifiedIndex: 0 | 1 | null;
  positionError: string | null;
  checkingShares: boolean;
  gone: boolean;
  matchStarted: boolean;
};

const GONE = 'You no longer hold shares in this position. Open Portfolio to check.';
const TOO_SMALL = 'This amount is below the venue minimum. Try a larger amount.';

function accountNoteOf({ trading, ready, mayTrade, positionError }: Facts): string | null {
  if (!mayTrade) return ACCOUNT_RESTRICTED_MESSAGE;
  // An error that lastTryError already reports is left out, because sellTexts ranks it separately,
  // below the quote's note.
  const error = positionError ?? (lastTryError(trading, ready) ? null : trading.error);
  // The readiness message is for an account that has settled and still isn't ready. While it loads
  // or is rechecked, only a real error is told.
  if (error || ready || trading.loading || trading.rechecking) return error;
  return tradingReadinessMessage(trading.account);
}

function quoteNoteOf(facts: Facts): string | null {
  const { regionText, matchStarted, sale, preview, verifiedIndex } = facts;
  if (regionText) return regionText;
  if (matchStarted) return MATCH_STARTED_NO_BOOK;
  const { refusal } = sale.quoteState;
  // Either status means that the amount is too small; TOO_SMALL steps in when no more exact reason
  // can be given.
  const status = refusal?.providerStatus;
  if (status === 'min_order_size_violated' || status === 'insufficient_input_amount')
    return minimumRefusalReason(refusal, 'sell', sale.requestedShares, null) ?? TOO_SMALL;
  // Until the outcome is known, there is nothing that a quote could be wrong about.
  return (verifiedIndex === null ? null : sale.error) ?? quoteReason(preview?.reason);
}

/**
 * Speaks only during loading, and says "Updating" once there is a balance, read cash or a last
 * known state to go on from.
 */
function balanceNoteOf({ loading, balance, readCash, lastKnown }: AggTradingState): string | null {
  if (!loading) return null;
  return balance !== null || readCash || lastKnown
    ? 'Updating balance…'
    : 'Loading trading balance…';
}

/** Everything that the sell sheet says about why it can or can't go on. */
export function sellTexts(facts: Facts) {
  const { trading, sale, preview, ready, canSubmit, positionError, matchStarted } = facts;
  const { loading, rechecking, submitting, pending, usable } = trading;
  const { status } = sale.quoteState;
  const accountNote = accountNoteOf(facts);
  const quoteNote = quoteNoteOf(facts);
  const lastTry = lastTryError(trading, ready);
  const error = accountNote ?? quoteNote ?? lastTry;
  // A quote that is ready but has neither a preview nor a note still counts as busy, so the step
  // is 'quoting' and not 'noSaleAmount'.
  const quoteBusy = isQuoteBusy(sale.quoteState) || (status === 'ready' && !preview && !quoteNote);
  // An account that is already usable and ready isn't held up by a reload in the background.
  const checkingFunds = !error && (loading || rechecking) && !(usable && ready);

  // In order of priority: the first entry with a text becomes the note. With shares gone and a
  // quote refused, the user reads that the shares are gone.
  const notes = [
    { text: accountNote, tone: 'error' },
    { text: facts.gone ? GONE : null, tone: 'error' },
    { text: facts.checkingShares ? 'Checking your available shares…' : null, tone: 'mid' },
    { text: quoteNote, tone: quoteNote === MATCH_STARTED_NO_BOOK ? 'mid' : 'error' },
    { text: lastTry, tone: 'error' },
    { text: balanceNoteOf(trading), tone: 'mid' },
  ] as const;

  // Names what the swipe stands for, whether or not it is open. A trade being sent or saved comes
  // before any preview, which may still be in hand.
  const step = ((): SwipeStep => {
    if (submitting) return 'sending';
    if (pending) return 'saved';
    if (preview) return 'reviewSale';
    return quoteBusy ? 'quoting' : 'noSaleAmount';
  })();
  /** Why the sale can't go on, where it can't. */
  const lock = ((): SwipeStep => {
    // A trade under way has no separate reason for being locked, so the lock repeats the step.
    if (submitting || pending) return step;
    if (positionError) return 'noPosition';
    if (facts.verifiedIndex === null) return 'checkingPosition';
    if (matchStarted) return 'closed';
    if (preview && checkingFunds) return 'checkingFunds';
    // A preview that got this far but can't be swiped is put down to funds if the account isn't
    // ready, and to the quote otherwise.
    if (preview) return ready ? 'noQuote' : 'noFunds';
    return quoteNote ? 'noQuote' : step;
  })();
  const lockedLabel =
    submitting || pending
      ? SWIPE_LABELS[lock]
      : lockedTradeLabel(error, {
          restricted: !facts.mayTrade,
          notReady: !loading && !rechecking && !ready,
          fallback: SWIPE_LABELS[lock],
        });
  // With a trade pending, errors from the quote or the last try no longer count as blocking; an
  // account note does, and so does a lock that is itself a blocked step.
  const isBlocked = (pending ? accountNote : error) !== null || isBlockedStep(lock);
  const tone: LockTone = !submitting && isBlocked ? 'blocked' : 'waiting';
  const isChecking = lock === 'checkingPosition' || lock === 'checkingFunds';
  return {
    error,
    note: notes.find(({ text }) => text) ?? null,
    matchStarted,
    quoteBusy,
    checkingFunds,
    canSwipe: canSubmit && (preview !== null || pending !== null),
    swipe: {
      label: SWIPE_LABELS[step],
      lockedLabel,
      tone,
      busy: tone === 'waiting' && (submitting || quoteBusy || isChecking),
    },
  };
}

/*
 * Boils the account, quote, balance and round down to the buy sheet's messages and the state of
 * its swipe. Errors are ranked: the account first, then a closed round or a refused quote, then
 * what the last try left behind. The winning error and the step from stepOf decide the label, the
 * lock, the tone and whether pressing the lock retries. The time comes in as now, so the readiness
 * checks of one call agree with each other.
 */
import { isDecimal } from '../../money/decimalInput';
import { executionReady, tradingReadinessMessage } from '../../money/evidence';
import type { AggQuote, BuyQuoteState } from '../../money/quote';
import { isQuoteBusy } from '../../money/quoteState';
import { lockedTradeLabel, tradeAmountAtomic } from '../../money/tradeAmounts';
import { venueDisplayName } from '../../money/venueNames';
import { ROUND_CLOSING_NOTE } from '../../rounds/roundRules';
import { routeFallbackNote, shortFillNote } from '../../trading/quoteNotes';
import { quoteReason } from '../../trading/quoteReason';
import {
  balanceRefusalReason,
  minimumRefusalReason,
  ROUND_UNAVAILABLE,
  roundRefusalReason,
} from '../../trading/refusalReason';
import type { AggTradingState } from '../../trading/useAggTrading';
import { lastTryError } from '../lastTry';
import type { LockTone } from '../SwipeConfirm';
import { isBlockedStep, SWIPE_LABELS, type SwipeStep } from '../swipeLabels';
import type { BuyBalance } from './buyBalance';

type Facts = {
  trading: AggTradingState;
  quote: BuyQuoteState;
  /** The quote in hand: none after the server refused it. */
  preview: AggQuote | null;
  previewRefused: boolean;
  amount: string;
  balance: BuyBalance;
  venue: string;
  /**
   * May hold "all" beside single venues. The refusal text looks here for a venue other than the
   * chosen one.
   */
  options: readonly string[];
  onlyVenue: string | null;
  roundClosed: boolean;
  /**
   * Also true for a pending trade that can go on, even when there is no quote.
   */
  canSubmit: boolean;
  now: number;
};

const RESTRICTED =
  'This account is restricted. New purchases are unavailable. You can review existing holdings in Portfolio.';

/**
 * An error that lastTryError recognises is held back here, as buyTexts ranks it last. The
 * readiness message waits until loading and rechecking have ended, so an unfinished check isn't
 * reported as a failure.
 */
function accountErrorOf({ trading, now }: Facts): string | null {
  const { error, account, accountRestricted, loading, rechecking } = trading;
  const ready = executionReady(account, now);
  if (error && !lastTryError(trading, ready)) return error;
  if (accountRestricted === true) return RESTRICTED;
  return loading || rechecking || ready ? null : tradingReadinessMessage(account);
}

/**
 * A reason worked out from the refusal wins over the quote's own error text. A market with one
 * venue gets the round wording, which isn't told about other venues.
 */
function refusalTextOf({ quote, amount, balance, ...facts }: Facts): string | null {
  // The field itself tells of what is no number.
  if (quote.status === 'invalid') return isDecimal(amount) ? quote.error : null;
  if (quote.status !== 'error') return null;
  const { refusal } = quote;
  const { buyableUsd } = facts.trading;
  const otherVenue = facts.options.some((option) => option !== facts.venue);
  const reason = facts.onlyVenue
    ? roundRefusalReason(refusal, amount, balance.known, buyableUsd)
    : balanceRefusalReason(refusal, amount, balance.known, otherVenue, buyableUsd);
  return reason ?? quote.error;
}

/** Why the quote at hand says less than a whole offer. */
export const quoteNoteOf = (preview: AggQuote | null): string | null =>
  preview && (quoteReason(preview.reason) ?? quoteReason(preview.providerStatus));

/**
 * Goes from the most specific cause to the least: region, minimum order, other refusals, then the
 * quote's own note. An executable quote has nothing to explain, so it gives null.
 */
function blockTextOf(facts: Facts, refusalText: string | null): string | null {
  const { trading, quote, preview, previewRefused, amount, balance } = facts;
  if (previewRefused && trading.regionRefusal) return trading.regionRefusal.message;
  const reason = minimumRefusalReason(quote.refusal, 'buy', amount, balance.known) ?? refusalText;
  if (reason) return reason;
  return preview?.quote && preview.executable ? null : quoteNoteOf(preview);
}

/**
 * The first match wins, so the order of the tests is the ranking. Sending and pending trades come
 * before anything about the quote. A quote in hand is judged before the busy test, so refreshing
 * it doesn't turn the label back to "quoting".
 */
function stepOf(facts: Facts, refusalText: string | null, checkingFunds: boolean): SwipeStep {
  const { trading, quote, preview, onlyVenue, now } = facts;
  if (trading.submitting) return 'sending';
  if (trading.pending) return 'saved';
  if (facts.roundClosed) return 'roundClosing';
  // The message doubles as a signal: this step is reached only if the refusal text equals the
  // constant exactly.
  if (refusalText === ROUND_UNAVAILABLE) return 'roundUnavailable';
  if (preview?.quote) {
    if (facts.canSubmit) return onlyVenue ? 'reviewTrade' : 'reviewVenues';
    if (checkingFunds) return 'checkingFunds';
    return executionReady(trading.account, now) ? 'noQuote' : 'noFunds';
  }
  if (isQuoteBusy(quote)) return 'quoting';
  if (quote.status === 'idle') return 'noAmount';
  return quote.status === 'invalid' ? 'wrongAmount' : 'noQuote';
}

/** Everything that the buy sheet says about why it can or can't go on. */
export function buyTexts(facts: Facts) {
  const { trading, quote, preview, amount, now } = facts;
  const { loading, rechecking, submitting, pending, usable, accountRestricted } = trading;
  const ready = executionReady(trading.account, now);
  const accountError = accountErrorOf(facts);
  const refusalText = refusalTextOf(facts);
  const blockText = blockTextOf(facts, refusalText);
  // The closing note concerns new purchases, so a pending trade gets the block text instead.
  const roundText = facts.roundClosed && !pending ? ROUND_CLOSING_NOTE : blockText;
  const error = accountError ?? roundText ?? lastTryError(trading, ready);
  // An account that is already usable and ready isn't shown as being checked while it reloads.
  const checkingFunds = !error && (loading || rechecking) && !(usable && ready);

  const step = stepOf(facts, refusalText, checkingFunds);
  const label = SWIPE_LABELS[step];
  const lockedLabel =
    submitting || pending
      ? label
      : lockedTradeLabel(error, {
          restricted: accountRestricted === true,
          notReady: !loading && !rechecking && !ready,
          fallback: label,
        });
  // A pending trade can be swiped on without a quote and after the round has closed; a new trade
  // needs a quote and an open round.
  const canSwipe =
    facts.canSubmit && (pending !== null || (Boolean(preview?.quote) && !facts.roundClosed));
  const offersRetry =
    !canSwipe &&
    !submitting &&
    !pending &&
    quote.status === 'error' &&
    quote.retryable &&
    step === 'noQuote' &&
    // The lock knows of nothing else that stands in the way.
    lockedLabel === label;
  // For a pending trade only an account error blocks, because the other errors are about a new
  // purchase.
  const isBlocked = (pending ? accountError : error) !== null || isBlockedStep(step);
  const tone: LockTone = !submitting && isBlocked ? 'blocked' : 'waiting';
  // The quote must be for the amount now typed: one for $10, still in hand when $12 is typed,
  // would suggest a shortfall that doesn't exist.
  const isWhole = preview?.executable && preview.amountAtomic === tradeAmountAtomic(amount);
  return {
    accountError,
    error,
    checkingFunds,
    canSwipe,
    swipe: {
      label,
      lockedLabel: offersRetry ? SWIPE_LABELS.retry : lockedLabel,
      tone,
      busy: tone === 'waiting' && (submitting || isQuoteBusy(quote) || step === 'checkingFunds'),
      offersRetry,
    },
    shortFill: isWhole ? shortFillNote(preview.quote, amount) : null,
    routeNote: facts.onlyVenue ? null : routeFallbackNote(preview, venueDisplayName),
  };
}

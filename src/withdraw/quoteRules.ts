/*
 * Decides how long a withdrawal quote may stand, when it is renewed without being asked, when
 * changed figures need another look, and which words go with all this. Nothing here writes state:
 * the functions take the review and the clock and return flags or text for others to act on. The
 * timer labels and the renewal rule build on `reviewFlags`, so they agree on what counts as near
 * its end. Amounts arrive as atomic strings and are compared as bigints, with null for a figure
 * that can't be read.
 */
import { isAtomicAmount } from '../money/atomic';
import { atomicLabel } from '../money/format';
import {
  type WithdrawalPreview,
  type WithdrawalPreviewRequest,
  withdrawalDebitAtomic,
} from '../money/withdrawals';
import type { QuoteFigures, QuoteReview, WithdrawState } from './state';

/** A quote is renewed this long before it ends. */
export const REQUOTE_LEAD_MS = 8_000;
/**
 * A quote that arrives with less than the lead time left would be due again at once; this minimum
 * age keeps that from becoming a rapid loop.
 */
export const MIN_QUOTE_AGE_MS = 10_000;
/**
 * Counts successful renewals since the user last asked for a quote. After the tenth, the next one
 * has to be asked for.
 */
export const MAX_AUTO_REQUOTES = 10;
/**
 * Failures in a row: a success sets the count back to zero.
 */
export const MAX_REQUOTE_FAILURES = 3;
export const REQUOTE_FAILURE_GAP_MS = 5_000;
/** Nobody means to send in the moment in which the figures change under their thumb. */
export const SUBMIT_SETTLE_MS = 1_500;
/** In hundredths of a percent: how much less may arrive without asking again. */
export const REREVIEW_BPS = 50n;
/**
 * A fee must reach this floor as well as the percentage below to be called high, so a small fee on
 * a small amount isn't.
 */
export const HIGH_FEE_MIN_ATOMIC = 250_000n;
export const HIGH_FEE_PERCENT = 5n;
export const MAX_DEBIT_NOTE_ATOMIC = 10_000n;

/**
 * Callers must handle null: it means unknown, not zero, and the comparisons here skip it.
 */
export const units = (value: unknown): bigint | null =>
  isAtomicAmount(value) ? BigInt(value) : null;

export const figures = (quote: WithdrawalPreview, amountAtomic: string): QuoteFigures => ({
  previewId: quote.previewId,
  debit: withdrawalDebitAtomic(quote, amountAtomic),
  receive: quote.receiveAmountAtomic,
});

/** Whether the user would want to know before sending. */
export function isWorse(next: QuoteFigures, reviewed: QuoteFigures): boolean {
  // Any rise in what leaves the balance counts as worse, while what arrives is allowed a small
  // fall.
  const [debit, debitBefore] = [units(next.debit), units(reviewed.debit)];
  if (debit !== null && debitBefore !== null && debit > debitBefore) return true;
  const [receive, receiveBefore] = [units(next.receive), units(reviewed.receive)];
  // Multiplied out to stay in whole numbers. With 1000000 reviewed, the right side is 9950000000:
  // 995000 arriving gives exactly that and passes, while 994999 falls below it and is worse.
  return (
    receive !== null &&
    receiveBefore !== null &&
    receive * 10_000n < receiveBefore * (10_000n - REREVIEW_BPS)
  );
}

/**
 * A first quote has `settleFrom` 0 and so doesn't wait. A renewal or an acknowledgement sets it to
 * the current time, which starts the pause.
 */
export const isSettling = ({ settleFrom }: QuoteReview, now: number): boolean =>
  now < settleFrom + SUBMIT_SETTLE_MS;

/**
 * Compares quotes, not amounts: a renewal that isn't worse also moves `reviewed` to the new quote,
 * so the ids differ only when the user still has to agree.
 */
export const isAcknowledged = ({ reviewed, quote }: QuoteReview): boolean =>
  reviewed.previewId === quote.previewId;

type Shown = Pick<WithdrawState, 'refreshing' | 'halted' | 'error' | 'clock'>;

export type ReviewFlags = {
  leftMs: number;
  expired: boolean;
  nearExpiry: boolean;
  autoRefreshOff: boolean;
  needsNewQuote: boolean;
  quoteChanged: boolean;
  settling: boolean;
};

export function reviewFlags(
  review: QuoteReview,
  { refreshing, halted, error, clock }: Shown,
): ReviewFlags {
  const leftMs = Date.parse(review.quote.expiresAt) - clock;
  const expired = leftMs <= 0;
  const nearExpiry = leftMs <= REQUOTE_LEAD_MS;
  const { auto, failures } = review.requotes;
  // Any one of these is enough to stop renewals: the server's halt, an error on show, or a spent
  // limit.
  const autoRefreshOff =
    halted || error !== null || auto >= MAX_AUTO_REQUOTES || failures >= MAX_REQUOTE_FAILURES;
  // While renewal works, a quote near its end needs nothing from the user. Once it is off, a new
  // quote is asked for as soon as 8 seconds are left, before the old one has run out.
  const needsNewQuote = !refreshing && (expired || (nearExpiry && autoRefreshOff));
  // A changed quote isn't announced while it is being replaced or needs replacing, since those
  // figures are about to go.
  return {
    leftMs,
    expired,
    nearExpiry,
    autoRefreshOff,
    needsNewQuote,
    quoteChanged: !refreshing && !needsNewQuote && !isAcknowledged(review),
    settling: isSettling(review, clock),
  };
}

/** Whether the quote is to be renewed by itself now. */
export function requoteDue(state: WithdrawState): boolean {
  // Judged by the clock in the state, so the answer turns only when that clock is moved on.
  const { review, clock } = state;
  if (!review || !state.focused || state.phase !== 'review') return false;
  if (state.refreshing || state.busy || state.lockShown) return false;
  const { nearExpiry, autoRefreshOff } = reviewFlags(review, state);
  const { failures, lastFailureAt } = review.requotes;
  // After a failure at 20000 the next try is due at 25000 at the earliest; without a failure only
  // the quote's age matters.
  return (
    nearExpiry &&
    !autoRefreshOff &&
    clock - review.quotedAt >= MIN_QUOTE_AGE_MS &&
    (failures === 0 || clock - lastFailureAt >= REQUOTE_FAILURE_GAP_MS)
  );
}

/**
 * Rounds up and never shows less than one second: 1200 ms reads '2s', and a value below zero reads
 * '1s'.
 */
const secondsLeft = (ms: number): string => `${Math.max(1, Math.ceil(ms / 1000))}s`;

export function timerLabel(flags: ReviewFlags, refreshing: boolean): string {
  if (refreshing) return 'Getting a fresh quote…';
  if (flags.quoteChanged) return 'Quote updated';
  if (flags.expired) return 'Quote expired';
  // Counts down to what will happen next. With 20000 ms left it says that the quote refreshes in
  // 12s, or expires in 20s when renewal is off.
  return flags.autoRefreshOff
    ? `Quote expires in ${secondsLeft(flags.leftMs)}`
    : `Quote refreshes in ${secondsLeft(flags.leftMs - REQUOTE_LEAD_MS)}`;
}

/** The same without its seconds, which nobody wants to hear counted. */
export function spokenTimerLabel(flags: ReviewFlags, refreshing: boolean): string {
  if (refreshing || flags.quoteChanged || flags.expired) return timerLabel(flags, refreshing);
  return flags.autoRefreshOff ? 'Quote expires soon' : 'Quote refreshes automatically';
}

/**
 * The address is compared letter by letter, so a different spelling counts as another request.
 */
export function sameRequest(
  one: WithdrawalPreviewRequest,
  other: WithdrawalPreviewRequest | null,
): boolean {
  return (
    other !== null &&
    one.amountAtomic === other.amountAtomic &&
    one.tokenSymbol === other.tokenSymbol &&
    one.destinationChainId === other.destinationChainId &&
    one.destinationAddress === other.destinationAddress &&
    one.max === other.max
  );
}

/** What the user should know about a quote beyond its figures. */
export function quoteNotes({ quote, request }: QuoteReview): string[] {
  const { debit, receive } = figures(quote, quote.amountAtomic);
  const amount = units(quote.amountAtomic);
  const token = request.tokenSymbol;
  const notes: string[] = [];
  const [leaves, arrives, fee] = [units(debit), units(receive), units(quote.feeAtomic)];
  const most = units(quote.maxDebitAtomic);

  // Both bounds must hold. With 10000000 leaving, a fee of 500000 is exactly 5 percent and counts;
  // with 4000000 leaving, 240000 is 6 percent but stays under the floor.
  const highFee =
    leaves !== null &&
    fee !== null &&
    fee >= HIGH_FEE_MIN_ATOMIC &&
    fee * 100n >= leaves * HIGH_FEE_PERCENT;
  if (highFee) {
    notes.push(
      `This route has a high fee right now: about ${atomicLabel(receive)} ${token} arrives of the $${atomicLabel(debit)} that leaves your balance.`,
    );
  }
  if (request.max) {
    notes.push(
      'This sends the most that can be withdrawn right now, and a small amount may stay in your balance. What arrives depends on the fee when it runs.',
    );
  } else {
    // An unknown figure is never above the amount. This note gives way to the high fee note, which
    // already explains why the figures differ.
    const above = (figure: bigint | null) => figure !== null && amount !== null && figure > amount;
    if (!highFee && (above(leaves) || above(arrives))) {
      notes.push(
        `This route bridges or swaps funds, so up to about 2% extra leaves your balance to cover fees. What arrives depends on the fee when it runs and can be slightly more or less than $${atomicLabel(quote.amountAtomic)}.`,
      );
    }
    // Small gaps aren't worth a sentence: with 1000000 leaving, a maximum of 1010000 is mentioned
    // and 1009999 isn't.
    if (most !== null && leaves !== null && most - leaves >= MAX_DEBIT_NOTE_ATOMIC) {
      notes.push(
        `That’s the estimate for this route. If the route changes before it runs, up to $${atomicLabel(quote.maxDebitAtomic)} can leave your balance.`,
      );
    }
  }
  return notes;
}

export function changedNote({ quote, request, reviewed }: QuoteReview): string {
  const { debit, receive } = figures(quote, quote.amountAtomic);
  return `The quote changed: $${atomicLabel(debit)} now leaves your balance (was $${atomicLabel(reviewed.debit)}), and about ${atomicLabel(receive)} ${request.tokenSymbol} arrives (was ${atomicLabel(reviewed.receive)}). Review it before withdrawing.`;
}

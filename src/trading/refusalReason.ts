/*
 * Chooses the text for a refused quote by comparing the typed amount with the balance, the usable
 * part of it and the venue's minimum. Each method returns null when the refusal isn't its concern
 * or another text should stand. The one for rounds builds on the one for balances and replaces
 * advice that can't apply to a round.
 */
import { isFigure } from '../lib/shape';
import { displayMoney } from '../money/format';
import type { QuoteRefusal } from '../money/quote';
import { minimumOrderOf } from '../money/quoteRefusals';
import { quoteAmount } from '../money/quoteState';
import { floorCents } from '../money/tradeAmounts';
import { VENUE_NOT_FUNDABLE } from './quoteReason';

/** A refusal as a quote's state keeps it, or as it was read. */
type Refusal = Omit<QuoteRefusal, 'retryable'> | null | undefined;
type Dollars = number | null | undefined;

export const ROUND_UNAVAILABLE = 'This round can’t be bought right now.';

const NOT_COVERED =
  'Your trading balance doesn’t cover this amount. Refresh your balance or enter a smaller amount.';
const USUAL_MINIMUM_SHARES = 5;
/** Refusals of a round whose own text says what to do. */
const SPEAKING_STATUSES = [
  'insufficient_depth',
  'insufficient_input_amount',
  'min_order_size_violated',
  'geo_blocked',
  'engine_unavailable',
  'solver_error',
];

/**
 * Text that isn't an amount becomes NaN, and every comparison with NaN is false.
 */
const typedAmount = (text: string, side?: 'buy' | 'sell'): number =>
  Number(quoteAmount(text, side) ?? Number.NaN);

function partUnusableReason(amount: number, balance: number, usable: Dollars): string | null {
  // Without a believable usable figure, only an amount within a dollar of the balance is blamed on
  // an unusable part: of $20, $19.50 gets the text and $19 gets null. The caller has already made
  // sure that the amount is within the balance.
  if (!isFigure(usable) || usable < 0 || usable > balance) {
    return amount > balance - 1
      ? 'Part of your balance can’t be used for this trade. Try a slightly smaller amount.'
      : null;
  }
  if (amount <= usable) return null;
  // Rounded down so the offer never exceeds what is usable: 12.349 offers $12.34, and 0.004 leaves
  // nothing to offer.
  const offer = floorCents(usable);
  return offer < 0.01
    ? 'Your balance is split into amounts too small to use for this trade.'
    : `Part of your balance can’t be used for this trade. Try ${displayMoney(offer)} or less.`;
}

export function balanceRefusalReason(
  refusal: Refusal,
  amountText: string,
  balance: Dollars,
  otherVenue = true,
  usable: Dollars = null,
): string | null {
  if (refusal?.providerStatus !== 'insufficient_balance') return null;
  const amount = typedAmount(amountText);
  const isCompared = isFigure(amount) && isFigure(balance);
  const unusable =
    isCompared && amount <= balance ? partUnusableReason(amount, balance, usable) : null;
  // With a route fallback the result is the unusable-part text or null, even for an amount above
  // the balance.
  if (unusable || refusal.routeFallback) return unusable;
  if (isCompared && amount > balance) return NOT_COVERED;
  return `${VENUE_NOT_FUNDABLE} Try another ${otherVenue ? 'venue' : 'amount'}.`;
}

export function roundRefusalReason(
  refusal: Refusal,
  amountText: string,
  balance: Dollars,
  usable: Dollars = null,
): string | null {
  if (!refusal) return null;
  const { providerStatus } = refusal;
  // Null leaves a status that explains itself to its own text; any other one gets the general
  // sentence.
  if (providerStatus !== 'insufficient_balance')
    return SPEAKING_STATUSES.some((status) => status === providerStatus) ? null : ROUND_UNAVAILABLE;
  const reason = balanceRefusalReason(refusal, amountText, balance, true, usable);
  // A round trades at one venue, so there is no other one to try.
  return reason && !reason.startsWith(VENUE_NOT_FUNDABLE)
    ? reason
    : 'This round can’t be funded from your balance right now.';
}

export function minimumRefusalReason(
  refusal: Refusal,
  side: 'buy' | 'sell',
  amountText: string,
  balance: Dollars,
): string | null {
  if (refusal?.providerStatus !== 'min_order_size_violated') return null;
  const amount = typedAmount(amountText, side);
  // Only a buy is measured against the balance.
  if (side === 'buy' && isFigure(balance) && amount > balance) return NOT_COVERED;
  const minimum = Number(minimumOrderOf(refusal.minimumOrder)?.amount ?? USUAL_MINIMUM_SHARES);
  // An amount of twice the minimum can hardly be too small, so the text blames thin offers
  // instead. With the usual 5, that starts at 10. An unreadable amount is NaN and falls through to
  // the text below.
  if (amount >= 2 * minimum) {
    return side === 'buy'
      ? 'Not enough shares are for sale near the current price. Try again later or choose another outcome.'
      : 'Not enough buyers near the current price. Try again later.';
  }
  return 'This amount is below the venue minimum. Try a larger amount.';
}

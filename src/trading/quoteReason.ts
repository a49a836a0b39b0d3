/*
 * Turns a failed quote or trade into one sentence a person can read. A failure, or a bare code,
 * passes from the most telling evidence to the least: HTTP status with its details, then a venue's
 * minimum order, then the code itself, and last the caller's fallback. A quote that came back
 * refused takes a shorter path, from its provider status straight to a text. Nothing is kept
 * between calls, so the order of the checks alone decides which text wins.
 */
import { fieldsOf, isRecord, own } from '../lib/record';
import {
  ACCOUNT_RESTRICTED_MESSAGE,
  isAccountRestriction,
  tradingSetupMessage,
} from '../money/evidence';
import { groupedAmount } from '../money/format';
import type { MinimumOrder, RouteFallback } from '../money/quote';
import { minimumOrderOf } from '../money/quoteRefusals';
import { tradeAmountAtomic } from '../money/tradeAmounts';
import { venueDisplayName } from '../money/venueNames';
import {
  BALANCE_UNVERIFIED,
  NOT_ACCEPTED,
  PROVIDER_STATUS_COPY,
  QUOTE_ERROR_COPY,
  VERIFY_BALANCE,
} from './failureTexts';

export const TRADING_UNAVAILABLE_MESSAGE =
  'Trading is temporarily unavailable. Try again in a moment.';
/**
 * Other code builds longer sentences from this text and recognises them by their start, so it has
 * to stay at the front of any sentence made with it.
 */
export const VENUE_NOT_FUNDABLE =
  'This trade can’t be funded from your balance on the venue it routes to.';

const NO_ROUTE = 'No route is available for this amount right now. Try another amount or venue.';
const TOO_MANY_REQUESTS = 'Too many requests right now. Wait a moment, then try again.';
const MAX_SENTENCE = 220;
/**
 * Atomic amounts have six decimals: 10,000 units are 0.01 of a share, and 1,000,000 are one share.
 */
const ATOMIC_PER_HUNDREDTH = 10_000;

/** What the server or the provider wrote for people; null for a code. */
export const sentenceOf = (text: string): string | null =>
  /\s/.test(text) && !text.includes('_') ? text.slice(0, MAX_SENTENCE) : null;

export function minimumOrderReason(raw: unknown): string | null {
  const order = minimumOrderOf(raw);
  const atomic = order && tradeAmountAtomic(order.amount);
  if (!order || !atomic) return null;
  // Rounds up, because a figure rounded down would name an amount that is still below the minimum.
  // 5,004,000 units give 500.4, then 501, shown as 5.01.
  const hundredths = Math.ceil(Number(atomic) / ATOMIC_PER_HUNDREDTH);
  // The prefix appears only when rounding changed the amount: 5,000,000 units are exactly 500
  // hundredths and need none.
  const atLeast = hundredths * ATOMIC_PER_HUNDREDTH === Number(atomic) ? '' : 'at least ';
  const unit = hundredths === 100 ? 'share' : 'shares';
  return `${venueDisplayName(order.venue)} minimum: ${atLeast}${groupedAmount(hundredths / 100)} ${unit}.`;
}

/** Failures that say more than their code. */
function failureReason({ status, code, details }: Record<string, unknown>): string | null {
  const { reason, bucket } = fieldsOf(details);
  // Both 503 cases must come before the 429 check, which ends the method for every other status.
  if (status === 503 && reason === 'provider_rate_limited')
    return QUOTE_ERROR_COPY.AGG_PROVIDER_UNAVAILABLE ?? null;
  if (status === 503 && code === 'RATE_LIMITED') return TRADING_UNAVAILABLE_MESSAGE;
  if (status !== 429) return null;
  return bucket === 'quotes'
    ? 'Too many quote requests right now. Wait a moment, then try again.'
    : TOO_MANY_REQUESTS;
}

function httpReason(status: number): string | null {
  // Null lets codeReason go on. For HTTP_000 nothing further matches either, so quoteReason ends
  // at its fallback.
  if (status === 0) return null;
  if (status === 401) return QUOTE_ERROR_COPY.PRIVY_ACCESS_TOKEN_REQUIRED ?? null;
  if (status === 429) return TOO_MANY_REQUESTS;
  if (status >= 500) return QUOTE_ERROR_COPY.AGG_UNAVAILABLE ?? null;
  return status === 404
    ? 'This trading feature isn’t available on the server yet. Try again later.'
    : NOT_ACCEPTED;
}

function codeReason(code: string): string | null {
  if (isAccountRestriction(code)) return ACCOUNT_RESTRICTED_MESSAGE;
  // Exact codes are looked up before the patterns below, so a FUNDING_ or LEGACY_ code with a text
  // of its own keeps it.
  const known =
    tradingSetupMessage(code) ?? own(PROVIDER_STATUS_COPY, code) ?? own(QUOTE_ERROR_COPY, code);
  if (known) return known;
  // This code also fits the pattern on the next line, so it has to be tested first.
  if (code === 'FUNDING_ACTIVATION_REQUIRED') return VERIFY_BALANCE;
  if (/^FUNDING_[A-Z_]+$/.test(code)) return BALANCE_UNVERIFIED;
  if (/^LEGACY_[A-Z_]+$/.test(code))
    return 'Your balance needs to finish processing before trading can be activated.';
  // HTTP_503 yields 503, which httpReason answers as an unavailable service.
  const http = /^HTTP_(\d{3})$/.exec(code)?.[1];
  const reply = http === undefined ? null : httpReason(Number(http));
  if (reply) return reply;
  // A lower-case code without a text, such as some_code, counts as a missing route. An unknown
  // upper-case code gives null, and text with spaces is shown as it was written.
  return /^[a-z][a-z\d_]*$/.test(code) ? NO_ROUTE : sentenceOf(code);
}

/** What a failed quote or trade means for the person; null when there is nothing to say. */
export function quoteReason(
  failure: unknown,
  fallback = TRADING_UNAVAILABLE_MESSAGE,
  minimumOrder?: unknown,
): string | null {
  // Status and details go first, so a 429 gets its rate limit text whatever code came with it.
  const said = isRecord(failure) ? failureReason(failure) : null;
  if (said) return said;
  const code = isRecord(failure) ? failure.code : failure;
  // Here null means silence, not the fallback: a record with status 500 and no code says nothing.
  if (typeof code !== 'string' || code === '' || code === 'ok') return null;
  const minimum =
    code === 'min_order_size_violated' && minimumOrder ? minimumOrderReason(minimumOrder) : null;
  return minimum ?? codeReason(code) ?? fallback;
}

export function refusedQuoteReason(
  providerStatus: string | null | undefined,
  routeFallback: RouteFallback | null = null,
  side: 'buy' | 'sell' = 'buy',
  minimumOrder?: MinimumOrder,
): string {
  if (providerStatus === 'insufficient_balance') {
    // A sale never looks at routeFallback; that only chooses between the two texts for a buy.
    if (side === 'sell')
      return 'This trade can’t be completed from your balance right now. Refresh your quote and funds, then try again.';
    return routeFallback
      ? 'This market’s venues can’t be funded from your balance right now. Try another venue or a smaller amount.'
      : `${VENUE_NOT_FUNDABLE} Try another venue.`;
  }
  const minimum =
    providerStatus === 'min_order_size_violated' ? minimumOrderReason(minimumOrder) : null;
  return minimum ?? own(PROVIDER_STATUS_COPY, providerStatus) ?? NO_ROUTE;
}

/** After a trade that the server surely refused. */
export function closedRefusalReason(failure: unknown): string {
  // Each text below states that nothing was traded, so a failure whose outcome is unknown must not
  // be passed in. Any failure other than the two tested reads as an expired quote.
  const { status, code } = fieldsOf(failure);
  if (status === 429)
    return 'Too many requests right now. Nothing was traded. Wait a moment, then try again.';
  return code === 'AGG_INSUFFICIENT_FUNDS'
    ? 'Your balance no longer covers this trade. Nothing was traded.'
    : 'That quote ran out before it was sent. Nothing was traded. Check the new price.';
}

/**
 * Part seconds round up and the least is 1: 1,001 ms reads 2s, while 0 or a negative rest reads
 * 1s.
 */
export const quoteRateLimitMessage = (remainingMs: number): string =>
  `Too many quote requests. Retrying in ${Math.max(1, Math.ceil(remainingMs / 1000))}s.`;

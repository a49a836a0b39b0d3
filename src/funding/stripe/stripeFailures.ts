/*
 * Turns a failure of unknown shape into a text for the user. A code is taken from the failure and
 * looked up in a table; if that gives nothing, the failure's own user message or message is used,
 * and a general sentence comes last. The lookup can also be used alone, where null means that the
 * failure is not a known one.
 */
import { fieldsOf, isRecord, own } from '../../lib/record';

const NEEDS_DOCUMENT = 'Stripe needs a photo ID check before this deposit.';
const NEEDS_IDENTITY = 'Complete your identity information before continuing.';
const NOT_HERE = 'Stripe card deposits are not available in your location.';
export const STRIPE_SWITCHED_OFF =
  'Stripe deposits are currently unavailable. Please try another provider.';

/**
 * Codes must match exactly, upper and lower case included. Several codes share one text, with and
 * without the `crypto_onramp_` prefix.
 */
const TEXTS: Record<string, string> = {
  crypto_onramp_missing_document_verification: NEEDS_DOCUMENT,
  missing_document_verification: NEEDS_DOCUMENT,
  crypto_onramp_missing_minimum_identity_verification: NEEDS_IDENTITY,
  crypto_onramp_missing_identity_verification:
    'Stripe needs additional identity information for this deposit.',
  crypto_onramp_missing_kyc: NEEDS_IDENTITY,
  missing_kyc: NEEDS_IDENTITY,
  location_not_supported: NOT_HERE,
  crypto_onramp_location_not_supported: NOT_HERE,
  transaction_limit_reached: 'This deposit exceeds your Stripe transaction limit.',
  charged_with_expired_quote: 'This quote expired. Request a new quote before paying.',
  QUOTE_CHANGED: 'Your quote changed. Request a new quote and review it before paying.',
  QUOTE_EXPIRED: 'Your quote expired. Request a new quote before paying.',
  FLOW_EXPIRED: 'Your Link connection expired. Please reconnect to continue.',
  FLOW_NOT_FOUND: 'Reconnect your Link account to continue.',
  STRIPE_UNAVAILABLE: 'Stripe is currently unavailable. Please try again.',
  STRIPE_NOT_CONFIGURED: STRIPE_SWITCHED_OFF,
  STRIPE_PROVIDER_UNAVAILABLE: STRIPE_SWITCHED_OFF,
};

/** The server, the provider behind it and the component each have a code of their own. */
export function stripeFailureCode(failure: unknown): string | null {
  if (!isRecord(failure)) return null;
  const { details, stripeErrorCode, apiErrorCode, code } = failure;
  const stripeCode = isRecord(details) ? details.stripeCode : null;
  // The first field that is neither null nor undefined wins. With 'missing_kyc' in
  // `details.stripeCode` and 'STRIPE_UNAVAILABLE' in `code`, the result is 'missing_kyc'. If the
  // winner is not a string the result is null, and later fields are not tried.
  const found = stripeCode ?? stripeErrorCode ?? apiErrorCode ?? code;
  return typeof found === 'string' ? found : null;
}

export const knownStripeFailure = (failure: unknown): string | null =>
  own(TEXTS, stripeFailureCode(failure)) ?? null;

export function stripeFailureMessage(failure: unknown): string {
  const known = knownStripeFailure(failure);
  if (known) return known;
  const { userMessage, message } = fieldsOf(failure);
  // A code such as 'card_declined' has no entry in the table, so the failure's own words are
  // shown, with `userMessage` preferred and empty texts passed over.
  for (const text of [userMessage, message]) {
    if (typeof text === 'string' && text !== '') return text;
  }
  return 'Unable to continue with Stripe. Please try again.';
}

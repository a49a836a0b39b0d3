/*
 * Finds the reason inside a failure of unknown shape and turns it into a text for the user. Texts
 * are tried from specific to general: a few codes first, then the table of reasons, then words for
 * unfinished setup, then the failure's own message. A fixed sentence remains when none of these
 * fits.
 */
import { fieldsOf, isRecord } from '../lib/record';

/**
 * Matched as parts of a reason, so AGG_SETUP_REQUIRED is caught by SETUP_REQUIRED whatever its
 * prefix.
 */
const NOT_SET_UP = [
  'SETUP_REQUIRED',
  'CREDENTIALS_REQUIRED',
  'TRUSTED_PROXY_REQUIRED',
  'EXECUTION_DISABLED',
  'LIVE_MODE_REQUIRED',
];
/**
 * Recognises a message that is only a code, such as AGG_STRANGE, which would mean nothing to a
 * user. A sentence like "Too many." does not match.
 */
const BARE_CODE = /^[A-Z][A-Z\d_]+$/;

export const ACCOUNT_INACTIVE = 'Your account must be active before deposits can be activated.';
export const UNRECONCILED_INVENTORY = 'LEGACY_INVENTORY_UNRECONCILED';

const REASON_TEXTS = new Map([
  ['ACCOUNT_RESTRICTED', ACCOUNT_INACTIVE],
  ['AGG_ACCOUNT_RESTRICTED', ACCOUNT_INACTIVE],
  [
    'LEGACY_CASH_UNRECONCILED',
    'Your existing balance needs review before deposits can be activated.',
  ],
  [
    UNRECONCILED_INVENTORY,
    'Your existing trading balance needs to be verified before deposits can be activated.',
  ],
  [
    'LEGACY_WORK_PENDING',
    'An earlier transaction needs to finish before deposits can be activated. Check its payment status and try again.',
  ],
  ['AGG_WALLETS_PREPARING', 'Your deposit account is still being prepared. Try again shortly.'],
]);

/** The server's own word for what went wrong, wherever the failure carries it. */
export function fundingReason(failure: unknown): string | null {
  if (typeof failure === 'string') return failure;
  if (!isRecord(failure)) return null;
  const { reason, details, code } = failure;
  // The order is the precedence: a direct reason, then one in the details, then the code. Values
  // that are not strings are passed over.
  const words = [reason, isRecord(details) ? details.reason : null, code];
  return words.find((word) => typeof word === 'string') ?? null;
}

export function fundingActivationError(failure: unknown): string {
  const { code, status, message } = fieldsOf(failure);
  if (code === 'AGG_PILOT_ACCOUNT_REQUIRED') {
    return 'Deposits are not enabled for this account yet. You can still browse markets and prices.';
  }
  // Both parts must match; the same code with status 429 falls through and can show its own
  // message.
  if (status === 503 && code === 'RATE_LIMITED') {
    return 'Deposit activation is temporarily unavailable. Try again shortly.';
  }
  if (code === 'AUTH_UNAVAILABLE') {
    return 'Your sign-in could not be checked right now. Try again shortly.';
  }
  // With no reason the empty string matches neither the table nor the setup words, so the message
  // decides.
  const reason = fundingReason(failure) ?? '';
  const known = REASON_TEXTS.get(reason);
  if (known) return known;
  if (NOT_SET_UP.some((word) => reason.includes(word))) {
    return 'Deposits are unavailable while Murn finishes setup. Please check again shortly.';
  }
  return typeof message === 'string' && !BARE_CODE.test(message)
    ? message
    : 'Deposit activation is unavailable. Try again.';
}

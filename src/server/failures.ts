/*
 * Turns failed replies into three things: a failure class, a retry wait in milliseconds, and a
 * sentence to show the user. Values from a reply count as unknown until they match a known list or
 * range, and those that don't are left out instead of failing the call. Both the wait and the
 * class go through the same hint rule, so a header, a body and an error object are held to one
 * limit. The sentence is looked up by code first, and falls back to the text of the failure's
 * class.
 */
import { fieldsOf, isRecord, own } from '../lib/record';
import { OPERATION_PENDING_MESSAGE, SUPPORT_EMAIL } from '../money/texts';
import { parseHttpDate } from './httpDate';

/**
 * Fifteen minutes, inclusive. A longer hint is ignored and not shortened to this, so a 429 whose
 * only hint is an hour ends up with the one-minute default.
 */
export const MAX_RETRY_MS = 900_000;
/**
 * Used for a 429 that brings no valid hint; other statuses then get no wait at all.
 */
const RATE_LIMIT_RETRY_MS = 60_000;

/**
 * The const assertion makes this list serve both as the runtime check and as the source of the
 * reason type, so a new reason is added here alone.
 */
const REASONS = ['limiter_unavailable', 'provider_rate_limited', 'warming', 'failed'] as const;
const BUCKETS = [
  'reads',
  'mobile_reads',
  'account_reads',
  'funding_reads',
  'quotes',
  'quote_compare',
  'execution',
  'push_recovery',
  'push_enable',
] as const;

/**
 * Only the kind is certain to be present. The other keys are missing, not undefined, when the
 * failure had no acceptable value for them.
 */
export type ApiFailureClass = {
  kind:
    | 'limiter_unavailable'
    | 'provider_unavailable'
    | 'auth_unavailable'
    | 'rate_limited'
    | 'other';
  status?: number;
  code?: string;
  reason?: (typeof REASONS)[number];
  bucket?: (typeof BUCKETS)[number];
  retryAfterMs?: number;
  providerStatus?: number;
};

export const CONTENT_NOT_ALLOWED_TEXT =
  'This has words that aren’t allowed on Murn. Please change it and try again.';

export const SOCIAL_SUSPENDED_TEXT = `Your account can’t post, comment or chat right now. Trading still works. Contact ${SUPPORT_EMAIL} for help.`;

/** The message of an error that refuses the words, or whoever wrote them. */
export function socialRefusal(error: unknown): string | null {
  // The two codes matched here are the ones that refuse content or its author; for another code
  // the caller gets null and has to find its own text.
  const { code, message } = fieldsOf(error);
  if (code !== 'CONTENT_NOT_ALLOWED' && code !== 'SOCIAL_SUSPENDED') return null;
  // An empty or non-string message also gives null, so a caller can use the result directly as
  // text to show.
  return typeof message === 'string' && message !== '' ? message : null;
}

export const CONNECTION_LOST_TEXT =
  'The connection to Murn was lost. Check your internet connection and try again.';

const NOT_READY_TITLE = 'This Solana wallet isn’t set up yet';
const NOT_READY_BODY =
  'It can’t receive USDC. Send it some USDC from another wallet first, or use a different wallet.';
/**
 * Title and body are for places that show them apart; the line joins them for CODE_TEXTS, where
 * one string is needed.
 */
export const RECIPIENT_NOT_READY = {
  title: NOT_READY_TITLE,
  body: NOT_READY_BODY,
  line: `${NOT_READY_TITLE}. ${NOT_READY_BODY}`,
};

/**
 * Keyed by the field name in the reply's body. Both name and slug speak of the guild name, since a
 * refusal of either concerns the same thing to the user.
 */
const REFUSED_FIELD_TEXTS: Record<string, string> = {
  handle: 'That username isn’t allowed. Try another.',
  displayName: 'That name isn’t allowed. Try another.',
  name: 'That guild name isn’t allowed. Try another.',
  slug: 'That guild name isn’t allowed. Try another.',
};

const UNVERIFIED_BALANCE = 'Your balance couldn’t be verified. Try again shortly.';
const ACCOUNT_CHECK = 'Your account needs a check before money can move. Contact support.';
const NETWORK_UNAVAILABLE = 'This network isn’t available right now. Choose another network.';
const DETAILS_CHANGED = 'The details changed. Review it again.';
const COULD_NOT_FINISH = 'Couldn’t finish. Try again.';

/**
 * Checked before the class texts, so an entry here decides the wording whatever the status is,
 * except for 401. CONTENT_NOT_ALLOWED is absent because describe handles it earlier, by field.
 */
const CODE_TEXTS: Record<string, string> = {
  SOCIAL_SUSPENDED: SOCIAL_SUSPENDED_TEXT,
  HANDLE_TAKEN: 'That username is taken.',
  VALIDATION_FAILED: 'That value isn’t allowed.',
  AGG_EXECUTION_NOT_READY: 'Trading is not available yet. Market previews are available.',
  AGG_OPERATION_PENDING: OPERATION_PENDING_MESSAGE,
  WITHDRAWALS_HALTED: 'Withdrawals are temporarily paused. Try again later.',
  WITHDRAWAL_PILOT_ACCOUNT_REQUIRED: 'Withdrawals aren’t available for this account yet.',
  AGG_PILOT_ACCOUNT_REQUIRED: 'This isn’t available for this account yet.',
  MONEY_HALTED: 'Money movement is temporarily paused. Try again shortly.',
  FUNDING_AUTHORITY_UNAVAILABLE: 'Your account could not be checked right now. Try again shortly.',
  AGG_REDEMPTION_ALREADY_PAID: 'Your claim was already paid.',
  AGG_REDEMPTION_IN_PROGRESS: 'Your claim is still processing.',
  AGG_INSUFFICIENT_FUNDS:
    'That is more than can be withdrawn right now once fees are included. Try a smaller amount.',
  AGG_WITHDRAWAL_ROUTE_COST:
    'Sending to this network costs more than usual right now. Try another network, or try again later.',
  AGG_WITHDRAWAL_UNVIABLE:
    'That amount can’t be sent to this network right now. Withdrawals start at $1, and small balances on other networks may not be usable yet. Try a different amount or network.',
  AGG_WITHDRAWAL_RECIPIENT_NOT_READY: RECIPIENT_NOT_READY.line,
  AGG_WITHDRAWAL_RECIPIENT_FROZEN:
    'This address can’t receive USDC. Check the address, or paste a different wallet.',
  AGG_PREVIEW_EXPIRED: 'This quote expired. Review the withdrawal again.',
  AGG_WITHDRAWAL_CONFIRMING: 'We’re still confirming this withdrawal. Check again in a moment.',
  FUNDING_EVIDENCE_UNAVAILABLE: 'We couldn’t confirm your balance just now. Try again in a moment.',
  FUNDING_EVIDENCE_STALE: UNVERIFIED_BALANCE,
  INVALID_FUNDING_EVIDENCE: UNVERIFIED_BALANCE,
  AGG_MANAGED_CASH_INVALID: UNVERIFIED_BALANCE,
  FUNDING_VERIFICATION_REQUIRED: UNVERIFIED_BALANCE,
  LEGACY_WORK_PENDING: 'An earlier transaction is still settling. Try again once it finishes.',
  FUNDING_WALLET_MISMATCH: ACCOUNT_CHECK,
  FUNDING_IDENTITY_MISMATCH: ACCOUNT_CHECK,
  AGG_WALLET_MISMATCH: ACCOUNT_CHECK,
  AGG_EXISTING_WALLETS_REQUIRED: ACCOUNT_CHECK,
  AGG_WALLETS_PREPARING: 'Your account is still being set up. Try again in a minute.',
  AGG_UNSUPPORTED_DESTINATION: NETWORK_UNAVAILABLE,
  AGG_SETTLEMENT_CHAIN_UNAVAILABLE: NETWORK_UNAVAILABLE,
  AGG_INVALID_DESTINATION: 'That address doesn’t match the network. Check the address and network.',
  AGG_DESTINATION_CHANGED: DETAILS_CHANGED,
  AGG_PREVIEW_CHANGED: DETAILS_CHANGED,
  AGG_PREVIEW_NOT_FOUND: DETAILS_CHANGED,
  AGG_MONEY_CONFLICT: 'This matches an earlier request. Check your history before trying again.',
  AGG_UNSUPPORTED_PRECISION: 'Use up to 6 decimal places.',
  FUNDING_ACTIVATION_REQUIRED: 'Activate your deposit account before adding funds.',
  ACCOUNT_HAS_MONEY: 'Something is still in your account. Check the list again.',
  FORFEIT_CHANGED: 'Something changed. Check it again before you delete.',
  DELETION_CHECK_UNAVAILABLE: 'We couldn’t check your account just now. Try again in a moment.',
  DELETION_FAILED: COULD_NOT_FINISH,
  CONFIRMATION_REQUIRED: COULD_NOT_FINISH,
};

/**
 * The Record type demands a text for each kind, so adding a kind without wording fails to compile.
 */
const KIND_TEXTS: Record<ApiFailureClass['kind'], string> = {
  limiter_unavailable: 'Requests are temporarily unavailable. Try again shortly.',
  provider_unavailable: 'The provider is temporarily unavailable. Try again shortly.',
  auth_unavailable: 'Your sign-in could not be checked right now. Try again shortly.',
  rate_limited: 'Too many requests right now. Wait a moment, then try again.',
  other: 'Something went wrong. Try again in a moment.',
};

/**
 * Accepts whole milliseconds from 1 to 900_000. Zero, negatives, fractions, NaN and numeric
 * strings are refused, which lets callers pass in raw values and failed calculations.
 */
export function isRetryHint(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) > 0 && Number(value) <= MAX_RETRY_MS;
}

function longestHint(status: unknown, hints: unknown[]): number | undefined {
  // Filtering must come before Math.max, because a single NaN or oversized hint would otherwise
  // decide the result. For a 429 with hints 900_000 and 5 the answer is 900_000.
  const valid = hints.filter(isRetryHint);
  if (valid.length > 0) return Math.max(...valid);
  return status === 429 ? RATE_LIMIT_RETRY_MS : undefined;
}

function headerDelay(text: string): number | null {
  // A plain number means seconds and may have a fraction: '1.5' becomes 1500. A result such as 0.5
  // ms from '0.0005' is later dropped by isRetryHint.
  if (/^\d+(?:\.\d+)?$/.test(text)) return Number(text) * 1000;
  const at = parseHttpDate(text);
  // The difference is zero or negative for a date that has passed; longestHint then discards it,
  // so it is not turned into an immediate retry.
  return at === null ? null : at - Date.now();
}

/**
 * Weighs the Retry-After header against retryAfterMs in the body and returns the longer valid one.
 * Undefined means that no wait is known, which happens only for statuses other than 429.
 */
export function retryDelay(
  reply: { status: number; headers?: { get(name: string): string | null } },
  body: unknown,
): number | undefined {
  // A missing header becomes an empty string, which is neither a number nor a date and so adds no
  // hint.
  const header = (reply.headers?.get('Retry-After') ?? '').trim();
  const stated = isRecord(body) ? body.retryAfterMs : undefined;
  return longestHint(reply.status, [stated, headerDelay(header)]);
}

function failureKind(status: unknown, code: unknown, reason: unknown): ApiFailureClass['kind'] {
  // The status is tested before code and reason, so a 429 is always rate_limited, even with a
  // reason that would mean something else on a 503.
  if (status === 429) return 'rate_limited';
  if (status !== 503) return 'other';
  // Both parts are needed: RATE_LIMITED on a 503 with the reason 'warming' stays 'other', and with
  // 'provider_rate_limited' it becomes provider_unavailable.
  if (code === 'RATE_LIMITED' && reason === 'limiter_unavailable') return 'limiter_unavailable';
  if (reason === 'provider_rate_limited') return 'provider_unavailable';
  if (code === 'AGG_PROVIDER_UNAVAILABLE') return 'provider_unavailable';
  return code === 'AUTH_UNAVAILABLE' ? 'auth_unavailable' : 'other';
}

/**
 * Takes an ApiError, a plain object of the same form, or something else entirely; null comes out
 * as 'other' with no further fields.
 */
export function classifyApiFailure(failure: unknown): ApiFailureClass {
  const { status, code, details, retryAfterMs } = fieldsOf(failure);
  const detail = fieldsOf(details);
  // Finding the value in the list gives the literal type and turns an unknown reason into
  // undefined, so failureKind sees known reasons only.
  const reason = REASONS.find((known) => known === detail.reason);
  const bucket = BUCKETS.find((known) => known === detail.bucket);
  const kind = failureKind(status, code, reason);
  // A wait is withheld when the limiter itself is unavailable, even if the reply states one: 5000
  // in both places still gives none. For other kinds the error's own hint and the one in its
  // details compete.
  const retry =
    kind === 'limiter_unavailable'
      ? undefined
      : longestHint(status, [retryAfterMs, detail.retryAfterMs]);
  const provider = detail.providerStatus;
  // Spreading false or undefined adds no key, which is how refused values disappear. A
  // providerStatus is kept only from 400 to 599, so 302 is left out.
  return {
    kind,
    ...(typeof status === 'number' && Number.isInteger(status) && { status }),
    ...(typeof code === 'string' && { code }),
    ...(reason && { reason }),
    ...(bucket && { bucket }),
    ...(retry !== undefined && { retryAfterMs: retry }),
    ...(typeof provider === 'number' &&
      Number.isInteger(provider) &&
      provider >= 400 &&
      provider <= 599 && { providerStatus: provider }),
  };
}

export function describe(code: string, status: number, body: unknown): string {
  // Comes first because a missing sign-in outranks whatever the code says: HANDLE_TAKEN with 401
  // still reads as not signed in.
  if (status === 401) return 'Not signed in.';
  if (code === 'CONTENT_NOT_ALLOWED') {
    // A field that is missing or not a string becomes '', which has no entry, so the general text
    // about disallowed words is used.
    const field = isRecord(body) && typeof body.field === 'string' ? body.field : '';
    return own(REFUSED_FIELD_TEXTS, field) ?? CONTENT_NOT_ALLOWED_TEXT;
  }
  // The body is passed as details so that its reason can pick the class. RATE_LIMITED with 503 has
  // no text of its own, and reads as the limiter being unavailable only through that reason.
  return (
    own(CODE_TEXTS, code) ?? KIND_TEXTS[classifyApiFailure({ status, code, details: body }).kind]
  );
}

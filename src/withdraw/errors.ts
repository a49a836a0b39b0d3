import { isRecord } from '../lib/record';
import { isOperationPending } from '../money/operationState';
import { ApiError } from '../server/apiError';

export const WITHDRAWAL_HALT_CODES = [
  'WITHDRAWALS_HALTED',
  'WITHDRAWAL_PILOT_ACCOUNT_REQUIRED',
  'AGG_PILOT_ACCOUNT_REQUIRED',
];
/** What these say would be wrong of a withdrawal that was sent already. */
export const STATUS_CHECK_CODES = [
  'AGG_UNSUPPORTED_DESTINATION',
  'AGG_SETTLEMENT_CHAIN_UNAVAILABLE',
  'AGG_INVALID_DESTINATION',
  'AGG_DESTINATION_CHANGED',
  'AGG_PREVIEW_CHANGED',
  'AGG_PREVIEW_NOT_FOUND',
  'AGG_WALLETS_PREPARING',
  'AGG_WALLET_MISMATCH',
];

export const reason = (error: unknown): string =>
  error instanceof Error ? error.message : 'Could not check this withdrawal. Please try again.';

/** Why the server refused what was sent: it has to hold also once that which stood in the way is over. */
export const refusalReason = (error: unknown): string =>
  isOperationPending(error)
    ? 'An earlier claim, order or withdrawal was still open, so this one was refused.'
    : reason(error);

/** The marks that the withdrawal client leaves on its failures. */
export const flagged = (
  error: unknown,
  mark: 'withdrawalConfirming' | 'withdrawalRefused' | 'withdrawalNotSent',
): boolean => isRecord(error) && error[mark] === true;

export const isHalt = (error: unknown): boolean =>
  error instanceof ApiError && WITHDRAWAL_HALT_CODES.includes(error.code);

export const isFundingDisabled = (error: unknown): boolean =>
  isRecord(error) && error.code === 'LEGACY_FUNDING_DISABLED';

export const QUOTE_TIMEOUT_TEXT = 'Getting a quote took too long. No money was moved. Try again.';

export const quoteTimedOut = (error: unknown): boolean =>
  error instanceof ApiError &&
  (error.code === 'REQUEST_TIMEOUT' ||
    (error.status === 503 && error.code === 'AGG_EXECUTION_UNAVAILABLE'));

export const previewReason = (error: unknown): string =>
  quoteTimedOut(error) ? QUOTE_TIMEOUT_TEXT : reason(error);

export const statusReason = (error: unknown): string =>
  error instanceof ApiError && STATUS_CHECK_CODES.includes(error.code)
    ? 'We couldn’t refresh this withdrawal’s status. It’s still saved; check again shortly.'
    : reason(error);

import { isRecord } from '../lib/record';
import { ApiError } from '../server/apiError';

const HALT_CODES = [
  'WITHDRAWALS_HALTED',
  'WITHDRAWAL_PILOT_ACCOUNT_REQUIRED',
  'AGG_PILOT_ACCOUNT_REQUIRED',
];
/** What these say would be wrong of a withdrawal that was sent already. */
const STATUS_CHECK_CODES = [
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

/** The marks that the withdrawal client leaves on its failures. */
export const flagged = (
  error: unknown,
  mark: 'withdrawalConfirming' | 'withdrawalRefused' | 'withdrawalNotSent',
): boolean => isRecord(error) && error[mark] === true;

export const isHalt = (error: unknown): boolean =>
  error instanceof ApiError && HALT_CODES.includes(error.code);

export const isFundingDisabled = (error: unknown): boolean =>
  isRecord(error) && error.code === 'LEGACY_FUNDING_DISABLED';

export function previewReason(error: unknown): string {
  const timedOut =
    error instanceof ApiError &&
    (error.code === 'REQUEST_TIMEOUT' ||
      (error.status === 503 && error.code === 'AGG_EXECUTION_UNAVAILABLE'));
  return timedOut ? 'Getting a quote took too long. No money was moved. Try again.' : reason(error);
}

export const statusReason = (error: unknown): string =>
  error instanceof ApiError && STATUS_CHECK_CODES.includes(error.code)
    ? 'We couldn’t refresh this withdrawal’s status. It’s still saved; check again shortly.'
    : reason(error);

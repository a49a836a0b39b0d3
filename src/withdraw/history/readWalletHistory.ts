/*
 * Checks a request for wallet history and hands it to the reader of its category. The readers
 * share one signature and one result type, so callers need not know how many sources lie behind a
 * category.
 */
import { isShortText, valid } from '../../money/history/checks';
import { readCashbacks } from './readCashbacks';
import { readDeposits } from './readDeposits';
import { readWithdrawals } from './readWithdrawals';
import type { Options, WalletHistoryResult } from './sources';

export type WalletHistoryCategory = 'deposits' | 'withdrawals' | 'cashbacks';

const READERS: Record<
  WalletHistoryCategory,
  (userId: string, options: Options) => Promise<WalletHistoryResult>
> = { deposits: readDeposits, withdrawals: readWithdrawals, cashbacks: readCashbacks };

/** One category of a user's wallet history, from every money system that the account has used. */
export async function readWalletHistory(
  category: WalletHistoryCategory,
  userId: string,
  options: Options = {},
): Promise<WalletHistoryResult> {
  // hasOwn admits only the table's own keys; a plain `in` would also let through inherited names
  // such as `toString`.
  valid(isShortText(userId) && Object.hasOwn(READERS, category));
  // Throws before any request goes out if the caller has given up.
  options.beforeDispatch?.();
  return READERS[category](userId, options);
}

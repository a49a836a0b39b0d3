/*
 * Updates the balance kept for the next start from a fresh record: it saves the new one, discards
 * the old one or leaves it alone.
 */
import { fieldsOf } from '../lib/record';
import { isStaleCash, timeOf } from '../money/evidence';
import { type BalanceRecord, balanceView } from './balance';
import type { LastKnownBalances } from './lastKnownBalance';

/** Keeps what a read said for the next start, or forgets what it no longer bears out. */
export function rememberBalance(
  lastKnown: LastKnownBalances,
  identity: string,
  murnUserId: string,
  record: BalanceRecord,
  now: number,
): void {
  const { totalUsd, availableUsd } = balanceView(record, now);
  const { source } = record;
  // No total because the cash is stale says nothing against the kept balance, so it stays.
  if (totalUsd === null && isStaleCash(record)) return;
  if (totalUsd === null || record.fundingAuthority !== source) {
    lastKnown.discardLastKnownBalance(identity);
    return;
  }
  // Sources other than "agg", and times that can't be read, give NaN, and asOf falls back to now.
  const cashAsOf = source === 'agg' ? timeOf(fieldsOf(record.managedFunds).cashAsOf) : Number.NaN;
  lastKnown.saveLastKnownBalance(identity, {
    murnUserId,
    source,
    fundingAuthority: source,
    totalUsd,
    availableUsd,
    asOf: Number.isNaN(cashAsOf) ? now : cashAsOf,
  });
}

import {
  type AggAccount,
  accountEvidenceExpiresAt,
  executionReady,
  managedCashView,
  observedAt,
} from '../money/evidence';
import { serverNow } from '../server/serverClock';
import { type BalanceRecord, balanceDisplayView, balanceView } from '../wallet/balance';
import type { LastKnownBalance } from '../wallet/lastKnownBalance';

/** The part of the trading account that a balance record carries along. */
const accountOf = (record: BalanceRecord): AggAccount | null =>
  record.source === 'agg' && record.managedFunds !== undefined
    ? {
        source: 'agg',
        authority: record.fundingAuthority,
        ready: false,
        reason: record.reason,
        managedFunds: record.managedFunds,
        executionReady: record.executionReady,
      }
    : null;

export const NOT_AVAILABLE =
  'Withdrawals aren’t available for this account right now. Try again shortly.';

export function withdrawalAccountReady(record: BalanceRecord | null, now = serverNow()): boolean {
  if (!record) return false;
  const account = accountOf(record);
  return account ? executionReady(account, now) : balanceView(record, now).availableUsd !== null;
}

/** A record whose money can't be told counts as one that couldn't be read. */
export function tellsMoney(record: BalanceRecord): boolean {
  if (record.source === 'legacy') return true;
  const { managedFunds, verified } = record;
  return managedFunds === undefined
    ? verified
    : managedCashView(managedFunds, observedAt(managedFunds)) !== null;
}

/** When the record's figures were true, so that time passing doesn't lock the form. */
export function readAt(record: BalanceRecord | null, now = serverNow()): number {
  const observed = record?.source === 'agg' ? observedAt(record.managedFunds) : Number.NaN;
  return Number.isNaN(observed) ? now : observed;
}

export const evidenceExpiry = (record: BalanceRecord): number | null =>
  record.source === 'agg' && record.managedFunds
    ? accountEvidenceExpiresAt(accountOf(record))
    : null;

/** An account that was never used in the older money system has nothing to move out of it. */
export function oldWalletReadEmpty(record: BalanceRecord): boolean {
  const { totalUsd, availableUsd, venueWalletUsd } = balanceView(record, serverNow());
  return (
    [totalUsd, availableUsd, venueWalletUsd].every((usd) => usd === 0) &&
    /^0+$/.test(record.pendingAtomic ?? '')
  );
}

export type AvailableFigure = {
  /** What may be counted on right now. */
  spendable: number | null;
  shown: number | null;
  /** When the shown figure was true; null for one that may be counted on. */
  asOf: number | null;
};

type Known = {
  userId: string | null;
  lastKnown: LastKnownBalance | null;
  cashMovedAt: number | null;
};

export function availableFigure(
  record: BalanceRecord | null,
  { userId, lastKnown, cashMovedAt }: Known,
  now: number,
): AvailableFigure {
  const spendable = record ? balanceView(record, now).availableUsd : null;
  if (spendable !== null) return { spendable, shown: spendable, asOf: null };
  const display = record ? balanceDisplayView(record, now) : null;
  if (display && display.availableUsd !== null) {
    return { spendable, shown: display.availableUsd, asOf: display.asOf };
  }
  const usable =
    lastKnown !== null &&
    lastKnown.murnUserId === userId &&
    lastKnown.fundingAuthority === record?.fundingAuthority &&
    lastKnown.asOf > (cashMovedAt ?? 0);
  return usable && lastKnown.availableUsd !== null
    ? { spendable, shown: lastKnown.availableUsd, asOf: lastKnown.asOf }
    : { spendable, shown: null, asOf: null };
}

export function ago(time: number, now = serverNow()): string {
  const minutes = Math.max(1, Math.floor((now - time) / 60_000));
  return minutes < 60 ? `${minutes} min ago` : `${Math.floor(minutes / 60)} h ago`;
}

import {
  type AggAccount,
  accountEvidenceExpiresAt,
  buyableBalance,
  DISPLAY_CASH_MAX_READ_AGE_MS,
  displayCash,
  executionReady,
  heldDisplayCash,
  isStaleCash,
  spendableBalance,
} from '../money/evidence';
import type { EarlierBalance } from './earlierBalance';
import type { HeldCash, TradingRecord } from './tradingRecord';

export type TradingFigures = {
  /** Dollars that may be spent now. */
  balance: number | null;
  /** Cash to show while `balance` is unknown. */
  readCash: { availableUsd: number; asOf: number; maxable: boolean; label: string | null } | null;
  /** The part of either that a buy may use. */
  buyableUsd: number | null;
  /** What was available earlier, while nothing current is known. */
  lastKnown: EarlierBalance | null;
};

/** What other reads of the same person's account left behind. */
export type TradingMemory = {
  held: HeldCash | null;
  movedAt: number | null;
  earlier: () => EarlierBalance | null;
};

export function balanceAsOfLabel(time: number, now: number): string {
  const minutes = Math.max(1, Math.floor((now - time) / 60_000));
  return minutes < 60
    ? `Balance as of ${minutes} min ago`
    : `Balance as of ${Math.floor(minutes / 60)} h ago`;
}

export function tradingFigures(
  record: TradingRecord,
  memory: TradingMemory,
  now: number,
): TradingFigures {
  const { account, displayAccount } = record;
  const spendable = spendableBalance(account, now);
  const balance = spendable ?? spendableBalance(displayAccount, now);
  if (balance !== null) {
    const source = spendable === null ? displayAccount : account;
    return { balance, readCash: null, buyableUsd: buyableBalance(source), lastKnown: null };
  }

  const shown = account ?? displayAccount;
  const staleOnly = isStaleCash(shown);
  const { held, movedAt } = memory;
  const heldCounts = staleOnly && held !== null && (movedAt === null || held.at > movedAt);
  const cash = displayCash(shown, now) ?? (heldCounts ? heldDisplayCash(held.cash, now) : null);
  if (cash && cash.availableUsd !== null) {
    const { availableUsd, asOfMs, readAtMs, stale } = cash;
    const asOf = asOfMs ?? readAtMs ?? now;
    const current = !stale && readAtMs !== null && now - readAtMs <= DISPLAY_CASH_MAX_READ_AGE_MS;
    const label = current ? null : balanceAsOfLabel(asOf, now);
    return {
      balance,
      readCash: { availableUsd, asOf, maxable: current, label },
      buyableUsd: buyableBalance(shown),
      lastKnown: null,
    };
  }
  const bridges = record.loading || staleOnly;
  return {
    balance,
    readCash: null,
    buyableUsd: null,
    lastKnown: bridges ? memory.earlier() : null,
  };
}

/** Whether only the evidence of an account that could trade has run out. */
export function wasReadyUntilExpiry(account: AggAccount | null, now: number): boolean {
  const expiresAt = accountEvidenceExpiresAt(account);
  return expiresAt !== null && now > expiresAt && executionReady(account, expiresAt);
}

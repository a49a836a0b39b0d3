/*
 * Reads a user's balance from the system that owns it and turns the record into figures. The
 * legacy side is asked first, and the trading account only when that answer names agg as the
 * funding authority. The resulting record feeds two views, one with figures to count on and one
 * with figures to show. Both give null where no figure can be relied on.
 */
import { fieldsOf } from '../lib/record';
import {
  type AggAccount,
  DISPLAY_CASH_MAX_AGE_MS,
  managedBalanceView,
  managedDisplayCash,
  observedAt,
  usdOrNull,
} from '../money/evidence';
import {
  getAggAccount,
  ownedLegacyBalance,
  refreshActivatedAccount,
} from '../server/endpoints/trading';
import type { LegacyBalance } from '../server/records/trading';
import type { RequestOptions } from '../server/request';

export type LegacyBalanceRecord = Omit<LegacyBalance, 'source'> & { source: 'legacy' };

export type AggBalanceRecord = {
  source: 'agg';
  userId: string;
  fundingAuthority: 'agg';
  /**
   * Kept as the server sent it, unchecked. The view passes it through usdOrNull, and only when the
   * record is verified.
   */
  totalUsd: unknown;
  availableUsd: unknown;
  usdTotal: string;
  usdTotalAtomic: string;
  pendingAtomic: string;
  balances: unknown[];
  lastCreditedAt: null;
  verified: boolean;
  reason: unknown;
  legacyFunds?: unknown;
  /**
   * Absent and null differ: without the field the views fall back to the verified totals above,
   * while null means managed money that has no figures.
   */
  managedFunds?: unknown;
  executionReady?: boolean;
};

/** A user's balance, from whichever money system owns it. */
export type BalanceRecord = LegacyBalanceRecord | AggBalanceRecord;

/** Figures to count on. Null means that nobody may rely on one. */
export type BalanceView = {
  totalUsd: number | null;
  availableUsd: number | null;
  venueWalletUsd: number | null;
};

/** Figures to show, with their age. */
export type BalanceDisplayView = {
  totalUsd: number | null;
  availableUsd: number | null;
  asOf: number | null;
  stale: boolean;
  expired: boolean;
};

type GetBalanceOptions = RequestOptions & {
  refreshFunds?: boolean;
  readAccount?: () => Promise<AggAccount>;
};

export async function getBalance(
  userId: string,
  { refreshFunds = false, readAccount, ...options }: GetBalanceOptions = {},
): Promise<BalanceRecord> {
  const legacy = await ownedLegacyBalance(userId, options);
  if (legacy.fundingAuthority !== 'agg') return { ...legacy, source: 'legacy' };
  const read = readAccount ?? (() => getAggAccount(options));
  // A refresh wins over a given readAccount, which is then not called at all.
  const account = refreshFunds ? await refreshActivatedAccount(options) : await read();
  return aggBalanceResponse(userId, account);
}

export function aggBalanceResponse(userId: string, account: AggAccount): AggBalanceRecord {
  // Without ownership the managed funds are nulled, and verified and executionReady are false
  // whatever the account says.
  const owned = account.authority === 'agg';
  const { managedFunds } = account;
  const funds = fieldsOf(account.funds);
  return {
    source: 'agg',
    userId,
    fundingAuthority: 'agg',
    totalUsd: funds.totalUsd ?? null,
    availableUsd: funds.availableUsd ?? null,
    usdTotal: '0',
    usdTotalAtomic: '0',
    pendingAtomic: '0',
    balances: [],
    lastCreditedAt: null,
    verified: owned && funds.verified === true,
    reason: account.reason,
    legacyFunds: account.legacyFunds,
    ...(managedFunds === undefined
      ? {}
      : {
          managedFunds: owned ? managedFunds : null,
          executionReady: owned && account.executionReady === true,
        }),
  };
}

/**
 * Managed funds decide wherever the field is present, even as null. The available figure also
 * needs executionReady, so a paused account can have a total of 20 and nothing available.
 */
export function balanceView(record: BalanceRecord, now = Date.now()): BalanceView {
  if (record.source === 'legacy') return legacyView(record);
  if (record.managedFunds !== undefined) {
    const { totalUsd, availableUsd } = managedBalanceView(record.managedFunds, now);
    return {
      totalUsd,
      availableUsd: record.executionReady === true ? availableUsd : null,
      venueWalletUsd: null,
    };
  }
  return {
    totalUsd: record.verified ? usdOrNull(record.totalUsd) : null,
    availableUsd: record.verified ? usdOrNull(record.availableUsd) : null,
    venueWalletUsd: null,
  };
}

/** Without the noise of a sum, which would cost a cent where it is rounded down. */
const addUsd = (one: number, other: number): number => Number((one + other).toFixed(6));

/**
 * With usdTotal '12.5', venueWalletUsd 3 and no other figures, 12.5 is available and the total is
 * 15.5. A usable totalUsd on the record takes precedence over that sum.
 */
function legacyView(record: LegacyBalanceRecord): BalanceView {
  if (record.fundingAuthority !== 'legacy') {
    return { totalUsd: null, availableUsd: null, venueWalletUsd: null };
  }
  // Number('') is 0, so blank text has to be told apart here, or a missing figure would appear as
  // an empty balance.
  const written = String(record.usdTotal ?? '').trim();
  const availableUsd =
    usdOrNull(record.availableUsd) ?? (written ? usdOrNull(Number(written)) : null);
  const venueWalletUsd = usdOrNull(record.venueWalletUsd);
  const sum = availableUsd === null ? null : addUsd(availableUsd, venueWalletUsd ?? 0);
  return { totalUsd: usdOrNull(record.totalUsd) ?? sum, availableUsd, venueWalletUsd };
}

export function balanceDisplayView(record: BalanceRecord, now = Date.now()): BalanceDisplayView {
  if (record.source === 'legacy' || record.managedFunds === undefined) {
    const { totalUsd, availableUsd } = balanceView(record, now);
    return { totalUsd, availableUsd, asOf: null, stale: false, expired: false };
  }
  const cash = managedDisplayCash(record.managedFunds, record.executionReady === true, now);
  if (cash) {
    const { totalUsd, availableUsd, asOfMs, stale } = cash;
    return { totalUsd, availableUsd, asOf: asOfMs, stale, expired: false };
  }
  // Tells money too old to show from money without usable figures: funds observed 601 seconds ago
  // are expired, null funds are not.
  const expired = now - observedAt(record.managedFunds) > DISPLAY_CASH_MAX_AGE_MS;
  return { totalUsd: null, availableUsd: null, asOf: null, stale: false, expired };
}

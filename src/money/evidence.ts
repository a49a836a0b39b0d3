/*
 * Decides from an account as the server sent it whether it may trade, what it can spend, which
 * balance may be shown and which message explains a refusal. An account without `managedFunds` is
 * judged by `funds` and `ready`, any other by `managedFunds` and `executionReady`.
 * `managedCashView` accepts or rejects managed funds as a whole, and the checks for trading,
 * spending and display build on it. Trading and spending are judged at the current time, display
 * as of the read, with a longer age limit. Nothing is remembered between calls.
 */
import { asSent, type Read, record } from '../lib/reader';
import { fieldsOf, isRecord } from '../lib/record';
import { isFigure } from '../lib/shape';

export { OPERATION_PENDING_MESSAGE } from './texts';

export const EVIDENCE_FRESH_MS = 60_000;
export const VERIFIED_FUNDS_FRESH_MS = 120_000;
/**
 * How far a time may lie ahead of the local clock and still count, since two clocks seldom agree
 * exactly.
 */
export const CLOCK_SLACK_MS = 5_000;
/**
 * Counted from the read and far longer than the window for spending: a figure may be shown when it
 * can no longer be spent.
 */
export const DISPLAY_CASH_MAX_AGE_MS = 600_000;
export const DISPLAY_CASH_MAX_READ_AGE_MS = 60_000;

export const ACCOUNT_RESTRICTED_MESSAGE =
  'This account is restricted. To sell an existing holding, open its venue position in Portfolio.';

/**
 * These stop trading even when the record is otherwise valid. The remaining issues affect which
 * figures are given, not whether the account may trade.
 */
export const BLOCKING_CASH_ISSUES = [
  'directory_unavailable',
  'duplicate_identity',
  'metadata_mismatch',
  'inconsistent_cash',
] as const;
/**
 * Cash may be shown under these; a single issue outside this list hides it.
 */
export const DISPLAYABLE_CASH_ISSUES = ['availability_unavailable', 'stale_cash'] as const;
/**
 * A closed list: one issue that isn't in it makes the whole record invalid, so a new one has to be
 * added here first.
 */
export const MANAGED_CASH_ISSUES = [
  ...BLOCKING_CASH_ISSUES,
  ...DISPLAYABLE_CASH_ISSUES,
  'unclassified_cash',
  'cash_unavailable',
] as const;
export type ManagedCashIssue = (typeof MANAGED_CASH_ISSUES)[number];

/**
 * A null figure means unknown, not zero. Where both figures are known, `availableUsd` is never
 * above `totalUsd` in a record that passed `isManagedCash`.
 */
export type ManagedFunds = {
  basis: 'agg_managed_v1';
  observedAt: string;
  cashAsOf: string | null;
  totalUsd: number | null;
  availableUsd: number | null;
  /** No part of what makes funds valid: `isUsd` has to judge it. */
  buyableUsd?: unknown;
  unclassifiedGroups: number;
  issues: ManagedCashIssue[];
};

/** As the server sends it: the rules below judge each field where they use it. */
export const readAggAccount = record({
  source: asSent,
  authority: asSent,
  ready: asSent,
  reason: asSent,
  funds: asSent,
  legacyFunds: asSent,
  /** Only an account of the older kind has no such field. */
  managedFunds: asSent,
  executionReady: asSent,
});
export type AggAccount = Read<typeof readAggAccount>;

export type DisplayCash = {
  totalUsd: number | null;
  availableUsd: number | null;
  /**
   * The time the figures hold for, while `readAtMs` is when they were read. For an older account
   * both are `verifiedAt`.
   */
  asOfMs: number | null;
  readAtMs: number | null;
  stale: boolean;
};

/**
 * As many as there are known issues, so a list without repeats always fits.
 */
const MAX_ISSUES = 8;

/**
 * NaN stands for any unreadable time. Comparisons with it are false, so such a time fails each
 * window check without a test of its own.
 */
export const timeOf = (value: unknown): number =>
  typeof value === 'string' ? Date.parse(value) : Number.NaN;

export const observedAt = (funds: unknown): number => timeOf(fieldsOf(funds).observedAt);

const timeOrNull = (value: unknown): number | null => {
  const time = timeOf(value);
  return Number.isNaN(time) ? null : time;
};

export const isUsd = (value: unknown): value is number => isFigure(value) && value >= 0;

export const usdOrNull = (value: unknown): number | null => (isUsd(value) ? value : null);

const isUsdOrNull = (value: unknown): value is number | null => value === null || isUsd(value);

/**
 * Both ends are included: with a window of 60,000 ms, ages from −5,000 to 60,000 ms pass.
 */
const within = (time: number, now: number, windowMs: number): boolean =>
  Number.isFinite(now) && time - now <= CLOCK_SLACK_MS && now - time <= windowMs;

const among = (list: readonly string[], value: unknown): boolean =>
  typeof value === 'string' && list.includes(value);

export function fresh(time: unknown, now = Date.now(), windowMs = EVIDENCE_FRESH_MS): boolean {
  return within(timeOf(time), now, windowMs);
}

/**
 * Freshness is judged against the `now` given, so a caller can check an older record as of its own
 * read.
 */
function isManagedCash(funds: unknown, now: number): funds is ManagedFunds {
  if (!isRecord(funds) || funds.basis !== 'agg_managed_v1' || !fresh(funds.observedAt, now))
    return false;
  const { cashAsOf, totalUsd, availableUsd, unclassifiedGroups, issues } = funds;
  if (cashAsOf !== null && timeOrNull(cashAsOf) === null) return false;
  if (!isUsdOrNull(totalUsd) || !isUsdOrNull(availableUsd)) return false;
  if (typeof unclassifiedGroups !== 'number' || !Number.isSafeInteger(unclassifiedGroups))
    return false;
  if (unclassifiedGroups < 0) return false;
  if (!Array.isArray(issues) || issues.length > MAX_ISSUES) return false;
  if (!issues.every((issue) => among(MANAGED_CASH_ISSUES, issue))) return false;
  // Without a time for the cash, or with groups still unclassified, no figure can be vouched for:
  // a total of 20 beside a null `cashAsOf` rejects the record.
  const unknownCash = cashAsOf === null || unclassifiedGroups > 0;
  if (unknownCash && (totalUsd !== null || availableUsd !== null)) return false;
  return totalUsd === null || availableUsd === null || availableUsd <= totalUsd;
}

export function managedCashView(funds: unknown, now = Date.now()): ManagedFunds | null {
  return isManagedCash(funds, now) ? funds : null;
}

export function executionReady(account: AggAccount | null, now = Date.now()): boolean {
  if (account?.source !== 'agg' || account.authority !== 'agg') return false;
  // Only undefined marks the older kind. Null fails further down instead of falling back on
  // `funds`.
  if (account.managedFunds === undefined) {
    const { verified, verifiedAt } = fieldsOf(account.funds);
    return (
      account.ready === true && verified === true && fresh(verifiedAt, now, VERIFIED_FUNDS_FRESH_MS)
    );
  }
  const cash = managedCashView(account.managedFunds, now);
  return (
    account.executionReady === true &&
    cash !== null &&
    !cash.issues.some((issue) => among(BLOCKING_CASH_ISSUES, issue))
  );
}

/**
 * The earliest moment at which one of the account's times leaves its window. It looks at times
 * alone, not at whether the account is ready.
 */
export function accountEvidenceExpiresAt(account: AggAccount | null): number | null {
  if (!account) return null;
  const ends =
    account.managedFunds === undefined
      ? [timeOf(fieldsOf(account.funds).verifiedAt) + VERIFIED_FUNDS_FRESH_MS]
      : [
          observedAt(account.managedFunds) + EVIDENCE_FRESH_MS,
          timeOf(fieldsOf(account.managedFunds).cashAsOf) + EVIDENCE_FRESH_MS,
        ];
  // One NaN would make the minimum NaN, and an empty list would make it Infinity.
  const known = ends.filter((end) => !Number.isNaN(end));
  return known.length > 0 ? Math.min(...known) : null;
}

export function managedBalanceView(
  funds: unknown,
  now = Date.now(),
): { totalUsd: number | null; availableUsd: number | null } {
  const cash = managedCashView(funds, now);
  // A record read just now can hold older cash, so `cashAsOf` has to be fresh as well. The one
  // issue let through here withholds only the available figure.
  if (
    !cash ||
    !fresh(cash.cashAsOf, now) ||
    cash.issues.some((issue) => issue !== 'availability_unavailable')
  ) {
    return { totalUsd: null, availableUsd: null };
  }
  return {
    totalUsd: cash.totalUsd,
    availableUsd: cash.issues.length > 0 ? null : cash.availableUsd,
  };
}

export function managedDisplayCash(
  funds: unknown,
  ready: boolean,
  now = Date.now(),
): DisplayCash | null {
  const readAtMs = observedAt(funds);
  if (!within(readAtMs, now, DISPLAY_CASH_MAX_AGE_MS)) return null;
  // Taken as of its own read, the record passes the 60 s window whatever its age now; the check
  // above has already set the limit of ten minutes.
  const cash = managedCashView(funds, readAtMs);
  if (!cash || cash.cashAsOf === null) return null;
  if (!cash.issues.every((issue) => among(DISPLAYABLE_CASH_ISSUES, issue))) return null;
  const availableUsd =
    ready && !cash.issues.includes('availability_unavailable') ? cash.availableUsd : null;
  if (cash.totalUsd === null && availableUsd === null) return null;
  // Staleness compares the cash with the read, not with the present: cash of 390 s ago read 300 s
  // ago was 90 s old, hence stale.
  return {
    totalUsd: cash.totalUsd,
    availableUsd,
    asOfMs: timeOf(cash.cashAsOf),
    readAtMs,
    stale: cash.issues.includes('stale_cash') || !fresh(cash.cashAsOf, readAtMs),
  };
}

/**
 * `availability_unavailable` may accompany `stale_cash`, but an empty list of issues gives false.
 */
export function staleOnlyManagedCash(funds: unknown): boolean {
  const cash = managedCashView(funds, observedAt(funds));
  return (
    cash?.issues.includes('stale_cash') === true &&
    cash.issues.every((issue) => among(DISPLAYABLE_CASH_ISSUES, issue))
  );
}

/** Right after money moved the server may know the cash only from before. */
export const isStaleCash = (record: { source?: unknown; managedFunds?: unknown } | null): boolean =>
  record?.source === 'agg' && staleOnlyManagedCash(record.managedFunds);

export function displayCash(account: AggAccount | null, now = Date.now()): DisplayCash | null {
  if (account?.source !== 'agg' || account.authority !== 'agg') return null;
  if (account.managedFunds !== undefined) {
    // Judged as of the read, so a figure doesn't vanish while it may still be shown.
    const readyWhenRead = executionReady(account, observedAt(account.managedFunds));
    return managedDisplayCash(account.managedFunds, readyWhenRead, now);
  }
  const availableUsd = spendableBalance(account, now);
  if (availableUsd === null) return null;
  const { verifiedAt, totalUsd } = fieldsOf(account.funds);
  const verifiedAtMs = timeOrNull(verifiedAt);
  return {
    totalUsd: usdOrNull(totalUsd),
    availableUsd,
    asOfMs: verifiedAtMs,
    readAtMs: verifiedAtMs,
    stale: false,
  };
}

/**
 * Keeps an earlier figure on show, as a copy marked stale. `readAtMs` is carried over, so holding
 * it again and again doesn't prolong its life.
 */
export function heldDisplayCash(cash: DisplayCash | null, now = Date.now()): DisplayCash | null {
  if (!cash || cash.readAtMs === null || !within(cash.readAtMs, now, DISPLAY_CASH_MAX_AGE_MS))
    return null;
  return { ...cash, stale: true };
}

export function spendableBalance(account: AggAccount | null, now = Date.now()): number | null {
  if (!account || !executionReady(account, now)) return null;
  if (account.managedFunds !== undefined)
    return managedBalanceView(account.managedFunds, now).availableUsd;
  return usdOrNull(fieldsOf(account.funds).availableUsd);
}

/**
 * Compares the two figures alone, without regard to age or issues. A buyable amount above the
 * available one gives null.
 */
export function buyableBalance(
  record: { source?: unknown; managedFunds?: unknown } | null,
): number | null {
  if (record?.source !== 'agg') return null;
  const { buyableUsd, availableUsd } = fieldsOf(record.managedFunds);
  return isUsd(buyableUsd) && typeof availableUsd === 'number' && buyableUsd <= availableUsd
    ? buyableUsd
    : null;
}

/**
 * Here the smaller amount wins: 12 buyable of 15 available gives 12. Without a valid `buyableUsd`
 * the available amount stands.
 */
export function spendableAvailableUsd(funds: unknown, availableUsd: number | null): number | null {
  const { buyableUsd } = fieldsOf(funds);
  if (typeof availableUsd !== 'number') return null;
  return isUsd(buyableUsd) ? Math.min(buyableUsd, availableUsd) : availableUsd;
}

/**
 * Parts of reasons, not whole ones: `mentions` finds them anywhere in the text.
 */
const SETUP_REASONS = [
  'SETUP_REQUIRED',
  'CREDENTIALS_REQUIRED',
  'TRUSTED_PROXY_REQUIRED',
  'EXECUTION_DISABLED',
  'LIVE_MODE_REQUIRED',
];
const PAUSED_REASONS = ['HALTED', 'DISABLED'];
const PROCESSING_REASONS = ['LEGACY', 'RECONCILIATION', 'PENDING', 'OBLIGATION'];

const mentions = (reason: string, words: string[]): boolean =>
  words.some((word) => reason.includes(word));

export function tradingSetupMessage(reason: string | null): string | null {
  return mentions(reason ?? '', SETUP_REASONS)
    ? 'Trading is unavailable while Murn finishes setup. You can view your account in Profile.'
    : null;
}

export function tradingReadinessMessage(account: AggAccount | null): string {
  const reason = typeof account?.reason === 'string' ? account.reason : '';
  // Setup has to come before the paused reasons, because `EXECUTION_DISABLED` contains `DISABLED`
  // too.
  const setup = tradingSetupMessage(reason);
  if (setup) return setup;
  if (mentions(reason, PAUSED_REASONS))
    return 'Trading is temporarily paused. Please check again shortly.';
  if (reason === 'FUNDING_ACTIVATION_REQUIRED' || reason === 'AGG_FUNDING_UNVERIFIED') {
    return 'Verify your existing balance to activate trading.';
  }
  if (mentions(reason, PROCESSING_REASONS)) {
    return 'Your balance needs to finish processing before trading can be activated.';
  }
  // A missing reason, one that isn't text and one that matches nothing all end here.
  return 'Your trading balance could not be verified. Refresh your account to try again.';
}

export function isAccountRestriction(code: string): boolean {
  return code === 'ACCOUNT_RESTRICTED' || code === 'AGG_ACCOUNT_RESTRICTED';
}

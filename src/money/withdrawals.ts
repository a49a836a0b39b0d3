/*
 * Validates and matches withdrawals of two money systems, told apart by their source field. A
 * preview is checked before use, a withdrawal saved on the device is checked when read back, and
 * server rows are then matched to it by its ids and request. Matched rows are reduced to one set
 * of outcomes in which doubt stays "pending". Amounts travel as decimal strings and become BigInt
 * for arithmetic, so large values keep their precision.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord } from '../lib/record';
import { isAtomicAmount, isPositiveAtomic, millionthsOf } from './atomic';
import { timeOf } from './evidence';
import { isOperationState, type OperationState } from './operationState';

export type AggWithdrawalRequest = {
  amountAtomic: string;
  tokenSymbol: string;
  destinationChainId: number;
  destinationAddress: string;
};
export type LegacyWithdrawalRequest = {
  asset: 'USDC';
  amountAtomic: string;
  chain: string;
  address: string;
};

/**
 * withdrawalId is optional; both row matchers compare it only when it is set, and otherwise rely
 * on the rest of the saved data.
 */
type PendingBase = {
  userId: string;
  idempotencyKey: string;
  createdAt: number;
  withdrawalId?: string;
};
export type PendingAggWithdrawal = PendingBase & {
  source: 'agg';
  previewId: string;
  expiresAt?: string;
  request: AggWithdrawalRequest;
};
export type PendingLegacyWithdrawal = PendingBase & {
  source: 'legacy';
  request: LegacyWithdrawalRequest;
};

/** A withdrawal as it is saved on the device before it is sent. */
export type PendingWithdrawal = PendingAggWithdrawal | PendingLegacyWithdrawal;

/** The managed money system's row of a withdrawal. */
export type AggWithdrawal = {
  id: string;
  userId: string;
  kind: 'withdrawal';
  idempotencyKey: string;
  state: OperationState;
  terminal: boolean;
  reasonCode?: string | null;
  createdAt?: string;
  updatedAt?: string;
  request: AggWithdrawalRequest & { previewId: string; decimals?: number; tokenAddress?: string };
  snapshot?: {
    status?: string;
    completedAmountAtomic?: string | null;
    completedAmountRaw?: string | null;
    feeAtomic?: string | null;
    refusal?: string | null;
    legs?: unknown;
    proofs?: unknown;
  } | null;
};

/** The legacy money system's row of a withdrawal. */
export type LegacyWithdrawal = {
  withdrawalId: string;
  amountAtomic: string;
  asset: string;
  chain: string;
  address: string;
  state: string;
  txHash?: string | null;
  createdAt?: string;
  updatedAt?: string;
};

/**
 * The source field decides the row's type, so testing it lets the compiler narrow the row.
 */
export type WithdrawalEntry =
  { source: 'agg'; row: AggWithdrawal } | { source: 'legacy'; row: LegacyWithdrawal };

export const entryId = (entry: WithdrawalEntry): string =>
  entry.source === 'agg' ? entry.row.id : entry.row.withdrawalId;

export type WithdrawalOutcome =
  'pending' | 'confirmed' | 'partial' | 'refunded' | 'not_sent' | 'failed';

/**
 * With max set, the preview determines the amount and amountAtomic is not compared.
 */
export type WithdrawalPreviewRequest = AggWithdrawalRequest & { max?: true };
export type WithdrawalPreview = {
  previewId: string;
  amountAtomic: string;
  pricingStatus: string;
  receiveAmountAtomic: string;
  feeAtomic: string;
  expiresAt: string;
  debitAtomic?: string;
  maxDebitAtomic?: string;
};

/** No send can still arrive this long after the withdrawal was built, so the server may close its key. */
export const AGG_RESOLVE_AFTER_MS = 90_000;
const RESOLVE_AFTER_EXPIRY_MS = 30_000;

const TOKENS = ['USDC', 'USDC.e', 'USDT'];
const LEGACY_CHAINS = ['base', 'polygon', 'solana'];
const MAX_DECIMALS = 77;

const isAddress = (value: unknown): boolean =>
  typeof value === 'string' && /^(0x[\da-fA-F]{40}|[1-9A-HJ-NP-Za-km-z]{32,44})$/.test(value);

/**
 * Saved data is checked as unknown input: first the owner and the fields both systems share, then
 * the request by its source. An unknown source falls through to the last return and is refused
 * there.
 */
export function isPendingWithdrawal(value: unknown, userId: string): value is PendingWithdrawal {
  if (!isRecord(value) || typeof value.userId !== 'string' || value.userId !== userId) return false;
  if (!isOpaqueId(value.idempotencyKey)) return false;
  const { createdAt, withdrawalId, request } = value;
  // resolveDue subtracts this time from the device clock, so NaN, fractions and negative times are
  // kept out.
  if (typeof createdAt !== 'number' || !Number.isSafeInteger(createdAt) || createdAt < 0)
    return false;
  if (withdrawalId !== undefined && withdrawalId !== '' && !isOpaqueId(withdrawalId)) return false;
  if (!isRecord(request) || !isPositiveAtomic(request.amountAtomic)) return false;
  if (value.source === 'legacy') {
    return (
      request.asset === 'USDC' &&
      LEGACY_CHAINS.some((chain) => chain === request.chain) &&
      isAddress(request.address)
    );
  }
  // The expiry has to parse when present, because resolveDue would compare against NaN and the
  // withdrawal would never become due.
  return (
    value.source === 'agg' &&
    isOpaqueId(value.previewId) &&
    (value.expiresAt === undefined ||
      (isOpaqueId(value.expiresAt) && !Number.isNaN(Date.parse(value.expiresAt)))) &&
    TOKENS.some((token) => token === request.tokenSymbol) &&
    Number.isSafeInteger(request.destinationChainId) &&
    Number(request.destinationChainId) > 0 &&
    isAddress(request.destinationAddress)
  );
}

/**
 * Whether the server may be asked to close the withdrawal's key. The device noted when it was built,
 * the server when its preview ends, so each time is held against its own clock.
 */
export function resolveDue(
  { createdAt, expiresAt }: PendingAggWithdrawal,
  { deviceNow, serverNow }: { deviceNow: number; serverNow: number },
): boolean {
  // A device clock set back far counts as long ago.
  const isOld = Math.abs(deviceNow - createdAt) >= AGG_RESOLVE_AFTER_MS;
  // Without a saved expiry the age on the device decides alone. With one, an expiry at 120000 is
  // over from server time 150000 onwards.
  const isOver =
    expiresAt === undefined || serverNow >= Date.parse(expiresAt) + RESOLVE_AFTER_EXPIRY_MS;
  // Both conditions must hold, so one clock running ahead is not enough when an expiry is saved.
  return isOld && isOver;
}

/** The letter case of a 0x address only guards it against typos. */
export const sameAddress = (given: unknown, address: string): boolean =>
  typeof given === 'string' && address.startsWith('0x')
    ? given.toLowerCase() === address.toLowerCase()
    : given === address;

/**
 * The user, idempotency key and preview tie the row to the saved withdrawal, and the request must
 * agree as well. Amounts are compared as text, so the same value written differently would not
 * match. The address goes through sameAddress because the server may list a 0x address in other
 * letters.
 */
export function aggRowMatches(row: unknown, saved: PendingAggWithdrawal): row is AggWithdrawal {
  if (!isRecord(row) || !isRecord(row.request)) return false;
  const { request } = row;
  return (
    row.userId === saved.userId &&
    row.kind === 'withdrawal' &&
    row.idempotencyKey === saved.idempotencyKey &&
    isOpaqueId(row.id) &&
    (!saved.withdrawalId || row.id === saved.withdrawalId) &&
    request.previewId === saved.previewId &&
    request.amountAtomic === saved.request.amountAtomic &&
    request.tokenSymbol === saved.request.tokenSymbol &&
    request.destinationChainId === saved.request.destinationChainId &&
    sameAddress(request.destinationAddress, saved.request.destinationAddress) &&
    isOperationState(row)
  );
}

/**
 * A legacy row's type carries neither user nor idempotency key, so the match rests on address,
 * amount, asset and chain. A saved withdrawalId, once known, narrows it to a single id.
 */
export function legacyRowMatches(
  row: unknown,
  saved: PendingLegacyWithdrawal,
): row is LegacyWithdrawal {
  if (!isRecord(row) || !isOpaqueId(row.withdrawalId)) return false;
  const { request } = saved;
  return (
    sameAddress(row.address, request.address) &&
    (!saved.withdrawalId || row.withdrawalId === saved.withdrawalId) &&
    row.amountAtomic === request.amountAtomic &&
    row.asset === request.asset &&
    row.chain === request.chain
  );
}

/**
 * Final outcomes need explicit evidence. In the legacy system just "confirmed" and "refunded" end
 * a withdrawal; other states, "failed" among them, stay pending.
 */
export function withdrawalOutcome(entry: WithdrawalEntry): WithdrawalOutcome {
  if (entry.source === 'legacy') {
    const { state } = entry.row;
    return state === 'confirmed' || state === 'refunded' ? state : 'pending';
  }
  const { row } = entry;
  // The flag and the state must both say that the row is terminal; if they disagree, it is still
  // pending.
  if (row.terminal !== true || row.state !== 'terminal') return 'pending';
  // This comes before the snapshot is read, because a withdrawal that was not sent may have none.
  if (row.reasonCode === 'AGG_NOT_SENT') return 'not_sent';
  const status = row.snapshot?.status;
  // Failure is decided before the amount check, since a failed withdrawal need not report anything
  // received.
  if (status === 'failed') return 'failed';
  // A "completed" or "partial" status counts only with a positive amount; with "0" or no readable
  // amount the row stays pending.
  if (!isPositiveAtomic(withdrawalCompletedAtomic(row))) return 'pending';
  if (status === 'completed') return 'confirmed';
  return status === 'partial' ? 'partial' : 'pending';
}

/** What arrived, in units of six decimals. */
export function withdrawalCompletedAtomic({ request, snapshot }: AggWithdrawal): string | null {
  const raw = snapshot?.completedAmountRaw;
  const decimals = request?.decimals;
  // An amount already in six decimals wins and is returned as it stands. The loose comparison lets
  // both null and undefined fall through to the raw amount.
  if (snapshot?.completedAmountAtomic != null) return snapshot.completedAmountAtomic;
  if (!isAtomicAmount(raw) || decimals === undefined || !Number.isSafeInteger(decimals))
    return null;
  if (decimals < 0 || decimals > MAX_DECIMALS) return null;
  // Rescales from the token's decimals to six: 12345678 raw units with eight decimals are
  // 0.12345678, or 123456 millionths once the rest is cut.
  return String(millionthsOf(raw, decimals));
}

/**
 * Accepts a preview only if it prices the requested amount, has not expired and names believable
 * debits. The amount and fee checks come before the BigInt conversions, which throw on malformed
 * text.
 */
export function validWithdrawalPreview(
  preview: unknown,
  request: WithdrawalPreviewRequest,
  now = Date.now(),
): preview is WithdrawalPreview {
  if (!isRecord(preview) || !isOpaqueId(preview.previewId)) return false;
  // For a maximum withdrawal the preview is compared with itself, so the next line effectively
  // tests only that its amount is positive.
  const expected = request.max ? preview.amountAtomic : request.amountAtomic;
  if (preview.amountAtomic !== expected || !isPositiveAtomic(expected)) return false;
  // Written as a negated comparison so that a NaN time is refused too.
  if (preview.pricingStatus !== 'quoted' || !(timeOf(preview.expiresAt) > now)) return false;
  if (!isPositiveAtomic(preview.receiveAmountAtomic) || !isAtomicAmount(preview.feeAtomic))
    return false;

  const amount = BigInt(expected);
  // A debit may run from the amount itself to twice the amount: for 3000000, 6000000 passes and
  // 6000001 does not.
  const plausible = (debit: unknown): debit is string =>
    isAtomicAmount(debit) && BigInt(debit) >= amount && BigInt(debit) <= 2n * amount;
  const { debitAtomic, maxDebitAtomic } = preview;
  // Debits are optional, and null counts as absent; one that is given must be plausible.
  if (debitAtomic != null && !plausible(debitAtomic)) return false;
  if (maxDebitAtomic == null) return true;
  // The maximum must cover the stated debit as well, when there is one.
  return (
    plausible(maxDebitAtomic) &&
    (debitAtomic == null || BigInt(maxDebitAtomic) >= BigInt(debitAtomic))
  );
}

/** What the withdrawal takes from the balance, fees included. */
export function withdrawalDebitAtomic(
  preview: WithdrawalPreview | null | undefined,
  amountAtomic: string | null,
): string | null {
  // Without a preview the debit is unknown, which is told apart from zero by null.
  if (!preview) return null;
  // A debit stated by the preview is used directly, and amountAtomic is then not looked at.
  if (isAtomicAmount(preview.debitAtomic)) return preview.debitAtomic;
  const { receiveAmountAtomic, feeAtomic } = preview;
  if (
    !isAtomicAmount(amountAtomic) ||
    !isAtomicAmount(receiveAmountAtomic) ||
    !isAtomicAmount(feeAtomic)
  )
    return null;
  // The larger of the two figures is used. For an amount of 5000000 with 5000000 received and a
  // fee of 20000, 5020000 leaves the balance; if the fee came out of the amount, the sum would not
  // exceed it and the amount stands.
  const spent = BigInt(receiveAmountAtomic) + BigInt(feeAtomic);
  return spent > BigInt(amountAtomic) ? String(spent) : amountAtomic;
}

/**
 * An empty list has nothing pending and gives false.
 */
export function hasPendingHistory(entries: readonly WithdrawalEntry[]): boolean {
  return entries.some(isPendingEntry);
}

/**
 * Narrower than the outcome "pending": legacy rows do not count, nor does a terminal agg row whose
 * result is still unclear, such as one completed with an amount of "0".
 */
export function isPendingEntry(entry: WithdrawalEntry): boolean {
  return (
    entry.source === 'agg' &&
    entry.row.state === 'pending' &&
    withdrawalOutcome(entry) === 'pending'
  );
}

/*
 * Turns withdrawal records of unknown shape into wallet history items, with one builder for legacy
 * records and one for agg rows. Both read the record through the imported checks, collect labelled
 * details in display order, and return them beside a headline amount, a time and a state. The agg
 * builder works out the received amount first, because the state, the headline and the choice of
 * links depend on it. The hash readers at the end take rows that nobody has checked and answer
 * with an empty list where they find nothing usable.
 */
import { isRecord, type UnknownRecord } from '../../lib/record';
import { isAtomicAmount, isPositiveAtomic, millionthsOf } from '../atomic';
import { isOperationState } from '../operationState';
import { chainIdName, chainName, explorer, isEvmHash, normalisedHash } from './chains';
import {
  instant,
  isShortText,
  isWhole,
  optionalOwner,
  owner,
  recordOf,
  shortText,
  valid,
} from './checks';
import {
  amount,
  detail,
  type HistoryDetail,
  type HistoryTone,
  headline,
  MOST_DECIMALS,
  type WalletHistoryItem,
} from './item';

const MOST_PROOFS = 100;
const POLYGON = 137;
const EVM_ADDRESS = /^0x[\da-fA-F]{40}$/;
/**
 * A decimal number without leading zeros, a colon and 64 hex digits: "12:0x…" fits, "012:0x…" does
 * not.
 */
const BLOCK_REF = /^(?:0|[1-9]\d*):0x[\da-fA-F]{64}$/;
const LONGEST_BLOCK_REF = 256;

/**
 * Callers give `settled` only final tones, so `pending` is true just where the tone is 'pending'.
 */
type State = { status: string; tone: HistoryTone; pending: boolean };

const settled = (status: string, tone: HistoryTone): State => ({ status, tone, pending: false });
const waiting = (status: string): State => ({ status, tone: 'pending', pending: true });

function legacyState(state: unknown): State {
  if (state === 'confirmed') return settled('Confirmed', 'success');
  if (state === 'refunded') return settled('Refunded', 'neutral');
  // A failed legacy withdrawal is still waiting: it settles only when its state becomes
  // 'refunded'. An unknown state also waits, as "Pending".
  return waiting(state === 'failed' ? 'Refund pending' : 'Pending');
}

export function legacyWithdrawal(value: unknown, userId: string): WalletHistoryItem {
  const record = recordOf(value);
  optionalOwner(record, userId);
  const id = shortText(record.withdrawalId);
  const chain = shortText(record.chain);
  const address = shortText(record.address);
  const requested = amount(record.amountAtomic, record.asset);
  const details: HistoryDetail[] = [];
  detail(details, 'Requested amount', requested);
  detail(details, 'Network', chainName(chain));
  detail(details, 'To', address, true);
  detail(details, 'Withdrawal ID', id, true);
  detail(details, 'Transaction ID', record.txHash, true);
  const explorerUrl = explorer(chain, record.txHash);
  return {
    id: `withdrawal:legacy:${id}`,
    title: `To ${chainName(chain)} wallet`,
    amount: headline(requested, '−'),
    at: instant(record.createdAt),
    ...legacyState(record.state),
    details,
    ...(explorerUrl && { explorerUrl }),
  };
}

/** What arrived, with all its digits; null while nothing did. */
function receivedText(request: UnknownRecord, snapshot: UnknownRecord): string | null {
  const { completedAmountRaw: raw, completedAmountAtomic: atomic } = snapshot;
  const { decimals, tokenSymbol } = request;
  // Null and undefined both mean that a figure was not told. Anything else has to be an atomic
  // amount, even where the branch below would not use it.
  if (raw != null) valid(isAtomicAmount(raw));
  if (atomic != null) valid(isAtomicAmount(atomic));
  // The raw figure is preferred, but it can only be scaled when the decimals are known. A raw
  // 150000000 with 8 decimals is 1.5, so an atomic figure beside it has to be 1500000.
  if (isAtomicAmount(raw) && decimals != null) {
    valid(isWhole(decimals, 0, MOST_DECIMALS));
    // A token may be finer than dollars are written: its dust has no place in the other figure.
    if (isAtomicAmount(atomic)) valid(millionthsOf(raw, Number(decimals)) === BigInt(atomic));
    // A raw zero ends here as null and does not fall back to the atomic figure.
    return isPositiveAtomic(raw) ? amount(raw, tokenSymbol, decimals) : null;
  }
  return isPositiveAtomic(atomic) ? amount(atomic, tokenSymbol) : null;
}

/**
 * Nothing settles before `terminal` is true, whatever the snapshot's status says. 'AGG_NOT_SENT'
 * is tested first so that it wins over that status.
 */
function aggState(row: UnknownRecord, status: unknown, received: boolean): State {
  if (row.terminal === true) {
    if (row.reasonCode === 'AGG_NOT_SENT') return settled('Not sent', 'danger');
    if (status === 'failed') return settled('Failed', 'danger');
    if (status === 'completed' && received) return settled('Confirmed', 'success');
    if (status === 'partial' && received) return settled('Partially received', 'neutral');
  }
  // Terminal rows can land here too: 'completed' with a received amount of zero keeps "Confirming"
  // and does not claim success.
  return waiting('Confirming');
}

/** `credited`: the hashes of deposits into the user's own wallet, by which a returned withdrawal is known. */
export function aggWithdrawal(
  value: unknown,
  userId: string,
  credited: ReadonlySet<string> = new Set(),
): WalletHistoryItem {
  const row = recordOf(value);
  owner(row.userId, userId);
  // `isOperationState` ties `state` to `terminal`, which lets `aggState` go by the flag alone.
  valid(row.kind === 'withdrawal' && isOperationState(row));
  const id = shortText(row.id);
  const request = recordOf(row.request);
  const snapshot = recordOf(row.snapshot);
  valid(isWhole(request.destinationChainId, 1));
  const address = shortText(request.destinationAddress);
  const requested = amount(request.amountAtomic, request.tokenSymbol);
  const received = receivedText(request, snapshot);

  const state = aggState(row, snapshot.status, received !== null);
  // Goes by the wording that `aggState` returns, so a label changed there has to change here as
  // well.
  const arrived = state.status === 'Confirmed' || state.status === 'Partially received';
  // `withdrawalHashes` returns normalised hashes, so `credited` has to hold them in the same form
  // to match.
  const returned = withdrawalHashes(row).some((hash) => credited.has(hash));
  const network = chainIdName(Number(request.destinationChainId));
  const receipts = arrived ? polygonWithdrawalReceipts(row) : [];

  const details: HistoryDetail[] = [];
  if (received) detail(details, 'Received amount', received);
  detail(details, 'Requested amount', requested);
  detail(details, 'Network', network);
  detail(details, 'To', address, true);
  if (returned) detail(details, 'Returned to', 'Your Murn balance');
  detail(details, 'Withdrawal ID', id, true);
  if (snapshot.feeAtomic != null) {
    detail(details, 'Estimated fee', amount(snapshot.feeAtomic, request.tokenSymbol));
  }
  if (snapshot.legs != null) {
    valid(Array.isArray(snapshot.legs));
    // A leg without a readable hash keeps its place as undefined, so the second of two legs is
    // "Transaction 2" whether or not the first has a hash.
    const hashes = snapshot.legs.map(hashOf);
    hashes.forEach((hash, index) => {
      detail(
        details,
        hashes.length === 1 ? 'Transaction ID' : `Transaction ${index + 1}`,
        hash,
        true,
      );
    });
  }
  receipts.forEach((hash, index) => {
    const place = receipts.length === 1 ? '' : ` ${index + 1}`;
    detail(details, `Received transaction ID${place}`, hash, true);
  });

  // A hash without an explorer link is dropped, and the first link left also serves as the single
  // `explorerUrl`.
  const explorerUrls = receipts.flatMap((hash) => explorer('polygon', hash) ?? []);
  return {
    id: `withdrawal:agg:${id}`,
    title: returned ? 'Returned to your Murn wallet' : `To ${network} wallet`,
    amount: headline(arrived && received ? received : requested, '−'),
    at: instant(row.createdAt),
    ...state,
    details,
    ...(explorerUrls[0] && { explorerUrl: explorerUrls[0], explorerUrls }),
  };
}

/**
 * Any short text counts as a hash here; the stricter EVM test is made where Polygon receipts are
 * proven.
 */
const hashOf = (value: unknown): string | undefined =>
  isRecord(value) && isShortText(value.txHash) ? value.txHash : undefined;

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Every transaction of a withdrawal, on its way and at its end. */
export function withdrawalHashes({ snapshot }: { snapshot?: unknown }): string[] {
  if (!isRecord(snapshot)) return [];
  // Legs come before proofs, and a hash named by both appears twice.
  return [...listOf(snapshot.legs), ...listOf(snapshot.proofs)].flatMap((one) => {
    const hash = hashOf(one);
    return hash === undefined ? [] : [normalisedHash(hash)];
  });
}

/**
 * Only `one` is tested against the pattern, as equality then binds `other` to it. Comparing a
 * value with itself therefore asks whether it is an address.
 */
const sameHex = (one: unknown, other: unknown): boolean =>
  typeof one === 'string' &&
  typeof other === 'string' &&
  EVM_ADDRESS.test(one) &&
  one.toLowerCase() === other.toLowerCase();

type Settled = { terminal?: unknown; reasonCode?: unknown; request?: unknown; snapshot?: unknown };

/** The transactions that are proven to have paid this withdrawal out on Polygon. */
export function polygonWithdrawalReceipts(row: Settled): string[] {
  const { request, snapshot } = row;
  if (row.terminal !== true || row.reasonCode === 'AGG_NOT_SENT') return [];
  if (!isRecord(request) || request.destinationChainId !== POLYGON || !isRecord(snapshot))
    return [];
  if (snapshot.status !== 'completed' && snapshot.status !== 'partial') return [];
  const proofs = listOf(snapshot.proofs);
  const { destinationAddress, tokenAddress } = request;
  // Too many proofs yield no receipts at all, not the first hundred.
  if (proofs.length > MOST_PROOFS) return [];
  if (tokenAddress != null && !sameHex(tokenAddress, tokenAddress)) return [];
  const hashes = proofs.flatMap((proof) => {
    if (!isRecord(proof) || !isEvmHash(proof.txHash)) return [];
    // All conditions must hold together. Where the request names no token, the proof's token is
    // compared with itself and need only be an address.
    const { chainId, chainNamespace, recipient, amountRaw, blockRef } = proof;
    const proven =
      chainId === POLYGON &&
      chainNamespace === `eip155:${POLYGON}` &&
      sameHex(recipient, destinationAddress) &&
      sameHex(proof.tokenAddress, tokenAddress ?? proof.tokenAddress) &&
      isPositiveAtomic(amountRaw) &&
      typeof blockRef === 'string' &&
      blockRef.length <= LONGEST_BLOCK_REF &&
      BLOCK_REF.test(blockRef);
    return proven ? [proof.txHash.toLowerCase()] : [];
  });
  // The hashes are already in lower case, so two spellings of one transaction collapse into one.
  return [...new Set(hashes)];
}

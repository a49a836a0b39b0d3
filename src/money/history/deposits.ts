/*
 * Turns deposit records of two money systems into the same kind of history row. Required fields
 * are checked first and a bad one throws, while an optional detail with no usable text is just
 * left out. The row ids carry a different prefix for each system, so a row of one cannot take the
 * id of the other.
 */
import { isRecord } from '../../lib/record';
import { isAtomicAmount } from '../atomic';
import {
  chainIdName,
  chainKeyOf,
  chainName,
  explorer,
  hasSixDecimalUsdc,
  normalisedHash,
} from './chains';
import { instant, isShortText, isWhole, optionalOwner, recordOf, shortText, valid } from './checks';
import {
  AMOUNT_UNAVAILABLE,
  amount,
  detail,
  type HistoryDetail,
  headline,
  isSymbol,
  type WalletHistoryItem,
} from './item';

const MOST_TOKEN_DECIMALS = 36;

/**
 * The unknown state counts as pending, so a status this code does not know is not shown as final.
 */
const STATES = {
  confirmed: { status: 'Confirmed', tone: 'success', pending: false },
  expired: { status: 'Expired', tone: 'danger', pending: false },
  seen: { status: 'Pending', tone: 'pending', pending: true },
  other: { status: 'Status unavailable', tone: 'pending', pending: true },
} as const;

const legacyState = (status: unknown) =>
  status === 'confirmed' || status === 'expired' || status === 'seen'
    ? STATES[status]
    : STATES.other;

/**
 * The log index keeps apart several transfers in one transaction. The hash is normalised, so one
 * hex hash in two letter cases still gives one id.
 */
export const legacyDepositId = (chain: string, txHash: string, logIndex: unknown): string =>
  `deposit:legacy:${chain}:${normalisedHash(txHash)}:${logIndex}`;

export const aggDepositId = (id: unknown): string => `deposit:agg:${id}`;

/** A transfer of nothing: thieves send them so that their address is copied for the next payment. */
export const isEmptyTransfer = (record: unknown): boolean =>
  isRecord(record) && (record.amountRaw ?? record.amountAtomic) === '0';

/** A deposit as the older money system saw it; null for a payout that came back, which is none. */
export function depositItem(value: unknown, userId: string): WalletHistoryItem | null {
  const record = recordOf(value);
  optionalOwner(record, userId);
  const chain = shortText(record.chain);
  const txHash = shortText(record.txHash);
  valid(isWhole(record.logIndex, 0) && isAtomicAmount(record.amountAtomic));
  const at = instant(record.seenAt);
  // This comes after the checks above, so a malformed record throws even when it is a payout that
  // came back.
  if (record.redemption === true) return null;
  // Any other value, such as 'yes', leaves open whether this is a deposit at all, so it throws
  // instead of being guessed.
  valid(record.redemption === undefined || record.redemption === false);

  // No precision is passed, so amount() uses its default of 6: '1500000' becomes '1.50 USDC'.
  const amountText = amount(record.amountAtomic, record.symbol);
  const details: HistoryDetail[] = [];
  detail(details, 'Amount', amountText);
  detail(details, 'Network', chainName(chain));
  detail(details, 'From', record.from, true);
  detail(details, 'To', record.to, true);
  detail(details, 'Transaction ID', txHash, true);
  detail(details, 'Token contract', record.token, true);
  // A missing time is skipped, but one that is present and malformed throws away the whole row.
  if (record.confirmedAt) detail(details, 'Confirmed at', instant(record.confirmedAt));
  if (record.expiredAt) detail(details, 'Expired at', instant(record.expiredAt));
  const explorerUrl = explorer(chain, txHash);
  return {
    id: legacyDepositId(chain, txHash, record.logIndex),
    title: `From ${chainName(chain)} wallet`,
    amount: headline(amountText, '+'),
    at,
    ...legacyState(record.status),
    details,
    ...(explorerUrl && { explorerUrl }),
  };
}

type TokenAmount = { decimals?: unknown; tokenSymbol: unknown; chainId: unknown };

/** The token's precision; null when neither the receipt nor its chain tells. */
export function aggDepositDecimals({ decimals, tokenSymbol, chainId }: TokenAmount): number | null {
  // A null falls through to the chain: USDC on 137 gives 6, while on 56 it stays null.
  if (typeof decimals === 'number') return decimals;
  return tokenSymbol === 'USDC' && hasSixDecimalUsdc(Number(chainId)) ? 6 : null;
}

/** A deposit receipt of the managed money system. */
export function aggDeposit(value: unknown, userId: string): WalletHistoryItem {
  const record = recordOf(value);
  optionalOwner(record, userId);
  const { amountRaw, tokenSymbol, chainId, status, source } = record;
  valid(record.type === 'deposit' && isAtomicAmount(amountRaw));
  const id = shortText(record.id);
  valid(isShortText(tokenSymbol) && isSymbol(tokenSymbol));
  // null says that the precision is unknown and is allowed; a missing field is not, nor is 37.
  valid(record.decimals === null || isWhole(record.decimals, 0, MOST_TOKEN_DECIMALS));
  valid(typeof chainId === 'string' && /^(?:0|[1-9]\d{0,15})$/.test(chainId));
  // Sixteen digits can go past the largest exact integer: 9999999999999999 fits the pattern above
  // and is stopped here.
  valid(Number.isSafeInteger(Number(chainId)));
  valid(status === 'pending' || status === 'confirmed');
  valid(source === 'connected_wallet' || source === 'external_wallet');
  const from = shortText(record.fromAddress);
  const txHash = shortText(record.txHash);
  const at = instant(record.createdAt);
  // The result is not used; the call is here to throw on a malformed time.
  instant(record.updatedAt);

  const network = chainIdName(Number(chainId));
  const decimals = aggDepositDecimals({ decimals: record.decimals, tokenSymbol, chainId });
  const amountText = decimals === null ? null : amount(amountRaw, tokenSymbol, decimals);
  const details: HistoryDetail[] = [];
  // Without a precision the digits are still shown, as '1500000 atomic units (USDC)', because
  // placing the decimal point would be a guess.
  if (amountText) detail(details, 'Amount', amountText);
  else detail(details, 'Raw amount', `${amountRaw} atomic units (${tokenSymbol})`);
  detail(details, 'Network', network);
  detail(details, 'From', from, true);
  detail(details, 'Transaction ID', txHash, true);
  detail(details, 'Deposit ID', id, true);
  const explorerUrl = explorer(chainKeyOf(Number(chainId)), txHash);
  // The state table has no 'pending' entry; a pending receipt shares the one for 'seen'.
  const state = STATES[status === 'confirmed' ? 'confirmed' : 'seen'];
  return {
    id: aggDepositId(id),
    title: `From ${network} wallet`,
    amount: amountText ? headline(amountText, '+') : AMOUNT_UNAVAILABLE,
    at,
    ...state,
    details,
    ...(explorerUrl && { explorerUrl }),
  };
}

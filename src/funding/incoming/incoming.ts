import { isRecord } from '../../lib/record';
import { aggDeposit, depositItem } from '../../money/history/deposits';
import { AMOUNT_UNAVAILABLE, type WalletHistoryItem } from '../../money/history/item';

/** A deposit that the user waits for. */
export type IncomingDeposit = {
  id: string;
  amount: string;
  network: string;
  from: string | null;
  /** When it was first seen. */
  at: string;
  confirmed: boolean;
  expired?: true;
  amountUnavailable?: true;
  txHash?: string;
  explorerUrl?: string;
  confirmedAt?: string;
};

export type IncomingPhase = 'waiting' | 'detected' | 'received' | 'expired';

type Wait = {
  since: number;
  /** What was there before the wait began. */
  known: ReadonlySet<string>;
  /** What was seen on its way, and is to be shown to its end. */
  followed?: ReadonlySet<string>;
  now: number;
};

const GRACE_MS = 60_000;
const EARLIER_MS = 86_400_000;

export const isOpen = ({ confirmed, expired }: IncomingDeposit): boolean => !confirmed && !expired;

function incoming(item: WalletHistoryItem, confirmedAt: unknown): IncomingDeposit {
  const detail = (wanted: string) => item.details.find(({ label }) => label === wanted)?.value;
  const txHash = detail('Transaction ID');
  const confirmed = item.tone === 'success';
  return {
    id: item.id,
    amount: item.amount,
    network: detail('Network') ?? '',
    from: detail('From') ?? null,
    at: item.at,
    confirmed,
    ...(item.tone === 'danger' && { expired: true }),
    ...(item.amount === AMOUNT_UNAVAILABLE && { amountUnavailable: true }),
    ...(txHash && { txHash }),
    ...(item.explorerUrl && { explorerUrl: item.explorerUrl }),
    ...(confirmed && typeof confirmedAt === 'string' && confirmedAt && { confirmedAt }),
  };
}

type ReadItem = (record: unknown, userId: string) => WalletHistoryItem | null;

/** Newest first; a record that doesn't hold up is left out. */
const incomingBy =
  (readItem: ReadItem, confirmationField: string) =>
  (records: readonly unknown[], userId: string): IncomingDeposit[] =>
    records
      .flatMap((record) => {
        try {
          const item = readItem(record, userId);
          return item && isRecord(record) ? [incoming(item, record[confirmationField])] : [];
        } catch {
          return [];
        }
      })
      .sort((a, b) => Date.parse(b.at) - Date.parse(a.at));

export const aggIncoming = incomingBy(aggDeposit, 'updatedAt');
export const legacyIncoming = incomingBy(depositItem, 'confirmedAt');

/** Parts the deposits of this wait from older ones that are, or were last seen, on their way. */
export function splitIncoming(
  deposits: readonly IncomingDeposit[],
  { since, known, followed, now }: Wait,
): { rows: IncomingDeposit[]; earlier: IncomingDeposit[] } {
  const isRow = ({ id, at }: IncomingDeposit) =>
    !known.has(id) && Date.parse(at) >= since - GRACE_MS;
  return {
    rows: deposits.filter(isRow),
    earlier: deposits.filter(
      (deposit) =>
        !isRow(deposit) &&
        (isOpen(deposit) || followed?.has(deposit.id)) &&
        Date.parse(deposit.at) >= now - EARLIER_MS,
    ),
  };
}

export function incomingPhase(deposits: readonly IncomingDeposit[]): IncomingPhase {
  if (deposits.length === 0) return 'waiting';
  if (deposits.some(isOpen)) return 'detected';
  return deposits.some(({ confirmed }) => confirmed) ? 'received' : 'expired';
}

/*
 * Reads withdrawals from the earlier system and, where the account uses it, the current one.
 * Current rows are turned into items with the help of the hashes credited to the user's wallet,
 * then the first few open ones are asked for singly to get a fresher state. A fresh record
 * replaces the listed item only if it is the same withdrawal. Failures in these extra lookups cost
 * accuracy or a note, but a record of another owner ends the whole read.
 */
import { isRecord, type UnknownRecord } from '../../lib/record';
import { normalisedHash } from '../../money/history/chains';
import {
  HistoryOwnerError,
  isShortText,
  optionalOwner,
  recordOf,
  unique,
  valid,
} from '../../money/history/checks';
import { aggWithdrawal, legacyWithdrawal } from '../../money/history/withdrawals';
import { getAggDeposits } from '../../server/endpoints/funding';
import {
  getAggWithdrawal,
  getAggWithdrawals,
  getWithdrawals,
} from '../../server/endpoints/trading';
import {
  bothSettled,
  finish,
  type HistorySource,
  listOf,
  MOST_AGG_RECORDS,
  MOST_ITEMS,
  noteOf,
  type Options,
  ownReply,
  readSources,
  refuseForeign,
  type Source,
  usesAgg,
  type WalletHistoryResult,
} from './sources';

/**
 * From this many rows on, a note says how many are shown, as the listing may not reach further
 * back.
 */
const NOTED_WITHDRAWALS = 50;
/**
 * Limits the extra requests that one read makes, which run side by side.
 */
const MOST_REREAD = 5;

export async function readWithdrawals(
  userId: string,
  options: Options,
): Promise<WalletHistoryResult> {
  const agg = await usesAgg(userId, options);
  options.beforeDispatch?.();
  const earlier: HistorySource = {
    label: 'Earlier withdrawal history',
    async read() {
      const reply = ownReply(await getWithdrawals(userId, MOST_ITEMS, options), userId);
      const rows = listOf(reply.withdrawals, MOST_ITEMS);
      const items = rows.map((row) => legacyWithdrawal(row, userId));
      unique(items);
      const full = rows.length === MOST_ITEMS;
      return {
        items,
        note: full ? `Showing the ${MOST_ITEMS} most recent earlier withdrawals.` : '',
      };
    },
  };
  const current: HistorySource = {
    label: 'Current withdrawal history',
    async read() {
      // Both requests start together. The credited hashes must be there before any row becomes an
      // item, as `aggWithdrawal` takes them.
      const [listing, credited] = await bothSettled(
        getAggWithdrawals(options),
        creditedHashes(userId, options),
      );
      // The listing as a whole may come without an owner.
      optionalOwner(listing, userId);
      const rows = listOf(recordOf(listing).withdrawals, MOST_AGG_RECORDS);
      return currentWithdrawals(rows, userId, options, credited);
    },
  };
  const { items, note } = await readSources(agg ? [earlier, current] : [earlier], options);
  return finish(items, [note], options);
}

/** What came into the user's own wallet, by which a withdrawal that came back is known. */
async function creditedHashes(userId: string, options: Options): Promise<Set<string>> {
  try {
    const reply = ownReply(await getAggDeposits({ limit: MOST_AGG_RECORDS, ...options }), userId);
    const deposits: unknown[] = Array.isArray(reply.deposits) ? reply.deposits : [];
    return new Set(
      deposits.flatMap((deposit) => {
        // Checked before the hash is used, so a foreign deposit throws instead of being passed
        // over.
        optionalOwner(deposit, userId);
        const hash = isRecord(deposit) ? deposit.txHash : undefined;
        return isShortText(hash) ? [normalisedHash(hash)] : [];
      }),
    );
  } catch (error) {
    // Other failures give an empty set: the withdrawals are still listed, only without the help of
    // the deposits.
    if (error instanceof HistoryOwnerError) throw error;
    return new Set();
  }
}

/**
 * What the user asked for, which stays fixed while the state of a withdrawal moves on.
 */
const SAME_REQUEST = [
  'previewId',
  'amountAtomic',
  'tokenSymbol',
  'destinationChainId',
  'destinationAddress',
];

/**
 * Compares identity and request but not state, since a changed state is the reason for asking. A
 * request that is not a record on either side means no match.
 */
function isSameWithdrawal(fresh: UnknownRecord, listed: UnknownRecord): boolean {
  const { request: asked } = fresh;
  const { request } = listed;
  return (
    fresh.id === listed.id &&
    fresh.idempotencyKey === listed.idempotencyKey &&
    isRecord(asked) &&
    isRecord(request) &&
    SAME_REQUEST.every((field) => asked[field] === request[field])
  );
}

async function currentWithdrawals(
  rows: readonly unknown[],
  userId: string,
  options: Options,
  credited: ReadonlySet<string>,
): Promise<Source> {
  const items = rows.map((row) => aggWithdrawal(row, userId, credited));
  unique(items);
  // Keeps each row's place, because `items` has one entry per row in the same order and the fresh
  // item must land on the same index.
  const open = rows.flatMap((row, place) =>
    isRecord(row) && row.terminal !== true ? [{ row, place }] : [],
  );
  // allSettled lets one lookup fail without losing the others. With six open rows, five are asked
  // for and the sixth keeps its listed state.
  const reread = await Promise.allSettled(
    open.slice(0, MOST_REREAD).map(async ({ row, place }) => {
      const reply = await getAggWithdrawal(String(row.id), options);
      options.beforeDispatch?.();
      optionalOwner(reply, userId);
      const fresh = ownReply(recordOf(reply).withdrawal, userId);
      // Throws before the assignment below, so a mismatched answer leaves the listed item as it
      // was.
      valid(isSameWithdrawal(fresh, row));
      items[place] = aggWithdrawal(fresh, userId, credited);
    }),
  );
  // A cancelled read also makes the lookups above reject. Asking again here ends it, where it
  // would otherwise pass for withdrawals that could not be updated.
  options.beforeDispatch?.();
  refuseForeign(reread);
  return {
    items,
    note: noteOf([
      rows.length >= NOTED_WITHDRAWALS &&
        `Showing the ${rows.length} most recent current-account withdrawals.`,
      (reread.some(({ status }) => status === 'rejected') || open.length > MOST_REREAD) &&
        'Some pending withdrawals could not be updated. Their last recorded status is shown.',
    ]),
  };
}

/*
 * Reads deposits from the earlier system and, for accounts that use it, the current one, then
 * cleans the joined list. Besides returning items, the two sources leave their raw records and the
 * user's withdrawal hashes in variables shared through the closure. Those are read only after both
 * sources have settled, first to merge double observations and then to hide entries that are no
 * deposits. A source that fails leaves its variables at their starting values, so the cleaning
 * simply has less to work with.
 */
import { hasControlCharacter } from '../../lib/opaqueId';
import { isRecord, type UnknownRecord } from '../../lib/record';
import { normalisedHash } from '../../money/history/chains';
import {
  HistoryOwnerError,
  optionalOwner,
  recordOf,
  unique,
  valid,
} from '../../money/history/checks';
import {
  aggDeposit,
  aggDepositDecimals,
  aggDepositId,
  depositItem,
  isEmptyTransfer,
} from '../../money/history/deposits';
import { withdrawalHashes } from '../../money/history/withdrawals';
import { getAggDeposits, getDeposits } from '../../server/endpoints/funding';
import { getAggWithdrawals } from '../../server/endpoints/trading';
import { legacyId, mergeDepositObservations } from './mergeDeposits';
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
  usesAgg,
  type WalletHistoryResult,
} from './sources';

/**
 * Accepts null or 1 to 4096 characters without whitespace or control characters; anything else
 * fails the check and with it the whole source.
 */
function cursor(value: unknown): string | null {
  if (value === null) return null;
  valid(typeof value === 'string' && /^\S{1,4096}$/.test(value) && !hasControlCharacter(value));
  return value;
}

/**
 * Null means that the check could not be made, which differs from an empty set, where the user has
 * no withdrawal hashes. Only a record of another owner is thrown on, since that must end the read.
 */
async function ownWithdrawalHashes(userId: string, options: Options): Promise<Set<string> | null> {
  try {
    const reply = await getAggWithdrawals(options);
    optionalOwner(reply, userId);
    const { withdrawals } = recordOf(reply);
    valid(Array.isArray(withdrawals));
    return new Set(withdrawals.flatMap((row) => withdrawalHashes(ownReply(row, userId))));
  } catch (error) {
    if (error instanceof HistoryOwnerError) throw error;
    return null;
  }
}

export async function readDeposits(userId: string, options: Options): Promise<WalletHistoryResult> {
  const agg = await usesAgg(userId, options);
  options.beforeDispatch?.();
  // Filled in by the `read` functions below, so they hold nothing useful before readSources has
  // returned.
  let observations: UnknownRecord[] = [];
  let receipts: UnknownRecord[] = [];
  let ownHashes: Set<string> | null = null;
  const earlier: HistorySource = {
    label: 'Earlier deposit history',
    async read() {
      const reply = ownReply(await getDeposits(userId, MOST_ITEMS, options), userId);
      const records = listOf(reply.deposits, MOST_ITEMS);
      // A record that gives no item is left out of the list but still counts towards the limit
      // below.
      const items = records.flatMap((record) => depositItem(record, userId) ?? []);
      unique(items);
      // Assigned after the checks above, so records from a refused reply never reach the merge.
      observations = records.filter(isRecord);
      const full = records.length === MOST_ITEMS;
      return { items, note: full ? `Showing the ${MOST_ITEMS} most recent earlier deposits.` : '' };
    },
  };
  const current: HistorySource = {
    label: 'Current deposit history',
    async read() {
      // The listing decides whether this source succeeds. A failed withdrawal lookup arrives as
      // null and costs only a note.
      const [listing, hashes] = await bothSettled(
        getAggDeposits({ limit: MOST_AGG_RECORDS, ...options }),
        ownWithdrawalHashes(userId, options),
      );
      const reply = ownReply(listing, userId);
      const records = listOf(reply.deposits, MOST_AGG_RECORDS);
      // The flag and the cursor must tell the same story: `hasMore` true with a null cursor is
      // refused, and so is false with a cursor.
      valid(reply.source === 'agg' && reply.hasMore === (cursor(reply.nextCursor) !== null));
      const items = records.map((record) => aggDeposit(record, userId));
      unique(items);
      receipts = records.filter(isRecord);
      ownHashes = hashes;
      const vague = receipts.some(
        ({ decimals, tokenSymbol, chainId }) =>
          aggDepositDecimals({ decimals, tokenSymbol, chainId }) === null,
      );
      return {
        items,
        note: noteOf([
          reply.hasMore === true && 'Showing up to 100 most recent current-account deposits.',
          vague &&
            'Some deposit amounts are unavailable because token precision could not be verified. Raw atomic units are shown in details.',
          ownHashes === null &&
            'Your withdrawals could not be checked, so a withdrawal returned to your Murn wallet may be listed here. Pull to refresh.',
        ]),
      };
    },
  };
  const { items, note } = await readSources(agg ? [earlier, current] : [earlier], options);
  // Merging and hiding both work by item id. An item is shown only if neither step has marked it.
  const merged = mergeDepositObservations(items, observations, receipts);
  const hidden = noDeposits(ownHashes, observations, receipts);
  return finish(
    merged.items.filter(({ id }) => !hidden.has(id)),
    [note, merged.note],
    options,
  );
}

/** Transfers of nothing, and the user's own withdrawals that came back, which are told of there. */
function noDeposits(
  hashes: ReadonlySet<string> | null,
  observations: readonly UnknownRecord[],
  receipts: readonly UnknownRecord[],
): Set<string> {
  // With null hashes the second test is undefined === true, hence false, and only empty transfers
  // are hidden.
  const isNone = (record: UnknownRecord) =>
    isEmptyTransfer(record) ||
    (typeof record.txHash === 'string' && hashes?.has(normalisedHash(record.txHash)) === true);
  // Ids are built by the same helpers that the merge uses, as the sets are compared with item ids.
  return new Set([
    ...observations.filter(isNone).map(legacyId),
    ...receipts.filter(isNone).map(({ id }) => aggDepositId(id)),
  ]);
}

/*
 * Supplies the steps that the category readers share: checking replies, running sources side by
 * side and finishing the result. A reader describes its sources, `readSources` settles them and
 * turns failures into notes, and `finish` sorts, trims and words the notice. Two kinds of failure
 * pass through that tolerance: a cancelled read, raised by `beforeDispatch`, and a record of
 * another owner.
 */
import { isRecord, type UnknownRecord } from '../../lib/record';
import { HistoryOwnerError, owner, recordOf, unique, valid } from '../../money/history/checks';
import type { WalletHistoryItem } from '../../money/history/item';
import { getLegacyBalance } from '../../server/endpoints/trading';

export type WalletHistoryResult = { items: WalletHistoryItem[]; notice?: string };

/**
 * `beforeDispatch` stops the work by throwing; its return value is not used.
 */
export type Options = { beforeDispatch?: () => void };
export type Source = { items: WalletHistoryItem[]; note?: string };
export type HistorySource = { label: string; read: () => Promise<Source> };

export const MOST_ITEMS = 200;
export const MOST_AGG_RECORDS = 100;

/**
 * Drops empty, false and undefined notes before joining, so conditions can be written in place:
 * ['', false, 'A.', 'B.'] gives 'A. B.'.
 */
export const noteOf = (notes: readonly (string | false | undefined)[]): string =>
  notes.filter(Boolean).join(' ');

/**
 * A list that is too long is refused, not cut: 201 records against a limit of 200 fail the check.
 */
export function listOf(value: unknown, most: number): unknown[] {
  valid(Array.isArray(value) && value.length <= most);
  return value;
}

/**
 * A reply that is no record goes to the owner check as undefined, so ownership is judged before
 * shape.
 */
export function ownReply(reply: unknown, userId: string): UnknownRecord {
  owner(isRecord(reply) ? reply.userId : undefined, userId);
  return recordOf(reply);
}

/** A record of somebody else outweighs every other failure. */
export function refuseForeign(results: readonly PromiseSettledResult<unknown>[]): void {
  for (const result of results) {
    if (result.status === 'rejected' && result.reason instanceof HistoryOwnerError) {
      throw result.reason;
    }
  }
}

/** Waits for both, so that nothing runs on after a failure. */
export async function bothSettled<A, B>(one: Promise<A>, other: Promise<B>): Promise<[A, B]> {
  // Owner errors are looked for on both sides first. Promise.all alone would report whichever
  // failure came first and could hide one.
  refuseForeign(await Promise.allSettled([one, other]));
  return Promise.all([one, other]);
}

/** Only an account that never left the older money system has nothing in the current one. */
export async function usesAgg(userId: string, options: Options): Promise<boolean> {
  const { fundingAuthority, source, executionProvider } = ownReply(
    await getLegacyBalance(userId, options),
    userId,
  );
  // An authority outside these three values stops the read, as guessing could leave out a whole
  // system.
  valid(
    fundingAuthority === 'legacy' || fundingAuthority === 'agg' || fundingAuthority === 'verifying',
  );
  // `verifying` counts as current, and so does `legacy` when either of the other two fields names
  // `agg`.
  return source === 'agg' || executionProvider === 'agg' || fundingAuthority !== 'legacy';
}

/** A source that fails is named and the others still show; a record of somebody else ends it all. */
export async function readSources(
  sources: readonly HistorySource[],
  { beforeDispatch }: Options,
): Promise<{ items: WalletHistoryItem[]; note: string }> {
  // `read` is called detached from its source object, so it must not rely on `this`.
  const results = await Promise.allSettled(sources.map(({ read }) => read()));
  // Asked before the results are judged, so a cancelled read ends as such and not as unavailable
  // sources.
  beforeDispatch?.();
  refuseForeign(results);
  const items: WalletHistoryItem[] = [];
  const notes = results.map((result, index) => {
    if (result.status === 'fulfilled') {
      items.push(...result.value.items);
      return result.value.note;
    }
    return `${sources[index]?.label} is currently unavailable. Pull to refresh.`;
  });
  // With a single source its failure alone leads here, so an empty list is never passed off as an
  // empty history.
  if (results.every(({ status }) => status === 'rejected')) {
    throw new Error('History is currently unavailable. Please try again.');
  }
  return { items, note: noteOf(notes) };
}

export function finish(
  items: readonly WalletHistoryItem[],
  notes: readonly string[],
  { beforeDispatch }: Options,
): WalletHistoryResult {
  beforeDispatch?.();
  // Each source has checked its own items; this covers ids that occur in two sources.
  unique(items);
  // Sorts a copy, newest first. Equal times give 0, and the id then decides, so the order stays
  // the same from one read to the next.
  const newestFirst = [...items].sort(
    (one, other) => Date.parse(other.at) - Date.parse(one.at) || one.id.localeCompare(other.id),
  );
  const notice = noteOf([
    ...notes,
    items.length > MOST_ITEMS && `Showing the ${MOST_ITEMS} most recent records available.`,
  ]);
  // 200 earlier and 100 current items give 300, of which the newest 200 remain. An empty notice
  // adds no key at all.
  return { items: newestFirst.slice(0, MOST_ITEMS), ...(notice && { notice }) };
}

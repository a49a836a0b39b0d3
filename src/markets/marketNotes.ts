/*
 * Collects the market ids whose notes belong on a page, reads those notes and merges them into one
 * list. Ids from a page's outcomes and lines are joined with the page's own id and the held one,
 * and the result goes to the reader as the list to ask for. The reader makes one request for all,
 * and falls back to single reads when the reply does not show that the server understood the list.
 */
import { isConditionId } from '../lib/conditionId';
import type { MarketDetail, MarketNote } from '../server/records/markets';

export type NoteSort = 'liked' | 'newest';

/**
 * Only whether `markets` is an array is looked at, never what is in it.
 */
type NotesReply = { notes: MarketNote[]; markets?: unknown };
type ReadNotes = (id: string, sort: NoteSort, ids: readonly string[]) => Promise<NotesReply>;

type Lines = readonly { conditionId: string }[];
type LineLists = Partial<
  Record<'moneyline' | 'spreads' | 'totals' | 'winner' | 'props' | 'other', Lines>
>;

const MAX_MARKETS = 50;
const MAX_FURTHER_READS = 5;

/** The markets whose notes belong on a page: its own, the one that the viewer holds, its lines. */
export function noteMarketIds(
  pageId: string,
  positionId: string | null | undefined,
  lineIds: readonly string[],
): string[] {
  // Keyed by lower case so that spellings of one id count once, while the value keeps the spelling
  // met first.
  const ids = new Map<string, string>();
  for (const id of [pageId, positionId, ...lineIds]) {
    if (isConditionId(id) && !ids.has(id.toLowerCase())) ids.set(id.toLowerCase(), id);
  }
  // The page's own id and the held one come first, so the limit cuts from the end of the lines.
  return [...ids.values()].slice(0, MAX_MARKETS);
}

export function pageLineIds(
  detail: Pick<MarketDetail, 'outcomes'> | null | undefined,
  board: LineLists | null | undefined,
): string[] {
  const { moneyline, spreads, totals, winner, props, other } = board ?? {};
  const lines = [moneyline, spreads, totals, winner, props, other].flatMap((list) => list ?? []);
  const ids = [
    ...(detail?.outcomes ?? []).map(({ id }) => id),
    ...lines.map(({ conditionId }) => conditionId),
  ];
  return ids.filter(isConditionId);
}

/**
 * Compares as plain text, which follows time as long as the stamps are ISO strings of one form.
 */
const descending = (a: string, b: string) => (a === b ? 0 : a < b ? 1 : -1);

/** A list that gains nothing keeps the order that the server gave it. */
export function mergeNotes(
  notes: readonly MarketNote[],
  more: readonly MarketNote[],
  sort: NoteSort,
): MarketNote[] {
  const known = new Set(notes.map(({ post }) => post.id));
  const added = more.filter(({ post }) => !known.has(post.id));
  if (added.length === 0) return [...notes];
  // Equal likes give 0, which lets the date decide; under 'newest' the date decides alone.
  return [...notes, ...added].sort(
    ({ post: a }, { post: b }) =>
      (sort === 'liked' ? b.likeCount - a.likeCount : 0) || descending(a.createdAt, b.createdAt),
  );
}

/** Some servers answer for the page's market alone; the nearest others are then read one by one. */
export async function readPageNotes(
  read: ReadNotes,
  marketId: string,
  sort: NoteSort,
  marketIds: readonly string[],
): Promise<MarketNote[]> {
  const { notes, markets } = await read(marketId, sort, marketIds);
  const others = marketIds.filter((id) => id.toLowerCase() !== marketId.toLowerCase());
  if (Array.isArray(markets) || others.length === 0) return notes;
  // Each read turns its own failure into an empty list, so one lost market does not reject them
  // all. The first read above has no such cover, and its error reaches the caller.
  const further = await Promise.all(
    others.slice(0, MAX_FURTHER_READS).map((id) =>
      read(id, sort, []).then(
        (reply) => reply.notes,
        () => [],
      ),
    ),
  );
  return further.reduce((merged, more) => mergeNotes(merged, more, sort), notes);
}

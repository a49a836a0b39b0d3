import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import { sameText } from '../../lib/sameText';
import { sameValue } from '../../lib/sameValue';
import {
  mergeNotes,
  type NoteSort,
  noteMarketIds,
  pageLineIds,
  readPageNotes,
} from '../../markets/marketNotes';
import { getMarketNotes } from '../../server/endpoints/markets';
import type { MarketNote } from '../../server/records/markets';
import { createReading } from '../../ui/reading';
import { useHeldWhile } from '../../ui/useHeldWhile';
import { useReading } from '../../ui/useReading';
import { usePage } from '../page';

/** A note that the viewer wrote here, and the market of its trade. */
export type OwnNote = { postId: string; marketId: string };

export type Notes = {
  /** Null until they have been read. */
  list: readonly MarketNote[] | null;
  /** When their reading began. */
  readAt: number;
  /** Read or failed. */
  settled: boolean;
  /** Nothing has come yet of the first read, or of one in another order. */
  loading: boolean;
  /** The last read came to nothing; what was there stays. */
  failed: boolean;
  /** The order of the list. */
  sort: NoteSort;
  setSort: (sort: NoteSort) => void;
  /** The markets whose notes belong on the page, its own first. */
  marketIds: readonly string[];
  /** Reads the list with a new note in it. */
  showWritten: (note: OwnNote) => void;
  again: () => void;
};

const NotesContext = createContext<Notes | null>(null);

export function useNotes(): Notes {
  const notes = useContext(NotesContext);
  if (!notes) throw new Error('Notes belong on a market’s page.');
  return notes;
}

type Wanted = { marketIds: readonly string[]; sort: NoteSort; written: OwnNote | null };

const pageNotes = createReading(
  'market notes',
  async ({ marketIds, sort, written }: Wanted): Promise<readonly MarketNote[]> => {
    const [pageId = ''] = marketIds;
    const notes = await readPageNotes(getMarketNotes, pageId, sort, marketIds);
    const isListed = notes.some(({ post }) => post.id === written?.postId);
    if (!written || isListed || sameText(written.marketId, pageId)) return notes;
    const further = await getMarketNotes(written.marketId, sort).catch(() => null);
    return mergeNotes(notes, further?.notes ?? [], sort);
  },
);

/** For a note that the server has deleted. */
export const removeNote = (postId: string) =>
  pageNotes.change((notes) => notes.filter(({ post }) => post.id !== postId));

/** Reads what traders say of the market, for the discussion and for the lists of holders. */
export function NotesProvider({ children }: { children: ReactNode }) {
  const { conditionId, detail, viewer, game, reloads } = usePage();
  const [wantedSort, setSort] = useState<NoteSort>('liked');
  const [written, setWritten] = useState<OwnNote | null>(null);
  const positionId = viewer.position?.conditionId;
  const idsKey = conditionId
    ? noteMarketIds(conditionId, positionId, pageLineIds(detail, game?.board)).join()
    : '';
  const marketIds = useMemo(() => idsKey.split(',').filter(Boolean), [idsKey]);
  const reading = useReading(
    pageNotes,
    conditionId ? { marketIds, sort: wantedSort, written } : null,
  );
  const { value, error, waiting, busy, again } = reading;
  useEffect(() => {
    if (reloads > 0) again();
  }, [reloads, again]);

  // The list stands until another one has come: in another order, or of more markets.
  const { list, readAt, sort } = useHeldWhile(value === undefined, {
    list: value ?? null,
    readAt: reading.readAt,
    sort: wantedSort,
  });
  const showWritten = useCallback(
    (note: OwnNote) => {
      // The same post with other words has to be asked for.
      if (sameValue(note, written)) again();
      else setWritten(note);
    },
    [written, again],
  );
  const isSorting = wantedSort !== sort;
  const failed = error !== undefined && !busy;
  if (isSorting && failed) setSort(sort);
  const loading = (waiting || busy) && (list === null || isSorting);
  const notes = useMemo(
    () => ({
      list,
      readAt,
      settled: !loading,
      loading,
      failed,
      sort,
      setSort,
      marketIds,
      showWritten,
      again,
    }),
    [list, readAt, loading, failed, sort, marketIds, showWritten, again],
  );
  return <NotesContext value={notes}>{children}</NotesContext>;
}

import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import {
  type NoteSort,
  noteMarketIds,
  pageLineIds,
  readPageNotes,
} from '../../markets/marketNotes';
import { getMarketNotes } from '../../server/endpoints/markets';
import type { MarketNote } from '../../server/records/markets';
import { createReading } from '../../ui/reading';
import { useReading } from '../../ui/useReading';
import { usePage } from '../page';

type NoteList = readonly MarketNote[];

export type Notes = {
  /** Null until they have been read. */
  list: NoteList | null;
  /** When their reading began. */
  readAt: number;
  /** Read or failed. */
  settled: boolean;
  /** Nothing has come yet of the first read, or of one in another order. */
  loading: boolean;
  /** The last read came to nothing; what was there stays. */
  failed: boolean;
  sort: NoteSort;
  setSort: (sort: NoteSort) => void;
  /** The markets whose notes belong on the page, its own first. */
  marketIds: readonly string[];
  /** For what the viewer does to them. */
  change: (next: (list: NoteList) => NoteList) => void;
  again: () => void;
};

const NotesContext = createContext<Notes | null>(null);

export function useNotes(): Notes {
  const notes = useContext(NotesContext);
  if (!notes) throw new Error('Notes belong on a market’s page.');
  return notes;
}

type Shown = { list: NoteList; readAt: number; sort: NoteSort };
type Wanted = { marketIds: readonly string[]; sort: NoteSort };

const pageNotes = createReading('market notes', async ({ marketIds, sort }: Wanted) => {
  const readAt = Date.now();
  const list = await readPageNotes(getMarketNotes, marketIds[0] ?? '', sort, marketIds);
  return { list, readAt };
});

/** Reads what traders say of the market, for the discussion and for the lists of holders. */
export function NotesProvider({ children }: { children: ReactNode }) {
  const { conditionId, detail, viewer, game, reloads } = usePage();
  const [sort, setSort] = useState<NoteSort>('liked');
  const positionId = viewer.position?.conditionId;
  const idsKey = conditionId
    ? noteMarketIds(conditionId, positionId, pageLineIds(detail, game?.board)).join()
    : '';
  const marketIds = useMemo(() => idsKey.split(',').filter(Boolean), [idsKey]);
  const { value, error, busy, again } = useReading(
    pageNotes,
    conditionId ? { marketIds, sort } : null,
  );
  useEffect(() => {
    if (reloads > 0) again();
  }, [reloads, again]);

  // The list outlives its reading: more markets may join it, and the viewer writes and deletes.
  const [shown, setShown] = useState<Shown | null>(null);
  useEffect(() => {
    if (value) setShown({ ...value, sort });
  }, [value, sort]);
  const change = useCallback<Notes['change']>(
    (next) => setShown((before) => before && { ...before, list: next(before.list) }),
    [],
  );

  const failed = error !== undefined && !busy;
  const loading = conditionId !== null && !failed && shown?.sort !== sort;
  const list = shown?.list ?? null;
  const readAt = shown?.readAt ?? 0;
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
      change,
      again,
    }),
    [list, readAt, loading, failed, sort, marketIds, change, again],
  );
  return <NotesContext value={notes}>{children}</NotesContext>;
}

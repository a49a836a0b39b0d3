/*
 * Reads who holds the outcomes of the page's market and hands the result to the components below
 * it through a context. The provider first settles which condition ids to read, then lets
 * useReadings fetch them, and last folds the replies into one value with holdersOf. Ids are
 * lowercased on every path, because a rung, a request and a status lookup must agree on the same
 * key. Rungs outside the first rows are read only after a component calls request for them.
 */
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import type { TradersSummary } from '../../markets/types';
import { useModerationSlot } from '../../people/moderationSlot';
import { getMarketHolders } from '../../server/endpoints/markets';
import type { MarketHolders } from '../../server/records/markets';
import { createReading } from '../../ui/reading';
import { useReadings } from '../../ui/useReading';
import { ladderRowsOf } from '../marketClass';
import { usePage } from '../page';
import { FIRST_ROWS } from '../pageView';
import type { HolderRow } from './HolderLine';
import { holdersOf } from './holderRows';
import type { HoldersStatus } from './TopHolders';

const marketHolders = createReading(
  'holders',
  (conditionId: string, signal) => getMarketHolders(conditionId, undefined, signal),
  { ofMoney: true, keptMs: 60_000 },
);

export type Holders = {
  byOutcome: ReadonlyMap<string, HolderRow[]>;
  traders?: TradersSummary;
  /** Of a row that is a market of its own, by its id; else of the page's market. */
  statusOf: (conditionId?: string) => HoldersStatus;
  unavailable: boolean;
  /** Reads the holders of a rung that was not among the first ones. */
  request: (conditionId?: string) => void;
};

/**
 * What useHolders gives outside a provider, and the base of the provider's own value while there
 * is nothing to read. Its status stays 'loading'.
 */
const NO_HOLDERS: Holders = {
  byOutcome: new Map(),
  statusOf: () => 'loading',
  unavailable: false,
  request: () => {},
};
const HoldersContext = createContext(NO_HOLDERS);
export const useHolders = () => useContext(HoldersContext);

export function HoldersProvider({ children }: { children: ReactNode }) {
  const { conditionId, detail, view, marketClass } = usePage();
  const [asked, setAsked] = useState<readonly string[]>([]);
  // A ladder needs at least two rows here. With a single one the list is empty, and the page's own
  // condition id is read instead.
  const rungs = useMemo(() => {
    const rows = ladderRowsOf(view).map(({ id, name }) => ({ id: id.toLowerCase(), name }));
    return rows.length > 1 ? rows : [];
  }, [view]);

  const ids = useMemo(() => {
    // Nothing is read until the page has both its id and its detail, nor for a coin market.
    if (!conditionId || !detail || marketClass.coinMarket) return [];
    if (rungs.length === 0) return [conditionId.toLowerCase()];
    const ahead = rungs.slice(0, FIRST_ROWS).map(({ id }) => id);
    // Asked ids stay in state when the view changes, so those that are no longer a rung are
    // dropped. The Set then removes repeats: first rows a and b with b and d asked give a, b, d.
    const further = asked.filter((id) => rungs.some((rung) => rung.id === id));
    return [...new Set([...ahead, ...further])];
  }, [conditionId, detail, marketClass, rungs, asked]);
  const readings = useReadings(marketHolders, ids, { showsReads: true });
  const { isBlocked } = useModerationSlot();

  const request = useCallback((id?: string) => {
    if (!id) return;
    const key = id.toLowerCase();
    // Returning the same array for a known id lets React skip the update, so repeated requests
    // cost no new reading.
    setAsked((known) => (known.includes(key) ? known : [...known, key]));
  }, []);

  const holders = useMemo((): Holders => {
    if (!conditionId || ids.length === 0) return { ...NO_HOLDERS, request };
    const replies = new Map<string, MarketHolders>();
    const statuses = new Map<string, HoldersStatus>();
    // Readings are paired with ids by position alone, so both lists must keep the same order.
    for (const [at, { value, error, isReading }] of readings.entries()) {
      const id = ids[at] ?? '';
      if (value) replies.set(id, value);
      // An error outranks a value: earlier rows stay in the replies while the status says
      // 'unavailable'. A value that is being read again gets no status, which statusOf turns into
      // 'loading'.
      if (error !== undefined) statuses.set(id, 'unavailable');
      else if (value && !isReading) statuses.set(id, 'ready');
    }
    const own = conditionId.toLowerCase();
    return {
      ...holdersOf(replies, conditionId, rungs, isBlocked),
      // Without rungs any id answers for the page's own market, as that is the one key read.
      statusOf: (id = own) => statuses.get(rungs.length > 0 ? id.toLowerCase() : own) ?? 'loading',
      unavailable: [...statuses.values()].includes('unavailable'),
      request,
    };
  }, [conditionId, ids, readings, rungs, request, isBlocked]);
  return <HoldersContext value={holders}>{children}</HoldersContext>;
}

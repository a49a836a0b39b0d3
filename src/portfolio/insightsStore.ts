import { createListeners } from '../lib/listeners';
import type { InsightsTimeframe } from '../server/records/insights';
import type { LastKnownBalance } from '../wallet/lastKnownBalance';
import { insightsCashChangesAt } from './cashView';
import { createInsightsCache } from './insightsCache';
import type { InsightsData } from './insightsData';
import { createOwnedCash } from './ownedCash';
import type { Standings } from './standing';

export const NOT_LOADED = 'Insights could not be refreshed. Please try again.';

type Published = { data: InsightsData | null; loading: boolean; error: string | null };

export type ShownInsights = Published & {
  /** When the cash on the screen grows old, without any news. */
  changesAt: number | null;
};

/** One period on the screen; each load of it, and each time it is left, has a number. */
type Scope = {
  timeframe: InsightsTimeframe;
  isActive: boolean;
  revision: number;
  state: Published | null;
};

type Setup = {
  identity: string | null;
  now: () => number;
  cashMovedAt: () => number;
  lastKnown: () => LastKnownBalance | null;
  standings: Standings;
};

/** What one person's screen shows of the portfolio, and what is remembered behind it. */
export function createInsightsStore({ identity, standings, ...setup }: Setup) {
  const { now, cashMovedAt } = setup;
  const changed = createListeners();
  const cache = createInsightsCache();
  const ownedCash = createOwnedCash(setup);
  let scope: Scope = { timeframe: 'lifetime', isActive: false, revision: 0, state: null };
  let kept: { timeframe: InsightsTimeframe; shown: ShownInsights } | null = null;

  function redraw(): void {
    kept = null;
    changed.emit();
  }

  function dropData(): void {
    if (scope.state) scope.state = { ...scope.state, data: null };
  }

  function forget(): void {
    cache.forget();
    if (identity !== null) standings.forget(identity);
    dropData();
    redraw();
  }

  /** For as long as the screen shows this period, and no newer load has begun. */
  function liveness(): () => boolean {
    const own = scope;
    const { revision } = own;
    return () => own === scope && own.revision === revision;
  }

  function compose(timeframe: InsightsTimeframe): ShownInsights {
    const state = scope.timeframe === timeframe ? scope.state : null;
    const published = state?.data;
    const base = published ?? cache.standIn(timeframe);
    const status = { loading: state?.loading ?? identity !== null, error: state?.error ?? null };
    if (!base) return { ...status, data: null, changesAt: null };

    const data = { ...base, ...(identity !== null && standings.of(identity, base.userId)) };
    const newest = (published ?? cache.latest() ?? base).agg;
    // Unmanaged cash tells no time of its own: only one read after the last trade counts.
    const isOutdated = !data.agg?.managedCash && data.readAt <= cashMovedAt();
    const unknown = isOutdated && { cashTotalUsd: null, availableUsd: null };
    if (data.source !== 'agg' || !newest) {
      return { ...status, data: { ...data, ...unknown }, changesAt: null };
    }
    const cash = ownedCash.shown(newest);
    return {
      ...status,
      data: { ...data, ...cash, ...unknown },
      changesAt: (cash.cashStale ? null : insightsCashChangesAt(newest, now())) ?? cash.expiresAt,
    };
  }

  return {
    cache,
    ownedCash,
    subscribe: changed.add,
    redraw,
    dropData,
    forget,
    liveness,

    /** Another person or money system answers for the account: nothing that was read stands. */
    changeOwner(): void {
      ownedCash.drop();
      forget();
    },

    publish(state: Published): void {
      scope.state = state;
      if (state.data) cache.keep(state.data);
      redraw();
    },
    state: () => scope.state,
    timeframe: () => scope.timeframe,
    isActive: () => scope.isActive && identity !== null,

    enter(timeframe: InsightsTimeframe): void {
      if (scope.timeframe === timeframe) scope.isActive = true;
      else scope = { timeframe, isActive: true, revision: 0, state: null };
    },
    leave(): void {
      scope.isActive = false;
      scope.revision++;
    },
    beginLoad(): () => boolean {
      scope.revision++;
      return liveness();
    },

    /** Keeps its identity until something changes. */
    shown(timeframe: InsightsTimeframe): ShownInsights {
      if (kept?.timeframe !== timeframe) kept = { timeframe, shown: compose(timeframe) };
      return kept.shown;
    },
  };
}

export type InsightsStore = ReturnType<typeof createInsightsStore>;

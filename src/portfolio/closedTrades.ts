/*
 * Reads lifetime orders for a shorter period once closed positions are wanted, and puts them, or
 * an error text, on the data the store shows. A read goes through `take`, which confirms the owner
 * with a balance read, keeps the history in the cache and hands it to `tell` to publish. `turn`
 * and `isReading` are shared by all reads: a result counts while its number is the newest and its
 * caller's liveness check holds.
 */
import type { InsightsSnapshot, InsightsTimeframe } from '../server/records/insights';
import type { ClosedTradeHistory } from './insightsData';
import { checkedClosedHistory, type InsightsReads, isOwnedBy, type Owner } from './insightsReads';
import { type InsightsStore, NOT_LOADED } from './insightsStore';

const NO_CLOSED_HISTORY = 'Closed trade history could not be loaded. Pull to refresh.';

export const closedHistoryOf = ({ orders, coverage }: InsightsSnapshot): ClosedTradeHistory => ({
  orders,
  coverage: coverage.orders,
});

type Reads = Pick<InsightsReads, 'getAggInsights' | 'getLegacyBalance'> & { now: () => number };

/**
 * The trades behind closed positions reach back further than any period but the whole life of the
 * account, so a shorter one reads them apart, and only once somebody looks at closed positions.
 */
export function createClosedTrades(store: InsightsStore, reads: Reads) {
  const { cache } = store;
  const { now } = reads;
  let isWanted = false;
  /** Each read has a number; only the newest counts. */
  let turn = 0;
  let isReading = false;

  // A request under way isn't cancelled, but its number is now old, so its result is discarded on
  // arrival. The flag has to be cleared here, since the `finally` of an old read leaves it alone.
  function drop(): void {
    turn++;
    isReading = false;
  }

  const readLifetime = (userId: string) =>
    checkedClosedHistory(reads.getAggInsights('lifetime'), userId);

  // The state is read afresh because awaits came before; data of another user or source is left
  // untouched.
  function tell(owner: Owner, closedHistory: ClosedTradeHistory | null): void {
    const state = store.state();
    const data = state?.data;
    if (!state || data?.userId !== owner.userId || data.source !== owner.source) return;
    const closedHistoryError = closedHistory ? null : NO_CLOSED_HISTORY;
    store.publish({ ...state, data: { ...data, closedHistory, closedHistoryError } });
  }

  async function take(
    reading: Promise<InsightsSnapshot | null>,
    owner: Owner,
    isLive: () => boolean,
  ): Promise<void> {
    const own = ++turn;
    isReading = true;
    const counts = () => isLive() && own === turn;
    try {
      const snapshot = await reading;
      if (!counts()) return;
      // Ownership is asked after the history has arrived, so a change during the read is noticed
      // before anything is cached.
      const isSame = isOwnedBy(await reads.getLegacyBalance(owner.userId), owner);
      if (!isSame) {
        store.changeOwner();
        if (counts()) store.publish({ data: null, loading: false, error: NOT_LOADED });
        return;
      }
      if (!counts()) return;
      // A null snapshot isn't cached; `tell` turns it into the error text.
      const history = snapshot && closedHistoryOf(snapshot);
      if (history) cache.keepClosed(owner.userId, history, now());
      tell(owner, history);
    } catch {
      if (counts()) tell(owner, null);
    } finally {
      if (own === turn) isReading = false;
    }
  }

  return {
    drop,
    take,
    readLifetime,

    // `force` skips a fresh closed history, but not a recent bundle.
    areNeeded: (
      { timeframe, force }: { timeframe: InsightsTimeframe; force: boolean },
      userId: string,
    ): boolean =>
      isWanted &&
      timeframe !== 'lifetime' &&
      (force || cache.freshClosedHistory(userId, now()) === null) &&
      !cache.hasRecentBundle(userId, now()),

    want(wanted: boolean): void {
      if (isWanted && !wanted) drop();
      isWanted = wanted;
      const state = store.state();
      const data = state?.data;
      if (!wanted || !store.isActive() || isReading || store.timeframe() === 'lifetime') return;
      if (!state || state.loading || data?.source !== 'agg') return;
      const { userId, source } = data;
      const held = cache.freshClosedHistory(userId, now());
      // Nothing awaits this read, as `take` catches its own failures. A history that is still
      // fresh is put on data lacking one without a request.
      if (!held) void take(readLifetime(userId), { userId, source }, store.liveness());
      else if (!data.closedHistory) tell({ userId, source }, held);
    },
  };
}

/*
 * Loads one person's portfolio for the period on the screen and publishes it through the store. A
 * load reuses a cached entry if it may, else tries one bundle read that fills every period, and
 * failing that confirms the owner and reads the single period from the owner's money system. The
 * store numbers the loads, so a newer load, or leaving the screen, ends an older one at its next
 * `goOn`. What goes wrong ends in `fail`, which either keeps the data on the screen or forgets it.
 * The bundle pause and the standings are shared by all loaders from one call, while the store,
 * with its cache and cash, belongs to a single loader.
 */
import { createPause } from '../lib/pause';
import {
  expandInsightsPeriod,
  isInsightsBundle,
  TIMEFRAMES,
  validateInsightsBundle,
} from '../server/insightsBundle';
import { validateInsightsSnapshot } from '../server/insightsSnapshot';
import type {
  InsightsBundle,
  InsightsSnapshot,
  InsightsTimeframe,
} from '../server/records/insights';
import type { LegacyBalance } from '../server/records/trading';
import type { LastKnownBalance } from '../wallet/lastKnownBalance';
import { closedHistoryOf, createClosedTrades } from './closedTrades';
import { aggInsightsData } from './insightsData';
import {
  ahead,
  checkedClosedHistory,
  type InsightsReads,
  isOwnedBy,
  isOwnerRefusal,
  type Owner,
  orNothing,
  readLegacyInsights,
  unansweredRead,
} from './insightsReads';
import { createInsightsStore, NOT_LOADED } from './insightsStore';
import { carryLostMarks } from './lostMarks';
import { createStandings } from './standing';

type Setup = InsightsReads & {
  now: () => number;
  lastKnownBalance: (identity: string | null) => LastKnownBalance | null;
  lastKnownBalanceRestored: (identity: string) => Promise<void>;
  /** On the same clock as `now`. */
  tradingCashMovedAt: (identity: string) => number | null;
};

/**
 * Waiting time after a reply that isn't a bundle at all. Until it ends, loads go straight to the
 * period read.
 */
const NO_BUNDLE_PAUSE_MS = 600_000;
/**
 * The shorter wait, after a failed read, an invalid bundle or a bundle for another user.
 */
const BAD_BUNDLE_PAUSE_MS = 60_000;

const KEPT = 'Insights could not be refreshed. Showing the last loaded data.';

/**
 * One shared instance, compared by identity, so that `readBundle` can tell a load that was
 * overtaken from a read that failed, and sets no pause for the former.
 */
const GONE = new Error('No longer wanted.');

/**
 * Reads the portfolio from whichever money system owns the account. What is published belongs to
 * the person and the system it was read from; a change of either forgets everything.
 */
export function createInsightsLoaders(setup: Setup) {
  const { now } = setup;
  const bundlePause = createPause(now);
  const standings = createStandings(setup);

  function createLoader(identity: string | null) {
    // With no identity or no known movement this is minus infinity, so a test such as `readAt <=
    // cashMovedAt()` can't hold and no read counts as outdated.
    const cashMovedAt = () =>
      (identity === null ? null : setup.tradingCashMovedAt(identity)) ?? Number.NEGATIVE_INFINITY;
    const lastKnown = () => setup.lastKnownBalance(identity);
    const store = createInsightsStore({ identity, now, cashMovedAt, lastKnown, standings });
    const { cache, ownedCash, publish, dropData, forget, changeOwner, redraw } = store;
    const closedTrades = createClosedTrades(store, setup);
    const shownNow = () => store.state()?.data;
    // Bundle reads still in flight. It is a count and not a flag because the read of an overtaken
    // load may still be running when the next one starts. While it is above zero, `loadInsights`
    // doesn't settle for a cached entry.
    let bundleReads = 0;

    function begin(identity: string, force: boolean) {
      // Raises the revision, which makes every earlier load of this loader stale. `readAt` below
      // is taken before any request goes out, so cash that moves during the load counts as newer
      // than what was read.
      const isLive = store.beginLoad();
      closedTrades.drop();
      return {
        identity,
        timeframe: store.timeframe(),
        force,
        readAt: now(),
        isLive,
        /** After each wait: an answer that comes too late ends its load here. */
        goOn() {
          if (!isLive()) throw GONE;
        },
        owner: null as Owner | null,
        isUnanswered: false,
        lostPrimary: false,
      };
    }
    type Load = ReturnType<typeof begin>;

    // Notes on the load whether the failure left the account's owner open, then passes the error
    // on. `fail` reads the note later to decide whether the shown data may stay.
    async function ownerRead<T>(load: Load, read: Promise<T>): Promise<T> {
      try {
        return await read;
      } catch (error) {
        load.isUnanswered ||= unansweredRead(error);
        throw error;
      }
    }

    // The order matters: `carryLostMarks` needs the data cached before this bundle, so it runs
    // ahead of `keepBundle`, and `publish` takes its data from the entry that `keepBundle` has
    // just stored.
    function takeBundle(load: Load, bundle: InsightsBundle): void {
      const { readAt } = load;
      const { userId, accountRestricted } = bundle.attestation;
      const closedHistory = closedHistoryOf(bundle);
      const positions = carryLostMarks(cache.latest(), bundle, cashMovedAt());
      const read = { now: now(), readAt, userId, accountRestricted, closedHistory };
      const periods = TIMEFRAMES.map((timeframe) =>
        aggInsightsData(expandInsightsPeriod(bundle, timeframe), read, positions),
      );
      cache.keepBundle(periods, userId, readAt);
      cache.keepClosed(userId, closedHistory, now());
      ownedCash.keep(userId, bundle);
      publish({ data: cache.entry(load.timeframe), loading: false, error: null });
      standings.read(load.identity, userId)(load.isLive, redraw);
    }

    /** One read that fills every period. "gone" when it turned out to be somebody else's. */
    async function readBundle(load: Load, userId: string): Promise<'done' | 'gone' | 'missing'> {
      bundleReads++;
      const reading = setup.getAggInsightsBundle().finally(() => bundleReads--);
      try {
        const reply = await reading;
        load.goOn();
        if (!isInsightsBundle(reply)) {
          // A reply of another shape is no error. The load goes on with the period read, and
          // 'missing' lets that start early for the expected user.
          bundlePause.set(now() + NO_BUNDLE_PAUSE_MS);
          return 'missing';
        }
        // Throws on an invalid bundle, which the catch below turns into the short pause and
        // 'missing'.
        validateInsightsBundle(reply, now());
        if (reply.userId === userId) {
          takeBundle(load, reply);
          return 'done';
        }
        // The bundle is sound but names another user, so all that is remembered about the expected
        // one goes.
        forget();
        bundlePause.set(now() + BAD_BUNDLE_PAUSE_MS);
        return 'gone';
      } catch (error) {
        if (error === GONE) throw error;
        // The consequences come before `goOn`, so even a late failure still drops the refused
        // owner or sets the pause, and only then ends its own load.
        const isGone = isOwnerRefusal(error);
        if (isGone) changeOwner();
        else bundlePause.set(now() + BAD_BUNDLE_PAUSE_MS);
        load.goOn();
        return isGone ? 'gone' : 'missing';
      }
    }

    // Starts the reads side by side for the expected user, before the server has confirmed who is
    // signed in. The results may never be awaited, which is why each goes through `ahead`.
    const readAhead = (load: Load, userId: string) => ({
      userId,
      balance: ahead(setup.getLegacyBalance(userId)),
      primary: ahead(setup.getAggInsights(load.timeframe)),
      closed: closedTrades.areNeeded(load, userId) ? ahead(setup.getAggInsights('lifetime')) : null,
    });
    type Ahead = ReturnType<typeof readAhead>;

    /** Who is signed in at the server, and which money system answers for them. */
    async function readOwner(load: Load, early: Ahead | null) {
      const me = await ownerRead(load, setup.getMe());
      const { userId } = me;
      // Runs before `goOn`, so that a change of user clears the cache even when this load has been
      // overtaken.
      if (cache.latest() && cache.latest()?.userId !== userId) forget();
      load.goOn();
      if (shownNow()?.userId !== userId) dropData();

      // Early reads count only if they were made for the user the server now names. Otherwise they
      // are left alone and the balance is asked for again under the confirmed id.
      const own = early?.userId === userId ? early : null;
      const balance = await ownerRead(load, own?.balance ?? setup.getLegacyBalance(userId));
      const source = balance && sourceOf(balance);
      const latest = cache.latest();
      // A missing balance or an unknown money system counts as a mismatch here too, so the cache
      // is cleared before the error below is thrown.
      if (latest && (balance?.userId !== userId || source !== latest.source)) forget();
      load.goOn();
      if (balance?.userId !== userId || source === null) throw new Error('Account mismatch');
      if (shownNow()?.source !== source) dropData();
      // Set only after user and money system have both been checked. `fail` relies on that when it
      // compares the owner again.
      load.owner = { userId, source };
      return { owner: load.owner, accountRestricted: me.accountRestricted === true, balance, own };
    }

    async function readAgg(load: Load, userId: string, restricted: boolean, early: Ahead | null) {
      const { timeframe, readAt } = load;
      const reading = early?.primary ?? setup.getAggInsights(timeframe);
      const wantsMore = !early && closedTrades.areNeeded(load, userId);
      // Requested before the snapshot is awaited, so the two run side by side. If early reads
      // exist, `readAhead` has already decided whether the closed history is needed.
      const closed = early?.closed ?? (wantsMore ? setup.getAggInsights('lifetime') : null);
      const checkedClosed = closed && checkedClosedHistory(closed, userId);
      let snapshot: InsightsSnapshot;
      try {
        snapshot = await reading;
      } catch (error) {
        // Only a failed request sets this. A snapshot that arrives but belongs elsewhere or is
        // invalid leaves it false, and `fail` then forgets the owner.
        load.lostPrimary = true;
        throw error;
      }
      load.goOn();
      const isOwn = snapshot.userId === userId && snapshot.source === 'agg';
      if (!isOwn || snapshot.timeframe !== timeframe) throw new Error('Account mismatch');
      validateInsightsSnapshot(snapshot, now());
      // A lifetime snapshot brings its own closed history. Shorter periods borrow the one cached
      // for this user.
      const closedHistory =
        timeframe === 'lifetime' ? closedHistoryOf(snapshot) : cache.closedHistory(userId);
      const data = aggInsightsData(
        snapshot,
        { now: now(), readAt, userId, accountRestricted: restricted, closedHistory },
        carryLostMarks(cache.latest(), snapshot, cashMovedAt()),
      );
      return { data, closed: checkedClosed };
    }

    async function readPeriod(load: Load, early: Ahead | null): Promise<void> {
      const { owner, accountRestricted, balance, own } = await readOwner(load, early);
      const { userId, source } = owner;
      const { timeframe, readAt } = load;
      const legacy = { userId, timeframe, readAt, accountRestricted, now };
      const { data, closed } =
        source === 'agg'
          ? await readAgg(load, userId, accountRestricted, own)
          : { data: await readLegacyInsights(setup, balance, legacy), closed: null };
      load.goOn();

      const tellStanding = standings.read(load.identity, userId);
      // The balance is read a second time, after the data, because the owner must be the same
      // before and after. If it was 'agg' at the start and is 'legacy' now, the data is thrown
      // away unpublished.
      const isSame = isOwnedBy(await ownerRead(load, setup.getLegacyBalance(userId)), owner);
      if (!isSame) changeOwner();
      load.goOn();
      if (!isSame) throw new Error('Account changed');

      if (data.agg) ownedCash.keep(userId, data.agg);
      else ownedCash.drop(userId);
      if (data.agg && timeframe === 'lifetime' && data.closedHistory) {
        cache.keepClosed(userId, data.closedHistory, now());
      }
      publish({ data, loading: false, error: null });
      if (source === 'agg') {
        // `closed` is a promise or null. It is taken without waiting, after the period is already
        // published, so slow closed trades don't hold up the screen.
        const isMissing = !closed && closedTrades.areNeeded(load, userId);
        const reading = isMissing ? closedTrades.readLifetime(userId) : closed;
        if (reading) void closedTrades.take(reading, owner, load.isLive);
      }
      tellStanding(load.isLive, redraw);
    }

    /** What is on the screen may stay while nobody else can own the account. */
    function keepShown({ timeframe }: Load, userId: string, source?: Owner['source']): void {
      // Prefers what is on the screen to the cached entry. Either must belong to this user, and to
      // the given money system if one is named.
      const held = [shownNow(), cache.entry(timeframe)].find(
        (data) => data?.userId === userId && (source === undefined || data.source === source),
      );
      publish({ data: held ?? null, loading: false, error: held ? KEPT : NOT_LOADED });
    }

    async function fail(load: Load): Promise<void> {
      const { owner } = load;
      // If the snapshot failed after the owner was confirmed, the balance is asked once more and
      // an unchanged owner keeps the data. A balance that can't be read becomes null and counts as
      // changed. If an owner read went unanswered, say with status 503, the last cached user keeps
      // the data. Everything else falls through to `changeOwner`.
      if (load.lostPrimary && owner) {
        const balance = await orNothing(setup.getLegacyBalance(owner.userId));
        if (!load.isLive()) return;
        if (isOwnedBy(balance, owner)) return keepShown(load, owner.userId, owner.source);
      } else if (load.isUnanswered) {
        const userId = cache.latest()?.userId;
        if (userId) return keepShown(load, userId);
      }
      changeOwner();
      publish({ data: null, loading: false, error: NOT_LOADED });
    }

    /** The owner as last seen, for whom reads can start before the account is confirmed. */
    function expectedOwner(): { userId: string; source: string } | null {
      const latest = cache.latest();
      if (latest) return latest;
      const known = lastKnown();
      return known && { userId: known.murnUserId, source: known.fundingAuthority };
    }

    async function loadInsights(force = true): Promise<void> {
      if (!store.isActive() || identity === null) return;
      const load = begin(identity, force);
      // A forced load, the default, skips the cache. `focus` passes false and may be served from
      // it.
      const reusable =
        !force && bundleReads === 0
          ? cache.reusable(load.timeframe, load.readAt, cashMovedAt())
          : null;
      if (reusable) {
        publish({ data: reusable, loading: false, error: null });
        return;
      }
      publish({ data: shownNow() ?? null, loading: true, error: null });
      try {
        // `expectedOwner` may have only this balance to go by, so its restoring has to finish
        // first.
        await setup.lastKnownBalanceRestored(identity);
        load.goOn();
        const expected = expectedOwner();
        const isAgg = expected?.source === 'agg';
        const bundle =
          isAgg && now() >= bundlePause.end() ? await readBundle(load, expected.userId) : 'missing';
        if (bundle === 'done') return;
        // After 'gone' the expected user is no longer believed, so nothing is read ahead under
        // that id.
        const early = isAgg && bundle === 'missing' ? readAhead(load, expected.userId) : null;
        await readPeriod(load, early);
      } catch {
        // An overtaken load ends silently, since the published state is now the business of the
        // newer one.
        if (load.isLive()) await fail(load);
      }
    }

    const { subscribe, isActive, shown } = store;
    return {
      subscribe,
      redraw,
      shown,
      refresh: loadInsights,
      wantClosed: closedTrades.want,
      isCurrent: isActive,
      /** What failed for want of a connection is read again by itself. */
      connectionBack(): void {
        // A load in progress has published a null error, so a returning connection doesn't start a
        // second one.
        if (store.state()?.error) void loadInsights();
      },

      /** What was read is known to be wrong: the screen reads anew, at once or when it is back. */
      outdate(): void {
        cache.outdate();
        void loadInsights();
      },

      /** The screen shows this period, and is focused. */
      focus(timeframe: InsightsTimeframe): void {
        // Must come before the load, which returns at once while the screen isn't active.
        store.enter(timeframe);
        void loadInsights(false);
      },
      blur(): void {
        // Raises the revision, so a running load stops at its next check.
        store.leave();
        closedTrades.drop();
      },
    };
  }

  return { createLoader };
}

/**
 * Any other authority gives null, which `readOwner` refuses as a mismatch.
 */
const sourceOf = ({ fundingAuthority }: LegacyBalance): Owner['source'] | null =>
  fundingAuthority === 'agg' || fundingAuthority === 'legacy' ? fundingAuthority : null;

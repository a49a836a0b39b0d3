/*
 * Holds the bonus view of one signed-in person, and limits how often the server is asked to read
 * it or to check progress. setGuildBonusIdentity comes first: without a store the other calls do
 * nothing. Most of them go through readAndCheck, which reads before it checks because the check
 * depends on what the view says. Replies pass through take and publish, which tells listeners only
 * of a view that differs. A change of identity swaps the whole store, and work begun for the old
 * one finds that it is no longer current and stops.
 */
import { abortError } from '../../lib/abort';
import { createListeners } from '../../lib/listeners';
import { createPause, type Pause } from '../../lib/pause';
import { isRecord } from '../../lib/record';
import { sameValue } from '../../lib/sameValue';
import { getGuildBonusRead, postGuildBonusCheck } from '../../server/endpoints/guilds';
import { classifyApiFailure } from '../../server/failures';
import type { RequestOptions } from '../../server/request';
import {
  findBonusGuild,
  GUILD_BONUS_HIDDEN,
  type GuildBonusView,
  guildBonusViewOf,
  parseGuildBonusRead,
} from './bonusRead';

export const GUILD_BONUS_TRADE_READ_EVERY_MS = 30_000;
export const GUILD_BONUS_TRADE_WATCH_MS = 360_000;
export const GUILD_BONUS_HOME_READ_GAP_MS = 15_000;
/**
 * Shorter than the 30 s between trade ticks, so a tick isn't held back by the read of the tick
 * before.
 */
const TRADE_READ_GAP_MS = 5_000;
const READ_GAP_MS = 60_000;
const HIDDEN_READ_GAP_MS = 300_000;
const FAILED_READ_GAP_MS = 60_000;
const EVENT_CHECK_GAP_MS = 5_000;
const CHECK_GAP_MS = 30_000;
/**
 * Used where a rate limit names no time to wait, and whenever the limiter itself is unavailable.
 */
const LIMITER_PAUSE_MS = 60_000;

export type GuildBonusReason =
  'open' | 'foreground' | 'page' | 'home' | 'guild' | 'deposit' | 'join' | 'follow' | 'pull';
/** What people did themselves: their next step must not wait for the next routine check. */
const EVENTS: readonly GuildBonusReason[] = ['deposit', 'join', 'follow', 'pull'];

type Call = (options: RequestOptions) => Promise<unknown>;
type Setup = {
  read: Call;
  check: Call;
  now: () => number;
  /**
   * Offers no way to cancel, so whatever runs later must check for itself that its store is still
   * current.
   */
  after: (ms: number, run: () => void) => void;
};

/** What is known of one person's bonus, and what is under way for it. */
type GuildBonusStore = {
  identity: string;
  view: GuildBonusView;
  /**
   * The outcome of the latest read; it decides how long the next routine read has to wait.
   */
  last: 'shown' | 'hidden' | 'failed' | null;
  /**
   * Set when a read ends, in failure too, and also by a check whose reply carries the view.
   */
  readAt: number | null;
  readFlight: Promise<void> | null;
  readQueued: Promise<void> | null;
  readPause: Pause;
  checkAt: number | null;
  checkFlight: Promise<void> | null;
  checkQueued: Promise<void> | null;
  /**
   * An event's check that is waiting for the rest of the gap to pass.
   */
  checkTrailing: Promise<void> | null;
  checkPause: Pause;
  tradeWatchUntil: number;
  tradeTicking: boolean;
};

/**
 * Stands until the first read ends, whether it succeeds or fails.
 */
const LOADING: GuildBonusView = { ...GUILD_BONUS_HIDDEN, loading: true };

const newStore = (identity: string, now: () => number): GuildBonusStore => ({
  identity,
  view: LOADING,
  last: null,
  readAt: null,
  readFlight: null,
  readQueued: null,
  readPause: createPause(now),
  checkAt: null,
  checkFlight: null,
  checkQueued: null,
  checkTrailing: null,
  checkPause: createPause(now),
  tradeWatchUntil: 0,
  tradeTicking: false,
});

/** Somebody who may still get further: nothing changes for whoever has earned the bonus. */
const isUnderWay = ({ shown, viewer }: GuildBonusView): boolean =>
  shown && viewer !== null && viewer.state !== 'credited' && viewer.state !== 'claimed';

/**
 * How long to pause after a failure, with 0 for one that has nothing to do with rate limits.
 */
function rateLimitWait(error: unknown): number {
  const { kind, retryAfterMs = LIMITER_PAUSE_MS } = classifyApiFailure(error);
  if (kind === 'rate_limited') return retryAfterMs;
  return kind === 'limiter_unavailable' ? LIMITER_PAUSE_MS : 0;
}

type ReadOptions = { forced?: boolean; shownGapMs?: number };
type Check = { reason: GuildBonusReason; guildId?: string | null; trailing?: boolean };

/** The bonus of whoever is signed in, shared by every screen that tells of it. */
export function createGuildBonus({ read, check, now, after }: Setup) {
  const changed = createListeners();
  let current: GuildBonusStore | null = null;

  // After a correction of the device's clock, a time still to come is no reason to wait for it.
  const isWithin = (gapMs: number, at: number | null): boolean => {
    // Without an earlier time the age is infinite, so nothing holds back the first call. With a
    // gap of 60000, an age of 59999 is within it; 60000 and -1 are not.
    const age = at === null ? Number.POSITIVE_INFINITY : now() - at;
    return age >= 0 && age < gapMs;
  };

  // Ties a request to its store: if the account changes before dispatch, the hook throws, so one
  // person's request doesn't go out under the next person's session.
  const onlyFor = (store: GuildBonusStore, timeoutMs: number): RequestOptions => ({
    timeoutMs,
    beforeDispatch() {
      if (store !== current) throw abortError('Account changed.');
    },
  });

  function publish(store: GuildBonusStore, view: GuildBonusView): void {
    // An equal view keeps the old object too, so its reference changes only when there is
    // something to redraw.
    if (store !== current || sameValue(view, store.view)) return;
    store.view = view;
    changed.emit();
  }

  // Null stands for a failed call. It is recorded as 'failed' and replaces the view with the
  // hidden one, even if the bonus was shown before.
  function take(store: GuildBonusStore, reply: unknown): void {
    const parsed = parseGuildBonusRead(reply);
    store.last = parsed ? (parsed.show ? 'shown' : 'hidden') : 'failed';
    store.readAt = now();
    publish(store, guildBonusViewOf(parsed));
  }

  async function fetchView(store: GuildBonusStore): Promise<void> {
    try {
      take(store, await read(onlyFor(store, 8_000)));
    } catch (error) {
      const pauseMs = rateLimitWait(error);
      // Set before the result is taken, and honoured by forced reads as well.
      if (pauseMs > 0) store.readPause.set(now() + pauseMs);
      take(store, null);
    }
  }

  // A read under way is shared or followed by one more, then a rate-limit pause stops everything,
  // and last the gap stops what isn't forced.
  async function readView(
    store: GuildBonusStore,
    { forced = false, shownGapMs = READ_GAP_MS }: ReadOptions = {},
  ): Promise<void> {
    if (store !== current) return;
    if (store.readFlight) {
      if (!forced) return store.readFlight;
      // The read under way may have been answered before the event that forces this one, so a
      // fresh read must follow. However many callers force it meanwhile, they share one.
      store.readQueued ??= store.readFlight.then(() => {
        store.readQueued = null;
        return readView(store, { forced });
      });
      return store.readQueued;
    }
    if (now() < store.readPause.end()) return;
    // Before the first read `last` is null and picks the gap for failures, but readAt is null as
    // well, so that read goes ahead.
    const gapMs =
      store.last === 'shown'
        ? shownGapMs
        : store.last === 'hidden'
          ? HIDDEN_READ_GAP_MS
          : FAILED_READ_GAP_MS;
    if (!forced && isWithin(gapMs, store.readAt)) return;
    // Stores the promise that `finally` returns. By the time a queued read runs after it,
    // readFlight is already null; otherwise that read would queue itself again.
    store.readFlight = fetchView(store).finally(() => {
      store.readFlight = null;
    });
    return store.readFlight;
  }

  async function askForCheck(store: GuildBonusStore): Promise<void> {
    try {
      const reply = await check(onlyFor(store, 15_000));
      if (store !== current) return;
      // A reply with a boolean `show` has the shape of a read and saves a request. Anything else
      // needs a forced read to learn what the check changed.
      if (isRecord(reply) && typeof reply.show === 'boolean') take(store, reply);
      else await readView(store, { forced: true });
    } catch (error) {
      const pauseMs = rateLimitWait(error);
      // Unlike a failed read, a failed check leaves the view as it is.
      if (pauseMs > 0) store.checkPause.set(now() + pauseMs);
    }
  }

  /** Has the server look at how far the person is. */
  async function checkProgress(store: GuildBonusStore, asked: Check): Promise<void> {
    const { reason, guildId, trailing = false } = asked;
    // A view that is loading or hidden isn't under way, so no check goes out before a read has
    // shown the bonus.
    if (store !== current || !isUnderWay(store.view)) return;
    if (reason === 'guild' && !findBonusGuild(store.view, guildId)) return;
    const isEvent = EVENTS.includes(reason);
    if (store.checkFlight) {
      if (!isEvent) return store.checkFlight;
      store.checkQueued ??= store.checkFlight.then(() => {
        store.checkQueued = null;
        // Trailing skips the gap, which the check that has just ended would otherwise still fill.
        return checkProgress(store, { ...asked, trailing: true });
      });
      return store.checkQueued;
    }
    if (now() < store.checkPause.end()) return;
    const gapMs = isEvent ? EVENT_CHECK_GAP_MS : CHECK_GAP_MS;
    if (trailing || !isWithin(gapMs, store.checkAt)) {
      // Noted at the start, so that a check that fails uses up the gap too.
      store.checkAt = now();
      store.checkFlight = askForCheck(store).finally(() => {
        store.checkFlight = null;
      });
      return store.checkFlight;
    }
    // A routine check inside the gap is dropped; only an event is worth a timer.
    if (!isEvent) return;
    // With a gap of 5000 and the last check 2000 ago, 3000 are left. checkAt can't be null here,
    // since null never counts as within the gap.
    const waitMs = gapMs - (now() - (store.checkAt ?? 0));
    // Later events share this timer, and the first one's reason is used. When it fires,
    // checkProgress tests the account, the state and the pause afresh.
    store.checkTrailing ??= new Promise<void>((resolve) => after(waitMs, resolve)).then(() => {
      store.checkTrailing = null;
      return checkProgress(store, { ...asked, trailing: true });
    });
    return store.checkTrailing;
  }

  async function readAndCheck(read: ReadOptions, asked: Check): Promise<void> {
    // Taken once, so that both halves concern the same person even if the account changes during
    // the read.
    const store = current;
    if (!store) return;
    await readView(store, read);
    await checkProgress(store, asked);
  }

  const watchingTrade = (store: GuildBonusStore): boolean =>
    now() < store.tradeWatchUntil &&
    isUnderWay(store.view) &&
    store.view.viewer?.steps.buys.done === false;

  function scheduleTradeTick(store: GuildBonusStore): void {
    if (store.tradeTicking) return;
    store.tradeTicking = true;
    after(GUILD_BONUS_TRADE_READ_EVERY_MS, () => {
      store.tradeTicking = false;
      if (store !== current || !watchingTrade(store)) return;
      // Scheduled before the read, so a slow reply doesn't stretch the interval. The chain ends at
      // the first tick that finds nothing to watch.
      scheduleTradeTick(store);
      void readView(store, { shownGapMs: TRADE_READ_GAP_MS });
    });
  }

  const isShown = () => current?.view.shown === true;

  function syncGuildBonus(reason: GuildBonusReason, guildId?: string | null): Promise<void> {
    const isTrading = current !== null && watchingTrade(current);
    const homeGapMs = isTrading ? TRADE_READ_GAP_MS : GUILD_BONUS_HOME_READ_GAP_MS;
    const shownGapMs = reason === 'home' ? homeGapMs : READ_GAP_MS;
    // Only 'open' forces the read here. The other reasons respect the gap, which is 15 s on the
    // home screen, 5 s there during a trade watch, and 60 s elsewhere.
    return readAndCheck({ forced: reason === 'open', shownGapMs }, { reason, guildId });
  }

  const forceAndCheck = (reason: GuildBonusReason) => readAndCheck({ forced: true }, { reason });

  async function refreshGuildBonus(): Promise<void> {
    if (current) await readView(current, { forced: true });
  }

  const guildBonusDepositConfirmed = () => syncGuildBonus('deposit');

  return {
    setGuildBonusIdentity(identity: string | null): void {
      // Setting the same identity again must not discard the store, with its view, gaps and
      // pauses.
      if (identity === (current?.identity ?? null)) return;
      current = identity === null ? null : newStore(identity, now);
      changed.emit();
    },
    // Callers name the person they draw for, so a screen that still belongs to the previous
    // account gets the hidden view.
    guildBonusView: (identity: string | null): GuildBonusView =>
      current && current.identity === identity ? current.view : GUILD_BONUS_HIDDEN,
    subscribeGuildBonus: changed.add,
    syncGuildBonus,
    refreshGuildBonus,
    pullGuildBonus: () => forceAndCheck('pull'),
    guildBonusDepositConfirmed,
    /** What has ended may be a deposit, a trade or, once it is earned, the cash-out of the bonus. */
    guildBonusSettled: () =>
      current?.view.viewer?.state === 'credited'
        ? refreshGuildBonus()
        : guildBonusDepositConfirmed(),
    /** Takes the server's answer to the join: it tells of the bonus even where none was shown. */
    async guildBonusJoined(reply?: unknown): Promise<void> {
      if (isShown() || (isRecord(reply) && 'bonus' in reply)) await forceAndCheck('join');
    },
    guildBonusJoinRefused: refreshGuildBonus,
    async guildBonusFollowed(): Promise<void> {
      if (isShown()) await forceAndCheck('follow');
    },
    async guildBonusLeft(guildId: string): Promise<void> {
      // Leaving a guild that isn't in the bonus list changes nothing here, so it costs no read.
      if (current && findBonusGuild(current.view, guildId)) await refreshGuildBonus();
    },
    async guildBonusHomeTick(): Promise<void> {
      if (!current || !isUnderWay(current.view)) return;
      await readView(current, { shownGapMs: GUILD_BONUS_HOME_READ_GAP_MS });
    },
    /** Trades take a while to count, so the bonus is read more often for some minutes. */
    guildBonusTraded(): void {
      if (!current?.view.shown) return;
      // Each trade moves the end to six minutes from now, while scheduleTradeTick keeps to a
      // single timer.
      current.tradeWatchUntil = now() + GUILD_BONUS_TRADE_WATCH_MS;
      scheduleTradeTick(current);
    },
  };
}

/**
 * The one store that the app shares. The methods use closures and not `this`, so they can be taken
 * out as plain functions.
 */
export const {
  setGuildBonusIdentity,
  guildBonusView,
  subscribeGuildBonus,
  syncGuildBonus,
  refreshGuildBonus,
  pullGuildBonus,
  guildBonusDepositConfirmed,
  guildBonusSettled,
  guildBonusJoined,
  guildBonusJoinRefused,
  guildBonusFollowed,
  guildBonusLeft,
  guildBonusHomeTick,
  guildBonusTraded,
} = createGuildBonus({
  // Named only when called, so that a signed-out start doesn't load the endpoints.
  read: (options) => getGuildBonusRead(options),
  check: (options) => postGuildBonusCheck(options),
  now: () => Date.now(),
  after: (ms, run) => void setTimeout(run, ms),
});

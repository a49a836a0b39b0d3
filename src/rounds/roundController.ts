/*
 * Keeps one state up to date for the round that runs now: it finds the market by slug, checks it
 * with roundMarketOf and lets watchBucket feed in prices. While active, tick publishes the time,
 * reads the next round ahead and calls startRound when the slug changes. startRound aborts the
 * former work, then reuses a held market or enters discover, whose failures go to fail for a timed
 * retry. Late answers are dropped through isCurrent. Waits run on the device's clock, rounds and
 * published times on the server's.
 */
import { sleep } from '../lib/abort';
import { isConditionId } from '../lib/conditionId';
import { createPause } from '../lib/pause';
import { fieldsOf } from '../lib/record';
import { sameText } from '../lib/sameText';
import { someTimeWithin } from '../lib/someTimeWithin';
import type { CoinSymbol } from '../markets/coins';
import type { ChartRateLimit } from '../server/chartRateLimit';
import { getMarket, getMarketBySlug } from '../server/endpoints/markets';
import { isRetryHint } from '../server/failures';
import { endsWithReturn, retryHint } from '../server/readRetry';
import type { MarketSummary } from '../server/records/markets';
import type { CryptoBucket } from './cryptoBucket';
import type { RoundLength } from './roundLengths';
import { roundMarketOf } from './roundMarket';
import { roundWindow } from './roundRules';
import { watchCryptoBucket } from './watchBucket';

/**
 * With LATEST_AHEAD_MS this leaves a spread of up to 8 seconds for reading ahead.
 */
const AHEAD_MS = 10_000;
/** Enough for the answer to be there when the round begins. */
const LATEST_AHEAD_MS = 2_000;
const POLL_MS = 2_000;
const SLOW_AFTER_MS = 15_000;
/**
 * Doubled with each failure in a row up to LONGEST_WAIT_MS: 5, 10, 20, 40, then 60 seconds.
 */
const FIRST_WAIT_MS = 5_000;
const LONGEST_WAIT_MS = 60_000;

export type BtcFiveMinuteState = {
  market: MarketSummary | null;
  bucket: CryptoBucket | null;
  /** Server time; it moves with every second. */
  nowMs: number;
  status: 'loading' | 'ready' | 'error';
  refreshing: boolean;
  graphLoading: boolean;
  /** Server time before which nothing is tried again. */
  retryAtMs: number | null;
};

export const initialBtcFiveMinuteState = (nowMs: number): BtcFiveMinuteState => ({
  market: null,
  bucket: null,
  nowMs,
  status: 'loading',
  refreshing: false,
  graphLoading: false,
  retryAtMs: null,
});

type Identity = Awaited<ReturnType<typeof getMarketBySlug>>;
type Timer = ReturnType<typeof setTimeout>;

type Setup = {
  coin?: CoinSymbol;
  length?: RoundLength;
  /** The device's clock, for waits. */
  now?: () => number;
  /**
   * Decides which round is live; it may differ from the device's clock.
   */
  serverNow?: () => number;
  schedule?: (run: () => void, ms: number) => Timer;
  cancel?: (timer: Timer | undefined) => void;
  resolve?: (slug: string, signal: AbortSignal) => Promise<Identity>;
  load?: (conditionId: string, signal: AbortSignal) => Promise<MarketSummary>;
  watchBucket?: typeof watchCryptoBucket;
  /** Rounds end for everybody at once; untold, this controller is the first to read ahead. */
  chance?: () => number;
  /** A wait that the server asked of an earlier controller. */
  initialRetryAtMs?: number;
  onChange: (state: BtcFiveMinuteState) => void;
};

/** Follows the rounds of one coin and length, from each to the next. */
export function createBtcFiveMinuteController({
  coin = 'BTC',
  length = '5m',
  now = () => Date.now(),
  serverNow = now,
  schedule = setTimeout,
  cancel = clearTimeout,
  resolve = getMarketBySlug,
  load = getMarket,
  watchBucket = watchCryptoBucket,
  chance = () => 0,
  initialRetryAtMs,
  onChange,
}: Setup) {
  const pause = createPause(now);
  const liveRound = () => roundWindow(coin, length, serverNow());
  let snapshot = initialBtcFiveMinuteState(serverNow());
  let round = liveRound();
  let scope: string | undefined;
  let active = false;
  let stopped = false;
  let failures = 0;
  // The last failure was a 401 or 403. Its wait outlasts the round, but ends when another scope
  // comes.
  let wasRefused = false;
  /** The server asked for the wait, which then outlasts the round. */
  let isAskedFor = false;
  let awaitsReturn = false;
  // The last market that was accepted. It survives a rest, so coming back within the round needs
  // no read; a failure or a new scope clears it.
  let market: MarketSummary | null = null;
  // A limit met while reading prices. It counts in waitMs too, so it also holds back the search
  // for a market.
  let limited: { conditionId: string; limit: ChartRateLimit } | null = null;
  let ahead: { slug: string; reading: AbortController; identity: Promise<Identity | null> } | null =
    null;
  /** Everything that is done for the round at hand; aborted with it. */
  let work = new AbortController();
  let stopBucket = () => {};
  let tickTimer: Timer | undefined;
  let retryTimer: Timer | undefined;

  // A handed-over wait counts only if the time left of it passes as a retry hint; otherwise the
  // controller starts free.
  if (isRetryHint((initialRetryAtMs ?? 0) - now())) {
    pause.set(initialRetryAtMs ?? 0);
    isAskedFor = true;
  }

  function publish(patch: Partial<BtcFiveMinuteState>): void {
    snapshot = { ...snapshot, ...patch, nowMs: serverNow() };
    onChange(snapshot);
  }

  // The clock is checked as well as the signal, because an answer can arrive after the round has
  // ended but before the next tick aborts its work.
  const isCurrent = ({ signal }: AbortController) =>
    !signal.aborted && liveRound().slug === round.slug;
  const waitMs = () => Math.max(pause.end(), limited?.limit.retryAtMs ?? 0) - now();
  // Carries the time left over to the server's clock: 5 seconds to wait on the device is shown as
  // 5 seconds after serverNow.
  const shownRetryAt = () => (waitMs() > 0 ? serverNow() + waitMs() : null);
  // Checks against the clock at each call, so a market held from an earlier round comes back as
  // null.
  const accepted = (candidate: MarketSummary | null, conditionId = candidate?.conditionId ?? '') =>
    roundMarketOf(coin, length, candidate, round, conditionId, serverNow());

  function endWait(): void {
    pause.set(0);
    failures = 0;
    wasRefused = false;
    isAskedFor = false;
  }

  function cancelWork(): void {
    work.abort();
    stopBucket();
    cancel(retryTimer);
  }

  function cancelAhead(): void {
    ahead?.reading.abort();
    ahead = null;
  }

  // What to show at rest or on return: the held market with its last prices if its round still
  // runs, else a blank loading state.
  function resting(): BtcFiveMinuteState {
    const blank = { ...initialBtcFiveMinuteState(serverNow()), retryAtMs: shownRetryAt() };
    const held = accepted(market);
    return held ? { ...blank, market: held, bucket: snapshot.bucket, status: 'ready' } : blank;
  }

  function startRound({ reuse }: { reuse: boolean }): void {
    cancelWork();
    work = new AbortController();
    const next = liveRound();
    if (next.slug !== round.slug) {
      failures = 0;
      // A new round ends a plain wait after failures, but not one that the server asked for or
      // that follows a refusal.
      if (!wasRefused && !isAskedFor) pause.set(0);
    }
    // Must be set before accepted, startBucket and discover, which all go by round.
    round = next;
    const held = reuse ? accepted(market) : null;
    if (held) {
      publish(resting());
      startBucket(held, work);
    } else {
      publish({ ...initialBtcFiveMinuteState(serverNow()), retryAtMs: shownRetryAt() });
      void discover(work);
    }
  }

  function startBucket({ conditionId }: MarketSummary, under: AbortController): void {
    // Taken once, so the watched window stays that of this round even when round moves on.
    const { startMs, endMs } = round;
    stopBucket = watchBucket({
      window: { conditionId, symbol: coin, variant: length, startMs, endMs },
      cacheScope: scope ?? '',
      pollIntervalMs: POLL_MS,
      slowAfterMs: SLOW_AFTER_MS,
      initialRateLimit: sameText(limited?.conditionId, conditionId) ? limited?.limit : null,
      now: serverNow,
      schedule,
      cancel,
      isCurrent: () => isCurrent(under),
      chance,
      onChange: (bucket) => isCurrent(under) && publish({ bucket }),
      onActivity(loading, _slow, limit) {
        if (!isCurrent(under)) return;
        // A null limit clears the former one, so waitMs no longer counts it.
        limited = limit && { conditionId, limit };
        publish({ graphLoading: loading, retryAtMs: shownRetryAt() });
      },
    });
  }

  /** What was read ahead of the round, if it was this one and could be read. */
  async function takeAhead(slug: string, signal: AbortSignal): Promise<Identity | null> {
    // Something read ahead for another round is of no use and is aborted.
    if (ahead?.slug !== slug) {
      cancelAhead();
      return null;
    }
    const { reading, identity } = ahead;
    // From here cancelAhead can't reach this reading, so the signal of the round's work takes over
    // aborting it.
    ahead = null;
    signal.addEventListener('abort', () => reading.abort());
    return identity;
  }

  async function discover(under: AbortController): Promise<void> {
    if (!isCurrent(under)) return;
    // Checked again on each entry: if the wait has grown since the timer was set, discover just
    // waits once more.
    const wait = waitMs();
    if (wait > 0) {
      retryTimer = schedule(() => void discover(under), wait);
      publish({ retryAtMs: shownRetryAt(), refreshing: false });
      return;
    }
    publish({ refreshing: true, retryAtMs: null });
    const { slug } = round;
    const { signal } = under;
    try {
      // A failed reading ahead gives null, and the slug is then asked for anew.
      const identity = (await takeAhead(slug, signal)) ?? (await resolve(slug, signal));
      if (!isCurrent(under)) return;
      const { conditionId } = identity;
      if (identity.slug !== slug || !isConditionId(conditionId)) {
        throw new Error('The server named another round.');
      }
      // The market that came with the slug is tried first; only if it doesn't pass is it loaded by
      // id and checked again.
      const found =
        accepted(identity.market, conditionId) ??
        accepted(await load(conditionId, signal), conditionId);
      if (!isCurrent(under)) return;
      if (!found) throw new Error('The round has no market.');
      endWait();
      market = found;
      publish({ market: found, status: 'ready', refreshing: false });
      startBucket(found, under);
    } catch (failure) {
      // An aborted read ends here too, and must not count as a failure of the round that followed.
      if (isCurrent(under)) fail(failure, under);
    }
  }

  function fail(failure: unknown, under: AbortController): void {
    const { status } = fieldsOf(failure);
    const asked = retryHint(failure);
    const isLimited = status === 429;
    const doubled = FIRST_WAIT_MS * 2 ** Math.min(failures, 4);
    // The longest claim wins: a first plain failure waits 5 seconds, a 429 at least 60, and a
    // longer wait asked for by the server stands in full.
    const wait = Math.max(isLimited ? LONGEST_WAIT_MS : Math.min(LONGEST_WAIT_MS, doubled), asked);
    market = null;
    failures += 1;
    wasRefused = status === 401 || status === 403;
    isAskedFor = isLimited || asked > 0;
    awaitsReturn = endsWithReturn(failure);
    pause.set(now() + wait);
    publish({ status: 'error', refreshing: false, retryAtMs: shownRetryAt() });
    retryTimer = schedule(() => void discover(under), wait);
  }

  async function resolveWithin(ms: number, slug: string, signal: AbortSignal): Promise<Identity> {
    // With 10 seconds left, ms is 8000 and the read falls somewhere within it. With 1.5 seconds
    // left ms is negative, so it is made 0 and the read starts at once.
    const wait = someTimeWithin(Math.max(0, ms), chance);
    if (wait > 0) await sleep(wait, signal);
    return resolve(slug, signal);
  }

  function readAhead(): void {
    // The end of this round is the start of the next, so its time gives the next slug.
    const { slug } = roundWindow(coin, length, round.endMs);
    const leftMs = round.endMs - serverNow();
    const isDue = leftMs <= AHEAD_MS && snapshot.status === 'ready';
    // One reading per round ahead, even if it failed: ahead keeps its slug until it is taken or
    // cancelled.
    if (!isDue || ahead?.slug === slug || waitMs() > 0) return;
    cancelAhead();
    const reading = new AbortController();
    const identity = resolveWithin(leftMs - LATEST_AHEAD_MS, slug, reading.signal);
    // The failure is caught here because nobody may be waiting for the promise until the next
    // round begins.
    ahead = { slug, reading, identity: identity.catch(() => null) };
  }

  function tick(): void {
    if (!active) return;
    if (liveRound().slug === round.slug) {
      publish({ retryAtMs: shownRetryAt() });
      readAhead();
    } else {
      startRound({ reuse: false });
    }
    const at = serverNow();
    // Aims at the next full second or the end of the round, whichever is sooner: 250 ms into a
    // second it waits 750. The least of 1 ms keeps it from running without a pause.
    tickTimer = schedule(tick, Math.max(1, Math.min(1000 - (at % 1000), round.endMs - at)));
  }

  /** True while a round is being looked for, by this call or already. */
  function retry(): boolean {
    if (active && !snapshot.refreshing && waitMs() <= 0) startRound({ reuse: false });
    // discover publishes refreshing before its first await, so a search begun on the line above
    // already shows here.
    return snapshot.refreshing;
  }

  return {
    getSnapshot: () => snapshot,
    /** Device time until which the server wants to be left alone. */
    cooldownUntil: () => Math.max(isAskedFor ? pause.end() : 0, limited?.limit.retryAtMs ?? 0),
    setActive(next: boolean, nextScope?: string): void {
      if (stopped) return;
      const isNewScope = nextScope !== undefined && nextScope !== scope;
      if (isNewScope) {
        // A refusal of the former scope says nothing about the next one, so its wait ends.
        if (scope !== undefined && wasRefused) endWait();
        scope = nextScope;
        market = null;
        cancelAhead();
      }
      // Repeating the same state does nothing, but a new scope while active starts over.
      if (next === active && !(active && isNewScope)) return;
      active = next;
      // Without this a second chain of ticks would run beside the first.
      cancel(tickTimer);
      if (active) {
        startRound({ reuse: true });
        tick();
      } else {
        cancelWork();
        cancelAhead();
        publish(resting());
      }
    },
    retry,
    connectionBack(): void {
      // Only a failure that ends with the connection's return is cut short; other waits go on.
      if (snapshot.status !== 'error' || !awaitsReturn) return;
      endWait();
      retry();
    },
    stop(): void {
      active = false;
      // Final: setActive does nothing from now on.
      stopped = true;
      cancelWork();
      cancelAhead();
      cancel(tickTimer);
    },
  };
}

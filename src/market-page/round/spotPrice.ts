/*
 * Keeps one coin's price from two sources: a read repeated each minute and two live topics, of
 * which px goes before spot. A live price covers the last read until it expires, its topic fails
 * or following stops; then the last read is shown again. Nothing is read or heard until follow is
 * called, and its return value ends both.
 */
import { createListeners } from '../../lib/listeners';
import { isRecord } from '../../lib/record';
import { sameText } from '../../lib/sameText';
import { sameValue } from '../../lib/sameValue';
import type { LiveClock } from '../../live/clock';
import type { LiveFeed } from '../../live/feedClient';
import {
  feedObservation,
  hasPriority,
  isFresh,
  type LiveObservation,
} from '../../live/observation';
import type { CryptoSpot } from '../../server/records/markets';

const READ_EVERY_MS = 60_000;
const SWEEP_MS = 100;

type Topic = 'px' | 'spot';

type Setup = {
  coin: string;
  feed: LiveFeed;
  clock: LiveClock;
  read: (coin: string) => Promise<CryptoSpot | null>;
};

/**
 * Gives null for another coin, a missing number, or a price that is not finite and above zero.
 */
function coinPriceOf(payload: unknown, coin: string): { ts: number; usd: number } | null {
  if (!isRecord(payload) || !sameText(payload.symbol, coin)) return null;
  const { ts, priceUsd: usd } = payload;
  if (typeof ts !== 'number' || typeof usd !== 'number') return null;
  return Number.isFinite(usd) && usd > 0 ? { ts, usd } : null;
}

/** A coin's price: read every minute, and live in between as long as the socket tells it. */
export function createSpotPrice({ coin, feed, clock, read }: Setup) {
  const changed = createListeners();
  let lastRead: CryptoSpot | null = null;
  let shown: CryptoSpot | null = null;
  let live: { topic: Topic; until: number } | null = null;
  let pxUntil = 0;
  let observed: Partial<Record<Topic, LiveObservation>> = {};

  function show(next: CryptoSpot | null) {
    // An equal value keeps the old object and wakes no listener.
    if (sameValue(next, shown)) return;
    shown = next;
    changed.emit();
  }

  function endLive(topic: Topic) {
    if (topic === 'px') pxUntil = 0;
    // A topic that isn't the one shown can end without touching the price.
    if (live?.topic !== topic) return;
    live = null;
    show(lastRead);
  }

  function take(topic: Topic, payload: unknown) {
    const now = clock.now();
    const price = coinPriceOf(payload, coin);
    const times = { now, serverNow: feed.estimatedServerNow() };
    // Judged against the last observation of the same topic; a message that yields none is
    // dropped.
    const seen = price && feedObservation(price.ts, observed[topic], times);
    if (!seen) return;
    observed[topic] = seen;
    // Px is always taken and renews its priority. Spot is noted as observed, but not shown while
    // that priority lasts.
    if (topic === 'px') pxUntil = seen.priorityUntil;
    else if (hasPriority(pxUntil, now)) return;
    live = { topic, until: seen.expiresAt };
    // The feed tells no change in percent, so the one shown stays.
    show({ ...shown, symbol: coin, usd: price.usd, changePct: shown?.changePct ?? null });
  }

  async function readAnew(isWanted: () => boolean) {
    const spot = await read(coin);
    // An answer that arrives after following has stopped is dropped.
    if (!isWanted()) return;
    lastRead = spot;
    // While a live price stands, a read renews only the rest: live 101 and a read of 100 with a
    // change of 2 show 101 and 2.
    if (!live) show(spot);
    else if (spot) show({ ...spot, usd: shown?.usd ?? spot.usd });
  }

  return {
    get: () => shown,
    subscribe: changed.add,
    follow() {
      let followed = true;
      const isWanted = () => followed;
      const stops = (['px', 'spot'] as const).flatMap((topic) => [
        feed.on(`${topic}:${coin}`, (payload) => take(topic, payload)),
        feed.onUnavailable(`${topic}:${coin}`, () => endLive(topic)),
      ]);
      stops.push(
        clock.every(SWEEP_MS, () => {
          if (live && !isFresh(live.until, clock.now())) endLive(live.topic);
        }),
        clock.every(READ_EVERY_MS, () => void readAnew(isWanted)),
      );
      void readAnew(isWanted);
      return () => {
        followed = false;
        // Following again starts without earlier observations to be measured against.
        observed = {};
        for (const stop of stops) stop();
        // Otherwise get would go on returning a live price that no sweep could end.
        if (live) endLive(live.topic);
      };
    },
  };
}

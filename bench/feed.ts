/*
 * Measures what the live feed adds to the bare parsing of its frames. A fake socket hands its
 * event callbacks to the bench, which opens it, sends a welcome and then passes in ready-made
 * texts, so no network is involved. The result is the best feeding time divided by the best
 * parsing time.
 */
import { deviceClock } from '../src/live/clock';
import { createLiveFeed, type SocketEvents } from '../src/live/feedClient';

const MARKETS = 80;
const ROUNDS = 15;
const PASSES = 100;

const side = (name: string, mid: number) => ({
  name,
  bid: mid - 0.005,
  ask: mid + 0.005,
  mid,
  lastTrade: mid,
});

/**
 * `at` is the market's index, from 0 to 79, which keeps both prices between 0 and 1: at 79, Yes
 * stands at 0.89 and No at 0.11.
 */
function bookFrame(conditionId: string, at: number): string {
  const outcomes = [side('Yes', 0.1 + at / 100), side('No', 0.9 - at / 100)];
  const data = { conditionId, outcomes, ts: 1_800_000_000_000 + at };
  return JSON.stringify({ topic: `book:${conditionId}`, data });
}

function time(run: () => void): number {
  const start = performance.now();
  for (let pass = 0; pass < PASSES; pass += 1) run();
  return performance.now() - start;
}

/** Taking a frame in, from its text to the listeners of its topic, against parsing the same text. */
export function feedBench(): { name: string; value: number; limit: number } {
  let events: SocketEvents | undefined;
  const feed = createLiveFeed({
    openSocket(heard) {
      events = heard;
      return { isOpen: () => true, send: () => {}, close: () => {} };
    },
    clock: deviceClock,
    chance: () => 0,
    serverClock: { serverNow: Date.now, noteServerTime: () => {} },
  });

  const ids = Array.from({ length: MARKETS }, (_, at) => `0x${at.toString(16).padStart(64, '0')}`);
  const frames = ids.map(bookFrame);
  let heard = 0;
  const stops = ids.flatMap((id) =>
    ['book', 'trades', 'market'].flatMap((kind) => [
      feed.on(`${kind}:${id}`, () => {
        heard += 1;
      }),
      feed.onUnavailable(`${kind}:${id}`, () => {}),
    ]),
  );
  events?.opened();
  events?.received(JSON.stringify({ type: 'welcome', serverTime: Date.now() }));

  let parsed = 0;
  const parse = () => {
    for (const frame of frames) if (JSON.parse(frame)) parsed += 1;
  };
  const takeIn = () => {
    for (const frame of frames) events?.received(frame);
  };

  let [bestParse, bestTakeIn] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < ROUNDS; round += 1) {
    // The fastest round counts, as other load on the machine can only add time.
    bestParse = Math.min(bestParse, time(parse));
    bestTakeIn = Math.min(bestTakeIn, time(takeIn));
  }
  for (const stop of stops) stop();
  // Both sides handle 80 * 100 * 15 = 120,000 frames, and each should reach one listener, the
  // `book` one. A feed that drops frames thus fails here instead of looking fast.
  if (heard !== parsed) throw new Error(`${heard} of ${parsed} frames reached their listeners.`);
  return { name: 'Taking in a live frame', value: bestTakeIn / bestParse, limit: 2 };
}

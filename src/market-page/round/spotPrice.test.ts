/*
 * Runs the spot price against a fake feed and Jest's fake time, to see which of three sources is
 * shown: the px topic, the spot topic or the last read.
 */
import type { LiveFeed } from '../../live/feedClient';
import { createSpotPrice } from './spotPrice';

const START = 1_800_000_000_000;
/**
 * Date.now and setInterval are both faked by Jest, so the clock and its timers advance together.
 */
const clock = {
  now: () => Date.now(),
  after: () => () => {},
  every(ms: number, run: () => void) {
    const timer = setInterval(run, ms);
    return () => clearInterval(timer);
  },
};

function start() {
  const heard = new Map<string, (data: unknown) => void>();
  const lost = new Map<string, (notice: { code: string }) => void>();
  // Keeps one listener per topic, and its stop deletes the entry; an empty map therefore means
  // that everything was unsubscribed.
  const into =
    <T>(topics: Map<string, T>) =>
    (topic: string, listener: T) => {
      topics.set(topic, listener);
      return () => void topics.delete(topic);
    };
  const feed: LiveFeed = {
    on: into(heard),
    onUnavailable: into(lost),
    reconnect: () => {},
    estimatedServerNow: Date.now,
  };
  const read = jest.fn(async () => ({ symbol: 'BTC', usd: 100, changePct: 2 }));
  const price = createSpotPrice({ coin: 'BTC', feed, clock, read });
  return {
    price,
    read,
    heard,
    stop: price.follow(),
    say: (topic: string, priceUsd: number, symbol = 'btc') =>
      heard.get(`${topic}:BTC`)?.({ ts: Date.now(), symbol, priceUsd }),
    lose: (topic: string) => lost.get(`${topic}:BTC`)?.({ code: 'provider' }),
  };
}

/**
 * The async form lets the promise of a read settle between timers.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

beforeEach(() => jest.useFakeTimers({ now: START }));

test('a live price stands over the one read, and gives it back when it lapses or ends', async () => {
  const { price, read, say, lose, stop, heard } = start();
  await pass(1);
  expect(price.get()?.usd).toBe(100);

  say('px', 101);
  // Refused, because px has just spoken and has priority. The next two fail on another symbol and
  // a negative price.
  say('spot', 90);
  say('px', 500, 'ETH');
  say('px', -1);
  expect(price.get()).toMatchObject({ usd: 101, changePct: 2 });
  // Long enough for the live price to expire and for a sweep to notice it.
  await pass(15_200);
  expect(price.get()?.usd).toBe(100);

  say('spot', 99);
  expect(price.get()?.usd).toBe(99);
  // Spot is the live topic now, so losing px changes nothing shown.
  lose('px');
  expect(price.get()?.usd).toBe(99);
  lose('spot');
  expect(price.get()?.usd).toBe(100);

  await pass(60_000);
  // One read came when following began, the other from the minute timer.
  expect(read).toHaveBeenCalledTimes(2);
  stop();
  expect(heard.size).toBe(0);
});

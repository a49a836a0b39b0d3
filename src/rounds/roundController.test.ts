/*
 * Drives the controller through whole rounds on fake timers and checks what it reads, when it
 * reads and what it shows. The helper follow sets the clock, builds a controller on a pretend
 * server and returns the means to move time and count reads by slug. A test can change
 * server.failure or server.market midway to alter the next answers. The last table tries
 * roundMarketOf directly with markets that must be refused.
 */
import { ApiError } from '../server/apiError';
import { createBtcFiveMinuteController } from './roundController';
import { roundMarketOf } from './roundMarket';
import { roundWindow } from './roundRules';
import { START, testRound } from './testRound';

const SECOND = 1000;
const END = START + 300 * SECOND;

let controller: ReturnType<typeof createBtcFiveMinuteController>;
// The controller keeps scheduling ticks while active, so it is stopped after each test.
afterEach(() => controller.stop());

function follow(startAt: number, options = {}) {
  jest.useFakeTimers({ now: startAt });
  const server: { failure: Error | null; market?: ReturnType<typeof testRound> } = {
    failure: null,
  };
  const found = (slug: string) => {
    // The last part of a slug is the start of its round in seconds. server.market, when set, is
    // given for any slug.
    const market = server.market ?? testRound(Number(slug.split('-').at(-1)) * SECOND);
    return { slug, conditionId: market.conditionId, market };
  };
  const resolve = jest.fn(async (slug: string) => {
    if (server.failure) throw server.failure;
    return found(slug);
  });
  const watchBucket = jest.fn(() => () => {});
  controller = createBtcFiveMinuteController({
    resolve,
    // The fake clock decides which market is loaded by id, so it can be a good one while
    // server.market is not.
    load: async () => testRound(Date.now()),
    watchBucket,
    onChange: () => {},
    ...options,
  });
  const pass = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * SECOND);
  const slugs = () => resolve.mock.calls.map(([slug]) => slug);
  return { server, resolve, watchBucket, pass, slugs };
}

test('it goes from one round to the next, whose market it has read ahead', async () => {
  // Twelve seconds before the end the first read is for the running round; two seconds later, with
  // ten left, the next round is due to be read ahead.
  const { pass, slugs, watchBucket } = follow(END - 12 * SECOND);
  controller.setActive(true, 'ann');
  await pass(1);
  expect(controller.getSnapshot()).toMatchObject({ status: 'ready', refreshing: false });
  expect(slugs()).toEqual(['btc-updown-5m-1700000100']);
  await pass(1);
  expect(slugs()).toEqual(['btc-updown-5m-1700000100', 'btc-updown-5m-1700000400']);
  await pass(10);
  // No third read at the turn of the round: the answer read ahead is used.
  expect(slugs()).toHaveLength(2);
  expect(controller.getSnapshot().market?.slug).toBe('btc-updown-5m-1700000400');
  expect(watchBucket).toHaveBeenCalledTimes(2);
});

test('the last of all phones reads the next round ahead just in time', async () => {
  // A chance of 1 takes the whole spread: reading ahead is due with 10 seconds left and waits 8
  // more, so it happens 2 seconds before the end, which is 10 seconds into the test.
  const { pass, slugs } = follow(END - 12 * SECOND, { chance: () => 1 });
  controller.setActive(true, 'ann');
  await pass(9);
  expect(slugs()).toHaveLength(1);
  await pass(1);
  expect(slugs()).toHaveLength(2);
  await pass(2);
  expect(slugs()).toHaveLength(2);
  expect(controller.getSnapshot().market?.slug).toBe('btc-updown-5m-1700000400');
});

test('plain failures are retried at growing distances, and anew in the next round', async () => {
  const { server, resolve, pass } = follow(START);
  server.failure = new ApiError(500, 'BROKEN', '');
  controller.setActive(true, 'ann');
  // The waits double from 5 seconds and stop at 60. They add up to 195 seconds, so the next try is
  // due at 255.
  const readAfter = [0, 5, 10, 20, 40, 60, 60];
  for (const [at, seconds] of readAfter.entries()) {
    await pass(seconds);
    expect(resolve).toHaveBeenCalledTimes(at + 1);
  }
  expect(controller.getSnapshot()).toMatchObject({ status: 'error', retryAtMs: START + 255_000 });
  // A retry by hand does not cut a running wait short, hence still seven reads. cooldownUntil
  // stays 0, since the server asked for nothing.
  controller.retry();
  expect(resolve).toHaveBeenCalledTimes(7);
  expect(controller.cooldownUntil()).toBe(0);
  server.failure = null;
  await pass(60);
  expect(controller.getSnapshot().status).toBe('ready');
});

test('a server that is back is asked at once, unless it wanted to be left alone', async () => {
  const { server, resolve, pass } = follow(START);
  const comesBack = async (failure: Error) => {
    server.failure = failure;
    // The controller is ready by now and would not read again by itself, so retry starts the read
    // that is to fail.
    controller.retry();
    await pass(100);
    // Counted after the timed retries of those 100 seconds, so that the difference holds only what
    // connectionBack sets off.
    const before = resolve.mock.calls.length;
    server.failure = null;
    controller.connectionBack();
    await pass(0);
    return resolve.mock.calls.length - before;
  };
  controller.setActive(true, 'ann');
  await pass(0);
  expect(await comesBack(new TypeError('lost'))).toBe(1);
  expect(controller.getSnapshot().status).toBe('ready');
  expect(await comesBack(new ApiError(503, 'BUSY', '', null, 90_000))).toBe(0);
});

test('a wait that the server asks for outlasts the round and the controller', async () => {
  const { server, resolve, pass } = follow(END - 20 * SECOND);
  server.failure = new ApiError(429, 'RATE_LIMITED', '');
  controller.setActive(true, 'ann');
  // This runs 10 seconds into the next round, yet the count stays at one: the wait of 60 seconds
  // began 20 seconds before END and lasts until 40 seconds after it.
  await pass(30);
  expect(resolve).toHaveBeenCalledTimes(1);
  const initialRetryAtMs = controller.cooldownUntil();
  expect(initialRetryAtMs).toBe(END + 40 * SECOND);
  // The next call of follow replaces the variable, and afterEach would then stop only the second
  // controller.
  controller.stop();

  const next = follow(END + 10 * SECOND, { initialRetryAtMs });
  controller.setActive(true, 'ann');
  await next.pass(29);
  expect(next.resolve).not.toHaveBeenCalled();
  expect(controller.getSnapshot().retryAtMs).toBe(initialRetryAtMs);
  await next.pass(1);
  expect(controller.getSnapshot().status).toBe('ready');
});

test('a rest within a round costs no new read, another person does', async () => {
  const { resolve, pass } = follow(START);
  controller.setActive(true, 'ann');
  await pass(1);
  controller.setActive(false, 'ann');
  await pass(60);
  controller.setActive(true, 'ann');
  await pass(1);
  expect(resolve).toHaveBeenCalledTimes(1);
  // The market is held for one scope; a new scope drops it and reads again although the round is
  // the same.
  controller.setActive(true, 'bob');
  await pass(1);
  expect(resolve).toHaveBeenCalledTimes(2);
});

test('a market that the slug gives wrong is read by its id', async () => {
  const { server, pass } = follow(START);
  // Without venues the market found by slug is refused, which leads to a load by conditionId.
  server.market = testRound(START, { venues: [] });
  controller.setActive(true, 'ann');
  await pass(1);
  expect(controller.getSnapshot().market).toEqual(testRound(START));
});

const [up, down] = testRound(START).outcomes;
if (!up || !down) throw new Error('A round has two sides.');

test.each([
  ['of several', { event: { id: '1', title: '', marketCount: 2 } }],
  ['that ends a moment later', { closesAtMs: END + 1 }],
  ['with its sides the other way round', { outcomes: [down, up] }],
  ['with one side twice', { outcomes: [up, { ...down, id: up.id }] }],
  ['with an impossible chance', { outcomes: [up, { ...down, probability: 1.0001 }] }],
  ['that is decided', { winner: 'Up' }],
])('a market %s is no round', (_, change) => {
  // Window, id and clock all fit START, so only the change in the market can lead to a refusal.
  const accept = (market: ReturnType<typeof testRound>) =>
    roundMarketOf('BTC', '5m', market, roundWindow('BTC', '5m', START), market.conditionId, START);
  expect(accept(testRound(START))).not.toBeNull();
  expect(accept(testRound(START, change))).toBeNull();
});

/*
 * Runs watchCryptoBucket against a pretend server on fake timers and compares the seconds at which
 * it reads. The helper starts a watch at a chosen moment; a test may then swap `server.reply` and
 * let time go by with `pass`, which also lets promises settle. Seconds in `readAt` count from the
 * start of the watch, not of the round.
 */
import { ApiError } from '../server/apiError';
import { tellConnectionBack } from '../server/connection';
import { START, testBucket } from './testRound';
import { retainedCryptoBucket, watchCryptoBucket } from './watchBucket';

const END = START + 300_000;

/**
 * The cache of tapes outlives a test, so every watch gets a scope of its own and finds nothing
 * kept by the one before.
 */
let scope = 0;
let stop = () => {};
// Ends the watch even when a test fails, or its timers and its connection listener would reach
// into the next one.
afterEach(() => stop());

/** Watches a round; what the server answers is the `reply` of the moment. */
function watch(startAt: number, firstReply: unknown, options = {}) {
  // Comes before the watch, which picks up setTimeout as a default at the moment it is called.
  jest.useFakeTimers({ now: startAt });
  const server = { reply: firstReply };
  const readAt: number[] = [];
  const onChange = jest.fn();
  const onActivity = jest.fn();
  const { conditionId, symbol, variant, startMs, endMs } = testBucket([]);
  const window = { conditionId, symbol, variant, startMs, endMs };
  scope += 1;
  const cacheScope = String(scope);
  stop = watchCryptoBucket({
    window,
    cacheScope,
    pollIntervalMs: 2000,
    onChange,
    onActivity,
    async load() {
      readAt.push((Date.now() - startAt) / 1000);
      if (server.reply instanceof Error) throw server.reply;
      return server.reply;
    },
    ...options,
  });
  const pass = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);
  return {
    server,
    readAt,
    onChange,
    onActivity,
    pass,
    retained: () => retainedCryptoBucket(window, cacheScope),
  };
}

// The first read sleeps 40 seconds until the start. Eight young reads follow at 40 to 54; the one
// at 56 is past the first 15 seconds, so the waits become 20, 40 and 60.
test('before the round it waits, then asks often for its first prices, then seldom', async () => {
  const { readAt, pass } = watch(START - 40_000, testBucket([]));
  await pass(200);
  expect(readAt).toEqual([0, 40, 42, 44, 46, 48, 50, 52, 54, 56, 76, 116, 176]);
});

// Half of the two-second spread delays the read at the start from 40 to 41. Later reads keep that
// shift without being delayed again.
test('phones that wait for a round together don’t read it in step', async () => {
  const { readAt, pass } = watch(START - 40_000, testBucket([[0, 100]]), { chance: () => 0.5 });
  await pass(46);
  expect(readAt).toEqual([0, 41, 43, 45]);
});

// The read at 4 brings the closing price and a point exactly at the end, so none follows. The
// point of 100 was missing from that last reply and survives by merging.
test('a growing tape is read on and kept for the next screen, until it is whole', async () => {
  const { server, readAt, onChange, pass, retained } = watch(END - 3000, testBucket([[0, 100]]));
  await pass(2);
  server.reply = testBucket([[300, 105]], { completed: true, closePrice: 105 });
  await pass(100);
  expect(readAt).toEqual([0, 2, 4]);
  expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining(retained() ?? {}));
  expect(retained()).toMatchObject({ completed: true, points: [{ usd: 100 }, { usd: 105 }] });
});

// The last column names the limit that is reported, if any. Shorter waits lead to more than two
// reads in 125 seconds, hence the slice below.
test.each([
  ['a limit of the server', new ApiError(429, 'RATE_LIMITED', ''), [0, 60], 'service'],
  [
    'a limit of the prices',
    new ApiError(503, 'AGG_PROVIDER_UNAVAILABLE', '', null, 90_000),
    [0, 90],
    'provider',
  ],
  ['a lost connection', new Error('The line broke.'), [0, 20], null],
  ['a refusal', new ApiError(404, 'NOT_FOUND', ''), [0, 120], null],
  ['a lost session', new ApiError(401, 'UNAUTHORIZED', ''), [0], null],
])('after %s it waits', async (_, failure, expected, source) => {
  const { readAt, onActivity, pass } = watch(START + 60_000, failure);
  await pass(1);
  const limit = source && expect.objectContaining({ source });
  expect(onActivity).toHaveBeenLastCalledWith(false, false, limit);
  await pass(124);
  expect(readAt.slice(0, 2)).toEqual(expected);
});

test.each([
  ['lost', new TypeError('lost')],
  ['refused by mistake', new ApiError(401, 'UNAUTHORIZED', '')],
])(
  'what was %s is read again with the connection, and what was answered isn’t',
  async (_, failure) => {
    // The second failure is an answer of the server, so the next return of the connection starts
    // nothing, and its 40-second wait outlasts the test.
    const { server, readAt, pass } = watch(START + 60_000, failure);
    await pass(5);
    server.reply = new ApiError(503, 'BUSY', '');
    tellConnectionBack();
    await pass(5);
    tellConnectionBack();
    await pass(5);
    expect(readAt).toEqual([0, 5]);
  },
);

// The reads fall at 0, 20, 60, 120, 180 and 240 seconds; the sixth without an ending is the last.
test('it gives up on a round that is over and never told whole', async () => {
  const { readAt, pass } = watch(END, testBucket([[0, 100]]));
  await pass(3600);
  expect(readAt).toHaveLength(6);
});

// The limit ends 30 seconds after the watch begins. The read made then finds no price, slowness is
// told 15 seconds later at 45, and the read at 50 brings a price that clears it.
test('a limit met earlier is waited out, and a round without prices gets slow', async () => {
  const initialRateLimit = { source: 'service', retryAtMs: START + 50_000 };
  const options = { initialRateLimit, slowAfterMs: 15_000 };
  const { server, readAt, onActivity, pass } = watch(START + 20_000, testBucket([]), options);
  await pass(29);
  expect(readAt).toEqual([]);
  await pass(17);
  expect(readAt).toEqual([30]);
  expect(onActivity).toHaveBeenLastCalledWith(false, true, null);
  server.reply = testBucket([[0, 100]]);
  await pass(5);
  expect(onActivity).toHaveBeenLastCalledWith(false, false, null);
});

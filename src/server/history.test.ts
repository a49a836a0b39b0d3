/*
 * Checks what the two history validators accept, tidy up and refuse, mostly by changing one thing
 * in a good reply. The validators get a fixed time as an argument, so those cases do not depend on
 * the clock. The last test goes through getMarketHistory with a mocked get, to cover the corrected
 * server time as well.
 */
import { get } from './calls';
import { checkCryptoHistory, checkMarketHistory, getMarketHistory } from './history';
import { noteServerTime, resetServerClock } from './serverClock';

jest.mock('./calls', () => ({ get: jest.fn() }));

const NOW = Date.UTC(2026, 0, 10);
const HOUR = 3_600_000;
const start = NOW - 24 * HOUR;

/**
 * A good reply by default, into which a test merges its change. The id is in capitals while
 * readMarket asks for '0xab', so a pass also shows that case does not matter.
 */
const market = (change: object = {}) => ({
  conditionId: '0xAB',
  range: '1W',
  windowStartMs: start,
  windowEndMs: NOW,
  points: [{ atMs: start, pct: 50 }],
  ...change,
});
const coin = (change: object = {}) => ({
  startMs: start,
  endMs: NOW,
  points: [{ atMs: NOW, usd: 1 }],
  ...change,
});
const readMarket = (change?: object, range = '1W') =>
  checkMarketHistory(market(change), '0xab', range, NOW);
const readCoin = (change?: object) => checkCryptoHistory(coin(change), 'BTC', '1W', NOW);

test('a good history comes back in order, one point a time, with its time of observation', () => {
  const points = [
    { atMs: start + HOUR, pct: 60 },
    { atMs: start, pct: 40 },
    { atMs: start + HOUR, pct: 61 },
  ];
  // Two points share start + HOUR and the later one in the list, 61, wins. The staleReason is gone
  // from the result because the reply is not marked stale.
  expect(readMarket({ points, observedAtMs: NOW, staleReason: 'warming' })).toEqual({
    ...market(),
    points: [points[1], points[2]],
    observedAtMs: NOW,
    observedAtSource: 'server',
  });
  const stale = { stale: true, status: 'stale', observedAtMs: NOW, staleReason: 'warming' };
  // A retry hint one above the limit does not get the whole history refused.
  expect(readMarket({ ...stale, retryAfterMs: 900_001 })).toMatchObject(stale);
  expect(readMarket().observedAtSource).toBe('receipt');
  expect(readCoin().observedAtMs).toEqual(expect.any(Number));
  // MAX has no window, so null bounds are required and a point at 5 ms passes.
  const unbounded = { range: 'MAX', windowStartMs: null, windowEndMs: null };
  expect(readMarket({ ...unbounded, points: [{ atMs: 5, pct: 1 }] }, 'MAX').points).toHaveLength(1);
});

/**
 * One point over the limit of 10_000. The points carry both pct and usd, so that the same list
 * suits both readers and only its length can be at fault.
 */
const manyPoints = Array.from({ length: 10_001 }, (_, at) => ({
  atMs: start + at,
  pct: 1,
  usd: 1,
}));

// A row is merged into a market reply and a coin reply alike, and both must be refused with their
// own message.
test.each<[string, object]>([
  ['another range', { range: '1M' }],
  ['a status without its flag', { status: 'stale' }],
  ['stale figures of unknown age', { stale: true }],
  ['a time in seconds', { points: [{ atMs: Math.floor(NOW / 1000), pct: 1, usd: 1 }] }],
  ['a time before its window', { points: [{ atMs: start - 1, pct: 1, usd: 1 }] }],
  ['too many points', { points: manyPoints }],
  ['a point without a value', { points: [{ atMs: start }] }],
  ['a missing list', { points: null }],
  ['another value unit', { valueUnit: 'cents' }],
])('refuses %s', (_, change) => {
  expect(() => readMarket(change)).toThrow('Price history is temporarily unavailable.');
  expect(() => readCoin(change)).toThrow('Underlying price history is temporarily unavailable.');
});

test('only a market history leaves out the end of its window', () => {
  expect(() => readMarket({ points: [{ atMs: NOW, pct: 1 }] })).toThrow();
  expect(readCoin({ points: [{ atMs: NOW, usd: 1 }] }).points).toHaveLength(1);
});

// The form of these replies is valid, so they get past the 502 check and fail with 503, the status
// saying how much is missing.
test.each([
  [{ complete: false }, 'AGG_HISTORY_PARTIAL', 'partial'],
  [{ status: 'failed' }, 'MARKET_HISTORY_FAILED', 'failed'],
])('tells an undelivered history %j', (change, code, status) => {
  const details = { status };
  expect(() => readMarket(change)).toThrow(expect.objectContaining({ status: 503, code, details }));
  expect(() => readCoin(change)).toThrow(
    expect.objectContaining({ status: 503, code: 'CRYPTO_HISTORY_INCOMPLETE', details }),
  );
});

test('a phone that is behind still takes the newest history', async () => {
  // Twelve minutes ahead of the phone is beyond the five minutes allowed, so this passes only if
  // the noted server time is used.
  const windowEndMs = Date.now() + 12 * 60_000;
  noteServerTime(windowEndMs, Date.now());
  jest.mocked(get).mockResolvedValue(market({ windowEndMs }));
  expect((await getMarketHistory('0xab', '1W')).points).toHaveLength(1);
  // The noted time is shared module state and would shift later tests.
  resetServerClock();
});

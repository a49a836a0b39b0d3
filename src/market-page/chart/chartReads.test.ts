/*
 * Checks the wording of rate limits and how the state of a chart changes as reads succeed, fail,
 * are limited or grow old. Time is faked: the clock handed to the reader follows jest's Date, so
 * advancing the timers ages the held values and runs down the limits together. Every test starts
 * again at the same moment, and those that read make a fresh reader, so no chart or limit carries
 * over.
 */
import type { ChartRateLimit } from '../../server/chartRateLimit';
import { chartRateLimitLabel, createChartReads, rateLimitFeedback } from './chartReads';

const START = 1_800_000_000_000;
const clock = { now: () => Date.now(), monotonic: () => Date.now() - START };
const wanted = { range: '1W', targets: ['a', 'b'] };

const limitOf = (source: 'service' | 'provider', seconds: number): ChartRateLimit => ({
  source,
  retryAtMs: START + seconds * 1000,
});

/**
 * The chart is looked up anew on each call. Equal arguments lead to the same held chart, so one
 * call can follow it and a later one can see its state.
 */
function startReads() {
  const load = jest.fn(async (target: string, _range: string) => ({
    points: [{ target }],
    observedAtMs: Date.now(),
  }));
  const reads = createChartReads({ load, report: () => {}, clock, serverTime: Date.now });
  return { load, chart: (range = '1W') => reads.of(1, { ...wanted, range }) };
}

/**
 * The async form lets promises settle between timers, so a pass of 0 ms is enough for a rejected
 * read to arrive.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

beforeEach(() => jest.useFakeTimers({ now: START }));

// The seconds are left out when they are zero, as with 60, and a limit with no time left gets a
// sentence without a countdown.
test.each([
  ['service', 65, false, 'Chart updates are temporarily limited. Next retry in 1m 5s.'],
  ['provider', 60, false, 'Market data provider is limiting updates. Next retry in 1m.'],
  ['service', 7, true, 'Chart updates are temporarily limited. Next retry in 7s.'],
  [
    'service',
    0,
    false,
    'Chart updates are temporarily limited. Automatic retry will resume shortly.',
  ],
] as const)('a limit of the %s with %d seconds left', (source, seconds, retrieving, text) => {
  const feedback = { scope: 'chart', rateLimit: limitOf(source, seconds), retrieving };
  expect(chartRateLimitLabel(feedback, START)).toBe(`${text} You can keep browsing.`);
});

test('of several limits the one that ends first is told, until its read is over', () => {
  const [long, short] = [limitOf('service', 60), limitOf('provider', 20)];
  const told = rateLimitFeedback(null, 'chart', [long, null, short], false);
  expect(told).toEqual({ scope: 'chart', rateLimit: short, retrieving: false });
  // No limit is left but a read is running, so the earlier limit is kept and marked as retrieving.
  // Another scope, or no running read, clears it.
  const retrying = rateLimitFeedback(told, 'chart', [null], true);
  expect(retrying).toEqual({ ...told, retrieving: true });
  const over = { scope: 'chart', rateLimit: limitOf('service', 0), retrieving: true };
  expect(chartRateLimitLabel(over, START)).toBe('Retrying price history…');
  expect(rateLimitFeedback(told, 'another', [null], true)).toBeNull();
  expect(rateLimitFeedback(retrying, 'chart', [null], false)).toBeNull();
});

test('a limit is waited out although the chart is left, in every range', async () => {
  const { load, chart } = startReads();
  // Just the first load is refused, which is that of "a"; "b" gets its points in the same round.
  load.mockRejectedValueOnce({ status: 429, retryAfterMs: 65_000 });
  const stop = chart().follow();
  await pass(1_000);
  expect(chart().state()).toMatchObject({
    feedback: { retrieving: false },
    awaited: [false, false],
    values: [null, { points: [{ target: 'b' }] }],
  });
  stop();

  load.mockClear();
  // The other range has a chart of its own, yet shares the limit of "a". After 1 + 60 seconds the
  // 65 are not over, so "a" must not be asked; 4.5 seconds later it must have been.
  chart('1M').follow();
  await pass(60_000);
  expect(load.mock.calls.map(([target]) => target)).not.toContain('a');
  await pass(4_500);
  expect(load).toHaveBeenCalledWith('a', '1M', expect.anything());
});

test('a chart comes back at once, delayed once its read has failed, and not at all when too old', async () => {
  const { load, chart } = startReads();
  chart().follow()();
  const stop = chart().follow();
  await pass(1_000);
  stop();
  expect(chart().state()).toMatchObject({ delayed: false, pending: false });

  // A read that does not settle keeps the refresh under way. After 40 seconds the held copy is
  // past the 30 that mark it stale, yet the chart does not count as delayed until a read has
  // failed.
  load.mockReturnValue(new Promise(() => {}));
  await pass(40_000);
  chart().follow()();
  expect(chart().state()).toMatchObject({ delayed: false, values: [{ stale: true }, {}] });
  load.mockRejectedValue({ status: 503 });
  const leave = chart().follow();
  expect(chart().state().delayed).toBe(false);
  await pass(0);
  expect(chart().state().delayed).toBe(true);
  leave();
  // Ten more minutes put the held values past the greatest age, so following the chart again
  // starts from nothing.
  await pass(600_000);
  chart().follow()();
  expect(chart().state().values).toEqual([null, null]);
});

test('a chart of which nothing can be read is missing, while it is tried again', async () => {
  const { load, chart } = startReads();
  // Both first reads fail and the later ones succeed. In between, the targets are still awaited
  // although the chart shows no refreshing.
  load.mockRejectedValueOnce({ status: 503 }).mockRejectedValueOnce({ status: 503 });
  chart().follow();
  await pass(1_000);
  const missing = { unavailable: true, pending: false, refreshing: false };
  expect(chart().state()).toMatchObject({ ...missing, awaited: [true, true] });
  await pass(5_000);
  expect(chart().state()).toMatchObject({ unavailable: false, values: [{}, {}] });
});

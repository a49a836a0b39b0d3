/*
 * Runs the market watcher under fake timers and checks when it reads each target and what it
 * publishes. The follow helper answers loads from a list per target and records the second of each
 * request, so a retry plan shows up as an array of times. Device time and monotonic time can drift
 * apart, because setSystemTime moves only the first. Each test stops its watches, since a running
 * one can go on planning reads.
 */
import type { ChartRateLimit } from './chartRateLimit';
import { tellConnectionBack } from './connection';
import { createMarketWatcher } from './watchAnalytics';
import type { ChartRecovery, ChartWatchUpdate, MarketWatchOptions } from './watchSlot';

const NOW = 1_700_000_000_000;
beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

type Chart = {
  points: number;
  observedAtMs?: number;
  observedAtSource?: string;
  stale?: boolean;
  staleReason?: string;
  retryAfterMs?: number;
};
type Answer = Chart | { status: number; [field: string]: unknown } | Error | string;

const FULL: Chart = { points: 5 };
const EMPTY: Chart = { points: 0 };
const isChart = (answer: Answer | undefined): answer is Chart =>
  typeof answer === 'object' && 'points' in answer;

const chartRecovery: ChartRecovery<Chart> = {
  slowAfterMs: 5_000,
  // An undefined time makes the watcher use its own clock, so plain answers count as observed on
  // arrival.
  observedAt: ({ observedAtMs }) => observedAtMs,
  stale: ({ stale, observedAtMs = 0, staleReason, retryAfterMs }) =>
    stale ? { observedAtMs, reason: staleReason, retryAfterMs } : null,
};

type Extra = Partial<Pick<MarketWatchOptions<Chart>, 'pollMs' | 'emptyRetry' | 'initialValues'>> & {
  initialRateLimits?: ChartRateLimit[];
  loadMs?: number;
};

/** Answers each target from its list, and notes when it was asked; the last answer stays. */
function follow(answers: Record<string, Answer[]>, { loadMs = 0, ...extra }: Extra = {}) {
  const startedAt = performance.now();
  const asked: Record<string, number[]> = {};
  const updates: ChartWatchUpdate<Chart>[] = [];
  const watch = createMarketWatcher({ now: Date.now, monotonic: () => performance.now() });
  const stop = watch<Chart>({
    targets: Object.keys(answers),
    async load(target) {
      const times = asked[target] ?? [];
      // Noted before the pause, so loadMs delays the answer and not the recorded time.
      asked[target] = [...times, (performance.now() - startedAt) / 1000];
      if (loadMs > 0) await new Promise((resolve) => setTimeout(resolve, loadMs));
      const list = answers[target] ?? [];
      const answer = list[Math.min(times.length, list.length - 1)];
      // Whatever is no chart is thrown, so one list can mix values and failures.
      if (!isChart(answer)) throw answer;
      return answer;
    },
    chartRecovery,
    onChange: (update) => updates.push(update),
    ...extra,
  });
  const last = () => {
    const update = updates.at(-1);
    if (!update) throw new Error('Nothing was published.');
    return update;
  };
  return { stop, asked, updates, last };
}

const seconds = (count: number) => jest.advanceTimersByTimeAsync(count * 1000);
const down = { status: 503 };

test('reads on, steps back while reads fail, and keeps the last good value', async () => {
  const { asked, updates, last, stop } = follow(
    { a: [FULL, down, down, down, down, down, FULL, FULL], b: [{ status: 404 }] },
    { pollMs: 30_000 },
  );
  await seconds(30);
  // At 30 seconds the first poll of a fails while its value stays, hence stale; b never had a
  // value, hence failed.
  expect(last()).toMatchObject({
    values: [FULL, null],
    unavailable: true,
    status: ['stale', 'failed'],
  });
  await seconds(200);
  // After the failure at 30 the waits are 5, 15, 30, 60 and 60 seconds; the success at 200 brings
  // back the 30 second poll. The 404 is not repeated.
  expect(asked).toEqual({ a: [0, 30, 35, 50, 80, 140, 200, 230], b: [0] });
  expect(last().status).toEqual(['complete', 'failed']);

  stop();
  const heard = updates.length;
  await seconds(100);
  expect([asked.a?.length, updates.length]).toEqual([8, heard]);
});

test('what got no answer is read again as soon as the server is back', async () => {
  const { asked, stop } = follow({ a: [new TypeError('lost'), FULL], b: [down, FULL] });
  await seconds(2);
  tellConnectionBack();
  await seconds(1);
  // The lost connection is retried on the return and not after its 5 seconds; the 503 was an
  // answer, so b keeps to its own retry time.
  expect(asked).toEqual({ a: [0, 2], b: [0] });
  stop();
});

test('without chart rules an update tells the values and nothing else', async () => {
  const onChange = jest.fn();
  const watch = createMarketWatcher({ now: Date.now, monotonic: () => performance.now() });
  const load = jest.fn().mockRejectedValueOnce(down).mockResolvedValue('value');
  const stop = watch({ targets: ['a'], load, onChange });
  await seconds(100);
  // Without a poll interval the success ends the reading, and without chart rules the start of a
  // read is not announced.
  expect(onChange.mock.calls).toEqual([
    [{ values: [null], unavailable: true, pending: false }],
    [{ values: ['value'], unavailable: false, pending: false }],
  ]);
  stop();
});

test('a rate limit is told, waited out and remembered, whatever the phone’s clock does', async () => {
  const limited = follow({
    service: [{ status: 429, retryAfterMs: 90_000 }, FULL],
    provider: [{ status: 503, code: 'AGG_PROVIDER_UNAVAILABLE' }, FULL],
    nobody: [
      { status: 503, code: 'RATE_LIMITED', details: { reason: 'limiter_unavailable' } },
      FULL,
    ],
  });
  await seconds(0);
  const { rateLimits } = limited.last();
  expect(rateLimits.map((limit) => limit && [limit.source, limit.retryAtMs - NOW])).toEqual([
    ['service', 90_000],
    ['provider', 5_000],
    null,
  ]);
  limited.stop();

  // The device clock jumps an hour while the monotonic one does not, so after 80 of the 90 seconds
  // there are 10 left.
  jest.setSystemTime(NOW + 3_600_000);
  const [service] = rateLimits;
  if (!service) throw new Error('No limit was told.');
  await seconds(80);
  // This limit lies more than 900 seconds ahead and is not accepted, so its target is read at
  // once.
  const tooLong = { source: 'service', retryAtMs: Date.now() + 900_001 } as const;
  const { asked, updates, stop } = follow(
    { waits: [FULL], starts: [FULL] },
    { initialRateLimits: [service, tooLong] },
  );
  expect(updates[0]).toMatchObject({ activityOnly: true, recoveryPending: [true, false] });
  await seconds(20);
  expect(asked).toEqual({ waits: [10], starts: [0] });
  stop();
});

test('a chart value is withdrawn in time, and no reply goes back behind it', async () => {
  const at = (agoMs: number, more?: Partial<Chart>) => ({
    points: 5,
    observedAtMs: NOW - agoMs,
    ...more,
  });
  // The second answer is 1 ms older than the first and is refused; the retry 5 seconds later
  // brings the first observation again, which is accepted.
  const older = follow({ a: [at(600_000), at(600_001), at(600_000)] }, { pollMs: 10_000 });
  await seconds(10);
  expect(older.last()).toMatchObject({ unavailable: true, status: ['stale'] });
  await seconds(5);
  expect(older.last().status).toEqual(['complete']);
  // Observed 600 seconds before the start, the value goes at second 30, when it is 630 seconds
  // old, although it was read again at 15 and 25.
  await seconds(15);
  // Read three times, it is still the same observation.
  expect(older.last()).toMatchObject({ values: [null], expired: [true], status: ['failed'] });
  older.stop();

  jest.setSystemTime(NOW);
  const received = { observedAtSource: 'receipt' };
  const cases: [string, Chart[], string][] = [
    ['too old to be shown', [at(630_001)], 'failed'],
    ['from the future', [at(-300_001)], 'failed'],
    ['the server’s word after a time of receipt', [at(0, received), at(5_000)], 'complete'],
    ['a time of receipt before the last one', [at(0, received), at(5_000, received)], 'stale'],
  ];
  for (const [name, answers, status] of cases) {
    const chart = follow({ a: answers }, { pollMs: 1_000 });
    // A single answer is there at 0 seconds, and a second one comes with the poll at 1.
    await seconds(answers.length - 1);
    expect([name, chart.last().status]).toEqual([name, [status]]);
    chart.stop();
    // The ages are counted from NOW, so the time that passed in this case must be taken back.
    jest.setSystemTime(NOW);
  }
});

test('a stale reply is shown as such and read again when its server allows', async () => {
  const staleReason = 'provider_rate_limited';
  const stale = { points: 5, stale: true, observedAtMs: NOW - 40_000, retryAfterMs: 20_000 };
  const { asked, last, stop } = follow(
    { plain: [stale, FULL], limited: [{ ...stale, staleReason }, FULL] },
    { pollMs: 60_000 },
  );
  await seconds(0);
  expect(last()).toMatchObject({
    status: ['stale', 'stale'],
    recoveryPending: [true, true],
    rateLimits: [null, { source: 'provider' }],
  });
  await seconds(20);
  // A first stale reply would be retried after 5 seconds; the server's 20 are longer and win, and
  // the 60 second poll plays no part.
  expect(asked).toEqual({ plain: [0, 20], limited: [0, 20] });
  expect(last().status).toEqual(['complete', 'complete']);
  stop();
});

test('a chart that is being prepared is asked for twice in quick succession, then at leisure', async () => {
  const warming = { status: 503, code: 'AGG_CHART_EMPTY', details: { reason: 'warming' } };
  const { asked, last, stop } = follow({ a: [warming] });
  await seconds(0);
  expect(last().status).toEqual(['partial']);
  await seconds(22);
  // Two quick retries come after 1 second each, then the ordinary steps of 5 and 15 seconds lead
  // to 7 and 22.
  expect(asked.a).toEqual([0, 1, 2, 7, 22]);
  stop();
});

test('an empty chart is read once more when the others have theirs', async () => {
  const emptyRetry = { isEmpty: ({ points }: Chart) => points === 0 };
  const { asked, updates, stop } = follow({ a: [FULL], b: [EMPTY] }, { emptyRetry });
  await seconds(60);
  // The default delay puts the second read of b at 3 seconds; there is no third, since a target
  // gets one such retry.
  expect(asked).toEqual({ a: [0], b: [0, 3] });
  // The answer stands, so nothing is said to be slow.
  expect(updates.some(({ slow }) => slow[1])).toBe(false);
  stop();
});

test('a read that takes long is told once, until its value is there', async () => {
  const { updates, last, stop } = follow({ a: [FULL] }, { loadMs: 8_000, pollMs: 1_000 });
  await seconds(5);
  expect(last()).toMatchObject({ activityOnly: true, slow: [true], retrieving: [true] });
  await seconds(25);
  expect(last().slow).toEqual([false]);
  // The value arrives at 8 seconds, and later reads, though just as long, have something to show
  // meanwhile.
  expect(updates.filter(({ slow }) => slow[0])).toHaveLength(1);
  stop();
});

/** @jest-environment node */
import { startSandbox } from '../../sandbox/server';
import { signedIn } from '../../sandbox/testClient';
import {
  expandInsightsPeriod,
  isInsightsBundle,
  TIMEFRAMES,
  validateInsightsBundle,
} from './insightsBundle';
import { DAY_MS, validateInsightsSnapshot } from './insightsSnapshot';
import type { InsightsBundle, InsightsSnapshot } from './records/insights';

/**
 * Filled once before the tests and shared by them, so a test that changes a reply must work on a
 * clone.
 */
let bundle: InsightsBundle;
let week: InsightsSnapshot;
let now: number;

// Takes real replies from a sandbox server instead of hand-written ones, so the validators are
// tried against what that server produces. Both are read before it closes, and the tests need no
// server after that.
beforeAll(async () => {
  const server = await startSandbox({ port: 0, dataFile: null });
  const { call } = await signedIn(server.url);
  const read = async <T>(query: string) =>
    (await call<T>('GET', `/api/agg/insights?timeframe=${query}`)).body;
  bundle = await read<InsightsBundle>('lifetime&contract=2');
  week = await read<InsightsSnapshot>('7d');
  // The time of observation serves as the present, so the results do not depend on how long the
  // setup takes.
  now = Date.parse(bundle.observedAt);
  await server.close();
});

const iso = (time: number) => new Date(time).toISOString();

test('a whole account is taken as it is, in every period', () => {
  expect(isInsightsBundle(bundle)).toBe(true);
  // The reply for a single period must not pass for a bundle, as callers tell the two forms apart
  // this way.
  expect(isInsightsBundle(week)).toBe(false);
  validateInsightsBundle(bundle, now);
  validateInsightsSnapshot(week, now);
  // An expanded period has to satisfy the same validator as a snapshot that was asked for
  // directly.
  for (const timeframe of TIMEFRAMES) {
    const period = expandInsightsPeriod(bundle, timeframe);
    validateInsightsSnapshot(period, now);
    expect(period.orders).toHaveLength(bundle.pnl.periods[timeframe].orderIndexes.length);
    expect(period.metrics.totalPnlUsd).toBe(bundle.pnl.periods[timeframe].totalPnlUsd);
  }
  // One day means the current UTC day and not the last 24 hours, so the window opens at the latest
  // midnight.
  expect(expandInsightsPeriod(bundle, '1d').pnlWindow?.fromAt).toBe(
    iso(Math.floor(now / DAY_MS) * DAY_MS),
  );
});

const point = (atMs: number) => ({ atMs, usd: 1 });

// The changes are functions because Jest builds this table before beforeAll has run, when now and
// week are still unset. A row breaks one rule and names the message it expects; the period row,
// for instance, is just one second off seven days.
test.each<[string, (snapshot: InsightsSnapshot) => unknown]>([
  [
    'Invalid Insights summary',
    ({ metrics }) => Object.assign(metrics, { volumeUsd: { value: '1' } }),
  ],
  [
    'Recorded statistics have no accounting basis',
    ({ metrics }) => Object.assign(metrics, { recordedOrderVolumeUsd: { value: 1, reason: null } }),
  ],
  ['Invalid recorded history', ({ history }) => (history.points = [point(Math.floor(now / 1000))])],
  ['Invalid recorded history', ({ history }) => (history.points = [point(now), point(now)])],
  [
    'Invalid Insights period',
    (snapshot) =>
      Object.assign(snapshot, {
        period: {
          requestedFromAt: iso(Date.parse(snapshot.observedAt) - 7 * DAY_MS + 1000),
          fromAt: null,
          toAt: snapshot.observedAt,
          complete: false,
        },
      }),
  ],
  [
    'Partial Insights period has no actual baseline',
    ({ metrics }) =>
      Object.assign(metrics, { partialPeriodRealizedPnlUsd: { value: 1, reason: null } }),
  ],
  [
    'Invalid Insights collections',
    ({ positions }) => Object.assign(positions[0] ?? {}, { shares: null }),
  ],
  [
    'Invalid Insights collections',
    ({ orders }) => Object.assign(orders[0] ?? {}, { journalOrderId: '..' }),
  ],
])('a snapshot is refused whole: %s', (fault, spoil) => {
  // The clone keeps one row's damage from reaching the next.
  const spoilt = structuredClone(week);
  spoil(spoilt);
  expect(() => validateInsightsSnapshot(spoilt, now)).toThrow(fault);
});

// Several rows go just past a limit: the owner check comes 60_001 ms after the observation where
// 60_000 is allowed, and 401 points stand where 400 are. Dropping the last lifetime index leaves
// an order unlisted.
test.each<[string, (bundle: InsightsBundle) => unknown]>([
  ['owner', ({ attestation }) => (attestation.userId = 'somebody')],
  ['owner time', ({ attestation }) => (attestation.checkedAt = iso(now + 60_001))],
  ['7d window', ({ pnl }) => (pnl.periods['7d'].fromDay = '2020-01-01')],
  ['1d total', ({ pnl }) => (pnl.periods['1d'].totalPnlUsd = { value: 1e6, reason: null })],
  [
    'lifetime win rate',
    ({ pnl }) => (pnl.periods.lifetime.winRatePct = { value: 1, reason: null }),
  ],
  [
    '30d points',
    ({ pnl }) =>
      (pnl.periods['30d'].points = Array.from({ length: 401 }, (_, at) => point(now - 401 + at))),
  ],
  ['lifetime orders', ({ pnl }) => pnl.periods.lifetime.orderIndexes.pop()],
  ['1d orders', ({ pnl }) => (pnl.periods['1d'].orderIndexes = [oldOrder()])],
])('a bundle is refused whole: %s', (part, spoil) => {
  const spoilt = structuredClone(bundle);
  spoil(spoilt);
  expect(() => validateInsightsBundle(spoilt, now)).toThrow(`Invalid Insights bundle: ${part}`);
});

/**
 * Declared below the table that uses it, which works because the row calls it only when its test
 * runs. More than two days back is before the start of the 1d window at any time of day. It needs
 * such an order in the sandbox account; without one, findIndex gives -1.
 */
const oldOrder = () =>
  bundle.orders.findIndex(({ createdAt }) => Date.parse(createdAt) < now - 2 * DAY_MS);

test('an order that is still open may be older than the period that lists it', () => {
  const open = structuredClone(bundle);
  const at = oldOrder();
  // Only the status differs from the '1d orders' row above, which is refused, so this shows that
  // the open status makes the exception.
  Object.assign(open.orders[at] ?? {}, { status: 'open' });
  open.pnl.periods['1d'].orderIndexes = [at];
  expect(() => validateInsightsBundle(open, now)).not.toThrow();
});

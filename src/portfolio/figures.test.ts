/*
 * Checks the figures and texts that the portfolio screens derive from a snapshot: headline, cards,
 * cash age, venue breakdown, exposure, history, rank and menu place. Most tests change a few
 * fields of `testSnapshot`, turn it into data with `dataOf` and into a period with `shown`, then
 * compare what is displayed. The clock is the fixed `NOW`, so ages and windows come out exact.
 */
import { testHolding } from '../markets/testHolding';
import type { InsightsSnapshot } from '../server/records/insights';
import { readLeaderboard } from '../server/records/people';
import { afterResults } from './afterResults';
import { byVenue, exposureOf, exposureSegments, mixHex, toBreakdown } from './allocation';
import { insightsCashChangesAt, insightsCashView } from './cashView';
import { historyChart } from './historyChart';
import { aggInsightsData, type InsightsData } from './insightsData';
import { legacyHistory } from './legacyHistory';
import { menuPlace } from './menuPlace';
import { periodOf } from './period';
import { pnlHeadline } from './pnlHeadline';
import { weeklyRank } from './standing';
import { pnlCards, resultCards } from './statFigures';
import { iso, NOW, testPosition, testSnapshot } from './testInsights';

const DAY = 86_400_000;

const dataOf = (snapshot: InsightsSnapshot): InsightsData =>
  aggInsightsData(snapshot, {
    now: NOW,
    readAt: NOW,
    userId: 'ann',
    accountRestricted: false,
    closedHistory: null,
  });
/**
 * The period asked for is the snapshot's own, so it counts as loaded; the waiting case below asks
 * for a different one.
 */
const shown = (snapshot: InsightsSnapshot) =>
  periodOf({ data: dataOf(snapshot), loading: false, error: null }, snapshot.timeframe);

const metric = (value: number | null, reason: string | null = null) => ({ value, reason });
const withMetrics = (change: Partial<InsightsSnapshot['metrics']>) => ({
  metrics: { ...testSnapshot().metrics, ...change },
});

describe('the headline', () => {
  // An open window on both sides means all time; the basis is what brings the 'Before fees' chip.
  const realized = {
    pnlBasis: 'agg_realized_v1',
    pnlWindow: { fromAt: null, fromDay: null },
  } as const;

  test('tells a loss and what it rests on', () => {
    const snapshot = testSnapshot({ ...realized, ...withMetrics({ totalPnlUsd: metric(-12.5) }) });
    expect(pnlHeadline(shown(snapshot))).toMatchObject({
      figure: '-$12.50',
      tone: 'loss',
      caption: 'All-time P&L',
      chips: ['Before fees'],
    });
  });

  test('falls back to what was realized, and says so', () => {
    const totalPnlUsd = metric(null, 'PERIOD_START_PRICE_UNAVAILABLE');
    // The window starts six days back, which is why the caption must say since when the figure
    // counts.
    const pnlWindow = { fromAt: iso(NOW - 6 * DAY), fromDay: null };
    const snapshot = testSnapshot({
      ...realized,
      pnlWindow,
      timeframe: '7d',
      ...withMetrics({ totalPnlUsd }),
    });
    const { figure, chips, details, caption } = pnlHeadline(shown(snapshot));
    // The total is null, so the $2.00 is the realized figure of the test snapshot, and the chips
    // have to admit it.
    expect([figure, ...chips]).toEqual(['+$2.00', 'Before fees', 'Realized only']);
    expect(details.at(-1)).toMatch(/^Showing realized P&L only\. A price at the start/);
    expect(caption).toMatch(/^7D P&L · since /);
  });

  // Less than a cent would round to $0.00. The text keeps the direction, while the tone stays
  // even.
  test.each([
    [0.004, '<$0.01', 'even'],
    [-0.004, '>-$0.01', 'even'],
  ])('%d dollars are neither a gain nor a loss', (value, figure, tone) => {
    const snapshot = testSnapshot(withMetrics({ totalPnlUsd: metric(value) }));
    expect(pnlHeadline(shown(snapshot))).toMatchObject({ figure, tone });
  });

  test('a period that isn’t there yet shows none of another’s figures', () => {
    // The data held is for the lifetime while 7D is asked for, so its figures must not appear
    // under the 7D caption.
    const waiting = periodOf({ data: dataOf(testSnapshot()), loading: true, error: null }, '7d');
    expect(pnlHeadline(waiting)).toMatchObject({ figure: '—', caption: 'Loading 7D P&L…' });
    expect(pnlCards(waiting)[0]).toMatchObject({ value: '—', detail: 'Loading…' });
  });

  test('holdings that could not be read are not told as none', () => {
    const unread = periodOf({ data: null, loading: false, error: 'Lost.' }, 'lifetime');
    // The count passed is 0, yet with no data read the card must not present that as a known zero.
    const [, , orders] = resultCards(unread, { isAgg: false, openHoldings: 0 });
    expect(orders).toMatchObject({ value: '—', detail: 'Not reported' });
  });
});

// The first case has a 7D snapshot on the realized basis, whose return covers all time and must be
// labelled so. In the last, -0.04 rounds to one decimal as zero and must lose its minus sign.
test.each([
  ['of one read for all', 10, { pnlBasis: 'agg_realized_v1' }, '+10.0%', 'All time'],
  ['of its own', 10, {}, '+10.0%', 'Past 7D'],
  ['that reads as zero', -0.04, {}, '0.0%', 'Past 7D'],
] as const)('a period’s return %s', (_, percent, basis, value, detail) => {
  const returnPct = metric(percent);
  const snapshot = testSnapshot({ timeframe: '7d', ...basis, ...withMetrics({ returnPct }) });
  const [, total] = resultCards(shown(snapshot), { isAgg: true, openHoldings: 1 });
  expect(total).toMatchObject({ label: 'Total return', value, detail });
});

test('a result takes the figures that it has overtaken, of the position and of every sum', () => {
  const id = `0x${'a'.repeat(64)}`;
  const part = { venue: 'polymarket', venueMarketId: id, venueMarketOutcomeId: 'yes', size: 10 };
  const decided = testPosition({ id: 'decided', venues: [part], totalPnlUsd: 1 });
  const data = dataOf(testSnapshot({ positions: [decided, testPosition()] }));
  // The position holds 'yes' and the market ended 'No', so its value and profit are outdated. Sums
  // that included them become null too, while the entry price, a fact of the past, stays.
  const after = afterResults(data, new Map([[id, 'No']]));
  expect(after.outdated).toEqual([id]);
  expect(after.data).toMatchObject({
    positions: [{ totalPnlUsd: null, currentValueUsd: null, avgEntryPrice: 0.4 }, { agg: {} }],
    totals: { totalPnlUsd: null, unrealizedPnlUsd: null, openPositionsValueUsd: null },
  });
  // `toBe` checks identity: an untouched position, and the whole data when there are no results,
  // must be the same objects and not copies.
  expect(after.data?.positions[1]).toBe(data.positions[1]);
  expect(afterResults(data, new Map()).data).toBe(data);

  // Another venue, which is still open, goes on paying for its part.
  const venues = [part, { ...part, venue: 'kalshi', venueMarketId: 'rain' }];
  const shared = dataOf(testSnapshot({ positions: [testPosition({ venues })] }));
  expect(afterResults(shared, new Map([[id, 'No']])).data).toBe(shared);
});

test('cash tells its age once it is two minutes old, and ends after ten', () => {
  const aged = (ms: number) => {
    const { managedCash } = testSnapshot();
    const cashAsOf = iso(NOW - ms);
    return testSnapshot({ managedCash: managedCash && { ...managedCash, cashAsOf } });
  };
  expect(insightsCashView(aged(119_000), NOW).cashAgedAt).toBeNull();
  // At 119,000 ms there are 1,000 ms left to the two minutes, and the change falls one millisecond
  // past them, hence 1,001.
  expect(insightsCashChangesAt(aged(119_000), NOW)).toBe(NOW + 1001);
  expect(insightsCashView(aged(121_000), NOW).cashAgedAt).toBe(NOW - 121_000);
  // One millisecond past ten minutes the amount itself is withheld, not merely marked as old.
  expect(insightsCashView(testSnapshot(), NOW + 600_001).cashTotalUsd).toBeNull();
});

test('positions by venue, the largest first', () => {
  // The first holding is split over two venues, worth 30 on Polymarket and 10 on Kalshi.
  const legs = ['polymarket', 'kalshi'].map((venue, at) => ({
    venue,
    venueMarketOutcomeId: venue,
    shares: 10,
    entryPrice: null,
    valueUsd: at === 0 ? 30 : 10,
  }));
  const holdings = [
    testHolding({ polymarket: 10 }, { venueLegs: legs, totalPnlUsd: 1 }),
    testHolding({ kalshi: 1 }, { venue: 'Kalshi', currentValueUsd: 60, totalPnlUsd: -1 }),
  ];
  // Kalshi has 10 + 60 = 70 of the 100 in total, with one holding in profit and one at a loss, so
  // its rate is 50%. Polymarket has the other 30 and one holding in profit.
  expect(toBreakdown(byVenue(holdings))).toMatchObject([
    { name: 'Kalshi', detail: '2 positions · 70% of value', rate: '50%', fill: 0.7 },
    { name: 'Polymarket', detail: '1 position · 30% of value', rate: '100%' },
  ]);
  // A missing value must be told in words, not as 0% of the value.
  const unknown = [testHolding({ kalshi: 1 }, { venue: 'Kalshi', currentValueUsd: null })];
  expect(toBreakdown(unknown)).toMatchObject([
    { detail: '1 position · Value unavailable', fill: 0 },
  ]);
});

test('exposure', () => {
  // 25 of 25 + 75 is 25%. With one side unknown there is no share to tell.
  expect(exposureOf(25, 75)).toBe(25);
  expect(exposureOf(25, null)).toBeNull();
  // Halfway between 7a (122) and c8 (200) is 161, or a1; between a3 (163) and f2 (242) it is
  // 202.5, which rounds up to cb.
  expect(mixHex('#7aa300', '#c8f200', 0.5)).toBe('#a1cb00');
  // There are 30 segments, so 3% doesn't fill even one, yet the first is still the tip. At zero
  // there is no tip.
  expect(exposureSegments(3).map(({ isTip }) => isTip)).toEqual([true, ...Array(29).fill(false)]);
  expect(exposureSegments(0).some(({ isTip }) => isTip)).toBe(false);
});

test('a gap in a history is never drawn over', () => {
  // The null ends the first line, and the break before the last point parts 3 from 4, though both
  // are known.
  const history = [1, 2, null, 3, 4].map((pct, at) => ({
    atMs: NOW + at,
    pct,
    breakBefore: at === 4,
  }));
  const { series } = historyChart({ ...dataOf(testSnapshot()), history }, 'lifetime');
  expect(series.map(({ points }) => points.map(({ pct }) => pct))).toEqual([[1, 2], [3], [4]]);
  // The separate lines share one scrub id, so they still belong to one history.
  expect(new Set(series.map(({ scrubId }) => scrubId)).size).toBe(1);
});

describe('what an older account was worth', () => {
  const owner = { userId: 'ann', timeframe: '7d', now: NOW } as const;
  // The second point has its time in seconds instead of milliseconds, which puts it far before the
  // window. It is dropped, and the point after it carries the break.
  const reply = {
    range: '1W',
    windowStartMs: NOW - 7 * DAY,
    windowEndMs: NOW,
    metadata: { source: 'legacy_composite', valuation: 'marked_equity' },
    points: [
      { atMs: NOW - 5, usd: 1 },
      { atMs: Math.floor(NOW / 1000), usd: 2 },
      { atMs: NOW, usd: 3 },
    ],
  };
  test('leaves a gap for a point that can’t be right', () => {
    expect(legacyHistory(reply, owner)).toMatchObject({
      history: [{ pct: 1 }, { pct: 3, breakBefore: true }],
      historyReason: 'LEGACY_HISTORY_PARTIAL',
    });
  });
  // One mismatch is enough to refuse the whole reply, even a window start that is off by a
  // millisecond.
  test.each([
    ['another range', { range: '1M' }],
    ['another window', { windowStartMs: NOW - 7 * DAY + 1 }],
    ['another person', { userId: 'bob' }],
    ['an unproven source', { metadata: { source: 'native_observations' } }],
  ])('is unknown from %s', (_, change) => {
    expect(legacyHistory({ ...reply, ...change }, owner)).toMatchObject({
      history: [],
      historyReason: 'HISTORY_STORAGE_UNAVAILABLE',
    });
  });
});

test('the weekly rank', () => {
  const entry = (userId: string, rank: number) => ({
    userId,
    rank,
    totalPnlUsd: 0,
    winRatePct: null,
    marketsTraded: null,
  });
  const entries = [entry('bob', 1), entry('ann', 2)];
  const board = { entries };
  // Rank 2 of 50 is the top 4%. Someone outside the entries is found through `viewer`: 40 of 50 is
  // 80%.
  expect(weeklyRank({ ...board, total: 50 }, 'ann')).toEqual({ n: 2, topPct: 4 });
  expect(weeklyRank({ ...board, viewer: entry('eve', 40), total: 50 }, 'eve')).toEqual({
    n: 40,
    topPct: 80,
  });
  // Null means the board doesn't place this person; undefined means the board itself can't be
  // used, being of another timeframe or having an unreadable entry.
  expect(weeklyRank(board, 'eve')).toBeNull();
  expect(weeklyRank({ ...board, timeframe: '30d' }, 'ann')).toBeUndefined();
  expect(weeklyRank(readLeaderboard({ entries: [...entries, null] }), 'ann')).toBeUndefined();
});

// From 300 a 232 wide menu would overrun the 390 window, so it moves to 390 - 232 - 12 = 146. From
// 4 it is pushed in to the margin of 12. Aligned right, the anchor ends at 305 + 80 = 385, leaving
// 5, which is raised to 12.
test.each([
  ['left', 300, { left: 146 }],
  ['left', 4, { left: 12 }],
  ['right', 305, { right: 12 }],
] as const)('a menu stays inside the window: %s from %d', (align, x, place) => {
  const anchor = { x, y: 0, width: 80, height: 20 };
  const menu = { align, menuWidth: 232, windowWidth: 390 };
  expect(menuPlace(anchor, menu)).toEqual({ top: 24, ...place });
});

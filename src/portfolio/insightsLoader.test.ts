/*
 * Drives the insights loader against a server made of plain fields and checks which requests it
 * makes and what it then shows. `setUp` builds both, `open` focuses a period and returns the calls
 * that followed, and a test changes `server` between steps to move time, money, owner or faults.
 * Replies are built when asked for, so a change applies from the next request on.
 */
import { ApiError } from '../server/apiError';
import type { InsightsBundle, InsightsTimeframe } from '../server/records/insights';
import { createInsightsLoaders } from './insightsLoader';
import { iso, NOW, testSnapshot } from './testInsights';

/**
 * Zero days stands for a period without a start.
 */
const DAYS = { lifetime: 0, '1d': 1, '7d': 7, '30d': 30 };
const DAY = 86_400_000;
const KEPT = 'Insights could not be refreshed. Showing the last loaded data.';
const NOT_LOADED = 'Insights could not be refreshed. Please try again.';

function bundleAt(now: number, userId: string): InsightsBundle {
  const observedAt = iso(now);
  const snapshot = testSnapshot({ observedAt, userId, orders: [] });
  const { realizedPnlUsd, unrealizedPnlUsd, totalPnlUsd, volumeUsd, winRatePct } = snapshot.metrics;
  const periodOf = (days: number) => {
    // Periods start at midnight UTC and include today, so 7 days reach back to the midnight six
    // days ago and 1 day starts today.
    const fromAt = days === 0 ? null : iso(Math.floor(now / DAY) * DAY - (days - 1) * DAY);
    return {
      toAt: observedAt,
      fromDay: fromAt?.slice(0, 10) ?? null,
      fromAt,
      realizedPnlUsd,
      unrealizedPnlUsd,
      totalPnlUsd,
      volumeUsd,
      winRatePct,
      filledOrders: { value: 0, reason: null },
      settledResults: null,
      points: [],
      orderIndexes: [],
    };
  };
  // The user and time of the attestation match those of the snapshot, so the bundle belongs to one
  // owner at one moment.
  return {
    ...snapshot,
    timeframe: 'lifetime',
    contract: 2,
    attestation: {
      userId,
      fundingAuthority: 'agg',
      accountRestricted: false,
      checkedAt: observedAt,
    },
    pnl: {
      basis: 'agg_realized_v1',
      asOf: observedAt,
      periods: {
        lifetime: periodOf(DAYS.lifetime),
        '1d': periodOf(DAYS['1d']),
        '7d': periodOf(DAYS['7d']),
        '30d': periodOf(DAYS['30d']),
      },
    },
  };
}

/**
 * `isKnown` false takes away the last known balance, so the loader has to learn the owner and the
 * cash from the server's replies.
 */
function setUp({ isKnown = true } = {}) {
  const server = {
    now: NOW,
    userId: 'ann',
    authority: 'agg',
    movedAt: null as number | null,
    balance: { totalUsd: 50, availableUsd: 50, asOf: NOW - 1 },
    fault: null as Error | null,
    refuseBundle: null as Error | null,
    calls: [] as string[],
  };
  async function answer<T>(name: string, reply: () => T): Promise<T> {
    // Noted before a fault is thrown, so failed requests are in the list as well.
    server.calls.push(name);
    if (server.fault) throw server.fault;
    return reply();
  }
  const { createLoader } = createInsightsLoaders({
    now: () => server.now,
    getMe: () => answer('me', () => ({ userId: server.userId })),
    // Its 7 dollars differ from the 50 of the known balance, so a test can tell which of them is
    // on the screen.
    getLegacyBalance: (userId) =>
      answer('balance', () => ({ userId, fundingAuthority: server.authority, availableUsd: 7 })),
    // `refuseBundle` fails this request alone, while `fault` fails all that go through `answer`.
    getAggInsightsBundle: () =>
      answer('bundle', () => {
        if (server.refuseBundle) throw server.refuseBundle;
        return bundleAt(server.now, server.userId);
      }),
    getAggInsights: (timeframe: InsightsTimeframe) =>
      answer(timeframe, () =>
        testSnapshot({ timeframe, observedAt: iso(server.now), userId: server.userId }),
      ),
    getBalanceHistory: () => answer('history', () => ({ points: [] })),
    getUserOrders: () => answer('orders', () => ({ orders: [] })),
    getProfile: (userId) => answer('profile', () => ({ userId, handle: 'ann' })),
    getLeaderboard: () => answer('board', () => ({ entries: [] })),
    lastKnownBalance: () =>
      isKnown
        ? {
            v: 1,
            privyId: 'id',
            murnUserId: 'ann',
            source: 'agg',
            fundingAuthority: 'agg',
            ...server.balance,
          }
        : null,
    lastKnownBalanceRestored: async () => undefined,
    tradingCashMovedAt: () => server.movedAt,
  });
  const loader = createLoader('id');
  /** Opens a period and tells what was asked of the server for it. */
  async function open(timeframe: InsightsTimeframe): Promise<string[]> {
    server.calls = [];
    loader.focus(timeframe);
    await settled();
    // Profile and leaderboard are left out, so the lists show just the requests for figures and
    // their owner.
    return server.calls.filter((name) => name !== 'profile' && name !== 'board');
  }
  return { server, loader, open };
}

/**
 * Waits in real time for the promise chains to finish; `server.now` doesn't move with it.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

test('one read fills every period, until it is old, wrong, or money moved', async () => {
  const { server, loader, open } = setUp();
  expect(await open('lifetime')).toEqual(['bundle']);
  expect(loader.shown('lifetime').data?.profile.handle).toBe('ann');
  // 20 seconds is within the 30 for which a bundle can be reused, so the 7D period needs no
  // request.
  server.now += 20_000;
  expect(await open('7d')).toEqual([]);
  expect(loader.shown('7d')).toMatchObject({ loading: false, data: { timeframe: '7d' } });
  // The money moved after the bundle was read, which ends its use although it is still young.
  server.movedAt = server.now;
  expect(await open('30d')).toEqual(['bundle']);
  // 31 seconds later the bundle is past its 30.
  server.now += 31_000;
  expect(await open('1d')).toEqual(['bundle']);
  // No time passes and no money moves here; being told that its data is outdated is enough to make
  // the loader ask again.
  loader.blur();
  loader.outdate();
  expect(await open('7d')).toEqual(['bundle']);
});

test('a bundle that fails gives way to the period’s own read, for a minute', async () => {
  const { server, loader, open } = setUp();
  server.refuseBundle = new ApiError(500, 'HTTP_500', '');
  // The owner's balance is asked before and after the period's own read, so a change of owner in
  // between can be noticed.
  const single = ['balance', 'lifetime', 'me', 'balance'];
  expect(await open('lifetime')).toEqual(['bundle', ...single]);
  expect(loader.shown('lifetime').data?.totals?.totalPnlUsd).toBe(3);
  // 59 seconds after the failure the bundle isn't tried; two more make 61, and it is asked for
  // first again.
  server.now += 59_000;
  expect(await open('lifetime')).toEqual(single);
  server.now += 2_000;
  expect((await open('lifetime'))[0]).toBe('bundle');
});

// A timeout says nothing about whose data is held, so it stays under a notice. A 403 puts the
// right to see it in doubt, so it goes.
test.each([
  ['a silent server leaves the figures', new ApiError(0, 'REQUEST_TIMEOUT', ''), KEPT, true],
  ['a refused session does not', new ApiError(403, 'FORBIDDEN', ''), NOT_LOADED, false],
])('%s', async (_, fault, error, isKept) => {
  const { server, loader, open } = setUp();
  await open('lifetime');
  server.fault = fault;
  await loader.refresh();
  const shown = loader.shown('lifetime');
  expect(shown.error).toBe(error);
  expect(shown.data !== null).toBe(isKept);
});

test('nothing of one owner is shown to another', async () => {
  const { server, loader, open } = setUp();
  await open('lifetime');
  server.refuseBundle = new ApiError(409, 'FUNDING_AUTHORITY_CHANGED', '');
  // The refused bundle and the new authority have to lead to the older account's data, with its 7
  // dollars and none of the agg figures.
  server.authority = 'legacy';
  await loader.refresh();
  await settled();
  expect(loader.shown('lifetime').data).toMatchObject({ source: 'legacy', cashTotalUsd: 7 });
  // This is neither of the two known sources, so nothing may be shown, not even what was there
  // before.
  server.authority = 'verifying';
  await loader.refresh();
  expect(loader.shown('lifetime')).toMatchObject({ data: null, error: NOT_LOADED });
});

test('an answer that comes after the screen was left changes nothing', async () => {
  const { loader } = setUp({ isKnown: false });
  loader.focus('lifetime');
  // The screen is left before the first reply arrives, and the wait then gives the replies time to
  // come in.
  loader.blur();
  await settled();
  expect(loader.shown('lifetime').data).toBeNull();
});

test('closed trades are read for a shorter period only once they are asked for', async () => {
  const { server, loader, open } = setUp({ isKnown: false });
  // Without a bundle the 7D period is read alone, and that read doesn't bring the lifetime trades.
  server.refuseBundle = new ApiError(500, 'HTTP_500', '');
  expect(await open('7d')).not.toContain('lifetime');
  server.calls = [];
  loader.wantClosed(true);
  await settled();
  // The history comes first and the balance after it, which confirms that the owner is still the
  // same.
  expect(server.calls).toEqual(['lifetime', 'balance']);
  expect(loader.shown('7d').data?.closedHistory?.orders).toHaveLength(1);
  // Interest is dropped and taken up again while the clock stands still. The history is fresh, so
  // the calls stay at two.
  loader.wantClosed(false);
  loader.wantClosed(true);
  await settled();
  expect(server.calls).toHaveLength(2);
});

test.each([
  ['agg', 50],
  ['legacy', 7],
])('money that moved hides the cash that was read before it (%s)', async (authority, cashUsd) => {
  // With no known balance there is nothing newer to put in the place of the hidden cash.
  const { server, loader, open } = setUp({ isKnown: false });
  server.authority = authority;
  await open('lifetime');
  expect(loader.shown('lifetime').data?.cashTotalUsd).toBe(cashUsd);
  // One millisecond after the read is enough: the amount from before the move must go, and null
  // says that it isn't known.
  server.movedAt = server.now + 1;
  loader.redraw();
  expect(loader.shown('lifetime').data?.cashTotalUsd).toBeNull();
});

test('cash that came in since the last read shows, as it does at the top of the screen', async () => {
  const { server, loader, open } = setUp();
  await open('lifetime');
  // The known balance is now a second newer than the figures read, so its 75 dollars replace their
  // cash, without an age or a stale mark.
  server.now += 1000;
  server.balance = { totalUsd: 75, availableUsd: 75, asOf: server.now };
  loader.redraw();
  const cash = { cashTotalUsd: 75, availableUsd: 75, cashStale: false, cashAgedAt: null };
  expect(loader.shown('lifetime').data).toMatchObject(cash);

  // All of the money is still there, but a part of it is on its way out.
  server.balance = { totalUsd: 50, availableUsd: 30, asOf: server.now };
  loader.redraw();
  expect(loader.shown('lifetime').data).toMatchObject({ cashTotalUsd: 50, availableUsd: 30 });
});

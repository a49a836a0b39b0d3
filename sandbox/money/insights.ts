/*
 * Works out what a managed account holds and has earned, and records the worth of the other
 * accounts over time. A request reads positions and orders once, and the figures are computed from
 * that read and the wallet, so they share one `now`. The profit of a period is what was realized
 * since its start plus what open positions have gained since then. A missing price makes such a
 * total null, with a reason beside it. A repeating job, independent of requests, adds the history
 * points that the older balance history returns.
 */
import type { FastifyInstance } from 'fastify';
import { own } from '../../src/lib/record';
import { callerOf } from '../access';
import { DAY } from '../markets/calendar';
import { times } from '../markets/histories';
import { priceThen } from '../markets/trading';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { venueMarketId } from '../venueOutcome';
import { isoTime, usd } from './amounts';
import { FILL_STATUSES, feesKnown, fillDollars } from './orderRecord';
import { type PositionRecord, positionId, positionRecords, realizedSince } from './positions';
import { tradedUsd } from './rank';
import { markResults } from './results';
import { availableCash, callerWallet, isOpen, operationsOf } from './wallet';
import type { Order, Wallet } from './world';

/**
 * 0 means no start at all, not an empty period; the code tests for it before it subtracts days.
 */
const PERIOD_DAYS: Record<string, number> = { lifetime: 0, '1d': 1, '7d': 7, '30d': 30 };
const POINTS_SHOWN = 100;
/**
 * Ten minutes: the least distance between two recorded points, and the unit in which chart steps
 * grow.
 */
const RECORD_EVERY_MS = 600_000;
/** Older points lie further apart, so that a long history stays short. */
const FINE_MS = 2 * DAY;
/**
 * Six hours, so that at most four points a day remain of the older history.
 */
const COARSE_MS = DAY / 4;

type Asked = { Querystring: { timeframe?: string; contract?: string } };

export function insightsEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get<Asked>('/api/agg/insights', (request) => {
    const wallet = callerWallet(sandbox, request);
    if (wallet.system !== 'agg') {
      throw new Refusal(409, `INSIGHTS_AUTHORITY_${wallet.system.toUpperCase()}`);
    }
    const timeframe = request.query.timeframe ?? 'lifetime';
    const days = own(PERIOD_DAYS, timeframe);
    if (days === undefined) throw new Refusal(400, 'VALIDATION_FAILED');
    // Done before the account is read, because the win rate counts `result` and `resultAt` on the
    // wallet's positions.
    markResults(sandbox, wallet);
    const account = readAccount(sandbox, wallet);
    // This period reaches back from the present moment, while those of `bundleParts` begin at
    // midnight UTC. The two can therefore differ for the same name.
    const start = days === 0 ? 0 : account.now - days * DAY;
    const snapshot = snapshotOf(wallet, account, timeframe, start);
    if (request.query.contract !== '2') return snapshot;
    return { ...snapshot, ...bundleParts(wallet, account, callerOf(request).restricted) };
  });

  app.get('/api/agg/positions', (request) => ({
    positions: positionRecords(sandbox, callerWallet(sandbox, request)),
  }));

  // Looks more often than a point is due; `recordValue` turns away the calls that come too early.
  sandbox.every(60_000, () => {
    for (const wallet of Object.values(sandbox.world.money.wallets)) recordValue(sandbox, wallet);
  });
}

type AccountRead = ReturnType<typeof readAccount>;

/**
 * Gives one order entry for a fill, newest order first: an order with three fills yields three
 * entries that share a `journalOrderId`. Orders that were not sent are left out.
 */
function readAccount(sandbox: Sandbox, wallet: Wallet) {
  const now = sandbox.now();
  const positions = positionRecords(sandbox, wallet);
  const orders = operationsOf(wallet, 'order')
    .filter((order) => order.result !== 'not_sent' && order.createdAt <= now)
    .sort((one, other) => other.createdAt - one.createdAt)
    .flatMap((order) => orderRecords(order, now));
  /** What open positions have gained since then: what was held already counts from its price then. */
  const unrealizedSince = (start: number) =>
    total(positions, ({ id, winner, shares, averageEntryPrice, unrealizedPnlUsd }) => {
      // A missing price spoils the whole sum. Once a winner is known the gain counts in full,
      // whatever the start.
      if (unrealizedPnlUsd === null || winner !== null) return unrealizedPnlUsd;
      // Shares bought since the start count from what they cost, the older ones from the price at
      // the start. Take 10 shares at an average of 0.40 that have gained 3.00, with 4 bought
      // since. At a starting price of 0.50 the 6 older ones take off 6 × 0.10, which leaves 2.40.
      // Fills without shares add 0, as `Number(null)` is 0.
      const bought = orders
        .filter((order) => order.positionId === id && order.side === 'buy')
        .filter(({ createdAt }) => Date.parse(createdAt) >= start)
        .reduce((sum, { sharesRaw }) => sum + Number(sharesRaw), 0);
      // Sales can leave fewer shares than were bought since the start: 3 held after buying 8 would
      // give -5, so the count stops at 0.
      const older = Math.max(0, shares - usd(bought));
      const held = wallet.positions.find((position) => positionId(position) === id);
      const price = older > 0 && held ? priceThen(sandbox, held, start) : averageEntryPrice;
      return price === null ? null : unrealizedPnlUsd - older * (price - averageEntryPrice);
    });
  return { now, positions, orders, unrealizedSince, available: availableCash(wallet) };
}

/**
 * The period narrows the orders, the profit figures and the points. Cash, positions and the
 * `unrealizedPnlUsd` metric show the present whatever the period.
 */
function snapshotOf(wallet: Wallet, account: AccountRead, timeframe: string, start: number) {
  const { now, positions, orders, available } = account;
  const observedAt = isoTime(now);
  // Several entries can belong to one order, which is why `ordersCreated` counts distinct
  // `journalOrderId` values.
  const ownOrders = orders.filter((order) => Date.parse(order.createdAt) >= start);
  const pnl = periodPnl(wallet, account, start);
  // Covers all the wallet's positions, not just those of the period. A profit of 5 on 50 spent
  // returns 10 percent; with nothing spent there is no percentage, and the metric is null.
  const spent = usd(wallet.positions.reduce((sum, position) => sum + position.boughtCost, 0));
  const totalPnl = pnl.totalPnlUsd.value;
  const points = pnlPoints(wallet, account, start);
  const [first] = points;
  const last = points.at(-1);
  return {
    userId: wallet.userId,
    source: 'agg',
    timeframe,
    observedAt,
    coverage: {
      positions: { complete: true },
      orders: { complete: true },
      balances: { complete: true },
    },
    cash: { verified: true, totalUsd: usd(wallet.cash), availableUsd: usd(available) },
    managedCash: {
      basis: 'agg_managed_v1',
      observedAt,
      cashAsOf: observedAt,
      totalAtomic: String(wallet.cash),
      availableAtomic: String(available),
      unclassifiedGroups: 0,
      issues: [],
    },
    metrics: {
      positionsValueUsd: metric(
        total(
          positions.filter(({ status }) => status === 'active'),
          (position) => position.valueUsd,
        ),
      ),
      unrealizedPnlUsd: metric(account.unrealizedSince(0)),
      realizedPnlUsd: pnl.realizedPnlUsd,
      totalPnlUsd: pnl.totalPnlUsd,
      returnPct: metric(
        totalPnl === null || spent === 0 ? null : (totalPnl / spent) * 100,
        'CASH_FLOW_BASELINE_UNAVAILABLE',
      ),
      winRatePct: pnl.winRatePct,
      volumeUsd: pnl.volumeUsd,
      ordersCreated: metric(new Set(ownOrders.map((order) => order.journalOrderId)).size),
    },
    history: {
      kind: 'pnl',
      points,
      startedAt: first ? isoTime(first.atMs) : null,
      lastRecordedAt: last ? isoTime(last.atMs) : null,
      recordingBlockedReason: null,
      reason: null,
    },
    orders: ownOrders,
    positions,
  };
}

/** What the lifetime read adds so that every period can be drawn from it. */
function bundleParts(wallet: Wallet, account: AccountRead, accountRestricted: boolean) {
  const observedAt = isoTime(account.now);
  const today = Math.floor(account.now / DAY) * DAY;
  // `orderIndexes` are places in the account's full order list. The snapshot returns that list
  // whole for 'lifetime', while a shorter timeframe cuts it.
  const periods = Object.entries(PERIOD_DAYS).map(([timeframe, days]) => {
    // Today counts as the first day: '1d' starts at today's midnight and '7d' at the midnight six
    // days before it.
    const start = days === 0 ? 0 : today - (days - 1) * DAY;
    const fromAt = days === 0 ? null : isoTime(start);
    const pnl = periodPnl(wallet, account, start);
    return [
      timeframe,
      {
        toAt: observedAt,
        fromDay: fromAt?.slice(0, 10) ?? null,
        fromAt,
        ...pnl,
        points: pnlPoints(wallet, account, start),
        orderIndexes: account.orders.flatMap((order, index) =>
          Date.parse(order.createdAt) >= start ? [index] : [],
        ),
      },
    ];
  });
  return {
    contract: 2,
    attestation: {
      userId: wallet.userId,
      fundingAuthority: 'agg',
      accountRestricted,
      checkedAt: observedAt,
    },
    pnl: { basis: 'agg_realized_v1', asOf: observedAt, periods: Object.fromEntries(periods) },
  };
}

/**
 * Orders fall into a period by when they were created, results by when they were set.
 * `totalPnlUsd` is null without prices, though the realized part is still given.
 */
function periodPnl(wallet: Wallet, { orders, unrealizedSince }: AccountRead, start: number) {
  const realized = realizedSince(wallet, start);
  const unrealized = unrealizedSince(start);
  const filled = orders.filter(
    (order) => Date.parse(order.createdAt) >= start && Number(order.sharesRaw) > 0,
  );
  // The map counts a position id once. With 3 won out of 4 the rate is 75; with no results it is
  // null, not 0, and the reason says so.
  const results = new Map(
    wallet.positions
      .filter((position) => position.result !== null && (position.resultAt ?? 0) >= start)
      .map((position) => [positionId(position), position.result]),
  );
  const wins = [...results.values()].filter((result) => result === 'won').length;
  return {
    realizedPnlUsd: metric(realized),
    unrealizedPnlUsd: metric(unrealized),
    totalPnlUsd: metric(unrealized === null ? null : realized + unrealized),
    volumeUsd: metric(
      tradedUsd(operationsOf(wallet, 'order').filter(({ createdAt }) => createdAt >= start)),
    ),
    filledOrders: metric(filled.length),
    winRatePct: metric(
      results.size === 0 ? null : (wins / results.size) * 100,
      'NO_SETTLED_RESULTS',
    ),
    settledResults: { wins, losses: results.size - wins },
  };
}

/**
 * A reason is given just for a null value. The default blames missing prices, so a caller with
 * another cause has to pass its own.
 */
const metric = (value: number | null, reason = 'POSITION_PRICES_UNAVAILABLE') => ({
  value,
  reason: value === null ? reason : null,
});

/**
 * One unknown amount makes the sum null to the end, since a partial sum would look like a real
 * one. No positions give 0.
 */
const total = (
  positions: PositionRecord[],
  amount: (position: PositionRecord) => number | null,
): number | null =>
  positions.reduce<number | null>((sum, position) => {
    const part = amount(position);
    return sum === null || part === null ? null : sum + part;
  }, 0);

/** How the profit of a period came about: from nothing at its start to what it is now. */
function pnlPoints(wallet: Wallet, account: AccountRead, start: number) {
  const { now, orders, unrealizedSince } = account;
  if (orders.length === 0) return [];
  const tradedAt = orders.map(({ createdAt }) => Date.parse(createdAt));
  // Begins at the earliest trade if that is later, which spares the chart an empty stretch.
  const from = Math.max(start, Math.min(...tradedAt));
  // The step is a multiple of ten minutes that keeps the chart below about 100 steps. For 24 hours
  // the quotient is 1.44, so the step is 20 minutes and the chart has 72.
  const step = (Math.floor((now - from) / POINTS_SHOWN / RECORD_EVERY_MS) + 1) * RECORD_EVERY_MS;
  // Measures from a moment until now. Taking it from the whole leaves what had been earned by that
  // moment: 8 in all and 3 since noon puts noon at 5, and the start itself at 0. Missing prices
  // count as 0 here, so the line can still be drawn.
  const earnedSince = (atMs: number) => realizedSince(wallet, atMs) + (unrealizedSince(atMs) ?? 0);
  const whole = earnedSince(from);
  return times(from, now, step).map((atMs) => ({ atMs, usd: whole - earnedSince(atMs) }));
}

function orderRecords(order: Order, now: number) {
  const { quote, question, outcome } = order;
  const open = isOpen(order);
  const settled = feesKnown(order, now);
  // An open order lists its quoted fills, including those yet to happen; a closed one lists what
  // was really filled. Without a quote there is nothing to list.
  return order.quote
    ? (open ? order.quote.fills : order.fills).map((fill, index) => {
        // Quoted and real fills are matched by index, so both lists must keep the same order.
        // Without a real fill the id is made up from order and index, and shares and cost stay
        // null.
        const done = order.fills[index];
        return {
          id: done?.id ?? `${order.id}:${index}`,
          journalOrderId: order.id,
          side: quote?.side ?? 'buy',
          venue: fill.venue,
          status: open ? 'open' : FILL_STATUSES[order.result ?? 'failed'],
          question,
          outcome,
          image: null,
          venueMarketId: venueMarketId(fill.venue, order.quote?.conditionId ?? ''),
          quoteId: order.quoteId,
          clientOrderId: null,
          createdAt: isoTime(order.createdAt),
          updatedAt: isoTime(order.updatedAt),
          sharesRaw: done ? String(done.shares) : null,
          costRaw: done ? String(fillDollars(order, done, settled)) : null,
          ...(done?.realized != null && {
            realizedPnlUsd: usd(done.realized),
            pnlBasis: 'trade_principal',
          }),
          positionId: order.quote ? positionId(order.quote) : null,
        };
      })
    : [];
}

/** The older money system shows what an account was worth over time. */
function recordValue(sandbox: Sandbox, wallet: Wallet): void {
  const now = sandbox.now();
  const last = wallet.history.at(-1)?.atMs ?? 0;
  // An empty history counts as last recorded at 0, so its first point is due at once.
  if (wallet.system === 'agg' || now - last < RECORD_EVERY_MS) return;
  // Of the older points the last in a six-hour slot stays. Among old points at 01:00, 03:00 and
  // 07:00 UTC the first goes, as 03:00 follows in its slot. The newest point has no successor; it
  // is compared with slot 0 and stays.
  const kept = wallet.history.filter(({ atMs }, index, all) => {
    const slot = (at = 0) => Math.floor(at / COARSE_MS);
    return now - atMs < FINE_MS || slot(atMs) !== slot(all[index + 1]?.atMs);
  });
  wallet.history = [...kept, { atMs: now, usd: usd(wallet.cash) }];
  sandbox.changed();
}

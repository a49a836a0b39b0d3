/*
 * Builds a position, an order and a whole account for tests, with figures that agree with one
 * another. Each builder spreads `change` last and one level deep: a nested object such as
 * `coverage` is replaced as a whole, and nothing is recalculated, so a test that changes the
 * shares has to change the value too.
 */
import type { AggPosition, InsightsOrder, InsightsSnapshot } from '../server/records/insights';

/**
 * A fixed time, so that ages and dates come out the same in every run.
 */
export const NOW = Date.parse('2026-03-10T15:00:00.000Z');
export const iso = (time: number) => new Date(time).toISOString();

const known = (value: number | null) => ({ value, reason: null });

/**
 * 10 shares bought at 0.40 cost 4 and are worth 5 at 0.50, hence the unrealized 1.
 */
export const testPosition = (change: Partial<AggPosition> = {}): AggPosition => ({
  id: 'position',
  targetMarketId: 'target',
  status: 'active',
  redeemStatus: 'ineligible',
  winner: null,
  payoutEligible: false,
  question: 'Will it rain?',
  outcome: 'Yes',
  image: null,
  shares: 10,
  averageEntryPrice: 0.4,
  currentPrice: 0.5,
  valueUsd: 5,
  unrealizedPnlUsd: 1,
  priceSource: 'orderbook',
  bookQuality: 'healthy',
  venues: [{ venue: 'kalshi', venueMarketId: 'market', venueMarketOutcomeId: 'outcome', size: 10 }],
  ...change,
});

/**
 * The purchase behind `testPosition`, tied to it by `positionId` and made an hour before NOW:
 * 4000000 for 10000000 units is the same 0.40.
 */
export const testOrder = (change: Partial<InsightsOrder> = {}): InsightsOrder => ({
  id: 'order',
  venue: 'kalshi',
  status: 'filled',
  side: 'buy',
  journalOrderId: 'trade',
  question: 'Will it rain?',
  outcome: 'Yes',
  image: null,
  venueMarketId: 'market',
  quoteId: null,
  clientOrderId: null,
  createdAt: iso(NOW - 3_600_000),
  updatedAt: iso(NOW - 3_600_000),
  sharesRaw: '10000000',
  costRaw: '4000000',
  positionId: 'position',
  ...change,
});

/** An account as the server tells it, with $50 in cash. */
export const testSnapshot = (change: Partial<InsightsSnapshot> = {}): InsightsSnapshot => ({
  userId: 'ann',
  source: 'agg',
  timeframe: 'lifetime',
  observedAt: iso(NOW),
  coverage: {
    positions: { complete: true },
    orders: { complete: true },
    balances: { complete: true },
  },
  cash: { verified: true, totalUsd: 50, availableUsd: 50 },
  managedCash: {
    basis: 'agg_managed_v1',
    observedAt: iso(NOW),
    cashAsOf: iso(NOW),
    totalAtomic: '50000000',
    availableAtomic: '50000000',
    unclassifiedGroups: 0,
    issues: [],
  },
  metrics: {
    positionsValueUsd: known(5),
    unrealizedPnlUsd: known(1),
    realizedPnlUsd: known(2),
    totalPnlUsd: known(3),
    returnPct: known(10),
    winRatePct: known(null),
    volumeUsd: known(4),
    ordersCreated: known(1),
  },
  history: { kind: 'pnl', points: [], startedAt: null },
  orders: [testOrder()],
  positions: [testPosition()],
  ...change,
});

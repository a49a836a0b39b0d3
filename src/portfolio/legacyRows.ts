/*
 * Turns the orders of legacy accounts into rows for the portfolio, one set for orders still under
 * way and one for completed sales. Both build on `orderFields` and add their own title, side and
 * amount label. The titles of sold markets are looked up by the caller, who gets the ids from
 * `soldMarketIds`.
 */
import { isConditionId } from '../lib/conditionId';
import { relAge } from '../markets/relAge';
import { atomicUsd } from './amounts';
import type { InsightsData } from './insightsData';
import type { PositionRow } from './positionRows';

type LegacyOrder = InsightsData['orders'][number];

/**
 * Any state not listed here counts as pending, so an unfamiliar one still shows up as a row.
 */
const ENDED = ['settled', 'canceled', 'failed', 'filled'];
const DONE = ['filled', 'settled'];

/** What older accounts tell of an order: its state stands where others have a profit. */
const orderFields = ({ id, state, costAtomic, venueMarketId, createdAt }: LegacyOrder) => ({
  providerOrderId: id,
  ...(venueMarketId && { conditionId: venueMarketId }),
  amountUsd: atomicUsd(costAtomic),
  venue: 'Polymarket',
  pnl: state,
  ...(createdAt && { age: relAge(createdAt) }),
});

/**
 * An empty question falls back to the first ten characters of the id, so 'abcdef123456' becomes
 * 'Order abcdef1234…'.
 */
export const legacyPendingRows = (orders: readonly LegacyOrder[]): PositionRow[] =>
  orders
    .filter(({ state }) => !ENDED.includes(state))
    .map((order) => ({
      ...orderFields(order),
      title: order.question || `Order ${order.id.slice(0, 10)}…`,
      side: [order.outcome, order.side].filter(Boolean).join(' · ') || order.state,
      amountLabel: order.side === 'sell' ? 'Sale value' : 'Purchase value',
    }));

/**
 * Without a market id there is no title to look up, so such a sale is left out.
 */
const isSale = ({ side, state, venueMarketId }: LegacyOrder) =>
  side === 'sell' && DONE.includes(state) && Boolean(venueMarketId);

export const legacySoldRows = (
  orders: readonly LegacyOrder[],
  titles: ReadonlyMap<string, string>,
): PositionRow[] =>
  orders.filter(isSale).map((order) => ({
    ...orderFields(order),
    orderId: order.id,
    title: titles.get(order.venueMarketId ?? '') ?? 'Market',
    side: `Sold ${order.outcome ?? ''}`.trim(),
    amountLabel: 'Sale value',
  }));

/** The markets whose names only their own pages tell. */
export const soldMarketIds = (orders: readonly LegacyOrder[]): string[] => [
  ...new Set(
    orders
      .filter(({ side }) => side === 'sell')
      .map(({ venueMarketId }) => venueMarketId)
      .filter(isConditionId),
  ),
];

import { isoTime } from './amounts';
import type { Micros, Order, OrderFill } from './world';

const CASHBACK_SHARE = 0.25;

const STATES = {
  completed: 'filled',
  partial: 'partial',
  failed: 'failed',
  canceled: 'canceled',
  not_sent: 'failed',
} as const;

export const FILL_STATUSES = {
  completed: 'filled',
  partial: 'partial_fill',
  failed: 'failed',
  canceled: 'cancelled',
  not_sent: 'failed',
} as const;

/** An order as the app reads it. */
export function orderRecord(order: Order) {
  const { quote, fills, result } = order;
  const buying = quote?.side !== 'sell';
  const cost = total(fills, (fill) => fill.subtotal);
  const fee = total(fills, (fill) => fill.fee);
  const venues = [...new Set((quote?.fills ?? []).map((fill) => fill.venue))];
  return {
    orderId: order.id,
    userId: order.userId,
    source: 'agg',
    orderType: 'market',
    quoteId: order.quoteId,
    side: quote?.side ?? 'buy',
    outcome: order.outcome,
    outcomeIndex: quote?.outcomeIndex ?? 0,
    state: result ? STATES[result] : 'pending',
    stateReason: stateReason(order),
    terminal: order.state === 'terminal',
    submissionAccepted: result !== 'not_sent' && order.state !== 'created',
    ...(order.state === 'uncertain' && {
      submissionFailure: { kind: 'unclear', region: false, overdue: false },
    }),
    requestedAmountAtomic: String(quote?.amount ?? 0),
    filledSizeAtomic: String(total(fills, (fill) => fill.shares)),
    costAtomic: String(cost),
    feeAtomic: String(fee),
    ...(buying
      ? { totalCostAtomic: String(cost + fee) }
      : { netProceedsAtomic: String(cost - fee) }),
    feeState: order.state === 'terminal' ? 'final' : 'pending',
    feeDetails: {
      venueFees: fills.map((fill) => ({ venue: fill.venue, amountAtomic: String(fill.fee) })),
      tradeFees: [],
    },
    cashback: cashbackRecord(order),
    fills: fills.map((fill, index) => fillRecord(order, fill, index)),
    venue: venues.length > 1 ? 'agg' : (venues[0] ?? 'agg'),
    venueMarketId: quote?.conditionId ?? '',
    marketTitle: order.question,
    createdAt: isoTime(order.createdAt),
    updatedAt: isoTime(order.updatedAt),
  };
}

/** The part of an order's fees that goes to the rewards balance. */
export const cashbackOf = ({ fills }: Order): Micros =>
  Math.floor(total(fills, (fill) => fill.fee) * CASHBACK_SHARE);

function cashbackRecord(order: Order) {
  const earned = cashbackOf(order);
  const state = order.state !== 'terminal' ? 'pending' : earned > 0 ? 'earned' : 'none';
  return { state, earnedAtomic: String(earned) };
}

function fillRecord({ quote, result }: Order, fill: OrderFill, index: number) {
  const buying = quote?.side !== 'sell';
  const quoted = quote?.fills[index];
  return {
    orderId: fill.id,
    venue: fill.venue,
    status: FILL_STATUSES[result ?? 'failed'],
    quotedSharesRaw: String(fill.quotedShares),
    actualSharesRaw: String(fill.shares),
    filledAmountRaw: String(buying ? fill.subtotal : fill.subtotal - fill.fee),
    remainingAmountRaw: buying ? String((quoted?.subtotal ?? 0) - fill.subtotal) : null,
    executionPriceRaw: fill.price.toFixed(6),
    actualToWinRaw: String(fill.shares),
    ...(result === 'partial' && { partialFillReason: 'venue_capacity' }),
  };
}

function stateReason({ result, reasonCode }: Order): string | null {
  if (reasonCode) return reasonCode;
  return result === 'failed' ? 'AGG_PROVIDER_CONFIRMED_NOT_EXECUTED' : null;
}

const total = (fills: OrderFill[], amount: (fill: OrderFill) => number) =>
  fills.reduce((sum, fill) => sum + amount(fill), 0);

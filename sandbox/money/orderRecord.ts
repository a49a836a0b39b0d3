/*
 * Turns a stored order into the record that is sent out, and lends its status names and fee rules
 * to other money code. Everything is computed on reading from the order and a given `now`, so fees
 * go from pending to final just by time passing. `orderRecord` decides once whether fees are
 * settled and hands that on to cashback and fills, which keeps the parts of one answer in
 * agreement.
 */
import { isoTime } from './amounts';
import type { Micros, Order, OrderFill, QuotedFill } from './world';

/**
 * A quarter of the fees, rounded down: fees of 10 micros earn 2.
 */
const CASHBACK_SHARE = 0.25;
/** Venues tell what they charged a moment after the trade. */
const FEES_AFTER_MS = 3000;
/** What is left below this share was lost to rounding, not refused by a venue. */
const ROUNDING = 0.01;

const STATES = {
  completed: 'filled',
  partial: 'partial',
  failed: 'failed',
  canceled: 'canceled',
  not_sent: 'failed',
} as const;

/**
 * Fills use other words than orders for the same result: 'partial_fill' for 'partial', and
 * 'cancelled' with two l's.
 */
export const FILL_STATUSES = {
  completed: 'filled',
  partial: 'partial_fill',
  failed: 'failed',
  canceled: 'cancelled',
  not_sent: 'failed',
} as const;

/**
 * Counts from the last update of a finished order: one that ended at 10000 has its fees from 13000
 * on. Touching `updatedAt` later would make them pending again.
 */
export const feesKnown = ({ state, updatedAt }: Order, now: number): boolean =>
  state === 'terminal' && now - updatedAt >= FEES_AFTER_MS;

/** An order as the app reads it. */
export function orderRecord(order: Order, now: number) {
  const { quote, fills, result, resting = false } = order;
  const settled = feesKnown(order, now);
  const shares = total(fills, (fill) => fill.shares);
  const quoted = total(quote?.fills ?? [], (fill) => fill.shares);
  // An order without a quote counts as a purchase, in line with the 'buy' given as its side.
  const buying = quote?.side !== 'sell';
  const cost = total(fills, (fill) => fill.subtotal);
  const fee = total(fills, (fill) => fill.fee);
  // Taken from the quote, so the venue does not change while fills come in. Several venues, or
  // none, read 'agg'.
  const venues = [...new Set((quote?.fills ?? []).map((fill) => fill.venue))];
  // A resting order is measured in shares: 100 quoted and 40 filled leave 60 unfilled. Fee amounts
  // are absent until settled; then 10 with a fee of 0.20 costs a buyer 10.20 and brings a seller
  // 9.80. `extra` comes last, so its fields replace those above.
  return {
    id: order.id,
    orderId: order.id,
    userId: order.userId,
    source: 'agg',
    orderType: resting ? 'limit' : 'market',
    ...(resting && { timeInForce: 'GTC', unfilledSizeAtomic: String(quoted - shares) }),
    quoteId: order.quoteId,
    side: quote?.side ?? 'buy',
    outcome: order.outcome,
    outcomeIndex: quote?.outcomeIndex ?? 0,
    state: result ? STATES[result] : shares > 0 ? 'partial' : 'pending',
    stateReason: stateReason(order),
    terminal: order.state === 'terminal',
    submissionAccepted: result !== 'not_sent' && order.state !== 'created',
    ...(order.state === 'uncertain' && {
      submissionFailure: { kind: 'unclear', region: false, overdue: false },
    }),
    requestedAmountAtomic: String(resting ? quoted : (quote?.amount ?? 0)),
    filledSizeAtomic: String(shares),
    costAtomic: String(cost),
    feeState: settled ? 'final' : 'pending',
    ...(settled && {
      feeAtomic: String(fee),
      ...(buying
        ? { totalCostAtomic: String(cost + fee) }
        : { netProceedsAtomic: String(cost - fee) }),
      feeDetails: {
        venueFees: fills.map((fill) => ({ venue: fill.venue, amountAtomic: String(fill.fee) })),
        tradeFees: [],
      },
    }),
    cashback: cashbackRecord(order, settled),
    fills: fills.map((fill, index) => fillRecord(order, fill, index, settled)),
    venue: venues.length > 1 ? 'agg' : (venues[0] ?? 'agg'),
    venueMarketId: quote?.conditionId ?? '',
    marketTitle: order.question,
    createdAt: isoTime(order.createdAt),
    updatedAt: isoTime(order.updatedAt),
    ...order.extra,
  };
}

/** What changed hands for a fill: a sale brings in less once its fee is known. */
export const fillDollars = (order: Order, { subtotal, fee }: QuotedFill, settled: boolean) =>
  order.quote?.side === 'sell' && settled ? subtotal - fee : subtotal;

/** The part of an order's fees that goes to the rewards balance. */
export const cashbackOf = ({ fills }: Order): Micros =>
  Math.floor(total(fills, (fill) => fill.fee) * CASHBACK_SHARE);

function cashbackRecord(order: Order, settled: boolean) {
  const earned = settled ? cashbackOf(order) : 0;
  // 'none' is a final answer, also for fees so small that their share rounds down to 0.
  const state = !settled ? 'pending' : earned > 0 ? 'earned' : 'none';
  return { state, earnedAtomic: String(earned) };
}

function fillRecord(order: Order, fill: OrderFill, index: number, settled: boolean) {
  const { quote, result } = order;
  const buying = quote?.side !== 'sell';
  // Paired by index, so fills must stand in the order of the quote.
  const quoted = quote?.fills[index];
  // Applies to partial orders: of 100 quoted shares, 98 count as cut short and 99.5 as whole.
  const cutShort = result === 'partial' && fill.shares < fill.quotedShares * (1 - ROUNDING);
  return {
    orderId: fill.id,
    venue: fill.venue,
    status: result ? FILL_STATUSES[result] : 'partially_filled_open',
    quotedSharesRaw: String(fill.quotedShares),
    actualSharesRaw: String(fill.shares),
    filledAmountRaw: String(fillDollars(order, fill, settled)),
    remainingAmountRaw: buying ? String((quoted?.subtotal ?? 0) - fill.subtotal) : null,
    executionPriceRaw: fill.price.toFixed(6),
    actualToWinRaw: String(fill.shares),
    ...(cutShort && { partialFillReason: 'venue_capacity' }),
  };
}

/**
 * A recorded reason goes first. A failure without one gets a general code, and other results stay
 * null.
 */
function stateReason({ result, reasonCode }: Order): string | null {
  if (reasonCode) return reasonCode;
  return result === 'failed' ? 'AGG_PROVIDER_CONFIRMED_NOT_EXECUTED' : null;
}

const total = <Fill>(fills: Fill[], amount: (fill: Fill) => number) =>
  fills.reduce((sum, fill) => sum + amount(fill), 0);

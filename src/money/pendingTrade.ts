/*
 * Describes a trade as the device saves it, and decides whether a saved value can be used, which
 * sort of trade it is and whether two records mean the same one. A value read back goes through
 * `isPendingTrade` first, since the later helpers take its type for granted. An attached limit
 * order is judged separately, by comparing it with the trade around it.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord } from '../lib/record';
import { sameValue } from '../lib/sameValue';

/** The body that resolves a limit order. */
export type LimitOrder = {
  conditionId?: string;
  outcomeIndex?: 0 | 1;
  side: 'buy' | 'sell';
  quoteId?: string;
  venueMarketOutcomeId?: string;
  venue: string;
  sizeRaw: string;
  timeInForce: 'GTC' | 'FAK';
  limitPriceRaw: string;
};

/** A trade as it is saved on the device before it is sent. */
export type PendingTrade = {
  userId: string;
  kind?: 'market' | 'limit' | 'position-exit';
  quoteId?: string;
  idempotencyKey: string;
  venueMarketOutcomeId?: string;
  conditionId?: string;
  outcomeIndex: 0 | 1;
  side: 'buy' | 'sell';
  amountAtomic: string;
  venue: string;
  createdAt: number;
  orderId?: string;
  refusal?: 'region';
  limitOrder?: LimitOrder;
};

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

/**
 * Besides blank ids, '.' and '..' are refused: in a URL path they stand for the current and the
 * parent level, not for a name.
 */
export function validTradeOrderId(value: unknown): value is string {
  return isOpaqueId(value) && value.trim() !== '' && value !== '.' && value !== '..';
}

/**
 * Only a limit trade may lack a quote id, and only a sell may name its outcome by
 * `venueMarketOutcomeId` in place of a condition. The amount pattern refuses '0' and '05'.
 */
export function isPendingTrade(value: unknown, userId: string): value is PendingTrade {
  if (!isRecord(value) || value.userId !== userId) return false;
  const { kind, side } = value;
  return (
    (value.orderId === undefined || validTradeOrderId(value.orderId)) &&
    (kind === undefined || kind === 'market' || kind === 'limit' || kind === 'position-exit') &&
    (kind === 'limit' || isText(value.quoteId)) &&
    isText(value.idempotencyKey) &&
    (isText(value.conditionId) || (side === 'sell' && isText(value.venueMarketOutcomeId))) &&
    typeof value.amountAtomic === 'string' &&
    /^[1-9]\d*$/.test(value.amountAtomic) &&
    (side === 'buy' || side === 'sell') &&
    (value.outcomeIndex === 0 || value.outcomeIndex === 1) &&
    (value.refusal === undefined || value.refusal === 'region')
  );
}

/**
 * Goes by the fields and not by `kind`. 'all' is refused because an exit needs one actual venue.
 */
export const isPositionExit = (trade: PendingTrade): boolean =>
  trade.side === 'sell' &&
  isText(trade.venueMarketOutcomeId) &&
  isText(trade.venue) &&
  trade.venue !== 'all' &&
  trade.limitOrder === undefined;

/**
 * The order has to repeat the trade's own values. A missing `outcomeIndex` counts as 0, so a trade
 * on side 1 must state it. The price has to be a whole number from 1 to 999999.
 */
export function isLimitOrder({ limitOrder: order, ...trade }: PendingTrade): boolean {
  return (
    isRecord(order) &&
    (order.conditionId ?? '') === (trade.conditionId ?? '') &&
    (order.outcomeIndex ?? 0) === trade.outcomeIndex &&
    order.side === trade.side &&
    order.quoteId === trade.quoteId &&
    (order.quoteId === undefined || (isText(order.quoteId) && order.quoteId.length <= 256)) &&
    order.venueMarketOutcomeId === trade.venueMarketOutcomeId &&
    (order.venueMarketOutcomeId === undefined || order.side === 'sell') &&
    order.venue === trade.venue &&
    order.sizeRaw === trade.amountAtomic &&
    (order.timeInForce === 'GTC' ||
      (order.timeInForce === 'FAK' && order.venue === 'polymarket')) &&
    /^[1-9]\d{0,5}$/.test(String(order.limitPriceRaw))
  );
}

/**
 * `orderId`, `refusal` and `createdAt` are left out, so a trade still equals itself after it gains
 * an order id. A missing `kind` equals 'market'.
 */
const identityOf = (trade: PendingTrade) => [
  trade.userId,
  trade.idempotencyKey,
  trade.quoteId,
  trade.amountAtomic,
  trade.side,
  trade.conditionId,
  trade.outcomeIndex,
  trade.venue,
  trade.venueMarketOutcomeId,
  trade.kind ?? 'market',
  JSON.stringify(trade.limitOrder),
];

export const sameTrade = (a: PendingTrade, b: PendingTrade): boolean =>
  sameValue(identityOf(a), identityOf(b));

/** Whether the server closed the order without ever sending it. */
export function closedUnsent(order: unknown, orderId: string): boolean {
  // A missing `submissionAccepted` does not count against the order; only an explicit true does.
  return (
    isRecord(order) &&
    order.orderId === orderId &&
    order.terminal === true &&
    order.stateReason === 'AGG_NOT_SENT' &&
    order.submissionAccepted !== true
  );
}

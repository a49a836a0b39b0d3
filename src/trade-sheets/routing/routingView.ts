/*
 * Turns an order that is under way into the title, message, status and fact rows of the routing
 * screen, without requests or state of its own. Wording for a submission failure comes first,
 * unless the order is terminal; otherwise wordsFor chooses by the order's state. A failed read
 * overrides only the status and the message, so title and rows still tell what was last known.
 */
import { displayShares } from '../../markets/shares';
import { recordedAtomicUsd } from '../../money/atomic';
import { displayMoney, displaySharePrice } from '../../money/format';
import type { AggOrder } from '../../server/records/trading';
import { atomicOf, orderFillValue } from '../../trading/orderFills';
import { submissionFailure, submissionFailureWaiting } from '../../trading/submissionFailure';
import type { FactoidRow } from '../FactoidList';
import type { TradeHeroStatus } from '../StatusGraphic';

/**
 * A limit order with one of these does not count as resting. One with no timeInForce is not in the
 * list, so it can rest.
 */
const IMMEDIATE = ['FAK', 'IOC', 'FOK'];

type Words = { title: string; label: string; message: string };

export type RoutingView = {
  /** A limit order that rests until it is filled or cancelled. */
  resting: boolean;
  status: TradeHeroStatus;
  title: string;
  message: string;
  rows: FactoidRow[];
};

const isResting = (order: AggOrder, isAgg: boolean): boolean =>
  isAgg &&
  order.orderType === 'limit' &&
  !IMMEDIATE.includes(order.timeInForce ?? '') &&
  order.submissionAccepted === true &&
  order.terminal !== true;

function wordsFor(order: AggOrder | null, resting: boolean): Words {
  if (!order) {
    return {
      title: 'Checking order',
      label: 'Checking',
      message: 'Loading the current order status…',
    };
  }
  // Comes before the resting case, so a resting limit order with state 'partial' is titled as
  // partially filled. Its `resting` flag stays true, and the screen keeps its "Done" button.
  if (order.state === 'partial') {
    return {
      title: 'Order partially filled',
      label: 'Partially filled',
      message: 'Part of your order has filled. Waiting for the remaining order status.',
    };
  }
  if (resting) {
    return {
      title: 'Limit order placed',
      label: 'Waiting to fill',
      message:
        'Your limit order is active until filled or canceled. You can check it in Portfolio → Orders.',
    };
  }
  return {
    title: 'Order in progress',
    label: 'Processing',
    message: 'Waiting for confirmation from the venue.',
  };
}

/**
 * The same field holds dollars for a buy that is not a limit order and shares for everything else,
 * both on one atomic scale. A limit buy with 20 million millionths reads "20.00" shares.
 */
function requestedRow({ side, orderType, requestedAmountAtomic }: AggOrder): FactoidRow {
  const amount = recordedAtomicUsd(requestedAmountAtomic);
  if (side === 'buy' && orderType !== 'limit')
    return { label: 'Maximum spend', value: displayMoney(amount) };
  const label = side === 'buy' ? 'Shares to buy' : 'Shares to sell';
  return { label, value: displayShares(amount) };
}

function filledRows(order: AggOrder): FactoidRow[] {
  // Without a filled size there are no rows, except in state 'partial', where they appear even if
  // the size cannot be read.
  if (order.state !== 'partial' && !atomicOf(order.filledSizeAtomic)) return [];
  const shares = recordedAtomicUsd(order.filledSizeAtomic);
  const value = orderFillValue(order);
  // No price is worked out for zero or unknown shares, which avoids a division by zero. A value of
  // $5 for 10 shares gives 0.50.
  const price = shares && value !== null ? value / shares : null;
  return [
    { label: 'Shares filled', value: displayShares(shares) },
    { label: 'Filled value', value: displayMoney(value) },
    { label: 'Avg. fill price', value: displaySharePrice(price) },
  ];
}

/** What is known of an order that is still under way. */
export function routingView(order: AggOrder | null, isAgg: boolean, failed: boolean): RoutingView {
  const failure = submissionFailure(order);
  const resting = order !== null && isResting(order, isAgg);
  // Once the order is terminal, an old submission failure no longer decides the wording.
  const told = failure && order?.terminal !== true ? submissionFailureWaiting(failure) : null;
  const { title, label, message } = told ?? wordsFor(order, resting);
  const rows: FactoidRow[] = [{ label: 'Status', value: label }];
  // With any other side these two rows are left out, so requestedRow can take everything but 'buy'
  // as a sale.
  if (order?.side === 'buy' || order?.side === 'sell') {
    const type = order.orderType === 'limit' ? 'Limit' : 'Market';
    rows.push({ label: 'Order type', value: `${type} ${order.side}` }, requestedRow(order));
  }
  if (order) rows.push(...filledRows(order));
  return {
    resting,
    status: failed ? 'warning' : (told?.status ?? (resting ? 'waiting' : 'processing')),
    title,
    message: failed
      ? 'Order status is temporarily unavailable. We are checking again; avoid placing a second order.'
      : message,
    rows,
  };
}

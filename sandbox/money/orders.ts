/*
 * Takes trade requests against stored quotes, keeps the orders that come of them, and moves cash
 * and shares when an order is filled. A submission checks the quote, marks it used and makes an
 * order with empty fills; no money moves yet. Later finishOrder ends the order through fillOrder,
 * which turns a share of the quote into fills and has book change the wallet. The wallet is the
 * state they share: quotes, positions, cash and gains.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { recordFill, tradedOutcome } from '../markets/trading';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { usd, wholeSteps } from './amounts';
import { keyOf, once } from './keys';
import { orderRecord } from './orderRecord';
import {
  availableCash,
  availableShares,
  findOperation,
  isOpen,
  notSent,
  operationBase,
  operationsOf,
  refuseWhileMoneyIsOpen,
  sameOutcome,
  tradingWallet,
} from './wallet';
import type { OperationResult, Order, Position, Quote, QuotedFill, Wallet } from './world';

export const PARTIAL_SHARE = 0.6;
const ORDERS_LISTED = 100;

export function orderEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.post('/api/agg/orders', (request) => submit(sandbox, request, false));
  app.post('/api/agg/position-exits', (request) => submit(sandbox, request, true));

  // Passes the same key and the same quote pair to once as submit does, so both routes speak of
  // one order. An order made here takes the fields of notSent last, so they win over those of
  // newOrder, and its quote is not marked used.
  app.post('/api/agg/order-intents/resolve', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const quoteId = textOf(bodyOf(request).quoteId) ?? '';
    const key = keyOf(request);
    return submission(
      once<Order>(sandbox, wallet, key, ['order', quoteId], () => ({
        ...newOrder(sandbox, wallet, key, quoteId),
        ...notSent,
      })),
    );
  });

  // The app resumes limit orders but places none, so a key never seen was never sent.
  app.post('/api/agg/limit-order-intents/resolve', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const key = keyOf(request);
    return submission(
      once<Order>(sandbox, wallet, key, ['order', bodyOf(request)], () => ({
        ...newOrder(sandbox, wallet, key, textOf(bodyOf(request).quoteId) ?? ''),
        ...notSent,
      })),
    );
  });

  app.get('/api/agg/orders', (request) => {
    const wallet = tradingWallet(sandbox, request);
    // Reversed before the cut, so that the list keeps the latest orders and drops the oldest.
    const newest = operationsOf(wallet, 'order').reverse().slice(0, ORDERS_LISTED);
    return { orders: newest.map((order) => orderRecord(order, sandbox.now())) };
  });

  app.get<{ Params: { id: string } }>('/api/agg/orders/:id', (request) => ({
    order: orderRecord(
      findOperation(tradingWallet(sandbox, request), 'order', request.params.id),
      sandbox.now(),
    ),
  }));

  app.post<{ Params: { id: string } }>('/api/agg/orders/:id/cancel', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const order = findOperation(wallet, 'order', request.params.id);
    // finishOrder does not look at the state itself, so an order that has ended must be stopped
    // here, or its result would be overwritten.
    if (!isOpen(order)) throw new Refusal(409, 'AGG_CANCEL_NOT_AVAILABLE');
    // An order that a test has given the outcome of a cancellation stays open.
    if (!order.extra?.cancelReasonCode) finishOrder(sandbox, wallet, order, 'canceled');
    sandbox.changed();
    return { order: orderRecord(order, sandbox.now()) };
  });
}

function submit(sandbox: Sandbox, request: FastifyRequest, exit: boolean) {
  const wallet = tradingWallet(sandbox, request);
  const key = keyOf(request);
  const quoteId = textOf(bodyOf(request).quoteId) ?? '';
  return submission(
    once<Order>(sandbox, wallet, key, ['order', quoteId], () => {
      // A restricted caller can still leave a position, but not open or sell through the ordinary
      // route.
      if (callerOf(request).restricted && !exit) throw new Refusal(403, 'ACCOUNT_RESTRICTED');
      refuseWhileMoneyIsOpen(wallet);
      // The exit flag must match the route, so a quote made for an exit cannot be used as an
      // ordinary order, nor the other way round.
      const quote = wallet.quotes.find((one) => one.id === quoteId && one.exit === exit);
      if (!quote) throw new Refusal(404, 'AGG_QUOTE_NOT_FOUND');
      if (quote.usedBy !== null) throw new Refusal(409, 'AGG_CONFLICT');
      // A quote is already dead in the very millisecond of expiresAt.
      if (quote.expiresAt <= sandbox.now() || !isOffered(sandbox, quote)) {
        throw new Refusal(409, 'AGG_QUOTE_EXPIRED');
      }
      // Cash and shares may have changed since the quote was given, so they are checked again. The
      // quote is marked used after the last check: one that was refused for lack of cash can be
      // tried again while it lives.
      refuseUncovered(wallet, quote);
      quote.usedBy = key;
      return newOrder(sandbox, wallet, key, quoteId);
    }),
  );
}

/** A quote dies with its market: nobody trades at the price of before the result. */
function isOffered(sandbox: Sandbox, { conditionId, outcomeIndex, side }: Quote): boolean {
  const outcome = tradedOutcome(sandbox, conditionId, outcomeIndex);
  return Boolean(outcome?.tradeable && outcome[side === 'buy' ? 'ask' : 'bid'] !== null);
}

function refuseUncovered(wallet: Wallet, quote: Quote) {
  if (quote.side === 'buy') {
    // The amount of a buy already holds the fee, so nothing is added to it here.
    if (quote.amount > availableCash(wallet)) throw new Refusal(409, 'AGG_INSUFFICIENT_FUNDS');
    return;
  }
  // Each fill must be covered by the position on its own venue; shares held on another venue do
  // not help.
  for (const fill of quote.fills) {
    const position = positionOf(wallet, quote, fill.venue);
    if (!position || availableShares(wallet, position) < fill.shares) {
      throw new Refusal(409, 'AGG_INSUFFICIENT_POSITION');
    }
  }
}

function newOrder(sandbox: Sandbox, wallet: Wallet, key: string, quoteId: string): Order {
  // The quote is null when the wallet no longer keeps it. The order then has empty texts, and
  // fillOrder leaves it without moving anything.
  const quote = wallet.quotes.find((one) => one.id === quoteId) ?? null;
  const outcome = quote && tradedOutcome(sandbox, quote.conditionId, quote.outcomeIndex);
  return {
    kind: 'order',
    ...operationBase(sandbox, wallet, key),
    quoteId,
    quote,
    question: outcome?.question ?? '',
    outcome: outcome?.outcome ?? '',
    fills: [],
  };
}

const submission = (order: Order) => {
  // Timed at the order's own last update, not at the clock as in the routes that read orders.
  const record = orderRecord(order, order.updatedAt);
  const { orderId, state, submissionAccepted } = record;
  return { orderId, state, submissionAccepted, source: 'agg', order: record };
};

export function finishOrder(
  sandbox: Sandbox,
  wallet: Wallet,
  order: Order,
  result: OperationResult,
  share = PARTIAL_SHARE,
): void {
  // The share counts from the start of the order, not from what is filled so far. A cancellation
  // or failure asks for 0, which adds nothing and takes nothing back.
  const filled = result === 'completed' ? 1 : result === 'partial' ? share : 0;
  fillOrder(sandbox, wallet, order, filled);
  // What was filled before stays: the money for it is spent.
  const isPartial = result === 'failed' && order.fills.some(({ shares }) => shares > 0);
  Object.assign(order, {
    state: 'terminal',
    result: isPartial ? 'partial' : result,
    updatedAt: sandbox.now(),
  });
}

/** Fills an order up to a share of what was quoted: cash and shares move by what that adds. */
export function fillOrder(sandbox: Sandbox, wallet: Wallet, order: Order, share: number): void {
  const { quote } = order;
  if (!quote) return;
  // Each call compares the share asked for with what is already booked, and books the difference.
  // With a subtotal of 5,000,000, a share of 0.6 books 3,000,000, and a later share of 1 books the
  // other 2,000,000.
  order.fills = quote.fills.map((quoted, index) => {
    const before = order.fills[index] ?? { id: randomUUID(), ...part(quoted, 0), realized: null };
    const done = part(quoted, share);
    const added = {
      ...done,
      shares: done.shares - before.shares,
      subtotal: done.subtotal - before.subtotal,
      fee: done.fee - before.fee,
    };
    // Nothing new to book, or a smaller share than before: the earlier fill stands. Without this,
    // canceling an unfilled buy would have book open an empty position.
    if (added.shares <= 0) return { ...before, quotedShares: quoted.shares };
    const gain = book(sandbox, wallet, quote, added);
    const { conditionId, outcomeIndex, side } = quote;
    const costUsd = usd(added.subtotal);
    // Records the added part alone, so that a fill in two steps is not counted twice.
    recordFill(sandbox, { conditionId, outcomeIndex, userId: wallet.userId, side, costUsd });
    const realized = gain === null ? null : gain + (before.realized ?? 0);
    return { ...done, id: before.id, quotedShares: quoted.shares, realized };
  });
}

function part(fill: QuotedFill, share: number): QuotedFill {
  const cut = (amount: number) => Math.floor(amount * share);
  // A full fill takes the quoted shares as they are, so that no rounding can leave a rest behind.
  const shares = share === 1 ? fill.shares : wholeSteps(fill.shares * share);
  return { ...fill, shares, subtotal: cut(fill.subtotal), fee: cut(fill.fee) };
}

/** Moves cash and shares for a fill. Gives a sale's profit before fees, null for a purchase. */
export function book(sandbox: Sandbox, wallet: Wallet, quote: Quote, fill: QuotedFill) {
  const position =
    positionOf(wallet, quote, fill.venue) ?? openPosition(sandbox, wallet, quote, fill);
  if (quote.side === 'buy') {
    wallet.cash -= fill.subtotal + fill.fee;
    position.shares += fill.shares;
    position.cost += fill.subtotal;
    position.boughtShares += fill.shares;
    position.boughtCost += fill.subtotal;
    return null;
  }
  const proceeds = fill.subtotal - fill.fee;
  // A sale takes its part of the cost with it, at the average of what is held. Selling 4,000,000
  // of 10,000,000 shares that cost 6,000,000 takes out 2,400,000; with a subtotal of 3,000,000 the
  // gain is 600,000. The position must hold shares, since its count is the divisor.
  const cost = Math.round((position.cost * fill.shares) / position.shares);
  const gain = fill.subtotal - cost;
  // The fee lowers the cash that comes in, but not the gain.
  wallet.cash += proceeds;
  position.shares -= fill.shares;
  position.cost -= cost;
  position.realized += gain;
  wallet.gains.push({ at: sandbox.now(), amount: gain });
  return gain;
}

/**
 * One position stands for one outcome on one venue, so the same outcome on two venues is two
 * entries.
 */
const positionOf = (wallet: Wallet, quote: Quote, venue: string) =>
  wallet.positions.find((one) => sameOutcome(one, quote) && one.venue === venue);

function openPosition(sandbox: Sandbox, wallet: Wallet, quote: Quote, fill: QuotedFill): Position {
  const known = tradedOutcome(sandbox, quote.conditionId, quote.outcomeIndex);
  const position: Position = {
    question: known?.question ?? '',
    outcome: known?.outcome ?? '',
    imageUrl: known?.imageUrl ?? null,
    conditionId: quote.conditionId,
    outcomeIndex: quote.outcomeIndex,
    venue: fill.venue,
    shares: 0,
    cost: 0,
    boughtShares: 0,
    boughtCost: 0,
    realized: 0,
    openedAt: sandbox.now(),
    result: null,
    resultAt: null,
    claimed: false,
  };
  // Stored while still empty: book adds the shares to this same object, and later fills find it
  // through positionOf.
  wallet.positions.push(position);
  return position;
}

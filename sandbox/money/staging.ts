/*
 * Registers the endpoints by which a test writes its starting state straight into the sandbox's
 * world, without going through the app's own flows. Positions and resting orders both read their
 * request through dealAsked, which settles wallet, outcome, shares, price and venue or refuses.
 * Savings are kept per market, outside the wallets.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { bodyOf, textOf } from '../access';
import { createAccount } from '../accounts/accounts';
import { namedAccount } from '../control/endpoints';
import { HOUR } from '../markets/calendar';
import { tradedOutcome } from '../markets/trading';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { micros } from './amounts';
import { addPastTrade } from './pastTrades';
import { operationBase, walletFor } from './wallet';
import type { Order, Quote } from './world';

/** What a test needs to find when it begins: people, positions, resting orders, savings. */
export function stagingEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.post('/sandbox/accounts/add', (request) => {
    const { email, handle, cashUsd = 0 } = bodyOf(request);
    if (typeof email !== 'string' || typeof handle !== 'string') throw missing();
    const { userId } = createAccount(sandbox, {
      email: email.toLowerCase(),
      handle,
      displayName: handle,
    });
    walletFor(sandbox, userId).cash = micros(Number(cashUsd));
    return { userId };
  });

  app.post('/sandbox/positions', (request) => {
    const { wallet, outcome, shares, price, venue } = dealAsked(sandbox, request);
    const { cash } = wallet;
    const atMs = sandbox.now() - HOUR;
    addPastTrade(sandbox, wallet, outcome, { side: 'buy', price, shares, atMs, venue });
    // Puts back the balance from before the trade, so that staging a position leaves the account's
    // cash alone, whatever the purchase did to it.
    wallet.cash = cash;
    sandbox.changed();
    return {};
  });

  app.post('/sandbox/resting-orders', (request) => {
    const { wallet, outcome, shares, price, venue } = dealAsked(sandbox, request);
    // Anything but "sell" counts as a buy.
    const side = bodyOf(request).side === 'sell' ? 'sell' : 'buy';
    // Shares are in millionths and the price in dollars per share, so 10 shares at 0.50 give
    // 5,000,000, which is $5.
    const subtotal = Math.floor(shares * price);
    const { conditionId, outcomeIndex } = outcome;
    // The amount is dollars for a buy and shares for a sell. For a buy it is what availableCash
    // holds back while the order is open.
    const quote: Quote = {
      id: randomUUID(),
      side,
      exit: false,
      conditionId,
      outcomeIndex,
      venue,
      amount: side === 'buy' ? subtotal : shares,
      fetchedAt: sandbox.now(),
      expiresAt: sandbox.now(),
      fills: [{ venue, shares, price, subtotal, fee: 0 }],
      usedBy: 'resting',
    };
    // Pending with no fills, so the whole order stays reserved until its state becomes terminal.
    const order: Order = {
      ...operationBase(sandbox, wallet, 'resting'),
      kind: 'order',
      state: 'pending',
      resting: true,
      quoteId: quote.id,
      quote,
      question: outcome.question,
      outcome: outcome.outcome,
      fills: [],
    };
    wallet.operations.push(order);
    sandbox.changed();
    return { id: order.id };
  });

  app.post('/sandbox/savings', (request) => {
    const { conditionId, venue, usd } = bodyOf(request);
    const outcome = tradedOutcome(sandbox, textOf(conditionId) ?? '', 0);
    const best = outcome?.venues.find((one) => one === venue);
    // A saving compares venues, so the market needs at least two, the named one among them.
    if (!outcome || !best || outcome.venues.length < 2) throw missing();
    const saving = { venue: best, amount: micros(Number(usd)) };
    // Keyed by condition id: a second call for the same market replaces the first.
    sandbox.world.money.savings[outcome.conditionId] = saving;
    sandbox.changed();
    return saving;
  });
}

const missing = () => new Refusal(400, 'VALIDATION_FAILED');

function dealAsked(sandbox: Sandbox, request: FastifyRequest) {
  const body = bodyOf(request);
  const wallet = walletFor(sandbox, namedAccount(sandbox, request).userId);
  const outcome = tradedOutcome(
    sandbox,
    textOf(body.conditionId) ?? '',
    Number(body.outcomeIndex ?? 0),
  );
  if (!outcome) throw new Refusal(404, 'MARKET_NOT_FOUND');
  const shares = micros(Number(body.shares));
  // The usual price is 90% of the ask in whole cents: 0.50 becomes 0.45. A decided market is
  // reckoned from 0.50, and the next line keeps a very low ask from giving 0.
  const usual = Math.round((outcome.won === null ? (outcome.ask ?? 0.5) : 0.5) * 90) / 100;
  const price = Number(body.price ?? Math.max(0.01, usual));
  // Written as a negated whole because every comparison with NaN is false: a price that is not a
  // number is refused along with those out of range.
  if (!(shares > 0 && price > 0 && price < 1)) throw missing();
  return { wallet, outcome, shares, price, venue: textOf(body.venue) ?? outcome.venues[0] ?? '' };
}

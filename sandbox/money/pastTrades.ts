/*
 * Writes a finished trade straight into a wallet, with a made-up quote and a completed order
 * around it. The cash and shares go through book, as for a live order, but the quote is not kept
 * in the wallet and no cover is checked, so a sale needs its purchase added first.
 */
import { randomUUID } from 'node:crypto';
import type { TradedOutcome } from '../markets/trading';
import type { Sandbox } from '../sandbox';
import { book } from './orders';
import { operationBase } from './wallet';
import type { Micros, Order, Quote, Wallet } from './world';

type PastTrade = {
  side: 'buy' | 'sell';
  price: number;
  shares: Micros;
  atMs: number;
  venue?: string;
};

/** Puts a trade into the ledger as if it had been made at that time. */
export function addPastTrade(
  sandbox: Sandbox,
  wallet: Wallet,
  outcome: TradedOutcome,
  { side, price, shares, atMs, venue = outcome.venues[0] ?? 'polymarket' }: PastTrade,
): void {
  // 10,000,000 shares at 0.5 give a subtotal of 5,000,000 and a fee of 50,000, so a buy has an
  // amount of 5,050,000.
  const subtotal = Math.floor(shares * price);
  const fill = { venue, shares, price, subtotal, fee: Math.floor(subtotal / 100) };
  const quote: Quote = {
    id: randomUUID(),
    side,
    exit: false,
    conditionId: outcome.conditionId,
    outcomeIndex: outcome.outcomeIndex,
    venue: 'all',
    amount: side === 'buy' ? subtotal + fill.fee : shares,
    fetchedAt: atMs,
    expiresAt: atMs,
    fills: [fill],
    usedBy: 'past',
  };
  const realized = book(sandbox, wallet, quote, fill);
  // A sale has just pushed its gain, dated now, so the last entry is the one to date back.
  const gain = wallet.gains.at(-1);
  if (realized !== null && gain) gain.at = atMs;
  const order: Order = {
    ...operationBase(sandbox, wallet, 'past'),
    kind: 'order',
    createdAt: atMs,
    updatedAt: atMs,
    state: 'terminal',
    result: 'completed',
    quoteId: quote.id,
    quote,
    question: outcome.question,
    outcome: outcome.outcome,
    fills: [{ ...fill, id: randomUUID(), quotedShares: shares, realized }],
  };
  wallet.operations.push(order);
}

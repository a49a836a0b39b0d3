/*
 * Builds orders and fills for tests, with amounts as whole millionths in strings. The defaults
 * agree with each other: 10 shares at 0.64 cost 6.4, and 0.1 of fees makes 6.5. Changes are spread
 * last and nothing is worked out again, so a test that alters one amount must alter those that
 * depend on it.
 */
import type { AggOrder, AggOrderFill } from '../server/records/trading';
import { TEST_MARKET } from './testQuote';

/** Six decimals, as orders count shares and dollars. */
export const micros = (amount: number): string => String(Math.round(amount * 1e6));

/**
 * Ten shares at 0.64 give a filled amount of '6400000', while the price stays a plain '0.64'.
 */
export const testFill = (
  venue: string,
  shares: number,
  price: number,
  change: Partial<AggOrderFill> = {},
): AggOrderFill => ({
  orderId: `${venue}-order`,
  venue,
  status: 'filled',
  quotedSharesRaw: micros(shares),
  actualSharesRaw: micros(shares),
  filledAmountRaw: micros(shares * price),
  remainingAmountRaw: null,
  executionPriceRaw: String(price),
  ...change,
});

/** A filled buy of ten shares at 64 cents, with ten cents of fees. */
export const testOrder = (change: Partial<AggOrder> = {}): AggOrder => ({
  orderId: 'order',
  source: 'agg',
  orderType: 'market',
  side: 'buy',
  outcome: 'Yes',
  outcomeIndex: 0,
  state: 'filled',
  stateReason: null,
  terminal: true,
  submissionAccepted: true,
  requestedAmountAtomic: micros(6.5),
  filledSizeAtomic: micros(10),
  costAtomic: micros(6.4),
  feeAtomic: micros(0.1),
  totalCostAtomic: micros(6.5),
  feeState: 'final',
  fills: [testFill('kalshi', 10, 0.64)],
  venue: 'kalshi',
  venueMarketId: TEST_MARKET,
  marketTitle: 'Will it rain?',
  createdAt: '2026-01-05T12:00:00.000Z',
  ...change,
});

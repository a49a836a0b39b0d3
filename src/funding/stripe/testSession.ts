/*
 * Builds a complete deposit session for tests. Whole fields can be replaced through `change`, but
 * its `quote` never counts: the quote is written after it and takes only the first argument's
 * changes.
 */
import type { StripeDepositConfiguration, StripeDepositSession } from './stripeQuote';

/**
 * The sum holds by default: 25.00 + 0.98 + 0.05 = 26.03.
 */
const WALLET = `0x${'ab'.repeat(20)}`;

export const CONFIGURATION: StripeDepositConfiguration = {
  publishableKey: 'pk_live_x',
  network: 'polygon',
  destinationAddress: WALLET,
  testMode: false,
};

/** A card deposit of $25 as the server sends it, for tests. */
export const testSession = (
  quote: Partial<StripeDepositSession['quote']> = {},
  change: object = {},
): StripeDepositSession => ({
  sessionId: 'session',
  onrampSessionId: 'cos_1',
  destinationAddress: WALLET,
  network: 'polygon',
  testMode: false,
  ...change,
  quote: {
    currency: 'usd',
    asset: 'USDC',
    sourceAmount: '25.00',
    transactionFee: '0.98',
    networkFee: '0.05',
    sourceTotalAmount: '26.03',
    destinationAmount: '24.9',
    ...quote,
  },
});

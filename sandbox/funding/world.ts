import type { Micros } from '../money/world';

export type RelayIntent = {
  requestId: string;
  userId: string;
  depositAddress: string;
  symbol: string;
  amountIn: string;
  amountOut: Micros;
  createdAtMs: number;
  status: 'waiting' | 'pending' | 'success' | 'failure' | 'refund';
};

export type LinkFlow = {
  id: string;
  userId: string;
  email: string;
  customerId: string | null;
  createdAtMs: number;
};

/** Card checkouts run in test mode: they end well by themselves and move no money. */
export type StripeSession = {
  id: string;
  onrampSessionId: string;
  userId: string;
  flowId: string;
  requestId: string;
  customerId: string;
  destinationAddress: string;
  amountCents: number;
  createdAtMs: number;
  checkoutAtMs: number | null;
};

export type CoinbaseSession = {
  id: string;
  orderId: string;
  userId: string;
  requestId: string;
  destinationAddress: string;
  amountCents: number;
  createdAtMs: number;
};

export type FundingWorld = {
  relayIntents: RelayIntent[];
  linkFlows: LinkFlow[];
  stripeSessions: StripeSession[];
  coinbaseSessions: CoinbaseSession[];
};

export const freshFunding = (): FundingWorld => ({
  relayIntents: [],
  linkFlows: [],
  stripeSessions: [],
  coinbaseSessions: [],
});

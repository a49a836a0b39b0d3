import type { Micros } from '../money/world';

export type RelayIntent = {
  requestId: string;
  userId: string;
  depositAddress: string;
  symbol: string;
  amountIn: string;
  amountOut: Micros;
  createdAtMs: number;
  status: 'pending' | 'success' | 'failure' | 'refund';
};

export type LinkFlow = {
  id: string;
  userId: string;
  email: string;
  customerId: string | null;
  createdAtMs: number;
};

/** Card checkouts end well by themselves; in test mode they move no money. */
export type StripeSession = {
  id: string;
  onrampSessionId: string;
  userId: string;
  flowId: string;
  requestId: string;
  customerId: string;
  destinationAddress: string;
  testMode: boolean;
  amountCents: number;
  createdAtMs: number;
  checkoutAtMs: number | null;
  delivered: boolean;
  /** What a test wants it to report, in place of what follows from the time. */
  status?: string | null;
};

export type StripeSettings = { enabled: boolean; testMode: boolean };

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
  stripe: StripeSettings;
  stripeSessions: StripeSession[];
  coinbaseSessions: CoinbaseSession[];
};

export const freshFunding = (): FundingWorld => ({
  relayIntents: [],
  linkFlows: [],
  stripe: { enabled: true, testMode: false },
  stripeSessions: [],
  coinbaseSessions: [],
});

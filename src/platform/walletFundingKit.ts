export type CardProvider = 'moonpay' | 'coinbase';

export type WalletFundingRequest = {
  /** The wallet that the bought USDC goes to, on Polygon. */
  address: string;
  amount: string;
  provider: CardProvider;
};

/** Buying into a wallet by card, in a sheet of the sign-in service. */
export type WalletFunding = {
  /** Whether the service offers this provider to the app. */
  offers: (provider: CardProvider) => boolean;
  /** Ends when the sheet closes; fails with this code when the user closed it early. */
  open: (request: WalletFundingRequest) => Promise<void>;
};

export const FUNDING_CANCELLED = 'funding_flow_cancelled';

export const CHECKOUT_NOT_OPENED = 'Could not open card checkout. Please try again.';

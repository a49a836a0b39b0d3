export type CardProvider = 'moonpay' | 'coinbase';

export type WalletFundingRequest = {
  /** The wallet that the bought USDC goes to, on Polygon. */
  address: string;
  amount: string;
  provider: CardProvider;
};

/** Buying into a wallet by card, on a page that the sign-in service orders from the provider. */
export type WalletFunding = {
  /** Whether the service offers this provider to the app. */
  offers: (provider: CardProvider) => boolean;
  /**
   * Opens the checkout if it is still wanted then, and ends when the user is back; fails with
   * `FUNDING_CANCELLED` as its code where it is known that they closed it early, or came too late.
   */
  open: (request: WalletFundingRequest, isWanted: () => boolean) => Promise<void>;
};

export const FUNDING_CANCELLED = 'funding_flow_cancelled';

export const fundingCancelled = (): Error =>
  Object.assign(new Error('The user exited the funding flow.'), { code: FUNDING_CANCELLED });

export const CHECKOUT_NOT_OPENED = 'Could not open card checkout. Please try again.';

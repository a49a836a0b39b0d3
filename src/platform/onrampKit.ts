/** What a step of the component came to; a failure comes back as `error`. */
export type OnrampResult<T = unknown> = Partial<T> & { error?: unknown };

export type OnrampAddress = {
  line1: string;
  line2?: string;
  city: string;
  state: string;
  postalCode: string;
  country: 'US';
};

export type OnrampIdentity = {
  firstName?: string;
  lastName?: string;
  idNumber: string;
  dateOfBirth: { day: number; month: number; year: number };
  address?: OnrampAddress;
};

export type OnrampNetwork = 'polygon' | 'base';

export type OnrampSetup = {
  publishableKey: string;
  urlScheme: string;
  merchantDisplayName: string;
  colors: { primary: string; contentOnPrimary: string; borderSelected: string };
};

/** The provider's own component: it signs in, checks identities and takes the card. */
export type Onramp = {
  start(setup: OnrampSetup): Promise<OnrampResult>;
  hasLinkAccount(email: string): Promise<OnrampResult<{ hasLinkAccount: boolean }>>;
  registerLinkUser(user: {
    email: string;
    phone: string;
    country: 'US';
    fullName: string;
  }): Promise<OnrampResult>;
  authorize(authIntentId: string): Promise<OnrampResult<{ status: string; customerId: string }>>;
  attachKycInfo(identity: OnrampIdentity): Promise<OnrampResult>;
  /** Without an address it shows the details that the provider holds. */
  presentKycInfoVerification(
    address: OnrampAddress | null,
  ): Promise<OnrampResult<{ status: string }>>;
  verifyIdentity(): Promise<OnrampResult>;
  registerWalletAddress(address: string, network: OnrampNetwork): Promise<OnrampResult>;
  collectCard(): Promise<OnrampResult<{ displayData: { label: string; sublabel?: string } }>>;
  createCryptoPaymentToken(): Promise<OnrampResult<{ cryptoPaymentToken: string }>>;
  /** Asks for the checkout's secret, more than once if it must. */
  performCheckout(
    onrampSessionId: string,
    readClientSecret: () => Promise<string>,
  ): Promise<OnrampResult>;
  logOut(): Promise<unknown>;
  isAuthError(failure: unknown): boolean;
};

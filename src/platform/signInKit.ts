/** What the app asks of the sign-in service, whichever kit stands behind it. */
export type OAuthProvider = 'twitter' | 'google';

export type SignInUser = {
  id: string;
  /** The first address they signed in with, if they ever did so by email. */
  email?: string;
};

export type SignInClient = {
  /** Whether the service's configuration of this app is loaded. */
  configured: () => boolean;
  initialize: () => Promise<void>;
  pingWallet: (timeoutMs: number) => Promise<boolean>;
  reloadWallet: () => void;
  /** The signed-in user as the service knows it; fails with a `code` and an HTTP `status`. */
  readUser: () => Promise<SignInUser | null>;
};

export type SignInKit = {
  ready: boolean;
  user: SignInUser | null;
  /** Users whose session this device remembers. */
  storedUsers: readonly SignInUser[];
  loginWithOAuth: (provider: OAuthProvider) => Promise<void>;
  /** Gives true once the code is on its way. */
  sendCode: (email: string) => Promise<true>;
  loginWithCode: (input: { email: string; code: string }) => Promise<void>;
  /** Ends the session on this device even while the service is out of reach. */
  logout: () => Promise<void>;
  client: SignInClient;
};

export type SignInProviderProps = {
  appId: string;
  clientId: string;
  /** Where the development stand-in of the service answers. */
  serviceUrl: string;
  children: React.ReactNode;
};

import {
  getAccessToken,
  PrivyProvider,
  type PrivyUser,
  useLoginWithEmail,
  useLoginWithOAuth,
  usePrivy,
  usePrivyClient,
  useStoredUsers,
} from '@privy-io/expo';
import { PrivyElements } from '@privy-io/expo/ui';
import { useMemo } from 'react';
import type { SignInClient, SignInKit, SignInProviderProps } from './signInKit';

export type { OAuthProvider, SignInClient, SignInKit, SignInUser } from './signInKit';

export function SignInProvider({ appId, clientId, children }: SignInProviderProps) {
  return (
    <PrivyProvider appId={appId} clientId={clientId}>
      {children}
    </PrivyProvider>
  );
}

/** The service's own sheets and dialogs. */
export function SignInUi() {
  return <PrivyElements />;
}

/** Null without a session; fails while an aged token can not be renewed. */
export const readAccessToken = (): Promise<string | null> => getAccessToken();

function emailOf({ linked_accounts }: PrivyUser): string | undefined {
  const linked = linked_accounts.find(({ type }) => type === 'email');
  return linked?.type === 'email' ? linked.address : undefined;
}

export function useSignIn(): SignInKit {
  const { isReady, user: account, logout } = usePrivy();
  const privy = usePrivyClient();
  const { users: storedUsers } = useStoredUsers();
  const email = useLoginWithEmail();
  const oauth = useLoginWithOAuth();
  const user = useMemo(() => account && { id: account.id, email: emailOf(account) }, [account]);
  const client = useMemo<SignInClient>(
    () => ({
      configured: () => privy.app.getConfig() !== undefined,
      initialize: () => privy.initialize(),
      pingWallet: (timeoutMs) => privy.embeddedWallet.ping(timeoutMs),
      reloadWallet: () => privy.embeddedWallet.reload(),
      readUser: async () => (await privy.user.get()).user,
    }),
    [privy],
  );
  return {
    ready: isReady,
    user,
    storedUsers,
    loginWithOAuth: async (provider) => void (await oauth.login({ provider })),
    async sendCode(address) {
      await email.sendCode({ email: address });
      return true;
    },
    loginWithCode: async (input) => void (await email.loginWithCode(input)),
    logout,
    client,
  };
}

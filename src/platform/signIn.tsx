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
  const { isReady, user: account } = usePrivy();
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
  // The kit's own also waits for its hidden wallet page, and fails while that is silent.
  const logout = () => privy.auth.logout();
  /** With a session that the service refuses to renew, the kit refuses every new sign-in. */
  const forgetRefusedSession = async () => {
    if (!account && storedUsers.length > 0) await logout();
  };
  return {
    ready: isReady,
    user,
    storedUsers,
    async loginWithOAuth(provider) {
      await forgetRefusedSession();
      await oauth.login({ provider });
    },
    async sendCode(address) {
      await forgetRefusedSession();
      await email.sendCode({ email: address });
      return true;
    },
    loginWithCode: async (input) => void (await email.loginWithCode(input)),
    logout,
    client,
  };
}

import { renderHook, waitFor } from '@testing-library/react-native';
import { SignInProvider, useSignIn } from './signIn';
import { useWalletFunding } from './walletFunding';

// What the sign-in kit can't start without on a phone.
const mockKept = new Map<string, string>();
jest.mock('expo-secure-store', () => ({
  getItemAsync: async (key: string) => mockKept.get(key) ?? null,
  setItemAsync: async (key: string, value: string) => void mockKept.set(key, value),
  deleteItemAsync: async (key: string) => void mockKept.delete(key),
}));
// The kit's hidden wallet page loads, and never says a word.
jest.mock('react-native-webview', () => {
  const { useEffect, useImperativeHandle } = jest.requireActual<typeof import('react')>('react');
  return {
    __esModule: true,
    default: function SilentPage({ ref, onLoad }: { ref: React.Ref<object>; onLoad: () => void }) {
      useImperativeHandle(ref, () => ({ postMessage() {} }));
      useEffect(onLoad, []);
      return null;
    },
  };
});

type Asked = {
  refresh_token: string;
  email: string;
  address: string;
  addresses: [{ address: string }];
  config: { quoteCurrencyAmount: number };
};
type Answer = (asked: Asked) => unknown;

/** A session whose refresh token names its owner. */
const sessionOf = (id: string, hoursLeft = 1) => {
  const claims = { sub: id, exp: Math.floor(Date.now() / 1000) + hoursLeft * 3600 };
  return {
    user: { id, created_at: 1, linked_accounts: [], mfa_methods: [] },
    token: `e30.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.sig`,
    refresh_token: id,
    session_update_action: 'set',
  };
};

/** What the service answers, by the end of the path; everything else it refuses. */
export const answers: Record<string, Answer | undefined> = {
  'apps/app': () => ({ id: 'app', embedded_wallet_config: { create_on_login: 'off' } }),
  sessions: ({ refresh_token }) => sessionOf(refresh_token),
  'sessions/logout': () => ({ success: true }),
  'passwordless/init': () => ({ success: true }),
  'passwordless/authenticate': ({ email }) => sessionOf(email),
};

globalThis.fetch = jest.fn(async (request: Request) => {
  const path = new URL(request.url).pathname;
  const answer = answers[Object.keys(answers).find((end) => path.endsWith(`/${end}`)) ?? ''];
  const body = answer ? await answer(JSON.parse((await request.text()) || '{}')) : null;
  return Response.json(body ?? { code: 'invalid_data' }, { status: body ? 200 : 400 });
}) as typeof fetch;

/** What a sign-in of yesterday has left on the phone: it has to be renewed. */
export function keepSession(id: string): void {
  const { token, refresh_token } = sessionOf(id, -1);
  mockKept.set('privy-active-user', id);
  mockKept.set('privy-saved-users', JSON.stringify([id]));
  mockKept.set(`privy-${id}-token`, token);
  mockKept.set(`privy-${id}-refresh_token`, refresh_token);
}

/** The app's adapters on the real kit, as soon as that is ready. */
export async function openKit() {
  const { result } = renderHook(() => ({ ...useSignIn(), funding: useWalletFunding() }), {
    wrapper: ({ children }) => (
      <SignInProvider appId="app" clientId="client" serviceUrl="">
        {children}
      </SignInProvider>
    ),
  });
  await waitFor(() => expect(result.current.ready).toBe(true));
  return result;
}

/*
 * Holds one sign-in state for the whole page, outside React: the provider starts it with the
 * service's address, the hook subscribes to it, and readAccessToken reads it from anywhere.
 * Sessions come from a login or a refresh and pass through keep, which writes local storage and
 * the shared state together. Tokens close to their end are renewed when somebody asks for one, not
 * by a timer.
 */
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { orElse, text } from '../lib/reader';
import { isRecord, parseJson } from '../lib/record';
import { createState } from '../lib/state';
import type { SignInKit, SignInProviderProps, SignInUser } from './signInKit';

export type { OAuthProvider, SignInClient, SignInKit, SignInUser } from './signInKit';

// Development only: signs in at the sandbox server. The page keeps its session in local storage.
const SESSION_KEY = 'murn.dev.session';
const REFRESH_BEFORE_MS = 60_000;
const CALL_LIMIT_MS = 20_000;

type Session = { accessToken: string; refreshToken: string; expiresAt: number; user: SignInUser };
type State = { ready: boolean; session: Session | null };
type CardPurchase = { address: string; amount: string };

class SignInError extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
  ) {
    super(`Sign-in failed: ${code}`);
  }
}

const readEmail = orElse(text, undefined);

/**
 * Checks both stored text and server answers; a missing or mistyped token, expiry or user id makes
 * the whole session null.
 */
function readSession(value: unknown): Session | null {
  if (!isRecord(value) || !isRecord(value.user)) return null;
  const { accessToken, refreshToken, expiresAt, user } = value;
  return typeof accessToken === 'string' &&
    typeof refreshToken === 'string' &&
    typeof expiresAt === 'number' &&
    typeof user.id === 'string'
    ? { accessToken, refreshToken, expiresAt, user: { id: user.id, email: readEmail(user.email) } }
    : null;
}

function createSandboxSignIn() {
  const state = createState<State>({ ready: false, session: null });
  let serviceUrl = '';
  let refreshing: Promise<Session | null> | null = null;

  const storedSession = () => readSession(parseJson(localStorage.getItem(SESSION_KEY) ?? 'null'));

  // Storage is written before the state, because subscribers that render on the change read
  // storedUsers from storage. Null signs out in both places.
  function keep(session: Session | null): Session | null {
    if (session) localStorage.setItem(SESSION_KEY, JSON.stringify(session));
    else localStorage.removeItem(SESSION_KEY);
    state.set({ ready: true, session });
    return session;
  }

  // A body makes it a POST, otherwise it is a GET. Only a reply with an error status becomes a
  // SignInError; a lost connection or the time limit rejects with another error, and refresh
  // relies on that difference.
  async function call(path: string, body?: object, token?: string): Promise<unknown> {
    const reply = await fetch(`${serviceUrl}/sandbox-sign-in${path}`, {
      method: body ? 'POST' : 'GET',
      headers: {
        ...(body ? { 'Content-Type': 'application/json' } : {}),
        ...(token ? { Authorization: `Bearer ${token}` } : {}),
      },
      ...(body ? { body: JSON.stringify(body) } : {}),
      signal: AbortSignal.timeout(CALL_LIMIT_MS),
    });
    const answer = parseJson(await reply.text());
    if (reply.ok) return answer;
    const code = isRecord(answer) && typeof answer.error === 'string' ? answer.error : 'unknown';
    throw new SignInError(reply.status, code);
  }

  async function login(path: string, body: object): Promise<void> {
    const session = readSession(await call(path, body));
    // Thrown before keep, so a bad answer leaves the present session as it was.
    if (!session) throw new Error('The sign-in service sent no session.');
    keep(session);
  }

  function refresh(held: Session): Promise<Session | null> {
    // Callers that arrive during a renewal share its promise, so the refresh token is sent once.
    // The finally step clears it, and the next call can try again after a failure.
    refreshing ??= call('/refresh', { refreshToken: held.refreshToken })
      .then((answer) => keep(readSession(answer)))
      .catch((error) => {
        // Only a 401 ends the session. After other failures, such as a timeout, the session stays
        // and the caller gets the error.
        if (error instanceof SignInError && error.status === 401) return keep(null);
        throw error;
      })
      .finally(() => {
        refreshing = null;
      });
    return refreshing;
  }

  async function initialize(): Promise<void> {
    if (state.get().ready) return;
    // Asked even without a stored session: if the service can't be reached this rejects, ready
    // stays false, and initialize can be called again.
    await call('/app');
    const stored = storedSession();
    if (stored) await refresh(stored);
    else state.set({ ready: true, session: null });
  }

  async function accessToken(): Promise<string | null> {
    const held = state.get().session;
    if (!held) return null;
    // With 90 seconds left the held token is used; with 45 seconds left, under the 60,000 ms
    // margin, it is renewed first.
    const fresh = held.expiresAt - Date.now() > REFRESH_BEFORE_MS ? held : await refresh(held);
    return fresh?.accessToken ?? null;
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    storedUsers: (): SignInUser[] => {
      const stored = storedSession();
      return stored ? [stored.user] : [];
    },
    start(url: string) {
      // Set ahead of everything else, since call builds its addresses from it. A later start with
      // another address changes only this once the state is ready.
      serviceUrl = url;
      if (state.get().ready) return;
      // A session still in force opens the app without the service, as on a phone.
      const stored = storedSession();
      // A session with 30 seconds left still opens the app here; the first accessToken call then
      // renews it. An expired one must be renewed before ready turns true.
      if (stored && stored.expiresAt > Date.now()) state.set({ ready: true, session: stored });
      else void initialize().catch(() => undefined);
    },
    accessToken,
    loginWithOAuth: (provider: string) => login('/oauth', { provider }),
    async sendCode(email: string): Promise<true> {
      await call('/code/send', { email });
      return true;
    },
    loginWithCode: (input: { email: string; code: string }) => login('/code/verify', input),
    async buyUsdc(purchase: CardPurchase): Promise<void> {
      await call('/card-purchases', purchase);
    },
    async sendCoins(address: string): Promise<void> {
      await call('/transfers', { address });
    },
    async logout(): Promise<void> {
      const held = state.get().session;
      if (held) {
        // The server is told first, but its failure doesn't keep the user signed in: keep(null)
        // runs either way, and also clears a stored session that was never opened.
        await call('/logout', { refreshToken: held.refreshToken }).catch(() => undefined);
      }
      keep(null);
    },
    client: {
      configured: () => state.get().ready,
      initialize,
      pingWallet: async () => true,
      reloadWallet: () => undefined,
      // Asks the server rather than the held session, and gives the id alone, without an email. An
      // error status rejects instead of giving null.
      async readUser(): Promise<SignInUser | null> {
        const token = await accessToken();
        if (!token) return null;
        const answer = await call('/me', undefined, token);
        if (!isRecord(answer) || !isRecord(answer.user)) return null;
        return typeof answer.user.id === 'string' ? { id: answer.user.id } : null;
      },
    },
  };
}

const kit = createSandboxSignIn();

export function SignInProvider({ serviceUrl, children }: SignInProviderProps) {
  useEffect(() => kit.start(serviceUrl), [serviceUrl]);
  return children;
}

export function SignInUi() {
  return null;
}

/** What comes from elsewhere, by card or from another wallet, the sandbox server then pays in. */
export const { buyUsdc, sendCoins } = kit;

export const readAccessToken = (): Promise<string | null> => kit.accessToken();

export function useSignIn(): SignInKit {
  const { ready, session } = useSyncExternalStore(kit.subscribe, kit.get);
  // The kit's functions stay the same for the life of the page, so ready and session are enough as
  // dependencies; storedUsers is read again when either changes.
  return useMemo(
    () => ({
      ready,
      user: session?.user ?? null,
      storedUsers: kit.storedUsers(),
      loginWithOAuth: kit.loginWithOAuth,
      sendCode: kit.sendCode,
      loginWithCode: kit.loginWithCode,
      logout: kit.logout,
      client: kit.client,
    }),
    [ready, session],
  );
}

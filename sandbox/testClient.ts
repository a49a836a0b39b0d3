/*
 * Gives tests a client that is already signed in. The first `call` goes out without a token and
 * fetches one; later calls carry it, as they share the same variable.
 */
import { DEMO_EMAIL } from './accounts/seed';
import { SIGN_IN_CODE } from './accounts/signIn';

export type Reply<T> = { status: number; body: T };

/** Signs in to a sandbox and calls it as the app would. */
export async function signedIn(url: string, email = DEMO_EMAIL) {
  let token = '';
  async function call<T = Record<string, unknown>>(
    method: string,
    path: string,
    { body, headers }: { body?: unknown; headers?: Record<string, string> } = {},
  ): Promise<Reply<T>> {
    // An HTTP error doesn't throw: the caller gets its status. The answer must be JSON, though,
    // even then. Headers given by the caller come last and win.
    const reply = await fetch(url + path, {
      method,
      headers: {
        ...(token && { Authorization: `Bearer ${token}` }),
        ...(body !== undefined && { 'Content-Type': 'application/json' }),
        ...headers,
      },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    return { status: reply.status, body: await reply.json() };
  }
  const { body } = await call<{ accessToken: string; user: { id: string } }>(
    'POST',
    '/sandbox-sign-in/code/verify',
    { body: { email, code: SIGN_IN_CODE } },
  );
  token = body.accessToken;
  const userId = body.user.id;
  return { call, session: body, userId, home: `/api/users/${encodeURIComponent(userId)}` };
}

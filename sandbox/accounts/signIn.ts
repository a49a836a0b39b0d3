import type { FastifyInstance } from 'fastify';
import { bodyOf, textOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { accountByEmail, accountById, createAccount, livingAccounts } from './accounts';
import { endSession, openSession, refreshSession, sessionOf } from './tokens';

/** Every e-mail gets this code: the sandbox sends no mail. */
export const SIGN_IN_CODE = '424242';

export function signInEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/sandbox-sign-in/app', () => ({ name: 'Murn' }));

  app.post('/sandbox-sign-in/code/send', (request) => {
    emailOf(bodyOf(request).email);
    return { sent: true };
  });

  app.post('/sandbox-sign-in/code/verify', (request) => {
    const { email: given, code } = bodyOf(request);
    const email = emailOf(given);
    if (code !== SIGN_IN_CODE) throw new Refusal(400, 'invalid_code');
    return openSession(
      sandbox,
      accountByEmail(sandbox, email) ?? createAccount(sandbox, { email }),
    );
  });

  app.post('/sandbox-sign-in/oauth', (request) => {
    const { provider } = bodyOf(request);
    if (provider !== 'google' && provider !== 'twitter') throw new Refusal(400, 'invalid_provider');
    const known = livingAccounts(sandbox).find((account) => account.provider === provider);
    return openSession(
      sandbox,
      known ?? createAccount(sandbox, { provider, email: `${provider}@murn.test` }),
    );
  });

  app.post('/sandbox-sign-in/refresh', (request) => {
    const session = refreshSession(sandbox, bodyOf(request).refreshToken);
    if (!session) throw new Refusal(401, 'session_ended');
    return session;
  });

  app.get('/sandbox-sign-in/me', (request) => {
    const session = sessionOf(sandbox, request.headers.authorization);
    const account = session && accountById(sandbox, session.userId);
    if (!account) throw new Refusal(401, 'session_ended');
    return { user: { id: account.userId, email: account.email, provider: account.provider } };
  });

  app.post('/sandbox-sign-in/logout', (request) => {
    const { refreshToken } = bodyOf(request);
    const bearer = sessionOf(sandbox, request.headers.authorization)?.sessionId;
    for (const [id, session] of Object.entries(sandbox.world.accounts.sessions)) {
      if (id === bearer || session.refreshToken === refreshToken) endSession(sandbox, id);
    }
    return { ended: true };
  });
}

function emailOf(given: unknown): string {
  const email = textOf(given)?.trim().toLowerCase() ?? '';
  if (!/^\S+@\S+\.\S+$/.test(email)) throw new Refusal(400, 'invalid_email');
  return email;
}

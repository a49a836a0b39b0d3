import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto';
import { isRecord, own } from '../../src/lib/record';
import type { Sandbox } from '../sandbox';
import type { Account } from './world';

// The sign-in service runs on its own clock: shifting the sandbox's clock signs nobody out.
const ACCESS_TOKEN_MS = 3_600_000;

export function openSession(sandbox: Sandbox, account: Account) {
  const sessionId = randomUUID();
  sandbox.world.accounts.sessions[sessionId] = {
    userId: account.userId,
    refreshToken: randomUUID(),
  };
  sandbox.changed();
  return sessionTokens(sandbox, sessionId, account);
}

export function refreshSession(sandbox: Sandbox, refreshToken: unknown) {
  for (const [id, session] of Object.entries(sandbox.world.accounts.sessions)) {
    const account = own(sandbox.world.accounts.byId, session.userId);
    if (session.refreshToken === refreshToken && account)
      return sessionTokens(sandbox, id, account);
  }
  return null;
}

function sessionTokens(sandbox: Sandbox, sessionId: string, account: Account) {
  const session = own(sandbox.world.accounts.sessions, sessionId);
  const expiresAt = Date.now() + ACCESS_TOKEN_MS;
  const content = [
    { alg: 'HS256', typ: 'JWT' },
    {
      sub: account.userId,
      sid: sessionId,
      iss: 'sandbox',
      iat: Math.floor(Date.now() / 1000),
      exp: Math.floor(expiresAt / 1000),
    },
  ]
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.');
  return {
    accessToken: `${content}.${signature(sandbox, content)}`,
    refreshToken: session?.refreshToken,
    expiresAt,
    user: { id: account.userId, email: account.email, provider: account.provider },
  };
}

/** The session that a bearer token belongs to, while it is valid. */
export function sessionOf(sandbox: Sandbox, authorization: string | undefined) {
  const token = /^Bearer (.+)$/.exec(authorization ?? '')?.[1] ?? '';
  const [header, payload, signed] = token.split('.');
  if (!header || !payload || !signed) return null;
  const expected = Buffer.from(signature(sandbox, `${header}.${payload}`));
  const given = Buffer.from(signed);
  if (expected.length !== given.length || !timingSafeEqual(expected, given)) return null;
  const claims: unknown = JSON.parse(Buffer.from(payload, 'base64url').toString());
  if (!isRecord(claims) || typeof claims.sid !== 'string') return null;
  const session = own(sandbox.world.accounts.sessions, claims.sid);
  if (!session || Number(claims.exp) * 1000 <= Date.now()) return null;
  return { sessionId: claims.sid, userId: session.userId };
}

export function endSession(sandbox: Sandbox, sessionId: string) {
  delete sandbox.world.accounts.sessions[sessionId];
  sandbox.changed();
}

export function endSessions(sandbox: Sandbox, userId: string) {
  for (const [id, session] of Object.entries(sandbox.world.accounts.sessions)) {
    if (session.userId === userId) endSession(sandbox, id);
  }
}

const signature = (sandbox: Sandbox, content: string) =>
  createHmac('sha256', sandbox.world.accounts.signingSecret).update(content).digest('base64url');

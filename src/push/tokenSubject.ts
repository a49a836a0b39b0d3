/*
 * Reads the identity out of a token's payload without asking any service.
 */
import { fieldsOf, parseJson } from '../lib/record';

const IDENTITY = /^did:privy:[A-Za-z0-9._:-]+$/;

const isIdentity = (value: unknown): value is string =>
  typeof value === 'string' && IDENTITY.test(value);

function readClaims(token: string): Record<string, unknown> {
  // The payload uses the URL form of base64 without padding, while atob expects the standard
  // alphabet. A length of 10 is padded to 12.
  const payload = (token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/');
  const claims = parseJson(atob(payload.padEnd(Math.ceil(payload.length / 4) * 4, '=')));
  return fieldsOf(claims);
}

/** Whom an access token speaks for; null when its claims name nobody or disagree. */
export function tokenSubject(token: string): string | null {
  const { sub, user_id, userId } = readClaims(token);
  const named = [sub, user_id, userId].filter(isIdentity);
  const subject = named[0];
  if (subject === undefined || named.some((identity) => identity !== subject)) return null;
  // A malformed sub is passed over if another claim names the subject, but a malformed user_id or
  // userId makes the result null.
  const isAcceptable = (claim: unknown) => claim === undefined || isIdentity(claim);
  return isAcceptable(user_id) && isAcceptable(userId) ? subject : null;
}

/*
 * Checks how reconnectPrivy and tokenForServer tell a session that is over from a service that
 * can't be reached. The fake client is configured, answers wallet pings and knows a user, unless a
 * test overrides one of these.
 */
import type { SignInClient } from '../platform/signInKit';
import { CONNECTION_LOST_TEXT } from '../server/failures';
import { reconnectPrivy, tokenForServer } from './signInConnection';

const failing = (fields: object) => async () => {
  throw Object.assign(new Error('refused'), fields);
};
const client = (over: Partial<SignInClient>): SignInClient => ({
  configured: () => true,
  initialize: async () => undefined,
  pingWallet: async () => true,
  reloadWallet: jest.fn(),
  readUser: async () => ({ id: 'did:privy:ana' }),
  ...over,
});

test.each([
  ['connected', {}],
  ['offline', { initialize: failing({}) }],
  ['no-session', { readUser: async () => null }],
  ['no-session', { readUser: failing({ status: 401 }) }],
  ['no-session', { readUser: failing({ code: 'missing_or_invalid_token' }) }],
  ['offline', { readUser: failing({ status: 408 }) }],
  ['offline', { readUser: failing({ status: 429 }) }],
  ['offline', { readUser: failing({ status: 500 }) }],
  ['offline', { readUser: failing({}) }],
])('%s', async (result, over) => {
  // With a user already present reconnectPrivy would answer 'connected' without calling readUser,
  // and its failures would go untested.
  const options = { hasUser: () => false, reloadWallet: false };
  expect(await reconnectPrivy(client(over), options)).toBe(result);
});

test('only a wallet that had started and fell silent is reloaded', async () => {
  const silent = client({ pingWallet: async () => false });
  const options = { hasUser: () => true, reloadWallet: true };
  // The spread copies the same reloadWallet mock, so both runs count on it: a client not
  // configured before initialize reloads nothing, a configured one with a failed ping reloads
  // once.
  await reconnectPrivy({ ...silent, configured: () => false }, options);
  expect(silent.reloadWallet).not.toHaveBeenCalled();
  await reconnectPrivy(silent, options);
  expect(silent.reloadWallet).toHaveBeenCalledTimes(1);
});

test('a token out of reach is a lost connection, unless the session is over', async () => {
  await expect(tokenForServer(failing({}))).rejects.toThrow(CONNECTION_LOST_TEXT);
  await expect(tokenForServer(failing({ status: 401 }))).rejects.toMatchObject({ status: 401 });
});

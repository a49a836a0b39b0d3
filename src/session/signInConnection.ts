import { fieldsOf } from '../lib/record';
import type { SignInClient } from '../platform/signInKit';
import { CONNECTION_LOST_TEXT } from '../server/failures';

export const WALLET_PING_MS = 2_000;

export type ConnectionResult = 'connected' | 'no-session' | 'offline';

type Options = {
  hasUser: () => boolean;
  reloadWallet: boolean;
  onWalletReload?: () => void;
};

/** Tells "there is no such session" from "the service could not be asked". */
export function isNoSessionAnswer(failure: unknown): boolean {
  const { code, status } = fieldsOf(failure);
  if (code === 'missing_or_invalid_token') return true;
  return (
    typeof status === 'number' && status >= 400 && status <= 499 && status !== 408 && status !== 429
  );
}

/** A token that can't be renewed for want of a connection is a lost connection like any other. */
export async function tokenForServer(
  readToken: () => Promise<string | null>,
): Promise<string | null> {
  try {
    return await readToken();
  } catch (failure) {
    if (isNoSessionAnswer(failure)) throw failure;
    throw new TypeError(CONNECTION_LOST_TEXT, { cause: failure });
  }
}

/** One attempt to reach the sign-in service. */
export async function reconnectPrivy(
  client: SignInClient,
  { hasUser, reloadWallet, onWalletReload }: Options,
): Promise<ConnectionResult> {
  const wasConfigured = client.configured();
  try {
    await client.initialize();
  } catch {
    return 'offline';
  }
  if (wasConfigured && reloadWallet && !(await client.pingWallet(WALLET_PING_MS))) {
    onWalletReload?.();
    client.reloadWallet();
  }
  if (hasUser()) return 'connected';
  try {
    return (await client.readUser()) ? 'connected' : 'no-session';
  } catch (error) {
    return isNoSessionAnswer(error) ? 'no-session' : 'offline';
  }
}

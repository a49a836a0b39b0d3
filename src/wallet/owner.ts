import { repeatIfLost } from '../server/readRetry';
import type { TradeTraceFields } from '../server/tradeTrace';

export type Live = () => boolean;
export const always: Live = () => true;

export type GetMe<Account extends { userId: string } = { userId: string }> = (options?: {
  beforeDispatch?: () => void;
  trace?: TradeTraceFields;
}) => Promise<Account>;

export type LastCheck = { beforeDispatch: () => void };

/**
 * Proves that the caller is still there and that the signed-in account owns the money operation.
 * Gives the check for the request that follows, which runs when its access token has been read.
 */
export function createOwnerProof(getMe: GetMe, message: string) {
  const require = (holds: boolean) => {
    if (!holds) throw new Error(message);
  };
  return async (userId: string, live: Live): Promise<LastCheck> => {
    const check = { beforeDispatch: () => require(live()) };
    check.beforeDispatch();
    const me = await repeatIfLost(() => getMe(check));
    require(live() && me?.userId === userId);
    return check;
  };
}

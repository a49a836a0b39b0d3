import type { TradeTraceFields } from '../server/tradeTrace';

export type Live = () => boolean;
export const always: Live = () => true;

export type GetMe<Account extends { userId: string } = { userId: string }> = (options?: {
  beforeDispatch?: () => void;
  trace?: TradeTraceFields;
}) => Promise<Account>;

/** Proves that the caller is still there and that the signed-in account owns the money operation. */
export function createOwnerProof(getMe: GetMe, message: string) {
  const require = (holds: boolean) => {
    if (!holds) throw new Error(message);
  };
  return async (userId: string, live: Live): Promise<void> => {
    require(live());
    const me = await getMe({ beforeDispatch: () => require(live()) });
    require(live() && me?.userId === userId);
  };
}

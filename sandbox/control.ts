import { callerAt } from './control/call';
import type {
  AccountChange,
  AccountName,
  Fault,
  OperationStep,
  ReceivedRequest,
} from './control/types';

/** Steers a running sandbox from a test, over HTTP. */
export function controlOf(url: string) {
  const call = callerAt(`${url}/sandbox`);
  return {
    /** Makes the next matching calls fail, wait or lose their connection. */
    failNext: (fault: Fault) => call('faults', fault),
    clearFaults: () => call('faults/clear'),
    /** Requests received, oldest first. `path` may hold `*`. */
    requests: (filter: { method?: string; path?: string; key?: string } = {}) =>
      call<ReceivedRequest[]>('requests', filter),
    forgetRequests: () => call('requests/forget'),
    /** Moves an operation on, or ends it. */
    advance: (step: OperationStep) => call<{ id: string }>('operations/advance', step),
    /** true: operations stay as they are until `advance`; false: they finish by themselves. */
    holdOperations: (held: boolean) => call('operations/hold', { held }),
    receiveDeposit: (account: AccountName, amountUsd: number) =>
      call<{ id: string }>('deposits', { account, amountUsd }),
    decideMarket: (conditionId: string, winningIndex: number) =>
      call('markets/decide', { conditionId, winningIndex }),
    setMinimumBuild: (minBuild: number) => call('minimum-build', { minBuild }),
    /** `refreshable`: only the access tokens end, and the sign-in kit gets new ones. */
    endSessions: (account: AccountName, refreshable = false) =>
      call('accounts/end-sessions', { account, refreshable }),
    deleteAccount: (account: AccountName) => call('accounts/delete', { account }),
    changeAccount: (account: AccountName, change: AccountChange) =>
      call('accounts/change', { account, change }),
    shiftClock: (ms: number) => call<{ now: number }>('clock/shift', { ms }),
    reset: () => call('reset'),
  };
}

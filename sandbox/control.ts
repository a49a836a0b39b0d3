import { callerAt } from './control/call';
import type {
  AccountChange,
  AccountName,
  Fault,
  HeldPosition,
  NewPerson,
  OperationStep,
  ReceivedRequest,
  RestingOrder,
} from './control/types';
import type { StripeSettings } from './funding/world';

/** Steers a running sandbox from a test, over HTTP. */
export function controlOf(url: string) {
  const call = callerAt(`${url}/sandbox`);
  return {
    /** Makes the next matching calls fail, wait or lose their connection. */
    failNext: (fault: Fault) => call('faults', fault),
    clearFaults: () => call('faults/clear'),
    /** Lets the calls go on that wait "until released", and those still to come. */
    releaseCalls: () => call('faults/release'),
    /** Requests received, oldest first. `path` may hold `*`. */
    requests: (filter: { method?: string; path?: string; key?: string } = {}) =>
      call<ReceivedRequest[]>('requests', filter),
    forgetRequests: () => call('requests/forget'),
    /** Moves an operation on, or ends it. */
    advance: (step: OperationStep) => call<{ id: string }>('operations/advance', step),
    /** true: operations stay as they are until `advance`; false: they end at once. Untold, they take their time. */
    holdOperations: (held: boolean) => call('operations/hold', { held }),
    /** Somebody past the first steps who holds nothing but cash. */
    addPerson: (person: NewPerson) => call<{ userId: string }>('accounts/add', person),
    /** Bought a while ago, with money the account no longer counts. */
    givePosition: (position: HeldPosition) => call('positions', position),
    restOrder: (order: RestingOrder) => call<{ id: string }>('resting-orders', order),
    /** Every buy on the Auto route then saves this much against the venue alone. */
    setSaving: (conditionId: string, venue: string, usd: number) =>
      call('savings', { conditionId, venue, usd }),
    receiveDeposit: (account: AccountName, amountUsd: number) =>
      call<{ id: string }>('deposits', { account, amountUsd }),
    /** What became of the coins sent to a one-time address. */
    advanceRelay: (requestId: string, to: 'pending' | 'success' | 'failure' | 'refund') =>
      call('relay/advance', { requestId, to }),
    changeStripe: (change: Partial<StripeSettings>) => call('stripe', change),
    /** What the newest card session reports until told otherwise; null: what follows from the time. */
    reportStripe: (account: AccountName, status: string | null) =>
      call('stripe/report', { account, status }),
    decideMarket: (conditionId: string, winningIndex: number) =>
      call('markets/decide', { conditionId, winningIndex }),
    setMinimumBuild: (minBuild: number) => call('minimum-build', { minBuild }),
    /** Signs somebody out everywhere. Access tokens alone end after an hour of the page's clock. */
    endSessions: (account: AccountName) => call('accounts/end-sessions', { account }),
    deleteAccount: (account: AccountName) => call('accounts/delete', { account }),
    changeAccount: (account: AccountName, change: AccountChange) =>
      call('accounts/change', { account, change }),
    shiftClock: (ms: number) => call<{ now: number }>('clock/shift', { ms }),
    setClock: (atMs: number) => call<{ now: number }>('clock/set', { atMs }),
    reset: () => call('reset'),
  };
}

import { abortError, isAbort } from '../lib/abort';
import { createListeners, safely } from '../lib/listeners';
import { keyedFlight } from '../lib/singleFlight';
import type { AggAccount } from '../money/evidence';
import { getMe } from '../server/endpoints/accounts';
import { getAggAccount } from '../server/endpoints/trading';
import type { MeAccount } from '../server/records/people';
import { serverNow } from '../server/serverClock';
import type { GetMe } from './owner';

export type TradingAccountSnapshot = {
  account: AggAccount;
  at: number;
  readAt: number;
  userId: string;
  accountRestricted: boolean | null;
  recent: boolean;
};

export type TradingAccountRead = {
  me: MeAccount;
  account: PromiseSettledResult<AggAccount>;
  readAt: number;
};

/** Names what is told, so that it is told once, whoever learns of it. */
export type MoneyEnd =
  `${'order' | 'claim' | 'withdrawal' | 'conversion' | 'cash-out' | 'deposit'}:${string}`;

type State = {
  identity: string;
  revision: number;
  released: number;
  snapshot: TradingAccountSnapshot | null;
  flight: Promise<TradingAccountRead> | null;
  movedAt: number | null;
  /** What was told to have ended. */
  ends: Set<MoneyEnd>;
};

type Setup = {
  now: () => number;
  getMe: GetMe<MeAccount>;
  getAggAccount: (options: { beforeDispatch: () => void }) => Promise<AggAccount>;
};

const REUSE_MS = 30_000;
/** Right after an end the server may still tell how things stood before it. */
const READ_ONCE_MORE_MS = 3_000;

const accountChanged = (): Error => abortError('Account changed.');

/** The signed-in user's trading account: read once for everyone who asks, reused for a short while. */
export function createTradingAccounts({ now, getMe, getAggAccount }: Setup) {
  /** Moved: money was just sent, so cash read before is wrong. Settled: that is over, so all is read anew. */
  const cashMoved = createListeners();
  const settled = createListeners();
  let readOnceMore: ReturnType<typeof setTimeout> | undefined;
  let state: State | null = null;
  const meFlight = keyedFlight<State, MeAccount>();

  const boundTo = (identity: string): State | null =>
    identity !== '' && state?.identity === identity ? state : null;

  function setTradingAccountIdentity(identity: string | null = null): void {
    if ((state?.identity ?? null) === identity) return;
    clearTimeout(readOnceMore);
    state =
      identity === null
        ? null
        : {
            identity,
            revision: 0,
            released: 0,
            snapshot: null,
            flight: null,
            movedAt: null,
            ends: new Set(),
          };
  }

  /**
   * Who is signed in at the server, asked once for all who want to know at the same time. What moves
   * money asks for itself.
   */
  const sharedMe: GetMe<MeAccount> = async (options) => {
    const own = state;
    if (!own) return getMe(options);
    options?.beforeDispatch?.();
    const beforeDispatch = () => {
      if (state !== own) throw accountChanged();
    };
    return meFlight(own, () => getMe({ beforeDispatch }));
  };

  async function read(own: State): Promise<TradingAccountRead> {
    const { revision, released } = own;
    const readAt = now();
    const beforeDispatch = () => {
      if (state !== own || own.revision !== revision) throw accountChanged();
    };
    const [me, account] = await Promise.allSettled([
      sharedMe({ beforeDispatch }),
      getAggAccount({ beforeDispatch }),
    ]);
    beforeDispatch();
    own.snapshot = null;
    if (me.status === 'rejected') throw me.reason;
    if (account.status === 'fulfilled') {
      const { userId, accountRestricted } = me.value;
      own.snapshot = {
        account: account.value,
        at: now(),
        readAt,
        userId,
        accountRestricted: typeof accountRestricted === 'boolean' ? accountRestricted : null,
        recent: own.released === released,
      };
    }
    return { me: me.value, account, readAt };
  }

  function readTradingAccount(identity: string): Promise<TradingAccountRead> {
    const own = boundTo(identity);
    if (!own) return Promise.reject(accountChanged());
    if (own.flight) return own.flight;
    const flight = read(own).finally(() => {
      if (own.flight === flight) own.flight = null;
    });
    own.flight = flight;
    return flight;
  }

  /** Rides through an invalidation that overtook the read, once. */
  async function rejoinTradingAccount(
    identity: string,
    live: () => boolean,
  ): Promise<TradingAccountRead> {
    try {
      return await readTradingAccount(identity);
    } catch (error) {
      if (!isAbort(error) || !live() || !boundTo(identity)) throw error;
      return readTradingAccount(identity);
    }
  }

  function cachedTradingAccount(identity: string, userId?: string | null): AggAccount | null {
    const snapshot = boundTo(identity)?.snapshot;
    if (!snapshot || (userId != null && userId !== snapshot.userId)) return null;
    const age = now() - snapshot.at;
    return age >= 0 && age <= REUSE_MS ? snapshot.account : null;
  }

  function latestTradingAccount(identity: string) {
    const snapshot = boundTo(identity)?.snapshot;
    return snapshot
      ? { account: snapshot.account, userId: snapshot.userId, at: snapshot.at }
      : null;
  }

  function recentTradingAccount(identity: string, maxAgeMs: number, at = now()) {
    const snapshot = boundTo(identity)?.snapshot;
    if (!snapshot?.recent || at < snapshot.readAt || at - snapshot.readAt > maxAgeMs) return null;
    const { account, userId, accountRestricted, readAt } = snapshot;
    return { account, userId, accountRestricted, readAt };
  }

  function releaseRecentTradingAccount(identity: string): void {
    const own = boundTo(identity);
    if (!own) return;
    own.released++;
    if (own.snapshot) own.snapshot.recent = false;
  }

  function invalidateTradingAccount(
    identity: string,
    options?: { cashMoved?: boolean } | null,
  ): void {
    const own = boundTo(identity);
    if (!own) return;
    own.revision++;
    own.snapshot = null;
    own.flight = null;
    if (!options?.cashMoved) return;
    own.movedAt = now();
    cashMoved.emit();
  }

  function tellSettled(own: State): void {
    invalidateTradingAccount(own.identity);
    settled.emit();
  }

  /**
   * An order, a claim, a withdrawal, a conversion, a cash-out or a deposit is over, or the server has
   * taken a claim in. Whoever learns of it says so; what may come about again has no name.
   */
  function moneySettled(end?: MoneyEnd): void {
    const own = state;
    if (!own || (end !== undefined && own.ends.has(end))) return;
    if (end !== undefined) own.ends.add(end);
    tellSettled(own);
    clearTimeout(readOnceMore);
    readOnceMore = setTimeout(() => tellSettled(own), READ_ONCE_MORE_MS);
  }

  return {
    setTradingAccountIdentity,
    sharedMe,
    readTradingAccount,
    rejoinTradingAccount,
    cachedTradingAccount,
    latestTradingAccount,
    recentTradingAccount,
    releaseRecentTradingAccount,
    invalidateTradingAccount,
    tradingCashMovedAt: (identity: string): number | null => boundTo(identity)?.movedAt ?? null,
    subscribeCashMoved: (listener: () => void) => cashMoved.add(safely(listener)),
    moneySettled,
    /** What tells of the person's money or trades is old from now on. */
    subscribeMoneySettled: (listener: () => void) => settled.add(safely(listener)),
  };
}

export type TradingAccounts = ReturnType<typeof createTradingAccounts>;
export const tradingAccounts = createTradingAccounts({
  now: serverNow,
  getMe,
  getAggAccount,
});
export const {
  setTradingAccountIdentity,
  sharedMe,
  readTradingAccount,
  rejoinTradingAccount,
  cachedTradingAccount,
  latestTradingAccount,
  recentTradingAccount,
  releaseRecentTradingAccount,
  invalidateTradingAccount,
  tradingCashMovedAt,
  subscribeCashMoved,
  moneySettled,
  subscribeMoneySettled,
} = tradingAccounts;

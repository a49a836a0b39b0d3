import { abortError, isAbort } from '../lib/abort';
import { createListeners } from '../lib/listeners';
import type { AggAccount } from '../money/evidence';
import { getMe } from '../server/endpoints/accounts';
import { getAggAccount } from '../server/endpoints/trading';
import { serverNow } from '../server/serverClock';
import type { GetMe } from './owner';

type Account = { userId: string; accountRestricted?: boolean };

export type TradingAccountSnapshot = {
  account: AggAccount;
  at: number;
  readAt: number;
  userId: string;
  accountRestricted: boolean | null;
  recent: boolean;
};

export type TradingAccountRead = {
  me: Account;
  account: PromiseSettledResult<AggAccount>;
  readAt: number;
};

type State = {
  identity: string;
  revision: number;
  released: number;
  snapshot: TradingAccountSnapshot | null;
  flight: Promise<TradingAccountRead> | null;
  movedAt: number | null;
};

type Setup = {
  now: () => number;
  getMe: GetMe<Account>;
  getAggAccount: (options: { beforeDispatch: () => void }) => Promise<AggAccount>;
};

const REUSE_MS = 30_000;

const accountChanged = (): Error => abortError('Account changed.');

/** The signed-in user's trading account: read once for everyone who asks, reused for a short while. */
export function createTradingAccounts({ now, getMe, getAggAccount }: Setup) {
  const cashMoved = createListeners();
  let state: State | null = null;

  const boundTo = (identity: string): State | null =>
    identity !== '' && state?.identity === identity ? state : null;

  function setTradingAccountIdentity(identity: string | null): void {
    if ((state?.identity ?? null) === identity) return;
    state =
      identity === null
        ? null
        : { identity, revision: 0, released: 0, snapshot: null, flight: null, movedAt: null };
  }

  async function read(own: State): Promise<TradingAccountRead> {
    const { revision, released } = own;
    const readAt = now();
    const beforeDispatch = () => {
      if (state !== own || own.revision !== revision) throw accountChanged();
    };
    const [me, account] = await Promise.allSettled([
      getMe({ beforeDispatch }),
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

  function cachedTradingAccount(identity: string, userId?: string): AggAccount | null {
    const snapshot = boundTo(identity)?.snapshot;
    if (!snapshot || (userId !== undefined && userId !== snapshot.userId)) return null;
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
    { cashMoved: moved = false }: { cashMoved?: boolean } = {},
  ): void {
    const own = boundTo(identity);
    if (!own) return;
    own.revision++;
    own.snapshot = null;
    own.flight = null;
    if (!moved) return;
    own.movedAt = now();
    cashMoved.emit();
  }

  return {
    setTradingAccountIdentity,
    readTradingAccount,
    rejoinTradingAccount,
    cachedTradingAccount,
    latestTradingAccount,
    recentTradingAccount,
    releaseRecentTradingAccount,
    invalidateTradingAccount,
    tradingCashMovedAt: (identity: string): number | null => boundTo(identity)?.movedAt ?? null,
    subscribeCashMoved: (listener: () => void) =>
      cashMoved.add(() => {
        try {
          listener();
        } catch {
          // One reader's fault must not keep the others from hearing that cash moved.
        }
      }),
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
  readTradingAccount,
  rejoinTradingAccount,
  cachedTradingAccount,
  latestTradingAccount,
  recentTradingAccount,
  releaseRecentTradingAccount,
  invalidateTradingAccount,
  tradingCashMovedAt,
  subscribeCashMoved,
} = tradingAccounts;

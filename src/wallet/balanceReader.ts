/*
 * Reads a person's balance with its requests overlapping. The route of an earlier read supplies a
 * user id and a funding authority, so the balance and account requests can start before getMe has
 * answered. That answer is then compared with the guess, and on a mismatch the read starts over.
 * After its waits the code asks live(), so that a read no longer wanted gives null or aborts.
 */
import { abortError, isAbort, sleep } from '../lib/abort';
import { isRecord } from '../lib/record';
import { type AggAccount, staleOnlyManagedCash } from '../money/evidence';
import type { BalanceRecord, getBalance as GetBalance } from './balance';
import type { LastKnownBalances } from './lastKnownBalance';
import type { GetMe, Live } from './owner';
import type { TradingAccounts } from './tradingAccount';

type Route = { identity: string; userId: string; fundingAuthority: string };

export type BalanceReaderSetup = {
  getMe: GetMe;
  getBalance: typeof GetBalance;
  accounts: TradingAccounts;
  lastKnown: LastKnownBalances;
};

/**
 * The waits before the second and third read of stale cash, so at most three reads and three
 * seconds of pauses.
 */
const STALE_CASH_PAUSES_MS = [1_000, 2_000];

/** Reads a balance along the way that the last read took, so that its requests run side by side. */
export function createBalanceReader({
  getMe,
  getBalance,
  accounts,
  lastKnown,
}: BalanceReaderSetup) {
  let remembered: Route | null = null;

  function routeOf(identity: string): Route | null {
    if (remembered?.identity === identity) return remembered;
    const last = lastKnown.lastKnownBalance(identity);
    return last && { identity, userId: last.murnUserId, fundingAuthority: last.fundingAuthority };
  }

  async function sharedAccount(identity: string, userId: string, live: Live): Promise<AggAccount> {
    const { me, account } = await accounts.rejoinTradingAccount(identity, live);
    if (me.userId !== userId) throw ownerMismatch();
    if (account.status === 'rejected') throw account.reason;
    return account.value;
  }

  async function settledAccount(
    first: Promise<AggAccount>,
    readAgain: () => Promise<AggAccount>,
    live: Live,
  ): Promise<AggAccount> {
    let account = await first;
    for (const pause of STALE_CASH_PAUSES_MS) {
      if (!live() || !staleOnlyManagedCash(account.managedFunds)) break;
      await sleep(pause);
      if (!live()) throw abortError();
      try {
        account = await readAgain();
      } catch (error) {
        // A reread that fails in passing leaves the stale account standing. An abort, another
        // owner, a 401 or a 403 ends the read.
        if (isFinal(error)) throw error;
      }
    }
    return account;
  }

  async function readBalance(
    identity: string,
    live: Live,
    onAccountRead: (userId: string) => void,
  ): Promise<{ userId: string; record: BalanceRecord } | null> {
    let route = routeOf(identity);
    const me = getMe();
    const answered = me.then(
      (answer) => {
        const last = lastKnown.lastKnownBalance(identity);
        if (live() && last && last.murnUserId !== answer.userId) {
          lastKnown.discardLastKnownBalance(identity);
        }
      },
      () => {},
    );
    if (!route) {
      // Whichever comes first will do, the restored balance or the answer. A failed getMe is
      // swallowed in answered and surfaces where me itself is awaited.
      await Promise.race([lastKnown.lastKnownBalanceRestored(identity), answered]);
      route = routeOf(identity);
    }
    const userId = route?.userId ?? (await me).userId;
    if (!live()) return null;

    route ??= routeOf(identity);
    const readAccount = () => sharedAccount(identity, userId, live);
    // Started early only if the route names this user and agg; for legacy money the account would
    // be fetched for nothing.
    const ahead =
      route?.userId === userId && route.fundingAuthority === 'agg' ? readAccount() : null;
    // Keeps a failure from being reported as unhandled if the read ends before anyone awaits it.
    // Whoever awaits ahead still gets the error.
    ahead?.catch(() => {});
    const balance = getBalance(userId, {
      readAccount: async () => {
        if ((await me).userId !== userId) throw ownerMismatch();
        if (!live()) throw abortError();
        onAccountRead(userId);
        return settledAccount(ahead ?? readAccount(), readAccount, live);
      },
    });
    balance.catch(() => {});

    const answer = await me;
    if (!live()) return null;
    if (answer.userId !== userId) {
      remembered = null;
      lastKnown.discardLastKnownBalance(identity);
      // The wrong route is gone from memory and from the last known balances by now, so the new
      // read can't repeat the same guess.
      return readBalance(identity, live, onAccountRead);
    }
    const record = await balance;
    if (!live()) return null;
    remembered = { identity, userId, fundingAuthority: record.fundingAuthority };
    return { userId, record };
  }

  return {
    readBalance,
    forgetOthers(identity: string | null): void {
      if (remembered?.identity !== identity) remembered = null;
    },
  };
}

const ownerMismatch = (): Error =>
  Object.assign(new Error('Balance account did not match. Refresh your account.'), {
    name: 'BalanceOwnerMismatch',
  });

function isFinal(error: unknown): boolean {
  if (isAbort(error)) return true;
  return (
    isRecord(error) &&
    (error.name === 'BalanceOwnerMismatch' || error.status === 401 || error.status === 403)
  );
}

/*
 * Holds what one focused screen knows of the trading account in a record that `publish` replaces
 * and announces. `focus` starts it from cached or recent data, begins a read and sets a timer that
 * keeps it fresh; `blur` must follow, since it stops the timer and drops the record. Reads and
 * actions overlap, so each checks after an await that it is still the current one before it
 * publishes. Actions claim the screen through `begin`, which retires a running read and keeps new
 * ones out until they end.
 */
import { abortError } from '../lib/abort';
import { createListeners } from '../lib/listeners';
import {
  ACCOUNT_RESTRICTED_MESSAGE,
  type AggAccount,
  accountEvidenceExpiresAt,
  displayCash,
  executionReady,
  isAccountRestriction,
  isStaleCash,
} from '../money/evidence';
import type { PendingTrade } from '../money/pendingTrade';
import { hintLeft, readRetryDelay } from '../server/readRetry';
import type { RequestOptions } from '../server/request';
import { aggBalanceResponse } from '../wallet/balance';
import type { LastKnownBalances } from '../wallet/lastKnownBalance';
import type { OpenMoneyReason } from '../wallet/openMoney';
import type { GetMe } from '../wallet/owner';
import { rememberBalance } from '../wallet/rememberBalance';
import type { TradingAccounts } from '../wallet/tradingAccount';
import { quoteReason } from './quoteReason';
import { type TradingMemory, wasReadyUntilExpiry } from './tradingFigures';
import { freshRecord, type HeldCash, type TradingRecord, type TradingScope } from './tradingRecord';

/**
 * Both the pace of `keepFresh` and the least time between the start of one read and a `recheck`.
 */
const TICK_MS = 5_000;
const RENEW_AFTER_MS = 60_000;
const RENEW_EARLY_AFTER_MS = 30_000;
const EXPIRES_SOON_MS = 10_000;
const STALE_AFTER_MS = 15_000;
/**
 * Must not exceed `SHOW_WITHIN_MS`, because older snapshots aren't even asked for. Between the two
 * limits a snapshot is only shown while a new read runs.
 */
const ADOPT_WITHIN_MS = 15_000;
const SHOW_WITHIN_MS = 20_000;

/** After a read that failed: the screen can be used, and knows of no account. */
const UNREAD = {
  account: null,
  displayAccount: null,
  readAt: null,
  loading: false,
  usable: true,
} satisfies Partial<TradingRecord>;

type Snapshot = NonNullable<ReturnType<TradingAccounts['recentTradingAccount']>>;

type Setup = {
  now: () => number;
  getMe: GetMe<{ userId: string; accountRestricted?: boolean }>;
  getAggAccount: (options?: RequestOptions) => Promise<AggAccount>;
  /**
   * Null means that no account came back, and `refreshFunds` then reads it separately.
   */
  refreshAggFunding: (userId: string, options: RequestOptions) => Promise<AggAccount | null>;
  verifyAggFunding: () => Promise<AggAccount>;
  readPendingTrade: (userId: string) => Promise<PendingTrade | null>;
  readOpenMoney: (identity: string, reason: OpenMoneyReason) => Promise<void>;
  accounts: TradingAccounts;
  lastKnown: LastKnownBalances;
};

export const readFailure = (failure: unknown, fallback: string): string =>
  quoteReason(failure, fallback) ?? fallback;

/**
 * Unknown stays apart from false: it leaves the earlier answer in the record and gives the account
 * no `readAt`.
 */
const restrictionOf = (me: { accountRestricted?: boolean }): boolean | null =>
  typeof me.accountRestricted === 'boolean' ? me.accountRestricted : null;

/** One focused trade screen's knowledge of the trading account, for one signed-in user. */
export function createTradingScreen(
  identity: string | null,
  { now, accounts, lastKnown, ...calls }: Setup,
  recentAccount = false,
) {
  const changed = createListeners();
  let record: TradingRecord | null = null;
  /** Grows with every read and action, and makes those before it stale. */
  let request = 0;
  /** Grows with every focus and action: controls drawn before it start nothing. */
  let turn = 0;
  // The token of the running action. It is compared by identity, so an action that was replaced
  // can't release its successor.
  let busy: object | null = null;
  let refreshing: AbortController | null = null;
  // The number of the read under way. Whatever retires that read must clear this too, because a
  // stale read returns without touching it.
  let reading: number | null = null;
  // When the last read began, not when it ended, so a slow read already counts as recent.
  let checkedAt: number | null = null;
  /** When an account that could not be read is asked for again. */
  let retryAt: number | null = null;
  let failures = 0;
  let seen: AggAccount | null = null;
  // Neither `focus` nor `blur` clears this directly, so cash seen in one focus can bridge the
  // start of the next.
  let held: HeldCash | null = null;
  let tick: ReturnType<typeof setInterval> | undefined;
  let expiry: ReturnType<typeof setTimeout> | undefined;

  // With nothing read yet, the infinite age passes every limit.
  const age = () => (checkedAt === null ? Number.POSITIVE_INFINITY : now() - checkedAt);
  const shownAccount = () => record?.account ?? record?.displayAccount ?? null;

  // The record is replaced first because the next two steps read it, and listeners come last so
  // that they find `held` up to date. An empty change still tells them to judge again.
  function publish(change: Partial<TradingRecord>): void {
    if (!record) return;
    record = { ...record, ...change };
    holdCash();
    watchExpiry();
    changed.emit();
  }

  function holdCash(): void {
    const account = shownAccount();
    if (account === seen) return;
    seen = account;
    // New cash replaces the held cash. An account whose cash is merely stale keeps it, one with no
    // cash drops it, and having no account keeps it while loading.
    const cash = displayCash(account, now());
    if (cash) held = { cash, at: now() };
    else if (account ? !isStaleCash(account) : !record?.loading) held = null;
  }

  /** Readiness is judged again the moment that its evidence runs out. */
  function watchExpiry(): void {
    clearTimeout(expiry);
    const account = shownAccount();
    const expiresAt = accountEvidenceExpiresAt(account);
    // Ends the cycle of timer and publish. With evidence up to 1 000 the timer fires at 1 001,
    // publishes, and comes back here to find 1 000 < 1 001.
    if (expiresAt === null || expiresAt < now()) return;
    expiry = setTimeout(
      () => {
        // Judged as of the expiry, since by now it would fail for everyone: only an account that
        // was ready until then is read again. This goes before the publish so that listeners
        // already find the read under way.
        if (executionReady(account, expiresAt)) recheck();
        publish({});
      },
      expiresAt - now() + 1,
    );
  }

  function remember(user: string, userId: string, account: AggAccount): void {
    const stored = lastKnown.lastKnownBalance(user);
    // The balance is stored under the sign-in identity but carries a user id. If that differs, it
    // belongs to someone else and must go.
    const foreign = stored !== null && stored.murnUserId !== userId;
    if (account.authority !== 'agg') {
      if (foreign || stored?.fundingAuthority === 'agg') lastKnown.discardLastKnownBalance(user);
      return;
    }
    if (foreign) lastKnown.discardLastKnownBalance(user);
    rememberBalance(lastKnown, user, userId, aggBalanceResponse(userId, account), now());
  }

  // A failed read becomes `readable: false`, because taking it for "no saved trade" could let a
  // second order out.
  const savedTradeOf = (userId: string) =>
    calls.readPendingTrade(userId).then(
      (pending) => ({ readable: true, pending }),
      () => ({ readable: false, pending: null }),
    );

  function planRetry(failure: unknown): void {
    failures += 1;
    const delay = readRetryDelay(failure, failures);
    // Without a delay no retry is planned, and `keepFresh` goes by age again.
    retryAt = delay === null ? null : now() + delay;
  }

  async function load(fallback: string | null = null): Promise<void> {
    if (!record || identity === null || busy) return;
    // Overtakes a read still under way, whose answer is then ignored.
    const own = ++request;
    reading = own;
    checkedAt = now();
    retryAt = null;
    const live = () => request === own;
    try {
      const { me, account, readAt } = await accounts.rejoinTradingAccount(identity, live);
      if (!live()) return;
      const { readable, pending } = await savedTradeOf(me.userId);
      if (!live()) return;
      // Only after the check above, as a newer read may own this by now, and before the publish,
      // so that `rechecking` is already false for listeners.
      reading = null;
      // The user can be known although the account failed. User id and saved trade are then
      // published all the same, with a null account.
      const read = account.status === 'fulfilled' ? account.value : null;
      if (account.status === 'rejected') planRetry(account.reason);
      else failures = 0;
      const restricted = restrictionOf(me);
      publish({
        userId: me.userId,
        ...(restricted === null ? null : { accountRestricted: restricted }),
        account: read,
        displayAccount: read,
        pending,
        loading: false,
        usable: true,
        readAt: read && restricted !== null ? readAt : null,
        error: !readable
          ? 'Your saved trade could not be checked. Try again before placing another.'
          : account.status === 'rejected'
            ? readFailure(
                account.reason,
                'Trading is temporarily unavailable. Your balance is still available in Profile.',
              )
            : fallback,
      });
      if (read) remember(identity, me.userId, read);
    } catch (failure) {
      if (!live()) return;
      reading = null;
      planRetry(failure);
      // User id and pending trade aren't part of `UNREAD`, so those already known stay.
      publish({
        ...UNREAD,
        error: 'Your trading account could not be loaded. Please try again.',
      });
    }
  }

  const refresh = () => void load();

  function recheck(): void {
    // The age limit keeps an account that comes back with evidence about to end from being read
    // over and over.
    if (reading === null && age() >= TICK_MS) refresh();
  }

  /** A read made moments ago stands in for one of this screen's own. */
  async function adopt(snapshot: Snapshot, settled: boolean): Promise<void> {
    // Adoption takes no number of its own, so it can run beside a read. It gives way to any later
    // read or action.
    const own = request;
    const { readable, pending } = await savedTradeOf(snapshot.userId);
    // `usable` means that the full read finished first, and its newer answer must not be
    // overwritten.
    if (!record || record.usable || request !== own) return;
    if (!readable) {
      // Nothing else is running in this case, so an ordinary read takes over. Otherwise one is
      // already on its way.
      if (settled) refresh();
      return;
    }
    const { account, userId, accountRestricted, readAt } = snapshot;
    publish({
      account,
      displayAccount: account,
      userId,
      accountRestricted,
      readAt,
      pending,
      usable: true,
      ...(settled ? { loading: false } : null),
    });
  }

  function firstRead(user: string): void {
    const snapshot = recentAccount ? accounts.recentTradingAccount(user, SHOW_WITHIN_MS) : null;
    const adoptable =
      snapshot && snapshot.accountRestricted !== null && executionReady(snapshot.account, now());
    if (adoptable && now() - snapshot.readAt <= ADOPT_WITHIN_MS) {
      // Counts from the snapshot's own time: one adopted at 10 s old is due for renewal 50 s after
      // the focus, not 60.
      checkedAt = snapshot.readAt;
      void adopt(snapshot, true);
      return;
    }
    // The read has to start first. It raises `request`, and an adoption begun earlier would be
    // stale at once.
    refresh();
    if (adoptable) void adopt(snapshot, false);
  }

  function keepFresh(): void {
    const expiresAt = accountEvidenceExpiresAt(shownAccount());
    // Evidence that ends 40 s after the read is renewed at 30 s. If it ends sooner, this path
    // still waits for 30 s of age.
    const endsSoon = expiresAt !== null && now() >= expiresAt - EXPIRES_SOON_MS;
    // A planned retry replaces the age rules until it is due.
    if (retryAt !== null) {
      if (hintLeft(retryAt, now()) === 0) refresh();
      return;
    }
    if (age() >= RENEW_AFTER_MS || (endsSoon && age() >= RENEW_EARLY_AFTER_MS)) refresh();
  }

  function focus(): void {
    turn++;
    request++;
    busy = null;
    checkedAt = null;
    retryAt = null;
    failures = 0;
    // Set directly, because `publish` ignores changes while there is no record.
    record = freshRecord;
    publish({
      displayAccount: identity === null ? null : accounts.cachedTradingAccount(identity),
      loading: identity !== null,
    });
    if (identity === null) return;
    void calls.readOpenMoney(identity, 'focus');
    firstRead(identity);
    tick = setInterval(keepFresh, TICK_MS);
  }

  function blur(): void {
    clearInterval(tick);
    clearTimeout(expiry);
    refreshing?.abort();
    refreshing = null;
    busy = null;
    reading = null;
    // Makes reads stale, as clearing `busy` does for actions. `turn` can stay, since nothing
    // starts without a record and the next focus raises it.
    request++;
    record = null;
    if (recentAccount && identity !== null) accounts.releaseRecentTradingAccount(identity);
    changed.emit();
  }

  function begin(): ReturnType<TradingScope['begin']> {
    const token = {};
    busy = token;
    turn++;
    // Retires a read that began before the action, so that it can't overwrite what the action
    // publishes.
    request++;
    reading = null;
    return {
      live: () => busy === token,
      end: () => {
        if (busy === token) busy = null;
      },
    };
  }

  /** Only controls of the latest view start something, and one at a time. */
  const startable = (seenTurn: number) =>
    record?.userId && identity !== null && seenTurn === turn && !busy
      ? { user: identity, userId: record.userId }
      : null;

  const accountRead = (
    account: AggAccount,
    me: { accountRestricted?: boolean },
    startedAt: number,
  ): Partial<TradingRecord> => {
    const restricted = restrictionOf(me);
    return {
      account,
      displayAccount: account,
      ...(restricted === null ? null : { accountRestricted: restricted }),
      readAt: restricted === null ? null : startedAt,
    };
  };

  /** While it isn't known whose funds they are, there is only the account to read. */
  async function readOwner(): Promise<boolean> {
    // Loading is published first, so a second press finds it set and starts nothing.
    publish({ loading: true, error: null });
    await load();
    return Boolean(record?.account);
  }

  async function refreshFunds(seenTurn: number): Promise<boolean> {
    if (record && !record.userId && !record.loading && seenTurn === turn) return readOwner();
    const owner = startable(seenTurn);
    if (!owner) return false;
    const { user, userId } = owner;
    const { live, end } = begin();
    const abort = new AbortController();
    const startedAt = now();
    refreshing = abort;
    checkedAt = startedAt;
    accounts.invalidateTradingAccount(user);
    // `displayAccount` is left alone, so there is still a figure to show while `account` is empty.
    publish({ loading: true, usable: false, account: null, readAt: null, error: null });
    try {
      const me = await calls.getMe();
      if (!live()) return false;
      if (me.userId !== userId) throw new Error('Account changed.');
      // Lets the funding call stop before it sends anything for a screen that was left.
      const beforeDispatch = () => {
        if (!live()) throw abortError();
      };
      const managed = await calls.refreshAggFunding(userId, {
        signal: abort.signal,
        beforeDispatch,
      });
      if (!live()) return false;
      const account = managed ?? (await calls.getAggAccount());
      if (!live()) return false;
      publish({ ...accountRead(account, me, startedAt), loading: false, usable: true });
      remember(user, userId, account);
      return true;
    } catch (failure) {
      if (!live()) return false;
      publish({
        ...UNREAD,
        error: readFailure(failure, 'Trading funds could not be refreshed. Please try again.'),
      });
      return false;
    } finally {
      // A later refresh may have put its own controller here, which must stay abortable.
      if (refreshing === abort) refreshing = null;
      end();
    }
  }

  async function verify(seenTurn: number): Promise<void> {
    const owner = startable(seenTurn);
    if (!owner || !canVerify(record)) return;
    const { live, end } = begin();
    const startedAt = now();
    checkedAt = startedAt;
    // The account stays in place, but without `readAt` it no longer counts as a dated read.
    publish({ verifying: true, readAt: null, error: null });
    accounts.invalidateTradingAccount(owner.user);
    try {
      const me = await calls.getMe();
      if (!live() || me.userId !== owner.userId) return;
      const account = await calls.verifyAggFunding();
      if (!live()) return;
      publish(accountRead(account, me, startedAt));
      remember(owner.user, owner.userId, account);
    } catch (failure) {
      if (!live()) return;
      const fallback = 'Trading activation is unavailable. Please try again.';
      publish({ error: readFailure(failure, fallback) });
    } finally {
      // Has to come before `end`, after which `live` is false and the flag would stay set.
      if (live()) publish({ verifying: false });
      end();
    }
  }

  return {
    subscribe: changed.add,
    record: () => record,
    turn: () => turn,
    focus,
    blur,
    refresh,
    refreshIfStale: () => {
      if (age() > STALE_AFTER_MS) refresh();
    },
    recheck,
    /** What was said of a trade stays with it. */
    moneySettled: () => void load(record?.account ? record.error : null),
    connectionBack: () => {
      if (record && !record.loading && !record.account) refresh();
    },
    refreshFunds,
    verify,
    onRestriction(code: string | null): void {
      if (!code || !isAccountRestriction(code) || identity === null) return;
      // Shown without waiting for the read. If that read can't tell about a restriction, this one
      // remains.
      publish({ accountRestricted: true, readAt: null, error: ACCOUNT_RESTRICTED_MESSAGE });
      accounts.invalidateTradingAccount(identity);
      refresh();
    },
    /** Runs a trade attempt, unless none may start now. */
    act<T>(seenTurn: number, run: (scope: TradingScope, userId: string) => T): T | null {
      // `act` claims nothing itself. `run` must call `begin` before its first await, or a second
      // press would get through.
      const owner = startable(seenTurn);
      if (!owner) return null;
      const scope: TradingScope = {
        identity: owner.user,
        // An attempt can outlive the focus. It then reads an empty record, and what it publishes
        // is ignored.
        record: () => record ?? freshRecord,
        publish,
        begin,
        // Does nothing while an action is running, so an attempt has to call `end` before it
        // reloads.
        reload: (fallback) => void load(fallback),
      };
      return run(scope, owner.userId);
    },
    // True only when expiry alone made the account unready and a read is under way that may
    // restore it.
    rechecking: () => reading !== null && wasReadyUntilExpiry(record?.account ?? null, now()),
    memory: (): Omit<TradingMemory, 'earlier'> => ({
      held,
      movedAt: identity === null ? null : accounts.tradingCashMovedAt(identity),
    }),
  };
}

/**
 * Without a record or an account the reason is undefined and matches neither.
 */
export const canVerify = (record: TradingRecord | null): boolean =>
  ['FUNDING_ACTIVATION_REQUIRED', 'AGG_FUNDING_UNVERIFIED'].some(
    (reason) => reason === record?.account?.reason,
  );

/*
 * Keeps the balance shown on each screen up to date and works out the figures to display. Focus, a
 * return to the app, settled money or a manual refresh start a read, whose result goes through
 * succeed or fail to publish, and figures then combines what was published with an earlier balance
 * still held. A verification asks for the funds to be refreshed, takes the place of any running
 * read and keeps new ones from starting. The counters visit, request and absences decide whether
 * an answer that comes late may still be used. Screens made from one setup share the reader, the
 * stores and the verification budget.
 */
import { abortError, isAbort, sleep } from '../lib/abort';
import { createListeners } from '../lib/listeners';
import { fieldsOf } from '../lib/record';
import { isStaleCash, spendableAvailableUsd, usdOrNull } from '../money/evidence';
import { classifyApiFailure } from '../server/failures';
import { hintLeft, readRetryDelay, retryHint } from '../server/readRetry';
import { aggBalanceResponse, type BalanceRecord, balanceDisplayView } from './balance';
import { type BalanceReaderSetup, createBalanceReader } from './balanceReader';
import { lastKnownLabel } from './lastKnownBalance';
import { rememberBalance } from './rememberBalance';

type Dated = { asOf: number; label: string };

export type AccountBalance = {
  totalUsd: number | null;
  availableUsd: number | null;
  source: 'legacy' | 'agg' | null;
  authority: string;
  historicalPositionedUsd: number | null;
  /**
   * Filled only when totalUsd is null, and only with a figure dated after the last money movement.
   */
  lastKnown: (Dated & { totalUsd: number }) | null;
  aged: Dated | null;
  loading: boolean;
  error: string | null;
  refresh: (force?: boolean) => Promise<void>;
  refreshFunds: () => Promise<void>;
  pullRefresh: () => Promise<void>;
};

/**
 * Null in place of this means that nothing has been published since the screen was made or left,
 * which figuresOf treats as loading for a signed-in user.
 */
type Published = {
  record: BalanceRecord | null;
  loading: boolean;
  error: string | null;
  lastKnownOnError: boolean;
};
/**
 * Here at is when the answer arrived by this device's clock, not the asOf of the figures in it.
 */
type Received = { record: BalanceRecord; at: number };
type Verification = { abort: AbortController; background: boolean; done: Promise<void> };

type Setup = BalanceReaderSetup & { now: () => number; isAppActive: () => boolean };

const RECENT_MS = 30_000;
const AGED_MS = 120_000;
const RETRY_MS = 1_000;
const REFUSED_MS = 10_000;
/**
 * Holds back only the background verification after a pull; refreshFunds doesn't ask mayVerify.
 */
const VERIFY_GAP_MS = 20_000;
const VERIFY_HOLD_MS = 60_000;

/** How long a failure lasts that is known to pass soon; null for any other. */
export function recoveryDelay(error: unknown): number | null {
  const { kind, status, code, retryAfterMs } = classifyApiFailure(error);
  const passesSoon =
    kind !== 'other' ||
    status === 502 ||
    status === 504 ||
    (status === 0 && code === 'REQUEST_TIMEOUT') ||
    fieldsOf(error).name === 'TypeError';
  // A wait named by the server wins, even one of zero. A 504 without one gives 1,000 ms, while a
  // status 500 of kind 'other' gives null unless the error is a TypeError, which is how fetch
  // reports a network failure.
  return passesSoon ? (retryAfterMs ?? RETRY_MS) : null;
}

/** What else of the server's failures may pass tells nothing of the money either. */
function retryDelay(error: unknown): number | null {
  // Whether the session is over is still being found out, and then the figures go with it.
  if (fieldsOf(error).status === 401) return REFUSED_MS;
  const mayPass = readRetryDelay(error, 1) !== null;
  // A hint can lengthen this wait but not bring it below a second: 400 becomes 1,000 and 5,000
  // stays.
  return recoveryDelay(error) ?? (mayPass ? Math.max(RETRY_MS, retryHint(error)) : null);
}

export function createBalanceScreens(setup: Setup) {
  const { now, accounts, lastKnown, getMe, getBalance } = setup;
  const reader = createBalanceReader(setup);
  // Minus infinity makes the time since the last verification infinite, so the first one is not
  // held back by the gap.
  let budget = { identity: '', lastAt: Number.NEGATIVE_INFINITY, holdUntil: 0 };

  /** When money was last sent: what was read before that is wrong. */
  const movedAtOf = (identity: string | null): number =>
    (identity === null ? null : accounts.tradingCashMovedAt(identity)) ?? Number.NEGATIVE_INFINITY;

  // Only one user's budget is kept. Another identity replaces it, and coming back to the first
  // starts afresh.
  function budgetOf(identity: string) {
    if (budget.identity !== identity) {
      budget = { identity, lastAt: Number.NEGATIVE_INFINITY, holdUntil: 0 };
    }
    return budget;
  }

  function mayVerify(identity: string): boolean {
    const { lastAt, holdUntil } = budgetOf(identity);
    const since = now() - lastAt;
    // With lastAt at 100,000, a check at 115,000 is refused and one at 120,000 passes the gap. If
    // the clock was set back to 90,000, the difference is negative and the gap is ignored, so that
    // it can't block for long.
    return !(since >= 0 && since < VERIFY_GAP_MS) && hintLeft(holdUntil, now()) === 0;
  }

  /** The balance as one screen shows it, for one signed-in user. */
  function createBalanceScreen(identity: string | null) {
    const changed = createListeners();
    let published: Published | null = null;
    let active = false;
    let inForeground = setup.isAppActive();
    /** Grows with every focus and blur: actions drawn before it start nothing. */
    let visit = 0;
    /** Grows with every read and verification, and makes those before it stale. */
    let request = 0;
    /** Grows each time the app leaves the front, and makes the reads before it stale. */
    let absences = 0;
    /** What `absences` was when a read began that hasn't ended. */
    let pendingSince: number | null = null;
    let reading: { absences: number; request: number; done: Promise<void> } | null = null;
    let verification: Verification | null = null;
    let retryTimer: ReturnType<typeof setTimeout> | undefined;
    // Set by fail to the time before which read sends nothing; zero means there is no wait.
    let retryAt = 0;
    let failed = false;
    // The latest success. A failure clears it but a blur does not, so a quick return can show it
    // while loading.
    let display: Received | null = null;
    // The last agg balance that had a total. It outlives later records whose cash is stale, so
    // that figuresOf can fall back on it.
    let held: Received | null = null;

    function publish(next: Published | null): void {
      published = next;
      changed.emit();
    }

    const isRecent = (): boolean => {
      // Without a balance, NaN makes the comparisons below false. One received at 10,000 is recent
      // up to 40,000 inclusive, unless money moved at or after 10,000.
      const at = display?.at ?? Number.NaN;
      const age = now() - at;
      return age >= 0 && age <= RECENT_MS && at > movedAtOf(identity);
    };

    const publishLoading = () =>
      publish({
        record: isRecent() && display ? display.record : null,
        loading: true,
        error: null,
        lastKnownOnError: false,
      });

    function succeed(user: string, userId: string, record: BalanceRecord): void {
      const at = now();
      display = { record, at };
      failed = false;
      pendingSince = null;
      retryAt = 0;
      if (record.source === 'agg' && balanceDisplayView(record, at).totalUsd !== null) {
        // A record with stale cash and no total leaves the held balance alone; any other record
        // that doesn't qualify here clears it.
        held = display;
      } else if (!isStaleCash(record)) held = null;
      publish({ record, loading: false, error: null, lastKnownOnError: false });
      rememberBalance(lastKnown, user, userId, record, at);
    }

    function fail(user: string, text: string, error: unknown): number | null {
      const delay = retryDelay(error);
      // Decided before anything is discarded: the remembered figure survives only a failure that
      // may pass.
      const lastKnownOnError = delay !== null && lastKnown.lastKnownBalance(user) !== null;
      retryAt = delay === null ? 0 : now() + delay;
      display = null;
      held = null;
      failed = true;
      pendingSince = null;
      if (!lastKnownOnError) lastKnown.discardLastKnownBalance(user);
      publish({ record: null, loading: false, error: text, lastKnownOnError });
      return delay;
    }

    function later(delay: number, work: () => void): void {
      // All retries share this one timer, so a new one replaces the one before.
      clearTimeout(retryTimer);
      retryTimer = setTimeout(work, delay);
    }

    /** While a quiet read runs, the figure stands. */
    async function read(mayRetry: boolean, quiet = false): Promise<void> {
      clearTimeout(retryTimer);
      // A running verification brings its own figures, and a read started now would raise request
      // and make it stale.
      if (!active || !setup.isAppActive() || identity === null || verification) return;
      // A second caller joins the running read, whose own mayRetry and quiet settings stay in
      // force. After a blur or an absence the counters differ and a new read starts.
      if (reading?.absences === absences && reading.request === request) return reading.done;
      const wait = hintLeft(retryAt, now());
      if (wait > 0) {
        // The promise returned here doesn't wait for the postponed read. The timer goes through
        // read again, so every condition is checked anew.
        later(wait, () => void read(mayRetry, quiet));
        return;
      }
      request++;
      pendingSince = absences;
      const own = { absences, request, done: Promise.resolve() };
      const live = () =>
        setup.isAppActive() && own.absences === absences && own.request === request;
      // Set before anything is published, so a listener that calls read joins this one instead of
      // starting another.
      reading = own;
      if (!quiet) publishLoading();
      own.done = readOnce(identity, live, mayRetry).finally(() => {
        // A newer read may have taken the place by now and must not be cleared.
        if (reading === own) reading = null;
      });
      return own.done;
    }

    async function readOnce(user: string, live: () => boolean, mayRetry: boolean): Promise<void> {
      try {
        const result = await reader.readBalance(user, live, (userId) => showCached(user, userId));
        if (result && live()) succeed(user, result.userId, result.record);
      } catch (error) {
        if (!live()) return;
        if (isAbort(error)) {
          // A read that settled money has overtaken tells nothing.
          await sleep(RETRY_MS);
          // The repeat runs under the same request number, so it ends as soon as something newer
          // starts.
          if (live()) await readOnce(user, live, mayRetry);
          return;
        }
        const delay = fail(user, 'Balance unavailable. Please try again.', error);
        if (mayRetry && delay !== null) {
          later(delay, () => {
            // Passing false means a second failure is not retried by itself: one read makes at
            // most one such retry.
            if (live()) void read(false);
          });
        }
      }
    }

    function showCached(user: string, userId: string): void {
      const last = lastKnown.lastKnownBalance(user);
      if (last && last.fundingAuthority !== 'agg') lastKnown.discardLastKnownBalance(user);
      // A cached account fills only an empty, loading screen, and not after a failure.
      if (failed || !published?.loading || published.record) return;
      const account = accounts.cachedTradingAccount(user, userId);
      if (account?.authority === 'agg') {
        // Loading stays true and display is untouched, so this record never counts as recent and
        // its authority is still given as unknown.
        publish({ ...published, record: aggBalanceResponse(userId, account) });
      }
    }

    function verify(background: boolean): Promise<void> {
      if (!active || identity === null) return Promise.resolve();
      if (verification) {
        if (!background && verification.background) {
          // A person now waits for this background run, so it shows as loading and its failure
          // will be published.
          verification.background = false;
          publishLoading();
        }
        return verification.done;
      }
      clearTimeout(retryTimer);
      // Makes running reads stale, so that an older answer can't overwrite the verified one.
      request++;
      const own: Verification = {
        abort: new AbortController(),
        background,
        done: Promise.resolve(),
      };
      verification = own;
      budgetOf(identity).lastAt = now();
      accounts.invalidateTradingAccount(identity);
      if (!background) publishLoading();
      own.done = verifyOnce(identity, own).finally(() => {
        if (verification === own) verification = null;
      });
      return own.done;
    }

    async function verifyOnce(user: string, own: Verification): Promise<void> {
      const begun = request;
      // Unlike a read, a verification stays valid when the app leaves the front; a blur does end
      // it.
      const live = () => request === begun;
      try {
        const { userId } = await getMe();
        if (!live()) return;
        const record = await getBalance(userId, {
          refreshFunds: true,
          signal: own.abort.signal,
          beforeDispatch: () => {
            if (!live()) throw abortError();
          },
        });
        if (live()) succeed(user, userId, record);
      } catch (error) {
        const { status, retryAfterMs } = classifyApiFailure(error);
        // Noted before the checks below, because the server's limit holds even if this screen no
        // longer wants the answer.
        if (status === 429) budgetOf(user).holdUntil = now() + (retryAfterMs ?? VERIFY_HOLD_MS);
        if (!live() || own.background) return;
        const delay = fail(user, 'Balance could not be refreshed. Please try again.', error);
        if (delay !== null) {
          later(delay, () => {
            // What follows a failed verification is an ordinary read, not another verification.
            if (live()) void read(false);
          });
        }
      }
    }

    async function pull(seenVisit: number): Promise<void> {
      const current = () => active && seenVisit === visit && identity !== null;
      if (!current() || identity === null || verification) return;
      accounts.invalidateTradingAccount(identity);
      await read(true);
      // The screen may have been left during the read, so the visit is checked again. Only a
      // successful agg balance goes on to be verified.
      if (!current() || failed || display?.record.source !== 'agg') return;
      // Not awaited: the pull ends with the read, and the verification replaces the figures later
      // if it succeeds.
      if (mayVerify(identity)) void verify(true);
    }

    return {
      subscribe: changed.add,
      published: () => published,
      visit: () => visit,
      refresh: (force = false) => read(!force),
      refreshFunds: (seenVisit: number) =>
        seenVisit === visit ? verify(false) : Promise.resolve(),
      pullRefresh: pull,
      focus(): void {
        active = true;
        visit++;
        changed.emit();
        void read(true);
      },
      blur(): void {
        active = false;
        visit++;
        // Answers still under way are dropped even where the abort below comes too late or, as for
        // a read, isn't sent.
        request++;
        verification?.abort.abort();
        verification = null;
        clearTimeout(retryTimer);
        publish(null);
      },
      appActive(nowActive: boolean): void {
        if (nowActive === inForeground) return;
        inForeground = nowActive;
        if (!nowActive) {
          absences++;
          clearTimeout(retryTimer);
          return;
        }
        // A read begun at absences 2 loses its answer once the app leaves and the count is 3.
        // pendingSince is then still 2, so a new read starts even if the shown balance is recent.
        const dropped = pendingSince !== null && pendingSince !== absences;
        if (active && (failed || dropped || !isRecent())) void read(true);
      },
      moneySettled(): void {
        // Quiet, so the present figure stays up instead of giving way to loading.
        if (active) void read(true, true);
      },
      connectionBack(): void {
        if (active && failed) void read(true);
      },
      figures: (): Omit<AccountBalance, 'refresh' | 'refreshFunds' | 'pullRefresh'> =>
        figuresOf(identity, published, held),
    };
  }

  function figuresOf(identity: string | null, published: Published | null, held: Received | null) {
    const at = now();
    const record = published?.record ?? null;
    const loading = published?.loading ?? identity !== null;
    const movedAt = movedAtOf(identity);
    const staleOnly = isStaleCash(record);

    let used = record;
    let view = record && balanceDisplayView(record, at);
    // A held balance from before the last money movement would show money already sent, so it is
    // not used.
    if (staleOnly && held && held.at > movedAt) {
      const earlier = balanceDisplayView(held.record, at);
      if (earlier.totalUsd !== null) {
        used = held.record;
        view = { ...earlier, stale: true };
      }
    }
    const totalUsd = view?.totalUsd ?? null;
    const asOf = view?.asOf ?? null;
    // With at 500,000, an asOf of 380,000 is not yet aged, but 379,999 is.
    const aged = totalUsd !== null && asOf !== null && at - asOf > AGED_MS;

    const afterFailure = staleOnly || published?.lastKnownOnError === true;
    // The remembered figure stands in only where there is no total, and a finished read that
    // simply has none doesn't call for it.
    const bridge = totalUsd === null && (loading || view?.expired === true || afterFailure);
    const last = bridge ? lastKnown.lastKnownBalance(identity, at) : null;
    // The amounts may come from the held balance, while source and authority describe the
    // published record.
    return {
      totalUsd,
      availableUsd: spendableAvailableUsd(
        used?.source === 'agg' ? used.managedFunds : null,
        view?.availableUsd ?? null,
      ),
      source: record?.source ?? null,
      authority: loading || !record ? 'unknown' : record.fundingAuthority,
      historicalPositionedUsd:
        record?.source === 'agg' ? usdOrNull(fieldsOf(record.legacyFunds).positionedUsd) : null,
      lastKnown:
        last && last.asOf > movedAt
          ? { totalUsd: last.totalUsd, asOf: last.asOf, label: lastKnownLabel(last.asOf, at) }
          : null,
      aged: aged ? { asOf, label: lastKnownLabel(asOf, at) } : null,
      loading,
      error: published?.error ?? null,
    };
  }

  return {
    createBalanceScreen,
    // Screens already made keep the identity they were created with; this changes only the shared
    // stores and the reader.
    bindIdentity(identity: string | null): void {
      accounts.setTradingAccountIdentity(identity);
      lastKnown.setLastKnownBalanceIdentity(identity);
      reader.forgetOthers(identity);
    },
  };
}

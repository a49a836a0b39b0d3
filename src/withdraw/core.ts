/*
 * Holds the state of one withdrawal flow and keeps late answers from changing it. `enter` and
 * `leave` each raise an epoch, and a `Live` check taken by `capture` before that turns false, so
 * async work asks it before it writes. Balance reads carry a number as well, which settles the
 * order among reads of the same visit. Clocks, server calls and device functions come in through
 * `WithdrawSetup`, and `whileBusy` puts the busy flag around longer work.
 */
import { createState } from '../lib/state';
import type { getAggDepositAddresses } from '../server/endpoints/funding';
import type { getAggWithdrawals, previewAggWithdrawal } from '../server/endpoints/trading';
import type { BalanceRecord } from '../wallet/balance';
import type { LastKnownBalance } from '../wallet/lastKnownBalance';
import type { openMoneyBeforeSend, openMoneyBehind, readOpenMoney } from '../wallet/openMoney';
import type { invalidateTradingAccount } from '../wallet/tradingAccount';
import type {
  readPendingWithdrawal,
  readWithdrawal,
  recoverWithdrawal,
  refreshWithdrawalHistory,
  submitWithdrawal,
} from '../wallet/withdrawals';
import { type AvailableFigure, availableFigure, evidenceExpiry, tellsMoney } from './account';
import { initialState, type WithdrawState } from './state';

export type WithdrawSetup = {
  now: () => number;
  /**
   * The clock that the expiry of balance evidence is held against; `now` stamps when a fresh read
   * was stored.
   */
  serverNow: () => number;
  isAppActive: () => boolean;
  isSignedIn: (identity: string) => boolean;
  randomUuid: () => string;
  pasteText: () => Promise<string>;
  haptics: { success: () => void; warning: () => void; error: () => void };
  getMe: () => Promise<{ userId: string }>;
  getBalance: (userId: string) => Promise<BalanceRecord>;
  getAggDepositAddresses: typeof getAggDepositAddresses;
  getAggWithdrawals: typeof getAggWithdrawals;
  previewAggWithdrawal: typeof previewAggWithdrawal;
  readPendingWithdrawal: typeof readPendingWithdrawal;
  readWithdrawal: typeof readWithdrawal;
  recoverWithdrawal: typeof recoverWithdrawal;
  refreshWithdrawalHistory: typeof refreshWithdrawalHistory;
  submitWithdrawal: typeof submitWithdrawal;
  openMoneyBeforeSend: typeof openMoneyBeforeSend;
  openMoneyBehind: typeof openMoneyBehind;
  readOpenMoney: typeof readOpenMoney;
  invalidateTradingAccount: typeof invalidateTradingAccount;
  releaseRecentTradingAccount: (identity: string) => void;
  tradingCashMovedAt: (identity: string) => number | null;
  lastKnownBalance: (identity: string) => LastKnownBalance | null;
};

/**
 * Given out by `capture`; ask it after every wait, since its answer can change while the work is
 * paused.
 */
export type Live = () => boolean;
/** What is left to do once the screen is free again. */
export type Afterwards = (() => unknown) | undefined;

export type WithdrawCore = ReturnType<typeof createWithdrawCore>;

/** The state that the steps of a withdrawal share, and the guards around it. */
export function createWithdrawCore(identity: string, setup: WithdrawSetup) {
  const { get, set, subscribe } = createState(initialState(setup.serverNow()));
  // Focus alone wouldn't do: after leaving and coming back it is true again. Work begun at epoch 3
  // then meets epoch 5 and stays dead.
  let epoch = 0;
  // `reads` numbers the reads as they begin; `heldRead` is the number of the one whose answer was
  // stored last.
  let reads = 0;
  let heldRead = 0;

  /** Holds until the screen loses or gains focus: what was begun before then changes nothing. */
  function capture(): Live {
    const begun = epoch;
    return () => get().focused && epoch === begun;
  }

  /** The balance of the same user in the same money system, or null. */
  async function readBalance(): Promise<BalanceRecord | null> {
    // Taken before the wait, so the answer is judged by the user and source it was asked for, even
    // if the state has moved on.
    const { userId, source } = get();
    // A failed read becomes null here, so callers have one case to handle and no error to catch.
    const record = userId ? await setup.getBalance(userId).catch(() => null) : null;
    const isOwn = record?.userId === userId && record?.fundingAuthority === source;
    return record && isOwn && tellsMoney(record) ? record : null;
  }

  /** Begins a read of the balance, and gives what holds its answer: never over that of a newer read. */
  function beginRead(): (balance: BalanceRecord) => void {
    const read = ++reads;
    return (balance) => {
      // If reads 1 and 2 are under way and 2 answers first, 1 is dropped, since 1 is less than 2.
      // Answers in the order of their start are both stored.
      if (read < heldRead) return;
      heldRead = read;
      const expiresAt = evidenceExpiry(balance);
      // No expiry counts as fresh. A stale record is stored too, but it raises the failure count
      // and leaves the time of the last fresh read alone; the next fresh one sets the count back
      // to 0.
      const fresh = expiresAt === null || expiresAt > setup.serverNow();
      set({
        balance,
        evidenceFailures: fresh ? 0 : get().evidenceFailures + 1,
        lastFreshReadAt: fresh ? setup.now() : get().lastFreshReadAt,
      });
    };
  }

  return {
    identity,
    setup,
    get,
    set,
    subscribe,
    capture,

    enter(patch: Partial<WithdrawState>) {
      // Ends whatever an earlier visit left running before the new state is set. The patch is
      // spread first, so it can't override focus or busy.
      epoch++;
      set({ ...patch, focused: true, busy: false });
    },
    leave() {
      epoch++;
      // Busy has to be cleared here, because work that is no longer live doesn't clear it in
      // `whileBusy`.
      set({ focused: false, busy: false });
    },

    canEdit: (): boolean => get().focused && !get().busy,

    available: (): AvailableFigure =>
      availableFigure(
        get().balance,
        {
          userId: get().userId,
          lastKnown: setup.lastKnownBalance(identity),
          cashMovedAt: setup.tradingCashMovedAt(identity),
        },
        setup.serverNow(),
      ),

    readBalance,
    beginRead,
    // Takes its number before the wait, so that order goes by when reads began. The balance is
    // returned even if the screen has moved on and nothing was stored, so the caller still has to
    // ask `live`.
    async refreshBalance(live: Live): Promise<BalanceRecord | null> {
      const hold = beginRead();
      const balance = await readBalance();
      if (balance && live()) hold(balance);
      return balance;
    },

    /** Runs one review, send or check at a time. */
    async whileBusy(
      patch: Partial<WithdrawState>,
      work: (live: Live) => Promise<Afterwards>,
    ): Promise<void> {
      const live = capture();
      // An old error is cleared first, and the patch may set a new one; busy comes last and can't
      // be overridden.
      set({ error: null, ...patch, busy: true });
      let afterwards: Afterwards;
      try {
        afterwards = await work(live);
      } finally {
        // After a change of focus the flag may belong to newer work, so only live work clears it.
        // An error thrown by `work` still passes through, and the follow-up is then skipped.
        if (live()) set({ busy: false });
      }
      // Runs after busy is off, so the follow-up can itself begin work that needs a free screen.
      if (live()) await afterwards?.();
    },
  };
}

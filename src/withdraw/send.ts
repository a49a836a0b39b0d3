/*
 * Sends the reviewed withdrawal and turns each answer into the state that the user sees. `submit`
 * checks and builds the withdrawal, `send` hands it over, and a good answer goes through
 * `takeAnswer`, which `check` also uses when it asks later. Steps that need another load or quote
 * return it as a follow-up instead of running it inside the busy stretch. `cue` is shared between
 * sending and checking, so an outcome is felt once and only by someone who waited for it.
 */
import {
  entryId,
  type PendingWithdrawal,
  type WithdrawalEntry,
  withdrawalOutcome,
} from '../money/withdrawals';
import { ACCOUNT_CHANGED, newWithdrawal, obstacle } from './beforeSend';
import type { Afterwards, Live, WithdrawCore } from './core';
import { flagged, isFundingDisabled, reason, refusalReason, statusReason } from './errors';
import { isAcknowledged, isSettling } from './quoteRules';
import { NO_REVIEW } from './state';

type Neighbours = {
  load: () => Promise<void>;
  requote: (byUser: boolean) => Promise<void>;
  allowResume: (allowed: boolean) => void;
};

/** Sends what was reviewed, once, and follows it to its end. */
export function createSend(core: WithdrawCore, { load, requote, allowResume }: Neighbours) {
  const { setup, identity } = core;
  /** Plays the outcome's haptic for whoever waits for it here. */
  let cue: Live | null = null;

  // A pending outcome leaves the cue in place for a later check. A final one clears it before
  // playing, so it can't play twice.
  function notifyOutcome(entry: WithdrawalEntry): void {
    const outcome = withdrawalOutcome(entry);
    if (outcome === 'pending' || !cue?.()) return;
    cue = null;
    if (outcome === 'confirmed') setup.haptics.success();
    else if (outcome === 'failed') setup.haptics.error();
    else setup.haptics.warning();
  }

  // Called as a send or a recovery starts, not when it ends, because the money can move while the
  // answer is still on its way.
  const cashMoved = () => setup.invalidateTradingAccount(identity, { cashMoved: true });

  async function submit(): Promise<void> {
    const { phase, source, pending, review, refreshing } = core.get();
    // A withdrawal already in `pending` blocks another, which keeps a second tap from sending
    // twice.
    if (phase !== 'review' || pending || !core.canEdit()) return;
    if (source === 'agg') {
      // These conditions apply to quoted withdrawals only: the user must have accepted exactly the
      // quote in force, and the pause after a change must be over.
      if (!review || refreshing || !isAcknowledged(review)) return;
      if (isSettling(review, setup.serverNow())) return;
    }
    const begun = { resumed: false, endedEntry: null, refusal: null };
    await core.whileBusy(begun, async (live) => {
      let withdrawal: PendingWithdrawal | null;
      try {
        const why = await obstacle(core, live);
        if (!live() || why === 'gone') return;
        // Returned instead of called, because `requote` does nothing unless `canEdit` allows it.
        if (why === 'expired') return () => requote(true);
        if (why === 'locked') {
          core.set({ lockShown: true });
          setup.haptics.error();
          return;
        }
        withdrawal = newWithdrawal(core);
        if (!withdrawal) throw new Error(ACCOUNT_CHANGED);
      } catch (error) {
        if (!live()) return;
        core.set({ error: reason(error) });
        setup.haptics.error();
        return;
      }
      // Stands outside the `try` above, whose handler may assume that nothing has been sent.
      // Failures from here on need the closer look in `sendFailed`.
      return send(withdrawal, live);
    });
  }

  async function send(withdrawal: PendingWithdrawal, live: Live): Promise<Afterwards> {
    // Set before the request goes out, so the status step shows at once and `submit` is blocked
    // during the wait.
    core.set({ pending: withdrawal, record: null, phase: 'status' });
    cue = live;
    cashMoved();
    try {
      // Whoever leaves the page was told that it goes on without them.
      const isOwner = () => setup.isSignedIn(identity);
      // The callback runs before the answer is handled, so `takeAnswer` already finds `resumed`
      // set when the entry is an earlier withdrawal.
      const entry = await setup.submitWithdrawal(withdrawal, isOwner, () => {
        if (live()) foundEarlier();
      });
      if (!live()) return;
      const afterwards = await takeAnswer(entry, live);
      if (withdrawalOutcome(entry) === 'pending') void setup.readOpenMoney(identity, 'focus');
      return afterwards;
    } catch (error) {
      return live() ? sendFailed(error, withdrawal, live) : undefined;
    }
  }

  /** An earlier withdrawal stood in the way: it is the one that is shown, and this one wasn't sent. */
  function foundEarlier(): void {
    // The user didn't just send the one now shown, so its outcome plays no haptic.
    cue = null;
    core.set({ resumed: true });
  }

  async function takeAnswer(record: WithdrawalEntry, live: Live): Promise<Afterwards> {
    const { userId, resumed } = core.get();
    // Storage, not the state, says whether something is still saved; it may differ from what was
    // sent.
    const pending = userId ? await setup.readPendingWithdrawal(userId) : null;
    if (!live()) return;
    const ended = withdrawalOutcome(record) !== 'pending';
    // The pause that it put on other money has to end with it.
    if (ended) void setup.readOpenMoney(identity, 'send');
    // The status step stays for a withdrawal sent from here, for one still running, and while
    // anything is saved. Only a found withdrawal that has ended, with nothing left in storage,
    // goes back to an empty form and is mentioned there as `endedEntry`.
    if (!resumed || pending || !ended) {
      core.set({ record, pending, phase: 'status' });
      notifyOutcome(record);
      return;
    }
    // Must come before the load returned below, which would otherwise follow the link again and
    // show the ended withdrawal once more.
    allowResume(false);
    core.set({
      ...NO_REVIEW,
      phase: 'form',
      resumed: false,
      endedEntry: record,
      amountText: '',
      maxPick: null,
      record: null,
      pending: null,
      refusal: null,
      checkFailed: false,
    });
    return load;
  }

  async function sendFailed(
    error: unknown,
    withdrawal: PendingWithdrawal,
    live: Live,
  ): Promise<Afterwards> {
    const confirming = flagged(error, 'withdrawalConfirming');
    const refused = flagged(error, 'withdrawalRefused');
    // Still confirming isn't a failure: no error is shown, and the cue is kept for the check that
    // brings the outcome.
    if (!confirming) {
      cue = null;
      setup.haptics.error();
      core.set(refused ? { refusal: refusalReason(error) } : { error: reason(error) });
    }
    if (flagged(error, 'withdrawalNotSent')) return backToForm(error);
    // A refusal stays on the status step with its reason; the lock is shown only if other money
    // turns out to be open.
    if (refused) {
      const open = await setup.openMoneyBehind(identity, error);
      if (live() && open.length > 0) core.set({ lockShown: true });
      return;
    }
    // What happened is unclear here, so storage decides. The same idempotency key means that this
    // withdrawal may still be running and stays pending; another key means that an earlier one is
    // shown; nothing saved leads back to the review. A failed read counts as still saved.
    const saved = await setup.readPendingWithdrawal(withdrawal.userId).catch(() => withdrawal);
    if (!live() || saved?.idempotencyKey === withdrawal.idempotencyKey) return;
    if (saved) {
      foundEarlier();
      core.set({ pending: saved });
    } else core.set({ pending: null, phase: 'review' });
  }

  /** Nothing was sent, and nothing is saved any more. */
  function backToForm(error: unknown): Afterwards {
    core.set({ ...NO_REVIEW, pending: null, record: null, resumed: false, phase: 'form' });
    if (!isFundingDisabled(error)) return;
    // Loading clears `error`, so the reason is put back afterwards, unless the load has left an
    // error of its own.
    return async () => {
      await load();
      if (core.get().error === null) core.set({ error: reason(error) });
    };
  }

  async function check(byUser = false): Promise<void> {
    const { userId, pending, record, error: shown } = core.get();
    if (!userId || !core.canEdit()) return;
    // A regular check leaves the words of the last one until it knows better.
    await core.whileBusy(byUser ? {} : { error: shown }, async (live) => {
      // A regular check doesn't touch the cue, so one left by a send still plays when that check
      // brings the outcome.
      if (byUser) cue = live;
      try {
        const entry = await readAgain(userId, live);
        if (!live() || !entry) return;
        core.set({ error: null, checkFailed: false });
        return await takeAnswer(entry, live);
      } catch (error) {
        if (!live()) return;
        // The question was answered, only not finally, so the marks of an earlier failed check are
        // removed.
        if (flagged(error, 'withdrawalConfirming')) {
          core.set({ error: null, checkFailed: false });
          return;
        }
        if (byUser) {
          cue = null;
          setup.haptics.error();
        }
        core.set({ error: statusReason(error), checkFailed: true });
        if (flagged(error, 'withdrawalNotSent')) return backToForm(error);
        // Without a saved request there is nothing that could have been settled elsewhere, so the
        // record stays with the error.
        if (!pending) return;
        // A failed read counts as still saved: doubt must not take a running withdrawal off the
        // screen.
        const saved = await setup.readPendingWithdrawal(userId).catch(() => pending);
        if (saved || !live()) return;
        // It was settled from elsewhere: what is shown here is no longer under way.
        core.set({ pending: null, record: null, phase: 'form' });
        return load;
      }
    });

    function readAgain(user: string, live: Live): Promise<WithdrawalEntry | null> {
      // A saved withdrawal is recovered by user; one known only by its record is read by its id
      // and source. With neither, null tells `check` to leave the state as it is.
      if (pending) {
        cashMoved();
        return setup.recoverWithdrawal(user, live);
      }
      if (!record) return Promise.resolve(null);
      return setup.readWithdrawal(user, entryId(record), record.source, live);
    }
  }

  return { submit, check };
}

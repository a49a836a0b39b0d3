/*
 * Leads from the address step to the review step and keeps the quote there current. A review first
 * makes sure of the balance, then fetches a quote and stores it under a new id; renewals replace
 * the quote under the same id. `reviewed` holds the figures the user last accepted, beside the
 * quote that is in force now. When a renewal is worse the two drift apart, and sending stays shut
 * until `acknowledge` brings them together.
 */
import {
  validWithdrawalPreview,
  type WithdrawalPreview,
  type WithdrawalPreviewRequest,
} from '../money/withdrawals';
import { NOT_AVAILABLE, readAt, withdrawalAccountReady } from './account';
import type { Live, WithdrawCore } from './core';
import { isHalt, previewReason } from './errors';
import { amountAtomic, canReview, dollarsOf, isMaxPick, quoteRequest } from './form';
import { figures, isWorse, reviewFlags } from './quoteRules';
import { NO_REVIEW, type QuoteReview } from './state';

const NOT_REFRESHED = 'Your balance couldn’t be refreshed. Try again.';

/** Asks what a withdrawal will cost, and keeps the answer current while it is read. */
export function createReview(core: WithdrawCore) {
  const { setup, identity } = core;
  // Gives each stored review its own id, by which a late renewal notices that its review has been
  // replaced.
  let reviews = 0;

  // An answer that doesn't fit the request or the server's time is treated like a failed call, so
  // callers have one error path and never store such a quote.
  async function quoteFor(request: WithdrawalPreviewRequest): Promise<WithdrawalPreview> {
    const quote = await setup.previewAggWithdrawal(request);
    if (validWithdrawalPreview(quote, request, setup.serverNow())) return quote;
    throw new Error('A complete, current withdrawal quote is unavailable. Please try again.');
  }

  /** The balance may have been read a while ago; money is only promised from a current one. */
  async function refreshBalance(live: Live): Promise<void> {
    if (withdrawalAccountReady(core.get().balance, setup.serverNow())) return;
    const balance = await core.refreshBalance(live);
    if (!balance) throw new Error(NOT_REFRESHED);
    // Taken after the read, because the waiting itself used up time.
    const now = setup.serverNow();
    if (!withdrawalAccountReady(balance, now)) {
      // The same balance is tested again as of the time given by `readAt`. If it passes then, only
      // its age is in the way and trying again can help; otherwise the account itself isn't ready.
      throw new Error(
        withdrawalAccountReady(balance, readAt(balance, now)) ? NOT_REFRESHED : NOT_AVAILABLE,
      );
    }
    // The new balance may be lower than the one the amount was typed against. A Max pick isn't
    // held to its old figure, and an unknown spendable amount isn't compared.
    const { spendable } = core.available();
    const atomic = amountAtomic(core.get());
    if (!isMaxPick(core.get()) && atomic && spendable !== null && dollarsOf(atomic) > spendable) {
      throw new Error('That is more than your available balance.');
    }
  }

  async function review(): Promise<void> {
    const state = core.get();
    const now = setup.serverNow();
    if (state.phase !== 'address' || !core.canEdit()) return;
    if (!canReview(state, core.available().spendable, now)) return;
    await core.whileBusy({}, async (live) => {
      try {
        await refreshBalance(live);
        if (!live()) return;
        // Built from the state as it is after the refresh, not from the copy taken at the start.
        const request = quoteRequest(core.get());
        if (state.source === 'agg' && request) {
          setup.releaseRecentTradingAccount(identity);
          const quote = await quoteFor(request);
          if (!live()) return;
          const quotedAt = setup.serverNow();
          // The first quote counts as reviewed from the start, since the user sees it fresh on the
          // next step, and `settleFrom` 0 means no pause. The clock is set to the same moment so
          // that the time left is reckoned from the quote's arrival.
          core.set({
            ...NO_REVIEW,
            review: {
              id: ++reviews,
              quote,
              request,
              quotedAt,
              reviewed: figures(quote, quote.amountAtomic),
              settleFrom: 0,
              requotes: { auto: 0, failures: 0, lastFailureAt: 0 },
            },
            clock: quotedAt,
          });
        }
        // Comes last, so a failed balance read or quote leaves the user on the address step with
        // the error. A legacy account arrives here without a quote.
        core.set({ phase: 'review' });
      } catch (error) {
        if (!live()) return;
        core.set({ error: previewReason(error), halted: isHalt(error) });
        // It may have begun on another phone: from here on it is followed to its end.
        void setup.openMoneyBehind(core.identity, error);
        setup.haptics.error();
      }
    });
  }

  async function requote(byUser = false): Promise<void> {
    const { review: held, refreshing } = core.get();
    // Renewal doesn't go through `whileBusy`; `refreshing` is its own lock against a second one.
    if (!held || refreshing || !core.canEdit()) return;
    const here = core.capture();
    // Looks the review up anew after the wait. It gives null when the context has changed or
    // another review has taken its place, and the answer is then dropped.
    const current = (): QuoteReview | null => {
      const now = core.get().review;
      return here() && now?.id === held.id ? now : null;
    };
    // A renewal by itself leaves the messages on show; one that the user asked for clears them.
    core.set({ refreshing: true, ...(byUser && { error: null, quoteError: null }) });
    try {
      const quote = await quoteFor(held.request);
      const review = current();
      if (!review) return;
      const quotedAt = setup.serverNow();
      const next = figures(quote, quote.amountAtomic);
      // If the quote is worse, the old reviewed figures stay and their preview id no longer
      // matches, so the user has to agree first. With 1000000 arriving before, 990000 keeps the
      // old figures, while 998000 with no higher debit replaces them.
      core.set({
        review: {
          ...review,
          quote,
          quotedAt,
          reviewed: isWorse(next, review.reviewed) ? review.reviewed : next,
          settleFrom: quotedAt,
          requotes: { auto: byUser ? 0 : review.requotes.auto + 1, failures: 0, lastFailureAt: 0 },
        },
        clock: quotedAt,
        halted: false,
        quoteError: null,
        refreshing: false,
      });
    } catch (error) {
      const review = current();
      if (!review) return;
      const { auto, failures } = review.requotes;
      const lastFailureAt = setup.serverNow();
      // The old quote stays in place and only the counts change. A failed try by the user restarts
      // the count at 1, which leaves two more failures before renewal stops. A halt already set
      // isn't lifted here; a successful renewal does that.
      core.set({
        review: {
          ...review,
          requotes: { auto, failures: byUser ? 1 : failures + 1, lastFailureAt },
        },
        halted: core.get().halted || isHalt(error),
        quoteError: previewReason(error),
        refreshing: false,
      });
    }
  }

  /** The user has seen the changed figures. */
  function acknowledge(): void {
    const state = core.get();
    const { review: held } = state;
    // Does nothing while a renewal runs or a new quote is needed, so nobody agrees to figures on
    // their way out.
    if (!held || !core.canEdit() || !reviewFlags(held, state).quoteChanged) return;
    const now = setup.serverNow();
    const reviewed = figures(held.quote, held.quote.amountAtomic);
    // The pause before sending starts again from here, so a second tap on the same spot doesn't
    // send at once.
    core.set({
      review: { ...held, reviewed, settleFrom: now },
      clock: now,
    });
  }

  return { review, requote, acknowledge };
}

/*
 * Runs one user's visit to the withdraw screen, from amount and network through the address to
 * review and sending. The state lives in one core, which loading, reviewing and sending share; the
 * functions here read it, check that a change is allowed and write it back. A visit starts with
 * focus, which stores the link and enters the core before it loads. The two delay functions start
 * no timer: they tell the caller how long to wait before it calls renewEvidence or
 * rereadStaleCash.
 */
import { isStaleCash } from '../money/evidence';
import { OPERATION_PENDING_MESSAGE } from '../money/texts';
import { centsForPercent, sellAmountForPercent, tradeAmountAtomic } from '../money/tradeAmounts';
import { evidenceExpiry } from './account';
import { createWithdrawCore, type WithdrawSetup } from './core';
import { withoutUnseen } from './destination';
import { canContinue, canReview, LEGACY_MOST_USD, typedAmount } from './form';
import { createLoad, type LinkedWithdrawal } from './load';
import { networkOnChain } from './networks';
import { createReview } from './review';
import { createSend } from './send';
import { NO_REVIEW } from './state';

export const EVIDENCE_RETRY_MS = 5_000;
export const EVIDENCE_MAX_FAILURES = 2;
export const EVIDENCE_MIN_GAP_MS = 30_000;
/**
 * Indexed by the tries so far: the first wait is 1 s, the second 2 s. After seven tries, 91 s of
 * waiting in all, there is no entry left and the rereading ends.
 */
export const STALE_CASH_BACKOFF_MS = [1_000, 2_000, 4_000, 8_000, 16_000, 30_000, 30_000];

export type Withdraw = ReturnType<typeof createWithdraw>;

/** What was refused while earlier money was open may be tried again once some of that has ended. */
const unlessPaused = (text: string | null) => (text === OPERATION_PENDING_MESSAGE ? null : text);

/** One visit to the withdraw screen, for one signed-in user. */
export function createWithdraw(identity: string, setup: WithdrawSetup) {
  const core = createWithdrawCore(identity, setup);
  // Handed to createLoad through a getter, so that a load sees the link of the latest focus and
  // not the null from the start.
  let linked: LinkedWithdrawal = null;
  const { load, allowResume } = createLoad(core, () => linked);
  const { review, requote, acknowledge } = createReview(core);
  const { submit, check } = createSend(core, { load, requote, allowResume });

  function focus(link: LinkedWithdrawal): void {
    linked = link;
    allowResume(true);
    core.enter({
      ...NO_REVIEW,
      phase: 'form',
      record: null,
      pending: null,
      refusal: null,
      lockShown: false,
      checkFailed: false,
      endedEntry: null,
      resumed: false,
    });
    void load();
    void setup.readOpenMoney(identity, 'focus');
  }

  function startOver(): void {
    // A pending withdrawal must not be wiped from the screen, so nothing happens while there is
    // one.
    if (!core.canEdit() || core.get().pending) return;
    allowResume(false);
    core.set({ ...NO_REVIEW, record: null, refusal: null, checkFailed: false, phase: 'form' });
    void load();
  }

  /** Reads what a lost connection, or money under way, has kept from the form. */
  function loadMissing(): void {
    const { phase, loading, source, balance, networks } = core.get();
    const isMissing = source === null || balance === null || networks.length === 0;
    if (phase === 'form' && !loading && isMissing) void load();
  }

  /** Other money has arrived or left: the amount being typed stays. */
  function moneySettled(): void {
    // Only the message about open money is cleared; any other error stays. The state is read again
    // after loadMissing, because that may have started a load, and a second read of the balance
    // would then be needless.
    const { error, quoteError } = core.get();
    core.set({ error: unlessPaused(error), quoteError: unlessPaused(quoteError) });
    loadMissing();
    const { phase, loading } = core.get();
    if (!loading && (phase === 'form' || phase === 'address')) void rereadStaleCash();
  }

  // A Max pick survives only while the text is still what the pick showed. After a pick that
  // showed 12.34, typing 12.3 drops it, and the amount is then just the typed one.
  function editAmount(text: string): void {
    if (!core.canEdit()) return;
    const amountText = typedAmount(text);
    const { maxPick } = core.get();
    core.set({ amountText, maxPick: maxPick?.shown === amountText ? maxPick : null });
  }

  // A legacy balance is capped at LEGACY_MOST_USD before the percentage is taken. At 100 percent
  // the exact amount is kept in atomic units next to the text, since a text in cents may not say
  // all of it; for legacy the text is the exact amount itself.
  function pickPercent(percent: number): void {
    const { spendable } = core.available();
    if (!core.canEdit() || spendable === null) return;
    const isLegacy = core.get().source === 'legacy';
    const base = isLegacy ? Math.min(spendable, LEGACY_MOST_USD) : spendable;
    const exact = sellAmountForPercent(base, percent);
    const isMax = percent === 100;
    const shown = isMax && isLegacy ? exact : centsForPercent(base, percent);
    const maxPick =
      isMax && shown && exact ? { shown, atomic: tradeAmountAtomic(exact) ?? '' } : null;
    core.set({ amountText: shown ?? '0', maxPick });
  }

  function pickNetwork(key: string): void {
    const picked = core.get().networks.find((network) => network.key === key);
    if (picked && core.canEdit()) core.set({ selectedKey: key, pickedToken: picked.token });
  }

  // Leaves pickedToken as it was, unlike pickNetwork. The token last picked by hand thus still
  // guides the next change of chain, even if this chain led to another one.
  function pickChain(chainKey: string): void {
    const { networks, pickedToken } = core.get();
    const next = networkOnChain(networks, chainKey, pickedToken);
    if (next && core.canEdit()) core.set({ selectedKey: next.key });
  }

  function toAddress(): void {
    if (!core.canEdit()) return;
    if (!canContinue(core.get(), core.available().spendable, setup.serverNow())) return;
    core.set({ error: null, phase: 'address' });
  }

  function toForm(): void {
    if (core.get().busy) return;
    core.set({ ...NO_REVIEW, halted: false, error: null, phase: 'form' });
  }

  /** A pasted address is reviewed as soon as the request is complete; a typed one waits. */
  function editAddress(text: string, isPasted = false): void {
    // A review holds for one address only, so any edit drops it. While halted, the reason is
    // carried over into error, with quoteError going before error.
    if (!core.canEdit()) return;
    const { halted, quoteError, error } = core.get();
    core.set({
      ...NO_REVIEW,
      phase: 'address',
      // It still keeps the button off.
      error: halted ? (quoteError ?? error) : null,
      addressText: withoutUnseen(text),
      isPasted,
    });
  }

  // Runs on changes of the state, so an address pasted too early is reviewed once the rest is
  // ready. The isPasted mark is cleared before the review starts; otherwise the changes that the
  // review makes would come back here and start another.
  function reviewPasted(): void {
    const state = core.get();
    if (!state.isPasted || state.phase !== 'address' || !core.canEdit()) return;
    if (!canReview(state, core.available().spendable, setup.serverNow())) return;
    core.set({ isPasted: false });
    void review();
  }
  core.subscribe(reviewPasted);

  // The visit is captured before the wait for the clipboard, so a text that comes after it has
  // ended is dropped. A clipboard that can't be read counts as empty and changes nothing.
  async function paste(): Promise<void> {
    const live = core.capture();
    const text = await setup.pasteText().catch(() => '');
    if (live() && text.trim() !== '') editAddress(text.trim(), true);
  }

  /** How long until the balance must be read again for a review to stand on; null for never. */
  function evidenceDelay(): number | null {
    const { focused, phase, source, busy, userId, balance, ...state } = core.get();
    // Without a balance the expiry is 0, long past, so a read is due. An expiry of null means that
    // no renewal is needed.
    const expiresAt = balance ? evidenceExpiry(balance) : 0;
    if (!focused || phase !== 'form' || source !== 'agg' || busy || !userId) return null;
    // While stale cash is being reread on its own schedule, this one stands back.
    if (expiresAt === null || staleCashWaits()) return null;
    const left = expiresAt - setup.serverNow();
    // Failures count only once the evidence has expired; two of them then end the retries.
    const failures = left > 0 ? 0 : state.evidenceFailures;
    if (failures >= EVIDENCE_MAX_FAILURES) return null;
    const gap = state.lastFreshReadAt + EVIDENCE_MIN_GAP_MS - setup.now();
    // The longest of the waits wins. With 12 s left and the last fresh read 10 s ago, the gap of
    // 20 s decides. Expired, with one failure and a read 40 s ago, it is the 5 s for a retry. The
    // gap is capped at 30 s, in case the last read lies ahead of the clock.
    return Math.max(
      0,
      left,
      failures > 0 ? EVIDENCE_RETRY_MS : 0,
      Math.min(gap, EVIDENCE_MIN_GAP_MS),
    );
  }

  // Only a failed read in a visit that is still live adds to the failures. The clock is set along
  // with it, so what depends on the time is judged anew.
  async function renewEvidence(): Promise<void> {
    if (!core.canEdit() || !setup.isAppActive()) return;
    const live = core.capture();
    if ((await core.refreshBalance(live)) || !live()) return;
    core.set({
      evidenceFailures: core.get().evidenceFailures + 1,
      clock: setup.serverNow(),
    });
  }

  /** Money has just moved, and the server can't tell yet how much is left. */
  function staleCashWaits(): boolean {
    const { phase, source, balance } = core.get();
    return (
      phase === 'form' &&
      source === 'agg' &&
      isStaleCash(balance) &&
      setup.tradingCashMovedAt(identity) !== null &&
      core.available().shown === null
    );
  }

  function staleCashDelay(): number | null {
    const { focused, busy, userId, staleCashTries } = core.get();
    if (!focused || busy || !userId || !staleCashWaits()) return null;
    return STALE_CASH_BACKOFF_MS[staleCashTries] ?? null;
  }

  // The count is decided after the read: one more try if the cash is still stale, back to 0 as
  // soon as it isn't, so the next movement of money starts again at 1 s.
  async function rereadStaleCash(): Promise<void> {
    if (!core.canEdit() || !setup.isAppActive()) return;
    const live = core.capture();
    await core.refreshBalance(live);
    if (!live()) return;
    core.set({ staleCashTries: staleCashWaits() ? core.get().staleCashTries + 1 : 0 });
  }

  return {
    get: core.get,
    subscribe: core.subscribe,
    available: core.available,
    focus,
    blur: core.leave,
    load,
    startOver,
    loadMissing,
    moneySettled,
    editAmount,
    pickPercent,
    pickNetwork,
    pickChain,
    toAddress,
    toForm,
    editAddress,
    paste,
    review,
    requote,
    acknowledge,
    submit,
    check,
    tick: () => core.set({ clock: setup.serverNow() }),
    moneyUnlocked: () => core.set({ lockShown: false }),
    evidenceDelay,
    renewEvidence,
    staleCashDelay,
    rereadStaleCash,
  };
}

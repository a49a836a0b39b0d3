/*
 * Polls one order until it is over, has the saved trade cleared, and reports the end once;
 * meanwhile it can send a cancellation. `watch` holds the current run and `state` what a screen
 * shows of it. Work that resumes after a wait compares its own run with `watch`, so a late answer
 * cannot change the state or call onEnd once the run was stopped. cancel does nothing before start
 * and a first successful read, and stop hands an unfinished agg order to followOrder.
 */
import { createState } from '../../lib/state';
import type { PendingTrade } from '../../money/pendingTrade';
import { retryHint } from '../../server/readRetry';
import type { AggOrder } from '../../server/records/trading';
import type { RequestOptions } from '../../server/request';
import { type TradeTraceFields, tradeTrace, tradeTraceError } from '../../server/tradeTrace';
import { isOrderOver } from '../../trading/orderFills';
import { submissionFailure } from '../../trading/submissionFailure';
import { endsSavedTrade, orderEnd } from '../../wallet/pendingTrade';
import type { MoneyEnd } from '../../wallet/tradingAccount';
import {
  CANCEL_NOT_AVAILABLE,
  CANCEL_UNCONFIRMED,
  cancelCanBeSent,
  cancellationMessage,
  cancelNotAvailable,
  cancelOutcomeUnknown,
} from './cancellation';

type Target = { identity: string | null; orderId: string; isAgg: boolean };

type Setup = {
  monotonic: () => number;
  getMe: (options?: RequestOptions) => Promise<{ userId: string }>;
  getAggOrder: (orderId: string, options: RequestOptions) => Promise<{ order: AggOrder }>;
  getOrder: (
    userId: string,
    orderId: string,
    options: RequestOptions,
  ) => Promise<{ order: AggOrder }>;
  cancelAggOrder: (orderId: string) => Promise<{ order: AggOrder }>;
  clearPendingTrade: (userId: string, orderId: string) => Promise<PendingTrade | null>;
  consumeTradeHapticFeedback: (identity: string, userId: string, orderId: string) => boolean;
  discardTradeHapticFeedback: (identity: string, orderId: string) => void;
  playOrderEnd: (order: AggOrder, isAgg: boolean) => void;
  moneySettled: (end: MoneyEnd) => void;
  /** Looks after the order when the sheet no longer does. */
  followOrder: (orderId: string) => void;
};

/** Told once, when the order is over; with the saved trade that it has cleared. */
export type OnOrderEnd = (order: AggOrder, cleared: PendingTrade | null) => void;

export type OrderWatchState = {
  order: AggOrder | null;
  /** The last reading failed. */
  failed: boolean;
  requesting: boolean;
  /**
   * Polls leave it alone; it lasts until the next cancel or stop.
   */
  cancelMessage: string | null;
};

const POLL_MS = 1_000;
const RETRY_MS = 2_000;
/** Of an order that takes its time, or of which the server finds out what became. */
const SLOW_POLL_MS = 5_000;
/**
 * Counted from the start of the run, not from the order's creation, so leaving and returning
 * brings back the quick pace.
 */
const SLOW_AFTER_MS = 30_000;

const FRESH: OrderWatchState = {
  order: null,
  failed: false,
  requesting: false,
  cancelMessage: null,
};

/**
 * One run, from start to stop. The object itself is the token that poll and cancel compare with
 * `watch` to see if they are still wanted.
 */
type Watch = {
  identity: string;
  onEnd: OnOrderEnd;
  trace: (stage: string, fields?: TradeTraceFields) => void;
  /**
   * Comes from setup.monotonic and may only be compared with that clock; the traces count from
   * Date.now() instead.
   */
  startedAt: number;
  attempt: number;
  isSlow: boolean;
  /**
   * Null until getMe has answered, then kept for the rest of the run. cancel compares the current
   * user with it.
   */
  owner: string | null;
  /**
   * Set before the saved trade is cleared, so a stop during that wait does not hand on an order
   * that is already over.
   */
  isOver: boolean;
  /**
   * What was last traced, so that a state_changed trace is written for a change and not for every
   * poll.
   */
  seen: TradeTraceFields;
  timer?: ReturnType<typeof setTimeout>;
};

const isSameSeen = (a: TradeTraceFields, b: TradeTraceFields): boolean =>
  a.state === b.state && a.reasonCode === b.reasonCode && a.terminal === b.terminal;

/** Follows one order until it is over. It never places or repeats one. */
export function createOrderWatch({ identity, orderId, isAgg }: Target, setup: Setup) {
  const state = createState(FRESH);
  let watch: Watch | null = null;

  function start(onEnd: OnOrderEnd): void {
    // Ends any earlier run first, so that two timers do not poll side by side.
    stop();
    // Signed out, nothing is read and the state stays as FRESH has it.
    if (identity === null) return;
    const startMs = Date.now();
    watch = {
      identity,
      onEnd,
      trace: (stage, fields) => tradeTrace(`routing.${stage}`, startMs, { orderId, ...fields }),
      startedAt: setup.monotonic(),
      attempt: 0,
      isSlow: false,
      owner: null,
      isOver: false,
      seen: {},
    };
    watch.trace('start');
    void poll(watch);
  }

  function stop(): void {
    // A second stop returns here, so one run is not handed to followOrder twice.
    if (!watch) return;
    const { attempt, seen, trace, timer, isOver } = watch;
    trace('stop', { attempt, ...seen });
    // This cancels only the next read. One already sent goes on, and is dropped by the liveness
    // check in poll.
    clearTimeout(timer);
    setup.discardTradeHapticFeedback(watch.identity, orderId);
    watch = null;
    state.set(FRESH);
    if (isAgg && !isOver) setup.followOrder(orderId);
  }

  // Passes an order on only if it is the one asked for. The throw makes poll count a failed read
  // and try again, and makes cancel report the outcome as unconfirmed.
  const belongs = (reply: { order: AggOrder }): AggOrder => {
    if (reply?.order?.orderId === orderId) return reply.order;
    watch?.trace('identity_mismatch', { attempt: watch.attempt });
    throw new Error('Order identity mismatch');
  };

  async function readOwner(own: Watch): Promise<string> {
    const trace = { operation: 'routing.auth', orderId, attempt: own.attempt };
    // Asked once per run. If getMe fails, owner stays null and the next poll asks again.
    own.owner ??= (await setup.getMe({ trace })).userId;
    return own.owner;
  }

  // The owner comes as a promise so that an agg read goes out at once, beside getMe; the other
  // endpoint needs the user id and has to wait for it.
  async function readOrder(owner: Promise<string>, attempt: number): Promise<{ order: AggOrder }> {
    const options = { trace: { attempt } };
    return isAgg
      ? setup.getAggOrder(orderId, options)
      : setup.getOrder(await owner, orderId, options);
  }

  async function poll(own: Watch): Promise<void> {
    const live = () => watch === own;
    const again = (ms: number) => {
      // A slow run raises shorter waits to 5 seconds but keeps longer ones: 1,000 becomes 5,000,
      // while a hint of 7,000 stays.
      const wait = own.isSlow ? Math.max(ms, SLOW_POLL_MS) : ms;
      own.timer = setTimeout(() => void poll(own), wait);
    };
    own.attempt++;
    const { attempt } = own;
    own.trace('poll', { attempt });
    if (!own.isSlow && setup.monotonic() - own.startedAt >= SLOW_AFTER_MS) {
      own.isSlow = true;
      own.trace('wait_slow', { attempt, ...own.seen });
    }
    try {
      const read = readOwner(own);
      const [owner, reply] = await Promise.all([read, readOrder(read, attempt)]);
      if (!live()) return;
      const order = belongs(reply);
      state.set({ order, failed: false });

      const terminal = isOrderOver(order, isAgg);
      own.isOver = terminal;
      let cleared: PendingTrade | null = null;
      // Asked after every good read, not only a terminal one; endsSavedTrade decides by the order.
      // A clear that fails counts as null, so it does not turn a good read into a failed one.
      if (isAgg && endsSavedTrade(order)) {
        cleared = await setup.clearPendingTrade(owner, orderId).catch(() => null);
      }
      // Stands before the second liveness check, so the money is reported as settled even if the
      // screen was left while the saved trade was being cleared.
      if (terminal) setup.moneySettled(orderEnd(orderId));
      if (!live()) return;
      const seen = { state: order.state, reasonCode: order.stateReason, terminal };
      if (!isSameSeen(seen, own.seen)) {
        const { submissionAccepted } = order;
        own.trace('state_changed', {
          attempt,
          previousState: own.seen.state,
          ...seen,
          submissionAccepted,
        });
        own.seen = seen;
      }
      if (!terminal) {
        // An order with a submission failure that is not yet over is read every 5 seconds from the
        // start, others every second until the run turns slow.
        again(submissionFailure(order) ? SLOW_POLL_MS : POLL_MS);
        return;
      }
      own.trace('terminal', { attempt, ...seen });
      if (setup.consumeTradeHapticFeedback(own.identity, owner, orderId))
        setup.playOrderEnd(order, isAgg);
      own.onEnd(order, cleared);
    } catch (error) {
      own.trace('poll_error', {
        attempt,
        active: live(),
        intervalMs: RETRY_MS,
        ...tradeTraceError(error),
      });
      // The trace above is written for a stopped run too, with active false, but only a live run
      // shows the failure and tries again.
      if (!live()) return;
      // The order is not touched, so the last good reading stays on screen beside the warning.
      state.set({ failed: true });
      again(Math.max(RETRY_MS, retryHint(error)));
    }
  }

  async function cancel(): Promise<void> {
    const own = watch;
    const { order, requesting } = state.get();
    // `requesting` stops a second tap from sending twice. The uncertain case needs its own check,
    // because canCancel lets it through.
    if (!own || requesting || !canCancel(state.get(), isAgg) || cancelOutcomeUnknown(order)) return;
    const live = () => watch === own;
    state.set({ requesting: true, cancelMessage: null });
    try {
      const { userId } = await setup.getMe();
      // The user is asked for anew instead of reusing own.owner: if another account is signed in
      // by now, nothing is sent. The return still passes through finally, which ends `requesting`.
      if (!live() || userId !== own.owner) return;
      const reply = await setup.cancelAggOrder(orderId);
      if (!live()) return;
      const { terminal, cancelReasonCode } = belongs(reply);
      // Read after the request, because polling goes on meanwhile and may have stored a newer
      // order. Only the reason code is copied onto it.
      const shown = state.get().order;
      // The end is not handled here; the next poll reads the final order and goes through the
      // usual steps.
      if (terminal === true)
        state.set({ cancelMessage: 'The order is complete. Checking its final result.' });
      else if (cancellationMessage(cancelReasonCode) && shown)
        state.set({ order: { ...shown, cancelReasonCode } });
      else
        state.set({
          cancelMessage: 'Cancellation request received. The order is still being checked.',
        });
    } catch (error) {
      // Only the "not available" answer closes the matter. After any other failure the request may
      // still have arrived, so the message stays open and another try is allowed.
      const cancelMessage = cancelNotAvailable(error) ? CANCEL_NOT_AVAILABLE : CANCEL_UNCONFIRMED;
      if (live()) state.set({ cancelMessage });
    } finally {
      if (live()) state.set({ requesting: false });
    }
  }

  return { subscribe: state.subscribe, get: state.get, start, stop, cancel };
}

/**
 * The CANCEL_NOT_AVAILABLE text doubles as a flag: once it is set, cancel is refused until stop
 * clears the state, so changing how that message is stored would bring the button back.
 */
export const canCancel = ({ order, cancelMessage }: OrderWatchState, isAgg: boolean): boolean =>
  isAgg &&
  cancelCanBeSent(order) &&
  !submissionFailure(order) &&
  cancelMessage !== CANCEL_NOT_AVAILABLE;

/*
 * Keeps the state of one receipt while its order is read, read again and completed by slower
 * sources. Each start makes a new Run, and that object serves as a token: after a wait the code
 * compares it with the current `run`, so answers for a visit that ended change nothing on screen.
 * A reading shows its receipt as soon as the order is known and short waits are over, then lets
 * the saving, market name and P&L join it. Timers lead to the next reading until the figures are
 * settled or retries end.
 */
import { abortError } from '../../lib/abort';
import { createState } from '../../lib/state';
import { within } from '../../lib/within';
import type { getAggInsights } from '../../server/endpoints/trading';
import { readRetryDelay, repeatIfLost } from '../../server/readRetry';
import type { InsightsSnapshot } from '../../server/records/insights';
import type { MarketDetail } from '../../server/records/markets';
import type { AggOrder } from '../../server/records/trading';
import { type PositionUpdate, positionUpdate } from '../../trading/positionUpdate';
import type { QuotedSaving } from '../../trading/venueReviewTypes';
import { orderEnd } from '../../wallet/pendingTrade';
import type { MoneyEnd } from '../../wallet/tradingAccount';
import { receiptFigures } from './figures';
import { marketNaming, type ReceiptParams, specificTitle } from './naming';
import { salePnl } from './pnl';
import {
  buildReceipt,
  fittingSaving,
  type ReceiptSource,
  renamedReceipt,
  type TradeReceipt,
} from './receipt';
import { isYoung, nextReread, settledOver } from './rereads';

/**
 * With a null identity nothing is read, and the state stays at loading.
 */
type Target = { identity: string | null; orderId: string; isAgg: boolean };

type Setup = {
  /** The server's clock. */
  now: () => number;
  /**
   * Measures the length of the visit. The age of an order is measured with `now` instead, because
   * its creation time comes from the server.
   */
  monotonic: () => number;
  getMe: () => Promise<{ userId: string }>;
  getAggOrder: (orderId: string) => Promise<{ order: AggOrder }>;
  getOrder: (userId: string, orderId: string) => Promise<{ order: AggOrder }>;
  getAggInsights: typeof getAggInsights;
  getMarket: (marketId: string) => Promise<MarketDetail>;
  positionSnapshotsFor: (userId: string) => readonly InsightsSnapshot[];
  /**
   * A truthy result means that this trade was still pending, which the reader takes as news that
   * its money has settled.
   */
  clearPendingTrade: (userId: string, orderId: string) => Promise<unknown>;
  moneySettled: (end: MoneyEnd) => void;
  readQuotedSaving: (userId: string, orderId: string) => Promise<QuotedSaving | null>;
  consumeTradeHapticFeedback: (identity: string, userId: string, orderId: string) => boolean;
  discardTradeHapticFeedback: (identity: string, orderId: string) => void;
  playOrderEnd: (order: AggOrder, isAgg: boolean) => void;
};

export type ReceiptState = { receipt: TradeReceipt | null; failed: boolean };

/** One visit to the receipt, from its focus or a check asked for until the next. */
type Run = {
  params: ReceiptParams;
  /** The person asked to look again. */
  asked: boolean;
  startedAt: number;
  /**
   * Numbers the readings of this run. A receipt carries its number, so late additions can tell
   * whether it is still theirs.
   */
  reads: number;
  /** Those in a row before the first receipt. */
  failures: number;
  userId: string | null;
  /**
   * What the last receipt was built from; null until there is one, which also marks the first
   * reading.
   */
  source: ReceiptSource | null;
  marketRead: boolean;
  /**
   * Set only while another reading is waiting, and undefined while one runs. connectionBack relies
   * on this.
   */
  timer?: ReturnType<typeof setTimeout>;
};

/**
 * How long a receipt is held back for its saving. One that comes later is added to the receipt
 * already shown.
 */
export const SAVING_WAIT_MS = 300;
/**
 * Limits the wait for a position, which delays the receipt. The P&L of a sale has no such limit,
 * as its receipt is already there.
 */
export const INSIGHTS_WAIT_MS = 3_000;

const LOADING: ReceiptState = { receipt: null, failed: false };

/** Reads one order for its receipt, and again while its last figures are on their way. */
export function createReceiptReader({ identity, orderId, isAgg }: Target, setup: Setup) {
  const state = createState(LOADING);
  let run: Run | null = null;

  function stop(): void {
    if (!run) return;
    clearTimeout(run.timer);
    // From here on, every answer still under way finds a different run and is dropped.
    run = null;
    if (identity !== null) setup.discardTradeHapticFeedback(identity, orderId);
    state.set(LOADING);
  }

  function start(params: ReceiptParams, asked = false): void {
    // Also takes away a receipt that is shown: a new start begins at loading again.
    stop();
    if (identity === null) return;
    run = {
      params,
      asked,
      startedAt: setup.monotonic(),
      reads: 0,
      failures: 0,
      userId: null,
      source: null,
      marketRead: false,
    };
    void read(run, identity);
  }

  function readLater(own: Run, reader: string, ms: number): void {
    own.timer = setTimeout(() => void read(own, reader), ms);
  }

  async function readOwner(own: Run): Promise<string> {
    // Remembered for the run only on success, so after a failure the next reading asks again.
    own.userId ??= (await repeatIfLost(setup.getMe)).userId;
    return own.userId;
  }

  // Takes the owner as a promise, so an aggregated order can be requested without waiting for the
  // user id. Only the other kind needs it first.
  async function readOrder(owner: Promise<string>): Promise<AggOrder> {
    const reply = await repeatIfLost(async () =>
      isAgg ? setup.getAggOrder(orderId) : setup.getOrder(await owner, orderId),
    );
    // A reply for another order counts as a failed reading and is not shown under this id.
    if (reply?.order?.orderId !== orderId) throw new Error('Order identity mismatch');
    return reply.order;
  }

  const insights = (own: Run) =>
    setup.getAggInsights('lifetime', {
      // Keeps a request from going out once its visit has ended, even if it was made before that.
      beforeDispatch: () => {
        if (run !== own) throw abortError();
      },
    });

  /** What the buy did to a position that was seen before it. */
  async function positionAfter(
    own: Run,
    order: AggOrder,
    userId: string,
  ): Promise<PositionUpdate | null> {
    // An order whose creation time can't be read counts as old here, because nothing could be
    // called earlier than it.
    if (!isAgg || !isYoung(order, setup.now(), false)) return null;
    const created = Date.parse(order.createdAt ?? '');
    // Only snapshots strictly older than the order show the position before the buy. One with an
    // unreadable time compares as false and drops out.
    const earlier = setup
      .positionSnapshotsFor(userId)
      .filter(({ observedAt }) => Date.parse(observedAt) < created);
    if (earlier.length === 0) return null;
    const snapshot = await within(insights(own), INSIGHTS_WAIT_MS);
    return positionUpdate(order, earlier, snapshot, userId);
  }

  async function read(own: Run, reader: string): Promise<void> {
    // Has to be asked again after each await, since the visit may have ended or restarted in
    // between.
    const live = () => run === own;
    own.timer = undefined;
    own.reads++;
    const number = own.reads;
    // Stays true through failed readings until a first receipt has been built.
    const isFirst = own.source === null;
    /** Adds what came late to the receipt of this reading, if that is the one shown. */
    const add = (more: Partial<TradeReceipt>) => {
      const { receipt } = state.get();
      if (live() && receipt?.read === number) state.set({ receipt: { ...receipt, ...more } });
    };
    try {
      const owner = readOwner(own);
      // Both requests run side by side. The user id is needed below even where the order didn't
      // need it.
      const [userId, answer] = await Promise.all([owner, readOrder(owner)]);
      if (!live()) return;
      const { params } = own;
      // Everything below works with the merged order, so a figure already shown is not lost to a
      // poorer answer.
      const order = own.source ? settledOver(own.source.order, answer) : answer;
      if (isAgg && order.terminal === true) {
        // A failed clearing counts as nothing cleared. The news of settled money goes out before
        // the visit is checked again, so it is not lost if the person has left meanwhile.
        const cleared = await setup.clearPendingTrade(userId, orderId).catch(() => null);
        // Of an order from before there is nothing new.
        if (cleared) setup.moneySettled(orderEnd(orderId));
        if (!live()) return;
      }

      const figures = receiptFigures(order, isAgg);
      const { completeBuy } = figures;
      const stored = completeBuy ? setup.readQuotedSaving(userId, orderId) : null;
      // The two waits run together, so the receipt is delayed by the longer one and not by their
      // sum. `stored` is kept to catch a saving that misses its 300 ms.
      const [position, saving] = await Promise.all([
        isFirst && completeBuy ? positionAfter(own, order, userId) : null,
        stored && within(stored, SAVING_WAIT_MS),
      ]);
      if (!live()) return;

      if (isFirst && figures.terminal) {
        // Consumed before `own.asked` is looked at, so armed feedback is used up and can't play a
        // second time.
        const isArmed = setup.consumeTradeHapticFeedback(reader, userId, orderId);
        if (isArmed || own.asked) setup.playOrderEnd(order, isAgg);
      }
      // Read only after the waits, so it holds what joined the previous receipt in the meantime.
      const shown = state.get().receipt;
      // Later readings keep the position worked out by the first, and lose it if the order is no
      // longer a complete buy. The naming is taken now, as it may have come during this reading.
      const source: ReceiptSource = {
        order,
        isAgg,
        read: number,
        params,
        naming: own.source?.naming ?? null,
        saving,
        position: isFirst ? position : completeBuy ? (shown?.position ?? null) : null,
      };
      own.source = source;
      const receipt = buildReceipt(source);
      // A new build has no P&L, so the one shown stays until a newer one is added.
      state.set({ receipt: { ...receipt, pnl: shown?.pnl }, failed: false });

      if (!saving && stored) {
        void stored.then((late) => {
          // The late saving passes the same check as one that came in time, and null simply gives
          // nothing to add.
          const fitting = fittingSaving(order, late);
          if (fitting) add({ saving: fitting });
        });
      }
      if (receipt.marketId && !specificTitle(params.title, order))
        void nameMarket(own, receipt.marketId);
      const wait = nextReread(order, isAgg, setup.monotonic() - own.startedAt, setup.now());
      // Planned before the insights are awaited, so a slow or failed P&L can't hold up the next
      // reading.
      if (wait !== null) readLater(own, reader, wait);
      if (isAgg && figures.isSale && figures.terminal && figures.hasFill) {
        const pnl = salePnl(order, await insights(own), userId);
        if (pnl) add({ pnl });
      }
    } catch (error) {
      // Once a receipt is shown, a failure stays silent. A failed order request then ends the
      // rereads, whereas a failed P&L leaves the timer set above in place.
      if (!live() || state.get().receipt) return;
      state.set({ receipt: null, failed: true });
      own.failures++;
      // The delay depends on the error and on how many readings failed in a row; null means no
      // further attempt by itself.
      const wait = readRetryDelay(error, own.failures);
      if (wait !== null) readLater(own, reader, wait);
    }
  }

  async function nameMarket(own: Run, marketId: string): Promise<void> {
    if (own.marketRead) return;
    // Set before asking, so overlapping readings ask only once. A market that failed is not asked
    // again in this run.
    own.marketRead = true;
    const market = await setup.getMarket(marketId).catch(() => null);
    // Taken after the wait: the name belongs to whichever receipt is shown by then, not to the one
    // that asked for it.
    const { receipt } = state.get();
    if (run !== own || !market || !own.source || !receipt) return;
    const naming = marketNaming(marketId, market, own.source.order);
    if (!naming) return;
    // Kept in the source as well, so that the next reading builds its receipt with the name.
    own.source = { ...own.source, naming };
    state.set({ receipt: renamedReceipt(receipt, own.source) });
  }

  return {
    subscribe: state.subscribe,
    get: state.get,
    start,
    stop,
    checkAgain: () => {
      if (run) start(run.params, true);
    },
    connectionBack(): void {
      // Acts only when a failed reading is waiting for its retry. The reading it begins clears the
      // timer at once, so a second call in a row does nothing.
      if (identity === null || run?.timer === undefined || !state.get().failed) return;
      clearTimeout(run.timer);
      void read(run, identity);
    },
  };
}

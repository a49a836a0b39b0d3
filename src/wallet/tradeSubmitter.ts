/*
 * Submits one trade at a time, so that a trade with an unclear outcome is asked about under its
 * key instead of being sent twice. A submission reads the saved trade, saves the one to work on,
 * makes the call, and stores the order id before handing back the reply. Late or unclear answers
 * take a detour, after which the saved trade is compared again because it may have changed
 * meanwhile. A definite refusal can end in deletion, once the server confirms that nothing went
 * out. Callers pass a liveness check, repeated after waits, so that someone who left sets off no
 * further requests.
 */
import { isAbort } from '../lib/abort';
import { isRecord } from '../lib/record';
import {
  closedUnsent,
  type LimitOrder,
  type PendingTrade,
  sameTrade,
  validTradeOrderId,
} from '../money/pendingTrade';
import { isDefiniteRefusal, isRegionRefusal } from '../money/tradeAmounts';
import type { OrderReply } from '../server/records/trading';
import { always, type Live } from './owner';

/** What it answers may come at once or as a promise. */
export type TradeIntentStore = {
  read: () => Promise<PendingTrade | null | undefined> | PendingTrade | null | undefined;
  save: (trade: PendingTrade) => unknown;
  send: (quoteId: string, idempotencyKey: string, live: Live) => unknown;
  resolve: (quoteId: string, idempotencyKey: string, live: Live) => unknown;
  sendExit?: (quoteId: string, idempotencyKey: string, live: Live) => unknown;
  resolveLimit?: (order: LimitOrder, idempotencyKey: string, live: Live) => unknown;
  /**
   * Deleting a refused trade needs both status and clear; if either is absent, the trade is left
   * as saved and no region mark is written.
   */
  status?: (orderId: string, live: Live) => unknown;
  clear?: (userId: string, orderId: string) => unknown;
};

type Call = () => unknown;
/**
 * A detour is an answer that came late or through the fallback, so the saved trade may have
 * changed while it was awaited.
 */
type Followed = { reply: unknown; detour: boolean };

const OTHER_TRADE = 'A previous trade is pending. Check that trade before placing another.';
export const RETURN_TO_TRADE = 'Return to the trade to confirm it.';
const LIMIT_RECOVERY = 'The saved limit order needs recovery.';

export function createTradeSubmitter(store: TradeIntentStore) {
  let running: { trade: PendingTrade; reply: Promise<OrderReply> } | null = null;

  function submit(trade: PendingTrade, live: Live = always): Promise<OrderReply> {
    if (running) {
      return sameTrade(running.trade, trade)
        ? running.reply
        : Promise.reject(new Error(OTHER_TRADE));
    }
    // Frees the slot on failure too. The callback runs in a later microtask, so even a run that
    // fails its first check cannot reset the slot before it is filled below.
    const reply = run(trade, live).finally(() => {
      running = null;
    });
    running = { trade, reply };
    return reply;
  }

  async function run(given: PendingTrade, live: Live): Promise<OrderReply> {
    if (!live()) throw new Error(RETURN_TO_TRADE);
    const saved = (await store.read()) ?? null;
    if (!live()) throw new Error(RETURN_TO_TRADE);
    if (saved && !sameTrade(saved, given)) throw new Error(OTHER_TRADE);
    // The saved copy wins over the given one, as it may already carry an order id or a refusal
    // mark.
    const trade = saved ?? given;
    if (trade.orderId) return { orderId: trade.orderId, state: 'pending', source: 'agg' };
    if (!saved && trade.kind === 'limit') throw new Error(LIMIT_RECOVERY);
    // Must finish before anything is sent: if the app stops after sending, the saved key is the
    // only way to ask what became of the trade.
    await store.save(trade);
    if (!live()) throw new Error('Your trade is saved. Check it when you return.');

    const { call, fallback } = plan(trade, saved !== null, live);
    let followed: Followed;
    try {
      followed = await follow(trade, call, fallback, live);
    } catch (error) {
      // Only a fresh send has a fallback, so a refusal met while asking about a resumed trade
      // never deletes it.
      if (fallback && live() && isRecord(error)) {
        if (isRegionRefusal(error))
          await close({ ...trade, refusal: 'region' }, trade, fallback, live);
        else if (isDefiniteRefusal(error)) await close(trade, trade, fallback, live);
      }
      throw error;
    }
    const { reply, detour } = followed;
    if (!isOrderReply(reply)) {
      throw new Error('Trade confirmation is unavailable. Retry the same trade.');
    }
    if (detour && !(await isStillSaved(trade))) {
      throw new Error(
        'The saved trade changed while confirmation was arriving. Check your activity.',
      );
    }
    // If this save fails, the submission fails although the server answered. The trade remains
    // saved without an id, and the next submit asks for it again.
    await store.save({ ...trade, orderId: reply.orderId });
    return reply;
  }

  /** A new trade is sent once; a saved one is only ever asked about, under the same key. */
  function plan(
    trade: PendingTrade,
    resumed: boolean,
    live: Live,
  ): { call: Call; fallback?: Call } {
    const { quoteId, idempotencyKey: key, limitOrder } = trade;
    if (trade.kind === 'limit') {
      const { resolveLimit } = store;
      if (!resolveLimit || !limitOrder) throw new Error(LIMIT_RECOVERY);
      return { call: () => resolveLimit(limitOrder, key, live) };
    }
    if (!quoteId) throw new Error('The saved trade quote is missing.');
    const resolve = () => store.resolve(quoteId, key, live);
    if (resumed) return { call: resolve };
    // Picked by kind, since an exit must not go out through the ordinary send when the store has
    // no sendExit.
    const send = trade.kind === 'position-exit' ? store.sendExit : store.send;
    if (!send) throw new Error('The saved position exit needs recovery.');
    return { call: () => send(quoteId, key, live), fallback: resolve };
  }

  async function follow(
    trade: PendingTrade,
    call: Call,
    fallback: Call | undefined,
    live: Live,
  ): Promise<Followed> {
    let late = false;
    let error: unknown;
    try {
      return { reply: await call(), detour: false };
    } catch (failure) {
      error = failure;
    }
    if (isRecord(error) && error.code === 'REQUEST_TIMEOUT' && error.late) {
      late = true;
      try {
        // The request timed out for the caller but is still under way, so its own answer is
        // awaited before any other question is asked.
        return { reply: await error.late, detour: true };
      } catch (failure) {
        error = failure;
      }
    }
    if (!fallback || !isUncertain(error, late) || isAbort(error) || !live()) throw error;
    const kept = await isStillSaved(trade);
    if (!kept || !live()) throw error;
    // Passing no fallback ends the recursion after one question. The flag is set over whatever the
    // inner call returned, because a plain first answer there is still a detour here.
    return { ...(await follow(trade, fallback, undefined, live)), detour: true };
  }

  async function isStillSaved(trade: PendingTrade): Promise<boolean> {
    const saved = await store.read();
    return saved != null && sameTrade(saved, trade);
  }

  /** Deletes a refused trade once the server says that it never went out. */
  async function close(
    marked: PendingTrade,
    trade: PendingTrade,
    resolve: Call,
    live: Live,
  ): Promise<void> {
    const { status, clear } = store;
    if (!status || !clear) return;
    try {
      // A region refusal passes a marked copy, so the identity check saves it before asking; an
      // ordinary refusal passes the same object and skips this write.
      if (marked !== trade) await store.save(marked);
      if (!live()) return;
      const reply = await resolve();
      if (!live() || !isOrderReply(reply)) return;
      const kept = await isStillSaved(trade);
      if (!kept || !live()) return;
      const { orderId } = reply;
      // Written before the status is asked, so that if that fails or the order is still open, the
      // next submit finds the id.
      await store.save({ ...marked, orderId });
      const order = await status(orderId, live);
      if (live() && closedUnsent(order, orderId)) await clear(trade.userId, orderId);
    } catch {
      // The refusal itself is what the caller hears; the saved trade stays for the next check.
    }
  }

  return { submit };
}

const isOrderReply = (reply: unknown): reply is OrderReply =>
  isRecord(reply) && validTradeOrderId(reply.orderId);

/**
 * Tells whether the trade may have reached the server despite the error. A TypeError is how fetch
 * reports a network failure. A REQUEST_TIMEOUT counts only when the late answer failed as well:
 * with late false it gives false, with late true it gives true.
 */
function isUncertain(error: unknown, late: boolean): boolean {
  if (!isRecord(error)) return late;
  const { code, name } = error;
  if (code === 'AGG_EXECUTION_UNAVAILABLE' || name === 'TypeError') return true;
  return late && (code == null || code === 'REQUEST_TIMEOUT');
}

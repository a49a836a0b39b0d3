/*
 * Saves a trade on the device around its submission, so that an order whose answer was lost can
 * still be asked about. Each user gets one submitter, which works through the store that storeOf
 * builds: it reads and saves the record, sends or resolves the order, and clears the record by
 * order id. Sending and resolving first prove that the trade's owner is signed in, and check again
 * at dispatch that the caller is still live. Steps are traced along the way, and a traced error is
 * thrown on to the caller.
 */
import { fieldsOf, isRecord } from '../lib/record';
import { ACCOUNT_RESTRICTED_MESSAGE } from '../money/evidence';
import {
  isLimitOrder,
  isPendingTrade,
  isPositionExit,
  type LimitOrder,
  type PendingTrade,
} from '../money/pendingTrade';
import { secureStore } from '../platform/secureStore';
import { getMe } from '../server/endpoints/accounts';
import {
  getAggOrder,
  placeAggOrder,
  placeAggPositionExit,
  resolveAggLimitIntent,
  resolveAggTradeIntent,
} from '../server/endpoints/trading';
import { repeatIfLost } from '../server/readRetry';
import type { AggOrder, OrderReply } from '../server/records/trading';
import type { RequestOptions } from '../server/request';
import {
  type TradeTraceFields,
  tradeTrace,
  tradeTraceError,
  tradeTraceIntent,
} from '../server/tradeTrace';
import { always, type GetMe, type Live } from './owner';
import { createSavedRecords, type SecretStorage } from './savedRecords';
import { createTradeSubmitter, RETURN_TO_TRADE, type TradeIntentStore } from './tradeSubmitter';
import { type MoneyEnd, moneySettled } from './tradingAccount';

type Submission<Body> = (
  body: Body,
  idempotencyKey: string,
  options: RequestOptions,
) => Promise<unknown>;

/**
 * Holds what reaches outside, so that tests can replace it. The string body is a quote id;
 * resolving a limit order takes the order itself.
 */
type Setup = {
  storage: SecretStorage;
  getMe: GetMe<{ userId: string; accountRestricted?: boolean }>;
  placeAggOrder: Submission<string>;
  placeAggPositionExit: Submission<string>;
  resolveAggTradeIntent: Submission<string>;
  resolveAggLimitIntent: Submission<LimitOrder>;
  getAggOrder: (orderId: string, options: RequestOptions) => Promise<unknown>;
  moneySettled: (end: MoneyEnd) => void;
};

/** What an order's end is told under. */
export const orderEnd = (orderId: string): MoneyEnd => `order:${orderId}`;

/** A limit order that rests on the book must not keep other trades waiting. */
export const endsSavedTrade = ({ terminal, orderType, submissionAccepted }: AggOrder): boolean =>
  terminal === true || (orderType === 'limit' && submissionAccepted === true);

const recovery = (what: string) =>
  `${what} needs recovery. Check order history before placing another trade.`;

/**
 * The idempotency key goes into a trace just for limit orders, and then as what tradeTraceIntent
 * makes of it.
 */
const referencesOf = (trade: PendingTrade): TradeTraceFields => ({
  quoteId: trade.quoteId,
  orderId: trade.orderId,
  intentRef: trade.kind === 'limit' ? tradeTraceIntent(trade.idempotencyKey) : undefined,
});
const factsOf = (trade: PendingTrade): TradeTraceFields => ({
  ...referencesOf(trade),
  orderKind: trade.kind ?? 'market',
});

export function createPendingTrades(setup: Setup) {
  const saved = createSavedRecords({
    storage: setup.storage,
    prefix: 'murn.agg.pending.',
    isValid: isPendingTrade,
    recoveryMessage: recovery('Saved trade'),
  });
  // Entries stay for as long as this instance does, so what a user's store remembers carries over
  // from one submission to the next.
  const submitters = new Map<string, ReturnType<typeof createTradeSubmitter>>();

  // The general check has passed by the time the kind is looked at. A limit order with a sizeRaw
  // of "2" for an amountAtomic of "1000000" gets through the first and is refused here, with a
  // message that names the kind.
  async function readPendingTrade(userId: string): Promise<PendingTrade | null> {
    const trade = await saved.read(userId);
    if (trade?.kind === 'position-exit' && !isPositionExit(trade)) {
      throw new Error(recovery('The saved position exit'));
    }
    if (trade?.kind === 'limit' && !isLimitOrder(trade)) {
      throw new Error(recovery('The saved limit order'));
    }
    return trade;
  }

  async function savePendingTrade(trade: PendingTrade): Promise<void> {
    const startMs = Date.now();
    try {
      await saved.save(trade);
      tradeTrace('pending.saved', startMs, factsOf(trade));
    } catch (error) {
      tradeTrace('pending.save_error', startMs, {
        ...referencesOf(trade),
        ...tradeTraceError(error),
      });
      throw error;
    }
  }

  async function clearPendingTrade(userId: string, orderId: string): Promise<PendingTrade | null> {
    const trade = await readPendingTrade(userId);
    // A trade that has no order id yet can't be cleared this way, whatever id is asked for.
    if (!trade?.orderId || trade.orderId !== orderId) return null;
    await saved.remove(userId);
    return trade;
  }

  function storeOf(userId: string): TradeIntentStore {
    // Makes a check that throws once the caller is no longer live. It is handed on as
    // beforeDispatch, because time passes between the first look and the request.
    const stillLive = (live: Live) => () => {
      if (!live()) throw new Error(RETURN_TO_TRADE);
    };

    async function proveOwner(
      live: Live,
      restrictedToo: boolean,
      trace: TradeTraceFields,
    ): Promise<void> {
      stillLive(live)();
      const me = await repeatIfLost(() =>
        setup.getMe({
          beforeDispatch: stillLive(live),
          trace: { ...trace, operation: 'submit.auth' },
        }),
      );
      // Liveness is looked at again because the account may have changed while getMe was under
      // way. A missing reply counts as the wrong account.
      if (!live() || me?.userId !== userId) {
        throw new Error('Sign in to the account that placed this trade.');
      }
      // Exits and resolving pass restrictedToo as true, so a restricted account can still close a
      // position or learn what became of an order. A missing accountRestricted doesn't block.
      if (me.accountRestricted === true && !restrictedToo) {
        throw Object.assign(new Error(ACCOUNT_RESTRICTED_MESSAGE), { code: 'ACCOUNT_RESTRICTED' });
      }
    }

    // Wraps a server call in the owner check and its traces. Restricted accounts are let through
    // by default; order.submit is the one operation that passes false.
    const operation =
      <Body>(
        name: string,
        call: Submission<Body>,
        factsFor: (body: Body, key: string) => TradeTraceFields,
        restrictedToo = true,
      ) =>
      async (body: Body, key: string, live: Live): Promise<unknown> => {
        const startMs = Date.now();
        const facts = factsFor(body, key);
        const trace = (stage: string, more: TradeTraceFields = {}) =>
          tradeTrace(stage, startMs, { ...facts, operation: name, ...more });
        trace('pending.operation_start');
        try {
          // Stands inside the try so that a failed owner check is traced as an error of this
          // operation too.
          await proveOwner(live, restrictedToo, facts);
          const reply = await call(body, key, { beforeDispatch: stillLive(live) });
          // Read for the trace alone; the caller gets the reply as it came.
          const { orderId, state, submissionAccepted } = fieldsOf(reply);
          trace('pending.operation_complete', { orderId, state, submissionAccepted });
          return reply;
        } catch (error) {
          trace('pending.operation_error', tradeTraceError(error));
          throw error;
        }
      };

    const quoted = (quoteId: string): TradeTraceFields => ({ quoteId });
    /** The key of the trade that surely is on the device. */
    let kept: string | undefined;
    return {
      async read() {
        const trade = await readPendingTrade(userId);
        // Null from the read resets this, so a failed write isn't excused by a record that is
        // gone.
        kept = trade?.idempotencyKey;
        return trade;
      },
      /** One that is there already can be asked about again, so its order isn't hidden by a failed write. */
      async save(trade) {
        const { idempotencyKey } = trade;
        await savePendingTrade(trade).catch((error) => {
          // If the first write for "trade-1" fails, the error stops the submission, as nothing
          // would be left to ask about. If a later write for the same key fails, such as the one
          // that adds the order id, the earlier record still serves and the error is dropped.
          if (kept !== idempotencyKey) throw error;
        });
        kept = idempotencyKey;
      },
      send: operation('order.submit', setup.placeAggOrder, quoted, false),
      sendExit: operation('exit.submit', setup.placeAggPositionExit, quoted),
      resolve: operation('order.resolve', setup.resolveAggTradeIntent, (quoteId) => ({
        quoteId,
        recovered: true,
      })),
      resolveLimit: operation('limit.resolve', setup.resolveAggLimitIntent, (_order, key) => ({
        intentRef: tradeTraceIntent(key),
        recovered: true,
      })),
      async status(orderId, live) {
        const reply = await setup.getAggOrder(orderId, { beforeDispatch: stillLive(live) });
        // A reply of another shape becomes undefined and doesn't throw.
        return isRecord(reply) ? reply.order : undefined;
      },
      // The end is announced even if no record matched the order, but not if clearing throws.
      async clear(owner, orderId) {
        await clearPendingTrade(owner, orderId);
        setup.moneySettled(orderEnd(orderId));
      },
    };
  }

  return {
    readPendingTrade,
    savePendingTrade,
    clearPendingTrade,
    submitAggTrade(trade: PendingTrade, live: Live = always): Promise<OrderReply> {
      tradeTrace('pending.submit', Date.now(), factsOf(trade));
      let submitter = submitters.get(trade.userId);
      // A second submitter for the same user would start with an empty memory of what is saved, so
      // the first is reused.
      if (!submitter) {
        submitter = createTradeSubmitter(storeOf(trade.userId));
        submitters.set(trade.userId, submitter);
      }
      return submitter.submit(trade, live);
    },
  };
}

/**
 * One instance serves the whole app, so its importers share the same submitters.
 */
export const { readPendingTrade, savePendingTrade, clearPendingTrade, submitAggTrade } =
  createPendingTrades({
    storage: secureStore,
    getMe,
    placeAggOrder,
    placeAggPositionExit,
    resolveAggTradeIntent,
    resolveAggLimitIntent,
    getAggOrder,
    moneySettled,
  });

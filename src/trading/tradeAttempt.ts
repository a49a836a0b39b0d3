/*
 * Runs one trade attempt from confirmation to the final state of the screen. A saved trade is sent
 * again before a new one is considered; otherwise open money is checked, an account reading is
 * found and the trade is built. Failures are sorted by whether the trade was sent and whether it
 * was surely refused, and the closing step uses that result to decide on a reload. After each wait
 * `live()` is asked again, because an attempt that is no longer live must not publish to the
 * screen.
 */
import { abortError } from '../lib/abort';
import { fieldsOf, isRecord } from '../lib/record';
import {
  ACCOUNT_RESTRICTED_MESSAGE,
  type AggAccount,
  isAccountRestriction,
} from '../money/evidence';
import type { PendingTrade } from '../money/pendingTrade';
import type { AggQuote, TradeSelection } from '../money/quote';
import {
  executableTrade,
  isDefiniteRefusal,
  isRegionRefusal,
  tradeAmountAtomic,
} from '../money/tradeAmounts';
import { repeatIfLost } from '../server/readRetry';
import type { OrderReply } from '../server/records/trading';
import type { RequestOptions } from '../server/request';
import {
  type TradeTraceFields,
  tradeTrace,
  tradeTraceError,
  tradeTraceIntent,
} from '../server/tradeTrace';
import type { OpenMoneyReason, OpenMoneyRow } from '../wallet/openMoney';
import type { Live } from '../wallet/owner';
import { closedRefusalReason, quoteReason } from './quoteReason';
import type { SubmittedTrade, TradingRecord, TradingScope } from './tradingRecord';

/** Makes the trade that was confirmed, or says why it can't be made. */
export type BuildTrade = (
  account: AggAccount,
  userId: string,
  restricted: boolean | null,
) => PendingTrade;

type Setup = {
  now: () => number;
  randomUuid: () => string;
  playError: () => void;
  getAggAccount: (options: RequestOptions) => Promise<AggAccount>;
  readPendingTrade: (userId: string) => Promise<PendingTrade | null>;
  clearPendingTrade: (userId: string, orderId: string) => Promise<unknown>;
  submitAggTrade: (trade: PendingTrade, live: Live) => Promise<OrderReply>;
  /** Looks after the order of a sheet that was closed meanwhile. */
  followOrder: (orderId: string) => void;
  openMoneyBeforeSend: (identity: string) => Promise<readonly OpenMoneyRow[]>;
  readOpenMoney: (identity: string, reason: OpenMoneyReason) => Promise<void>;
  invalidateTradingAccount: (identity: string, options?: { cashMoved?: boolean }) => void;
};

/** How an attempt that gave no order leaves the screen. */
type Ending = {
  /**
   * Null together with no pause means that nothing stopped the attempt.
   */
  text: string | null;
  /** Another money operation is in the way. */
  paused?: boolean;
  restricted?: boolean;
  /** The trade never went out and is forgotten. */
  closed?: 'region' | 'refused';
};

/**
 * In milliseconds: a reading 20_000 old is still reused, one of 20_001 is not.
 */
const REUSE_ACCOUNT_MS = 20_000;

const traceOf = ({ quoteId, orderId, kind, idempotencyKey }: PendingTrade): TradeTraceFields => ({
  quoteId,
  orderId,
  ...(kind === 'limit' ? { intentRef: tradeTraceIntent(idempotencyKey) } : null),
});

export function noSavedTrade(): never {
  throw new Error('There is no saved trade to check. Refresh your activity.');
}

export function createTradeAttempts(setup: Setup) {
  const { now, readPendingTrade } = setup;

  // Returns a builder instead of a trade, so the same confirmed selection and quote can be tried
  // against a recent account and then against a newer one.
  const marketTrade =
    (selection: TradeSelection, quote: AggQuote | null, isExit: boolean): BuildTrade =>
    (account, userId, restricted) => {
      // A restricted account may still leave a position, so exits pass.
      if (restricted && !isExit) throw new Error(ACCOUNT_RESTRICTED_MESSAGE);
      // The flag on the selection and the way the trade was started must agree, in both
      // directions.
      if ((selection.positionExit === true) !== isExit) {
        throw new Error('Return to Portfolio and review the position again.');
      }
      const amountAtomic = tradeAmountAtomic(selection.amountUsd);
      // Checked at the moment of building, since a quote that was good on screen may have run out
      // by now.
      if (!quote || !amountAtomic || !executableTrade(account, quote, selection, now())) {
        throw new Error('Refresh the quote and check your trading balance before confirming.');
      }
      const { conditionId, outcomeIndex, venue, side = 'buy', venueMarketOutcomeId } = selection;
      // Each new trade gets its own key. A saved trade never comes through here and so keeps the
      // key it had.
      return {
        userId,
        ...(isExit ? { kind: 'position-exit' } : null),
        quoteId: quote.quoteId,
        idempotencyKey: `${isExit ? 'exit' : 'trade'}-${setup.randomUuid()}`,
        ...(venueMarketOutcomeId ? { venueMarketOutcomeId } : null),
        conditionId,
        outcomeIndex,
        side,
        amountAtomic,
        venue,
        createdAt: now(),
      };
    };

  function reusableAccount(record: TradingRecord, userId: string): AggAccount | null {
    const { account, accountRestricted, readAt } = record;
    // NaN fails both comparisons below, so an account with no reading time is not reused. A
    // negative age, from a clock set back, is refused too.
    const age = readAt === null ? Number.NaN : now() - readAt;
    const known = record.userId === userId && accountRestricted !== null;
    return known && age >= 0 && age <= REUSE_ACCOUNT_MS ? account : null;
  }

  /** Sends a saved trade on its way again, or else the one that `build` makes. It never fails. */
  async function attemptTrade(
    scope: TradingScope,
    build: BuildTrade,
    userId: string,
  ): Promise<SubmittedTrade | null> {
    const { identity, publish, record } = scope;
    const startMs = Date.now();
    let facts: TradeTraceFields = {};
    // Facts add up, so later stages also carry what earlier ones learned.
    const trace = (stage: string, more: TradeTraceFields = {}) => {
      facts = { ...facts, ...more };
      tradeTrace(stage, startMs, facts);
    };
    trace('submit.start');

    // Taken before the publish below sets `readAt` to null, after which no account would count as
    // recent.
    const recent = reusableAccount(record(), userId);
    const restricted = record().accountRestricted;
    // Whoever was shown a pending trade asked about that one, and confirmed no other.
    const asksOnly = record().pending !== null;
    const { live, end } = scope.begin();
    publish({ submitting: true, error: null, readAt: null, fencedCopy: null });
    setup.invalidateTradingAccount(identity);

    // Stays null until a trade is about to be submitted, which is how `fail` tells an attempt that
    // never got that far.
    let sent: PendingTrade | null = null;
    let ending: Ending = { text: null };

    async function newTrade(): Promise<PendingTrade | null> {
      const open = await setup.openMoneyBeforeSend(identity);
      if (!live()) return null;
      // Open money stops a new trade without an error text. A saved trade skips this check, since
      // it is not built anew.
      if (open.length > 0) {
        ending = { text: null, paused: true };
        setup.playError();
        return null;
      }
      if (recent) {
        try {
          return build(recent, userId, restricted);
        } catch {
          // A newer reading of the account may still allow it.
        }
      }
      trace('submit.account_read');
      const account = await repeatIfLost(() =>
        setup.getAggAccount({
          trace: { ...facts, operation: 'submit.account' },
          // The attempt may have ended while the request was waiting, so it is asked once more
          // just before sending.
          beforeDispatch: () => {
            if (!live()) throw abortError();
          },
        }),
      );
      if (!live()) return null;
      publish({ account, displayAccount: account, loading: false });
      return build(account, userId, record().accountRestricted === true);
    }

    async function run(): Promise<SubmittedTrade | null> {
      const saved = await readPendingTrade(userId);
      trace('submit.pending_read', {
        ...(saved ? traceOf(saved) : null),
        recovered: saved !== null,
        recentAccount: recent !== null,
      });
      if (!live()) return null;
      // The pending trade on screen is no longer saved. Building here would send a trade that
      // nobody confirmed, so the screen is cleared and an error raised.
      if (!saved && asksOnly) {
        publish({ pending: null });
        return noSavedTrade();
      }
      const trade = saved ?? (await newTrade());
      if (!trade || !live()) return null;
      trace('submit.intent_ready', { ...traceOf(trade), orderKind: trade.kind ?? 'market' });
      publish({ pending: trade });
      // Set before the submission, so that any failure from here on is handled as one of a trade
      // that may be out.
      sent = trade;
      setup.invalidateTradingAccount(identity, { cashMoved: true });

      const reply = await setup.submitAggTrade(trade, live);
      const { orderId, state, submissionAccepted } = reply;
      trace('submit.complete', { orderId, state, submissionAccepted });
      // The order exists even though its sheet is gone, so someone still has to follow it.
      if (!live()) setup.followOrder(orderId);
      // An accepted limit order needs no further check here, so its saved copy is removed. Other
      // trades stay pending under the order id from the reply.
      if (trade.kind === 'limit' && submissionAccepted === true) {
        await setup.clearPendingTrade(userId, orderId);
        if (live()) publish({ pending: null });
      } else if (live()) publish({ pending: { ...trade, orderId } });
      return { ...reply, intent: trade };
    }

    /** What is left of a trade that failed: null once it is closed, or if it was never saved. */
    const leftOver = (trade: PendingTrade) => readPendingTrade(userId).catch(() => trade);

    async function fail(error: unknown): Promise<void> {
      trace('submit.error', tradeTraceError(error));
      const code = isRecord(error) && typeof error.code === 'string' ? error.code : null;
      // A fetch that loses its connection rejects with a TypeError. Once the trade was sent, that
      // message says nothing about its fate, so the advice to check the same trade is shown
      // instead.
      const isUnanswered = sent !== null && isRecord(error) && error.name === 'TypeError';
      const message = error instanceof Error && !isUnanswered ? error.message : '';
      const text =
        (code ? quoteReason(error) : message) ||
        'Trade confirmation is unavailable. Check the same trade again.';
      const refusal = fieldsOf(error);
      const trade = sent;
      const isRegion = isRegionRefusal(refusal);
      // If reading the saved trade fails, the trade itself is kept as pending, so a storage error
      // is not taken for a closed trade.
      const pending = trade && (await leftOver(trade));
      if (!live()) return;

      // Without a definite refusal the trade may still have gone through, so what is left of it
      // stays pending. If nothing was sent, `pending` is not touched.
      if (!trade || !(isRegion || isDefiniteRefusal(refusal))) {
        ending = {
          text,
          paused: code === 'AGG_OPERATION_PENDING',
          restricted: code !== null && isAccountRestriction(code),
        };
        setup.playError();
        // A pause goes to `fencedCopy` and any other failure to `error`, never both.
        publish({
          ...(trade ? { pending } : null),
          ...(ending.restricted ? { accountRestricted: true } : null),
          ...(ending.paused ? { fencedCopy: text } : { error: text }),
        });
        if (ending.paused) void setup.readOpenMoney(identity, 'refusal');
        return;
      }

      setup.playError();
      const mark = { key: trade.idempotencyKey, quoteId: trade.quoteId ?? null };
      // A region refusal is recorded even while the trade is still saved, but it counts as closed
      // only when nothing is left.
      if (isRegion) {
        ending = { text, closed: pending ? undefined : 'region' };
        publish({
          pending,
          error: pending ? text : null,
          regionRefusal: { ...mark, message: text },
        });
        return;
      }
      // While a saved copy remains, the plain error is shown and the trade is not marked as
      // refused.
      ending = pending ? { text } : { text: closedRefusalReason(error), closed: 'refused' };
      publish({
        pending,
        error: ending.text,
        ...(pending ? null : { refusedTrade: mark }),
      });
    }

    function finish(): void {
      // Read before `end()`, so that ending the attempt cannot affect the answer.
      const active = live();
      trace('submit.finish', { active });
      end();
      if (!active) return;
      const { text, paused = false, restricted: refusedAccount = false, closed } = ending;
      const stopped = text !== null || paused;
      const wasLoading = record().loading;
      // When the attempt was stopped during a load, `loading` is left on, because the reload below
      // takes over.
      publish({ submitting: false, ...(wasLoading && !stopped ? { loading: false } : null) });
      // A region refusal alone does not reload unless a load was under way. The text is passed
      // along only where neither a restriction, a region refusal nor a pause explains the stop.
      if (refusedAccount || closed === 'refused' || (stopped && wasLoading)) {
        scope.reload(refusedAccount || closed === 'region' || paused ? null : text);
      }
    }

    try {
      return await run();
    } catch (error) {
      await fail(error);
      return null;
    } finally {
      // Runs after `fail` has settled `ending`, and also when the attempt returned early, so
      // `submitting` is cleared on every path that is still live.
      finish();
    }
  }

  return { attemptTrade, marketTrade };
}

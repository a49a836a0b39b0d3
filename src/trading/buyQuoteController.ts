/*
 * Turns trade inputs into quote requests and reports each resulting state through onChange. New
 * input, refresh, resume and timers lead to load, which sends a request, notes it for after a
 * pause, or waits out a rate limit. A reply goes to settle, which arms renewal and expiry, or to
 * fail, which starts a hold, arms a retry or leaves the error standing. The inFlight controller
 * marks the one request whose reply still counts, so late replies are dropped. After dispose
 * nothing is published or sent.
 */
import { createPause } from '../lib/pause';
import { fieldsOf } from '../lib/record';
import { isAccountRestriction } from '../money/evidence';
import type { AggQuote, BuyQuoteState, TradeSelection } from '../money/quote';
import { isAggAnswer, quoteRefreshAt, seedableQuote, validatePreview } from '../money/quoteChecks';
import { isTransientQuoteFailure, minimumOrderOf, refusedQuote } from '../money/quoteRefusals';
import {
  buyQuoteKey,
  initialBuyQuoteState,
  quoteAmount,
  RETRY_DELAYS_MS,
  TYPING_DEBOUNCE_MS,
} from '../money/quoteState';
import { isRegionRefusal } from '../money/tradeAmounts';
import { quoteBudget } from '../server/quoteBudget';
import { serverNow } from '../server/serverClock';
import { QUOTE_ERROR_COPY } from './failureTexts';
import { type QuoteHold, quoteHoldOf } from './quoteHold';
import { quoteRateLimitMessage, quoteReason, refusedQuoteReason } from './quoteReason';

/** A request that someone else sent for the same selection. Whoever takes it uses or aborts it. */
export type AdoptedQuoteRequest = { abort: AbortController; reply: Promise<unknown> };

export type QuoteInputOptions = {
  immediate?: boolean;
  seed?: AggQuote | null;
  adopt?: AdoptedQuoteRequest | null;
};

type Timer = ReturnType<typeof setTimeout>;
type TimerName = 'debounce' | 'limit' | 'retry' | 'expiry' | 'refresh' | 'holdEnd' | 'countdown';

type Setup = {
  fetchQuote: (selection: TradeSelection, signal: AbortSignal) => Promise<unknown>;
  onChange: (state: BuyQuoteState) => void;
  now?: () => number;
  setTimer?: (run: () => void, ms: number) => Timer;
  clearTimer?: (timer: Timer) => void;
  timeoutMs?: number;
  debounceMs?: number;
  budget?: Pick<typeof quoteBudget, 'hold'>;
};

/**
 * Least delay before a renewal, so a quote that is already due cannot cause requests back to back.
 */
const LEAST_REFRESH_MS = 250;
const EXPIRED = {
  status: 'expired',
  preview: null,
  error: 'Quote expired. Updating prices…',
} as const;
const IDLE: BuyQuoteState = {
  key: '',
  status: 'idle',
  preview: null,
  error: null,
  errorCode: null,
  retryable: false,
  refusal: null,
};

function holdError(kind: QuoteHold['kind'], leftMs: number): string | null {
  if (kind === 'provider') return QUOTE_ERROR_COPY.AGG_PROVIDER_UNAVAILABLE ?? null;
  const message = quoteRateLimitMessage(leftMs);
  return kind === 'general' ? message.replace('quote requests', 'requests') : message;
}

function failureError(code: string | null, failure: unknown, isExit: boolean): string {
  if (isExit && code === 'HTTP_404')
    return 'Position exits are not available on this server yet. Please try again later.';
  if (code === 'RATE_LIMITED') return 'Prices are temporarily unavailable. Try again.';
  return quoteReason(failure) ?? 'The quote could not be loaded. Try again.';
}

/** Keeps the quote of one trade sheet current: one request at a time, and only the latest input counts. */
export function createBuyQuoteController({
  fetchQuote,
  onChange,
  now = serverNow,
  setTimer = setTimeout,
  clearTimer = clearTimeout,
  timeoutMs = 15_000,
  debounceMs = TYPING_DEBOUNCE_MS,
  budget = quoteBudget,
}: Setup) {
  const timers = new Map<TimerName, Timer>();
  let input: TradeSelection | null = null;
  let state = IDLE;
  let isDisposed = false;
  let inFlight: AbortController | null = null;
  // Survives reset and refresh: a limit applies to whatever is asked next, not just to the input
  // that ran into it.
  const hold = createPause(now);
  let holdKind: QuoteHold['kind'] = 'quotes';
  // Position in RETRY_DELAYS_MS. A settled quote, a new input or an explicit request to load sets
  // it back to 0.
  let retries = 0;
  let isPaused = false;
  // Set when a load was wanted during a pause or when the pause cut a request off, so resume asks
  // once however many loads were missed.
  let loadOnResume = false;

  function stop(...names: TimerName[]): void {
    for (const name of names) {
      const timer = timers.get(name);
      if (timer !== undefined) clearTimer(timer);
      timers.delete(name);
    }
  }
  // Holds at most one timer per name. The name is removed before run is called, so timers.has
  // tells only of pending timers and run may arm the same name again.
  function arm(name: TimerName, ms: number, run: () => void): void {
    stop(name);
    const timer = setTimer(() => {
      timers.delete(name);
      run();
    }, ms);
    timers.set(name, timer);
  }

  // Merges a change into the state. Refusal and retryable survive only in an error state, so
  // callers that publish another status need not clear them.
  function publish(change: Partial<BuyQuoteState>): void {
    const next = { ...state, ...change };
    const isError = next.status === 'error';
    state = {
      ...next,
      refusal: isError && next.errorCode === 'AGG_QUOTE_UNAVAILABLE' ? next.refusal : null,
      retryable: isError && next.retryable,
    };
    if (!isDisposed) onChange(state);
  }

  function freshPreview(): AggQuote | null {
    const expiresAtMs = state.preview?.expiresAtMs ?? null;
    // A quote without an end counts as fresh; one whose end is exactly now does not.
    return expiresAtMs === null || expiresAtMs > now() ? state.preview : null;
  }

  // For a request that has already answered: it frees the slot and ends the time limit but leaves
  // the signal alone. abortRequest is for one still under way.
  function forgetRequest(): void {
    inFlight = null;
    stop('limit');
  }
  function abortRequest(): void {
    inFlight?.abort();
    forgetRequest();
  }
  // Leaves holdEnd and countdown running, because a rate limit outlasts the input. When it ends,
  // load reads the newest input.
  function reset(): void {
    abortRequest();
    stop('debounce', 'refresh', 'expiry', 'retry');
    retries = 0;
  }

  function retryLater(): void {
    const delay = RETRY_DELAYS_MS[retries];
    // Past the last delay no further retry is armed.
    if (delay === undefined) return;
    retries++;
    arm('retry', delay, load);
  }

  function settle(quote: AggQuote): void {
    retries = 0;
    stop('expiry');
    publish({ status: 'ready', preview: quote, error: null, errorCode: null });
    const { expiresAtMs } = quote;
    if (expiresAtMs !== null && Number.isFinite(expiresAtMs)) {
      // The old price is withdrawn before load runs, so it is not shown as refreshing. If a
      // renewal is already in flight, load leaves it to finish. An end in the past fires with
      // delay 0.
      arm('expiry', Math.max(0, expiresAtMs - now()), () => {
        publish(EXPIRED);
        load();
      });
    }
    const refreshAt = quoteRefreshAt(quote);
    if (refreshAt !== null) arm('refresh', Math.max(LEAST_REFRESH_MS, refreshAt - now()), load);
  }

  // Runs again on each countdown tick and for each new input during a hold. holdEnd is armed only
  // the first time, so these calls refresh the message without moving the end of the wait.
  function waitOut(leftMs: number): void {
    const isProvider = holdKind === 'provider';
    stop('debounce', 'refresh');
    if (!timers.has('holdEnd')) {
      arm('holdEnd', leftMs, () => {
        // Cleared outright, so load finds no remainder even if the clock and the timer disagree.
        hold.set(0);
        load();
      });
    }
    // Ticks fall on whole seconds left: 3500 ms waits 500, then 3000 has remainder 0 and waits
    // 1000. From 1000 ms down only holdEnd is left to fire.
    if (!isProvider && leftMs > 1000) arm('countdown', leftMs % 1000 || 1000, load);
    publish({
      status: 'error',
      retryable: false,
      preview: input?.positionExit ? null : freshPreview(),
      errorCode: isProvider ? 'AGG_PROVIDER_UNAVAILABLE' : 'RATE_LIMITED',
      error: holdError(holdKind, leftMs),
    });
  }

  // The gate before every request. It sends only for a loadable input, with none in flight, no
  // pause and no hold. An adopted request that gets past none of this is aborted here, since
  // nobody else will release it.
  function load(adopted?: AdoptedQuoteRequest | null): void {
    const isWanted = input !== null && initialBuyQuoteState(input).status === 'loading';
    const selection = isWanted && !isDisposed && !inFlight ? input : null;
    const holdLeftMs = hold.end() - now();
    if (selection && !isPaused && holdLeftMs <= 0) {
      void request(requestOf(selection), adopted);
      return;
    }
    adopted?.abort.abort();
    if (!selection) return;
    if (isPaused) loadOnResume = true;
    else waitOut(holdLeftMs);
  }

  async function request(
    selection: TradeSelection,
    adopted?: AdoptedQuoteRequest | null,
  ): Promise<void> {
    // Stops the timers that could start another load while this one runs. The expiry timer is
    // kept, because the price still on show may run out before the reply comes.
    stop('holdEnd', 'countdown', 'debounce', 'refresh', 'retry');
    const abort = adopted?.abort ?? new AbortController();
    inFlight = abort;
    const preview = freshPreview();
    publish({ status: preview ? 'refreshing' : 'loading', preview, error: null, errorCode: null });
    arm('limit', timeoutMs, () => {
      // Frees the slot first, so a reply that comes after the limit is ignored.
      abortRequest();
      const error = 'The quote request timed out. Try again.';
      publish({ status: 'error', preview: freshPreview(), error, retryable: true });
      retryLater();
    });
    try {
      const answer = await (adopted?.reply ?? fetchQuote(selection, abort.signal));
      // True once an abort, a new input or the time limit has given this request up. The rejection
      // that an abort causes ends at the same check below.
      if (inFlight !== abort) return;
      forgetRequest();
      const error = validatePreview(answer, selection, now());
      if (error === null && isAggAnswer(answer)) settle(answer);
      else publish({ status: 'error', error, preview: null, retryable: true });
    } catch (failure) {
      if (inFlight !== abort) return;
      forgetRequest();
      fail(failure, selection);
    }
  }

  // Sorts a failure in a fixed order: a hold, then a refused quote, then the rest. The request has
  // been forgotten by now, so load can act again.
  function fail(failure: unknown, selection: TradeSelection): void {
    const held = quoteHoldOf(failure);
    if (held) {
      const until = now() + held.delayMs;
      holdKind = held.kind;
      hold.extend(until);
      if (held.kind !== 'general') budget.hold(until, held.kind);
      // With the hold in place, load goes on to waitOut, or leaves a note for resume if paused.
      load();
      return;
    }
    const isExit = selection.positionExit === true;
    const refusal = refusedQuote(failure);
    if (refusal) {
      const { retryable, providerStatus, routeFallback } = refusal;
      const minimumOrder = minimumOrderOf(refusal.minimumOrder, selection) ?? undefined;
      const side = isExit ? 'sell' : selection.side;
      // The price is withdrawn for good here. A timer left running would replace the refusal with
      // the expired message and ask again.
      if (!retryable) stop('expiry');
      publish({
        status: 'error',
        errorCode: 'AGG_QUOTE_UNAVAILABLE',
        error: refusedQuoteReason(providerStatus, routeFallback, side, minimumOrder),
        refusal: { providerStatus, routeFallback, ...(minimumOrder && { minimumOrder }) },
        retryable,
        preview: retryable && !isExit ? freshPreview() : null,
      });
      if (retryable) retryLater();
      return;
    }
    const { status, code } = fieldsOf(failure);
    const errorCode = typeof code === 'string' ? code : null;
    const isBarred =
      (errorCode !== null && isAccountRestriction(errorCode)) || isRegionRefusal({ status, code });
    // A barred account or region overrides the transient check, so no retry is armed for it.
    const retryable = !isBarred && isTransientQuoteFailure(failure);
    publish({
      status: 'error',
      errorCode,
      error: failureError(errorCode, failure, isExit),
      retryable,
      preview: isBarred || isExit ? null : freshPreview(),
    });
    if (retryable) retryLater();
  }

  function setInput(selection: TradeSelection, options: QuoteInputOptions = {}): void {
    const { immediate = false, seed, adopt } = options;
    const isSame = input !== null && buyQuoteKey(input) === buyQuoteKey(selection);
    if (isDisposed || isSame) {
      adopt?.abort.abort();
      // Repeating the same input does not restart anything. Only an immediate call cuts a pending
      // debounce short or tries again after an error.
      if (!isDisposed && immediate && (timers.has('debounce') || state.status === 'error')) {
        retries = 0;
        load();
      }
      return;
    }
    reset();
    input = selection;
    publish(initialBuyQuoteState(selection));
    const mayLoad = state.status === 'loading';
    // A usable seed is shown as if it had just been fetched, and settle arms its renewal and
    // expiry, so no request is needed yet.
    if (mayLoad && seed && seedableQuote(seed, requestOf(selection), now())) {
      adopt?.abort.abort();
      settle(seed);
    } else if (!mayLoad) adopt?.abort.abort();
    else if (adopt || immediate) load(adopt);
    else arm('debounce', debounceMs, load);
  }

  return {
    setInput,
    refresh(): void {
      // Withdraws a price whose end has passed although its timer has not fired yet.
      if (state.preview && !freshPreview()) publish(EXPIRED);
      retries = 0;
      load();
    },
    // Timers keep running during a pause; what they want to load is only noted in load.
    pause(): void {
      if (isPaused) return;
      isPaused = true;
      if (!inFlight) return;
      abortRequest();
      loadOnResume = true;
    },
    resume(): void {
      if (!isPaused) return;
      isPaused = false;
      if (!loadOnResume) return;
      loadOnResume = false;
      load();
    },
    dispose(): void {
      isDisposed = true;
      reset();
      // These two are the timers that reset leaves alone.
      stop('holdEnd', 'countdown');
    },
  };
}

/** The same selection with its amount in the one form that quotes are asked for. */
const requestOf = (selection: TradeSelection): TradeSelection => ({
  ...selection,
  amountUsd: quoteAmount(selection.amountUsd, selection.side) ?? selection.amountUsd,
});

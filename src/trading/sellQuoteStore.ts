/*
 * Keeps a wish, its sizing and the controller's quote state in step, and derives from them what
 * may be shown and submitted. A new wish or a restart changes the sizing, and a change in its
 * `asks` makes the controller fetch. The reply comes back through `take`, which may size again and
 * so ask again, until the sizing is final or fails. Nothing is fetched before `open`. Views are
 * worked out on demand, because whether a quote still holds depends on the time.
 */
import { createListeners } from '../lib/listeners';
import type { AggQuote, BuyQuoteState, TradeSelection } from '../money/quote';
import { buyQuoteKey, initialBuyQuoteState, quoteStateAt } from '../money/quoteState';
import { floorCents, sellPositionAmount } from '../money/tradeAmounts';
import { createBuyQuoteController } from './buyQuoteController';
import { dollarTargetMatches, sellableAt, sellQuoteFits } from './sellQuotes';
import { maxSellRemainder } from './sellShares';
import {
  dropQuotes,
  heldBasis,
  isFresh,
  restartSale,
  type SellSizing,
  type SellWish,
  sellInput,
  sizeSale,
  stepsOf,
  takeQuote,
  UNSIZED,
} from './sellSizing';

export type MaxShortfall = { sold: string; held: string; remainder: string };

export type DollarSellQuote = {
  /** What to submit with; its amount is in shares. */
  input: TradeSelection | null;
  preview: AggQuote | null;
  quoteState: BuyQuoteState;
  requestedShares: string;
  displayedAmountUsd: string;
  /** What the whole holding is worth now. */
  availableUsd: number | null;
  exactHeldShares: string | null;
  maxRemainderShares: string | null;
  /** Set when Max can't sell everything near the price. */
  maxShortfall: MaxShortfall | null;
  /** Whether parts of the holding can be offered. */
  canPreset: boolean;
  error: string | null;
};

type Setup = {
  fetchQuote: (selection: TradeSelection, signal: AbortSignal) => Promise<unknown>;
  now: () => number;
};

/** The sale that may be submitted now. */
function usableSale(sizing: SellSizing, wish: SellWish, state: BuyQuoteState, now: number) {
  const { accepted, kept, error, phase } = sizing;
  if (error) return null;
  const isDollars = wish.mode === 'dollars';
  const input = sellInput(wish, sizing.requested);
  const isAccepted =
    phase === 'final' &&
    accepted !== null &&
    state.preview === accepted &&
    (state.status === 'ready' || state.status === 'refreshing') &&
    sellQuoteFits(accepted, input, now) &&
    (!isDollars || dollarTargetMatches(wish.amountUsd, accepted));
  if (isAccepted) return { input, preview: accepted, isKept: false };
  const stands =
    isDollars &&
    kept !== null &&
    state.status !== 'error' &&
    sellQuoteFits(kept.preview, kept.input, now);
  return stands ? { ...kept, isKept: true } : null;
}

function sellQuoteView(
  sizing: SellSizing,
  wish: SellWish,
  state: BuyQuoteState,
  now: number,
): DollarSellQuote {
  const sale = usableSale(sizing, wish, state, now);
  const { availability, reference, pricedCap } = sizing;
  const held = heldBasis(sizing, wish, now);
  const exactHeldShares = sellPositionAmount(held);
  const steps = stepsOf(wish, isFresh(reference, now) ? reference : null);
  const max = maxSellRemainder(held, steps, pricedCap);
  const isFailed = state.status === 'error';
  const subtotal = sale?.preview.quote?.subtotalUsd;
  // A kept quote is reported as refreshing, with errors cleared and itself as the state's preview,
  // so the state agrees with the quote offered beside it.
  return {
    input: sale?.input ?? null,
    preview: sale?.preview ?? null,
    quoteState: sale?.isKept
      ? {
          ...state,
          status: 'refreshing',
          preview: sale.preview,
          error: null,
          errorCode: null,
          refusal: null,
        }
      : state,
    requestedShares: sizing.requested,
    // Rounded down, so that the same amount can be typed.
    displayedAmountUsd:
      wish.mode === 'dollars'
        ? wish.amountUsd
        : typeof subtotal === 'number'
          ? floorCents(subtotal).toFixed(2)
          : '',
    availableUsd:
      !isFailed && isFresh(availability, now) ? (availability.quote?.subtotalUsd ?? null) : null,
    exactHeldShares,
    maxRemainderShares: max?.remainder ?? null,
    maxShortfall:
      max?.short && exactHeldShares
        ? { sold: max.sold, held: exactHeldShares, remainder: max.remainder }
        : null,
    canPreset: !isFailed && reference !== null,
    error: sizing.error ?? state.error,
  };
}

/** Keeps a quote for one holding, sized to what its owner wishes to sell. */
export function createSellQuote(first: SellWish, { fetchQuote, now }: Setup) {
  const changed = createListeners();
  let wish = first;
  // Sized before there is a controller, so the first request is left to `open`.
  let sizing = sizeSale(UNSIZED, first, now());
  let state = initialBuyQuoteState(sellInput(wish, sizing.requested));
  let controller: ReturnType<typeof createBuyQuoteController> | null = null;
  let isPaused = false;
  let snapshot = { sizing, wish, state };

  function publish(): void {
    // A new object for each publish and the same one in between, so subscribers can detect a
    // change by identity. It is replaced before they are told.
    snapshot = { sizing, wish, state };
    changed.emit();
  }

  function advance(next: SellSizing, immediate: boolean): void {
    // Compared before `sizing` is overwritten. Without a change in `asks`, the new sizing is
    // published and no request is made.
    const isAsked = next.asks !== sizing.asks;
    sizing = next;
    const input = sellInput(wish, sizing.requested);
    if (isAsked && controller) {
      // Sizing can ask twice for the same shares, as when Max is quoted in full. The key is then
      // unchanged, and a refresh fetches a second quote for it.
      if (state.key === buyQuoteKey(input)) controller.refresh();
      else controller.setInput(input, { immediate });
    }
    publish();
  }

  function take(next: BuyQuoteState): void {
    // Must be read before `state` is replaced. A ready state that repeats the same preview is only
    // published, so one quote can't drive the sizing twice.
    const isNew = next.preview !== state.preview;
    state = next;
    if (next.status === 'error') advance(dropQuotes(sizing), true);
    else if (next.status === 'ready' && next.preview && isNew && !sizing.error)
      advance(takeQuote(sizing, wish, next.preview, now()), true);
    else publish();
  }

  return {
    subscribe: changed.add,
    snapshot: () => snapshot,
    /** Quotes until what it gives back is called. */
    open(): () => void {
      const own = createBuyQuoteController({
        fetchQuote: async (selection, signal) =>
          sellableAt(selection, await fetchQuote(selection, signal)),
        now,
        // Afterwards, as taking a quote in may ask the controller for another one.
        onChange: (next) =>
          queueMicrotask(() => {
            // By the time the microtask runs, this controller may have been closed or replaced;
            // its late changes are then ignored.
            if (controller === own) take(next);
          }),
      });
      controller = own;
      // A pause set before opening has to reach the controller ahead of its first input, or a
      // request could start.
      if (isPaused) own.pause();
      own.setInput(sellInput(wish, sizing.requested), { immediate: true });
      return () => {
        controller = null;
        own.dispose();
      };
    },
    wishFor(next: SellWish): void {
      // Held shares and selection aren't compared: a change in those alone is stored and
      // published, but doesn't size the sale again.
      const isSame = next.mode === wish.mode && next.amountUsd === wish.amountUsd;
      wish = next;
      // Dollars are typed, so their request isn't immediate; the other modes ask at once.
      if (!isSame) advance(sizeSale(sizing, wish, now()), wish.mode !== 'dollars');
      else publish();
    },
    // `held` replaces the known share count when given, so a sale can be sized again after the
    // holding turns out smaller.
    restart: ({ held }: { held?: number | string } = {}) =>
      advance(restartSale(sizing, wish, held, now()), true),
    /** Asks again for the same, as the price may have moved. */
    renew: () => controller?.refresh(),
    pause(paused: boolean): void {
      isPaused = paused;
      if (paused) controller?.pause();
      else controller?.resume();
    },
    view: () =>
      sellQuoteView(
        sizing,
        wish,
        quoteStateAt(state, sellInput(wish, sizing.requested), now()),
        now(),
      ),
  };
}

import type { AggQuote, TradeSelection } from '../money/quote';
import { sellPositionAmount } from '../money/tradeAmounts';
import { serverNow } from '../server/serverClock';
import { quoteReason } from './quoteReason';
import {
  dollarAmountAtomic,
  dollarSellShares,
  dollarTargetMatches,
  sellQuoteFits,
  stepVenue,
} from './sellQuotes';
import { executableSellShares, percentSellShares, pricedShareCap, shareAtomic } from './sellShares';

export type SellMode = 'dollars' | '25%' | '50%' | 'max';

export type SellWish = {
  selection: Omit<TradeSelection, 'amountUsd' | 'side'>;
  heldShares: unknown;
  amountUsd: string;
  mode: SellMode;
};

export type QuotedSale = { input: TradeSelection; preview: AggQuote };

/**
 * How a sale that is wished for in dollars, or as a part of what is held, becomes shares. A quote
 * for the whole holding ("seed") tells the price, and the next is for what the wish comes to.
 */
export type SellSizing = {
  phase: 'seed' | 'final';
  /** The shares that are quoted; empty for none. */
  requested: string;
  /** Grows each time that a new quote is needed. */
  asks: number;
  /** The last quote that fitted: it tells the price and what can be sold. */
  reference: AggQuote | null;
  /** One that priced the whole holding. */
  availability: AggQuote | null;
  accepted: AggQuote | null;
  /** An accepted sale that stands in while a dollar amount is sized anew. */
  kept: QuotedSale | null;
  resizings: number;
  error: string | null;
  heldOverride: string | null;
  /** The most shares that could be sold near the price. */
  pricedCap: string | null;
};

const INVALID = 'Enter a dollar amount up to $100,000 with at most 2 decimal places.';
const NOT_QUOTABLE =
  'This dollar amount cannot be quoted from your available position. Enter a different amount or refresh.';
const VALUE_MOVED =
  'The sale value changed while quoting. Enter a different amount or refresh to try again.';
const TOO_SMALL = 'This position is too small to sell in the venue’s supported increments.';
const MISMATCH = 'The quoted sale did not match your available position. Refresh to try again.';

const MAX_RESIZINGS = 2;
const CENT_AND_NOISE = 0.01 + 1e-9;
const PERCENT = { '25%': 25, '50%': 50, max: 100 } as const;

export const UNSIZED: SellSizing = {
  phase: 'seed',
  requested: '',
  asks: 0,
  reference: null,
  availability: null,
  accepted: null,
  kept: null,
  resizings: 0,
  error: null,
  heldOverride: null,
  pricedCap: null,
};

export const isFresh = (quote: AggQuote | null, now: number): quote is AggQuote =>
  typeof quote?.expiresAtMs === 'number' && quote.expiresAtMs > now;

export const sellInput = ({ selection }: SellWish, requested: string): TradeSelection => ({
  ...selection,
  side: 'sell',
  amountUsd: requested,
});

const freshReference = ({ reference }: SellSizing, now: number): AggQuote | null =>
  isFresh(reference, now) ? reference : null;

/** The venue whose steps the shares must keep to. */
export const stepsOf = ({ selection }: SellWish, quote: AggQuote | null): string =>
  quote ? stepVenue(selection.venue, quote) : selection.venue;

export const heldBasis = (sizing: SellSizing, wish: SellWish, now: number): unknown =>
  freshReference(sizing, now)?.sellableShares ?? sizing.heldOverride ?? wish.heldShares;

const isSameAmount = (a: unknown, b: unknown): boolean => shareAtomic(a) === shareAtomic(b);

const ask = (sizing: SellSizing, requested: string): SellSizing => ({
  ...sizing,
  requested,
  asks: sizing.asks + 1,
});

const failed = (sizing: SellSizing, error: string): SellSizing => ({
  ...sizing,
  error,
  accepted: null,
  kept: null,
});

/** What the wish comes to by a quote's prices. */
function sharesFor(wish: SellWish, quote: AggQuote, held: unknown, now: number): string | null {
  const { mode, amountUsd, selection } = wish;
  return mode === 'dollars'
    ? dollarSellShares(amountUsd, quote, selection.venue, now)
    : percentSellShares(held, stepsOf(wish, quote), PERCENT[mode]);
}

/** Begins anew for another wish. */
export function sizeSale(sizing: SellSizing, wish: SellWish, now: number): SellSizing {
  const { mode, amountUsd, selection } = wish;
  const reference = freshReference(sizing, now);
  const base = sizing.availability && reference;
  const isRejected = mode === 'dollars' && dollarAmountAtomic(amountUsd) === null;
  const wholeHolding = () =>
    executableSellShares(heldBasis(sizing, wish, now), stepsOf(wish, reference));
  const shares = base ? sharesFor(wish, base, base.sellableShares, now) : wholeHolding();
  const requested = isRejected ? '' : (shares ?? '');

  let error: string | null = null;
  if (isRejected) error = amountUsd === '' ? null : INVALID;
  else if (requested === '') {
    const held = sizing.heldOverride ?? wish.heldShares;
    error = executableSellShares(held, selection.venue) ? NOT_QUOTABLE : TOO_SMALL;
  }
  const phase = base ? 'final' : 'seed';
  return ask({ ...sizing, phase, error, accepted: null, kept: null, resizings: 0 }, requested);
}

/** Begins anew from the whole holding, of which more may be known by now. */
export function restartSale(
  sizing: SellSizing,
  wish: SellWish,
  held: unknown,
  now: number,
): SellSizing {
  const steps = stepsOf(wish, freshReference(sizing, now));
  const isTold = held !== undefined;
  const known = isTold
    ? { ...sizing, heldOverride: String(held), reference: null, availability: null }
    : sizing;
  if (wish.mode === 'dollars' && dollarAmountAtomic(wish.amountUsd) === null)
    return { ...known, error: wish.amountUsd === '' ? null : INVALID };
  const cleared = { ...known, error: null, resizings: 0, accepted: null, kept: null };
  const requested = executableSellShares(isTold ? held : heldBasis(known, wish, now), steps);
  if (!requested) return { ...cleared, requested: '', asks: sizing.asks + 1, error: TOO_SMALL };
  return ask({ ...cleared, phase: 'seed', availability: null }, requested);
}

export const dropQuotes = (sizing: SellSizing): SellSizing => ({
  ...sizing,
  availability: null,
  accepted: null,
  kept: null,
});

function refusalOf({ previewOnly, executable, status, reason, providerStatus }: AggQuote) {
  if (!previewOnly || executable || status !== 'unavailable') return null;
  return quoteReason(reason ?? (providerStatus === 'ok' ? null : providerStatus));
}

export const priceOf = ({ quote }: AggQuote): number =>
  quote ? quote.subtotalUsd / quote.estimatedShares : Number.NaN;

/** Two quotes for the same shares at the same price tell the same value of the holding. */
const agrees = (a: AggQuote, b: AggQuote): boolean =>
  sellPositionAmount(a.sellableShares) === sellPositionAmount(b.sellableShares) &&
  Math.abs(priceOf(a) - priceOf(b)) <= 1e-10;

/** Whether an accepted sale may stand at the newer price, or else the newer one in its place. */
export function keptThrough(
  kept: QuotedSale | null,
  preview: AggQuote,
  input: TradeSelection,
  amountUsd: string,
  now = serverNow(),
): QuotedSale | null {
  const held = kept?.preview.quote;
  const { quote } = preview;
  if (!held || !quote || !(quote.estimatedShares > 0)) return null;
  const worth = (held.estimatedShares * quote.subtotalUsd) / quote.estimatedShares;
  if (held.subtotalUsd - worth <= CENT_AND_NOISE) return kept;
  const target = dollarAmountAtomic(amountUsd);
  const isWithin = target !== null && Math.round(quote.subtotalUsd * 1e6) <= Number(target);
  return isWithin && sellQuoteFits(preview, input, now) ? { input, preview } : null;
}

/** Takes in a new quote: it may be what was wished for, or tell how many shares that takes. */
export function takeQuote(
  sizing: SellSizing,
  wish: SellWish,
  preview: AggQuote,
  now: number,
): SellSizing {
  const input = sellInput(wish, sizing.requested);
  if (!sellQuoteFits(preview, input, now)) return failed(sizing, refusalOf(preview) ?? MISMATCH);

  const { availability, requested } = sizing;
  const known: SellSizing = {
    ...sizing,
    reference: preview,
    pricedCap: pricedShareCap(sizing.pricedCap, preview),
    availability: availability && agrees(availability, preview) ? availability : null,
  };
  const sellable = preview.sellableShares;
  if (sizing.phase === 'seed') {
    const held =
      wish.mode === 'max' ? smallerOf(sellable, preview.quote?.estimatedShares) : sellable;
    const shares = sharesFor(wish, preview, held, now);
    const seeded: SellSizing = { ...known, phase: 'final', availability: preview };
    return shares
      ? ask({ ...seeded, accepted: null, kept: null }, shares)
      : { ...seeded, error: NOT_QUOTABLE, kept: null };
  }
  if (isSameAmount(executableSellShares(sellable, stepsOf(wish, preview)), requested))
    known.availability = preview;
  const { mode, amountUsd } = wish;
  if (mode !== 'dollars' || dollarTargetMatches(amountUsd, preview))
    return { ...known, accepted: preview, kept: null };
  return resize(known, wish, preview, now);
}

/** The price moved away from the sum of dollars that was wished for. */
function resize(sizing: SellSizing, wish: SellWish, newer: AggQuote, now: number): SellSizing {
  const { accepted, requested } = sizing;
  const input = sellInput(wish, requested);
  const isFirstMiss = accepted !== null && !sizing.kept && isFresh(accepted, now);
  const held = isFirstMiss ? { input, preview: accepted } : sizing.kept;
  const resizings = isFirstMiss ? 0 : sizing.resizings;
  const kept = held && keptThrough(held, newer, input, wish.amountUsd, now);
  const shares = sharesFor(wish, newer, null, now);
  if (resizings >= MAX_RESIZINGS || !shares || isSameAmount(shares, requested))
    return failed(sizing, VALUE_MOVED);
  return ask({ ...sizing, kept, accepted: null, resizings: resizings + 1 }, shares);
}

function smallerOf(a: unknown, b: unknown): unknown {
  const [first, second] = [shareAtomic(a), shareAtomic(b)];
  return first !== null && second !== null && second < first ? b : a;
}

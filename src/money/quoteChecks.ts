/*
 * Decides whether an answer of unknown shape may be shown as a quote or as a comparison of venues,
 * and whether a quote may stand in for a new request. Both validators judge in the same order:
 * does the answer belong to the request, is it whole, is it still in time. They return the first
 * failure as text for the user, or null. Later steps read fields that earlier steps have proved,
 * so the order matters. The check for reuse runs the preview validator first and then adds
 * stricter conditions and an earlier deadline. The current time is passed in, and no state is
 * kept.
 */
import { isRecord } from '../lib/record';
import { sameText } from '../lib/sameText';
import { isFigure } from '../lib/shape';
import { CLOCK_SLACK_MS } from './evidence';
import type { AggQuote, ComparisonRequest, TradeSelection } from './quote';
import { positionExitQuoteMatches, quoteMatchesSelection, tradeAmountAtomic } from './tradeAmounts';

export const COMPARISON_MAX_LIFETIME_MS = 300_000;
export const QUOTE_SEED_MARGIN_MS = 5_000;
export const QUOTE_SEED_MAX_AGE_MS = 20_000;

/** Only the source is known by now: every other field is still to be judged. */
export const isAggAnswer = (answer: unknown): answer is AggQuote =>
  isRecord(answer) && answer.source === 'agg';

/**
 * Proves that the venue is text, not that it is a known venue, so a row with an unfamiliar name
 * still passes.
 */
const isAtVenue = (row: unknown): row is Record<string, unknown> & { venue: string } =>
  isRecord(row) && typeof row.venue === 'string';

/**
 * An empty list passes, because `every` is true when there are no rows; a missing list fails.
 */
const isListOf = (list: unknown, isRow: (row: unknown) => boolean): list is unknown[] =>
  Array.isArray(list) && list.every(isRow);

const isWarning = (row: unknown) => isAtVenue(row) && typeof row.reason === 'string';

/** Whether totals tell how many shares cost how much. */
export function usableQuote<Totals>(totals: Totals | null | undefined): totals is Totals {
  // Null and undefined must leave here, since taking fields out of them on the next line would
  // throw.
  if (!isRecord(totals)) return false;
  const { estimatedShares, estimatedAvgPrice, subtotalUsd } = totals;
  // Ten shares at 0.55 with a subtotal of 5.5 pass, and so does a subtotal of 0, but a price of
  // 1.2 or zero shares fail. The three figures are not checked against one another.
  return (
    isFigure(estimatedShares) &&
    estimatedShares > 0 &&
    isFigure(estimatedAvgPrice) &&
    estimatedAvgPrice > 0 &&
    estimatedAvgPrice <= 1 &&
    isFigure(subtotalUsd) &&
    subtotalUsd >= 0
  );
}

const isPriced = (totals: unknown): totals is { fills: { venue: string }[] } =>
  usableQuote(totals) && isRecord(totals) && isListOf(totals.fills, isAtVenue);

/**
 * Null is an explicit "no price" and passes; undefined fails, so a field that was left out makes
 * the answer incomplete.
 */
const isPricedOrNull = (totals: unknown) => totals === null || isPriced(totals);

/**
 * A fetch time may run ahead of the local clock by the slack. There is no lower bound here, so old
 * answers are left to the expiry checks.
 */
const isFetchedBy = (fetchedAtMs: unknown, now: number): fetchedAtMs is number =>
  isFigure(fetchedAtMs) && fetchedAtMs <= now + CLOCK_SLACK_MS;

function isForSelection(answer: unknown, selection: TradeSelection): answer is AggQuote {
  if (!isAggAnswer(answer)) return false;
  const { venue, amountUsd } = selection;
  const side = selection.side ?? 'buy';
  const amountAtomic = tradeAmountAtomic(amountUsd);
  // Without this exit, an amount that cannot be converted would be null and could equal a null
  // amount in the answer.
  if (amountAtomic === null) return false;

  const isOrder =
    Boolean(answer.quoteId) && answer.side === side && answer.amountAtomic === amountAtomic;
  // A buy preview may lack an id, so its dollar text is converted and compared. A sell preview
  // must match as fully as an order does and also be marked unavailable.
  const isPreview =
    side === 'buy'
      ? typeof answer.amountUsd === 'string' && tradeAmountAtomic(answer.amountUsd) === amountAtomic
      : isOrder && answer.status === 'unavailable';
  // The two flags must contradict each other; an answer with both true, both false or one missing
  // has neither form.
  const hasForm =
    (answer.previewOnly === false && answer.executable === true && isOrder) ||
    (answer.previewOnly === true && answer.executable === false && isPreview);
  if (!hasForm || answer.selectedVenue !== venue) return false;
  if (!quoteMatchesSelection(answer, selection)) return false;
  if (selection.positionExit && !positionExitQuoteMatches(answer, selection)) return false;

  // The fills have not been judged yet, so they are read as unknown. A missing list or a row
  // without a venue is let through here, and validatePreview then rejects it as incomplete, not as
  // a mismatch.
  const fills: unknown = answer.quote?.fills;
  const staysAtVenue =
    !Array.isArray(fills) || fills.every((fill) => !isAtVenue(fill) || fill.venue === venue);
  // Fills at another venue rule out just a buy that was limited to one venue.
  return side === 'sell' || venue === 'all' || staysAtVenue;
}

/** Why a quote may not be shown for what was asked; null when it may. */
export function validatePreview(
  answer: unknown,
  selection: TradeSelection,
  now: number,
): string | null {
  if (!isForSelection(answer, selection))
    return 'The quote did not match this selection. Refresh to try again.';

  const { quote, venueComparisons, matchedMarkets, warnings, fetchedAtMs, expiresAtMs } = answer;
  // Warnings may be absent here, while validateComparisonPreview insists on a list.
  const isWhole =
    isPricedOrNull(quote) &&
    isListOf(venueComparisons, (row) => isAtVenue(row) && isPricedOrNull(row.quote)) &&
    isListOf(matchedMarkets, isAtVenue) &&
    (warnings == null || isListOf(warnings, isWarning)) &&
    isFetchedBy(fetchedAtMs, now);
  if (!isWhole) return 'The provider returned an incomplete quote. Refresh to try again.';

  const hasPrice = quote !== null || venueComparisons.some((row) => row.quote !== null);
  // An answer that carries a price must say when it ends, or it counts as expired. One without a
  // price or an expiry stays showable. The end itself is too late: an expiry of 1000 has passed
  // when now is 1000.
  const isExpired = isFigure(expiresAtMs) ? expiresAtMs <= now : hasPrice;
  return isExpired ? 'This quote expired. Refresh for current prices.' : null;
}

/**
 * Accepts a row that offers a price but nothing to order by: a quoteId key fails even when its
 * value is null, and the quote's own id must be null. A null quote passes, a missing one does not,
 * and fills must lie at the row's own venue.
 */
export function comparisonRow(row: unknown): boolean {
  if (!isAtVenue(row) || typeof row.status !== 'string' || Object.hasOwn(row, 'quoteId'))
    return false;
  const { venue, reason, quote } = row;
  if (reason != null && typeof reason !== 'string') return false;
  if (quote === null) return true;
  return (
    isRecord(quote) &&
    quote.id === null &&
    !Object.hasOwn(quote, 'quoteId') &&
    isPriced(quote) &&
    quote.fills.every((fill) => fill.venue === venue)
  );
}

/** Why a comparison of venues may not be shown for what was asked; null when it may. */
export function validateComparisonPreview(
  answer: unknown,
  selection: ComparisonRequest,
  now: number,
): string | null {
  const amountAtomic = tradeAmountAtomic(selection.amountUsd);
  // The hasOwn tests look for the key, not its value, so even `quote: null` makes the answer
  // something other than a comparison.
  const isForIt =
    isAggAnswer(answer) &&
    answer.comparisonOnly === true &&
    answer.previewOnly === true &&
    answer.executable === false &&
    !Object.hasOwn(answer, 'quoteId') &&
    !Object.hasOwn(answer, 'quote') &&
    (answer.selectedVenue == null || answer.selectedVenue === 'all') &&
    answer.side === 'buy' &&
    amountAtomic !== null &&
    answer.amountAtomic === amountAtomic &&
    answer.outcomeIndex === selection.outcomeIndex &&
    sameText(answer.conditionId, selection.conditionId);
  if (!isForIt) return 'The venue comparison did not match this selection.';

  const { venueComparisons, matchedMarkets, warnings, fetchedAtMs, expiresAtMs } = answer;
  const incomplete = 'The provider returned an incomplete venue comparison.';
  const isWhole =
    isListOf(venueComparisons, comparisonRow) &&
    isListOf(matchedMarkets, isAtVenue) &&
    isListOf(warnings, isWarning) &&
    isFetchedBy(fetchedAtMs, now);
  if (!isWhole) return incomplete;
  if (!isFigure(expiresAtMs) || expiresAtMs <= now) return 'This venue comparison expired.';
  // Limits how far ahead an expiry may lie. Fetched at 1,000,000, a comparison may end at
  // 1,300,000 at the latest; one millisecond more makes it incomplete.
  return expiresAtMs <= fetchedAtMs + COMPARISON_MAX_LIFETIME_MS ? null : incomplete;
}

type Times = Pick<AggQuote, 'fetchedAtMs' | 'refreshAtMs' | 'expiresAtMs'>;

/** When to ask for a fresher quote. A time before the quote was priced tells nothing. */
export function quoteRefreshAt({ fetchedAtMs, refreshAtMs, expiresAtMs }: Times): number | null {
  if (!isFigure(refreshAtMs) || refreshAtMs < fetchedAtMs) return null;
  // A refresh time at or after the expiry would come too late to replace the quote, so it gives
  // null as well.
  return isFigure(expiresAtMs) && refreshAtMs >= expiresAtMs ? null : refreshAtMs;
}

const seedDueAt = (quote: Times) =>
  quoteRefreshAt(quote) ?? quote.fetchedAtMs + QUOTE_SEED_MAX_AGE_MS;

/** The last moment at which the quote may stand in for a new request. */
export function seedUntil(quote: Times): number {
  const { expiresAtMs } = quote;
  // Fetched at 0 with no refresh time and an expiry of 22,000, the quote is due at 20,000 but must
  // stop at 17,000, the smaller. Without an expiry the result is at most 0, which keeps the quote
  // from being reused.
  return Math.min(seedDueAt(quote), isFigure(expiresAtMs) ? expiresAtMs - QUOTE_SEED_MARGIN_MS : 0);
}

export function seedableQuote(
  quote: unknown,
  selection: TradeSelection,
  now: number,
): quote is AggQuote {
  // The order matters: validatePreview proves that the fetch time is a figure before seedUntil
  // adds to it. Quotes for a position exit are turned away at once, whatever their age.
  return (
    !selection.positionExit &&
    validatePreview(quote, selection, now) === null &&
    isAggAnswer(quote) &&
    quote.executable &&
    quote.status === 'quoted' &&
    quote.providerStatus === 'ok' &&
    typeof quote.quoteId === 'string' &&
    quote.quote !== null &&
    now < seedUntil(quote)
  );
}

/*
 * Turns quote replies into one row per venue: a price, or the reason there is none. rowsFrom reads
 * any quote for what it tells of every venue, ownRow reads the reply of a venue asked directly,
 * and compareRows reads a comparison. A price is given only with a complete basis and a quote
 * filled at that venue alone. A venue missing from the map means that the reply told nothing of
 * it, which differs from an unavailable row.
 */
import type { AggQuote, ComparisonRequest, QuoteTotals, TradeSelection } from '../money/quote';
import { usableQuote, validatePreview } from '../money/quoteChecks';
import { tradeAmountAtomic } from '../money/tradeAmounts';
import { BUY_QUOTE_VENUES } from '../server/endpoints/trading';
import { positiveFills } from './routeLegs';
import type { VenueComparisonQuote } from './venueReviewTypes';
import { emptySide, venueWarning } from './venueWarnings';

export type ComparisonRows = Map<string, VenueComparisonQuote>;
type PricedRow = Extract<VenueComparisonQuote, { status: 'ready' }>;
type Basis = PricedRow['basis'];

export const QUOTE_VENUES: readonly string[] = BUY_QUOTE_VENUES.filter((venue) => venue !== 'all');

export const LOADING: VenueComparisonQuote = {
  status: 'loading',
  reason: null,
  quote: null,
  basis: null,
};
export const paused = (
  reason: 'comparison_paused' | 'not_compared' = 'comparison_paused',
): VenueComparisonQuote => ({ status: 'paused', reason, quote: null, basis: null });
export const unavailable = (reason = 'comparison_unavailable'): VenueComparisonQuote => ({
  status: 'unavailable',
  reason,
  quote: null,
  basis: null,
});

/** A venue's own quote is filled at that venue alone. */
function isOwnQuote(quote: QuoteTotals | null | undefined, venue: string): quote is QuoteTotals {
  // Needs at least one real fill. Fills of 0 shares are ignored wherever they are, so 10 here and
  // 0 elsewhere passes, while 10 here and 1 elsewhere fails, as does a negative or non-finite
  // count.
  if (!usableQuote(quote) || positiveFills(quote).length === 0) return false;
  return quote.fills.every(
    ({ shares, venue: at }) =>
      shares === 0 || (Number.isFinite(shares) && shares > 0 && at === venue),
  );
}

function basisOf(
  { fetchedAtMs, expiresAtMs }: AggQuote,
  { conditionId, outcomeIndex, amountUsd }: ComparisonRequest,
  source: Basis['source'],
): Basis | null {
  const amountAtomic = tradeAmountAtomic(amountUsd);
  // Without a valid amount and a finite end there is no basis, and so no price: a row must say
  // what it was priced for and until when.
  if (amountAtomic === null || expiresAtMs === null || !Number.isFinite(expiresAtMs)) return null;
  return { conditionId, outcomeIndex, side: 'buy', amountAtomic, fetchedAtMs, expiresAtMs, source };
}

/**
 * The id is cleared and empty fills are removed, so the row carries prices but no quote that can
 * be referred to by id.
 */
const priced = (quote: QuoteTotals, basis: Basis): PricedRow => ({
  status: 'ready',
  reason: null,
  quote: { ...quote, id: null, fills: positiveFills(quote) },
  basis,
});

const isFilledQuote = ({ status, providerStatus }: AggQuote): boolean =>
  status === 'quoted' && providerStatus === 'ok';

/** What one quote tells of every venue. */
export function rowsFrom(
  reply: AggQuote,
  input: TradeSelection,
  source: Basis['source'],
): ComparisonRows {
  const { warnings, quote } = reply;
  const basis = basisOf(reply, input, source);
  const filled = new Set(positiveFills(quote).map(({ venue }) => venue));

  // Reasons against a venue are checked before its price, so a warning wins over a usable quote.
  // Two rows for one venue contradict each other and neither is used.
  function rowOf(venue: string): VenueComparisonQuote | null {
    const warning = venueWarning(warnings, venue);
    if (warning) return unavailable(warning);
    const [row, another] = reply.venueComparisons.filter((compared) => compared.venue === venue);
    if (another) return unavailable('conflicting_comparisons');
    if (row && (row.status !== 'ok' || row.reason)) return unavailable(row.reason || row.status);
    if (basis && isOwnQuote(row?.quote, venue)) return priced(row.quote, basis);
    // A route filled at one venue is also that venue's price. Once filled at two, it is the price
    // of neither, and only their comparison rows can help.
    const isOnly = filled.size === 1 && filled.has(venue) && isFilledQuote(reply);
    if (basis && isOnly && isOwnQuote(quote, venue)) return priced(quote, basis);
    const empty = emptySide(warnings, venue, 'buy');
    return empty ? unavailable(empty) : null;
  }
  return rowsOf(rowOf);
}

function rowsOf(rowOf: (venue: string) => VenueComparisonQuote | null): ComparisonRows {
  const rows: ComparisonRows = new Map();
  // Goes by the known venues, not by those in the reply, so unknown names are left out and the
  // order stays fixed.
  for (const venue of QUOTE_VENUES) {
    const row = rowOf(venue);
    if (row) rows.set(venue, row);
  }
  return rows;
}

/** The row of the venue that was asked itself: its price, or why it gives none. */
export function ownRow(
  reply: AggQuote,
  input: TradeSelection,
  venue: string,
  source: Basis['source'],
  now: number,
): VenueComparisonQuote {
  const warning = venueWarning(reply.warnings, venue);
  const basis = basisOf(reply, input, source);
  const isReady =
    validatePreview(reply, { ...input, venue }, now) === null &&
    isFilledQuote(reply) &&
    reply.executable &&
    !reply.previewOnly &&
    warning === null;
  if (isReady && basis && isOwnQuote(reply.quote, venue)) return priced(reply.quote, basis);
  const status = reply.providerStatus === 'ok' ? null : reply.providerStatus;
  // Takes the first reason that is not empty. If there is none, undefined lets the default of
  // unavailable apply.
  const reason = reply.reason || status || warning || emptySide(reply.warnings, venue, 'buy');
  return unavailable(reason || undefined);
}

/** What a comparison tells of every venue, and which ones list several markets and must be asked themselves. */
export function compareRows(
  answer: AggQuote,
  request: ComparisonRequest,
  listed: readonly string[],
): { rows: ComparisonRows; split: Set<string> } {
  const { warnings, amountAtomic } = answer;
  const split = new Set<string>();
  const found = basisOf(answer, request, 'compare');
  // The amount the comparison itself reports replaces the one computed from the request.
  const basis = found && { ...found, amountAtomic };

  function rowOf(venue: string): VenueComparisonQuote | null {
    const [row, another] = answer.venueComparisons.filter((compared) => compared.venue === venue);
    if (another) return unavailable('conflicting_comparisons');
    const status = row && (row.status === 'ok' ? null : row.status);
    // An empty reason still counts as a refusal and gets the general wording, while null with
    // status ok lets the checks go on.
    const reason = row?.reason || status || (row?.reason === '' ? 'comparison_unavailable' : null);
    const said = reason || venueWarning(warnings, venue);
    if (said) return unavailable(said);
    if (basis && isOwnQuote(row?.quote, venue)) return priced(row.quote, basis);
    const matched = answer.matchedMarkets.filter((market) => market.venue === venue);
    // Counts distinct markets: matches with ids a, a and b make two, and matches without an id are
    // not counted.
    const markets = new Set(matched.map(({ venueMarketId }) => venueMarketId).filter(Boolean));
    if (!row && markets.size > 1) {
      split.add(venue);
      // No row is set, which leaves the venue open as a gap until it is asked itself.
      return null;
    }
    const empty = emptySide(warnings, venue, 'buy');
    if (empty) return unavailable(empty);
    if (row) return unavailable('no_quote');
    // A venue that is matched or listed but not priced is shown as not compared; any other gets no
    // row.
    return matched.length > 0 || listed.includes(venue) ? paused('not_compared') : null;
  }
  // The split set is filled while rowsOf calls rowOf, so it is complete only after the rows are
  // built.
  return { rows: rowsOf(rowOf), split };
}

/*
 * Turns a trade, its current preview and the venues on offer into one model to display, and picks
 * a venue worth quoting early. The input is first reduced to a context, in which a stale or
 * mismatched preview no longer counts; a row is then built for each venue from that context. Rows
 * next pass through the comparison of single venues and then that of the Auto route, each
 * returning new rows where it adds marks, and are finally ordered. Money is compared for buys with
 * a budget in whole cents. The functions keep no state between calls, and time enters through the
 * now argument.
 */
import { shareHundredths } from '../markets/shares';
import type { AggQuote } from '../money/quote';
import { usableQuote } from '../money/quoteChecks';
import { serverNow } from '../server/serverClock';
import { positiveFills, routeLegs } from './routeLegs';
import { isHolding, type ReviewContext, reviewRow, same } from './venueReviewRow';
import type {
  RouteSaving,
  TradeBasis,
  TradeVenueReviewInput,
  TradeVenueReviewModel,
  VenueReviewRow,
  WorseQuote,
} from './venueReviewTypes';

/**
 * Serves both as the tolerance on a budget and as the least saving that counts.
 */
const HALF_CENT = 0.005;
/** A runner-up this close to the active venue may well be chosen next. */
const CLOSE_ENOUGH = 0.98;

/**
 * A row without a quote counts as zero shares, so it sorts last and can't become a contender.
 */
const metric = ({ quote }: VenueReviewRow): number => quote?.estimatedShares ?? 0;
const shown = (row: VenueReviewRow): number => shareHundredths(metric(row)) ?? 0;
/**
 * Subtracts whole hundredths before dividing, so the gap agrees with the figures on display: 11000
 * and 10000 give exactly 10.
 */
const gap = (a: VenueReviewRow, b: VenueReviewRow): number => (shown(a) - shown(b)) / 100;
/**
 * Requires a difference that is visible in hundredths and also larger than binary noise, since two
 * nearly equal figures can fall on either side of a hundredth.
 */
const more = (a: VenueReviewRow, b: VenueReviewRow): boolean =>
  shown(a) > shown(b) && !same(metric(a), metric(b));
/**
 * An unknown unit cost is never cheaper, so a missing price can't decide a comparison.
 */
const cheaper = ({ unitCostUsd: a }: VenueReviewRow, { unitCostUsd: b }: VenueReviewRow): boolean =>
  a !== null && b !== null && a < b && !same(a, b);
const cents = (dollars: number): number => Math.round(dollars * 100) / 100;

/**
 * Sorts a copy, because sort reorders its array in place and the callers still need the original
 * order of rows.
 */
const byShares = (rows: readonly VenueReviewRow[]): VenueReviewRow[] =>
  [...rows].sort((a, b) => metric(b) - metric(a));

/** Whether the row can be held against others: priced whole, within the budget. */
const countsWithin =
  (budgetUsd: number) =>
  (row: VenueReviewRow): boolean => {
    const { maxSpendUsd, unitCostUsd } = row;
    // With a budget of $55, a spend of $55.004 passes and $55.01 does not.
    const isWithin =
      maxSpendUsd !== null && maxSpendUsd > 0 && maxSpendUsd <= budgetUsd + HALF_CENT;
    return metric(row) > 0 && isWithin && unitCostUsd !== null && unitCostUsd > 0;
  };

/** A trade that is bound to a market and an amount; only buys are compared. */
function binding(
  action: TradeVenueReviewInput['action'],
  trade: TradeBasis | null | undefined,
): TradeBasis | null {
  // Sales end here as null, which later leaves them without a budget and so without a winner or a
  // saving.
  if (action !== 'buy' || !trade?.conditionId) return null;
  const { outcomeIndex, amountAtomic } = trade;
  // The amount must be plain digits with no sign, leading zero or fraction, so '0' and '055' are
  // refused.
  const isWhole = (outcomeIndex === 0 || outcomeIndex === 1) && /^[1-9]\d*$/.test(amountAtomic);
  return isWhole ? trade : null;
}

/** The amount of a buy in dollars, when it is one of whole cents. */
const budgetOf = (trade: TradeBasis | null): number | null =>
  trade && /^[1-9]\d{0,7}0000$/.test(trade.amountAtomic) ? Number(trade.amountAtomic) / 1e6 : null;

/**
 * Gives the preview back only if nothing is loading, it was made for this venue and side, and it
 * has not expired. Everything that can be confirmed depends on this result.
 */
function freshPreview(input: TradeVenueReviewInput, now: number): AggQuote | null {
  const { preview, loading, selectedVenue, action } = input;
  const isForIt =
    preview?.source === 'agg' && preview.selectedVenue === selectedVenue && preview.side === action;
  return !loading && isForIt && isHolding(preview, now) ? preview : null;
}

function contextOf(input: TradeVenueReviewInput, now: number) {
  const { action, selectedVenue, options, selectedQuote, loading } = input;
  const auto = selectedVenue === 'all';
  const venues = [...new Set(options)].filter((venue) => venue !== 'all');
  const fresh = freshPreview(input, now);
  // Both quotes must be usable, though it is the selected one that is returned. Without a fresh
  // preview the result is null, whatever was selected.
  const quote = usableQuote(fresh?.quote) && usableQuote(selectedQuote) ? selectedQuote : null;
  // An explicit checking flag, even false, takes precedence over loading, but a fresh preview ends
  // checking in either case.
  const checking = !fresh && (input.checking ?? loading);
  // Names the trade being moved to while its quote loads, so that venues' own prices can stand in
  // as estimates.
  const switching = !fresh && loading ? binding(action, input.switching) : null;
  const quoteBasis = fresh ?? switching;
  // While checking, the plain trade is held back, so no prices are matched to it before the answer
  // is in.
  const tradeBasis = quoteBasis ?? (checking ? null : binding(action, input.trade));

  const filled = [...new Set(positiveFills(quote).map(({ venue }) => venue))];
  const split = auto && filled.length > 1;
  const [only = null] = filled;
  // A route that fills at one venue is shown as that venue, provided it is on offer; otherwise the
  // Auto row has to carry the quote.
  const soleVenue = filled.length === 1 && only && venues.includes(only) ? only : null;
  // With venues on offer but no quote yet, Auto gets no row of its own and the active venue is
  // null.
  const hasAutoRow = auto && (split || (quote !== null && !soleVenue) || venues.length === 0);
  const autoVenue = hasAutoRow ? 'all' : soleVenue;
  const context: ReviewContext = {
    input,
    now,
    fresh,
    quote,
    checking,
    switching,
    quoteBasis,
    tradeBasis,
    activeVenue: auto ? autoVenue : selectedVenue,
    route: split ? routeLegs(quote, action === 'sell') : [],
  };
  return {
    context,
    auto,
    split,
    soleVenue,
    rowVenues: hasAutoRow && options.includes('all') ? ['all', ...venues] : venues,
    budgetUsd: action === 'buy' ? budgetOf(tradeBasis) : null,
  };
}

type Comparison = {
  rows: VenueReviewRow[];
  contenders: string[];
  bestVenue: string | null;
  worse: WorseQuote | null;
};

/**
 * Finds two separate things: a best venue, which needs every row to be priced within the budget,
 * and a better venue than the selected one, which needs just that pair. One unpriced row therefore
 * rules out a winner but not a warning.
 */
function compareVenues(rows: VenueReviewRow[], budgetUsd: number, auto: boolean): Comparison {
  const counts = countsWithin(budgetUsd);
  const ranked = byShares(rows.filter(counts));
  const [first, second] = ranked;
  const isBest =
    first !== undefined &&
    second !== undefined &&
    ranked.length === rows.length &&
    more(first, second) &&
    !rows.some((row) => cheaper(row, first));
  // Under Auto nobody picked a venue, so there is no choice to call worse.
  const selected = auto ? undefined : ranked.find((row) => row.selected);
  // The ranking runs from most shares down, so the first match is the largest gain that doesn't
  // cost more per share.
  const better = selected && ranked.find((row) => more(row, selected) && !cheaper(selected, row));
  return {
    rows: isBest
      ? rows.map((row) => ({ ...row, best: row === first, difference: gap(first, row) }))
      : rows,
    contenders: ranked.map(({ venue }) => venue),
    bestVenue: isBest ? first.venue : null,
    worse: better
      ? {
          venue: better.venue,
          name: better.name,
          difference: gap(better, selected),
          selected: metric(selected),
          best: metric(better),
          unit: 'shares',
          budgetUsd,
        }
      : null,
  };
}

type RouteComparison = {
  rows: VenueReviewRow[];
  saving: RouteSaving | null;
  uncompared: boolean;
};

/** What the Auto route gives beyond the best venue alone. */
function compareRoute(rows: VenueReviewRow[], budgetUsd: number, split: boolean): RouteComparison {
  const counts = countsWithin(budgetUsd);
  const route = rows.find((row) => row.selected);
  const nothing = { rows, saving: null, uncompared: false };
  if (!route || !counts(route)) return nothing;
  const others = rows.filter((row) => row !== route && row.venue !== 'all');
  // Flags a split route as uncompared only when other rows exist and all of them are unavailable;
  // a row still checking leaves the question open.
  if (split && others.length > 0 && others.every(({ status }) => status === 'unavailable'))
    return { ...nothing, uncompared: true };

  // Equal share counts are settled by the lower unit cost, so the saving is measured against the
  // strongest single venue.
  const candidates = others
    .filter(counts)
    .sort((a, b) => metric(b) - metric(a) || (a.unitCostUsd ?? 0) - (b.unitCostUsd ?? 0));
  const marked = rows.map((row) =>
    split && candidates.includes(row) && more(route, row)
      ? { ...row, fewerThanRoute: gap(route, row) }
      : row,
  );
  const [top] = candidates;
  const beats = top && more(route, top) && !cheaper(top, route);
  return {
    rows: marked,
    saving: beats ? savingOver(top, route, budgetUsd) : null,
    uncompared: false,
  };
}

function savingOver(
  top: VenueReviewRow,
  route: VenueReviewRow,
  budgetUsd: number,
): RouteSaving | null {
  // Prices the route's shares at the single venue's unit cost. A missing figure becomes NaN, which
  // the test below turns into no saving.
  const aloneCostUsd = metric(route) * (top.unitCostUsd ?? Number.NaN);
  const routeCostUsd = route.maxSpendUsd ?? Number.NaN;
  // Rounds both amounts before subtracting, then rounds the result again to remove binary residue:
  // 60.5 - 55 gives 5.5.
  const savedUsd = cents(cents(aloneCostUsd) - cents(routeCostUsd));
  if (!(savedUsd >= HALF_CENT) || !Number.isFinite(savedUsd)) return null;
  return {
    venue: top.venue,
    name: top.name,
    extraShares: gap(route, top),
    routeShares: metric(route),
    aloneShares: metric(top),
    aloneCostUsd,
    routeCostUsd,
    savedUsd,
    budgetUsd,
  };
}

function ordered(rows: VenueReviewRow[], leading: string | null): VenueReviewRow[] {
  const lead = rows.find(({ venue }) => venue === leading);
  return lead ? [lead, ...rows.filter((row) => row !== lead)] : rows;
}

/** Everything that the review of venues shows and allows. */
export function buildTradeVenueReview(
  input: TradeVenueReviewInput,
  now = serverNow(),
): TradeVenueReviewModel {
  const { context, auto, split, soleVenue, rowVenues, budgetUsd } = contextOf(input, now);
  const { fresh, quote, switching, activeVenue, route } = context;
  const rows = rowVenues.map((venue) => reviewRow(venue, context));
  // An estimate never passes, because it exists only while there is no fresh preview.
  const canConfirm =
    quote !== null &&
    fresh?.executable === true &&
    fresh.previewOnly === false &&
    fresh.status === 'quoted' &&
    typeof fresh.quoteId === 'string' &&
    fresh.quoteId !== '' &&
    input.options.includes(input.selectedVenue);
  const estimate = rows.find((row) => row.estimate)?.quote ?? null;

  // A split route is left to the route comparison, as its Auto row would otherwise compete with
  // the venues it is made of.
  const canCompare = !split && rows.length > 1 && (canConfirm || estimate || switching);
  const compared: Comparison =
    budgetUsd !== null && canCompare
      ? compareVenues(rows, budgetUsd, auto)
      : { rows, contenders: [], bestVenue: null, worse: null };
  const routed: RouteComparison =
    budgetUsd !== null && auto && canConfirm
      ? compareRoute(compared.rows, budgetUsd, split)
      : { rows: compared.rows, saving: null, uncompared: false };
  const { contenders, bestVenue, worse } = compared;
  // The best venue leads; failing that, the sole venue of a confirmable Auto route does, and
  // otherwise the order of the options stays.
  return {
    rows: ordered(routed.rows, bestVenue ?? (canConfirm && auto && !split ? soleVenue : null)),
    quote,
    activeVenue,
    auto,
    split,
    canConfirm,
    bestVenue,
    worse,
    estimate,
    contenders,
    route: [...route],
    saving: routed.saving,
    uncompared: routed.uncompared,
  };
}

/** The venue whose quote is worth fetching before the person may switch to it. */
export function warmVenueFor(model: TradeVenueReviewModel): string | null {
  const { canConfirm, estimate, activeVenue, bestVenue, worse, contenders, rows } = model;
  if (!canConfirm || estimate || !activeVenue) return null;
  // Falls from the overall winner to the better venue, then to the contender with the most shares.
  // A split route has no contenders and so yields null.
  const candidate = bestVenue ?? worse?.venue ?? contenders[0] ?? null;
  if (candidate !== null && candidate !== activeVenue)
    return candidate === 'all' ? null : candidate;
  // Reached when the active venue already leads, or when there is no candidate. With 100 shares
  // active, a runner-up needs at least 98.
  const runnerUp = contenders.find((venue) => venue !== 'all' && venue !== activeVenue);
  const sharesAt = (venue: string | undefined) =>
    rows.find((row) => row.venue === venue)?.quote?.estimatedShares;
  const [active, next] = [sharesAt(activeVenue), sharesAt(runnerUp)];
  const isClose =
    active !== undefined && next !== undefined && active > 0 && next >= CLOSE_ENOUGH * active;
  return runnerUp !== undefined && isClose ? runnerUp : null;
}

/*
 * Builds the row for one venue: its quote, its status and, when it is unavailable, the reason.
 * What the server's preview and the venue's own price say is first gathered into findings, and the
 * row then chooses between the live quote and a found one. Status is decided after the quote,
 * since any quote at all makes the row 'quoted', and the reason is worked out last. Rows share a
 * read-only context and don't look at each other, so marks that depend on other rows start out
 * empty here.
 */
import { own } from '../lib/record';
import { sameText } from '../lib/sameText';
import { isFigure } from '../lib/shape';
import { CLOCK_SLACK_MS } from '../money/evidence';
import type { AggQuote, QuoteTotals } from '../money/quote';
import { usableQuote } from '../money/quoteChecks';
import { positiveFills, tradeReviewVenueName } from './routeLegs';
import type {
  RouteLeg,
  TradeBasis,
  TradeVenueReviewInput,
  VenueComparisonQuote,
  VenueReviewRow,
} from './venueReviewTypes';
import { emptySide, emptySideWarning, regionRestricted, venueWarning } from './venueWarnings';

/** What every row of one review is judged by. */
export type ReviewContext = {
  input: TradeVenueReviewInput;
  now: number;
  /** The preview, as long as it holds. */
  fresh: AggQuote | null;
  /**
   * The live quote for the active venue; null unless a fresh preview backs it.
   */
  quote: QuoteTotals | null;
  checking: boolean;
  switching: TradeBasis | null;
  /**
   * The fresh preview or the trade being switched to. When set, a buy without a price can read as
   * unavailable rather than merely not compared.
   */
  quoteBasis: TradeBasis | null;
  /**
   * Wider than quoteBasis: it can also be the plain trade on the input, which is enough to match a
   * venue's own price.
   */
  tradeBasis: TradeBasis | null;
  /**
   * Null under Auto when no route has settled and there are venues to list, so no row is selected.
   */
  activeVenue: string | null;
  route: readonly RouteLeg[];
};

/**
 * An absolute floor that governs up to about 560 million; beyond that the relative term in same is
 * the larger one.
 */
const LEAST_DIFFERENCE = 0.000001;

/** Whether two figures differ by no more than the noise of binary fractions. */
export const same = (a: number, b: number): boolean =>
  Math.abs(a - b) <= Math.max(LEAST_DIFFERENCE, Math.abs(a) * 8 * Number.EPSILON);

/** A quote holds from when it was priced, give or take the clocks, until it expires. */
export const isHolding = (
  { fetchedAtMs, expiresAtMs }: Pick<AggQuote, 'fetchedAtMs' | 'expiresAtMs'>,
  now: number,
): boolean =>
  isFigure(fetchedAtMs) &&
  fetchedAtMs <= now + CLOCK_SLACK_MS &&
  isFigure(expiresAtMs) &&
  expiresAtMs > now;

const isAloneAt = (quote: QuoteTotals, venue: string): boolean => {
  const fills = positiveFills(quote);
  // The length check matters, because every returns true for an empty list and a quote without
  // fills would pass for any venue.
  return fills.length > 0 && fills.every((fill) => fill.venue === venue);
};

/** The venue's own price, where it was asked for the same trade. */
function gapQuote(
  entry: VenueComparisonQuote | undefined,
  venue: string,
  { input, tradeBasis, now }: ReviewContext,
): QuoteTotals | null {
  if (input.action !== 'buy' || !tradeBasis || entry?.status !== 'ready') return null;
  const { basis, quote } = entry;
  // Side, amount, market and outcome must all match and the price must not have expired; a price
  // for $54 says nothing exact about a $55 trade.
  const isForTrade =
    basis.side === 'buy' &&
    basis.amountAtomic === tradeBasis.amountAtomic &&
    sameText(basis.conditionId, tradeBasis.conditionId) &&
    basis.outcomeIndex === tradeBasis.outcomeIndex &&
    isHolding(basis, now);
  return isForTrade && usableQuote(quote) && isAloneAt(quote, venue) ? quote : null;
}

/** A sale compares only where it sells exactly the shares that were asked. */
function sellsAll(quote: QuoteTotals, venue: string, fresh: AggQuote | null): boolean {
  // Converts millionths to shares, so 10000000 asks for 10. Without a fresh preview this is NaN,
  // and the comparison below fails.
  const asked = Number(fresh?.amountAtomic) / 1_000_000;
  return isAloneAt(quote, venue) && same(quote.estimatedShares, asked);
}

/** What the server and the venue's own price say about one venue. */
function findingsAt(venue: string, context: ReviewContext) {
  const { input, fresh } = context;
  const { action } = input;
  const warning = venueWarning(fresh?.warnings, venue);
  const comparisons = (fresh?.venueComparisons ?? []).filter((row) => row.venue === venue);
  const [first] = comparisons;
  // Exactly one answer is accepted: with two entries for a venue there is no telling which one
  // applies. The loose null check also lets an undefined reason through.
  const isClean =
    warning === null && comparisons.length === 1 && first?.status === 'ok' && first.reason == null;
  const compared = isClean && usableQuote(first?.quote) ? first.quote : null;
  // The venue's own price may fill in when the server gave no comparison, or an ok one with an
  // unusable quote. It can't override a warning or a failed comparison.
  const needsOwnPrice = warning === null && (comparisons.length === 0 || (isClean && !compared));
  const entry = own(input.comparisonQuotes ?? {}, venue);
  const refusal = entry?.status === 'unavailable' ? entry.reason : null;
  // A sale that leaves shares unsold loses its quote here but still counts as compared, so its row
  // can end as 'not_compared'.
  const isTrusted = compared && (action === 'buy' || sellsAll(compared, venue, fresh));
  return {
    entry,
    needsOwnPrice,
    quote: isTrusted ? compared : needsOwnPrice ? gapQuote(entry, venue, context) : null,
    isWarned: warning !== null,
    isCompared: comparisons.length > 0,
    isClean,
    isRegionBlocked:
      [warning, refusal].some(regionRestricted) ||
      comparisons.some(
        ({ reason, status }) => regionRestricted(reason) || regionRestricted(status),
      ),
    isEmpty:
      emptySide(fresh?.warnings, venue, action) !== null || emptySideWarning(refusal, action),
  };
}

export function reviewRow(venue: string, context: ReviewContext): VenueReviewRow {
  const { input, checking, switching, quoteBasis, activeVenue, route } = context;
  const { action, selectedVenue, refusal } = input;
  const isBuy = action === 'buy';
  const isAuto = selectedVenue === 'all';
  const isChosen = venue === selectedVenue;
  const selected = venue === activeVenue;
  const found = findingsAt(venue, context);
  const { entry, isEmpty, isRegionBlocked } = found;

  // During a switch the selected row has no live quote, so it falls back to a found one, which is
  // then marked as an estimate.
  const isLive = selected && !switching;
  // A found quote is copied with its id set to null, so it can't be taken for the quote to
  // confirm.
  const quote = isLive ? context.quote : found.quote && { ...found.quote, id: null };
  const sold = !isBuy && isAuto ? positiveFills(context.quote) : [];
  // Adds up the fills at this venue, as a route may fill there more than once.
  const routeShares = sold.reduce((sum, fill) => sum + (fill.venue === venue ? fill.shares : 0), 0);

  function buyStatus(): VenueReviewRow['status'] {
    const isOpen = !selected && !isEmpty;
    if (quoteBasis) {
      const isAwaited = !selected && found.needsOwnPrice && input.comparisonQuotes != null;
      // A missing entry counts as still loading, but only if a record of own prices was supplied
      // at all.
      if (isAwaited && (!entry || entry.status === 'loading')) return 'checking';
      return isAwaited && isOpen && entry?.status === 'paused' ? 'not_compared' : 'unavailable';
    }
    // With no priced trade yet, a venue stays open unless something already rules it out, so the
    // row doesn't look refused too early.
    const mayTrade = isOpen && !isRegionBlocked && entry?.status !== 'unavailable';
    return mayTrade && (!found.isCompared || found.isClean) ? 'not_compared' : 'unavailable';
  }
  function sellStatus(): VenueReviewRow['status'] {
    // The chosen venue reaches this point without a quote of its own, so it is unavailable and not
    // merely uncompared.
    const isRuledOut = isChosen || found.isWarned || (found.isCompared && !found.isClean);
    if (isRuledOut) return 'unavailable';
    if (routeShares > 0) return 'in_route';
    return isEmpty ? 'unavailable' : 'not_compared';
  }
  function statusOf(): VenueReviewRow['status'] {
    if (quote) return 'quoted';
    // During a switch only the chosen row shows as checking; for a sale at a chosen venue, the
    // other rows don't wait either.
    if (checking && (isBuy || isChosen || isAuto) && (!switching || isChosen)) return 'checking';
    return isBuy ? buyStatus() : sellStatus();
  }
  function reasonOf(): string | null {
    // A refusal concerns the chosen venue, so other rows ignore it and give their own reasons.
    if (isChosen && refusal) return regionRestricted(refusal) ? 'region_restricted' : refusal;
    if (isRegionBlocked) return 'region_restricted';
    if (!isEmpty) return null;
    return isBuy ? 'no_sellers' : 'no_buyers';
  }

  const status = statusOf();
  const spend = isBuy ? quote?.totalUsd : undefined;
  // NaN stands for no holding: buys set it directly, and a venue missing from the holdings is
  // meant to end the same way, as null in the row.
  const held = isBuy ? Number.NaN : Number(own(input.holdings ?? {}, venue));
  // Spend and unit cost are filled for buys alone: $55 for 110 shares gives 0.5. Sales keep null
  // in both, which also keeps them out of the money comparisons.
  return {
    venue,
    name: tradeReviewVenueName(venue),
    selected,
    autoSelected: selected && isAuto && venue !== 'all',
    quote,
    best: false,
    difference: null,
    maxSpendUsd: isFigure(spend) && spend >= 0 ? spend : null,
    unitCostUsd: quote && isFigure(spend) && spend > 0 ? spend / quote.estimatedShares : null,
    reason: status === 'unavailable' ? reasonOf() : null,
    status,
    heldShares: isFigure(held) && held > 0 ? held : null,
    routeShares: routeShares > 0 ? routeShares : null,
    estimate: selected && switching !== null && quote !== null,
    inRoute: route.some((leg) => leg.venue === venue),
    fewerThanRoute: null,
  };
}

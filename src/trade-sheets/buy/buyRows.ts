/*
 * Shapes quote totals and venue comparisons into rows for display. summaryRows gives the same
 * three rows with or without a quote, while costRows gives null when there is no breakdown, so
 * that the caller can say so. comparisonRows completes the list of venues, and comparisonReason
 * puts the state of one such row into words.
 */
import { displayedShareQuantity } from '../../markets/shares';
import { displayMoney } from '../../money/format';
import type { AggQuote, QuoteTotals, VenueComparisonRow } from '../../money/quote';
import { minimumOrderOf } from '../../money/quoteRefusals';
import { quoteReason } from '../../trading/quoteReason';
import type { FactoidRow } from '../FactoidList';
import { payoutCaption } from '../sideLabels';

/**
 * Zero counts as an amount; undefined, NaN, infinities and negatives don't.
 */
const isAmount = (value: number | undefined): value is number =>
  value !== undefined && Number.isFinite(value) && value >= 0;

export function summaryRows(
  quote: QuoteTotals | null,
  outcome: string,
  adds: boolean,
): FactoidRow[] {
  const { subtotalUsd, estimatedShares } = quote ?? {};
  // The payout is coloured only when there is a share count behind it; spreading false adds no
  // tone.
  const hasShares = isAmount(estimatedShares);
  return [
    {
      label: adds ? 'Added value' : 'Purchase value',
      value: displayMoney(subtotalUsd),
      strong: true,
    },
    {
      label: payoutCaption(outcome),
      value: displayMoney(displayedShareQuantity(estimatedShares)),
      ...(hasShares && { tone: 'up' }),
    },
    {
      label: 'Max loss before fees',
      value: displayMoney(isAmount(subtotalUsd) ? subtotalUsd : null),
    },
  ];
}

/** Null where the quote doesn't say what its cost is made of. */
export function costRows(quote: QuoteTotals | null): FactoidRow[] | null {
  const fees = quote?.feeBreakdown;
  if (!fees) return null;
  // A fee that the breakdown leaves out keeps its row, with an undefined amount for displayMoney
  // to render.
  const rows: [string, number | undefined][] = [
    ['Trade cost', quote.subtotalUsd],
    ['Venue fees', fees.venueFeesUsd],
    ['Bridge fees', fees.bridgeFeesUsd],
    ['Execution gas', fees.executionGasUsd],
    ['App fee', fees.appFeeUsd],
    ['Setup costs', fees.setupCostsUsd],
  ];
  // A missing reserve counts as 0, and only a reserve above zero gets a row.
  const { executionReserveUsd = 0 } = fees;
  if (executionReserveUsd > 0) rows.push(['Execution reserve (not a fee)', executionReserveUsd]);
  return rows.map(([label, amount]) => ({ label, value: displayMoney(amount) }));
}

/** What every matched venue would give, also those that nobody priced. */
export function comparisonRows(preview: AggQuote | null): VenueComparisonRow[] {
  if (!preview) return [];
  const { venueComparisons, matchedMarkets } = preview;
  // The sets drop repeats but keep the order of first appearance: with A compared and A, B, B
  // matched, the result is A's own row and then one "unavailable" row for B.
  const compared = new Set(venueComparisons.map(({ venue }) => venue));
  const rest = new Set(matchedMarkets.map(({ venue }) => venue));
  return [
    ...venueComparisons,
    ...[...rest]
      .filter((venue) => !compared.has(venue))
      .map((venue) => ({
        venue,
        status: 'unavailable',
        reason: 'Comparison unavailable',
        quote: null,
      })),
  ];
}

export function comparisonReason(row: VenueComparisonRow): string | null {
  const { venue, venueMarketOutcomeId, status, reason } = row;
  // A minimum is worded only when it belongs to this very venue and outcome. Otherwise the row
  // falls back to its reason, or to its status where the reason is empty.
  const minimum = status === 'min_order_size_violated' ? minimumOrderOf(row.minimumOrder) : null;
  const isOwn = minimum?.venue === venue && minimum.venueMarketOutcomeId === venueMarketOutcomeId;
  if (isOwn) return quoteReason(status, undefined, minimum);
  return quoteReason(reason || status);
}

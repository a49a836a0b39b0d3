/*
 * Writes the notes that stand beside a usable quote: one where it buys clearly less than was
 * asked, one where a venue with a better price was left out. Both return null where there is
 * nothing to say or a needed value is missing.
 */
import { displayMoney } from '../money/format';
import type { AggQuote, QuoteTotals } from '../money/quote';
import { routeFallbackOf } from '../money/quoteRefusals';
import { quoteAmount } from '../money/quoteState';
import { isVenueId } from '../money/venueNames';

const LEAST_FILLED_PART = 0.9;

export function shortFillNote(
  totals: Pick<QuoteTotals, 'totalUsd' | 'subtotalUsd'> | null,
  amountText: string,
): string | null {
  // A missing total or an unreadable amount becomes NaN, which fails the comparisons below, so no
  // note is made.
  const spend = totals?.totalUsd ?? totals?.subtotalUsd ?? Number.NaN;
  const amount = Number(quoteAmount(amountText) ?? Number.NaN);
  // Nine tenths of $13 are $11.70, not the binary fraction just above.
  const least = Number((LEAST_FILLED_PART * amount).toFixed(6));
  // For $10 the limit is $9: a spend of $8.99 gets the note and $9.00 doesn't.
  const isShort = Number.isFinite(spend) && spend > 0 && spend < least;
  return isShort
    ? `Only ${displayMoney(spend)} of ${displayMoney(amount)} can be bought near the current price. Confirm buys only that amount.`
    : null;
}

/**
 * Three names give "A, B and C", two give "A and B", and one stands alone.
 */
export function joinNames(names: readonly string[]): string {
  const last = names.slice(-2).join(' and ');
  return [...names.slice(0, -2), last].join(', ');
}

/** Says which venues were left out because the balance can't fund an order there. */
export function routeFallbackNote(
  preview: Pick<AggQuote, 'routeFallback' | 'quote'> | null,
  nameOf: (venue: string) => string,
): string | null {
  const fallback = routeFallbackOf(preview?.routeFallback);
  if (!fallback?.used) return null;
  // A name equal to the id means that the venue has no display name, and such venues are left out
  // of the text.
  const isNamed = (venue: string) => nameOf(venue) !== venue;
  const excluded = fallback.excludedVenues.filter(isNamed);
  // One venue can appear in several fills, and the set names it once.
  const filled = new Set((preview?.quote?.fills ?? []).map(({ venue }) => venue));
  const shown = [...filled].filter(
    (venue) => isVenueId(venue) && isNamed(venue) && !fallback.excludedVenues.includes(venue),
  );
  if (excluded.length === 0 || shown.length === 0) return null;
  const names = (venues: string[]) => joinNames(venues.map(nameOf));
  return `Best price was on ${names(excluded)}, which can’t be funded from your balance. Showing ${names(shown)}.`;
}

/*
 * Groups a quote's fills into one leg per venue and gives those legs their names, colours and
 * percentages for display. Fills without a positive, finite share count are dropped first, so the
 * divisions by shares and by the total have no zero to meet. A leg's dollar figures turn null, not
 * partial, when one of its fills lacks them.
 */
import { venueLook } from '../markets/venueLooks';
import type { QuoteFill, QuoteTotals } from '../money/quote';
import { venueDisplayName } from '../money/venueNames';
import type { RouteLeg } from './venueReviewTypes';

const OTHER_COLORS = ['#2563eb', '#84cc16', '#7c3aed', '#f97316'] as const;

export const tradeReviewVenueName = (venue: string): string =>
  venue === 'all' ? 'Auto routing' : venueDisplayName(venue);

export function routeColor(route: readonly RouteLeg[], venue: string): string {
  // A venue outside the route has index -1, which is raised to 0. Positions wrap round the list,
  // so the fifth leg without a colour of its own, at place 4, gets the first colour again.
  const place = Math.max(
    0,
    route.findIndex((leg) => leg.venue === venue),
  );
  return (
    venueLook(venue)?.routeColor ?? OTHER_COLORS[place % OTHER_COLORS.length] ?? OTHER_COLORS[0]
  );
}

export const percent = ({ part }: Pick<RouteLeg, 'part'>): string => `${Math.round(part * 100)}%`;

export const positiveFills = (quote: QuoteTotals | null | undefined): QuoteFill[] =>
  (quote?.fills ?? []).filter(({ shares }) => Number.isFinite(shares) && shares > 0);

/** The sum of one figure over all fills; null as soon as one of them lacks it. */
function sumOf(fills: readonly QuoteFill[], figure: 'subtotalUsd' | 'venueFeeUsd'): number | null {
  let sum = 0;
  for (const fill of fills) {
    const value = fill[figure];
    if (value === undefined || !Number.isFinite(value) || value < 0) return null;
    sum += value;
  }
  return sum;
}

const sharesOf = (fills: readonly QuoteFill[]): number =>
  fills.reduce((sum, { shares }) => sum + shares, 0);

/** A quote's fills venue by venue, the largest part first. */
export function routeLegs(quote: QuoteTotals | null, isSell: boolean): RouteLeg[] {
  const fills = positiveFills(quote);
  const total = sharesOf(fills);
  const legs = [...new Set(fills.map(({ venue }) => venue))].map((venue): RouteLeg => {
    const part = fills.filter((fill) => fill.venue === venue);
    const shares = sharesOf(part);
    const subtotal = sumOf(part, 'subtotalUsd');
    const feeUsd = sumOf(part, 'venueFeeUsd');
    // A subtotal of 6 and a fee of 0.1 on 10 shares give an average of 0.6 and a cost of 6.1. A
    // subtotal of 0 leaves no average price.
    return {
      venue,
      name: tradeReviewVenueName(venue),
      shares,
      part: shares / total,
      avgPrice: subtotal ? subtotal / shares : null,
      costUsd: isSell || subtotal === null || feeUsd === null ? null : subtotal + feeUsd,
      feeUsd,
    };
  });
  return legs.sort((a, b) => b.shares - a.shares);
}

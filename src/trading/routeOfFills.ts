/*
 * Turns an order's fills into one leg per venue, or into null when they don't account for the
 * whole order. Sums stay in bigint millionths until they have been compared with the filled size,
 * so that check is exact; only the finished legs hold plain numbers.
 */
import { isRecord } from '../lib/record';
import { venueDisplayName } from '../money/venueNames';
import type { AggOrder, AggOrderFill } from '../server/records/trading';
import { atomicOf, executionPrice, notExecuted } from './orderFills';
import type { RouteLeg } from './venueReviewTypes';

const MAX_FILLS = 100;

type Group = { shares: bigint; dollars: bigint | null };

function dollarsOf(order: AggOrder, fill: AggOrderFill, shares: bigint): bigint | null {
  // A recorded amount of 0 is read as unknown. For other sides, shares and price are both in
  // millionths, so one scale is divided out: 2_000_000n at 500_000n gives 1_000_000n.
  if (order.side === 'buy') return atomicOf(fill.filledAmountRaw) || null;
  const price = executionPrice(fill.executionPriceRaw);
  return price && (shares * price) / 1_000_000n;
}

/** Where an order was filled that went to several venues, the largest part first. */
export function filledRoute(order: AggOrder | null): RouteLeg[] | null {
  if (!order) return null;
  const { source, fills } = order;
  const size = atomicOf(order.filledSizeAtomic);
  if (source !== 'agg' || notExecuted(order) || !size || !Array.isArray(fills)) return null;
  if (fills.length < 2 || fills.length > MAX_FILLS) return null;

  const groups = new Map<string, Group>();
  let total = 0n;
  for (const fill of fills) {
    const shares = isRecord(fill) ? atomicOf(fill.actualSharesRaw) : null;
    if (shares === null) return null;
    // Skipped before the venue is checked, so an empty fill can't spoil the route.
    if (shares === 0n) continue;
    if (typeof fill.venue !== 'string' || fill.venue.trim() === '') return null;
    const dollars = dollarsOf(order, fill, shares);
    const group = groups.get(fill.venue) ?? { shares: 0n, dollars: 0n };
    // One unknown amount makes the venue's dollars null for good, while its shares still count.
    groups.set(fill.venue, {
      shares: group.shares + shares,
      dollars: group.dollars === null || dollars === null ? null : group.dollars + dollars,
    });
    total += shares;
  }
  if (total !== size || groups.size < 2) return null;

  const legs = [...groups].map(([venue, group]): RouteLeg => {
    const shares = Number(group.shares) / 1e6;
    const costUsd = group.dollars === null ? null : Number(group.dollars) / 1e6;
    return {
      venue,
      name: venueDisplayName(venue),
      shares,
      part: Number(group.shares) / Number(total),
      costUsd,
      avgPrice: costUsd ? costUsd / shares : null,
      feeUsd: null,
    };
  });
  return legs.sort((a, b) => b.shares - a.shares);
}

/*
 * Splits each position by the venues that hold it. Parts with the same venue, market and outcome
 * are merged first; then a position with one part stays one row, an open one with several becomes
 * one row with legs, and a closed or empty one becomes a row for each part. Entry prices and sale
 * dates come from the position's recorded orders, which are cleaned and sorted once and then
 * cached. What can't be told for a single part is given as null, not estimated.
 */
import { groupedOnce } from '../lib/groupBy';
import { isFigure } from '../lib/shape';
import { venueName } from '../money/venueNames';
import type { AggPosition, InsightsOrder } from '../server/records/insights';
import type { Holding, VenueLeg } from './holding';

type VenuePart = AggPosition['venues'][number];

/** What is less counts as nothing held. */
export const DUST_SHARES = 0.01;
/**
 * Slack for rounding: in shares when a sale is checked against what is held, as a fraction of the
 * size when the result is.
 */
const MILLIONTH = 0.000001;
const ATOMIC = /^(?:0|[1-9]\d{0,15})$/;

/**
 * Raw amounts are whole millionths written as text: "1500000" gives 1.5. A sign, a decimal point,
 * a leading zero or more than 16 digits gives null, which callers must keep apart from a true 0.
 */
const amountOf = (raw: unknown) =>
  typeof raw === 'string' && ATOMIC.test(raw) ? Number(raw) / 1e6 : null;
const distinct = (names: string[]) => [...new Set(names)];

const byPosition = groupedOnce(({ positionId }: InsightsOrder) => positionId);

export const ordersOf = ({ id }: AggPosition, orders: readonly InsightsOrder[]) =>
  byPosition(orders).get(id) ?? [];

type Fill = InsightsOrder & { shares: number };

/**
 * Keyed by the array of a position's orders, so a hit needs that very array again; weak keys let
 * the fills go together with the orders.
 */
const heldFills = new WeakMap<readonly InsightsOrder[], readonly Fill[]>();

/** The recorded fills of a position, the oldest first. Each of its venues asks for them. */
function fillsOf(position: AggPosition, orders: readonly InsightsOrder[]): readonly Fill[] {
  // An order whose share count is missing or unreadable counts as 0 and is dropped. The sort runs
  // on a new array, so the caller's orders keep their sequence.
  const own = ordersOf(position, orders);
  const fills =
    heldFills.get(own) ??
    own
      .map((order) => ({ ...order, shares: amountOf(order.sharesRaw) ?? 0 }))
      .filter(({ shares }) => shares > 0)
      .sort((a, b) => (a.createdAt === b.createdAt ? 0 : a.createdAt < b.createdAt ? -1 : 1));
  heldFills.set(own, fills);
  return fills;
}

/** What a share at one venue cost, or null where the recorded fills don't explain what is held. */
export function venueEntryPrice(
  position: AggPosition,
  { venue, venueMarketId, size }: VenuePart,
  orders: readonly InsightsOrder[],
): number | null {
  // Replays the fills at average cost: a purchase adds shares and cost, a sale takes away cost in
  // proportion. Buying 10 for 4 and 10 for 6, then selling 5, leaves 15 shares at a cost of 7.5,
  // thus 0.5 each. The replay depends on the fills being in order of time.
  let held = 0;
  let cost = 0;
  for (const fill of fillsOf(position, orders)) {
    // A fill that names no market is taken to belong to the part asked about.
    if (fill.venue !== venue || (fill.venueMarketId ?? venueMarketId) !== venueMarketId) continue;
    const paid = amountOf(fill.costRaw);
    // One unknown cost spoils the average, so no price is given at all. This holds for sales too,
    // although their proceeds don't enter the cost.
    if (paid === null) return null;
    if (fill.side === 'buy') {
      held += fill.shares;
      cost += paid;
    } else {
      // Selling more than was recorded as bought means that earlier fills are missing, so later
      // ones can't be trusted to give the cost.
      if (fill.shares > held + MILLIONTH) return null;
      const left = Math.max(0, held - fill.shares);
      cost = held > 0 ? (cost * left) / held : 0;
      held = left;
    }
  }
  // The replay must end at the size held, within 0.0001 shares or, above 100 shares, a millionth
  // of the size: 0.001 for 1000. The check on held keeps an empty part from dividing by zero.
  const isExplained = Math.abs(held - size) <= Math.max(0.0001, size * MILLIONTH);
  return held > 0 && isExplained ? cost / held : null;
}

/**
 * Names each venue among the parts that is not in held, with the date of its last sale. Despite
 * the name a venue may be listed without any sale; soldAt is then null.
 */
export function soldVenues(
  position: AggPosition,
  parts: readonly VenuePart[],
  held: ReadonlySet<string>,
  orders: readonly InsightsOrder[],
): NonNullable<Holding['venueSold']> {
  const sales = fillsOf(position, orders).filter(({ side }) => side === 'sell');
  return distinct(parts.map(({ venue }) => venue))
    .filter((venue) => !held.has(venue))
    .map((venue) => {
      // Takes the latest sale, as the fills run from oldest to newest.
      const soldAt = sales.findLast((sale) => sale.venue === venue)?.createdAt ?? null;
      // A venue can have several parts, and all of them must be empty before it counts as paid
      // out; even a trace of shares rules that out.
      const isEmpty = parts.every((part) => part.venue !== venue || !(part.size > 0));
      // What has won and was never sold has been claimed.
      const paidOut = position.winner === true && soldAt === null && isEmpty;
      return { venue, soldAt, ...(paidOut && { paidOut }) };
    });
}

/**
 * Parts are the same only if venue, market and outcome all agree, so one venue can still have
 * several. The first of each keeps its place.
 */
function mergedParts(venues: readonly VenuePart[]): VenuePart[] {
  const merged: VenuePart[] = [];
  for (const part of venues) {
    const same = merged.find(
      ({ venue, venueMarketId, venueMarketOutcomeId }) =>
        venue === part.venue &&
        venueMarketId === part.venueMarketId &&
        venueMarketOutcomeId === part.venueMarketOutcomeId,
    );
    // Adds to the copy pushed below, so the caller's parts keep their sizes.
    if (same) same.size += part.size;
    else merged.push({ ...part });
  }
  return merged;
}

/** All of it is held at one market of one venue, whose figures are those of the whole. */
export const isUndivided = ({ agg }: Holding): boolean =>
  mergedParts(agg?.venues ?? []).length <= 1;

/** The figures of one venue's part, which nobody keeps. */
const UNKNOWN = {
  currentPrice: null,
  totalPnlUsd: null,
  realizedPnlUsd: null,
  unrealizedPnlUsd: null,
};

/**
 * The whole position narrowed to one part. The unknown figures must come after the spread, or the
 * part would show the price and profit of the whole. Only the value of an empty part is certain:
 * 0.
 */
const partOf = (agg: AggPosition, part: VenuePart): AggPosition => ({
  ...agg,
  ...UNKNOWN,
  shares: part.size,
  venues: [part],
  costBasisUnknown: true,
  valueUsd: part.size === 0 ? 0 : null,
  pnlReason: null,
});

/** What is held of a position, as one at each venue. */
export const heldParts = (agg: AggPosition): AggPosition[] =>
  mergedParts(agg.venues)
    .filter(({ size }) => size > 0)
    .map((part) => partOf(agg, part));

/** One venue's part of a closed position. */
function partRow(holding: Holding, agg: AggPosition, part: VenuePart): Holding {
  // All four ids go into the row's positionId, since the rows split from one position would
  // otherwise share one.
  const { venue, venueMarketId, venueMarketOutcomeId, size } = part;
  const own = partOf(agg, part);
  return {
    ...holding,
    ...UNKNOWN,
    positionId: JSON.stringify([agg.id, venue, venueMarketId, venueMarketOutcomeId]),
    venue: venueName(venue),
    currentSharesBalance: size,
    avgEntryPrice: null,
    currentValueUsd: own.valueUsd,
    venueScoped: true,
    venueMetricsUnavailable: true,
    agg: own,
  };
}

/** One row with a leg for each venue that holds enough to count. */
function rowWithLegs(
  holding: Holding,
  agg: AggPosition,
  parts: readonly VenuePart[],
  orders: readonly InsightsOrder[],
): Holding {
  const positive = parts.filter(({ size }) => size > 0);
  const sizeable = positive.filter(({ size }) => size >= DUST_SHARES);
  // Parts below the dust limit count only when no part reaches it, so a position that holds
  // anything has at least one leg: 0.003 and 0.004 shares give two legs and no dust.
  const held = sizeable.length > 0 ? sizeable : positive;
  const dust = positive.filter((part) => !held.includes(part));
  // Only venues with a leg count as held here, so a venue left with dust is listed both as dust
  // and as sold.
  const sold = soldVenues(agg, parts, new Set(held.map(({ venue }) => venue)), orders);
  const { currentPrice, currentValueUsd } = holding;
  // Legs are valued only if the position itself has both a price and a value; otherwise each gets
  // null, not 0.
  const isPriced = isFigure(currentPrice) && isFigure(currentValueUsd);
  const venueLegs = held
    .map(
      (part): VenueLeg => ({
        venue: part.venue,
        venueMarketOutcomeId: part.venueMarketOutcomeId,
        shares: part.size,
        entryPrice: venueEntryPrice(agg, part, orders),
        valueUsd: isPriced ? part.size * currentPrice : null,
      }),
    )
    .sort((a, b) => b.shares - a.shares);
  return {
    ...holding,
    venue: distinct(venueLegs.map(({ venue }) => venueName(venue))).join(' + '),
    venueLegs,
    ...(dust.length > 0 && {
      venueDust: dust.map(({ venue, size }) => ({ venue, shares: size })),
    }),
    ...(sold.length > 0 && { venueSold: sold }),
  };
}

/**
 * One constant array, so that calls without orders share the same key for what is grouped by
 * array.
 */
const NO_ORDERS: readonly InsightsOrder[] = [];

/** Tells of each position what is held at which venue. */
export const venueHoldings = (holdings: readonly Holding[], orders = NO_ORDERS): Holding[] =>
  holdings.flatMap((holding) => {
    const { agg } = holding;
    const parts = mergedParts(agg?.venues ?? []);
    // Without any venue parts there is nothing to split, and the holding is passed on as it is.
    if (!agg || parts.length === 0) return [holding];
    const [only, ...others] = parts;
    if (only && others.length === 0) {
      const venue = venueName(only.venue);
      // The same object is returned if it already names its venue and nothing was merged;
      // otherwise the copy carries the venue's name and the merged part.
      const isTold = agg.venues.length === 1 && holding.venue === venue;
      return [isTold ? holding : { ...holding, venue, agg: { ...agg, venues: parts } }];
    }
    // An open position whose parts are all empty is split into rows too, just as a closed one.
    const isHeld = agg.status !== 'closed' && parts.some(({ size }) => size > 0);
    return isHeld
      ? [rowWithLegs(holding, agg, parts, orders)]
      : parts.map((part) => partRow(holding, agg, part));
  });

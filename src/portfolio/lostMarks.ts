/*
 * Puts back the price, value and unrealized profit of a position whose order book has emptied
 * since the last read. carryLostMarks first checks that both reads are whole, in order and of the
 * same user, and that cash hasn't moved since the earlier one; then it pairs positions by id, and
 * carried judges each pair. A carried row can be the source of the next carry, so origins
 * remembers by object when its mark was first read. A copy of such a row has no origin there and
 * passes only with a healthy book of its own.
 */
import { groupBy } from '../lib/groupBy';
import { isFigure } from '../lib/shape';
import { timeOf } from '../money/evidence';
import type { AggPosition, InsightsSnapshot } from '../server/records/insights';
import type { InsightsData } from './insightsData';

export const LOST_MARK_CARRY_MS = 1_800_000;
const ROUNDING = 0.000001;

/** When the mark of a carried position was read: carried on and on, it must still end. */
const origins = new WeakMap<AggPosition, string>();

/**
 * A NaN on either side makes this false, so a broken figure counts as a mismatch.
 */
const near = (a: number, b: number) => Math.abs(a - b) < ROUNDING;

/** The same holding in the same state; anything traded or decided since gives another key. */
function holdingKey(position: AggPosition): string {
  // Prices and values stay out of the key, since they are what gets lost. Missing flags count as
  // false and missing figures as null, and the venue parts are sorted, so neither an omitted field
  // nor another order of venues looks like a change.
  const { id, targetMarketId, outcome, status, redeemStatus, winner, payoutEligible } = position;
  return JSON.stringify([
    id,
    targetMarketId,
    outcome,
    status,
    redeemStatus,
    winner,
    payoutEligible,
    position.shares,
    position.averageEntryPrice,
    position.costBasisUnknown ?? false,
    position.immaterialResidual ?? false,
    position.realizedPnlUsd ?? null,
    position.pnlBasis ?? null,
    position.pnlEstimated ?? null,
    position.venues
      .map(({ venue, venueMarketId, venueMarketOutcomeId, size }) =>
        JSON.stringify([venue, venueMarketId, venueMarketOutcomeId, size]),
      )
      .sort(),
  ]);
}

/**
 * The three marks must be null together; with one figure left the position is shown as it came. A
 * decided or redeemable position is refused too, because an old trading price says nothing about
 * its payout.
 */
function hasLostMark(position: AggPosition): boolean {
  const { immaterialResidual, costBasisUnknown, valuationEstimated } = position;
  const marks = [position.currentPrice, position.valueUsd, position.unrealizedPnlUsd];
  return (
    position.status === 'active' &&
    position.shares > 0 &&
    ![immaterialResidual, costBasisUnknown, valuationEstimated].includes(true) &&
    position.priceSource === 'orderbook' &&
    position.bookQuality === 'empty' &&
    marks.every((mark) => mark === null) &&
    (position.totalPnlUsd ?? null) === null &&
    position.winner === null &&
    position.redeemStatus === 'ineligible' &&
    !position.payoutEligible
  );
}

function hasGoodMark(position: AggPosition): boolean {
  const { currentPrice: price, valueUsd: value, unrealizedPnlUsd: unrealized, shares } = position;
  const isHealthy =
    position.priceSource === 'orderbook' &&
    position.bookQuality === 'healthy' &&
    position.valuationEstimated !== true;
  // A carried row has the empty book of its newer read and would fail the health test, so its
  // entry in origins lets it through for another round.
  if (!origins.has(position) && !isHealthy) return false;
  if (!isFigure(price) || !isFigure(value) || !isFigure(unrealized)) return false;
  if (price < 0 || price > 1 || value < 0) return false;
  // The figures must agree with each other: 100 shares bought at 0.40 and priced at 0.55 need a
  // value of 55 and an unrealized profit of 55 - 40 = 15.
  const cost = shares * position.averageEntryPrice;
  return near(value, shares * price) && near(value - cost, unrealized);
}

function carried(before: AggPosition, now: AggPosition): AggPosition | null {
  if (!hasLostMark(now) || !hasGoodMark(before)) return null;
  if (holdingKey(before) !== holdingKey(now)) return null;
  const hadTotal = isFigure(before.totalPnlUsd);
  // With a total before, the new read must blame missing prices for its absence; without one, both
  // reads must give the same reason. Another reason means that more than the mark has changed.
  const reason = hadTotal ? 'POSITION_PRICES_UNAVAILABLE' : (before.pnlReason ?? null);
  if ((now.pnlReason ?? null) !== reason) return null;
  const { currentPrice, valueUsd, unrealizedPnlUsd, totalPnlUsd, pnlReason = null } = before;
  // Everything but the marks comes from the new read. The total and its reason are put back
  // together, so that a restored total doesn't keep the reason for its absence.
  return {
    ...now,
    currentPrice,
    valueUsd,
    unrealizedPnlUsd,
    ...(hadTotal && { totalPnlUsd, pnlReason }),
    valuationEstimated: true,
  };
}

/** By id; one that occurs twice can't be told apart. */
function distinct(positions: readonly AggPosition[]): Map<string, AggPosition> {
  const groups = [...groupBy(positions, ({ id }) => id).values()];
  return new Map(
    groups.flatMap((group) => (group.length === 1 ? group.map((each) => [each.id, each]) : [])),
  );
}

/**
 * A position whose order book has emptied keeps its last good price for half an hour, marked as
 * an estimate: a thin night must not wipe a figure from the screen.
 */
export function carryLostMarks(
  previous: InsightsData | null,
  snapshot: InsightsSnapshot,
  cashMovedAt: number,
): AggPosition[] {
  const { positions, userId } = snapshot;
  const earlier = previous?.source === 'agg' ? previous.agg : null;
  if (!previous || earlier?.source !== 'agg' || snapshot.source !== 'agg') return positions;
  if (previous.userId !== userId || earlier.userId !== userId) return positions;
  const isWhole = [earlier, snapshot].every(({ coverage }) => coverage.positions.complete);
  const readAt = timeOf(snapshot.observedAt);
  // The comparison is negated so that a time that is NaN ends here as well.
  if (!isWhole || !(timeOf(earlier.observedAt) <= readAt)) return positions;
  if (!isFigure(previous.readAt) || !(cashMovedAt < previous.readAt)) return positions;

  const before = distinct(previous.positions.flatMap(({ agg }) => agg ?? []));
  const now = distinct(positions);
  const next = positions.map((position) => {
    // An id must occur once in both reads, or a mark could land on the wrong one of two rows.
    const match = now.has(position.id) ? before.get(position.id) : undefined;
    const marked = match && carried(match, position);
    if (!match || !marked) return position;
    // The age runs from the first good read and not from the last carry: a mark read at 12:00 and
    // carried at 12:20 is 31 minutes old at 12:31 and ends, though the earlier snapshot is just 11
    // minutes old.
    const origin = origins.get(match) ?? earlier.observedAt;
    const age = readAt - timeOf(origin);
    if (!(age >= 0 && age <= LOST_MARK_CARRY_MS)) return position;
    origins.set(marked, origin);
    return marked;
  });
  // With nothing carried, the snapshot's own array goes back, so a comparison by identity sees no
  // change.
  return next.some((position, at) => position !== positions[at]) ? next : positions;
}

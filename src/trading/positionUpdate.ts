/*
 * Tells how a finished buy changed a position that was already held, with shares, average price
 * and money invested before and after. The order's fills are matched to trade rows in the current
 * snapshot, which gives the position, and an earlier snapshot without the order gives the state
 * before. The change in shares must then equal the filled size, and the trades in both snapshots
 * must differ by this order's alone. A check that fails gives null, so no half-proved figures are
 * shown.
 */
import { isRecord } from '../lib/record';
import { displayShares } from '../markets/shares';
import { displayMoney, displaySharePrice } from '../money/format';
import type { AggPosition, InsightsOrder, InsightsSnapshot } from '../server/records/insights';
import type { AggOrder } from '../server/records/trading';
import { atomicOf, notExecuted } from './orderFills';

export type PositionFigures = { shares: string; avgPrice: string; invested: string };

export type PositionUpdate = {
  /** Dollars. */
  added: string;
  payoutShares: number;
  before: PositionFigures;
  after: PositionFigures;
};

const MAX_FILLS = 100;
/**
 * A hundredth of a share in millionths. A smaller holding counts as having held nothing before.
 */
const LEAST_HELD = 10_000n;
/**
 * How far a share count times 1e6 may lie from a whole number, to allow for binary fractions.
 */
const ROUNDING = 0.001;

/** Atomic text of up to 18 digits. */
export const shortAtomic = (value: unknown): bigint | null =>
  typeof value === 'string' && value.length <= 18 ? atomicOf(value) : null;

/**
 * Drops entries that aren't records, so the code below can take rows apart without failing.
 */
const rowsOf = <T>(rows: readonly T[]): T[] => rows.filter((row) => isRecord(row));

/**
 * Trades missing from a partial snapshot couldn't be noticed later, so positions and orders must
 * both be marked complete. The date must parse too, because snapshots are compared by time.
 */
function isComplete(snapshot: InsightsSnapshot | null, userId: string): boolean {
  if (!isRecord(snapshot)) return false;
  const { source, timeframe, coverage, positions, orders, observedAt } = snapshot;
  return (
    source === 'agg' &&
    snapshot.userId === userId &&
    timeframe === 'lifetime' &&
    coverage?.positions?.complete === true &&
    coverage.orders?.complete === true &&
    Array.isArray(positions) &&
    Array.isArray(orders) &&
    !Number.isNaN(Date.parse(observedAt))
  );
}

/**
 * The same holding in three forms: micros for exact comparison, figures for display, and cents for
 * the difference in money.
 */
type Held = { micros: bigint; shares: number; figures: PositionFigures; cents: number };

function heldOf(position: AggPosition): Held | null {
  const { status, settled, costBasisUnknown, shares, averageEntryPrice: price } = position;
  if (status !== 'active' || settled === true || costBasisUnknown === true) return null;
  if (!Number.isFinite(shares) || shares <= 0 || !Number.isFinite(price) || price < 0) return null;
  const micros = Math.round(shares * 1e6);
  // 0.1234567 shares is 123456.7 millionths, which is 0.3 off a whole number and so refused.
  if (!Number.isSafeInteger(micros) || Math.abs(shares * 1e6 - micros) > ROUNDING) return null;
  const invested = displayMoney(price * shares);
  // The cents are taken from the text that is shown, so "$6.30" gives 630 and the difference
  // agrees with what the reader sees. A text in another form gives null.
  const [, dollars, cents] = /^\$(\d{1,15})\.(\d\d)$/.exec(invested) ?? [];
  if (dollars === undefined) return null;
  return {
    micros: BigInt(micros),
    shares,
    figures: { shares: displayShares(shares), avgPrice: displaySharePrice(price), invested },
    cents: Number(`${dollars}${cents}`),
  };
}

/**
 * Two rows for one position leave it open which is right, so neither is used.
 */
function onlyHeld({ positions }: InsightsSnapshot, positionId: string): Held | null {
  const [position, ...more] = rowsOf(positions).filter(({ id }) => id === positionId);
  return position && more.length === 0 ? heldOf(position) : null;
}

/**
 * A size that is zero or can't be read doesn't count as a trade.
 */
const isTraded = ({ sharesRaw }: InsightsOrder): boolean => Boolean(shortAtomic(sharesRaw));

const tradedOn = ({ orders }: InsightsSnapshot, positionId: string): Set<string> =>
  new Set(
    rowsOf(orders)
      .filter((row) => row.positionId === positionId && isTraded(row))
      .map(({ id }) => id),
  );

/** The one position that the fills went to, if the recorded trades agree with every fill. */
function filledPosition(order: AggOrder, journal: readonly InsightsOrder[]): string | null {
  const { fills } = order;
  const size = shortAtomic(order.filledSizeAtomic);
  if (!size || !Array.isArray(fills) || fills.length === 0 || fills.length > MAX_FILLS) return null;
  // Fills that executed nothing are left out, as they need no matching trade row.
  const legs = rowsOf(fills).filter((fill) => shortAtomic(fill.actualSharesRaw));
  const sum = legs.reduce((total, leg) => total + (shortAtomic(leg.actualSharesRaw) ?? 0n), 0n);
  const isDistinct = (ids: readonly string[]) => new Set(ids).size === ids.length;
  // The legs must make up the whole filled size, and a repeated orderId could let one trade row
  // stand for two legs.
  if (sum !== size || !isDistinct(legs.map(({ orderId }) => orderId))) return null;
  if (!isDistinct(journal.map(({ id }) => id))) return null;

  const matches = legs.map((leg) =>
    journal.find(
      ({ id, side, venue, sharesRaw }) =>
        Boolean(id && venue) &&
        id === leg.orderId &&
        side === 'buy' &&
        venue === leg.venue &&
        shortAtomic(sharesRaw) === shortAtomic(leg.actualSharesRaw),
    ),
  );
  // The first match names the position and the rest must agree with it. A leg without a match is
  // undefined and fails the check below.
  const positionId = matches[0]?.positionId;
  const isOne = matches.every((row) => row !== undefined && row.positionId === positionId);
  const others = journal.filter((row) => !matches.includes(row));
  // A further traded row under the same order would mean that the order did more than its fills
  // say.
  return positionId && isOne && !others.some(isTraded) ? positionId : null;
}

/**
 * How a buy changed a position that was held before: only where two snapshots prove that nothing
 * else did.
 */
export function positionUpdate(
  order: AggOrder | null,
  earlier: readonly InsightsSnapshot[] | null,
  current: InsightsSnapshot | null,
  userId: string,
): PositionUpdate | null {
  if (!order) return null;
  const { orderId, state, terminal, createdAt } = order;
  const isDone = terminal === true && (state === 'filled' || state === 'settled');
  if (order.source !== 'agg' || order.side !== 'buy' || !isDone || notExecuted(order)) return null;
  const created = Date.parse(createdAt ?? '');
  if (Number.isNaN(created) || !current || !isComplete(current, userId)) return null;

  const journalOf = ({ orders }: InsightsSnapshot) =>
    rowsOf(orders).filter(({ journalOrderId }) => journalOrderId === orderId);
  const journal = journalOf(current);
  const positionId = filledPosition(order, journal);
  // Picks the last entry in list order that qualifies, so it is the most recent one only if the
  // list runs from oldest to newest. The snapshot must be strictly older than the order and hold
  // none of its rows.
  const past = earlier?.findLast(
    (snapshot) =>
      snapshot !== current &&
      isComplete(snapshot, userId) &&
      Date.parse(snapshot.observedAt) < created &&
      journalOf(snapshot).length === 0,
  );
  if (!positionId || !past) return null;

  const after = onlyHeld(current, positionId);
  const before = onlyHeld(past, positionId);
  // Money invested has to grow as well. Equal or falling cents would give an added amount of zero
  // or less.
  if (!after || !before || before.micros < LEAST_HELD || after.cents <= before.cents) return null;
  // Shares that came or went in another way would show up here as a difference from the filled
  // size.
  if (after.micros - before.micros !== shortAtomic(order.filledSizeAtomic)) return null;

  const known = tradedOn(past, positionId);
  const now = tradedOn(current, positionId);
  const own = new Set(journal.map(({ id }) => id));
  // An earlier trade that is gone from the current snapshot means that the two can't be compared.
  if (![...known].every((id) => now.has(id))) return null;
  // Trades that are new since then must belong to this order.
  if (![...now].every((id) => known.has(id) || own.has(id))) return null;

  // Whole cents keep the three figures in step: 630 − 400 = 230, told as $2.30.
  const cents = after.cents - before.cents;
  return {
    added: `$${Math.floor(cents / 100)}.${String(cents % 100).padStart(2, '0')}`,
    payoutShares: after.shares,
    before: before.figures,
    after: after.figures,
  };
}

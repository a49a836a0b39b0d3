/*
 * Decides when an order is worth another reading and how two readings are combined. nextReread
 * looks at what is still open and gives the time to the next mark of the visit. settledOver then
 * ranks how much each reading knows about fees and cashback, and lets the newer one win unless it
 * knows less. Both work only on the values passed in, so the caller keeps the clock and the last
 * order.
 */
import { recordedAtomicUsd } from '../../money/atomic';
import type { AggOrder } from '../../server/records/trading';
import { shortAtomic } from '../../trading/positionUpdate';
import { receiptFigures } from './figures';

/**
 * Marks counted from the start of the visit, not pauses between readings: after 5 seconds the next
 * reading is due in 5 more, at 10.
 */
export const RECEIPT_RECHECK_MS = [4_000, 10_000, 20_000, 60_000] as const;
export const CASHBACK_RECHECK_MS = [20_000, 60_000] as const;
export const RECEIPT_RECHECK_WINDOW_MS = 600_000;

/** An order whose time of creation can't be read counts as `unknown` says. */
export function isYoung({ createdAt }: AggOrder, now: number, unknown: boolean): boolean {
  const created = Date.parse(createdAt ?? '');
  // Exactly ten minutes is no longer young. A creation time ahead of `now` gives a negative age
  // and counts as young.
  return Number.isNaN(created) ? unknown : now - created < RECEIPT_RECHECK_WINDOW_MS;
}

/** How long until an order is worth reading again; null once its figures are as good as they get. */
export function nextReread(
  order: AggOrder,
  isAgg: boolean,
  elapsedMs: number,
  now: number,
): number | null {
  const figures = receiptFigures(order, isAgg);
  // An unreadable creation time counts as young here, so such an order is still read again. The
  // marks end that after a minute.
  if (!isAgg || !figures.terminal || figures.notExecuted || !isYoung(order, now, true)) return null;
  const isOpen = order.orderType === 'market' && (figures.mayComplete || figures.failedUnfilled);
  // Open fees come first. Without them only a pending cashback is a reason to go on, with its
  // later and fewer marks.
  if (!isOpen && order.cashback?.state !== 'pending') return null;
  const marks = isOpen ? RECEIPT_RECHECK_MS : CASHBACK_RECHECK_MS;
  // Strictly greater, so a reading exactly on a mark moves to the next one and can't return a wait
  // of 0.
  const mark = marks.find((each) => each > elapsedMs);
  return mark === undefined ? null : mark - elapsedMs;
}

const hasFill = (order: AggOrder): boolean => Boolean(recordedAtomicUsd(order.filledSizeAtomic));

/**
 * Higher means more is known: 3 for a total, 2 for a fee alone. A sale is judged by its net
 * proceeds, because that is its total.
 */
function feeRank(order: AggOrder): number {
  const total = order.side === 'sell' ? order.netProceedsAtomic : order.totalCostAtomic;
  if (shortAtomic(total) !== null) return 3;
  if (shortAtomic(order.feeAtomic) !== null) return 2;
  return order.feeCompletenessReason === 'history_unavailable' ? 0 : 1;
}

/**
 * Pending ranks below the three final states but above a missing or unknown one, so it can't
 * replace an outcome.
 */
function cashbackRank({ cashback }: AggOrder): number {
  if (cashback?.state === 'pending') return 1;
  return ['earned', 'none', 'not_credited'].includes(cashback?.state ?? '') ? 2 : 0;
}

/** A later reading never takes back what an earlier one showed. */
export function settledOver(previous: AggOrder, next: AggOrder): AggOrder {
  const wasFilled = ['filled', 'settled', 'partial'].includes(previous.state) && hasFill(previous);
  // A fill that was seen outweighs a later failure without one, so the newer reading is dropped as
  // a whole.
  if (wasFilled && next.state === 'failed' && !hasFill(next)) return previous;
  const { costAtomic, feeAtomic, totalCostAtomic, netProceedsAtomic } = previous;
  const { feeState, feeCompletenessReason, feeDetails, cashback } = previous;
  // The money fields move as one group, so a total isn't mixed with a fee from another reading. On
  // equal ranks nothing is spread and the newer values stay.
  return {
    ...next,
    ...(feeRank(previous) > feeRank(next) && {
      costAtomic,
      feeAtomic,
      totalCostAtomic,
      netProceedsAtomic,
      feeState,
      feeCompletenessReason,
      feeDetails,
    }),
    ...(cashbackRank(previous) > cashbackRank(next) && { cashback }),
  };
}

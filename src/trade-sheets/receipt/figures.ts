/*
 * Reads an order once into a flat set of amounts and flags, so that the fee texts and notes judge
 * it by the same tests. The facts build on each other from the top: whether the order was
 * executed, whether it is over, whether anything filled, and from those the states of fee and
 * total.
 */
import { recordedAtomicUsd } from '../../money/atomic';
import { displayReceiptPrincipal } from '../../money/format';
import type { AggOrder } from '../../server/records/trading';
import { closedUnexecuted, isOrderOver, orderFillValue } from '../../trading/orderFills';
import {
  hasSmallTerminalRemainder,
  partialBuyReason,
  partialBuyRemainder,
  partialBuyUnfilledShares,
  partialSellReason,
  partialSellRemainder,
} from '../../trading/partialFills';
import {
  regionRefusalClosed,
  submissionFailure,
  submissionFailureClosed,
  submissionFailureWaiting,
} from '../../trading/submissionFailure';

/** What one reading of an order says. A figure that it doesn't state is null. */
export function receiptFigures(order: AggOrder, isAgg: boolean, refusal?: unknown) {
  const { state, side, feeState, feeCompletenessReason } = order;
  const notExecuted = isAgg && closedUnexecuted(order);
  // Not the plain opposite of `notExecuted`: outside agg both are false, and so are the flags
  // built on `executed`.
  const executed = isAgg && !notExecuted;
  // Amounts of an unexecuted order are dropped even if its record carries them, so they can't
  // appear as money traded.
  const amount = (atomic: unknown) => (notExecuted ? null : recordedAtomicUsd(atomic));

  const isSale = side === 'sell';
  const terminal = isOrderOver(order, isAgg);
  const done = terminal && (state === 'filled' || state === 'settled');
  const filledShares = amount(order.filledSizeAtomic);
  // Unknown shares and zero shares both count as no fill. The average price relies on this, as it
  // divides by the shares: 6 dollars over 10 shares gives 0.6.
  const hasFill = filledShares !== null && filledShares > 0;
  const fillValue = notExecuted ? null : orderFillValue(order);
  const fee = amount(order.feeAtomic);
  // A failed order without a fill has no fees to wait for, so this switches off both `feesPending`
  // and `mayComplete`.
  const failedUnfilled = executed && terminal && state === 'failed' && !hasFill;

  // The order's own total is trusted only once it is over and has a fill. Sales read the net
  // proceeds, other orders the total cost.
  const finalTotal =
    isAgg && terminal && hasFill
      ? amount(isSale ? order.netProceedsAtomic : order.totalCostAtomic)
      : null;
  // Outside agg the total is worked out here: a fill of 10 with a fee of 0.2 gives 10.2. If either
  // is unknown, so is the sum.
  const legacyTotal = fillValue !== null && fee !== null ? fillValue + fee : null;
  const displayTotal = isAgg ? finalTotal : legacyTotal;

  const feesPending = executed && !failedUnfilled && feeState === 'pending';
  const feeHistoryMissing = executed && feeCompletenessReason === 'history_unavailable';
  // The same 'unavailable' state splits by its reason. An incomplete breakdown may still be filled
  // in and sets `mayComplete`; a total marked as unreported doesn't.
  const breakdownMissing =
    executed && feeState === 'unavailable' && feeCompletenessReason === 'breakdown_incomplete';

  // One failure feeds two fields: `waitingFailure` while the order is still open, and
  // `closedFailure` once it is known not to have been executed. There it comes before a region
  // refusal.
  const failure = isAgg ? submissionFailure(order) : null;
  const saleRemainder = isAgg ? partialSellRemainder(order) : null;
  const isFilled = executed && done && hasFill;
  return {
    isAgg,
    isSale,
    notExecuted,
    terminal,
    done,
    hasFill,
    failedUnfilled,
    filledShares,
    fillValue,
    averagePrice: hasFill && fillValue !== null ? fillValue / filledShares : null,
    fee,
    finalTotal,
    displayTotal,
    principal: displayReceiptPrincipal(
      fillValue,
      fee,
      isSale ? finalTotal : displayTotal,
      isSale ? 'sell' : 'buy',
    ),
    feesPending,
    feeHistoryMissing,
    totalUnreported:
      executed && feeState === 'unavailable' && feeCompletenessReason === 'final_total_unreported',
    feeMissing: executed && terminal && hasFill && fee === null,
    breakdownMissing,
    /** Another reading may bring fee figures that this one lacks. */
    mayComplete: !failedUnfilled && (feesPending || feeHistoryMissing || breakdownMissing),
    smallRemainder: isAgg && hasSmallTerminalRemainder(order),
    completeFill: isFilled && (side === 'buy' || side === 'sell'),
    completeBuy: isFilled && side === 'buy',
    partialBuy: executed && terminal && state === 'partial' && side === 'buy' && hasFill,
    maximumSpend:
      isAgg && order.orderType === 'market' && side === 'buy'
        ? amount(order.requestedAmountAtomic)
        : null,
    saleRemainder,
    requestedShares: saleRemainder && amount(order.requestedAmountAtomic),
    buyRemainder: isAgg ? partialBuyRemainder(order) : null,
    unfilledShares: isAgg ? partialBuyUnfilledShares(order) : null,
    fillReason: isAgg ? (partialSellReason(order) ?? partialBuyReason(order)) : null,
    waitingFailure: failure && !terminal ? submissionFailureWaiting(failure) : null,
    closedFailure: notExecuted
      ? (submissionFailureClosed(failure) ?? regionRefusalClosed(refusal, order))
      : null,
  };
}

/**
 * Derived from the returned object, so a figure added there reaches its users without a second
 * declaration.
 */
export type ReceiptFigures = ReturnType<typeof receiptFigures>;

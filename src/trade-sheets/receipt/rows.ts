/*
 * Turns an order, its figures and its fees into the label-and-value rows of a receipt. receiptRows
 * builds the main rows and detailRows the finer ones; both branch on the same outcome flags of
 * ReceiptFigures and share small row builders. Conditions are written inline as falsy entries,
 * which `present` drops at the end. The two lists complement each other: a fee or total that
 * receiptRows skips because it is null can turn up in detailRows instead, so a change to a branch
 * in one needs a look at its counterpart.
 */
import { displayedShareQuantity, displayShares } from '../../markets/shares';
import { recordedAtomicUsd } from '../../money/atomic';
import {
  displayMoney,
  displayRewardCents,
  displaySharePrice,
  rewardCashable,
} from '../../money/format';
import type { AggOrder } from '../../server/records/trading';
import { shortAtomic } from '../../trading/positionUpdate';
import type { FactoidRow } from '../FactoidList';
import { payoutCaption } from '../sideLabels';
import { feeText, type ReceiptFees, reportedFeeRows } from './fees';
import type { ReceiptFigures } from './figures';

/**
 * shownReceipt.ts finds the cashback row by this label to keep it out of the shared message, so
 * the row and that filter must go on using the same constant.
 */
export const CASHBACK = 'Cashback reward';

type Rows = readonly (FactoidRow | false | null | undefined)[];

const present = (rows: Rows): FactoidRow[] => rows.filter((row) => !!row);

const CASHBACK_STATES = { pending: 'Pending', none: 'None', not_credited: 'Not credited' } as const;

/**
 * Gives a row only for a complete or partial buy. An earned reward whose amount reads as null or
 * zero gets no row at all, and the plus sign and "up" tone are kept for amounts that
 * rewardCashable accepts.
 */
function cashbackRow({ cashback }: AggOrder, figures: ReceiptFigures): FactoidRow | null {
  if (!cashback || !(figures.completeBuy || figures.partialBuy)) return null;
  const { state, earnedAtomic } = cashback;
  if (state === 'earned') {
    if (!recordedAtomicUsd(earnedAtomic)) return null;
    const value = displayRewardCents(earnedAtomic);
    return rewardCashable(earnedAtomic)
      ? { label: CASHBACK, value: `+${value}`, tone: 'up' }
      : { label: CASHBACK, value };
  }
  // Narrows the state to the keys of CASHBACK_STATES; a state outside them would otherwise show an
  // undefined value.
  if (state !== 'pending' && state !== 'none' && state !== 'not_credited') return null;
  return { label: CASHBACK, value: CASHBACK_STATES[state] };
}

/** A share pays a dollar, unless every fill tells what it pays. */
function payoutIfWon(order: AggOrder, { filledShares }: ReceiptFigures): number | null {
  // Fills whose share count is unreadable or zero are left out, so a missing payout on such a fill
  // cannot spoil the sum below.
  const fills = (Array.isArray(order.fills) ? order.fills : []).filter((fill) =>
    shortAtomic(fill?.actualSharesRaw),
  );
  let shares = 0n;
  let payout: bigint | null = 0n;
  for (const fill of fills) {
    const toWin = shortAtomic(fill.actualToWinRaw);
    shares += shortAtomic(fill.actualSharesRaw) ?? 0n;
    // One unreadable payout makes the sum null for good. Fills that read as 3n and 2n shares with
    // payouts of 3n and null end with 5n shares and no payout.
    payout = payout === null || toWin === null ? null : payout + toWin;
  }
  // The fills count only when their shares add up exactly to the order's filled size; a partial
  // list would understate the payout. With no usable fills the payout is 0n, which is falsy, so
  // the share count stands in as dollars.
  const isTold = payout && shares === shortAtomic(order.filledSizeAtomic);
  return isTold ? recordedAtomicUsd(String(payout)) : filledShares;
}

const sharesText = ({ filledShares }: ReceiptFigures) => displayShares(filledShares);

const priceRow = ({ averagePrice }: ReceiptFigures): FactoidRow | null =>
  averagePrice === null
    ? null
    : { label: 'Avg fill price', value: displaySharePrice(averagePrice) };

const sharesRow = (figures: ReceiptFigures): FactoidRow => ({
  label: figures.isSale ? 'Shares sold' : 'Shares',
  value: sharesText(figures),
});

export function receiptRows(
  order: AggOrder,
  figures: ReceiptFigures,
  fees: ReceiptFees,
  side: string,
): FactoidRow[] {
  const { isSale, finalTotal, principal, fee } = figures;
  // An empty side yields false, and `present` then drops the row.
  const sideRow = side !== '' && ({ label: 'Side', value: side, tone: 'high' } as const);
  const saleValue = { label: 'Sale value', value: principal, tone: 'up', strong: true } as const;
  const proceeds = finalTotal !== null && {
    label: 'Net proceeds',
    value: displayMoney(finalTotal),
  };
  const filled = { label: 'Amount filled', value: principal, strong: true };

  // Cases are tested in order: filled orders and partial buys first, then failures with nothing
  // filled, then the remaining sales, then the remaining buys.
  if (figures.completeFill || figures.partialBuy) {
    // Without a final total a buy falls back to the principal, labelled as the amount filled
    // rather than as the amount.
    const spent =
      finalTotal === null
        ? filled
        : { label: 'Amount', value: displayMoney(finalTotal), strong: true };
    const payout: FactoidRow = {
      label: payoutCaption(side),
      value: displayMoney(displayedShareQuantity(payoutIfWon(order, figures))),
      tone: 'up',
    };
    return present([
      sideRow,
      isSale ? saleValue : spent,
      sharesRow(figures),
      priceRow(figures),
      isSale ? proceeds : payout,
      cashbackRow(order, figures),
    ]);
  }
  if (figures.failedUnfilled) return present([sideRow]);
  // A null fee gets no row here; the last branch of detailRows shows it then, so fees are not
  // listed twice.
  const feesRow = fee !== null && { label: 'Fees', value: feeText(order, figures, fees) };
  if (isSale) return present([saleValue, proceeds, feesRow]);
  return present([
    sideRow,
    filled,
    feesRow,
    figures.displayTotal !== null && {
      label: 'Total cost',
      value: displayMoney(figures.displayTotal),
    },
  ]);
}

const maximumRow = ({ maximumSpend }: ReceiptFigures): FactoidRow | null =>
  maximumSpend ? { label: 'Maximum spend', value: displayMoney(maximumSpend) } : null;

/**
 * Returned unfiltered, since callers spread it into `present`. The shares are tested against null,
 * so a zero would still get a row.
 */
const unfilledRows = ({ unfilledShares, buyRemainder }: ReceiptFigures): Rows => [
  unfilledShares !== null && { label: 'Shares not filled', value: displayShares(unfilledShares) },
  buyRemainder && {
    label: 'Unfilled purchase amount',
    value: displayMoney(buyRemainder.amountUsd),
  },
];

/**
 * A dash for a total that is not known, and null once it is, because the real figure is then shown
 * by another row. Sales look at finalTotal, buys at displayTotal.
 */
const missingTotal = (figures: ReceiptFigures): FactoidRow | null => {
  if (figures.isSale)
    return figures.finalTotal === null ? { label: 'Net proceeds', value: '—' } : null;
  return figures.displayTotal === null ? { label: 'Total cost', value: '—' } : null;
};

export function detailRows(
  order: AggOrder,
  figures: ReceiptFigures,
  fees: ReceiptFees,
): { details: FactoidRow[]; positionDetails: FactoidRow[] } {
  const { isSale, finalTotal, displayTotal, principal, fillReason, saleRemainder } = figures;
  const feesRow = { label: 'Fees', value: feeText(order, figures, fees) };
  const filledRow = { label: 'Amount filled', value: principal };
  // For a buy the filled amount belongs here only when finalTotal is known. Otherwise receiptRows
  // already shows the principal as its main amount, and positionDetails adds the row itself.
  const money = present([
    !isSale && finalTotal !== null && filledRow,
    feesRow,
    !isSale && displayTotal !== null
      ? { label: 'Total cost', value: displayMoney(displayTotal) }
      : missingTotal(figures),
    maximumRow(figures),
    ...unfilledRows(figures),
    ...fees.rows,
  ]);
  const status = { label: 'Execution status', value: 'Partially filled' };
  const reason = fillReason !== null && { label: 'Provider-reported reason', value: fillReason };

  const positionDetails = present([
    { label: 'Shares bought', value: sharesText(figures) },
    priceRow(figures),
    finalTotal === null && filledRow,
    ...money,
  ]);
  // Filled orders and partial buys already have shares and price among the main rows, so their
  // details hold money only. The last branch adds shares and price here, because receiptRows
  // leaves them out for those orders.
  const details = () => {
    if (figures.completeFill) return money;
    if (figures.partialBuy) return present([status, reason, ...money]);
    if (figures.failedUnfilled) return present([maximumRow(figures), ...reportedFeeRows(fees)]);
    return present([
      order.state === 'partial' && !figures.notExecuted && status,
      figures.requestedShares !== null && {
        label: 'Shares requested',
        value: displayShares(figures.requestedShares),
      },
      sharesRow(figures),
      priceRow(figures),
      saleRemainder && { label: 'Shares left unsold', value: displayShares(saleRemainder.shares) },
      reason,
      maximumRow(figures),
      ...unfilledRows(figures),
      figures.fee === null && feesRow,
      missingTotal(figures),
      ...fees.rows,
    ]);
  };
  return { details: details(), positionDetails };
}

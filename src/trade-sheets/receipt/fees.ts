/*
 * Turns the raw fee records of an order into receipt rows, a short fee text and a note on what is
 * missing. `receiptFees` comes first, since the other row, text and note functions take its
 * result. `feeText` and `feeNote` also rely on the flags in the figures to tell pending, missing
 * and unreported fees apart. An amount that can't be read is null and shows as "Not reported", so
 * a gap isn't mistaken for a fee of zero.
 */
import { isRecord, own } from '../../lib/record';
import { recordedAtomicUsd } from '../../money/atomic';
import { displayMoney } from '../../money/format';
import { venueDisplayName } from '../../money/venueNames';
import type { AggOrder } from '../../server/records/trading';
import type { FactoidRow } from '../FactoidList';
import type { ReceiptFigures } from './figures';

const NOT_REPORTED = 'Not reported';
const MAX_FEES = 100;
const MAX_BRIDGE_TEXT = 130;

const COLLECTION: Record<string, string> = {
  pending: 'Pending',
  submitted: 'Submitted',
  under_collected: 'Not fully collected',
  failed: 'Collection failed',
  confirmed: 'Confirmed',
  skipped_zero: 'Skipped: zero fee',
  skipped_no_source: 'Skipped: no funding source',
  skipped_self_custody: 'Skipped: self custody',
  skipped: 'Skipped',
  expired: 'Expired',
};

/**
 * A status outside the table becomes the same text as a missing amount, which `receiptFees` treats
 * as telling nothing.
 */
export const collectionStatus = (status: unknown): string =>
  own(COLLECTION, status) ?? NOT_REPORTED;

/** Dollars written out in full, of a size that a number still holds to the millionth. */
export function bridgeAmount(text: unknown): number | null {
  // The length is capped before the pattern and `BigInt` see the text, which bounds the work that
  // a huge string can cause.
  if (typeof text !== 'string' || text.length > MAX_BRIDGE_TEXT) return null;
  // Only plain decimals match: "12" and "0.5" pass, while "01", ".5", "-1" and "1e3" leave `whole`
  // undefined and give null.
  const [, whole, fraction = ''] = /^(0|[1-9]\d*)(?:\.(\d+))?$/.exec(text) ?? [];
  if (whole === undefined) return null;
  // Counts in millionths by joining the whole part to six decimals: "12.5" becomes "12" and
  // "500000", so 12500000.
  const micros = BigInt(whole + fraction.slice(0, 6).padEnd(6, '0'));
  const most = BigInt(Number.MAX_SAFE_INTEGER);
  // At exactly the largest safe integer the digits past the sixth decide: "9007199254.740991"
  // passes, and "9007199254.7409911" is over.
  const isOver = micros > most || (micros === most && /[1-9]/.test(fraction.slice(6)));
  return isOver ? null : Number(text);
}

const feeRow = (label: string, amount: number | null): FactoidRow => ({
  label,
  value: amount === null ? NOT_REPORTED : displayMoney(amount),
});

/**
 * A list longer than the cap is dropped whole, not cut, so part of the fees can't pass for all of
 * them.
 */
const recordsOf = (rows: unknown) =>
  Array.isArray(rows) && rows.length <= MAX_FEES ? rows.filter(isRecord) : [];

const isCount = (value: unknown): value is number =>
  Number.isSafeInteger(value) && Number(value) >= 0;

function bridgeFee(bridge: Record<string, unknown>): number | null {
  const { operationCount, pricedOperationCount, relayFeeUsd, originGasCostUsd } = bridge;
  if (!isCount(operationCount) || !isCount(pricedOperationCount)) return null;
  if (pricedOperationCount > operationCount) return null;
  // Once there are operations, the relay fee alone makes the row; the origin gas cost is not added
  // to it.
  if (operationCount > 0) return bridgeAmount(relayFeeUsd);
  // With no operations the fee is a true zero only if both amounts are absent or zero. A stated
  // amount beside a count of 0 contradicts it and gives null.
  const isNothing = (amount: unknown) => amount == null || bridgeAmount(amount) === 0;
  return isNothing(relayFeeUsd) && isNothing(originGasCostUsd) ? 0 : null;
}

function tradeFeeRows({ appFee, bridge, referral }: Record<string, unknown>): FactoidRow[] {
  const rows: FactoidRow[] = [];
  if (isRecord(appFee)) {
    rows.push(
      feeRow('App fee due', recordedAtomicUsd(appFee.dueAtomic)),
      feeRow('App fee collected', recordedAtomicUsd(appFee.collectedAtomic)),
      { label: 'App fee status', value: collectionStatus(appFee.status) },
    );
  }
  if (isRecord(bridge)) rows.push(feeRow('Reported bridge fee', bridgeFee(bridge)));
  if (isRecord(referral)) {
    // The payer changes only the labels; the amounts are read the same way.
    const isOurs = referral.payer === 'app';
    rows.push(
      feeRow(
        isOurs ? 'Referral fee due from app' : 'Referral fee due',
        recordedAtomicUsd(referral.dueAtomic),
      ),
      feeRow(
        isOurs ? 'Referral fee paid by app' : 'Referral fee paid',
        recordedAtomicUsd(referral.paidAtomic),
      ),
      { label: 'Referral fee status', value: collectionStatus(referral.status) },
    );
  }
  return rows;
}

export type ReceiptFees = {
  rows: FactoidRow[];
  /** Whether any of the rows tells something. */
  reported: boolean;
  /** Names of the venues whose fee is still to come. */
  missingVenues: string[];
};

export function receiptFees({ feeDetails }: AggOrder, figures: ReceiptFigures): ReceiptFees {
  // Orders outside agg and orders that were not executed get no fee rows, whatever their record
  // holds.
  if (!figures.isAgg || figures.notExecuted)
    return { rows: [], reported: false, missingVenues: [] };
  const missingVenues = new Set<string>();
  const venueRows = recordsOf(feeDetails?.venueFees).flatMap(({ venue, amountAtomic }) => {
    if (typeof venue !== 'string') return [];
    const name = venueDisplayName(venue);
    // A venue is named as missing only when the breakdown is flagged as incomplete, its amount is
    // absent and it has a display name other than its raw id, which keeps raw ids out of the
    // notes. The set stops a venue with several fills from being named twice.
    if (figures.breakdownMissing && amountAtomic == null && name !== venue) missingVenues.add(name);
    return [feeRow(`${name} venue fee`, recordedAtomicUsd(amountAtomic))];
  });
  const rows = [...venueRows, ...recordsOf(feeDetails?.tradeFees).flatMap(tradeFeeRows)];
  // Status rows count too: an app fee with unreadable amounts but the status "Pending" still makes
  // this true.
  const reported = rows.some(({ value }) => value !== NOT_REPORTED);
  return { rows, reported, missingVenues: [...missingVenues] };
}

export const reportedFeeRows = ({ rows }: ReceiptFees): FactoidRow[] =>
  rows.filter(({ value }) => value !== NOT_REPORTED);

export function feeText(
  { feeState }: AggOrder,
  figures: ReceiptFigures,
  { reported }: ReceiptFees,
): string {
  // A known fee wins over every flag, so an amount is shown even while fees are marked as pending.
  if (figures.fee !== null) return displayMoney(figures.fee);
  if (figures.feesPending) return 'Pending';
  if (figures.feeHistoryMissing) return 'Unavailable';
  if (figures.totalUnreported) return 'Final total unavailable';
  // The dash stands for fees that don't apply or whose state gives no reason; the two texts after
  // it are for a state of 'unavailable'.
  if (figures.notExecuted || feeState !== 'unavailable') return '—';
  return reported ? 'Not fully reported' : NOT_REPORTED;
}

function feeGap(figures: ReceiptFigures, { reported, missingVenues }: ReceiptFees): string {
  if (figures.feeHistoryMissing) return 'Fee details are unavailable right now.';
  // This comes before the venues because here the total itself is what the provider left out, so
  // naming single venues wouldn't explain the gap.
  if (figures.totalUnreported) {
    const what = figures.isSale ? 'net proceeds for sales' : 'total cost for this venue';
    const listed = reported ? ' The fees the provider reported are listed above.' : '';
    return `Murn doesn’t add up fees and ${what} yet.${listed}`;
  }
  if (missingVenues.length > 0) {
    return missingVenues
      .map((name) => `The provider hasn’t reported the final ${name} venue fee.`)
      .join(' ');
  }
  return reported ? 'Final fees weren’t fully reported.' : 'Final fees weren’t reported.';
}

/** Why the fees or the total are not all there yet. */
export function feeNote(figures: ReceiptFigures, fees: ReceiptFees): string | null {
  const { isSale, finalTotal } = figures;
  // The sentence about the total is left out when the total is known, and also when `feeGap`
  // already speaks of it through `totalUnreported`.
  const isTold = finalTotal !== null || figures.totalUnreported;
  const missing = isSale ? ' Net proceeds are unavailable.' : ' Total cost is unavailable.';
  const totals = isTold ? '' : missing;
  if (figures.feesPending) return `Final fees are pending.${totals}`;
  if (figures.feeMissing) return feeGap(figures, fees) + totals;
  // Past the two returns above, a filled and finished order has a known fee, so the only gap left
  // to explain is the total.
  const isOver = figures.isAgg && figures.terminal && !figures.notExecuted && figures.hasFill;
  if (!isOver || finalTotal !== null) return null;
  return isSale
    ? 'The provider hasn’t reported final net proceeds.'
    : 'The provider hasn’t reported a final total cost.';
}

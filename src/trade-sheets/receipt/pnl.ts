/*
 * Works out what a sale earned by pairing the fills of an order with rows of the recorded journal.
 * `salePnl` selects the rows, `readSales` pairs and cross-checks them, and a figure is given only
 * when shares and money agree on both sides. Otherwise the row holds a dash, with a note on the
 * reason and a flag telling whether another look could help. Raw amounts are compared as bigint,
 * so rounding can't hide a difference.
 */
import { isRecord } from '../../lib/record';
import { signedMoney } from '../../money/format';
import { insightsReason } from '../../money/insightsReasons';
import type { InsightsOrder, InsightsSnapshot } from '../../server/records/insights';
import type { AggOrder, AggOrderFill } from '../../server/records/trading';
import type { FactoidRow } from '../FactoidList';
import { joined } from './notes';

export type ReceiptPnl = {
  row: FactoidRow;
  /** It has a figure, and so a place among the first rows. */
  summary: boolean;
  note: string;
  /** Another look may still bring the figure. */
  check: boolean;
};

const MAX_FEES = 100;
const UNSOLD = ['failed', 'rejected', 'cancelled', 'canceled', 'expired'];

/**
 * Reasons that may pass with time. When the figure is missing, a sale with one of these sets
 * `check`, which lets the details offer a refresh.
 */
export const PNL_RECHECK_REASONS = [
  'CONFLICTING_HISTORY',
  'TRADE_HISTORY_CONFLICT',
  'POSITION_COST_BASIS_MISMATCH',
  'POSITION_QUANTITY_MISMATCH',
  'PROVIDER_HISTORY_UNAVAILABLE',
  'PROVIDER_BALANCES_UNAVAILABLE',
  'HISTORY_STORAGE_UNAVAILABLE',
  'ORDER_HISTORY_INCOMPLETE',
  'INVALID_HISTORY_CURSOR',
  'TRADE_FILL_PENDING',
  'POSITION_MIGRATION_PENDING',
];

/**
 * Accepts only text of up to 78 digits without a leading zero: "70" passes, while "007", "-5",
 * "1.0" and a JavaScript number give null. Equal amounts therefore also have equal text.
 */
const bigOf = (value: unknown): bigint | null =>
  typeof value === 'string' && /^(?:0|[1-9]\d{0,77})$/.test(value) ? BigInt(value) : null;

/**
 * One unknown amount makes the whole sum unknown, while an empty list adds up to 0n.
 */
const sum = (amounts: readonly (bigint | null)[]): bigint | null =>
  amounts.reduce<bigint | null>(
    (total, amount) => (total === null || amount === null ? null : total + amount),
    0n,
  );

/**
 * `dollars` stays null when the fill stated no money of its own, which is kept apart from a stated
 * zero.
 */
type Sale = { row: InsightsOrder; shares: bigint; cost: bigint; dollars: bigint | null };

const noMoney = (value: unknown): boolean => value == null || bigOf(value) === 0n;

/** A fill beside its recorded trade: what was sold, null for an empty pair, undefined where they differ. */
function saleOf(fill: AggOrderFill, row: InsightsOrder | undefined, isLimit: boolean) {
  // For a limit order the filled size and cost stand in where the first fields are absent. For
  // other orders a missing share count makes the pair a mismatch.
  const shares = fill.actualSharesRaw ?? (isLimit ? fill.filledSizeRaw : null);
  const dollars = fill.filledAmountRaw ?? (isLimit ? fill.filledCostRaw : null);
  const count = bigOf(shares);
  if (!fill.orderId || row?.side !== 'sell' || count === null) return undefined;
  if (row.sharesRaw !== shares || (fill.venue && fill.venue !== row.venue)) return undefined;
  // An empty pair is accepted only if both sides say it went unsold and neither shows money. It is
  // then left out of the sums without spoiling the match.
  if (count === 0n) {
    const isUnsold = UNSOLD.includes(fill.status) && UNSOLD.includes(row.status);
    return isUnsold && noMoney(dollars) && noMoney(row.costRaw) ? null : undefined;
  }
  const cost = bigOf(row.costRaw);
  // A fill may leave its dollars out, but if it states them they must equal the recorded cost.
  if (cost === null || !(dollars == null || bigOf(dollars) === cost)) return undefined;
  return { row, shares: count, cost, dollars: dollars == null ? null : cost };
}

/** Whether the order's own money says the same as the recorded trades. */
function cashAgrees(order: AggOrder, recorded: bigint, dollars: bigint | null): boolean {
  const { feeState, feeDetails, costAtomic, netProceedsAtomic } = order;
  const cost = bigOf(costAtomic);
  // Until the fees are final and the net proceeds are stated, only the gross amount can be
  // compared, and an absent one passes.
  if (feeState !== 'final' || netProceedsAtomic == null)
    return costAtomic == null || cost === recorded;
  const fee = bigOf(order.feeAtomic);
  const net = bigOf(netProceedsAtomic);
  if (cost === null || fee === null || net === null) return false;
  // The fills must state the recorded money, and gross less fee must equal net: 1000 less 30 gives
  // 970. An unknown in `dollars` fails here.
  if (dollars !== recorded || cost - fee !== net) return false;
  // Without a breakdown it can't be told which fees the record has taken off, so anything from net
  // to gross is accepted, here 970 to 1000.
  if (feeDetails == null) return net <= recorded && recorded <= cost;

  const { venueFees, tradeFees } = feeDetails;
  if (!Array.isArray(venueFees) || !Array.isArray(tradeFees)) return false;
  if (venueFees.length > MAX_FEES || tradeFees.length > MAX_FEES) return false;
  const venues = sum(venueFees.map((row) => bigOf(row?.amountAtomic)));
  // A trade row without an app fee counts as zero, but an app fee with an unreadable amount makes
  // the sum null and the check fail.
  const app = sum(tradeFees.map((row) => (row?.appFee ? bigOf(row.appFee.collectedAtomic) : 0n)));
  // The recorded money lies between the two kinds of fee. With 1000 gross, 20 to venues, 10 to the
  // app and 970 net, both 1000 - 20 and 970 + 10 give 980.
  return venues !== null && app !== null && cost - venues === recorded && net + app === recorded;
}

function readSales(order: AggOrder, journal: readonly InsightsOrder[]) {
  const fills = (Array.isArray(order.fills) ? order.fills : []).filter((fill) => isRecord(fill));
  // Equal counts and distinct ids on both sides keep the pairing one to one; otherwise one journal
  // row could be counted for two fills.
  const distinct = (ids: readonly string[]) => new Set(ids).size === fills.length;
  const pairs = fills.map((fill) =>
    saleOf(
      fill,
      journal.find(({ id }) => id === fill.orderId),
      order.orderType === 'limit',
    ),
  );
  const sales = pairs.filter((sale): sale is Sale => !!sale);
  const shares = sales.reduce((total, sale) => total + sale.shares, 0n);
  const recorded = sales.reduce((total, sale) => total + sale.cost, 0n);
  // A single mismatched pair spoils the whole order, since a figure from the remaining pairs would
  // cover only part of the sale.
  const consistent =
    fills.length > 0 &&
    order.fills?.length === journal.length &&
    distinct(journal.map(({ id }) => id)) &&
    distinct(fills.map(({ orderId }) => orderId)) &&
    !pairs.includes(undefined) &&
    shares > 0n &&
    bigOf(order.filledSizeAtomic) === shares &&
    cashAgrees(order, recorded, sum(sales.map(({ dollars }) => dollars)));
  return { rows: sales.map(({ row }) => row), consistent };
}

function figureOf(rows: readonly InsightsOrder[]): number | null {
  if (rows.length === 0) return null;
  // A missing figure enters as NaN and carries through the sum, so the result is null and not a
  // total of the known rows alone.
  const total = rows.reduce((all, { realizedPnlUsd }) => all + (realizedPnlUsd ?? Number.NaN), 0);
  return Number.isFinite(total) ? total : null;
}

function pnlRow(figure: number | null, isEstimated: boolean): FactoidRow {
  const label = isEstimated ? 'Est. realized P&L' : 'Realized P&L';
  if (figure === null) return { label, value: '—' };
  // Only a gain takes 'up', the tone by which `ReceiptSummary` picks its large figure. Exactly
  // zero is neither a gain nor a loss.
  const tone = figure < 0 ? 'down' : figure > 0 ? 'up' : 'high';
  return { label, value: signedMoney(figure), tone };
}

/** What a sale earned, by the recorded trades; null while they say nothing of it. */
export function salePnl(
  order: AggOrder,
  snapshot: InsightsSnapshot,
  userId: string,
): ReceiptPnl | null {
  if (!isRecord(snapshot) || snapshot.source !== 'agg' || snapshot.userId !== userId) return null;
  // A shorter period or incomplete orders could lack some of this order's rows and give a wrong
  // figure.
  if (snapshot.timeframe !== 'lifetime' || snapshot.coverage?.orders?.complete !== true)
    return null;
  const journal = (Array.isArray(snapshot.orders) ? snapshot.orders : []).filter(
    (row) => isRecord(row) && row.journalOrderId === order.orderId,
  );
  // Tests for the field, not its value: a row with a null figure still counts and leads to a dash
  // and a note, while rows without the field yield no P&L at all.
  if (!journal.some((row) => 'realizedPnlUsd' in row)) return null;

  const { rows, consistent } = readSales(order, journal);
  const figure = consistent ? figureOf(rows) : null;
  // Taken from the paired sales only. The note uses it once the records match; before that, the
  // mismatch is what gets explained.
  const reason = rows.find(({ pnlReason }) => pnlReason)?.pnlReason;
  const unknown = figure === null ? 'Complete purchase costs are unavailable for this sale.' : null;
  // Another look is suggested only while the figure is missing, and then for a mismatch or for one
  // of the reasons that may pass. A complete figure never asks for one.
  return {
    row: pnlRow(
      figure,
      journal.some(({ pnlEstimated }) => pnlEstimated === true),
    ),
    summary: figure !== null,
    note: joined([
      figure !== null && journal.some(({ pnlBasis }) => pnlBasis === 'trade_principal')
        ? 'Based on recorded fills; fees may be missing.'
        : null,
      consistent
        ? reason
          ? insightsReason(reason)
          : unknown
        : 'The receipt and recorded trade details do not yet match.',
    ]),
    check:
      figure === null &&
      (!consistent || rows.some(({ pnlReason }) => PNL_RECHECK_REASONS.includes(pnlReason ?? ''))),
  };
}

/*
 * Decides which rows of a finished TradeReceipt appear on top, which appear under details, and
 * what text is shared with others. The profit or loss row goes to one side or the other by its
 * `summary` flag. Rows for the shared text are picked by label, so the label strings here must
 * match those in rows.ts.
 */
import { venueDisplayName } from '../../money/venueNames';
import type { FactoidRow } from '../FactoidList';
import { joined } from './notes';
import type { TradeReceipt } from './receipt';
import { CASHBACK } from './rows';

/**
 * Copies of labels set in rows.ts. Rewording one there without changing it here silently drops
 * that line from the message.
 */
const SHARED_DETAILS = ['Shares', 'Shares sold', 'Avg fill price'];

export const receiptTitle = ({ position, heading }: TradeReceipt): string =>
  position ? 'Position updated' : heading;

/**
 * Without a pnl the comparison is undefined against a boolean, so neither list gets a row.
 */
const pnlRowOf = ({ pnl }: TradeReceipt, summary: boolean): FactoidRow[] =>
  pnl?.summary === summary ? [pnl.row] : [];

/** A sale's profit or loss stands with the first rows once it has a figure. */
export const shownRows = (receipt: TradeReceipt): FactoidRow[] => [
  ...receipt.rows,
  ...pnlRowOf(receipt, true),
];

const plainDetails = (receipt: TradeReceipt): FactoidRow[] => [
  ...receipt.details,
  ...pnlRowOf(receipt, false),
];

export const shownDetails = (receipt: TradeReceipt): { rows: FactoidRow[]; note: string } => ({
  rows: receipt.position ? receipt.positionDetails : plainDetails(receipt),
  note: joined([receipt.detailsNote, receipt.pnl?.note]),
});

/** What others get to read: never the cashback, nor what the trade cost in fees. */
export function receiptMessage(receipt: TradeReceipt): string {
  const { card, route, venue, pnl } = receipt;
  const line = ({ label, value }: FactoidRow) => `${label}: ${value}`;
  // The legs of a route win over the single venue: two legs named A and B read "Via A + B".
  const names = route?.map(({ name }) => name).join(' + ') ?? (venue && venueDisplayName(venue));
  // Shares and price may sit in the rows or in the details, depending on the outcome, so both
  // lists are searched. Absent parts are filtered out before joining and leave no blank lines.
  return [
    `Murn · ${receiptTitle(receipt)}`,
    card?.title,
    ...shownRows(receipt)
      .filter(({ label }) => label !== CASHBACK)
      .map(line),
    ...plainDetails(receipt)
      .filter(({ label }) => SHARED_DETAILS.includes(label))
      .map(line),
    pnl?.note,
    names && `Via ${names}`,
  ]
    .filter(Boolean)
    .join('\n');
}

/*
 * Turns the failure recorded on an order into words for the trader. The raw value is first checked
 * field by field, and the result then feeds one text for an order that is still open and another
 * for one that has closed. Both share the same refusal sentence, so the reason reads alike before
 * and after closing. Only a refusal is ever said to have not been placed.
 */
import { isRecord } from '../lib/record';
import type { AggOrder } from '../server/records/trading';

/**
 * Any other kind makes the whole failure null in `submissionFailure`.
 */
const KINDS = ['refused', 'accepted', 'unclear'] as const;

/** How the venue's answer to an order went missing, while the server finds out what became of it. */
export type SubmissionFailure = {
  kind: (typeof KINDS)[number];
  region: boolean;
  overdue: boolean;
  marketClosed: boolean;
};

export type SubmissionFailureView = {
  title: string;
  status: 'warning' | 'processing';
  label: string;
  message: string;
};

export type ClosedTradeNote = { heading: string; note: string };

const PAUSED = 'New trades are paused until then.';
const REGION = 'This trade isn’t available in your region, so it wasn’t placed.';
const CLOSED = 'This market closed before your trade went through, so it wasn’t placed.';
const REFUSED = 'The venue didn’t accept this trade, so it wasn’t placed.';

const unspent = (reason: string) => `${reason} No funds were spent.`;

export function submissionFailure(
  order: Pick<AggOrder, 'submissionFailure'> | null | undefined,
): SubmissionFailure | null {
  // The value is treated as unknown data: a missing order, a non-object or a wrong field gives
  // null, and nothing is thrown.
  const failure = order?.submissionFailure;
  if (!isRecord(failure)) return null;
  const { region, overdue, marketClosed } = failure;
  const kind = KINDS.find((known) => known === failure.kind);
  if (!kind || typeof region !== 'boolean' || typeof overdue !== 'boolean') return null;
  // A missing `marketClosed` counts as false, whereas a missing `region` or `overdue` rejects the
  // record.
  return { kind, region, overdue, marketClosed: marketClosed === true };
}

/**
 * A closed market goes before the region, so a refusal with both flags set gets the text about the
 * market.
 */
function refusalText({ kind, region, marketClosed }: SubmissionFailure): string | null {
  if (kind !== 'refused') return null;
  if (marketClosed) return CLOSED;
  return region ? REGION : REFUSED;
}

/** What is said while the order is still open. */
export function submissionFailureWaiting(failure: SubmissionFailure): SubmissionFailureView {
  const checking = { title: 'Checking your trade', label: 'Checking' };
  const { overdue } = failure;
  // A trade that may have been accepted is a warning from the start, and `overdue` changes nothing
  // here.
  if (failure.kind === 'accepted') {
    const message = `The venue may have accepted this trade. Our team is checking it. ${PAUSED}`;
    return { ...checking, status: 'warning', message };
  }
  // Null at this point means the kind is unclear, since accepted has already returned.
  const refusal = refusalText(failure);
  if (refusal) {
    const body = overdue
      ? 'Confirming that nothing went through is taking longer than usual, and our team is checking it.'
      : 'We’re confirming that nothing went through, which usually takes a few minutes.';
    const message = `${refusal} ${body} ${PAUSED}`;
    return { title: 'Trade refused', label: 'Refused', status: 'warning', message };
  }
  const body = overdue
    ? 'Checking whether this trade went through is taking longer than usual, and our team is on it.'
    : 'We’re checking whether this trade went through, which usually takes a few minutes.';
  // The status rises from processing to warning once the check is overdue.
  return {
    ...checking,
    status: overdue ? 'warning' : 'processing',
    message: `We didn’t get a clear answer from the venue. ${body} ${PAUSED}`,
  };
}

/** What is said once the order has closed without being placed. */
export function submissionFailureClosed(failure: SubmissionFailure | null): ClosedTradeNote | null {
  // An accepted or unclear failure yields no note, because neither supports saying that no funds
  // were spent.
  const refusal = failure && refusalText(failure);
  if (!refusal) return null;
  const heading = failure.marketClosed ? 'Market closed' : 'Trade refused';
  return { heading, note: unspent(refusal) };
}

/**
 * Needs all three signs together: a region refusal, an order that is terminal, and the state
 * reason for one not sent. Without any of them the promise that no funds were spent is withheld.
 */
export const regionRefusalClosed = (
  refusal: unknown,
  order: Pick<AggOrder, 'terminal' | 'stateReason'> | null,
): ClosedTradeNote | null =>
  refusal === 'region' && order?.terminal === true && order.stateReason === 'AGG_NOT_SENT'
    ? { heading: 'Trade not sent', note: unspent(REGION) }
    : null;

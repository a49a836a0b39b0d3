/*
 * Decides when a cancellation may be sent and what the user is told about its outcome. The order
 * watch asks these checks before and after a request, and the screen uses them for its button and
 * note.
 */
import { isRecord } from '../../lib/record';
import type { AggOrder } from '../../server/records/trading';

export const CANCEL_NOT_AVAILABLE =
  'This order can’t be canceled. It will finish on its own, and this screen will show the result.';
export const CANCEL_UNCONFIRMED =
  'Cancellation is not confirmed. The order is still being checked.';

/**
 * Acceptance must be exactly true, so an unknown value refuses. A missing fill list or a single
 * fill still allows cancelling; two fills do not.
 */
export const cancelCanBeSent = (order: AggOrder | null | undefined): boolean =>
  !!order &&
  order.terminal !== true &&
  order.submissionAccepted === true &&
  !(Array.isArray(order.fills) && order.fills.length > 1);

export const cancelOutcomeUnknown = (order: AggOrder | null | undefined): boolean =>
  order?.cancelReasonCode === 'AGG_CANCEL_UNCERTAIN';

export const cancelNotAvailable = (error: unknown): boolean =>
  isRecord(error) && error.code === 'AGG_CANCEL_NOT_AVAILABLE';

/**
 * Any other code gives null, which lets the caller show its own message instead.
 */
export function cancellationMessage(reasonCode: unknown): string | null {
  if (reasonCode === 'AGG_CANCEL_REJECTED')
    return 'Cancellation was not accepted. The order is still being checked. You can try again after its status updates.';
  return reasonCode === 'AGG_CANCEL_UNCERTAIN' ? CANCEL_UNCONFIRMED : null;
}

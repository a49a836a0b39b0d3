/*
 * Plays one haptic for the way an order ended.
 */
import { own } from '../lib/record';
import { haptics } from '../platform/haptics';
import type { AggOrder } from '../server/records/trading';
import { closedUnexecuted } from '../trading/orderFills';
import { hasSmallTerminalRemainder } from '../trading/partialFills';

const ENDINGS = {
  partial: haptics.warning,
  canceled: haptics.warning,
  filled: haptics.success,
  settled: haptics.success,
  failed: haptics.error,
};

/** Lets the person feel how an order ended. */
export function playOrderEnd(order: AggOrder, isAgg: boolean): void {
  // The order of the checks matters: a small remainder or a close without execution is felt as
  // such before the state is looked up. A state without an entry plays nothing.
  if (isAgg && hasSmallTerminalRemainder(order)) haptics.selection();
  else if (closedUnexecuted(order)) haptics.warning();
  else own(ENDINGS, order.state)?.();
}

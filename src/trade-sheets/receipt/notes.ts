/*
 * Puts together the two texts of a receipt: the main note, and the longer one shown among the
 * details. Unexecuted orders and orders waiting on a submission failure have a main note of their
 * own. For the rest, short sentences about errors, partial fills, remainders and fees are joined
 * in a fixed order, and those with nothing to say drop out.
 */
import { displayMoney } from '../../money/format';
import type { AggOrder } from '../../server/records/trading';
import { partialSellRemainderNote } from '../../trading/partialFills';
import { feeNote, type ReceiptFees } from './fees';
import type { ReceiptFigures } from './figures';

/** One text of several sentences, where some have nothing to say. */
export const joined = (sentences: readonly (string | null | undefined)[]): string =>
  sentences.filter(Boolean).join(' ');

function providerError({ state, stateReason }: AggOrder, figures: ReceiptFigures): string | null {
  // An error is reported only once an agg order is over and has failed or filled in part, so an
  // order still under way doesn't raise the alarm.
  if (!figures.isAgg || !figures.terminal || (state !== 'failed' && state !== 'partial'))
    return null;
  if (stateReason === 'AGG_PROVIDER_SIGNER_KEY_MISMATCH')
    return 'The venue reported a trading account credential mismatch. Contact support before trying this trade again.';
  // Other reasons give no sentence, which keeps raw codes off the screen.
  if (stateReason !== 'AGG_PROVIDER_REPORTED_ERROR') return null;
  const next = figures.failedUnfilled
    ? 'No fill is recorded for this order yet. Check your balance and positions before trying again.'
    : 'Review any filled amount before trying again.';
  return `The execution provider reported an error while processing this trade. ${next}`;
}

function partialNote({ state }: AggOrder, figures: ReceiptFigures): string | null {
  if (state !== 'partial' || figures.notExecuted) return null;
  // An order in the 'partial' state may still be going on, so only a terminal one is described as
  // finished; otherwise the user is told to check again.
  if (figures.terminal) {
    return figures.hasFill
      ? 'Part of your order completed. The unfilled portion wasn’t traded.'
      : 'A partial fill was reported. Review the recorded amounts below.';
  }
  return figures.hasFill
    ? 'Part of your order has filled. Check again for the final result.'
    : 'The final result isn’t confirmed yet. Check again for an update.';
}

function feePointer(figures: ReceiptFigures): string {
  if (figures.feesPending) return 'Final fees are pending. See trade details.';
  if (figures.feeHistoryMissing)
    return 'Fee details are temporarily unavailable. See trade details.';
  // Reached when fees are neither pending nor missing from the history. An absent total is named
  // before an absent fee.
  return figures.finalTotal === null
    ? 'Final totals unavailable. See trade details.'
    : 'Final fees unavailable. See trade details.';
}

export function receiptNotes(
  order: AggOrder,
  figures: ReceiptFigures,
  fees: ReceiptFees,
): { note?: string; detailsNote?: string } {
  const partial = partialNote(order, figures);
  const fee = feeNote(figures, fees);
  // When the remainder is small, the sentence on the partial fill moves here from the main note,
  // so it stands in one place and not in both.
  const detailsNote = joined([figures.smallRemainder ? partial : null, fee]) || undefined;
  // Returns before the other sentences are built, so an unexecuted order isn't described as filled
  // in part or as waiting for totals.
  if (figures.notExecuted) {
    const note = figures.closedFailure?.note ?? 'This trade was not executed. No funds were spent.';
    return { note, detailsNote };
  }
  if (figures.waitingFailure) return { note: figures.waitingFailure.message, detailsNote };
  // The fee's full explanation stays in `detailsNote`, and this note only points there. The
  // pointer depends on `fee`, so it appears only when there is something to find.
  const note = joined([
    providerError(order, figures),
    figures.smallRemainder ? null : partial,
    figures.buyRemainder &&
      `Unfilled purchase amount: ${displayMoney(figures.buyRemainder.amountUsd)}.`,
    fee && feePointer(figures),
    figures.isAgg ? partialSellRemainderNote(order) : null,
  ]);
  return { note: note || undefined, detailsNote };
}

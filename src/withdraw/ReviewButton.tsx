/*
 * Decides what the main withdraw button says, what it does and when it can't be pressed. Label and
 * press follow the same order of flags: a needed quote comes before a changed one, and a changed
 * one before sending. They have to be changed together, or the button would do something other
 * than it says.
 */
import { atomicLabel } from '../money/format';
import { Cta } from '../ui/Cta';
import { amountAtomic } from './form';
import { figures, type ReviewFlags, reviewFlags } from './quoteRules';
import type { WithdrawState } from './state';
import type { Withdraw } from './withdraw';

function labelOf(state: WithdrawState, flags: ReviewFlags | null): string {
  if (state.busy) return 'Sending…';
  // Near expiry reads as refreshing only while no new quote is needed; after that the person has
  // to ask for one.
  if (state.refreshing || (flags?.nearExpiry && !flags.needsNewQuote)) return 'Refreshing quote…';
  if (flags?.needsNewQuote) return 'Get new quote';
  if (flags?.quoteChanged) return 'Review updated quote';
  return state.review?.request.max
    ? 'Withdraw max'
    : `Withdraw $${atomicLabel(amountAtomic(state))}`;
}

/** What would be sent and where to, as it stands above the button. */
function figuresOf({ review, addressText }: WithdrawState): string {
  // Before there is a quote only the address goes in. With one, a change of debit, receipt, fee or
  // address gives a different string.
  if (!review) return addressText;
  const { debit, receive } = figures(review.quote, review.quote.amountAtomic);
  return [debit, receive, review.quote.feeAtomic, addressText].join(' ');
}

/** Sends what is shown above it, or asks to look again where that has changed. */
export function ReviewButton({ state, withdraw }: { state: WithdrawState; withdraw: Withdraw }) {
  const { busy, refreshing, review } = state;
  const flags = review && reviewFlags(review, state);
  const { needsNewQuote = false, quoteChanged = false } = flags ?? {};
  // Nothing to wait for without a review. A quote near expiry holds the button back, and settling
  // does so only where a press would send. A needed new quote lifts both, so that asking for it
  // stays possible.
  const waits =
    flags !== null &&
    ((flags.nearExpiry && !needsNewQuote) || (flags.settling && !needsNewQuote && !quoteChanged));
  const press = () => {
    // With both flags set the press fetches a new quote, since acknowledging the old one would not
    // make it fit to send.
    if (needsNewQuote) void withdraw.requote(true);
    else if (quoteChanged) withdraw.acknowledge();
    else void withdraw.submit();
  };
  return (
    <Cta
      label={labelOf(state, flags)}
      onPress={press}
      figures={needsNewQuote ? undefined : figuresOf(state)}
      disabled={busy || refreshing || waits}
      loading={busy}
    />
  );
}

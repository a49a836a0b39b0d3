/*
 * Works out what the withdrawal form may do next from its state alone. The typed text becomes an
 * atomic amount, the amount is checked against balance and limits, and the gates for the next
 * steps build on that: canContinue wants a network too, canReview also a destination. Nothing here
 * changes the state or reads a clock; the spendable sum and the time are handed in.
 */
import { isPositiveAtomic } from '../money/atomic';
import { normalizeDecimalInput } from '../money/decimalInput';
import { tradeAmountAtomic } from '../money/tradeAmounts';
import type { WithdrawalPreviewRequest } from '../money/withdrawals';
import { readAt, withdrawalAccountReady } from './account';
import { destinationError, isWhole } from './destination';
import type { WithdrawNetwork } from './networks';
import type { WithdrawState } from './state';

/**
 * The upper limit for the legacy source; agg has none here. The message in amountError spells the
 * figure out, so the two have to change together.
 */
export const LEGACY_MOST_USD = 1000;

/**
 * The part of the state that an amount depends on, so a caller needs no whole state to check one.
 */
type Form = Pick<WithdrawState, 'source' | 'amountText' | 'maxPick'>;

/**
 * Null also when the selected key is no longer in the list of networks.
 */
export const chosenNetwork = ({
  networks,
  selectedKey,
}: Pick<WithdrawState, 'networks' | 'selectedKey'>): WithdrawNetwork | null =>
  networks.find(({ key }) => key === selectedKey) ?? null;

/** Whether the amount is still the one that Max put there, exact to the last digit. */
export const isMaxPick = ({ source, amountText, maxPick }: Form): boolean =>
  source === 'agg' && maxPick !== null && maxPick.shown === amountText;

/**
 * While the text is what Max showed, the stored atomic figure is used and the text isn't parsed.
 * One edited digit ends the match. Unlike isMaxPick, this doesn't look at the source.
 */
export const amountAtomic = ({ amountText, maxPick }: Form): string | null =>
  maxPick?.shown === amountText ? maxPick.atomic : tradeAmountAtomic(amountText);

/** In a pasted 1,000 the comma parts the thousands: it must not make one dollar of them. */
export function typedAmount(typed: string): string {
  // A leading zero rules out thousands: '0,125' becomes 0.125, while '12,345' becomes 12345.
  const text = typed.trim();
  const isParted = /^[1-9]\d{0,2}(?:,\d{3})+(?:\.\d*)?$/.test(text);
  return isParted ? text.replaceAll(',', '') : normalizeDecimalInput(text);
}

/**
 * Atomic amounts have six decimals: '1500000' is 1.5 dollars. This is for comparing; a quote is
 * asked for with the atomic string itself.
 */
export const dollarsOf = (atomic: string): number => Number(atomic) / 1_000_000;

/**
 * The first objection wins, and an empty field is none. Null therefore doesn't mean that there is
 * an amount.
 */
export function amountError(form: Form, spendable: number | null): string | null {
  const atomic = amountAtomic(form);
  if (form.amountText !== '' && !isPositiveAtomic(atomic)) {
    return 'Enter a positive decimal amount with at most 6 decimal places.';
  }
  if (!atomic) return null;
  const dollars = dollarsOf(atomic);
  // The whole balance may go: 50 of 50 passes.
  if (spendable !== null && dollars > spendable) return 'That is more than your available balance.';
  // Both ends are allowed, exactly $1 and exactly $1,000.
  if (form.source === 'legacy' && (dollars < 1 || dollars > LEGACY_MOST_USD)) {
    return 'Withdraw between $1 and $1,000.';
  }
  return form.source === 'agg' && dollars < 1 ? 'Withdraw at least $1.' : null;
}

/**
 * What both gates share. The amount has to be positive by a check of its own, since amountError
 * lets an empty field pass.
 */
function isComplete(state: WithdrawState, spendable: number | null, now: number): boolean {
  return (
    state.source !== null &&
    state.userId !== null &&
    isPositiveAtomic(amountAtomic(state)) &&
    amountError(state, spendable) === null &&
    withdrawalAccountReady(state.balance, readAt(state.balance, now)) &&
    state.pending === null &&
    !state.halted &&
    !state.busy
  );
}

/**
 * The address isn't looked at yet: this gate comes before it is needed.
 */
export const canContinue = (state: WithdrawState, spendable: number | null, now: number): boolean =>
  isComplete(state, spendable, now) && chosenNetwork(state) !== null;

/**
 * The state itself is passed on as the known addresses. An unfinished address closes this gate
 * even while addressError is still silent about it.
 */
export function canReview(state: WithdrawState, spendable: number | null, now: number): boolean {
  const network = chosenNetwork(state);
  return (
    network !== null &&
    isComplete(state, spendable, now) &&
    destinationError(network, state.addressText, state) === null
  );
}

/** Why the address can't be sent to; nothing is said of one that is still being typed. */
export function addressError(state: WithdrawState): string | null {
  // A pasted address is judged at once, a typed one from 42 characters on, or from 32 on Solana.
  const { addressText, isPasted } = state;
  const network = chosenNetwork(state);
  return network && (isPasted || isWhole(network, addressText))
    ? destinationError(network, addressText, state)
    : null;
}

/** What a quote is asked for; null until amount and network are there. */
export function quoteRequest(state: WithdrawState): WithdrawalPreviewRequest | null {
  // The address is trimmed but not judged here; canReview does that.
  const network = chosenNetwork(state);
  const atomic = amountAtomic(state);
  if (!network || !atomic) return null;
  // Spreading false adds nothing, so max is either true or absent.
  return {
    amountAtomic: atomic,
    tokenSymbol: network.token,
    destinationChainId: network.chainId,
    destinationAddress: state.addressText.trim(),
    ...(isMaxPick(state) && { max: true }),
  };
}

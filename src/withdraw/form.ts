import { isPositiveAtomic } from '../money/atomic';
import { tradeAmountAtomic } from '../money/tradeAmounts';
import type { WithdrawalPreviewRequest } from '../money/withdrawals';
import { readAt, withdrawalAccountReady } from './account';
import { destinationError } from './destination';
import type { WithdrawNetwork } from './networks';
import type { WithdrawState } from './state';

export const LEGACY_MOST_USD = 1000;

type Form = Pick<WithdrawState, 'source' | 'amountText' | 'maxPick'>;

export const chosenNetwork = ({
  networks,
  selectedKey,
}: Pick<WithdrawState, 'networks' | 'selectedKey'>): WithdrawNetwork | null =>
  networks.find(({ key }) => key === selectedKey) ?? null;

/** Whether the amount is still the one that Max put there, exact to the last digit. */
export const isMaxPick = ({ source, amountText, maxPick }: Form): boolean =>
  source === 'agg' && maxPick !== null && maxPick.shown === amountText;

/** With more decimals than cents, a pasted 1,000 would count as one dollar. */
const typedAtomic = (text: string): string | null =>
  /\.\d{3}/.test(text) ? null : tradeAmountAtomic(text);

export function amountAtomic({ amountText, maxPick }: Form): string | null {
  return maxPick?.shown === amountText ? maxPick.atomic : typedAtomic(amountText);
}

export const dollarsOf = (atomic: string): number => Number(atomic) / 1_000_000;

export function amountError(form: Form, spendable: number | null): string | null {
  const atomic = amountAtomic(form);
  if (form.amountText !== '' && !isPositiveAtomic(atomic)) {
    return 'Enter a positive decimal amount with at most 2 decimal places.';
  }
  if (!atomic) return null;
  const dollars = dollarsOf(atomic);
  if (spendable !== null && dollars > spendable) return 'That is more than your available balance.';
  if (form.source === 'legacy' && (dollars < 1 || dollars > LEGACY_MOST_USD)) {
    return 'Withdraw between $1 and $1,000.';
  }
  return form.source === 'agg' && dollars < 1 ? 'Withdraw at least $1.' : null;
}

function isComplete(state: WithdrawState, spendable: number | null, now: number): boolean {
  return (
    state.source !== null &&
    state.userId !== null &&
    isPositiveAtomic(amountAtomic(state)) &&
    amountError(state, spendable) === null &&
    withdrawalAccountReady(state.balance, readAt(state.balance, now)) &&
    state.pending === null &&
    !state.busy
  );
}

export const canContinue = (state: WithdrawState, spendable: number | null, now: number): boolean =>
  isComplete(state, spendable, now) && chosenNetwork(state) !== null;

/** Why the address can't be sent to; nothing while there is none. */
export function addressError(state: WithdrawState): string | null {
  const network = chosenNetwork(state);
  return network === null || state.addressText.trim() === ''
    ? null
    : destinationError(network, state.addressText, state);
}

export const canReview = (state: WithdrawState, spendable: number | null, now: number): boolean =>
  canContinue(state, spendable, now) &&
  state.addressText.trim() !== '' &&
  addressError(state) === null;

/** What a quote is asked for; null until amount and network are there. */
export function quoteRequest(state: WithdrawState): WithdrawalPreviewRequest | null {
  const network = chosenNetwork(state);
  const atomic = amountAtomic(state);
  if (!network || !atomic) return null;
  return {
    amountAtomic: atomic,
    tokenSymbol: network.token,
    destinationChainId: network.chainId,
    destinationAddress: state.addressText.trim(),
    ...(isMaxPick(state) && { max: true }),
  };
}

/*
 * Checks a withdrawal once more just before it is sent, and builds the record that goes out.
 * `obstacle` reads the user, open money and balance anew and holds them against the state: it
 * returns a word for what the caller has to handle and throws where the person needs a message.
 * `newWithdrawal` works from the state alone and only looks whether the parts are there, so it
 * relies on `obstacle` having returned null first.
 */
import { type PendingWithdrawal, validWithdrawalPreview } from '../money/withdrawals';
import { balanceView } from '../wallet/balance';
import { withdrawalAccountReady } from './account';
import type { Live, WithdrawCore } from './core';
import { amountAtomic, chosenNetwork, dollarsOf, quoteRequest } from './form';
import { figures, sameRequest, units } from './quoteRules';

export const ACCOUNT_CHANGED = 'Your withdrawal account changed. Return to the form to refresh.';

/** The last look before money leaves: null when all is as it was reviewed, else why nothing is sent. */
export async function obstacle(
  { get, setup, identity, readBalance }: WithdrawCore,
  live: Live,
): Promise<'gone' | 'locked' | 'expired' | null> {
  const { userId, source, review } = get();
  const me = await setup.getMe();
  // The wait may have outlasted the screen's focus, and an answer that comes too late must not
  // lead to a send or a message.
  if (!live()) return 'gone';
  if (me.userId !== userId) throw new Error(ACCOUNT_CHANGED);
  if (source === 'agg' && (await setup.openMoneyBeforeSend(identity)).length > 0) return 'locked';
  const balance = await readBalance();
  if (!live()) return 'gone';
  const now = setup.serverNow();
  // `readBalance` also gives null for a failed read and for a record of another user or source, so
  // these stop the send too.
  if (!balance || !withdrawalAccountReady(balance, now)) throw new Error(ACCOUNT_CHANGED);

  // Taken again because the form may differ after the waits. `review` is still the one from the
  // beginning, which lets the comparison further down notice the difference.
  const state = get();
  const amount = amountAtomic(state);
  const request = quoteRequest(state);
  // The quote's debit counts only if it was made for the amount entered now; otherwise that amount
  // is checked by itself.
  const debit =
    review && review.request.amountAtomic === amount
      ? figures(review.quote, review.quote.amountAtomic).debit
      : null;
  const needed = debit ?? amount;
  const { availableUsd } = balanceView(balance, now);
  // For an amount of 100 with a debit of 101.50 and 101 available, the debit decides and the
  // message blames the fees. An unknown available figure stops nothing here.
  if (needed && availableUsd !== null && dollarsOf(needed) > availableUsd) {
    const withFees = (units(debit) ?? 0n) > (units(amount) ?? 0n);
    throw new Error(
      withFees
        ? 'With fees, this is more than your available balance. Review a smaller amount.'
        : 'That is more than your current available balance. Review a smaller amount.',
    );
  }
  if (!review) return null;
  // The quote has to be for the same request and still be valid at the server's time; failing
  // either counts as expired.
  const holds =
    sameRequest(review.request, request) &&
    validWithdrawalPreview(review.quote, review.request, now);
  return holds ? null : 'expired';
}

/** The request as it is saved and sent, with a key of its own. */
export function newWithdrawal({ get, setup }: WithdrawCore): PendingWithdrawal | null {
  const state = get();
  const { userId, review } = state;
  const network = chosenNetwork(state);
  const amount = amountAtomic(state);
  if (!userId || !network || !amount) return null;
  // Each call makes a new key, so sending the same withdrawal again has to reuse this record. A
  // second call would make a separate withdrawal.
  const base = { userId, idempotencyKey: setup.randomUuid(), createdAt: setup.now() };
  // This way needs no quote: amount, chain and trimmed address come straight from the form.
  if (state.source === 'legacy' && network.legacyChain) {
    const address = state.addressText.trim();
    const { legacyChain: chain } = network;
    return {
      ...base,
      source: 'legacy',
      request: { asset: 'USDC', amountAtomic: amount, chain, address },
    };
  }
  if (state.source !== 'agg' || !review) return null;
  // Amount and destination come from the reviewed quote and request, not from the form, so what is
  // sent is what was reviewed.
  const { previewId, amountAtomic: quoted, expiresAt } = review.quote;
  const { tokenSymbol, destinationChainId, destinationAddress } = review.request;
  return {
    ...base,
    source: 'agg',
    previewId,
    expiresAt,
    request: { amountAtomic: quoted, tokenSymbol, destinationChainId, destinationAddress },
  };
}

/*
 * Runs a cash-out for the sheet: it asks for an offer, submits it, and decides whether the result
 * counts as taken or as not sent. Taken, even in doubt, updates the cached rewards and tells the
 * caller. Not sent keeps the sheet open with a note and asks for a new offer, since the old one
 * may no longer hold.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { isRecord, own } from '../lib/record';
import type { RewardPublicClaim } from '../money/rewardClaim';
import {
  type RewardAdmissionOffer,
  readRewardOffer,
  rewardPayoutOutcome,
} from '../money/rewardPayout';
import { randomUuid } from '../platform/crypto';
import { getRewardPayoutOffer } from '../server/endpoints/rewards';
import { useMounted } from '../ui/useMounted';
import { followCashOut, resumeRewardPayout, submitRewardPayout } from '../wallet/rewardPayouts';
import { showCashOut } from './rewardsReading';

const REFUSALS: Readonly<Record<string, string>> = {
  REWARD_PAYOUT_PENDING: 'Another cash-out is still on its way. Wait until it has arrived.',
  REWARD_PAYOUT_NOTHING_TO_PAY: 'There is nothing to cash out yet.',
  AGG_FUNDING_NOT_ACTIVE: 'Cash-outs need your new Murn balance. Move your balance first.',
  REWARD_OFFER_EXPIRED: 'That took a while, so the amount was checked again. Nothing was sent yet.',
  REWARD_OFFER_CHANGED: 'Your rewards have changed. Check the amount. Nothing was sent yet.',
};
const NOT_SENT = 'Your cash-out wasn’t sent, and your rewards are still here. Try again.';

/**
 * An unknown code gives undefined, and the callers then use a general text.
 */
const refusalOf = (error: unknown) => (isRecord(error) ? own(REFUSALS, error.code) : undefined);

/** Nothing is saved that may have been sent, or the server has closed it unsent. */
async function isNowhere(userId: string): Promise<boolean> {
  // A failed look-up gives undefined, which is neither null nor a claim, so the answer is false:
  // the cash-out may have been sent.
  const claim = await resumeRewardPayout(userId).catch(() => undefined);
  return claim === null || (claim !== undefined && rewardPayoutOutcome(claim) === 'not_sent');
}

/** One cash-out, from what the server offers to its taking it. */
export function useCashOut(userId: string, onTaken: () => void) {
  const [offer, setOffer] = useState<RewardAdmissionOffer | null>(null);
  const [note, setNote] = useState<string | null>(null);
  // Starts as true so that the first drawing shows the check under way and not the button to check
  // again.
  const [busy, setBusy] = useState(true);
  const isHere = useMounted();
  // A ref changes at once, while busy changes with the next drawing; a quick second press would
  // slip through in between.
  const isRunning = useRef(false);

  // Leaves an earlier note alone, so the reason for a refusal stays beside the new offer. A retry
  // clears the note itself.
  const ask = useCallback(async () => {
    setBusy(true);
    setOffer(null);
    try {
      setOffer(readRewardOffer(await getRewardPayoutOffer(userId), userId));
    } catch (error) {
      setNote(refusalOf(error) ?? 'Your rewards couldn’t be checked. Nothing was sent.');
    }
    setBusy(false);
  }, [userId]);

  useEffect(() => {
    void ask();
  }, [ask]);

  /** The rewards are no longer what they were, whether the sheet is still there or not. */
  function taken(claim?: RewardPublicClaim) {
    // Without a claim there is nothing to follow, and the rewards are marked as unconfirmed.
    if (claim) followCashOut(claim);
    showCashOut(userId, claim);
    if (isHere()) onTaken();
  }

  async function cashOut() {
    if (!offer || isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    setNote(null);
    try {
      const claim = await submitRewardPayout({
        userId,
        offerId: offer.offerId,
        amountAtomic: offer.amountAtomic,
        idempotencyKey: `reward-${randomUuid()}`,
        createdAt: Date.now(),
      });
      // Submitting can succeed and still return a claim that was closed unsent, so the outcome is
      // checked here too.
      if (rewardPayoutOutcome(claim) !== 'not_sent') return taken(claim);
      if (!isHere()) return;
      setNote(NOT_SENT);
      await ask();
    } catch (error) {
      // The saved claim is looked up only if the error doesn't itself say that nothing was sent.
      // Any doubt counts as taken, because offering the amount again could lead to a second
      // cash-out.
      const isUnsent =
        (isRecord(error) && error.rewardNotSent === true) || (await isNowhere(userId));
      // The rewards card tells how a request stands that may have arrived.
      if (!isUnsent) return taken();
      if (!isHere()) return;
      setNote(refusalOf(error) ?? NOT_SENT);
      await ask();
    } finally {
      // Released after the new offer has been awaited, so no press gets through while the amount
      // is being checked.
      isRunning.current = false;
    }
  }

  const retry = () => {
    setNote(null);
    void ask();
  };
  return { offer, note, busy, cashOut, retry };
}

/*
 * Handles a reward payout on the device's side: it reads the server's offer, recognises a payout
 * saved earlier, ties a claim to that payout and reduces the claim's status to an outcome. Offers
 * and saved payouts arrive as unknown values and are checked field by field against the given
 * user. Claims are taken as already typed. Malformed offers throw, while the other checks answer
 * with a boolean.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord } from '../lib/record';
import { isPositiveAtomic } from './atomic';
import type { RewardPublicClaim } from './rewardClaim';

/** What the server would pay out now, and until when. */
export type RewardAdmissionOffer = {
  offerId: string;
  userId: string;
  amountAtomic: string;
  expiresAt: string;
};

/** A cash-out of rewards as it is saved on the device before it is sent. */
export type PendingRewardPayout = {
  userId: string;
  offerId: string;
  amountAtomic: string;
  idempotencyKey: string;
  createdAt: number;
  claimId?: string;
};

export type RewardPayoutOutcome = 'pending' | 'paid' | 'not_sent';

/**
 * The result is a new object with four fields, so other keys of the reply are dropped. The expiry
 * only has to parse as a date; it is not compared with the clock here.
 */
export function readRewardOffer(reply: unknown, userId: string): RewardAdmissionOffer {
  if (isRecord(reply) && reply.version === 2 && reply.userId === userId) {
    const { offerId, amountAtomic, receiveAtomic, feeAtomic, expiresAt } = reply;
    if (
      isOpaqueId(offerId) &&
      isPositiveAtomic(amountAtomic) &&
      receiveAtomic === amountAtomic &&
      feeAtomic === '0' &&
      typeof expiresAt === 'string' &&
      !Number.isNaN(Date.parse(expiresAt))
    ) {
      return { offerId, userId, amountAtomic, expiresAt };
    }
  }
  throw new Error('Reward payout response is invalid.');
}

/**
 * A claimId may be absent, but null is refused.
 */
export const isPendingRewardPayout = (
  value: unknown,
  userId: string,
): value is PendingRewardPayout =>
  isRecord(value) &&
  value.userId === userId &&
  isOpaqueId(value.offerId) &&
  isOpaqueId(value.idempotencyKey) &&
  isPositiveAtomic(value.amountAtomic) &&
  Number.isSafeInteger(value.createdAt) &&
  (value.claimId === undefined || isOpaqueId(value.claimId));

/**
 * The idempotency key goes out as the claim's requestKey. The claim's own id is compared only once
 * the saved payout has one.
 */
export const isClaimOf = (claim: RewardPublicClaim, payout: PendingRewardPayout): boolean =>
  claim.requestKey === payout.idempotencyKey &&
  claim.offerId === payout.offerId &&
  claim.amountAtomic === payout.amountAtomic &&
  (payout.claimId === undefined || claim.claimId === payout.claimId);

/**
 * Everything except the two final states counts as pending, so "reserved" and "uncertain" both
 * come out as "pending".
 */
export function rewardPayoutOutcome({ status }: RewardPublicClaim): RewardPayoutOutcome {
  return status === 'paid' || status === 'not_sent' ? status : 'pending';
}

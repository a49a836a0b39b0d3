import { keyedFlight } from '../lib/singleFlight';
import { type RewardPublicClaim, validateRewardPublicClaim } from '../money/rewardClaim';
import {
  isClaimOf,
  isPendingRewardPayout,
  type PendingRewardPayout,
  rewardPayoutOutcome,
} from '../money/rewardPayout';
import { secureStore } from '../platform/secureStore';
import { ApiError } from '../server/apiError';
import { getMe } from '../server/endpoints/accounts';
import {
  createRewardPayoutV2,
  getRewardPayout,
  resolveRewardPayoutIntent,
} from '../server/endpoints/rewards';
import { lookout } from './lookout';
import { always, createOwnerProof, type GetMe, type Live } from './owner';
import { createSavedRecords, type SecretStorage } from './savedRecords';
import { type MoneyEnd, moneySettled } from './tradingAccount';

type Setup = {
  storage: SecretStorage;
  getMe: GetMe;
  createRewardPayoutV2: typeof createRewardPayoutV2;
  resolveRewardPayoutIntent: typeof resolveRewardPayoutIntent;
  getRewardPayout: typeof getRewardPayout;
  moneySettled: (end: MoneyEnd) => void;
};

/** What the end of a cash-out is told under. */
export const cashOutEnd = (claimId: string): MoneyEnd => `cash-out:${claimId}`;

/** Cashes rewards out once, whatever comes between the request and its answer. */
export function createRewardPayouts(setup: Setup) {
  const saved = createSavedRecords({
    storage: setup.storage,
    prefix: 'murn.reward.payout.',
    isValid: isPendingRewardPayout,
    recoveryMessage: 'Your saved cash-out needs recovery. Check your wallet history first.',
  });
  const proveOwner = createOwnerProof(
    setup.getMe,
    'Sign in to the account that requested this cash-out.',
  );

  async function accept(payout: PendingRewardPayout, reply: unknown): Promise<RewardPublicClaim> {
    const claim = validateRewardPublicClaim(reply, payout.userId);
    if (!isClaimOf(claim, payout)) throw new Error('Reward payout response is inconsistent.');
    const outcome = rewardPayoutOutcome(claim);
    await saved.settle({ ...payout, claimId: claim.claimId }, outcome !== 'pending');
    // Where nothing was sent, nothing has changed.
    if (outcome === 'paid') setup.moneySettled(cashOutEnd(claim.claimId));
    return claim;
  }

  /** What became of the key; one that the server hasn't seen is closed, so that nothing can follow. */
  async function resume(payout: PendingRewardPayout, live: Live): Promise<RewardPublicClaim> {
    const { userId, offerId, idempotencyKey, claimId } = payout;
    await proveOwner(userId, live);
    return accept(
      payout,
      claimId === undefined
        ? await setup.resolveRewardPayoutIntent(userId, offerId, idempotencyKey)
        : await setup.getRewardPayout(userId, claimId),
    );
  }

  async function send(payout: PendingRewardPayout, live: Live): Promise<RewardPublicClaim> {
    const { userId, offerId, idempotencyKey } = payout;
    await proveOwner(userId, live);
    const earlier = await saved.read(userId);
    if (earlier) return resume(earlier, live);
    await saved.save(payout);
    const { beforeDispatch } = await proveOwner(userId, live);
    let reply: unknown;
    try {
      reply = await setup.createRewardPayoutV2(userId, offerId, idempotencyKey, beforeDispatch);
    } catch (error) {
      if (!isRefusal(error)) throw error;
      const claim = await resume(payout, live).catch(() => null);
      if (claim === null) throw error;
      if (rewardPayoutOutcome(claim) === 'not_sent') throw notSent(error);
      return claim;
    }
    return accept(payout, reply);
  }

  // One at a time: who asks meanwhile gets the answer that is on its way.
  const flight = keyedFlight<string, RewardPublicClaim | null>();

  return {
    /** An earlier cash-out that is still open is looked after in place of a new one. */
    async submitRewardPayout(payout: PendingRewardPayout, live: Live = always) {
      let claim: RewardPublicClaim | null;
      do {
        // Null comes of a look at what is saved that found nothing.
        claim = await flight(payout.userId, () => send(payout, live));
      } while (claim === null);
      return claim;
    },
    /** Null when none is saved. */
    resumeRewardPayout: (userId: string, live: Live = always) =>
      flight(userId, async () => {
        const payout = await saved.read(userId);
        return payout && resume(payout, live);
      }),
  };
}

const isRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError && error.status >= 400 && error.status < 500 && error.status !== 408;

const notSent = ({ code, message }: ApiError): Error =>
  Object.assign(new Error(message), { code, rewardNotSent: true });

export const { submitRewardPayout, resumeRewardPayout } = createRewardPayouts({
  storage: secureStore,
  getMe,
  createRewardPayoutV2,
  resolveRewardPayoutIntent,
  getRewardPayout,
  moneySettled,
});

/** Looks after a cash-out until it has arrived, wherever the person goes meanwhile. */
export function followCashOut(sent: RewardPublicClaim): void {
  const { userId, claimId } = sent;
  if (rewardPayoutOutcome(sent) !== 'pending') return;
  lookout.follow(cashOutEnd(claimId), async (live) => {
    const claim = validateRewardPublicClaim(await getRewardPayout(userId, claimId), userId);
    const outcome = rewardPayoutOutcome(claim);
    // One that wasn't sent is told of by the rewards themselves.
    if (outcome === 'paid') await resumeRewardPayout(userId, live);
    return outcome !== 'pending';
  });
}

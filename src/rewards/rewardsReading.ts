/*
 * Reads the viewer's rewards together with the state of their latest cash-out. A cash-out saved on
 * the device is resumed first; then the rewards and the payout history are fetched, and the saved
 * and the server's active claim are reduced to one state. showCashOut changes the same cached
 * reading directly, so that a new cash-out is visible before the next fetch.
 */
import { asSent, id, number, optional, orElse, type Read, record, text } from '../lib/reader';
import { isRecord } from '../lib/record';
import { readAtomic } from '../money/atomic';
import { type RewardPublicClaim, validateRewardPublicClaim } from '../money/rewardClaim';
import { rewardPayoutOutcome } from '../money/rewardPayout';
import { readViewerId } from '../people/ownAccount';
import { getRewardPayoutHistory, getRewards } from '../server/endpoints/rewards';
import { rewardTier } from '../server/records/people';
import { createReading } from '../ui/reading';
import { resumeRewardPayout } from '../wallet/rewardPayouts';

const readProgression = record({
  volumeUsd: number,
  tierFromUsd: number,
  nextTier: optional(record({ tier: text, fromUsd: number })),
});

const readRewardsSummary = record({
  userId: id,
  ...rewardTier,
  capabilities: asSent,
  availableAtomic: readAtomic,
});
export type RewardsSummary = Read<typeof readRewardsSummary>;

export type RankProgress = Read<typeof readProgression>;
/**
 * The progression is read apart from the summary, so a malformed one gives null here instead of
 * failing all the rewards.
 */
export const rankProgressOf = ({ progression }: RewardsSummary): RankProgress | null =>
  orElse(readProgression, null)(progression);

export type CashOutState = 'none' | 'unconfirmed' | 'pending' | 'not_sent';

/** A cash-out that isn't over stands before any other. */
function stateOf(claims: (RewardPublicClaim | null)[]): CashOutState {
  // A missing claim stays null and matches neither outcome. One claim not sent and one pending
  // give pending; no claims at all give none.
  const outcomes = claims.map((claim) => claim && rewardPayoutOutcome(claim));
  if (outcomes.includes('pending')) return 'pending';
  return outcomes.includes('not_sent') ? 'not_sent' : 'none';
}

/** What was earned, once a cash-out that this device still remembers has been looked after. */
export const ownRewards = createReading(
  'rewards',
  async (_: 'viewer', signal) => {
    const userId = await readViewerId(signal);
    // Null means that nothing is saved, while undefined means that resuming failed. The two must
    // stay apart, because a failure becomes unconfirmed below.
    const saved = await resumeRewardPayout(userId, () => !signal.aborted).catch(() => undefined);
    const [reply, history] = await Promise.all([
      getRewards(userId, { limit: 1, signal }),
      getRewardPayoutHistory(userId, { limit: 1, signal }),
    ]);
    const summary = readRewardsSummary(reply);
    // Keeps rewards of another account from being shown, or cached, as the viewer's.
    if (summary.userId !== userId) throw new Error('Account changed.');
    const active = isRecord(history) && history.activeClaim;
    const claims = [saved ?? null, active ? validateRewardPublicClaim(active, userId) : null];
    const cashOut: CashOutState = saved === undefined ? 'unconfirmed' : stateOf(claims);
    // The saved claim stands first in the list, so it is the one followed if both are pending.
    const open = claims.find((claim) => claim && rewardPayoutOutcome(claim) === 'pending');
    return { summary, cashOut, openClaimId: open?.claimId ?? null };
  },
  { keptMs: 60_000, ofMoney: true },
);

/** Shows what a cash-out leaves behind, before the rewards are read anew; without a claim it is unknown. */
export const showCashOut = (userId: string, claim?: RewardPublicClaim) =>
  ownRewards.change((rewards) => {
    // Another person may have signed in meanwhile.
    if (rewards.summary.userId !== userId) return rewards;
    // The amount stays as it was, as nobody knows yet whether it was paid out.
    if (!claim) return { ...rewards, cashOut: 'unconfirmed' };
    // Amounts are strings of whole units, and BigInt keeps them exact at any size. The result
    // stops at 0 if the claim is larger than the amount last read.
    const left = BigInt(rewards.summary.availableAtomic) - BigInt(claim.amountAtomic);
    return {
      summary: { ...rewards.summary, availableAtomic: String(left > 0n ? left : 0n) },
      cashOut: stateOf([claim]),
      openClaimId: claim.claimId,
    };
  });

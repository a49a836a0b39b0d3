import type { RewardTierFields } from '../server/records/people';
import { rankBadgeForLabel } from './rankBadges';

/** A person's rank as their card may show it: only one that the server vouches for. */
export function rewardTierBadge(person: RewardTierFields | null | undefined): string | undefined {
  const { tier, tierVerified, progression } = person ?? {};
  const isVouchedFor = tierVerified === true && !progression;
  return isVouchedFor && typeof tier === 'string' && rankBadgeForLabel(tier) ? tier : undefined;
}

import { isRecord } from '../lib/record';
import type { RewardTierFields } from '../server/records/people';
import { rankBadge, rankBadgeForLabel, rankLabel } from './rankBadges';

type Ranked = RewardTierFields & { capabilities?: unknown };

/** A person's rank as their card may show it: only one that the server vouches for. */
export function rewardTierBadge(person: Ranked | null | undefined): string | undefined {
  const { tier, tierVerified, progression, capabilities } = person ?? {};
  if (typeof tier !== 'string' || !rankBadgeForLabel(tier)) return undefined;
  if (progression != null) return provenRank(tier, progression);
  // Accounts that only the older money system knows have a rank without proof.
  const isCovered = isRecord(capabilities) && capabilities.rankCoverage === 'legacy_only';
  return tierVerified === true || isCovered ? tier : undefined;
}

/** The tier may come with its level or without; what it says must be what was counted. */
function provenRank(tier: string, progression: unknown): string | undefined {
  if (!isRecord(progression) || progression.verified !== true) return undefined;
  if (!rankBadge(progression.tier, progression.level)) return undefined;
  const label = rankLabel(progression.tier, progression.level);
  return tier.trim() === progression.tier || tier.trim() === label ? label : undefined;
}

import { spotsLeftIn } from './bonusProgress';
import type { GuildBonusView } from './bonusRead';

const WITHOUT_SPOT = ['not_joined', 'joined_no_deposit', 'guild_full_no_spot'];

/** Why a deposit would bring nothing; null where a spot is held or can be had. */
export function bonusEnd({ campaign, guilds, viewer }: GuildBonusView) {
  if (!campaign || !viewer || viewer.spot || !WITHOUT_SPOT.includes(viewer.state)) return null;
  const areAllFull = guilds.every((guild) => spotsLeftIn(guild) === 0);
  const isTooLate = campaign.budgetFull || (viewer.state === 'joined_no_deposit' && areAllFull);
  if (!isTooLate && viewer.canTakeSpot) return null;
  return {
    art: 'star',
    title: isTooLate ? 'No bonus spots left' : 'No bonus spot for this account',
    line: 'A deposit won’t bring the $10.',
  } as const;
}

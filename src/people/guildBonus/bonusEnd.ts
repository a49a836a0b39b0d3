import { spotsLeftIn } from './bonusProgress';
import type { GuildBonusView } from './bonusRead';

export type BonusEnd = { title: string; line: string };
/** What screens show of the bonus. `lost` is why it ended for somebody who was on the way to it. */
export type ShownGuildBonus = GuildBonusView & { lost?: BonusEnd };

const WITHOUT_SPOT = ['not_joined', 'joined_no_deposit', 'guild_full_no_spot'];

const isSafe = ({ viewer }: GuildBonusView): boolean =>
  viewer !== null && (viewer.spot !== null || !WITHOUT_SPOT.includes(viewer.state));

/** Why a deposit would bring nothing any more; null where a spot is held or can be had. */
export function bonusEnd(view: GuildBonusView): BonusEnd | null {
  const { campaign, guilds, viewer, phoneUsed } = view;
  if (isSafe(view)) return null;
  if (phoneUsed) {
    return { title: 'No bonus on this phone', line: 'Another account on it has a spot already.' };
  }
  if (!campaign || !viewer) {
    return { title: 'The $10 bonus is over', line: 'It ended before you had a spot.' };
  }
  const line = viewer.steps.deposit.done
    ? 'The last one went before your deposit.'
    : 'A deposit won’t bring the $10 any more.';
  if (campaign.budgetFull || guilds.every((guild) => spotsLeftIn(guild) === 0)) {
    return { title: 'No bonus spots left', line };
  }
  return viewer.canTakeSpot
    ? null
    : { title: 'No bonus spot for this account', line: 'A deposit won’t bring the $10.' };
}

/** The next thing to show: a bonus that was within reach doesn't go without a word. */
export function followBonus(before: ShownGuildBonus, view: GuildBonusView): ShownGuildBonus {
  const end = bonusEnd(view);
  const wasOpen = before.shown && !isSafe(before) && bonusEnd(before) === null;
  if (!end || !(before.lost || wasOpen)) return view;
  const shown = view.shown ? view : { ...before, phoneUsed: view.phoneUsed };
  return { ...shown, lost: end };
}

/*
 * Decides what the bonus means for one viewer at one guild, as data for the components to draw.
 * placeOf first gathers progress, guild and viewer, or gives up with null. bonusGuildCard then
 * answers for the guild's page and bonusJoinLine for the moment before joining. Both look at the
 * viewer's own spot before they look at free spots, and they share the notices for a spot
 * elsewhere and a full guild.
 */
import {
  type BonusProgress,
  bonusProgress,
  guildNameOf,
  spots,
  spotsLeftIn,
} from '../../people/guildBonus/bonusProgress';
import {
  findBonusGuild,
  type GuildBonusGuild,
  type GuildBonusView,
  type GuildBonusViewer,
} from '../../people/guildBonus/bonusRead';
import type { BonusNotice } from './BonusNoticeCard';

type Notice = { kind: 'notice'; notice: BonusNotice };
/**
 * 'tracker', 'ready' and 'claimed' carry no data, while a promo needs the number of spots left.
 */
export type BonusGuildCardModel =
  Notice | { kind: 'ready' | 'claimed' | 'tracker' } | { kind: 'promo'; spotsLeft: number };
export type BonusJoinLineModel = Notice | { kind: 'line'; text: string };

type Place = { progress: BonusProgress; guild: GuildBonusGuild; viewer: GuildBonusViewer };

/**
 * The key may be an id or a slug. Callers should compare with the returned `guild.id` from here
 * on, since a slug would not match the ids in the viewer's data.
 */
function placeOf(view: GuildBonusView, idOrSlug: string | null | undefined): Place | null {
  const progress = bonusProgress(view);
  const guild = findBonusGuild(view, idOrSlug);
  return progress && guild && view.viewer ? { progress, guild, viewer: view.viewer } : null;
}

const notice = (title: string, line: string): Notice => ({
  kind: 'notice',
  notice: { art: 'star', title, line },
});

const spotElsewhere = ({ progress, guild }: Place): Notice =>
  notice(
    'One bonus per person',
    `Your spot is in ${guildNameOf(progress)}, so ${guild.name} won’t add another.`,
  );

const allTaken = ({ guild }: Place): Notice =>
  notice(
    `${guild.name}’s bonus is full`,
    `All ${guild.spotsTotal} spots are taken. You can still join, without the bonus.`,
  );

/** What the bonus means on the page of one guild. */
export function bonusGuildCard(
  view: GuildBonusView,
  idOrSlug: string | null | undefined,
  joined: boolean,
): BonusGuildCardModel | null {
  const place = placeOf(view, idOrSlug);
  if (!place) return null;
  const { guild, viewer } = place;
  const { state, spot } = viewer;
  // The viewer's spot is in this guild, which settles the card whether or not the guild is full by
  // now.
  if (spot?.guildId === guild.id) {
    return { kind: state === 'credited' ? 'ready' : state === 'claimed' ? 'claimed' : 'tracker' };
  }
  // A spot in another guild rules out a second one, so this comes before any offer.
  if (spot) return spotElsewhere(place);
  if (viewer.inBonusGuildIds.includes(guild.id)) {
    // A member without a spot still has steps to do, unless the guild filled up first. That case
    // gets a notice that leads to the other guilds.
    if (state !== 'guild_full_no_spot') return { kind: 'tracker' };
    return {
      kind: 'notice',
      notice: {
        art: 'shield',
        title: `${guild.name} filled up`,
        line: `Its ${guild.spotsTotal} spots went before your deposit. Pick another guild to claim yours.`,
        opensList: true,
      },
    };
  }
  // Joined according to the caller, though not in the viewer's list. An offer to join would be
  // wrong here, so nothing is shown.
  if (joined) return null;
  if (spotsLeftIn(guild) === 0) return allTaken(place);
  return { kind: 'promo', spotsLeft: guild.spotsLeft };
}

/** What joining a guild would bring, said before the join. */
export function bonusJoinLine(
  view: GuildBonusView,
  idOrSlug: string | null | undefined,
): BonusJoinLineModel | null {
  const place = placeOf(view, idOrSlug);
  if (!place) return null;
  const { guild, viewer, progress } = place;
  const { spot } = viewer;
  if (spot?.guildId === guild.id) {
    return { kind: 'line', text: `Spot #${spot.number} in ${guild.name} is yours.` };
  }
  if (spot) return spotElsewhere(place);
  // Has to come after the spot checks, or the owner of a spot in a full guild would be told that
  // it is full.
  if (spotsLeftIn(guild) === 0) return allTaken(place);
  const { buys, follows } = progress;
  // With 1 spot left this reads "claim 1 of 1 spot left". The trade and follow counts come from
  // progress.
  return {
    kind: 'line',
    text: `Join and deposit $10 to claim 1 of ${spots(guild.spotsLeft)} left. Then make ${buys.minCount} trades and follow ${follows.min} people.`,
  };
}

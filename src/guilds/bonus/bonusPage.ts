/*
 * Turns the bonus view into what the bonus page shows: guild rows, a layout, an optional note and
 * the next step. bonusPage builds one row per guild, then splits the rows by `greyed` into open
 * and full ones. bonusNextStep works from progress alone and joins the step's text with a line
 * about the viewer's guild. Nothing is fetched or stored here, so the same input gives the same
 * model.
 */
import {
  BONUS_CHECKING_COPY,
  type BonusProgress,
  bonusMemberCount,
  bonusProgress,
  bonusUsd,
  followedSoFar,
  guildNameOf,
  hasTraded,
  spots,
  spotsLeftIn,
  tradedSoFar,
} from '../../people/guildBonus/bonusProgress';
import type { GuildBonusGuild, GuildBonusView } from '../../people/guildBonus/bonusRead';

export type BonusGuildRow = {
  guild: GuildBonusGuild;
  meta: string;
  /** Share of its spots that are gone. */
  taken: number | null;
  /**
   * 'join' and 'joined' go with a guild that has spots; 'view' and 'full' are their counterparts
   * once it has none.
   */
  button: 'join' | 'joined' | 'full' | 'view';
  greyed: boolean;
};

export type BonusPageModel = {
  /**
   * 'full' means the viewer's guild ran out before their deposit, not that every guild is full.
   */
  layout: 'pick' | 'next' | 'full';
  note: { title: string; line: string } | null;
  open: BonusGuildRow[];
  full: BonusGuildRow[];
  /** Ends before a link. */
  heroFoot: string;
};

/**
 * A guild may be absent or have a null count, and its row then leaves the members out.
 */
type MemberCounts = ReadonlyMap<string, number | null | undefined>;

function guildRow(guild: GuildBonusGuild, isIn: boolean, count?: number | null): BonusGuildRow {
  const { spotsTotal, spotsLeft } = guild;
  // Checks for a number, so a count of 0 is still shown. The empty list spreads to nothing and
  // leaves no stray separator.
  const members = typeof count === 'number' ? [`${bonusMemberCount(count)} members`] : [];
  const meta = (...parts: string[]) => parts.join(' · ');
  // Either sign is enough: the flag, or no spots left.
  if (guild.full || spotsLeft <= 0) {
    return {
      guild,
      meta: isIn
        ? 'Full · you’re a member'
        : meta('Full', `all ${spotsTotal} spots taken`, ...members),
      taken: null,
      button: isIn ? 'full' : 'view',
      greyed: true,
    };
  }
  // With 3 of 50 spots left, `taken` is (50 - 3) / 50 = 0.94. The divisor is at least 1, so a
  // total of 0 can't cause a division by zero.
  return {
    guild,
    meta: meta(...members, isIn ? 'You’re in' : `${spotsLeft} of ${spotsTotal} spots left`),
    taken: (spotsTotal - spotsLeft) / Math.max(1, spotsTotal),
    button: isIn ? 'joined' : 'join',
    greyed: false,
  };
}

export function bonusPage(
  view: GuildBonusView,
  memberCounts?: MemberCounts | null,
): BonusPageModel | null {
  const progress = bonusProgress(view);
  if (!progress) return null;
  const { state, guild, spotsLeftTotal } = progress;
  const joined = view.viewer?.inBonusGuildIds ?? [];
  // Keeps the view's order, and so do the two filtered lists below.
  const rows = view.guilds.map((one) =>
    guildRow(one, joined.includes(one.id), memberCounts?.get(one.id)),
  );
  const missed = state === 'guild_full_no_spot';
  return {
    layout: missed ? 'full' : state === 'not_joined' ? 'pick' : 'next',
    note: missed
      ? {
          title: `${guildNameOf(progress)} filled up`,
          line: `Its ${guild?.spotsTotal ?? 50} spots went before your deposit. Join another guild below to claim yours there.`,
        }
      : null,
    open: rows.filter(({ greyed }) => !greyed),
    full: rows.filter(({ greyed }) => greyed),
    heroFoot: `${spots(spotsLeftTotal)} left · `,
  };
}

export type BonusNextStepModel = {
  label: string;
  line?: string;
  button?: { label: string; to: 'markets' | 'profile' | 'deposit' | 'traders' };
  hint?: string;
  guild: { guild: GuildBonusGuild; line: string } | null;
};

/**
 * The order of the checks matters. Claimed and credited are settled by state and come first, so
 * that a finished bonus with no next step doesn't fall into the "checking" message.
 */
function nextStep(progress: BonusProgress): Omit<BonusNextStepModel, 'guild'> {
  const { state, next, buys, follows } = progress;
  if (state === 'claimed') {
    return {
      label: 'All done',
      line: 'Your $10 is in your balance.',
      button: { label: 'Find a market', to: 'markets' },
    };
  }
  if (state === 'credited') {
    return {
      label: 'All done',
      line: 'Your $10 is in Cashback.',
      button: { label: 'Claim $10 in Profile', to: 'profile' },
    };
  }
  // Held, or no step left while the money isn't there yet: there is nothing to press, so a label
  // is enough.
  if (state === 'held' || next === null) return { label: BONUS_CHECKING_COPY };
  if (next === 'trade') {
    return {
      label: `Next: make ${buys.minCount} trades`,
      line: hasTraded(progress)
        ? tradedSoFar(progress)
        : `${bonusUsd(buys.minUsd)} in total, on any market.`,
      button: { label: 'Find markets', to: 'markets' },
    };
  }
  if (next === 'follow') {
    return {
      label: `Next: follow ${follows.min} traders`,
      line: follows.count > 0 ? followedSoFar(progress) : `Any ${follows.min} traders on Murn.`,
      button: { label: 'Find traders', to: 'traders' },
    };
  }
  // Reached when `next` is 'deposit', and also when it is 'join'.
  return {
    label: 'Next: deposit $10',
    button: { label: 'Deposit $10', to: 'deposit' },
    hint: 'Money already in Murn counts.',
  };
}

export function bonusNextStep(progress: BonusProgress): BonusNextStepModel {
  const { guild, spot } = progress;
  // Before a spot is claimed the line counts what is left in the guild, afterwards it names the
  // spot. Without a guild this text is dropped.
  const place = spot === null ? `${spots(spotsLeftIn(guild))} left` : `Spot #${spot}`;
  return { ...nextStep(progress), guild: guild && { guild, line: `Your guild · ${place}` } };
}

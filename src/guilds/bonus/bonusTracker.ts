/*
 * Builds the four-step list from progress: one function per step writes the text and picks the
 * action, and bonusTracker adds the key, the state and the emphasis. The variant decides which
 * actions appear. On a guild's page these are deposit, markets and traders, and elsewhere it is
 * the hint to pick a guild. StepsTracker draws the result as it is, so the rules for what a viewer
 * can press live here.
 */
import {
  type BonusProgress,
  type BonusStepKey,
  bonusUsd,
  followedSoFar,
  hasTraded,
  spots,
  spotsLeftIn,
  tradedSoFar,
} from '../../people/guildBonus/bonusProgress';

export type BonusTrackerRow = {
  key: BonusStepKey;
  state: 'done' | 'now' | 'next';
  title: string;
  titleGreen?: boolean;
  /** Stands out ahead of `sub`. */
  subLead?: string;
  sub: string;
  /** The spot was claimed just now. */
  fresh?: boolean;
  action?: 'pick' | 'deposit' | 'markets' | 'traders';
  /** The action belongs to the next step. */
  actionDark?: boolean;
  /**
   * Left out unless trading has begun and is the next step.
   */
  bar?: number;
  /**
   * Left out when the row should show plain text; 0 is a real value and draws empty dots.
   */
  dots?: number;
};
export type BonusTrackerModel = { head: string; rows: BonusTrackerRow[] };
export type BonusTrackerVariant = 'guild' | 'page';

/**
 * Leaves out the fields that `row` in bonusTracker works out the same way for every step.
 */
type RowText = Omit<BonusTrackerRow, 'key' | 'state' | 'actionDark'>;

function joinRow(
  { flags, guild, spot, state, guildCount }: BonusProgress,
  onPage: boolean,
): RowText {
  if (flags.join) {
    return {
      title: `Joined ${guild?.name ?? 'a guild'}`,
      sub: spot === null ? 'Your deposit claims your spot.' : 'Done.',
    };
  }
  // Set for a viewer whose guild filled up before their deposit. They get the reason in place of
  // the general text, and no 'pick' tag, which needs the 'not_joined' state.
  const missed = state === 'guild_full_no_spot' ? guild : null;
  // A count of 0 would read badly in the sentence, so it gives way to the wording without a
  // number.
  const choice = guildCount > 0 ? `Any of the ${guildCount} Murn-verified guilds.` : null;
  return {
    title: 'Join a guild',
    sub: missed
      ? `${missed.name}’s ${missed.spotsTotal} spots went before your deposit.`
      : (choice ?? 'Any Murn-verified guild.'),
    action: onPage && state === 'not_joined' ? 'pick' : undefined,
  };
}

function depositRow(progress: BonusProgress, onPage: boolean, fresh: boolean): RowText {
  const { flags, guild, spot, state } = progress;
  // A spot says more than the deposit flag, so it is checked first. `fresh` counts only here:
  // without a spot there is nothing new to announce.
  if (spot !== null) {
    return {
      title: `Spot #${spot} is yours`,
      titleGreen: true,
      sub: 'Your $10 deposit claimed it.',
      fresh: fresh || undefined,
    };
  }
  if (flags.deposit) return { title: 'Deposited $10', sub: 'Done.' };
  // The deposit button waits until a guild is joined, since the deposit claims a spot in that
  // guild.
  return {
    title: 'Deposit $10 to claim your spot',
    sub: 'Money already in Murn counts.',
    subLead:
      state === 'joined_no_deposit' && guild ? `${spots(spotsLeftIn(guild))} left.` : undefined,
    action: !onPage && flags.join ? 'deposit' : undefined,
  };
}

function tradeRow(progress: BonusProgress, onPage: boolean): RowText {
  const { flags, next, part, buys } = progress;
  if (flags.trade) {
    return { title: `Made ${buys.minCount} trades`, sub: `${bonusUsd(buys.usd)} in total.` };
  }
  // Once there is progress the text changes from the target to what has been done so far.
  const begun = hasTraded(progress);
  return {
    title: `Make ${buys.minCount} trades`,
    sub: begun ? tradedSoFar(progress) : `${bonusUsd(buys.minUsd)} in total, on any market.`,
    bar: begun && next === 'trade' ? part : undefined,
    action: !onPage && flags.deposit ? 'markets' : undefined,
  };
}

function followRow(progress: BonusProgress, onPage: boolean): RowText {
  const { flags, next, follows } = progress;
  if (flags.follow) return { title: `Followed ${follows.min} people`, sub: 'Done.' };
  // The next step shows its dots even at 0. A later step shows them once at least one person is
  // followed.
  const counts = follows.count > 0 || next === 'follow';
  // The cap keeps the dots within the target: with a target of 3, a count of 5 gives 3.
  return {
    title: `Follow ${follows.min} people`,
    sub: counts ? followedSoFar(progress) : `Any ${follows.min} traders on Murn.`,
    dots: counts ? Math.min(follows.count, follows.min) : undefined,
    action: !onPage && flags.join ? 'traders' : undefined,
  };
}

/** The four steps: on a guild's own page with the way to each, elsewhere with the guilds below. */
export function bonusTracker(
  progress: BonusProgress,
  variant: BonusTrackerVariant,
  fresh = false,
): BonusTrackerModel {
  const { flags, next, spot, done } = progress;
  // True for the page that lists the guilds, not for a guild's own page.
  const onPage = variant !== 'guild';
  // The done flag wins over `next`, as steps can be finished in any order. Several rows can offer
  // an action at once: after joining, both deposit and traders have a button, and the dark one
  // marks the next step. The text is spread first, so these fields can't be overwritten by it.
  const row = (key: BonusStepKey, text: RowText): BonusTrackerRow => ({
    ...text,
    key,
    state: flags[key] ? 'done' : key === next ? 'now' : 'next',
    actionDark: text.action && key === next,
  });
  const place = spot === null ? 'No spot yet' : `Spot #${spot}`;
  // The rows stand in the order of the numbers 1 to 4 that StepsTracker gives them by position.
  return {
    head: onPage ? 'How to get your $10' : `${place} · ${done} of 4 done`,
    rows: [
      row('join', joinRow(progress, onPage)),
      row('deposit', depositRow(progress, onPage, fresh)),
      row('trade', tradeRow(progress, onPage)),
      row('follow', followRow(progress, onPage)),
    ],
  };
}

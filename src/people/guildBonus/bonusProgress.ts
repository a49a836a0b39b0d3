/*
 * Works out how far a viewer is towards the bonus and words the next step. bonusProgress reduces
 * the view to four flags, the first open step and its fractions, and the other helpers format that
 * result for cards and pages. Join, deposit, trade and follow have a fixed order, which settles
 * what comes next even when a later step is already done. Amounts arrive as atomic strings and are
 * handled in dollars from then on.
 */
import {
  bonusAtomicUsd,
  type GuildBonusGuild,
  type GuildBonusView,
  type GuildBonusViewer,
} from './bonusRead';

export const BONUS_TAGLINE = 'Claim your $10 bonus!';
export const BONUS_CHECKING_COPY = 'We’re checking your bonus';
export const BONUS_SPOT_JUST_NOW_MS = 3_600_000;
/**
 * How far a claim time may lie ahead of the given moment, for clocks that disagree.
 */
const SKEW_MS = 60_000;

/**
 * The order is the order of the steps on screen and of the search for the next one. The type and
 * the records below follow from this list.
 */
export const BONUS_STEP_KEYS = ['join', 'deposit', 'trade', 'follow'] as const;
export type BonusStepKey = (typeof BONUS_STEP_KEYS)[number];
const WORDS = { join: 'Join', deposit: 'Deposit', trade: 'Trade', follow: 'Follow' };

export type BonusStepName = { key: BonusStepKey; word: string; mark: 'done' | 'now' | 'todo' };

export type BonusProgress = {
  state: GuildBonusViewer['state'];
  guild: GuildBonusGuild | null;
  /** Number of the spot that the viewer holds. */
  spot: number | null;
  flags: Record<BonusStepKey, boolean>;
  done: number;
  next: BonusStepKey | null;
  /** How far the next step is, for a bar and for a ring. */
  part: number;
  ring: number;
  buys: { count: number; usd: number; minCount: number; minUsd: number; done: boolean };
  follows: { count: number; min: number; done: boolean };
  spotsLeftTotal: number;
  guildCount: number;
};

/**
 * An amount that can't be read counts as nothing traded.
 */
const usdOf = (atomic: string): number => bonusAtomicUsd(atomic) ?? 0;

export function bonusUsd(usd: number): string {
  // Differences of amounts carry the dust of binary fractions.
  const clean = Math.round(usd * 1_000_000) / 1_000_000;
  // Whole dollars go without cents: 50 gives $50 and 12.5 gives $12.50. Without the rounding
  // above, dust on a whole amount would bring the cents back.
  return `$${clean.toFixed(Number.isInteger(clean) ? 0 : 2)}`;
}

/**
 * One decimal, with a trailing zero dropped by Number: 1250 becomes 1.3k and 12000 becomes 12k.
 */
export const bonusMemberCount = (count: number): string =>
  count < 1000 ? String(count) : `${Number((count / 1000).toFixed(1))}k`;

export const spots = (count: number): string => `${count} ${count === 1 ? 'spot' : 'spots'}`;
const trades = (count: number): string => (count === 1 ? 'trade' : 'trades');
const people = (count: number): string => (count === 1 ? 'person' : 'people');

/**
 * A guild marked full has no spots whatever its count says, and neither does a missing guild.
 */
export const spotsLeftIn = (guild: GuildBonusGuild | null): number =>
  !guild || guild.full ? 0 : guild.spotsLeft;

export const guildNameOf = ({ guild }: BonusProgress): string => guild?.name ?? 'your guild';

/**
 * The guild of the spot comes first, then the first joined guild with room, then the first joined
 * one. Joined ids that aren't in the view are dropped.
 */
function guildOf({ guilds }: GuildBonusView, viewer: GuildBonusViewer): GuildBonusGuild | null {
  const find = (guildId?: string) => guilds.find(({ id }) => id === guildId);
  const joined = viewer.inBonusGuildIds.flatMap((guildId) => find(guildId) ?? []);
  return (
    find(viewer.spot?.guildId) ??
    joined.find((guild) => spotsLeftIn(guild) > 0) ??
    joined[0] ??
    null
  );
}

/**
 * State can overrule the raw steps. Credited or claimed means all four are done, and a spot proves
 * both join and deposit. A filled guild doesn't count as joined, and a deposit doesn't count while
 * the state is 'joined_no_deposit'.
 */
function flagsOf({ state, spot, inBonusGuildIds, steps }: GuildBonusViewer) {
  const earned = state === 'credited' || state === 'claimed';
  const hasPlace = earned || Boolean(spot);
  const inGuild = inBonusGuildIds.length > 0 && state !== 'guild_full_no_spot';
  const deposited = steps.deposit.done && state !== 'joined_no_deposit';
  return {
    join: hasPlace || inGuild,
    deposit: hasPlace || deposited,
    trade: earned || steps.buys.done,
    follow: earned || steps.follows.done,
  };
}

/** How far the viewer is; null while the bonus is not for them. */
export function bonusProgress(view: GuildBonusView): BonusProgress | null {
  const { shown, campaign, viewer } = view;
  if (!shown || !campaign || !viewer) return null;
  const flags = flagsOf(viewer);
  // Null means that all four flags are set, which can happen before the bonus is credited.
  const next = BONUS_STEP_KEYS.find((key) => !flags[key]) ?? null;
  const { buys, follows } = viewer.steps;
  // The minimums are kept above zero because they become divisors below.
  const made = {
    count: buys.count,
    usd: usdOf(buys.atomic),
    minCount: Math.max(1, campaign.buyMinCount),
    minUsd: Math.max(0.01, usdOf(campaign.buyMinAtomic)),
    done: flags.trade,
  };
  const min = Math.max(1, campaign.followMin);
  // Capped at the minimum, so trading $80 of $50 gives 1 and not 1.6.
  const traded = Math.min(made.usd, made.minUsd) / made.minUsd;
  const counted = Math.min(made.count, made.minCount) / made.minCount;
  // Zero during join and deposit, which have no partial progress to show.
  const followed = next === 'follow' ? Math.min(follows.count, min) / min : 0;
  // For 1 of 3 trades and $20 of $50 the part is (0.333 + 0.4) / 2, about 0.37, while the ring
  // follows the money alone at 0.4.
  return {
    state: viewer.state,
    guild: guildOf(view, viewer),
    spot: viewer.spot?.number ?? null,
    flags,
    done: BONUS_STEP_KEYS.filter((key) => flags[key]).length,
    next,
    part: next === 'trade' ? (counted + traded) / 2 : followed,
    ring: next === 'trade' ? traded : followed,
    buys: made,
    follows: { count: follows.count, min, done: flags.follow },
    spotsLeftTotal: campaign.spotsLeftTotal,
    guildCount: view.guilds.length,
  };
}

/**
 * A done step stays 'done' even when it comes after the next one, so ticks may stand on both sides
 * of the underlined word.
 */
export const bonusStepNames = ({ flags, next }: BonusProgress): BonusStepName[] =>
  BONUS_STEP_KEYS.map((key) => ({
    key,
    word: WORDS[key],
    mark: flags[key] ? 'done' : key === next ? 'now' : 'todo',
  }));

/** "1 of 3 trades · $20 of $50" */
export const tradedSoFar = ({ buys: { count, minCount, usd, minUsd } }: BonusProgress): string =>
  `${count} of ${minCount} trades · ${bonusUsd(usd)} of ${bonusUsd(minUsd)}`;

export const followedSoFar = ({ follows: { count, min } }: BonusProgress): string =>
  `${count} of ${min} followed`;

export const hasTraded = ({ buys }: BonusProgress): boolean => buys.count > 0 || buys.usd > 0;

type StepCopy = { title: string; cta?: string; foot?: string };

/**
 * Once one target is met, the title names just what is missing from the other and the foot ticks
 * off the first. With 2 of 3 trades and $60 of $50 it asks for 1 more trade.
 */
function tradeCopy(progress: BonusProgress): StepCopy {
  const { count, usd, minCount, minUsd } = progress.buys;
  const tradesLeft = Math.max(0, minCount - count);
  const usdLeft = Math.max(0, minUsd - usd);
  const title = `Make ${minCount} trades, ${bonusUsd(minUsd)} in total`;
  // Checked first, so a viewer without trades gets the button and no count.
  if (count === 0) return { title, cta: 'Find markets' };
  if (tradesLeft > 0 && usdLeft === 0) {
    return {
      title: `Make ${tradesLeft} more ${trades(tradesLeft)}`,
      foot: `${bonusUsd(usd)} traded ✓ · ${count} of ${minCount} trades`,
    };
  }
  if (tradesLeft === 0 && usdLeft > 0) {
    return {
      title: `Trade ${bonusUsd(usdLeft)} more`,
      foot: `${minCount} trades ✓ · ${bonusUsd(usd)} of ${bonusUsd(minUsd)}`,
    };
  }
  // Reached when both targets are open, and also when both look met but the trade flag isn't set
  // yet.
  return { title, foot: tradedSoFar(progress) };
}

/** What to do next, with the button that leads there or how far it is. */
export function bonusStepCopy(progress: BonusProgress): StepCopy {
  // The follow step has no test of its own and is the rest of the function, so callers must deal
  // with a null next beforehand.
  const { next, follows } = progress;
  if (next === 'join') return { title: 'Join a guild', cta: 'Pick a guild' };
  if (next === 'deposit') return { title: 'Deposit $10 to claim your spot', cta: 'Deposit' };
  if (next === 'trade') return tradeCopy(progress);
  const { count, min } = follows;
  if (count === 0) return { title: `Follow ${min} people`, cta: 'Find traders' };
  // Held at 0, because whether the step is done comes from its flag and not from this count.
  const left = Math.max(0, min - count);
  return { title: `Follow ${left} more ${people(left)}`, foot: followedSoFar(progress) };
}

export function bonusSpotJustNow({ viewer }: GuildBonusView, atMs: number): boolean {
  // A claim time that doesn't parse gives NaN, and both comparisons below are then false.
  const age = atMs - Date.parse(viewer?.spot?.claimedAt ?? '');
  return age > -SKEW_MS && age < BONUS_SPOT_JUST_NOW_MS;
}

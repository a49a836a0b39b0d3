/*
 * Chooses what the Home card, the Discover row and the profile block say about the bonus. Each
 * function takes the progress, or null while there is none, and returns plain data or null for
 * showing nothing. Wording for the current step comes from bonusStepCopy, and this code adds what
 * depends on the state, such as a filled guild or a held spot.
 */
import {
  BONUS_CHECKING_COPY,
  type BonusProgress,
  type BonusStepName,
  bonusStepCopy,
  bonusStepNames,
  guildNameOf,
  spots,
  spotsLeftIn,
} from './bonusProgress';

export type BonusStepsCard = {
  kind: 'steps';
  names: BonusStepName[];
  done: number;
  part: number;
  ring: number;
  title: string;
  sub?: { text: string; green?: boolean };
  foot?: string;
  cta?: string;
};
export type BonusHomeCardModel = { kind: 'join' | 'ready' | 'claimed' } | BonusStepsCard;

/**
 * State goes before step here, since some states need words that the next step alone can't give.
 */
function stepsText(
  progress: BonusProgress,
): Pick<BonusStepsCard, 'title' | 'sub' | 'foot' | 'cta'> {
  const { state, guild, next, spot } = progress;
  // The number of spots needs a guild to belong to, so without one the card has no sub.
  if (state === 'joined_no_deposit') {
    const left = spotsLeftIn(guild);
    return {
      title: 'Deposit $10 to claim your spot',
      sub: guild ? { text: `${spots(left)} left in ${guild.name}.` } : undefined,
      cta: 'Deposit',
    };
  }
  // The next step is 'join' in this state, and its usual copy would not say that the guild filled
  // up.
  if (state === 'guild_full_no_spot') {
    return {
      title: `${guildNameOf(progress)} filled up`,
      sub: { text: 'Pick another guild to claim your spot.' },
      cta: 'Pick a guild',
    };
  }
  // With no step left and nothing credited yet, there is nothing to ask for, and bonusStepCopy
  // must not be called.
  if (state === 'held' || next === null) return { title: BONUS_CHECKING_COPY };
  const copy = bonusStepCopy(progress);
  return state === 'spot_claimed' && spot !== null
    ? { ...copy, sub: { text: `Spot #${spot} is yours ✓`, green: true } }
    : copy;
}

export function bonusHomeCard(progress: BonusProgress | null): BonusHomeCardModel | null {
  if (!progress) return null;
  const { state, done, part, ring } = progress;
  if (state === 'not_joined') return { kind: 'join' };
  if (state === 'credited') return { kind: 'ready' };
  if (state === 'claimed') return { kind: 'claimed' };
  // Any state that isn't named above ends up here and shows its steps.
  const names = bonusStepNames(progress);
  return { kind: 'steps', names, done, part, ring, ...stepsText(progress) };
}

export function bonusDiscoverLine(progress: BonusProgress | null): string | null {
  if (!progress || progress.state === 'claimed') return null;
  if (progress.state === 'not_joined') return 'Join a Murn-verified guild to start.';
  if (progress.state === 'credited') return 'Your $10 is ready to claim.';
  return `${progress.done} of 4 steps done.`;
}

export type BonusProfileModel = {
  art: 'dollar10' | 'check' | 'gift';
  kicker: string;
  verified: boolean;
  state: { text: string; green?: boolean };
  names: BonusStepName[] | null;
  note: string;
};

export function bonusProfile(progress: BonusProgress | null): BonusProfileModel | null {
  // Compared with null because the spot is a number. Even a credited bonus stays off the profile
  // without one, unlike on Home.
  if (!progress || progress.spot === null) return null;
  const { state, guild, next, spot, done } = progress;
  // A spot can outlive its guild in the list; the kicker then falls back to 'Murn' without a check
  // mark.
  const head = {
    kicker: `Guild bonus · ${guild?.name ?? 'Murn'}`,
    verified: guild?.verified ?? false,
  };
  if (state === 'credited') {
    return {
      ...head,
      art: 'dollar10',
      state: { text: 'in Cashback ✓', green: true },
      names: null,
      note: 'It’s in your accrued rewards below. Claim it like any cashback.',
    };
  }
  if (state === 'claimed') {
    return {
      ...head,
      art: 'check',
      state: { text: 'claimed ✓', green: true },
      names: null,
      note: 'It’s in your Murn balance, ready for your next trade.',
    };
  }
  // As in stepsText, this keeps bonusStepCopy from being asked about a missing step.
  const isChecking = state === 'held' || next === null;
  return {
    ...head,
    art: 'gift',
    state: { text: `${done} of 4 steps done` },
    names: bonusStepNames(progress),
    note: isChecking
      ? `${BONUS_CHECKING_COPY}.`
      : `Spot #${spot} is yours. ${bonusStepCopy(progress).title}. Finish all 4 and your $10 lands in Cashback.`,
  };
}

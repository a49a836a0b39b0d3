/*
 * Turns a market's detail record into what its page shows: texts for chances and prices, the order
 * of outcomes, chart colours, and the standing of a market that doesn't trade. The functions keep
 * no state and copy a list before sorting it. Some find an outcome by object identity, so they
 * need the very objects held in the market's own list.
 */
import { coinNamedIn } from '../markets/coins';
import { DOTS } from '../markets/heroTables';
import { fmtUsd, shownVolumeUsd } from '../markets/marketText';
import {
  type ColoredOutcome,
  DRAWN_LINES,
  type Hue,
  outcomeColors,
  paintColor,
} from '../markets/outcomeColors';
import type { HeroStatement } from '../markets/types';
import type { MarketDetail, MarketOutcome } from '../server/records/markets';
import { colors } from '../ui/theme';

const PALETTE: Record<Hue, string> = {
  blue: colors.blue400,
  red: colors.red400,
  purple: colors.outcomePurple,
  gray: colors.textMid,
  green: colors.success,
};

/** Its outcomes are markets of their own. */
export const isLadder = ({ kind, outcomes }: MarketDetail) =>
  kind === 'multi' && outcomes.some(({ id }) => /^0x[\da-f]{64}$/i.test(id));

/**
 * A ladder with two rungs is not two-way, because its rungs are separate markets.
 */
export const isTwoWay = (market: MarketDetail) => !isLadder(market) && market.outcomes.length === 2;

/** Close to its ends a chance keeps two decimals, as 0 and 100 would claim a certainty. */
function share(probability: number, decimals: number, unit: string): string {
  // Below 1% and above 99% two decimals are used, whatever the caller asked for. Number() then
  // drops trailing zeros, so 0.005 becomes 0.5.
  const digits = probability < 0.01 || probability > 0.99 ? 2 : decimals;
  const shown = Number((probability * 100).toFixed(digits));
  // A chance of 0.00001 rounds to 0 and is shown as <0.01, and 0.99999 as >99.99. Only an exact 0
  // or 1 prints as 0 or 100.
  if (shown <= 0 && probability > 0) return `<0.01${unit}`;
  if (shown >= 100 && probability < 1) return `>99.99${unit}`;
  return `${shown}${unit}`;
}

/**
 * A binary market shows one decimal, so 0.634 reads 63.4%, and 63% in other kinds.
 */
export const percentText = ({ kind }: MarketDetail, probability: number | null) =>
  probability === null ? '—' : share(probability, kind === 'binary' ? 1 : 0, '%');

/**
 * The same rounding in cents, without decimals away from the ends: 0.63 gives ~63¢.
 */
export const priceText = (probability: number | null) =>
  probability === null ? '—' : `~${share(probability, 0, '¢')}`;

/**
 * An unknown chance sorts as 0. Equal chances keep their order, as the sort is stable.
 */
export const byChance = (outcomes: readonly MarketOutcome[]) =>
  [...outcomes].sort((a, b) => (b.probability ?? 0) - (a.probability ?? 0));

/** The outcomes in the order of an earlier list, so that no price moves a button under a finger. */
export function inOrderOf(earlier: readonly MarketOutcome[], outcomes: readonly MarketOutcome[]) {
  const ids = earlier.map(({ id }) => id);
  // Outcomes missing from the earlier list share one place after all known ones and keep their
  // order there. An earlier a, b and a new c, b, a give a, b, c.
  const place = ({ id }: MarketOutcome) => (ids.includes(id) ? ids.indexOf(id) : ids.length);
  return [...outcomes].sort((a, b) => place(a) - place(b));
}

/** The side that a two-way market's outcome stands for. */
export function sideOf({ outcomes }: MarketDetail, outcome: MarketOutcome): 'yes' | 'no' {
  // The name decides first. For other names the market's first outcome is yes, compared by
  // identity, so a copy of it would come out as no.
  if (/^(?:no|down)$/i.test(outcome.name)) return 'no';
  return /^(?:yes|up)$/i.test(outcome.name) || outcomes[0] === outcome ? 'yes' : 'no';
}

/** The first of the shown outcomes, with the colours of their lines in the chart. */
export function statementsOf(
  market: MarketDetail,
  shown: readonly MarketOutcome[],
): HeroStatement[] {
  const { outcomes, event, conditionId } = market;
  const painted: readonly ColoredOutcome[] = outcomes;
  // Colours are worked out over all outcomes and then picked by place, so an outcome's paint
  // doesn't depend on which ones are shown.
  const paints = outcomeColors({ key: event?.id ?? conditionId, outcomes: painted });
  return shown.slice(0, DRAWN_LINES).map((outcome) => {
    // An outcome that isn't in the market's list falls back to gray, and its outcomeIndex becomes
    // -1.
    const paint = paints[outcomes.indexOf(outcome)] ?? { hue: 'gray' };
    return {
      id: outcome.id,
      outcomeId: outcome.id,
      outcomeIndex: outcomes.indexOf(outcome),
      label: outcome.name,
      percent: percentText(market, outcome.probability),
      color: paintColor(paint, PALETTE),
      dot: paint.hue === 'red' ? DOTS.red : paint.hue === 'blue' ? DOTS.blue : DOTS.gray,
      neutral: paint.neutral,
    };
  });
}

export const volumeText = (market: MarketDetail) => `Vol ${fmtUsd(shownVolumeUsd(market))}`;

type Standing = {
  statusLabel?: string;
  notice?: { label?: string; description?: string };
};

/** What the page says about a market that does not trade. */
export function standingOf({ status, rules, winner, tradeable, kind }: MarketDetail): Standing {
  // Goes before the plain closed case, which would otherwise hide the dispute.
  if (status === 'closed' && rules.disputed) {
    const description =
      'Trading has ended. The proposed result was challenged and is under review on UMA, so the outcome may take a few days.';
    return { statusLabel: 'Result disputed', notice: { label: 'Result disputed', description } };
  }
  if (status === 'closed') return { statusLabel: 'Awaiting result', notice: {} };
  if (status === 'resolved') {
    const description = winner
      ? `Outcome: ${winner}`
      : 'The market has resolved. The final outcome is being updated.';
    // A 'multi' market with a known winner gets the status label but no notice.
    const saysItself = kind === 'multi' && winner;
    return {
      statusLabel: 'Resolved',
      notice: saysItself ? undefined : { label: 'Resolved', description },
    };
  }
  if (tradeable) return {};
  const description = 'Trading is currently unavailable for this market.';
  return { notice: { label: 'Trading unavailable', description } };
}

/** How an outcome ended; null while that is open. */
export function resultOf(market: MarketDetail, outcome: MarketOutcome): boolean | null {
  // The outcome's own flag outranks the market's winner, which is compared by name and only once
  // the market is resolved.
  if (typeof outcome.winner === 'boolean') return outcome.winner;
  if (market.status !== 'resolved' || !market.winner) return null;
  return outcome.name.toLowerCase() === market.winner.toLowerCase();
}

/**
 * The question is searched for a coin only when the category mentions crypto, so a coin's name
 * elsewhere doesn't count.
 */
export const coinOf = ({ question, category }: MarketDetail) =>
  /crypto/i.test(category ?? '') ? coinNamedIn(question) : undefined;

/*
 * Works out which outcome of a market is its first side and which its second, and what each is
 * called. lineOutcomes settles the pair, with stricter rules for player props, and the rest builds
 * on it: signedLineValue finds the line as the first side has it, lineSideLabels writes it beside
 * names or team codes, and marketSideLabel picks between that and the plain name. Where a prop's
 * pair or a spread's sign is in doubt, there is no answer rather than a guess.
 */
import { sameText } from '../lib/sameText';
import { isFilledText } from '../lib/shape';
import { ownSideIndex, type SideIndex, sideOf } from '../money/marketSides';
import type { MarketOutcome, MarketSummary } from '../server/records/markets';
import { LINE_SEPARATORS } from './marketText';

type LineMarket = Pick<MarketSummary, 'question' | 'slug' | 'sports' | 'lineName' | 'outcomes'>;
type SidePair = [first: MarketOutcome | undefined, second: MarketOutcome | undefined];

const isNamed = (outcome: MarketOutcome | undefined, ...names: string[]) =>
  typeof outcome?.name === 'string' && names.includes(outcome.name.toLowerCase());

/**
 * Swaps one character for one, so lengths stay equal; sideLabelTitle relies on that when it cuts
 * the untouched title.
 */
export const withPlainMinus = (text: string) => text.replace(/[−–]/g, '-');

/**
 * Minus zero also reads "0", so the opposite of a zero line needs no care.
 */
const signed = (value: number) => (value > 0 ? `+${value}` : String(value));

export function lineOutcomes({ sports, outcomes }: LineMarket): SidePair {
  if (sports?.marketGroup === 'player_props') return propOutcomes(outcomes);
  // An outcome's own side goes before its place in the list, which only fills the gaps.
  const first = outcomes.find((outcome) => ownSideIndex(outcome) === 0) ?? outcomes[0];
  // Leaves the first side out, so that one outcome cannot take both places.
  const others = outcomes.filter((outcome) => outcome !== first);
  const second = others.find((outcome) => ownSideIndex(outcome) === 1) ?? others[0];
  return [first, second];
}

/** Props arrive in any order and half filled; a pair that might be the wrong way round is none. */
function propOutcomes(outcomes: MarketOutcome[]): SidePair {
  const none: SidePair = [undefined, undefined];
  const usable = outcomes.every(
    ({ id, name }) => isFilledText(id) && isFilledText(name) && name !== '—',
  );
  if (outcomes.length !== 2 || !usable) return none;
  // One numeric index is enough to go by indexes alone. If the other is missing, the pair is
  // refused instead of being completed by names.
  const isIndexed = outcomes.some(({ outcomeIndex }) => typeof outcomeIndex === 'number');
  const [first, second] = isIndexed
    ? [0, 1].map((index) => outcomes.find(({ outcomeIndex }) => outcomeIndex === index))
    : ['yes', 'no'].map((name) => outcomes.find((outcome) => isNamed(outcome, name)));
  if (!first || !second) return none;
  const firstName = first.name.trim().toLowerCase();
  const secondName = second.name.trim().toLowerCase();
  const differ = !sameText(first.id, second.id) && firstName !== secondName;
  // Even indexed sides are refused when No would come first or Yes second.
  return differ && firstName !== 'no' && secondName !== 'yes' ? [first, second] : none;
}

/** As they count in trading: a player's prop may list its sides in any order. */
export function outcomesInOrder(market: Pick<LineMarket, 'sports' | 'outcomes'>): MarketOutcome[] {
  const { sports, outcomes } = market;
  const [first, second] = sports?.marketGroup === 'player_props' ? propOutcomes(outcomes) : [];
  return first && second ? [first, second] : outcomes;
}

/** The line as the first side has it. Null where its sign cannot be told. */
export function signedLineValue(market: LineMarket): number | null {
  const { lineValue, lineType, lineSide } = market.sports ?? {};
  if (typeof lineValue !== 'number' || !Number.isFinite(lineValue)) return null;
  // Only a spread has a sign that depends on the side; a total of 220.5 is the same for both.
  if (lineType !== 'spread') return lineValue;

  const size = Math.abs(lineValue);
  const [first] = lineOutcomes(market);
  // Looks for a signed number at the end of the question, then of the first side's name: "Lakers
  // (-3.5)?" gives -3.5. A text without one becomes NaN, which fails the comparison and drops out,
  // as does a number of another size.
  const [told, ...others] = [market.question?.trim(), first?.name]
    .map((text) => withPlainMinus(text ?? '').match(/([+-]\d+(?:\.\d+)?)\s*\)?[?.]*$/)?.[1])
    .map(Number)
    .filter((value) => Math.abs(value) === size);
  if (told !== undefined) {
    // A negative line value must agree with the texts, while a positive one may lack its sign and
    // yields to them.
    const disagree =
      others.some((value) => value !== told) || (lineValue < 0 && told !== lineValue);
    return disagree ? null : told;
  }

  // A slug ending in -spread-home-3pt5 gives home and 3.5. If side and size both fit the line, the
  // first side has -3.5.
  const [, side, digits] =
    market.slug?.match(/-(?:spread|handicap)-(home|away)-(\d+(?:pt\d+)?)$/) ?? [];
  if (side && side === lineSide && Number(digits?.replace('pt', '.')) === size) return -size;
  // Zero and negative values stand by themselves; a positive one that nothing confirmed may have
  // lost its minus.
  return lineValue <= 0 ? lineValue : null;
}

function withValue(name: string, value: number | null, isSpread: boolean): string {
  if (value === null) return name;
  // A name that already ends in the number is kept: "Under 220.5" with 220.5 stays, but "Over 221"
  // becomes "Over 221 220.5".
  const ending = withPlainMinus(name).match(/(?:^|\s)([+-]?\d+(?:\.\d+)?)\s*$/)?.[1];
  if (ending !== undefined && Math.abs(Number(ending)) === Math.abs(value)) return name;
  return `${name} ${isSpread ? signed(value) : value}`;
}

export function lineSideLabels(market: LineMarket): [string | null, string | null] {
  const [first, second] = lineOutcomes(market);
  const value = signedLineValue(market);
  const { lineType, lineSide, gameKey } = market.sports ?? {};
  const isSpread = lineType === 'spread';
  const isYesNo = isNamed(first, 'yes', 'no') && isNamed(second, 'yes', 'no');

  // The first part is skipped, then come away and home. The teams are used below only if at least
  // one more part follows them.
  const [, away = '', home = '', ...rest] = (gameKey ?? '').toUpperCase().split('-');
  const isOfTeam = lineSide === 'home' || lineSide === 'away';
  if (isSpread && isYesNo && value !== null && isOfTeam && rest.length > 0) {
    const [own, other] = lineSide === 'home' ? [home, away] : [away, home];
    return [`${own} ${signed(value)}`, `${other} ${signed(-value)}`];
  }

  // Two named teams stand on opposite ends of a spread. Yes and No both speak of the same line, so
  // they keep the same value.
  const opposite = isSpread && !isYesNo && value !== null ? -value : value;
  return [
    first ? withValue(first.name, value, isSpread) : null,
    second ? withValue(second.name, opposite, isSpread) : null,
  ];
}

export function marketSideLabel(market: LineMarket, side: 0 | 1): string | null {
  if (!market.sports) return null;
  const outcome = lineOutcomes(market)[side];
  if (typeof outcome?.name !== 'string') return null;
  const { lineType } = market.sports;
  const label =
    lineType === 'spread' || lineType === 'total' ? lineSideLabels(market)[side] : outcome.name;
  // A label that is no more than a side falls through, to be completed with the line's name.
  if (label && !sideOf(label)) return label;

  const lineName = market.lineName?.trim();
  const question = market.question?.trim() ?? '';
  const isTold = LINE_SEPARATORS.some((separator) => question.endsWith(`${separator}${lineName}`));
  return lineName && !isTold ? `${outcome.name} on ${lineName}` : null;
}

export function outcomeSideLabel(market: LineMarket, outcome: MarketOutcome): string | null {
  // Compares objects, not contents: a copied outcome, or one beyond the two sides, gets no label.
  const side = lineOutcomes(market).indexOf(outcome);
  return side === 0 || side === 1 ? marketSideLabel(market, side) : null;
}

/** Keeps a spread's title from repeating the number that its side label carries. */
export function sideLabelTitle(title: string, sideLabel: string | null): string {
  const [, name, line] =
    withPlainMinus(title.trim()).match(/^(.*\bSpread)\s+([+-]?\d+(?:\.\d+)?)$/is) ?? [];
  // The label's number must carry a sign, so "Lakers 0" leaves the title whole.
  const value = withPlainMinus(sideLabel ?? '').match(/[+-]\d+(?:\.\d+)?$/)?.[0];
  if (name === undefined || value === undefined) return title;
  return Math.abs(Number(line)) === Math.abs(Number(value))
    ? title.trim().slice(0, name.length)
    : title;
}

export function tradedOutcomeIndex(
  outcomeIndex: number | null | undefined,
  outcomeName: string | null | undefined,
  outcomes: readonly { name: string }[] = [],
): SideIndex | null {
  // An index beyond the two sides is not an answer yet; the name may still tell.
  if (outcomeIndex === 0 || outcomeIndex === 1) return outcomeIndex;
  const traded = outcomeName?.toLowerCase();
  if (traded === undefined) return null;
  // Yes and No have fixed sides, so these names are settled before the order of the list is looked
  // at.
  if (traded === 'yes') return 0;
  if (traded === 'no') return 1;
  const place = outcomes.findIndex(({ name }) => name.toLowerCase() === traded);
  return place === 0 || place === 1 ? place : null;
}

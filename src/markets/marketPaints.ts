import { sideOf, totalOf } from '../money/marketSides';
import type { MarketSummary } from '../server/records/markets';
import { type ColoredOutcome, type OutcomePaint, outcomeColors } from './outcomeColors';
import { withPlainMinus } from './sides';

/** The colour that a name brings along: yes, up and over are green, their opposites red. */
export function sideHue(name: string): 'green' | 'red' | null {
  const side = totalOf(name).side ?? sideOf(name);
  if (!side) return null;
  return side === 'yes' || side === 'Over' ? 'green' : 'red';
}

/** The team that a side of a spread names, without its number. */
export const teamIn = (side: string) =>
  withPlainMinus(side)
    .replace(/\s*[+-]\d+(?:\.\d+)?\s*$/, '')
    .trim();

const TEAM_LINES = ['moneyline', 'winner', 'spread'];

/** The paints of a market, the same wherever it is shown; a team has one in all lines of its game. */
export function marketPaints(
  { event, conditionId, sports }: Pick<MarketSummary, 'event' | 'conditionId' | 'sports'>,
  outcomes: readonly ColoredOutcome[],
): OutcomePaint[] {
  const hues = outcomes.flatMap(({ name }) => sideHue(name) ?? []);
  const areSides = outcomes.length === 2 && new Set(hues).size === 2;
  if (areSides) return hues.map((hue) => ({ hue }));

  const { gameKey, lineType = '' } = sports ?? {};
  if (!gameKey || !TEAM_LINES.includes(lineType)) {
    return outcomeColors({ key: event?.id ?? conditionId, outcomes });
  }
  const teams = outcomes.map(({ name, probability }) => ({ name: teamIn(name), probability }));
  return outcomeColors({ key: gameKey, outcomes: teams });
}

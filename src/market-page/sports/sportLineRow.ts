/*
 * Turns a market record into the formatted texts of one row. `cardToLine` settles the name, the
 * two sides and their prices, and falls back on `cleanLineTitle` when it has no name. A player's
 * prop is named by the title handed in, other markets by their `lineName`.
 */
import { approxLabel, sportsMark } from '../../markets/chanceText';
import { lineOutcomes } from '../../markets/sides';
import { fmtUsd } from '../../money/format';
import type { MarketSummary } from '../../server/records/markets';

/** One line of a game with a button for each side; all its figures are formatted. */
export type SportLineRow = {
  /** Samples have none. */
  id?: string;
  title: string;
  marketTitle?: string;
  settledTitle?: string;
  yesLabel?: string;
  noLabel?: string;
  context: string;
  percent: string;
  volume: string;
  yesPrice: string;
  noPrice: string;
};

const LINE_WORDS =
  /winner|match|total|o\/u|handicap|spread|score|points|assists|rebounds|aces|tiebreak|over|under|round|(?:set|game|map)\b/i;

/** The part of a question that names its line, without the game that it belongs to. */
export function cleanLineTitle(question: string): string {
  // "Warriors vs Lakers: Spread Lakers (-3.5)" splits in two and gives "Spread Lakers (-3.5)". The
  // hyphen needs spaces around it, so a minus sign or a hyphenated name isn't split.
  const parts = question
    .split(/:| - /)
    .map((part) => part.trim())
    .filter(Boolean);
  if (parts.length < 2) return question;
  return parts.findLast((part) => !/\bvs\b/i.test(part) && LINE_WORDS.test(part)) ?? question;
}

export const isPlayerProp = ({ sports }: Pick<MarketSummary, 'sports'>) =>
  sports?.marketGroup === 'player_props';

export function cardToLine(
  market: MarketSummary,
  context: string,
  title = market.question,
): SportLineRow {
  const { conditionId, question, volume24hUsd } = market;
  // A missing or blank `lineName` becomes empty, so the `||` below moves on to the question:
  // shortened for `title`, in full for `settledTitle`.
  const name = isPlayerProp(market) ? title : (market.lineName?.trim() ?? '');
  const [yes, no] = lineOutcomes(market);
  // A volume that is missing or under one dollar shows as no text at all.
  const hasVolume = typeof volume24hUsd === 'number' && volume24hUsd >= 1;
  return {
    id: conditionId,
    title: name || cleanLineTitle(question),
    marketTitle: question,
    settledTitle: name || question,
    yesLabel: yes?.name ?? 'Yes',
    noLabel: no?.name ?? 'No',
    context: context === 'Prop' ? '' : context,
    percent: sportsMark(yes?.probability, '%'),
    volume: hasVolume ? `${fmtUsd(volume24hUsd)} Vol` : '',
    yesPrice: approxLabel(sportsMark(yes?.probability, '¢', yes?.priceCents)),
    noPrice: approxLabel(sportsMark(no?.probability, '¢', no?.priceCents)),
  };
}

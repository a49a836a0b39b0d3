/*
 * Turns a market and the id of what was traded into the data of the card inside a post. Title and
 * traded name are settled together, so that the card doesn't say the same thing twice. The bars
 * show probabilities until a winner is known, then the result.
 */
import { sameText } from '../lib/sameText';
import type { MarketSummary } from '../server/records/markets';
import { colors } from '../ui/theme';
import {
  activityTimeLeft,
  activityVolumeTag,
  tradedMarketName,
  withoutLineName,
} from './marketText';
import { barFill, teamsOf } from './railCard';
import type { ActivityEmbed, CardOutcome } from './types';

/** A plain question that has the name in its own words says already which market was traded. */
const namesItself = ({ event, sports, question }: MarketSummary, name: string) =>
  !event &&
  !sports &&
  !/\svs?\.?\s/i.test(question) &&
  question.toLowerCase().includes(name.toLowerCase());

export function activityEmbed(
  market: MarketSummary,
  tradedId: string,
  now = Date.now(),
): ActivityEmbed {
  const { question, category } = market;
  const name = tradedMarketName(market, tradedId);
  const title = name ? withoutLineName(question, name) : question;
  // The name is shown apart if it was cut out of the title, or if the question doesn't already
  // tell it.
  const isNews = name !== null && (title !== question || !namesItself(market, name));
  const winner = market.winner?.trim();
  const named = market.outcomes.filter(({ name }) => sameText(name.trim(), winner));
  // Of answers that share a name, the id tells which has won.
  const winning = named.find(({ id }) => sameText(id, market.winningOutcomeId));

  const bars = market.outcomes.slice(0, 2).map((outcome, index): CardOutcome => {
    // Without a matching id, every answer with the winner's name counts as won.
    const hasWon = winning ? outcome === winning : named.includes(outcome);
    // Once there is a winner, the last probability no longer matters: the bars read 100 and 0.
    const value = winner ? Number(hasWon) : outcome.probability;
    return {
      name: outcome.name,
      percent: typeof value === 'number' ? Math.round(value * 100) : '—',
      fill: barFill(value),
      color: index === 0 ? colors.embedBarYes : colors.embedBarNo,
    };
  });

  return {
    title,
    tradedMarket: isNews ? name : undefined,
    teams: teamsOf(market),
    category: category ?? undefined,
    venues: market.venues,
    meta: category || 'Markets',
    outcomes: bars,
    tvl: activityVolumeTag(market),
    left: activityTimeLeft(market, now),
  };
}

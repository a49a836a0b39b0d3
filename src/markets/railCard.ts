/*
 * Turns a market into a small card with a title, a line of facts and its two likeliest outcomes as
 * bars. toRailCard first hands the market to seedMarket, so building a card also changes shared
 * state. It then cleans the outcome names and picks the paints, and only afterwards lets
 * settledView replace the chances of a decided game. Labels and bars come from that settled view,
 * time and volume from the market before it.
 */
import { fmtUsd } from '../money/format';
import { normalizeMarketOutcomeLabels } from '../money/hiddenMarkets';
import type { MarketOutcome } from '../server/records/markets';
import { colors } from '../ui/theme';
import { marketPaints } from './marketPaints';
import { fmtTimeLeft, shownVolumeUsd } from './marketText';
import { type OutcomePaint, paintColor } from './outcomeColors';
import { seedMarket } from './seeds';
import { outcomeSideLabel, sideLabelTitle } from './sides';
import { matchupBalloons } from './teams/matchup';
import type { CardOutcome, LiveMarket, RailCard } from './types';

/** The bar colours of a card by hue. */
const CARD_PALETTE = {
  blue: colors.blue500,
  red: colors.red400,
  purple: colors.outcomePurple,
  gray: colors.textMid,
  green: colors.success,
};

/** Even an outcome without a chance shows a sliver of its colour. */
export const barFill = (probability: number | null | undefined) =>
  typeof probability === 'number' ? Math.min(1, Math.max(0.02, probability)) : 0;

/**
 * Binary markets keep one decimal, others none: 0.4567 gives 457 / 10 = 45.7 or 46. An unknown
 * chance stays null, so that it does not read as 0.
 */
function cardPercent(probability: number | null | undefined, kind: string): number | null {
  if (typeof probability !== 'number') return null;
  return kind === 'binary' ? Math.round(probability * 1000) / 10 : Math.round(probability * 100);
}

export const cardOutcome = (
  market: LiveMarket,
  outcome: MarketOutcome,
  paint: OutcomePaint | undefined,
): CardOutcome => ({
  name: outcomeSideLabel(market, outcome) ?? outcome.name,
  percent: cardPercent(outcome.probability, market.kind),
  fill: barFill(outcome.probability),
  color: paint ? paintColor(paint, CARD_PALETTE) : CARD_PALETTE.gray,
  matches: outcome,
});

/** A decided game: its winner has all, whatever the last prices were. */
function settledView(market: LiveMarket): { view: LiveMarket; winner?: MarketOutcome } {
  const { kind, liveDecided, outcomes } = market;
  const place = outcomes.findIndex(({ name }) => name === liveDecided);
  // The decided name must equal an outcome's name exactly; without a match the last prices stand.
  if (kind !== 'game' || !liveDecided || place < 0) return { view: market };
  const settled = outcomes.map((outcome, index) => ({
    ...outcome,
    probability: index === place ? 1 : 0,
  }));
  // The winner is the very object in the new list. outcomeSideLabel looks outcomes up by identity,
  // so it needs this view and this object together.
  return { view: { ...market, outcomes: settled }, winner: settled[place] };
}

export const teamsOf = ({ sports, event, question }: LiveMarket) =>
  (sports?.gameKey && matchupBalloons(sports.gameKey, event?.title ?? question)) || undefined;

export function toRailCard(summary: LiveMarket): RailCard {
  // Seeds the record as it was sent; names are cleaned again when the seed is read.
  seedMarket(summary);
  // Lists come as the server sent them, and an outcome there may have no name.
  const market = { ...summary, outcomes: normalizeMarketOutcomeLabels(summary.outcomes) };
  const { conditionId, category, question } = market;
  // Chosen before the game is settled, so that a result does not swap the teams' colours.
  const paints = marketPaints(market, market.outcomes);
  const { view, winner } = settledView(market);

  // Paints go by place in the list, so each is tied to its outcome before sorting moves it.
  const shown = view.outcomes
    .map((outcome, index) => ({ outcome, paint: paints[index] }))
    .sort((a, b) => (b.outcome.probability ?? 0) - (a.outcome.probability ?? 0))
    .slice(0, 2);
  // Undefined for a market without outcomes, whose title then stays as it is.
  const leader = shown[0]?.outcome;

  // A market may close long before its time.
  const hasEnded = market.status === 'closed' || market.status === 'resolved';
  const meta = [category, hasEnded ? null : fmtTimeLeft(market.closesAtMs)];
  if (winner) {
    const name = outcomeSideLabel(view, winner) ?? winner.name;
    const isBareSide = /^(?:yes|no)$/i.test(name.trim());
    meta.push(isBareSide ? null : `${name} won`, 'Settles after the match');
  } else if (market.catalogPriceOnly) {
    const isAged = market.livePriceStatus === 'aged';
    meta.push(`Catalog prices · Live ${isAged ? 'observation aged' : 'unavailable'}`);
  }

  return {
    key: conditionId,
    title: sideLabelTitle(question, leader ? outcomeSideLabel(view, leader) : null),
    category: category ?? undefined,
    meta: meta.filter(Boolean).join('  ·  '),
    thumbUri: market.imageUrl ?? undefined,
    tvl: `${fmtUsd(shownVolumeUsd(market))} Vol`,
    venues: market.venues ?? ['polymarket'],
    matches: summary,
    outcomes: shown.map(({ outcome, paint }) => cardOutcome(view, outcome, paint)),
    teams: teamsOf(market),
  };
}

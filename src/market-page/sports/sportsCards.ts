/*
 * Builds what a sports tab lists and what its buttons open. `tabLines` splits the tab's markets
 * into groups of alternate lines and single cards. `liveLine` and `groupSides` then put live
 * prices on these through the shared `livePrice`, and `lineBuyRoute` and `groupBuyRoute` turn a
 * pressed side into the parameters of the buy page. Sides are matched by name throughout, with yes
 * as the first outcome and no as the second.
 */
import { own } from '../../lib/record';
import { sameText } from '../../lib/sameText';
import { buyLabel, sportsMark } from '../../markets/chanceText';
import { lineOutcomes, lineSideLabels, marketSideLabel, sideLabelTitle } from '../../markets/sides';
import type { TradeSideName } from '../../money/marketSides';
import type { BoardMarket, MarketOutcome } from '../../server/records/markets';
import type { BuyRoute } from '../tradeRoutes';
import { boardQuestion, buildGroups, type LineGroup, type LinesContext } from './lineGroups';
import type { SportsCardResolution } from './lineResolution';
import { bookAsk, type LiveLines } from './liveLines';
import { cardToLine, isPlayerProp, type SportLineRow } from './sportLineRow';

export type GroupSide = {
  label: string;
  price: string;
  side: TradeSideName;
  yesLabel: string;
  noLabel: string;
};

/**
 * An ask from the live book comes first; without one, the text falls back on the chance. An ask of
 * 0.61 reads 61¢, a mere chance of 0.42 reads ~42¢.
 */
function livePrice(
  conditionId: string,
  name: string,
  probability: number | null | undefined,
  live: LiveLines,
): string {
  const ask = bookAsk(live, conditionId, name);
  return buyLabel(ask, sportsMark(probability, '¢'), (price) => sportsMark(price, '¢'));
}

export function liveLine(line: SportLineRow, live: LiveLines): SportLineRow {
  const { id, yesLabel = 'Yes', noLabel = 'No' } = line;
  const quotes = id ? live.quotes(id) : undefined;
  // A row without an id or without quotes is handed back as the same object.
  if (!id || !quotes) return line;
  // Changes go to a copy, so the caller's row keeps its figures. A side that no quote names keeps
  // the price it had.
  const shown = { ...line };
  for (const { name, price } of quotes) {
    if (sameText(name, yesLabel)) {
      // The row's percentage is the chance of yes, so a quote for the no side changes only that
      // side's price.
      shown.percent = sportsMark(price, '%');
      shown.yesPrice = livePrice(id, name, price, live);
    } else if (sameText(name, noLabel)) {
      shown.noPrice = livePrice(id, name, price, live);
    }
  }
  return shown;
}

export function groupSides(
  { market }: Pick<LineGroup, 'market'>,
  live: LiveLines,
): { left?: GroupSide; right?: GroupSide } {
  const { conditionId } = market;
  const [first, second] = lineOutcomes(market);
  const labels = lineSideLabels(market);
  const names = { yesLabel: first?.name ?? 'Yes', noLabel: second?.name ?? 'No' };
  const quotes = live.quotes(conditionId);
  // Takes the side's latest quote, or the chance in the market's record when no quote has its
  // name. A quote of 0 still counts, as `??` passes over only null and undefined.
  const priceOf = ({ name, probability }: MarketOutcome) => {
    const quote = quotes?.find((each) => sameText(each.name, name));
    return livePrice(conditionId, name, quote?.price ?? probability, live);
  };
  // A market with fewer than two outcomes leaves the side undefined, so callers must check before
  // they build a route.
  return {
    left: first && { ...names, label: labels[0] ?? first.name, price: priceOf(first), side: 'yes' },
    right: second && {
      ...names,
      label: labels[1] ?? second.name,
      price: priceOf(second),
      side: 'no',
    },
  };
}

function buyRoute(
  { conditionId }: BoardMarket,
  { side, yesLabel, noLabel }: Pick<GroupSide, 'side' | 'yesLabel' | 'noLabel'>,
  title: string,
  sideLabel: string | null,
): BuyRoute {
  // The outcome is the side's plain name, such as "Warriors"; a label like "Warriors +3.5" travels
  // apart from it.
  const outcome = side === 'no' ? noLabel : yesLabel;
  const params = { market: conditionId, outcome, side, yesLabel, noLabel, title };
  return {
    pathname: '/trade/buy',
    params: sideLabel === null ? params : { ...params, sideLabel },
  };
}

export function lineBuyRoute(
  market: BoardMarket,
  { yesLabel = 'Yes', noLabel = 'No', marketTitle, title }: SportLineRow,
  side: TradeSideName,
): BuyRoute {
  // Labels are indexed in the order of the sides: 0 is yes, 1 is no.
  const sideLabel = marketSideLabel(market, side === 'no' ? 1 : 0);
  return buyRoute(market, { side, yesLabel, noLabel }, marketTitle ?? title, sideLabel);
}

export const groupBuyRoute = ({ market }: Pick<LineGroup, 'market'>, side: GroupSide): BuyRoute =>
  buyRoute(market, side, sideLabelTitle(market.question, side.label), side.label);

const CONTEXTS = { moneyline: 'Moneyline', winner: 'Winner' };

/** What the current tab lists, those that trade first. */
export function tabLines(
  context: LinesContext,
  ownProp: BoardMarket | undefined,
  resolutionOf: (market: BoardMarket) => SportsCardResolution,
): { groups: LineGroup[]; cards: SportLineRow[] } {
  // Holds 1 for a market that can't trade and 0 for one that can, worked out once so that sorting
  // doesn't resolve markets again at each comparison. The keys are the market objects themselves,
  // so a copy would not be found and would count as open.
  const closed = new Map(
    context.tab.markets.map((market) => [market, Number(!resolutionOf(market).canTrade)]),
  );
  const closedLast = (a: BoardMarket, b: BoardMarket) =>
    (closed.get(a) ?? 0) - (closed.get(b) ?? 0);

  // Sorting is stable, so among groups that trade, and among those that don't, spreads stay ahead
  // of totals.
  const groups = [...buildGroups('spread', context), ...buildGroups('total', context)].sort(
    (a, b) => closedLast(a.market, b.market),
  );
  const grouped = new Set(groups.map(({ market }) => market));
  // Spreads and totals are left to the groups, or they would show twice. A player's prop stays a
  // card even when its line is a total.
  const isCard = (market: BoardMarket) => {
    const lineType = market.sports?.lineType;
    const isAlternate = lineType === 'spread' || lineType === 'total' || grouped.has(market);
    return isPlayerProp(market) || !isAlternate;
  };
  const cards = context.tab.markets
    .filter(isCard)
    .sort(
      (a, b) =>
        Number(b === ownProp) - Number(a === ownProp) ||
        closedLast(a, b) ||
        (b.volume24hUsd ?? 0) - (a.volume24hUsd ?? 0),
    )
    .map((market) => {
      // Whatever is neither a moneyline nor a winner is a "Prop", a word that `cardToLine` turns
      // into an empty context.
      const kind = own(CONTEXTS, market.sports?.lineType) ?? 'Prop';
      return cardToLine(market, kind, boardQuestion(market, context.board.title));
    });
  return { groups, cards };
}

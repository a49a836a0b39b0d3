/*
 * Builds the path and the text parameters that open the buy and sell screens. A pressed row is
 * first settled into a row and side by rowPurchase, then turned into a buy route. A holding
 * becomes a sell route in one of two forms: by market and outcome, or by the venue legs that make
 * it up. Both row purchases and sales can come to null, which callers must handle.
 */
import { isConditionId } from '../lib/conditionId';
import type { Holding } from '../markets/holding';
import { heldSellLegs, largestSellLegs, sellLegsParam, sharesOfLegs } from '../markets/sellLegs';
import { outcomesInOrder } from '../markets/sides';
import type { TradeSideName } from '../money/marketSides';
import { sellOutcomeHint } from '../money/tradeAmounts';
import { roundEndMsOfSlug } from '../rounds/roundRules';
import type { BoardMarket, MarketDetail } from '../server/records/markets';
import { type MarketPageOutcome, type MarketPageView, rowSideNames } from './pageView';
import { rowPurchase } from './rowPurchase';

type Route<Path extends string> = { pathname: Path; params: Record<string, string> };
export type BuyRoute = Route<'/trade/buy'>;
export type SellRoute = Route<'/trade/sell'>;

export function buyQuoteDestination(
  { key, slug = '', title }: Pick<MarketPageView, 'key' | 'slug' | 'title'>,
  { id, name }: Pick<MarketPageOutcome, 'id' | 'name'>,
  side: TradeSideName,
  closesAtMs?: number | null,
): BuyRoute {
  // A row whose id is a condition id is bought as a market of its own; any other goes under the
  // page's key and is told apart by its outcome name.
  const ownId = isConditionId(id) ? id : null;
  const params: BuyRoute['params'] = { market: ownId ?? key, outcome: name, side, title };
  const roundEndMs = roundEndMsOfSlug(slug);
  // The end of a round takes precedence over a closing time. The latter is sent for rows with
  // their own condition id, and isFinite turns null and undefined away.
  if (roundEndMs !== null) {
    params.onlyVenue = 'polymarket';
    params.roundEndMs = String(roundEndMs);
  } else if (ownId && Number.isFinite(closesAtMs) && Number(closesAtMs) > 0) {
    params.resolvesAtMs = String(closesAtMs);
  }
  return { pathname: '/trade/buy', params };
}

export function rowBuyRoute(
  view: MarketPageView,
  pressedRow: MarketPageOutcome,
  pressed: TradeSideName,
): BuyRoute | null {
  const purchase = rowPurchase(view, pressedRow, pressed);
  if (!purchase) return null;
  const { row, side } = purchase;
  const { pathname, params } = buyQuoteDestination(view, row, side, row.closesAtMs);
  const names = rowSideNames(row);
  const labels = names && { yesLabel: names.yes, noLabel: names.no };
  return { pathname, params: { ...params, ...labels } };
}

type Sale = {
  view: Pick<MarketPageView, 'key' | 'title'>;
  /** The game's line that is held, where that is not the page's own market. */
  line?: Pick<BoardMarket, 'question'>;
  detail: MarketDetail | null;
  gameStartMs?: number | null;
};

/** Null for a position that no venue would buy back. */
export function sellRoute(
  holding: Holding,
  { view, line, detail, gameStartMs }: Sale,
): SellRoute | null {
  const { agg, positionId, conditionId, question } = holding;
  const params: SellRoute['params'] = { outcome: holding.outcome || 'Yes' };
  if (Number.isFinite(gameStartMs)) params.gameStartMs = String(gameStartMs);

  // These holdings are sold by market and outcome. The type check on the index below lets outcome
  // 0 through, which a plain truth test would drop.
  if (!agg || positionId) {
    const record = detail && { ...detail, outcomes: outcomesInOrder(detail) };
    const index = conditionId && sellOutcomeHint(view.key, { ...holding, conditionId }, record);
    params.market = conditionId || view.key;
    params.title = line ? question || line.question : view.title;
    params.shares = String(holding.currentSharesBalance ?? 0);
    if (typeof index === 'number') params.outcomeIndex = String(index);
    return { pathname: '/trade/sell', params };
  }

  const legs = largestSellLegs(heldSellLegs(agg.venues));
  const [largest] = legs;
  if (!largest) return null;
  params.venueMarketOutcomeId = largest.venueMarketOutcomeId;
  params.title = question || view.title;
  // One leg is sent with its venue and shares; several are sent as a list with the sum of their
  // shares. The first leg names the outcome either way.
  if (legs.length === 1) {
    params.venue = largest.venue;
    params.shares = String(largest.shares);
  } else {
    params.shares = String(sharesOfLegs(legs));
    params.legs = sellLegsParam(legs);
  }
  return { pathname: '/trade/sell', params };
}

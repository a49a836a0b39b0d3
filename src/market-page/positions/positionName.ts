/*
 * Chooses the words on a position's card. It looks for the held market among the sports tabs
 * first; without one it names a row of the page or else the page's title. For a game line the name
 * depends on the kind of bet: player props use their question, plain yes-or-no lines their own
 * name, and the others a kind or cleaned title. `betName` puts the result together with the pill
 * in each case.
 */
import { sameText } from '../../lib/sameText';
import type { Holding } from '../../markets/holding';
import { lineOutcomes, marketSideLabel } from '../../markets/sides';
import type { BoardMarket } from '../../server/records/markets';
import type { MarketPageView } from '../pageView';
import { boardQuestion } from '../sports/lineGroups';
import { cleanLineTitle, isPlayerProp } from '../sports/sportLineRow';
import type { SportsMarketTab } from '../sports/sportsTabs';
import { betName } from './positionViews';

const KINDS = new Map([
  ['moneyline', 'Moneyline'],
  ['spread', 'Spread'],
  ['total', 'Total'],
  ['winner', 'Winner'],
]);

function sideLabelOf(market: BoardMarket, outcome: string | null): string | null {
  // An outcome that isn't found gives -1 and ends in null, as does a third side; `betName` then
  // falls back to the holding's own outcome.
  const side = lineOutcomes(market).findIndex((each) => sameText(each?.name, outcome));
  return side === 0 || side === 1 ? marketSideLabel(market, side) : null;
}

/** What a position's card calls it: its line of the game, its row, or the market. */
export function positionName(
  holding: Holding,
  view: Pick<MarketPageView, 'title' | 'outcomes'>,
  tabs: readonly SportsMarketTab[],
  boardTitle: string,
): { pill: string; name: string } {
  const { conditionId, outcome } = holding;
  const isHeld = (market: BoardMarket) => sameText(market.conditionId, conditionId);
  const tab = tabs.find(({ markets }) => markets.some(isHeld));
  const market = tab?.markets.find(isHeld);
  if (!tab || !market) {
    const row = view.outcomes.find(({ id }) => sameText(id, conditionId));
    return betName(holding, row ? { row: row.name } : { market: view.title });
  }

  const side = sideLabelOf(market, outcome);
  if (isPlayerProp(market)) {
    return betName(holding, { line: { side, name: boardQuestion(market, boardTitle) } });
  }
  const { lineName, question, sports } = market;
  const lineType = sports?.lineType ?? '';
  const isNumbered = lineType === 'spread' || lineType === 'total';
  // Spreads and totals are kept out, so their pill comes from the side label instead of a bare Yes
  // or No.
  if (!isNumbered && lineName && /^(?:yes|no)$/i.test(outcome ?? '')) {
    return betName(holding, { line: { side: outcome, name: lineName } });
  }
  const name = KINDS.get(lineType) ?? (lineName || cleanLineTitle(question));
  // The first tab goes unmarked. A spread in a later tab labelled `1st Half` would read `1st Half
  // Spread`.
  const prefix = tab === tabs[0] ? '' : `${tab.label} `;
  return betName(holding, { line: { side, name: prefix + name } });
}

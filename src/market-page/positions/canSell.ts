/*
 * Decides whether a held position can still be sold. The position is first matched to a line on
 * the game's board, where a result that awaits settlement rules out a sale. Another line than the
 * page's own is then judged by its own card, and everything else by the page's resolution and the
 * row it belongs to.
 */
import { sameText } from '../../lib/sameText';
import type { Holding } from '../../markets/holding';
import type { BoardMarket, MatchBoard } from '../../server/records/markets';
import type { PageState, SportsCardResolution } from '../sports/lineResolution';
import { boardCardFor } from '../sports/sportsTabs';
import { canTradeOutcome, isHeldOn } from './heldSides';

type Lines = {
  board: MatchBoard | null;
  resolutionOf: (market: BoardMarket) => SportsCardResolution;
};

/** How a game's line ended that has not been settled yet. */
export function heldResult(
  resolution: SportsCardResolution | undefined,
): { split: 'settled' | 'pending' } | { winner: string } | null {
  if (!resolution || resolution.status === 'resolved') return null;
  const { split, decided, winnerName } = resolution;
  // A split comes before a winner, so a line with both is reported as split.
  if (split) return { split };
  return decided && winnerName ? { winner: winnerName } : null;
}

/** The line that a position is on, where that is not the page's own market. */
export const otherLineOf = (
  { conditionId }: Holding,
  { view }: Pick<PageState, 'view'>,
  board: MatchBoard | null,
): BoardMarket | undefined =>
  sameText(conditionId, view.key) ? undefined : boardCardFor(board, conditionId);

export function canSell(
  holding: Holding,
  { view, resolution }: PageState,
  { board, resolutionOf }: Lines,
): boolean {
  const card = boardCardFor(board, holding.conditionId);
  const ofCard = card && resolutionOf(card);
  if (heldResult(ofCard)) return false;
  if (ofCard && otherLineOf(holding, { view }, board)) return ofCard.canTrade;
  const row = view.outcomes.find((outcome) => isHeldOn(outcome, holding));
  // A position that matches no row depends on the page's resolution alone.
  return resolution.canTrade && (!row || canTradeOutcome(view, resolution, row));
}

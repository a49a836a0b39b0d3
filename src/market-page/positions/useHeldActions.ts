/*
 * Builds the object through which held positions are sold and explained. It stays the same while
 * `ask` does, so `sell` takes the page from a ref at the moment of the press instead of closing
 * over an older one. From there a press passes the sale checks, and a trade opens if a route is
 * found.
 */
import { useMemo } from 'react';
import { insightsReason } from '../../money/insightsReasons';
import type { ActionDialogModel } from '../../ui/ActionDialog';
import { useLatest } from '../../ui/useLatest';
import { openTrade } from '../openTrade';
import type { Page } from '../page';
import { lineResolution } from '../sports/lineResolution';
import { sellRoute } from '../tradeRoutes';
import { canSell, otherLineOf } from './canSell';
import type { HeldActions } from './heldSides';

/** Selling and its questions; keeps its identity while the page is redrawn. */
export function useHeldActions(
  page: Omit<Page, 'held'>,
  ask: (dialog: ActionDialogModel) => void,
): HeldActions {
  const latest = useLatest(page);
  return useMemo(
    () => ({
      ask,
      reasonText: insightsReason,
      sell(holding) {
        const { view, detail, game, live, viewer } = latest.current;
        const board = game?.board ?? null;
        const { decidedWinner } = live.lines();
        const isOpen = canSell(holding, latest.current, {
          board,
          resolutionOf: (market) => lineResolution(market, latest.current, decidedWinner),
        });
        // A button drawn earlier may outlive its grounds, so both the holding and the freshness of
        // the positions are judged again here.
        if (!isOpen || !viewer.maySell()) return;
        const line = otherLineOf(holding, latest.current, board);
        const route = sellRoute(holding, { view, line, detail, gameStartMs: board?.startTimeMs });
        if (route) openTrade(route);
      },
    }),
    [latest, ask],
  );
}

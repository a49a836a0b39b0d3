/*
 * Finds out which held positions have been overtaken by a result and hides their figures until
 * fresh ones are read. winnerFor asks the sources in order: results heard for other markets, the
 * game's line, then the page's rows. The hook compares those winners with the holdings, requests a
 * reread for the outdated ones, and returns a viewer with their figures removed.
 */
import { useMemo } from 'react';
import { sameText } from '../../lib/sameText';
import { type MarketResults, useReadWhileOutdated } from '../../live/marketResults';
import { isBeforeResult, withoutFigures } from '../../markets/heldResult';
import type { Holding } from '../../markets/holding';
import type { MatchBoard } from '../../server/records/markets';
import { useShown } from '../../ui/useShown';
import type { PageLive } from '../pageLiveStore';
import { type PageState, sportsCardResolution } from '../sports/lineResolution';
import type { LiveLines } from '../sports/liveLines';
import { boardCardFor } from '../sports/sportsTabs';
import type { Viewer } from './viewer';

type Known = PageState & { board: MatchBoard | null; results: MarketResults };

/** What has won the market of a position, as far as anything on the page tells. */
export function winnerFor(
  { conditionId }: Holding,
  { view, resolution, board, results }: Known,
  decidedWinner: LiveLines['decidedWinner'],
): string | null {
  // What was heard of the page's own market is in its resolution, for as long as it stands.
  const isOwn = sameText(conditionId, view.key);
  // Results are looked up by lower-case id, so whoever fills the map must use lower-case keys.
  const told = isOwn ? undefined : results.get(conditionId?.toLowerCase() ?? '');
  if (told) return told;
  const line = boardCardFor(board, conditionId);
  if (line) return sportsCardResolution(line, { view, resolution }, decidedWinner).winnerName;
  const row = view.outcomes.findIndex(({ id }) => sameText(id, conditionId));
  // A position on the page's market that matches no row by id takes the winner's name from the
  // resolution. A row with its own id answers Yes or No instead.
  if (row < 0) return isOwn ? resolution.winnerName : null;
  const result = resolution.results[row] ?? null;
  return result === null ? null : result ? 'Yes' : 'No';
}

/** The viewer's positions, without the figures that a result has overtaken. */
export function useHeldResults(
  viewer: Viewer,
  { view, resolution, board, results }: Known,
  { live, focused, reread }: { live: PageLive; focused: boolean; reread: () => void },
): Viewer {
  const { holdings } = viewer;
  const winners = useShown(live.subscribe, () =>
    holdings.map((holding) =>
      winnerFor(holding, { view, resolution, board, results }, live.lines().decidedWinner),
    ),
  );
  // Winners are matched to holdings by index, so both lists must keep the same order.
  const outdated = useMemo(
    () => holdings.filter((holding, at) => winners[at] && isBeforeResult(holding, winners[at])),
    [holdings, winners],
  );
  const markets = outdated.map(({ conditionId }) => conditionId).join();
  useReadWhileOutdated(focused ? markets : '', reread);
  return useMemo(() => {
    // Handing back the same viewer object keeps memoized users from recomputing when nothing is
    // outdated.
    if (outdated.length === 0) return viewer;
    // Compares by identity: viewer.position loses its figures only if it is the very object found
    // in holdings.
    const shown = (holding: Holding) =>
      outdated.includes(holding) ? withoutFigures(holding) : holding;
    return {
      ...viewer,
      position: viewer.position && shown(viewer.position),
      holdings: viewer.holdings.map(shown),
    };
  }, [viewer, outdated]);
}

/*
 * Finds a team's colour from the words a line uses for its side. One market of the board whose
 * outcomes carry team names supplies the paints, and the returned function matches a side against
 * those outcomes. A team code is first exchanged for the name in the game's title. The hook keeps
 * the same function for as long as the page's board stays the same object.
 */
import { useContext, useMemo } from 'react';
import { sameText } from '../../lib/sameText';
import { marketPaints, sideHue, teamIn } from '../../markets/marketPaints';
import { gameBalloons } from '../../markets/teams/matchup';
import { titleTeams } from '../../markets/teams/teamName';
import type { MatchBoard } from '../../server/records/markets';
import { PageContext } from '../page';
import { gameTeams, statementColor } from '../pageView';

/** The colour of a game's team by whatever a line calls it: "Celtics", "Celtics -7.5" or "BOS -7.5". */
export function teamColors(board: MatchBoard): (side: string) => string | undefined {
  const { moneyline, winner, spreads } = board;
  // Moneyline markets are tried first, then winner, then spreads. The length check is needed
  // because every() also holds for an empty list.
  const market = [...moneyline, ...winner, ...spreads].find(
    ({ outcomes }) => outcomes.length > 0 && outcomes.every(({ name }) => !sideHue(name)),
  );
  if (!market) return () => undefined;
  const paints = marketPaints(market, market.outcomes);
  const names = namesByCode(board);
  return (side) => {
    const team = names.get(teamIn(side)) ?? teamIn(side);
    // An unknown side gives index -1, so both the paint and the result are undefined.
    const paint = paints[market.outcomes.findIndex(({ name }) => sameText(teamIn(name), team))];
    return paint && statementColor(paint);
  };
}

function namesByCode({ gameKey, title }: MatchBoard): ReadonlyMap<string, string> {
  const codes = gameTeams(gameKey);
  const [first, second] = titleTeams(title) ?? [];
  if (!codes || !first || !second) return new Map();
  const { home, away } = codes;
  const isHomeFirst = gameBalloons(gameKey, title).titleFirst === 'home';
  return new Map([
    [isHomeFirst ? home : away, first],
    [isHomeFirst ? away : home, second],
  ]);
}

export function useTeamColors(): (side: string) => string | undefined {
  const board = useContext(PageContext)?.game?.board;
  return useMemo(() => (board ? teamColors(board) : () => undefined), [board]);
}

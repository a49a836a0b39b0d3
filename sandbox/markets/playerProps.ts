/*
 * Makes the player lines of a game: each figure of the league is given a player from a shuffle by
 * `seed`, and the caller's `line` builds the market. A league without figures gets no lines.
 */
import { drawn, shuffled } from './random';
import type { LineMaker, Market } from './types';
import { logit } from './walk';

const PLAYERS = [
  'Marcus Vale',
  'Dre Okafor',
  'Jalen Whitlock',
  'Tomas Reyes',
  'Isaiah Crane',
  'Luka Petrov',
  'Andre Fontaine',
  'Cole Barrett',
];

/**
 * Each usual value ends in a half, so a whole-number result is over or under, never level.
 */
const FIGURES: Record<string, [figure: string, usual: number][]> = {
  nba: [
    ['Points', 24.5],
    ['Rebounds', 8.5],
    ['Assists', 6.5],
    ['Points', 18.5],
    ['Threes', 2.5],
    ['Rebounds', 10.5],
  ],
  nfl: [
    ['Passing Yards', 248.5],
    ['Rushing Yards', 71.5],
    ['Receiving Yards', 64.5],
    ['Receptions', 5.5],
    ['Passing Touchdowns', 1.5],
  ],
};

export function playerProps(league: string, seed: number, line: LineMaker): Market[] {
  const players = shuffled(PLAYERS, seed);
  return (FIGURES[league] ?? []).map(([figure, usual], index) => {
    const player = players[index] ?? PLAYERS[0];
    // Chances run from 0.38 to 0.62 for draws from 0 to 1. The result is drawn against the same
    // chance that sets the odds, so Over wins about as often as its price says.
    const chance = 0.38 + 0.24 * drawn(seed, 20 + index);
    return line({
      about: `${player} ${figure} O/U ${usual}`,
      names: ['Over', 'Under'],
      odds: logit(chance),
      won: drawn(seed, 40 + index) < chance,
      share: 0.03 / (index + 1),
      lineName: player,
      sports: {
        marketGroup: 'player_props',
        lineType: figure.toLowerCase().replaceAll(' ', '_'),
        lineValue: usual,
      },
    });
  });
}

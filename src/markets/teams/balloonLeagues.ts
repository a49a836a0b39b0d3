export type TeamFamily = 'nfl' | 'nba' | 'mlb' | 'kbo' | 'soccer' | 'esports';

const LEAGUES: [TeamFamily, string][] = [
  ['nfl', 'nfl'],
  ['nba', 'nba'],
  ['mlb', 'mlb'],
  ['kbo', 'kbo'],
  [
    'soccer',
    'atc aut bel1 bun cde cdr clf col cwc cze1 dfb ecs efa efl epl ere es2 fl1 frtc gsc hr1 isc itc lal nlc por ptc ptsc sclc scoc scop sea srb ssc sui svk1 ucl ucol uel ukr1 usc',
  ],
  ['esports', 'codmw cs2 dota2 lol val'],
];

/** Which family of teams plays in a league, by the league's id in game keys. */
export const BALLOON_LEAGUES: Readonly<Record<string, TeamFamily>> = Object.fromEntries(
  LEAGUES.flatMap(([family, leagues]) =>
    leagues.split(' ').map((league) => [league, family] as const),
  ),
);

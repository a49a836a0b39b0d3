/**
 * Holds the fixed table of leagues, with the teams, hours and usual figures of each. The teams are
 * written as one compact string per league, which `teams` splits into codes and names while the
 * module loads.
 */
export type Team = { name: string; code: string };
/**
 * Spread and total figures count in the league's own `unit`, so a `spreadScale` of 7 points and
 * one of 1 goal cannot be compared.
 */
export type League = {
  id: string;
  label: string;
  emoji: string;
  teams: Team[];
  /** Hours UTC at which a day's games begin. */
  startHours: number[];
  /**
   * Fractions are parts of an hour: 2.6 is 2 hours 36 minutes.
   */
  lengthHours: number;
  /** How far margins and totals usually land from what is expected. */
  spreadScale: number;
  /**
   * Each value in the table ends in a half, so a whole-number score cannot land exactly on it.
   */
  total: number;
  totalScale: number;
  unit: string;
  turnover: number;
};

/**
 * Entries are parted by a comma and a space, so a name must not contain that pair.
 */
const teams = (text: string): Team[] =>
  text.split(', ').map((entry) => {
    // The first word is the code and the rest is the name: 'rma Real Madrid' gives 'rma' and 'Real
    // Madrid'.
    const [code = '', ...name] = entry.split(' ');
    return { code, name: name.join(' ') };
  });

/**
 * The strings 'nba' and 'nfl' also key FIGURES in playerProps.ts.
 */
export const LEAGUES: League[] = [
  {
    id: 'nba',
    label: 'NBA',
    emoji: '🏀',
    teams: teams(
      'lal Lakers, bos Celtics, gsw Warriors, nyk Knicks, den Nuggets, okc Thunder, mil Bucks, dal Mavericks, phx Suns, mia Heat, min Timberwolves, hou Rockets',
    ),
    startHours: [0, 3],
    lengthHours: 2.6,
    spreadScale: 6.5,
    total: 226.5,
    totalScale: 10,
    unit: 'Points',
    turnover: 1_900_000,
  },
  {
    id: 'nfl',
    label: 'NFL',
    emoji: '🏈',
    teams: teams(
      'kc Chiefs, buf Bills, phi Eagles, dal Cowboys, sf 49ers, det Lions, bal Ravens, gb Packers, sea Seahawks, hou Texans',
    ),
    startHours: [21],
    lengthHours: 3.3,
    spreadScale: 7,
    total: 46.5,
    totalScale: 8,
    unit: 'Points',
    turnover: 5_200_000,
  },
  {
    id: 'ucl',
    label: 'Soccer',
    emoji: '⚽',
    teams: teams(
      'ars Arsenal, bar Barcelona, rma Real Madrid, bay Bayern Munich, liv Liverpool, mci Manchester City, int Inter, juv Juventus, ben Benfica, psg Paris Saint-Germain',
    ),
    startHours: [17, 20],
    lengthHours: 2,
    spreadScale: 1,
    total: 2.5,
    totalScale: 1,
    unit: 'Goals',
    turnover: 2_600_000,
  },
  {
    id: 'cs2',
    label: 'Esports',
    emoji: '🎮',
    teams: teams(
      'vit Team Vitality, mouz MOUZ, spirit Team Spirit, faze FaZe Clan, navi Natus Vincere, furia FURIA, astr Astralis, falc Team Falcons',
    ),
    startHours: [12],
    lengthHours: 2.8,
    spreadScale: 0.9,
    total: 2.5,
    totalScale: 0.6,
    unit: 'Maps',
    turnover: 380_000,
  },
];

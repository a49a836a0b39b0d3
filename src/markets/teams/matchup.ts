/*
 * Finds which teams a game is between and which side its title names first. At load, the rows of
 * each family are indexed by name and by league and code. The league in the game key picks the
 * family, the title then supplies the teams, and the codes settle the order or stand in when the
 * title names no pair.
 */
import { own } from '../../lib/record';
import { BALLOON_LEAGUES, type TeamFamily } from './balloonLeagues';
import { TEAM_BALLOONS, type TeamRow } from './balloons';
import { codeFits, normalizeTeamName, titleTeams } from './teamName';

export type TeamArt = { art: number; team: string; color?: string; alt?: string };

export type GameBalloons = {
  away: TeamArt | null;
  home: TeamArt | null;
  /** Which of the two the title names first. */
  titleFirst: 'away' | 'home';
};

/** Two teams in the order in which the title names them. */
export type MatchupBalloons = { first: number; second: number };

type Index = { names: Map<string, TeamArt | 'ambiguous'>; codes: Map<string, TeamArt> };

/**
 * Taking the rest of a row reads its art getter, so the pictures are resolved here, once per team.
 */
function indexOf(rows: readonly TeamRow[]): Index {
  const names: Index['names'] = new Map();
  const codes: Index['codes'] = new Map();
  for (const { names: aliases, codes: leagues, ...team } of rows) {
    for (const alias of aliases.map(normalizeTeamName)) {
      const known = names.get(alias);
      // One team may repeat an alias, since the object is the same. A second team marks it as
      // ambiguous for good.
      names.set(alias, known && known !== team ? 'ambiguous' : team);
    }
    for (const [league, leagueCodes] of Object.entries(leagues)) {
      for (const code of leagueCodes) codes.set(`${league}:${code}`, team);
    }
  }
  return { names, codes };
}

const indexes: Record<TeamFamily, Index> = {
  nfl: indexOf(TEAM_BALLOONS.nfl),
  nba: indexOf(TEAM_BALLOONS.nba),
  mlb: indexOf(TEAM_BALLOONS.mlb),
  kbo: indexOf(TEAM_BALLOONS.kbo),
  soccer: indexOf(TEAM_BALLOONS.soccer),
  esports: indexOf(TEAM_BALLOONS.esports),
};

export function teamByName(family: TeamFamily | null | undefined, name: string): TeamArt | null {
  const found = own(indexes, family)?.names.get(normalizeTeamName(name));
  return found && found !== 'ambiguous' ? found : null;
}

function firstByCodes(away: string, home: string, pair: [string, string] | null): 'away' | 'home' {
  if (!pair) return 'away';
  const [first, second] = pair;
  // Home comes first just when the codes fit crosswise and not straight. With "lal" away and "bos"
  // home, "Boston Celtics vs. Los Angeles Lakers" passes all four checks, and any doubt falls back
  // to away.
  const isHomeFirst =
    codeFits(home, first) &&
    !codeFits(away, first) &&
    codeFits(away, second) &&
    !codeFits(home, second);
  return isHomeFirst ? 'home' : 'away';
}

function findTeams(
  gameKey: string | null | undefined,
  title: string | null | undefined,
): GameBalloons {
  const none: GameBalloons = { away: null, home: null, titleFirst: 'away' };
  const [league = '', awayCode, homeCode] = (gameKey ?? '').toLowerCase().split('-');
  if (!awayCode || !homeCode) return none;

  const pair = titleTeams(title);
  const family = own(BALLOON_LEAGUES, league);
  if (!family) return { ...none, titleFirst: firstByCodes(awayCode, homeCode, pair) };

  const { codes } = indexes[family];
  const away = codes.get(`${league}:${awayCode}`) ?? null;
  const home = codes.get(`${league}:${homeCode}`) ?? null;
  if (!pair) return { ...none, away, home };

  // A name that isn't found stays null even if its code is known: "Lakers vs. Harlem" under
  // "nba-lal-bos" yields no home team.
  const [first, second] = pair.map((name) => teamByName(family, name));
  // One side found in the swapped place is enough to call the title home first.
  const isHomeFirst = (first && first.art === home?.art) || (second && second.art === away?.art);
  if (isHomeFirst) return { away: second ?? null, home: first ?? null, titleFirst: 'home' };
  return {
    away: first ?? null,
    home: second ?? null,
    titleFirst: first || second ? 'away' : firstByCodes(awayCode, homeCode, pair),
  };
}

export function gameBalloons(
  gameKey: string | null | undefined,
  title: string | null | undefined,
): GameBalloons {
  const { away, home, titleFirst } = findTeams(gameKey, title);
  // Both names can lead to one team, as in "Lakers vs. Los Angeles Lakers", and then neither side
  // is kept.
  const isSameTwice = away !== null && away.art === home?.art;
  return isSameTwice ? { away: null, home: null, titleFirst } : { away, home, titleFirst };
}

export function matchupBalloons(
  gameKey: string | null | undefined,
  title: string | null | undefined,
): MatchupBalloons | null {
  const { away, home, titleFirst } = gameBalloons(gameKey, title);
  if (!away || !home) return null;
  return titleFirst === 'home'
    ? { first: home.art, second: away.art }
    : { first: away.art, second: home.art };
}

/**
 * Tried in order when the key gives no family. Patterns without the i flag need capitals, so "nba
 * finals" matches nothing.
 */
const FAMILY_WORDS: [TeamFamily, RegExp][] = [
  ['nfl', /\b(?:nfl|pro football|super bowl)\b/i],
  ['nba', /\bNBA\b/],
  ['mlb', /\b(?:MLB|World Series)\b/],
  ['kbo', /\bKBO\b/],
  [
    'soccer',
    /\b(?:epl|premier league|la ?liga|serie a|bundesliga|ligue 1|eredivisie|primeira liga|(?:champions|europa|conference) league|uefa)\b/i,
  ],
];

export function teamFamily(
  gameKey: string | null | undefined,
  title: string | null | undefined,
): TeamFamily | null {
  const [league = ''] = (gameKey ?? '').toLowerCase().split('-', 1);
  const named = () => FAMILY_WORDS.find(([, words]) => words.test(title ?? ''));
  return own(BALLOON_LEAGUES, league) ?? named()?.[0] ?? null;
}

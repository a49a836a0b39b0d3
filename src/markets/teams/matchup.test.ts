/*
 * Checks the path from a game key and a title to the two teams, their order and their pictures.
 * Small cases pin down title parsing, lookup by code and by name, and the choice of family. The
 * last test goes over the real tables and guards the uniqueness that the lookups rely on.
 */
import { TEAM_BALLOONS } from './balloons';
import { gameBalloons, matchupBalloons, teamByName, teamFamily } from './matchup';
import { normalizeTeamName, titleTeams } from './teamName';

test.each([
  ['NBA: Celtics vs. Lakers - Game 3', ['Celtics', 'Lakers']],
  ['Counter-Strike: Team Vitality vs MOUZ (BO3)', ['Team Vitality', 'MOUZ']],
  ['Worlds (T1 vs Gen.G)', ['T1', 'Gen.G']],
  ['Lakers at Celtics', null],
  ['A vs B vs C', null],
  [undefined, null],
])('%p names %j', (title, teams) => expect(titleTeams(title)).toEqual(teams));

const LAL = 'Los Angeles Lakers';
const BOS = 'Boston Celtics';
const ATM = 'Club Atlético de Madrid';

// Columns are game key, title, away team, home team and the side named first. "constructor" is a
// property that plain objects inherit, so it must not pass for a league. In "lal", "mad" is
// Atlético and "atm" is no known code, hence one team.
test.each<[string, string, string | undefined, string | undefined, string]>([
  ['nba-lal-bos-2026-01-05', 'Lakers vs. Celtics', LAL, BOS, 'away'],
  ['NBA-LAL-BOS', 'NBA: Celtics vs Lakers - Game 3', LAL, BOS, 'home'],
  ['nba-lal-bos', 'Lakers at Celtics', LAL, BOS, 'away'],
  ['nba-lal-bos', 'Lakers vs. Harlem', LAL, undefined, 'away'],
  ['nba-lal-bos', 'Lakers vs. Los Angeles Lakers', undefined, undefined, 'home'],
  ['x99-lal-bos', 'Boston Celtics vs. Los Angeles Lakers', undefined, undefined, 'home'],
  ['constructor-lal-bos', 'Lakers vs. Celtics', undefined, undefined, 'away'],
  ['nba-lal', 'Lakers vs. Celtics', undefined, undefined, 'away'],
  ['lal-mad-atm', '', ATM, undefined, 'away'],
])('%s titled "%s"', (gameKey, title, away, home, titleFirst) => {
  const game = gameBalloons(gameKey, title);
  expect([game.away?.team, game.home?.team, game.titleFirst]).toEqual([away, home, titleFirst]);
});

test('balloons stand in the order of the title', () => {
  const [lakers, celtics] = [teamByName('nba', 'lakers')?.art, teamByName('nba', 'CELTICS')?.art];
  const drawn = matchupBalloons('nba-lal-bos-1', 'Celtics vs. Lakers');
  expect(drawn).toEqual({ first: celtics, second: lakers });
  expect(matchupBalloons('nba-lal-bos-1', 'Lakers vs. Harlem')).toBeNull();
});

test.each([
  ['cs2-vit-mouz', '', 'esports'],
  ['', 'Super Bowl LX', 'nfl'],
  [undefined, 'nba finals', null],
  [null, 'Who wins LaLiga?', 'soccer'],
])('%p titled "%s" is %s', (gameKey, title, family) =>
  expect(teamFamily(gameKey, title)).toBe(family),
);

test('names are found whatever their accents', () => {
  expect(normalizeTeamName(' ŠK Slovan & Østersund ')).toBe('sk slovan and ostersund');
  expect(teamByName('soccer', 'Atlético-de-Madrid')?.team).toBe(ATM);
});

test('no name and no code belongs to two teams', () => {
  for (const rows of Object.values(TEAM_BALLOONS)) {
    // The set drops repeats within one team, such as "Virtus.pro" and "Virtus pro", which both
    // become "virtus pro".
    const names = rows.flatMap((row) => [...new Set(row.names.map(normalizeTeamName))]);
    const codes = rows.flatMap((row) =>
      Object.entries(row.codes).flatMap(([league, each]) =>
        each.map((code) => `${league}:${code}`),
      ),
    );
    for (const keys of [names, codes]) {
      // A key whose first position differs from its own is a repeat, so a failure lists the
      // clashing keys.
      expect(keys.filter((key, index) => keys.indexOf(key) !== index)).toEqual([]);
    }
  }
});

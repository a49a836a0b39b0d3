/**
 * Reduces team names to plain lower-case words, reads the two sides from a title and tests whether
 * a code abbreviates a name. Names must go through the same reduction on both sides of a
 * comparison. The letters below need a table because NFD doesn't split them into a base letter and
 * an accent.
 */
const UNDECOMPOSED: Record<string, string> = {
  ø: 'o',
  Ø: 'o',
  æ: 'ae',
  Æ: 'ae',
  ß: 'ss',
  đ: 'd',
  Đ: 'd',
  ł: 'l',
  Ł: 'l',
  ı: 'i',
};

export const normalizeTeamName = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[øØæÆßđĐłŁı]/g, (letter) => UNDECOMPOSED[letter] ?? letter)
    .toLowerCase()
    .replaceAll('&', ' and ')
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

const VERSUS = /\svs\.?\s/i;

/** The two teams a title names, in its order. */
export function titleTeams(title: string | null | undefined): [string, string] | null {
  const [named = ''] = (title ?? '').split(/\s[-–—]\s/, 1);
  const [, unprefixed = ''] = named.match(/^[^:]*:\s*(.*)$/s) ?? [];
  const matchup = (VERSUS.test(unprefixed) ? unprefixed : named).replace(/\s*\(BO\d+\)\s*$/i, '');
  const [, enclosed = ''] = matchup.match(/^[^()]+\(([^()]*)\)\s*$/) ?? [];
  const [first, second, ...others] = (VERSUS.test(enclosed) ? enclosed : matchup)
    .split(VERSUS)
    .map((name) => name.trim());
  return first && second && others.length === 0 ? [first, second] : null;
}

/** Whether a team's code abbreviates its name: "lal" is in Los Angeles Lakers. */
export function codeFits(code: string, name: string): boolean {
  const letters = normalizeTeamName(name).replaceAll(' ', '');
  let from = 0;
  for (const letter of code) {
    // Adding one turns "not found" into 0 and otherwise steps past the match: "lal" in
    // "losangeleslakers" matches at 0, 3 and 7.
    from = letters.indexOf(letter, from) + 1;
    if (from === 0) return false;
  }
  return true;
}

/*
 * Tests the paints of a market as a line of hues in the order of its outcomes. Cases cover over
 * and under pairs, totals that are no such pair, and teams that share colours across the lines of
 * one game.
 */
import { marketPaints } from './marketPaints';
import { forgetOutcomeColors } from './outcomeColors';

const huesOf = (conditionId: string, chances: Record<string, number>, lineType?: string) => {
  const outcomes = Object.entries(chances).map(([name, probability]) => ({ name, probability }));
  const sports = lineType ? { gameKey: 'nba-okc-bos-2026-01-01', lineType } : undefined;
  return marketPaints({ conditionId, sports }, outcomes)
    .map(({ hue }) => hue)
    .join(' ');
};

// The colours live in module memory and the table cases share the key 'a', so without this one
// case would colour the next.
beforeEach(forgetOutcomeColors);

test.each([
  [{ Over: 0.3, Under: 0.7 }, 'green red'],
  [{ 'Under 2.5': 0.7, 'Over 2.5': 0.3 }, 'red green'],
  [{ 'Over 2.5': 0.6, 'Over 3.5': 0.4 }, 'blue red'],
  [{ Over: 0.5, Under: 0.3, Push: 0.2 }, 'blue red purple'],
])('%j is %s', (chances, hues) => expect(huesOf('a', chances)).toBe(hues));

test('a team keeps its colour in every line of its game, whoever is ahead', () => {
  expect(huesOf('winner', { Thunder: 0.3, Celtics: 0.7 }, 'moneyline')).toBe('red blue');
  // The number is cut from each side, so these names meet the colours that the moneyline stored
  // under the game.
  expect(huesOf('spread', { 'Celtics -7.5': 0.4, 'Thunder +7.5': 0.6 }, 'spread')).toBe('blue red');
  expect(huesOf('best player', { Ann: 0.6, Bob: 0.4 }, 'other')).toBe('blue red');
  expect(huesOf('winner', { Thunder: 0.8, Celtics: 0.2 }, 'moneyline')).toBe('red blue');
});

/*
 * Checks under which tab a market is filed, how duplicates and props of other games are treated,
 * and which tab opens. The table puts one line `x` on a board and looks for the tab that holds it;
 * the second test follows one board from its sections to the current tab.
 */
import { buildSportsMarketTabs, currentTab, isBoardOf, ownPropOf } from './sportsTabs';
import { testBoard, testLine } from './testBoard';

const GAME = 'Warriors vs Lakers';
const total = (question: string, sports: object = {}) =>
  testLine({ id: 'x', question, sports: { lineType: 'total', lineValue: 1, ...sports } });

// Several rows differ in one detail. The period `ot` is not in the list of periods, so that line
// lands in Game Props, while `H1` is found despite its case. "Corners" is no team and not the
// whole match, so it is a prop as well.
test.each([
  [total(`${GAME}: Passing Yards O/U 250.5`), 'Passing'],
  [total(`${GAME} - O/U 224.5`), 'Game Lines'],
  [total(`${GAME} - O/U 224.5`, { linePeriod: 'H1' }), '1st Half'],
  [total(`${GAME}: 1st Half O/U 110.5`, { linePeriod: '1h' }), '1st Half'],
  [total(`${GAME} - O/U 224.5`, { linePeriod: 'ot' }), 'Game Props'],
  [total('Will the match total go over 5?'), 'Game Lines'],
  [total('Points O/U 20', { lineSide: 'home' }), 'Team Totals'],
  [total('Dubs O/U 110.5'), 'Team Totals'],
  [total('Corners O/U 9.5'), 'Game Props'],
  [total('Lakers win by exactly 3'), 'Exact Margin'],
  [total('Will James score a first half touchdown?'), 'Touchdowns'],
  [testLine({ id: 'x', question: 'Lakers -3.5', sports: { lineType: 'spread' } }), 'Game Lines'],
  [testLine({ id: 'x', question: 'Will it rain?' }), 'Game Props'],
])('line %# belongs to its tab', (line, tab) => {
  // This market makes "Dubs" a team name, which the row "Dubs O/U 110.5" relies on, since the
  // game's title doesn't contain it. "Draw" must not become a team.
  const winner = testLine({
    id: 'w',
    question: 'Who wins?',
    sides: ['Dubs', 'Draw'],
    sports: { lineType: 'moneyline', linePeriod: 'map_5' },
  });
  const tabs = buildSportsMarketTabs(testBoard({ other: [line], winner: [winner] }));
  expect(
    tabs.find(({ markets }) => markets.some(({ conditionId }) => conditionId === 'x'))?.label,
  ).toBe(tab);
});

test('a section names the category of what it lists, and every market is filed once', () => {
  const prop = (id: string, gameKey?: string) =>
    testLine({
      id,
      question: id,
      sports: { marketGroup: 'player_props', ...(gameKey && { gameKey }) },
    });
  // The question names no category, so "Rushing" can only come from the section's heading. The
  // section lists the market again as `0xa`, and the two must count as one.
  const run = testLine({ id: '0xA', question: 'James over 20' });
  const board = testBoard({
    props: [prop('p1'), prop('p2', 'nba-bos-nyk-2026-01-01')],
    other: [run],
    sections: [
      { label: `${GAME} — Rushing Props`, markets: [{ ...run, conditionId: '0xa' }, prop('p3')] },
    ],
  });
  const tabs = buildSportsMarketTabs(board);
  expect(
    tabs.map(({ label, markets }) => [label, markets.map((market) => market.conditionId)]),
  ).toEqual([
    ['Player Props', ['p1', 'p3']],
    ['Rushing', ['0xA']],
  ]);

  const own = ownPropOf(tabs, 'P3');
  expect(own?.conditionId).toBe('p3');
  expect(currentTab(tabs, null, own)?.label).toBe('Player Props');
  expect(currentTab(tabs, 'Rushing', own)?.label).toBe('Rushing');
  // No Passing tab exists here, so the first tab opens instead.
  expect(currentTab(tabs, 'Passing', own)?.label).toBe('Player Props');
  expect(isBoardOf(board, 'NBA-gsw-lal-2026-01-01', '0xA')).toBe(true);
  expect(isBoardOf(board, board.gameKey, '0xB')).toBe(false);
});

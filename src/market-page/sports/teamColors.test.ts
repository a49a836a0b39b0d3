/*
 * Checks that a team gets one colour however a label writes it, whether the teams are known from
 * the game's winner market or only from a spread.
 */
import { forgetOutcomeColors } from '../../markets/outcomeColors';
import { colors } from '../../ui/theme';
import { teamColors } from './teamColors';
import { testBoard, testLine } from './testBoard';

const winner = testLine({
  id: 'winner',
  question: 'Warriors vs Lakers',
  sides: ['Warriors', 'Lakers'],
  sports: { lineType: 'moneyline' },
});
/**
 * Asks about one team and lists no teams as its sides, so the spread has to supply both.
 */
const perTeam = testLine({ id: 'warriors', question: 'Warriors to win?' });
const spread = testLine({
  id: 'spread',
  question: 'Spread Warriors (-3.5)',
  sides: ['Warriors -3.5', 'Lakers +3.5'],
  sports: { lineType: 'spread' },
});

test.each([
  ['the game’s winner', { moneyline: [winner], spreads: [spread] }],
  ['a spread, where yes or no is asked of each team', { moneyline: [perTeam], spreads: [spread] }],
])('teams have the colours of %s', (_, lists) => {
  // Clears remembered colours, so that the first case can't decide the second.
  forgetOutcomeColors();
  const colorOf = teamColors(testBoard(lists));
  // The labels vary the number, the minus sign and the team's short form. "Over 2.5" is no team
  // and must get no colour.
  const drawn = ['Warriors', 'Lakers −4.5', 'GSW +1.5', 'LAL -1.5', 'Over 2.5'].map(colorOf);
  const [blue, red] = [colors.blue400, colors.red400];
  expect(drawn).toEqual([blue, red, blue, red, undefined]);
});

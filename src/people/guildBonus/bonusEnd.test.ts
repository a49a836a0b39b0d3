import { bonusEnd, followBonus } from './bonusEnd';
import { GUILD_BONUS_HIDDEN } from './bonusRead';
import { testBonusView, testGuild } from './testBonus';

const ALL_FULL = { guilds: [testGuild('a', 0)] };
const spot = { guildId: 'a', number: 4, claimedAt: null };

test.each([
  ['a guild with spots', {}, undefined],
  ['no guild with spots', ALL_FULL, 'No bonus spots left'],
  ['a spent budget', { campaign: { budgetFull: true } }, 'No bonus spots left'],
  ['no right to a spot', { viewer: { canTakeSpot: false } }, 'No bonus spot for this account'],
  ['a spot of one’s own', { ...ALL_FULL, viewer: { canTakeSpot: false, spot } }, undefined],
  ['a bonus under review', { ...ALL_FULL, viewer: { state: 'held' } }, undefined],
])('whoever sees %s is told whether a deposit still helps', (_, changes, title) => {
  expect(bonusEnd(testBonusView(changes))?.title).toBe(title);
});

test('a bonus that was within reach goes with a word, and any other without', () => {
  const open = testBonusView();
  const late = testBonusView({ ...ALL_FULL, steps: { deposit: { done: true } } });
  const lost = { title: 'No bonus spots left', line: 'The last one went before your deposit.' };
  expect(followBonus(open, late)).toEqual({ ...late, lost });
  expect(followBonus(late, GUILD_BONUS_HIDDEN)).toBe(GUILD_BONUS_HIDDEN);
  const hidden = followBonus(open, GUILD_BONUS_HIDDEN);
  expect(hidden).toMatchObject({ shown: true, lost: { title: 'The $10 bonus is over' } });
  expect(followBonus(hidden, open)).toBe(open);
  const claimed = testBonusView({ viewer: { state: 'claimed' } });
  expect(followBonus(claimed, GUILD_BONUS_HIDDEN)).toBe(GUILD_BONUS_HIDDEN);
});

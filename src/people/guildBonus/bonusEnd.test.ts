/*
 * Checks when bonusEnd announces that a deposit would bring nothing, and with which title. Each
 * row changes the default test view a little; undefined stands for no announcement.
 */
import { bonusEnd } from './bonusEnd';
import { testBonusView, testGuild } from './testBonus';

const ALL_FULL = { guilds: [testGuild('a', 0)] };
const member = { state: 'joined_no_deposit', inBonusGuildIds: ['a'] };
const spot = { guildId: 'a', number: 4, claimedAt: null };

// Full guilds end the bonus for a member waiting to deposit, but not before joining. A spot of
// one's own wins over both full guilds and canTakeSpot being false.
test.each([
  ['a guild with spots', { viewer: member }, undefined],
  ['no guild with spots, before joining one', ALL_FULL, undefined],
  ['no guild with spots, as a member', { ...ALL_FULL, viewer: member }, 'No bonus spots left'],
  ['a spent budget', { campaign: { budgetFull: true } }, 'No bonus spots left'],
  ['no right to a spot', { viewer: { canTakeSpot: false } }, 'No bonus spot for this account'],
  [
    'a spot of one’s own',
    { ...ALL_FULL, viewer: { ...member, canTakeSpot: false, spot } },
    undefined,
  ],
  ['a bonus under review', { ...ALL_FULL, viewer: { state: 'held' } }, undefined],
])('whoever sees %s is told whether a deposit still helps', (_, changes, title) => {
  expect(bonusEnd(testBonusView(changes))?.title).toBe(title);
});

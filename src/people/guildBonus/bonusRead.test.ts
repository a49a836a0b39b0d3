/*
 * Checks how raw server replies become the view that screens read. Replies built by testBonusReply
 * go through parseGuildBonusRead, and the hidden ones on through guildBonusViewOf, so both steps
 * are covered without a store or a network.
 */
import { guildBonusViewOf, parseGuildBonusRead } from './bonusRead';
import { testBonusReply, testGuild } from './testBonus';

const spot = { guildId: 'a', number: 4, claimedAt: '2026-05-01T10:00:00Z' };

test('a bad guild leaves the list, and anything else that is wrong fails the reply', () => {
  // A number is neither null nor text, so this one guild fails its reader while its neighbours
  // stay in order.
  const bad = { ...testGuild('b'), avatarUrl: 5 };
  const read = parseGuildBonusRead(
    testBonusReply({
      guilds: [testGuild('a'), bad, testGuild('c')],
      campaign: { bonusAtomic: '000100' },
      viewer: { spot },
    }),
  );
  expect(read).toMatchObject({
    show: true,
    guilds: [{ id: 'a' }, { id: 'c' }],
    campaign: { bonusAtomic: '100', budgetFull: false },
    viewer: { spot, canTakeSpot: true },
  });

  // Each change spoils one field. The 31 digits are one more than an amount may have.
  for (const changes of [
    { campaign: { bonusAtomic: '1'.repeat(31) } },
    { campaign: { bonusAtomic: -1 } },
    { campaign: { bonusAtomic: 1.5 } },
    { campaign: { budgetFull: 'no' } },
    { viewer: { spot: { ...spot, claimedAt: 'lately' } } },
    { viewer: { state: 'unheard_of' } },
    { viewer: { inBonusGuildIds: ['a', ''] } },
  ]) {
    expect(parseGuildBonusRead(testBonusReply(changes))).toBeNull();
  }
  expect(parseGuildBonusRead({ show: 'yes' })).toBeNull();
});

test('a hidden bonus may name the guilds that another account on the phone holds a spot in', () => {
  const viewOf = (reply: object) =>
    guildBonusViewOf(parseGuildBonusRead({ show: false, ...reply }));
  expect(viewOf({ phoneUsed: true, bonusGuildIds: ['a'] }).phoneUsed).toEqual({
    bonusGuildIds: ['a'],
  });
  // The flag and at least one guild are both needed; either alone gives the plain hidden view.
  for (const reply of [{}, { phoneUsed: true, bonusGuildIds: [] }, { bonusGuildIds: ['a'] }]) {
    expect(viewOf(reply)).toMatchObject({ shown: false, loading: false, phoneUsed: null });
  }
});

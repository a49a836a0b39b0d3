/*
 * Checks the pure helpers behind the guild screens with fixed inputs: addresses, the order and
 * text of member rows, who may manage whom, and join labels. Nothing is rendered and no server is
 * called.
 */
import { guildSlug, newGuildSlug } from './editor/guildFields';
import { canManageMember, memberLine, memberRows } from './page/memberRows';
import { joinedLabel } from './page/transferCandidates';
import { memberPnl } from './people';

// The last name is cut at 30 characters, right after the first letter of "Testing".
test.each([
  ['Alpha Traders!', 'alpha_traders'],
  ['Ünïcode Crew', 'n_code_crew'],
  ['Zé!', 'z_guild'],
  ['!!!', '_guild'],
  ['The Very Long Guild Name For Testing Slugs', 'the_very_long_guild_name_for_t'],
])('%s is addressed as %s', (name, slug) => expect(guildSlug(name)).toBe(slug));

// "Клуб 1" leaves only "1", which is under three characters, so the address is made from the
// draft's key instead. A name that leaves enough ignores the key.
test('a guild in another script has an address of its own', () => {
  const [one, other] = ['make-mj1-a2', 'make-mj1-b3'].map((key) => newGuildSlug('Клуб 1', { key }));
  expect([one, other]).toEqual(['guild_make_mj1_a2', 'guild_make_mj1_b3']);
  expect(newGuildSlug('Alpha Traders!', { key: 'make' })).toBe('alpha_traders');
});

test('members stand by what they made, and those without figures last', () => {
  const member = (userId: string, role: 'owner' | 'member' = 'member') => ({
    userId,
    role,
    profile: null,
    joinedAt: '',
  });
  const entry = (userId: string, totalPnlUsd: number, volumeUsd: number | null) => ({
    userId,
    profile: null,
    totalPnlUsd,
    volumeUsd,
    winRatePct: null,
  });
  // By PnL, c leads with 9, b and d tie at 5 and keep their given order, and a has no entry, so it
  // comes last although it is the owner.
  const entries = [entry('b', 5, null), entry('c', 9, 1234.4), entry('d', 5, null)];
  const members = [member('a', 'owner'), member('b'), member('c'), member('d')];
  const order = (by: 'PnL' | 'Volume') => memberRows(members, entries, by).map((row) => row.userId);
  expect(order('PnL')).toEqual(['c', 'b', 'd', 'a']);
  expect(memberRows(members, entries, 'PnL').map(memberLine)).toEqual([
    '$1,234 volume',
    '—',
    '—',
    'Owner · No public stats yet',
  ]);
  expect(memberRows(undefined, entries, 'Volume').map(({ role }) => role)).toEqual([
    null,
    null,
    null,
  ]);
  // The sign survives rounding to zero, and halves round upwards: 2.5 gives 3, but -2.5 gives -2.
  expect([-0.4, 2.5, -2.5, 1234.4].map(memberPnl)).toEqual(['-$0', '+$3', '-$2', '+$1,234']);
});

test('owners manage everybody else, admins plain members', () => {
  // Null is a row whose role is unknown: not even the owner may manage it.
  const may = (viewer: 'owner' | 'admin' | 'member') =>
    (['owner', 'admin', 'member', null] as const).filter((role) =>
      canManageMember({ userId: 'ben', role }, { viewerId: 'ann', role: viewer }),
    );
  expect([may('owner'), may('admin'), may('member')]).toEqual([
    ['admin', 'member'],
    ['member'],
    [],
  ]);
});

test('the year of a join shows when it was another', () => {
  // Months count from 0, so this is June. Passing it in keeps the result independent of the day
  // the test runs.
  const now = new Date(2026, 5, 1);
  expect(joinedLabel('2026-03-04T12:00:00', now)).not.toMatch(/2026/);
  expect(joinedLabel('2025-03-04T12:00:00', now)).toMatch(/2025/);
  expect(joinedLabel('', now)).toBeNull();
});

/*
 * Checks the path from a raw view to what people read: progress is computed from a test view, then
 * turned into step copy, Home card or profile block. It also pins down the rounding of figures,
 * the hour in which a spot counts as new, and the limits of the ring.
 */
import { bonusHomeCard, bonusProfile } from './bonusCards';
import {
  bonusMemberCount,
  bonusProgress,
  bonusSpotJustNow,
  bonusStepCopy,
  bonusUsd,
} from './bonusProgress';
import { progressArc } from './progressArc';
import { testBonusView } from './testBonus';

const claimedAt = '2026-05-01T10:00:00Z';
const spot = { guildId: 'a', number: 4, claimedAt };
/**
 * The guild of the spot comes second in the list on purpose, so that the order of joining can't be
 * what selects it.
 */
const inGuild = { state: 'in_progress', inBonusGuildIds: ['b', 'a'], spot };

/**
 * Throws on null, so a hidden bonus fails with a clear message and the tests needn't check for it.
 */
function progressOf(changes: Parameters<typeof testBonusView>[0]) {
  const progress = bonusProgress(testBonusView(changes));
  if (!progress) throw new Error('The bonus is hidden.');
  return progress;
}

// Amounts are in millionths of a dollar: '37500000' is $37.50, which leaves $12.50 of $50. The
// rows cover no trades, both targets open, money reached first and trades reached first.
test.each([
  [0, '0', 'Make 3 trades, $50 in total', undefined],
  [1, '20000000', 'Make 3 trades, $50 in total', '1 of 3 trades · $20 of $50'],
  [2, '60000000', 'Make 1 more trade', '$60 traded ✓ · 2 of 3 trades'],
  [3, '37500000', 'Trade $12.50 more', '3 trades ✓ · $37.50 of $50'],
])('says what %d trades of %s leave to do', (count, atomic, title, foot) => {
  const progress = progressOf({
    viewer: inGuild,
    steps: { buys: { count, atomic, done: false } },
  });
  expect(bonusStepCopy(progress)).toMatchObject({ title });
  expect(bonusStepCopy(progress).foot).toBe(foot);
});

// The deposit is done in both views. A filled guild sends the viewer back to 'join', and a member
// without a spot still has 'deposit' ahead, with one step counted instead of two.
test('counts a step only where it leads to a spot', () => {
  const done = { deposit: { done: true }, buys: { count: 3, atomic: '1', done: false } };
  const full = progressOf({
    steps: done,
    viewer: { state: 'guild_full_no_spot', inBonusGuildIds: ['b'] },
  });
  expect(full).toMatchObject({ next: 'join', guild: { id: 'b' } });
  expect(bonusHomeCard(full)).toMatchObject({ title: 'B filled up', cta: 'Pick a guild' });
  const waiting = progressOf({
    steps: done,
    viewer: { state: 'joined_no_deposit', inBonusGuildIds: ['b', 'a'] },
  });
  expect(waiting).toMatchObject({ next: 'deposit', done: 1, guild: { id: 'a' } });
  expect(bonusHomeCard(waiting)).toMatchObject({ sub: { text: '3 spots left in A.' } });
  expect(progressOf({ viewer: { state: 'credited' } }).done).toBe(4);
});

// Minimums of zero are raised to one trade, one cent and one follow, which also keeps the
// fractions from dividing by zero.
test('asks for something even where the campaign asks for nothing', () => {
  const campaign = { buyMinCount: 0, buyMinAtomic: 0, followMin: 0 };
  const { buys, follows } = progressOf({ campaign, viewer: inGuild });
  expect([buys.minCount, buys.minUsd, follows.min]).toEqual([1, 0.01, 1]);
});

// Guild 'gone' isn't in the list, so the name comes from a joined guild. Holding the spot still
// counts for join and deposit, hence 2 of 4.
test('tells of a spot on the profile, even in a guild that has left the campaign', () => {
  const elsewhere = { ...spot, guildId: 'gone' };
  const progress = progressOf({ viewer: { ...inGuild, spot: elsewhere } });
  expect(bonusProfile(progress)).toMatchObject({
    kicker: 'Guild bonus · A',
    state: { text: '2 of 4 steps done' },
  });
  expect(bonusProfile({ ...progress, spot: null })).toBeNull();
});

test('figures read as people write them', () => {
  // The last amount comes from a subtraction, where binary fractions may leave dust.
  expect([50, 12.5, 50 - 12.3].map(bonusUsd)).toEqual(['$50', '$12.50', '$37.70']);
  expect([999, 1000, 1250, 12_000].map(bonusMemberCount)).toEqual(['999', '1k', '1.3k', '12k']);
  const atMs = Date.parse(claimedAt);
  const view = testBonusView({ viewer: inGuild });
  // Both limits are exclusive: a claim exactly a minute ahead or exactly an hour old is not new.
  const justNow = [-60_000, -30_000, 3_599_999, 3_600_000].map((age) =>
    bonusSpotJustNow(view, atMs + age),
  );
  expect(justNow).toEqual([false, true, true, false]);
});

test('the ring starts with a stub and ends whole', () => {
  // Reads the large-arc flag out of the path, which must turn to 1 past half a turn or the arc
  // would take the short way round. The index depends on how the path is spaced.
  const large = (fraction: number) => progressArc(fraction).path.split(' ')[5];
  expect([0.5, 0.51].map(large)).toEqual(['0', '1']);
  // A thousandth of a turn is 0.36 degrees, yet the arrow is expected at 7.00, so that a small
  // start can be seen.
  expect(progressArc(0.001).arrow).toMatch(/rotate\(7\.00\)$/);
  expect([Number.NaN, 2, -1].map((fraction) => progressArc(fraction).share)).toEqual([0, 1, 0]);
});

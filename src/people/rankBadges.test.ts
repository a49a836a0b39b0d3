/*
 * Checks that a label and its tier with level lead to the same badge, and that near misses lead to
 * none.
 */
import { rankBadge, rankBadgeForLabel } from './rankBadges';

test.each([
  ['Novice', 'Novice', 1],
  [' Elite V ', 'Elite', 5],
])('"%s" wears the badge of %s %i', (label, tier, level) => {
  expect(rankBadge(tier, level)).not.toBeNull();
  expect(rankBadgeForLabel(label)).toBe(rankBadge(tier, level));
});

test('whatever is no rank has no badge', () => {
  // The doubled space in the first one splits it into three parts, which is one too many.
  const labels = ['Elite  V', 'Master VI', 'elite V', 'Oracle 5', 'Elite V now', 'toString', ''];
  for (const label of labels) expect(rankBadgeForLabel(label)).toBeNull();
  for (const level of [0, 2.5, 6, '5']) expect(rankBadge('Oracle', level)).toBeNull();
});

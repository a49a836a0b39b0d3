/*
 * Runs `rewardTierBadge` over the ways in which a rank can be vouched for or denied, and expects
 * the label to show, or undefined for none.
 */
import { rewardTierBadge } from './rewardTier';

/**
 * Level 3 proves "Seasoned III", and the rows pair it with tiers that agree or differ.
 */
const proven = { verified: true, tier: 'Seasoned', level: 3 };

// Once a count is present it decides alone: `tierVerified` does not help a row whose count is
// unverified or malformed.
it.each([
  ['a verified rank', { tier: 'Elite V', tierVerified: true }, 'Elite V'],
  ['one that nobody vouches for', { tier: 'Elite V' }, undefined],
  [
    'one of the older accounts',
    { tier: 'Casual', capabilities: { rankCoverage: 'legacy_only' } },
    'Casual',
  ],
  ['an unknown tier', { tier: 'elite', tierVerified: true }, undefined],
  ['a counted one', { tier: 'Seasoned', progression: proven }, 'Seasoned III'],
  ['a counted one with its level', { tier: 'Seasoned III', progression: proven }, 'Seasoned III'],
  [
    'a tier that the count denies',
    { tier: 'Oracle', tierVerified: true, progression: proven },
    undefined,
  ],
  ['a level that the count denies', { tier: 'Seasoned V', progression: proven }, undefined],
  [
    'a count without proof',
    { tier: 'Seasoned', tierVerified: true, progression: { ...proven, verified: false } },
    undefined,
  ],
  ['a broken count', { tier: 'Seasoned', tierVerified: true, progression: 'Seasoned' }, undefined],
  ['nobody', null, undefined],
])('%s', (_case, person, label) => {
  expect(rewardTierBadge(person)).toBe(label);
});

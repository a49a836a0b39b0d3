/*
 * Checks that showCashOut changes the cached rewards of the person it names and nobody else's.
 */
import type { RewardPublicClaim } from '../money/rewardClaim';
import { currentPerson, queries } from '../ui/queries';
import { ownRewards, showCashOut } from './rewardsReading';

// The reading itself never runs here, so the account module can be empty.
jest.mock('../people/ownAccount', () => ({}));

afterEach(() => queries.clear());

test('a cash-out whose answer comes late leaves the rewards of another person alone', () => {
  const { queryKey } = ownRewards.query('viewer', currentPerson());
  const summary = { userId: 'ann', availableAtomic: '5000000' };
  const shown = { summary, cashOut: 'none', openClaimId: null };
  queries.setQueryData(queryKey, shown);
  const claim = { claimId: 'c', amountAtomic: '2000000' } as RewardPublicClaim;
  // Ben's cash-out is tried with a claim and without one; Ann's entry must survive both.
  showCashOut('ben', claim);
  showCashOut('ben');
  expect(queries.getQueryData(queryKey)).toEqual(shown);
  // For Ann herself, 5000000 less 2000000 leaves 3000000.
  showCashOut('ann', claim);
  expect(queries.getQueryData(queryKey)).toMatchObject({
    summary: { availableAtomic: '3000000' },
    openClaimId: 'c',
  });
});

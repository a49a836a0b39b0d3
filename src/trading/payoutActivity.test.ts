/*
 * Checks that a payout list is taken whole or not at all, and that the summary counts rows by
 * their outcome.
 */
import type { AggRedemption } from '../money/redemptions';
import { ownRedemptions, payoutSummary } from './payoutActivity';

const row = (id: string, change: object = {}) =>
  ({
    id,
    userId: 'user',
    kind: 'redemption',
    state: 'terminal',
    terminal: true,
    snapshot: { status: 'confirmed', totalPayoutRaw: '5' },
    ...change,
  }) as unknown as AggRedemption;

test('a list with a wrong row is no list', () => {
  const rows = [row('a'), row('b', { state: 'pending', terminal: false })];
  expect(ownRedemptions({ redemptions: rows }, 'user')).toEqual(rows);
  // The first case repeats an id that is already in the list. The others have another owner, a
  // state at odds with terminal, and no row at all.
  for (const wrong of [
    row('a'),
    row('c', { userId: 'other' }),
    row('c', { terminal: false }),
    null,
  ]) {
    expect(ownRedemptions({ redemptions: [...rows, wrong] }, 'user')).toBeNull();
  }
});

test('past payouts are counted by how they ended', () => {
  // The snapshot still says confirmed, so the reason code has to win over it.
  const unsent = row('c', { reasonCode: 'AGG_NOT_SENT' });
  expect(payoutSummary([row('a'), unsent, row('b')])).toBe('2 confirmed · 1 not sent');
});

/*
 * Checks which params lead back to the withdrawal page: returnTo alone is enough, while an id and
 * a source count only together and well formed. Otherwise the whole target is null, not the bare
 * page.
 */
import { withdrawalReturnTarget } from './withdrawalReturn';

const plain = { pathname: '/withdraw' };

test.each([
  [{ returnTo: 'withdraw' }, plain],
  [{}, null],
  [
    { returnTo: 'withdraw', withdrawalId: 'w_1-2', source: 'agg' },
    { ...plain, params: { withdrawalId: 'w_1-2', source: 'agg' } },
  ],
  [{ returnTo: 'withdraw', withdrawalId: 'w1' }, null],
  [{ returnTo: 'withdraw', source: 'agg' }, null],
  [{ returnTo: 'withdraw', withdrawalId: '_w1', source: 'agg' }, null],
  [{ returnTo: 'withdraw', withdrawalId: 'w'.repeat(257), source: 'agg' }, null],
  [{ returnTo: 'withdraw', withdrawalId: 'w1', source: 'bank' }, null],
  [{ returnTo: 'withdraw', withdrawalId: ['w1'], source: 'agg' }, null],
])('%j', (params, target) => {
  expect(withdrawalReturnTarget(params)).toEqual(target);
});

/*
 * Waits for a deposit on a faked account whose cash the test raises from 50 to 70, and checks that
 * the news comes only after the change.
 */
import { getAggAccount } from '../server/endpoints/trading';
import { awaitCash } from './awaitedCash';
import { lookout } from './lookout';
import { accountWith } from './testAccount';
import { setTradingAccountIdentity, subscribeMoneySettled } from './tradingAccount';

jest.mock('../server/endpoints/accounts', () => ({ getMe: async () => ({ userId: 'u1' }) }));
jest.mock('../server/endpoints/trading', () => ({ getAggAccount: jest.fn() }));

test('money that was sent is waited for, and told of when it is there', async () => {
  jest.useFakeTimers();
  const cash = { usd: 50 };
  const reads = jest.mocked(getAggAccount).mockImplementation(async () => accountWith(cash.usd));
  setTradingAccountIdentity('me');
  lookout.setPerson('me');
  const heard = jest.fn();
  subscribeMoneySettled(heard);
  awaitCash();
  await jest.advanceTimersByTimeAsync(20_000);
  expect(heard).not.toHaveBeenCalled();

  cash.usd = 70;
  await jest.advanceTimersByTimeAsync(2_000);
  expect(heard).toHaveBeenCalled();
  // The count at the moment of success. A further minute must add nothing to it, because a look
  // that saw the change ends the following.
  const { length } = reads.mock.calls;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(reads).toHaveBeenCalledTimes(length);
});

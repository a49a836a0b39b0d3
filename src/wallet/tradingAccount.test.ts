/*
 * Exercises the shared trading account reader with a hand-moved clock and mocked server calls. The
 * tests cover three concerns: how long a read may be reused, what happens when an invalidation or
 * a change of person overtakes it, and who hears that money moved or settled. Each test builds its
 * own reader, so no snapshot, listener or timer state is shared between them through it.
 */
import type { AggAccount } from '../money/evidence';
import { createTradingAccounts } from './tradingAccount';

const account: AggAccount = { source: 'agg', authority: 'agg', ready: true, reason: null };

function setUp() {
  const clock = { now: 1_000_000 };
  const getMe = jest.fn(async () => ({ userId: 'u1', accountRestricted: false }));
  const getAggAccount = jest.fn(async (): Promise<AggAccount> => account);
  const accounts = createTradingAccounts({ now: () => clock.now, getMe, getAggAccount });
  // Without a bound identity, reads are rejected and the cache answers null.
  accounts.setTradingAccountIdentity('me');
  return { clock, getMe, getAggAccount, accounts };
}

test('one read for everyone, reused for 30 s and never across a clock set back', async () => {
  const { accounts, getMe, clock } = setUp();
  // The second call finds the first one's flight and returns the same promise.
  await Promise.all([accounts.readTradingAccount('me'), accounts.readTradingAccount('me')]);
  expect(getMe).toHaveBeenCalledTimes(1);
  // Sets the clock relative to the moment of the read, so the argument is the snapshot's age:
  // 30,000 ms is still reused, 30,001 is too old, and -1 means the clock went back.
  const cached = (ms: number, userId = 'u1') => {
    clock.now = 1_000_000 + ms;
    return accounts.cachedTradingAccount('me', userId);
  };
  expect(cached(30_000)).toBe(account);
  expect(cached(0, 'u2')).toBeNull();
  expect(cached(30_001)).toBeNull();
  expect(cached(-1)).toBeNull();
  // The clock still stands 1 ms before the read, so even a limit of 60,000 ms gives null. The
  // latest account below ignores age and is still there.
  expect(accounts.recentTradingAccount('me', 60_000)).toBeNull();
  expect(accounts.latestTradingAccount('me')?.userId).toBe('u1');
});

test('an invalidation or another person overtakes a running read', async () => {
  const { accounts } = setUp();
  const overtaken = accounts.readTradingAccount('me');
  const ridden = accounts.rejoinTradingAccount('me', () => true);
  // Raises the revision, which the running read compares when its answers are in. The plain caller
  // gets the abort, while the rejoining one starts a second read and fills the cache.
  accounts.invalidateTradingAccount('me');
  await expect(overtaken).rejects.toMatchObject({ name: 'AbortError' });
  expect((await ridden).me.userId).toBe('u1');
  expect(accounts.cachedTradingAccount('me')).toBe(account);

  const left = accounts.readTradingAccount('me');
  accounts.setTradingAccountIdentity('you');
  await expect(left).rejects.toThrow('Account changed.');
  await expect(accounts.readTradingAccount('me')).rejects.toThrow('Account changed.');
});

test('who is signed in is asked once for all who want to know, and anew for the next person', async () => {
  const { accounts, getMe } = setUp();
  const gone = () => {
    throw new Error('gone');
  };
  // The caller's own check throws before it joins the shared request, so the others are
  // unaffected.
  const refused = accounts.sharedMe({ beforeDispatch: gone });
  const all = Promise.all([accounts.sharedMe(), accounts.readTradingAccount('me')]);
  await expect(refused).rejects.toThrow('gone');
  expect((await all)[0].userId).toBe('u1');
  expect(getMe).toHaveBeenCalledTimes(1);

  const last = accounts.sharedMe();
  accounts.setTradingAccountIdentity('you');
  await Promise.all([last, accounts.sharedMe()]);
  // One call from the shared question above, one for the person before the switch and one for the
  // person after it, as the request is shared per signed-in state.
  expect(getMe).toHaveBeenCalledTimes(3);
});

test('only a release during the read, or after it, ends “recent”', async () => {
  const { accounts } = setUp();
  await accounts.readTradingAccount('me');
  // An age limit of 0 passes because the clock has not moved since the read began.
  expect(accounts.recentTradingAccount('me', 0)).toMatchObject({ accountRestricted: false });
  const read = accounts.readTradingAccount('me');
  // Raises the release count while the read runs. The read noted the earlier count at its start,
  // so its snapshot is stored as not recent.
  accounts.releaseRecentTradingAccount('me');
  await read;
  expect(accounts.recentTradingAccount('me', 0)).toBeNull();
});

test('a failed half of the read', async () => {
  const { accounts, getMe, getAggAccount } = setUp();
  getAggAccount.mockRejectedValueOnce(new Error('down'));
  // A failed account half does not reject the read, but it leaves no snapshot. A failed identity
  // half, further down, rejects it and drops the snapshot kept before.
  expect((await accounts.readTradingAccount('me')).account.status).toBe('rejected');
  expect(accounts.latestTradingAccount('me')).toBeNull();
  await accounts.readTradingAccount('me');
  getMe.mockRejectedValueOnce(new Error('out'));
  await expect(accounts.readTradingAccount('me')).rejects.toThrow('out');
  expect(accounts.latestTradingAccount('me')).toBeNull();
});

test('everyone hears that cash moved', () => {
  const { accounts, clock } = setUp();
  const heard = jest.fn();
  // Added first, so the test shows that a listener that throws does not keep the next one from
  // hearing.
  accounts.subscribeCashMoved(() => {
    throw new Error('broken');
  });
  accounts.subscribeCashMoved(heard);
  accounts.invalidateTradingAccount('me');
  // Nobody hears this, since the identity is not the bound one; the call before it named no cash
  // movement.
  accounts.invalidateTradingAccount('you', { cashMoved: true });
  expect(heard).not.toHaveBeenCalled();
  accounts.invalidateTradingAccount('me', { cashMoved: true });
  expect(heard).toHaveBeenCalledTimes(1);
  expect(accounts.tradingCashMovedAt('me')).toBe(clock.now);
});

test('each end is told once, again a little later, and to nobody else', async () => {
  jest.useFakeTimers();
  const { accounts } = setUp();
  const heard = jest.fn();
  accounts.subscribeMoneySettled(() => {
    throw new Error('Broken screen.');
  });
  accounts.subscribeMoneySettled(heard);
  await accounts.readTradingAccount('me');
  accounts.moneySettled('order:1');
  // The name is already among the ends told for this person, so it neither emits nor restarts the
  // timer.
  accounts.moneySettled('order:1');
  expect(heard).toHaveBeenCalledTimes(1);
  expect(accounts.cachedTradingAccount('me')).toBeNull();
  // A new end replaces the pending timer, which is why the count goes from 2 to 3 later and not to
  // 4.
  accounts.moneySettled('order:2');
  expect(heard).toHaveBeenCalledTimes(2);
  // The server may have told how things stood before: one more read for both.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(heard).toHaveBeenCalledTimes(3);

  accounts.moneySettled('order:3');
  // Switching person cancels the repeat for order 3, so the count stays at 4.
  accounts.setTradingAccountIdentity('you');
  await jest.advanceTimersByTimeAsync(60_000);
  expect(heard).toHaveBeenCalledTimes(4);

  // The same holding may be gone again another day.
  accounts.moneySettled();
  // Ends without a name are not remembered, so both calls are told: 4 becomes 6.
  accounts.moneySettled();
  expect(heard).toHaveBeenCalledTimes(6);
  jest.useRealTimers();
});

/*
 * Runs balance screens on fake time against a faked server, with the real trading accounts and
 * last known balances between them. Each test builds its own set, changes the server or app object
 * to decide what the next read meets, drives the screen through focus, blur, refresh or pull, and
 * looks at its figures. Call counts on the mocks show whether a read was shared, repeated or left
 * out.
 */
import { sleep } from '../lib/abort';
import type { AggAccount } from '../money/evidence';
import { ApiError } from '../server/apiError';
import { aggBalanceResponse, type BalanceRecord, type getBalance } from './balance';
import { createBalanceScreens } from './balanceScreen';
import { createLastKnownBalances } from './lastKnownBalance';
import { accountWith } from './testAccount';
import { createTestStorage } from './testStorage';
import { createTradingAccounts } from './tradingAccount';

beforeEach(() => jest.useFakeTimers({ now: 1_700_000_000_000 }));
afterEach(() => jest.useRealTimers());

/**
 * Advancing by zero lets waiting promises and due timers run while the clock stays where it is.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);
const down = () => new ApiError(503, 'AGG_PROVIDER_UNAVAILABLE', 'down');

function setUp() {
  // Looked at when a request runs, so a change made in a test reaches the reads that follow.
  const server = { userId: 'u1', totalUsd: 20, stale: false, error: null as Error | null };
  const app = { active: true };
  const now = () => Date.now();
  const account = () => accountWith(server.stale ? null : server.totalUsd);
  const getMe = async () => ({ userId: server.userId });
  const getAggAccount = jest.fn(async () => account());
  const accounts = createTradingAccounts({ now, getMe, getAggAccount });
  const lastKnown = createLastKnownBalances({ storage: createTestStorage(), now });
  const verify = jest.fn();
  // Takes the place of getBalance without its legacy step. A refresh, or a call without a reader,
  // takes the account directly, so getAggAccount doesn't count it. A set error is thrown before
  // any account is read.
  const readBalance: typeof getBalance = async (userId, { refreshFunds, readAccount } = {}) => {
    if (refreshFunds) verify();
    if (server.error) throw server.error;
    const read = refreshFunds || !readAccount ? account : readAccount;
    return aggBalanceResponse(userId, await read());
  };
  const reads = jest.fn(readBalance);
  const screens = createBalanceScreens({
    now,
    isAppActive: () => app.active,
    getMe,
    getBalance: reads,
    accounts,
    lastKnown,
  });
  const open = (identity: string | null) => {
    // The identity is bound for all screens of the set, so opening one for somebody else also
    // switches the person.
    screens.bindIdentity(identity);
    return screens.createBalanceScreen(identity);
  };
  return { server, app, accounts, lastKnown, reads, verify, getAggAccount, open };
}

test('a screen reads on focus, shows the figure while reading again, and ages it', async () => {
  const { open, reads } = setUp();
  const screen = open('me');
  expect(screen.figures()).toMatchObject({ loading: true, totalUsd: null, authority: 'unknown' });
  screen.focus();
  await settle();
  expect(screen.figures()).toMatchObject({ loading: false, totalUsd: 20, authority: 'agg' });
  const again = screen.refresh();
  expect(screen.figures()).toMatchObject({ loading: true, totalUsd: 20 });
  // Asked while the refresh before it is still running, this joins it: the focus and one refresh
  // make two reads, not three.
  void screen.refresh();
  await again;
  expect(reads).toHaveBeenCalledTimes(2);
  // Moves the clock without firing timers, so the figure ages by two minutes and a second and no
  // new read gets in between.
  jest.setSystemTime(Date.now() + 121_000);
  expect(screen.figures().aged?.label).toBe('Updated 2 min ago');
  screen.blur();
  expect(screen.figures()).toMatchObject({ loading: true, totalUsd: null });
});

test('a failure shows the last figure with its age, and is tried again once', async () => {
  const { open, reads, server } = setUp();
  const screen = open('me');
  screen.focus();
  await settle();
  server.error = down();
  await screen.refresh();
  expect(screen.figures()).toMatchObject({
    totalUsd: null,
    lastKnown: { totalUsd: 20, label: 'Updated just now' },
    error: 'Balance unavailable. Please try again.',
  });
  // Ten minutes bring just one more read. The three are the focus, the failed refresh and its
  // single retry.
  await jest.advanceTimersByTimeAsync(600_000);
  expect(reads).toHaveBeenCalledTimes(3);
  server.error = null;
  screen.connectionBack();
  await settle();
  expect(screen.figures()).toMatchObject({ totalUsd: 20, lastKnown: null, error: null });
  // With a good figure on screen, a returning connection asks for nothing; the fourth read was the
  // one made after the failure.
  screen.connectionBack();
  await jest.advanceTimersByTimeAsync(600_000);
  expect(reads).toHaveBeenCalledTimes(4);

  // Unlike the 503 above, a refusal also takes the last known figure off the screen.
  server.error = new ApiError(403, 'FORBIDDEN', 'no');
  await screen.refresh();
  expect(screen.figures()).toMatchObject({ lastKnown: null, totalUsd: null });
});

test('a slow read that settled money overtakes is made again, and the last figure stands', async () => {
  const { open, server, accounts, getAggAccount } = setUp();
  const screen = open('me');
  screen.focus();
  await settle();
  // Each account read now takes 2.5 seconds, and money settles one second into the first. The
  // screen keeps 20 through the sixth second and has 45 by the ninth, without an error in between.
  getAggAccount.mockImplementation(async () => {
    await sleep(2_500);
    return accountWith(server.totalUsd);
  });
  server.totalUsd = 45;
  accounts.subscribeMoneySettled(screen.moneySettled);
  void screen.refresh();
  await jest.advanceTimersByTimeAsync(1_000);
  accounts.moneySettled('order:1');
  for (let second = 0; second < 5; second++) {
    await jest.advanceTimersByTimeAsync(1_000);
    expect(screen.figures()).toMatchObject({ totalUsd: 20, error: null });
  }
  await jest.advanceTimersByTimeAsync(3_000);
  expect(screen.figures()).toMatchObject({ loading: false, totalUsd: 45 });
});

test('another person’s answer shows nothing of the one before', async () => {
  const { open, server, lastKnown } = setUp();
  const screen = open('me');
  screen.focus();
  await settle();
  // The remembered route still says u1, so the reader finds the mismatch, discards the old balance
  // and reads once more for u2.
  server.userId = 'u2';
  server.totalUsd = 3;
  await screen.refresh();
  expect(screen.figures().totalUsd).toBe(3);
  expect(lastKnown.lastKnownBalance('me')?.murnUserId).toBe('u2');
  screen.blur();
  expect(open('you').figures()).toMatchObject({ totalUsd: null, lastKnown: null });
});

test('stale cash is read three times, then the earlier figure stands until cash moves', async () => {
  const { open, server, accounts, getAggAccount } = setUp();
  const screen = open('me');
  screen.focus();
  await settle();
  server.stale = true;
  getAggAccount.mockClear();
  void screen.refresh();
  // Long enough for both pauses of the reader: the reads fall at zero, one and three seconds.
  await jest.advanceTimersByTimeAsync(3_000);
  expect(getAggAccount).toHaveBeenCalledTimes(3);
  expect(screen.figures()).toMatchObject({ loading: false, totalUsd: 20 });
  // Until now 20 was merely old. Once cash has moved it is known to be wrong, so it isn't kept as
  // a last known figure either.
  accounts.invalidateTradingAccount('me', { cashMoved: true });
  expect(screen.figures()).toMatchObject({ totalUsd: null, lastKnown: null });
});

test('money from before a purchase is not shown again, not even while loading', async () => {
  const { open, server, accounts } = setUp();
  const screen = open('me');
  screen.focus();
  await settle();
  screen.blur();
  // Happens while the screen is blurred, so the next focus must not bring back the 20 that was
  // read before.
  accounts.invalidateTradingAccount('me', { cashMoved: true });
  server.totalUsd = 12;
  screen.focus();
  expect(screen.figures()).toMatchObject({ loading: true, totalUsd: null, lastKnown: null });
  await settle();
  expect(screen.figures()).toMatchObject({ loading: false, totalUsd: 12 });
});

test('pulling verifies the funds, but not too often', async () => {
  const { open, verify, reads, server } = setUp();
  const screen = open('me');
  screen.focus();
  await settle();
  const pull = async () => {
    await screen.pullRefresh(screen.visit());
    await settle();
  };
  await pull();
  // Ten seconds after the first pull is too soon, so the second one doesn't verify the funds
  // again.
  jest.setSystemTime(Date.now() + 10_000);
  await pull();
  expect(verify).toHaveBeenCalledTimes(1);
  jest.setSystemTime(Date.now() + 15_000);
  // These two answers replace readBalance for one call each, so verify isn't counted for them. The
  // 429 among them must not show as an error.
  reads.mockImplementationOnce(async (userId) => aggBalanceResponse(userId, readyAccount));
  reads.mockRejectedValueOnce(new ApiError(429, 'RATE_LIMITED', 'slow', null, 120_000));
  await pull();
  expect(screen.figures().error).toBeNull();
  // Still inside the 120_000 ms that the 429 carried, so this pull doesn't verify. The direct
  // refreshFunds after it does, which makes two.
  jest.setSystemTime(Date.now() + 119_000);
  await pull();
  expect(verify).toHaveBeenCalledTimes(1);
  await screen.refreshFunds(screen.visit());
  expect(verify).toHaveBeenCalledTimes(2);
  expect(server.error).toBeNull();
});

test('what was asked before the app went away is dropped and asked again', async () => {
  const { open, app, reads } = setUp();
  const screen = open('me');
  // Holds the resolver of the first read, so that the test can let it finish long after the app
  // has gone and come back.
  let answer: (record: BalanceRecord) => void = () => {};
  reads.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  screen.focus();
  await settle();
  app.active = false;
  screen.appActive(false);
  app.active = true;
  screen.appActive(true);
  await settle();
  expect(screen.figures().totalUsd).toBe(20);
  // The late answer carries 99. The figure has to stay at the 20 that the second read brought.
  answer(aggBalanceResponse('u1', readyAccount));
  await settle();
  expect(screen.figures().totalUsd).toBe(20);
});

/**
 * Has no managedFunds, so its figures come from the verified funds, and 99 can't be mistaken for
 * the server's 20. Standing below the tests is fine, as their bodies run after the whole module
 * has loaded.
 */
const readyAccount: AggAccount = {
  source: 'agg',
  authority: 'agg',
  ready: true,
  reason: null,
  funds: { verified: true, verifiedAt: null, totalUsd: 99, availableUsd: 99 },
};

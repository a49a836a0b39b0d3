/*
 * Runs a trade screen with real account, last-known-balance and trade-attempt modules, while the
 * server calls are fakes. Tests steer those fakes through two mutable objects, `server` and
 * `device`, and every answer is computed when it is asked for. A test usually focuses the screen,
 * lets the reads settle, changes a fake or moves the clock, and then looks at the published
 * record. Time is fake throughout, so ages are exact and nothing runs until a test advances or
 * awaits it.
 */
import { ACCOUNT_RESTRICTED_MESSAGE } from '../money/evidence';
import type { PendingTrade } from '../money/pendingTrade';
import type { TradeSelection } from '../money/quote';
import { ApiError } from '../server/apiError';
import { createLastKnownBalances } from '../wallet/lastKnownBalance';
import type { OpenMoneyRow } from '../wallet/openMoney';
import { accountWith } from '../wallet/testAccount';
import { createTestStorage } from '../wallet/testStorage';
import { createTradingAccounts } from '../wallet/tradingAccount';
import { quoteFor, TEST_MARKET } from './testQuote';
import { createTradeAttempts } from './tradeAttempt';
import { tradingFigures } from './tradingFigures';
import { createTradingScreen } from './tradingScreen';

beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  jest.spyOn(console, 'info').mockImplementation(() => {});
});
// Some tests end without a blur, which leaves the screen's interval on the fake clock. Dropping
// that clock keeps it out of the next test.
afterEach(() => jest.useRealTimers());

const ME = 'privy-ann';
const selection: TradeSelection = {
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountUsd: '5',
  venue: 'all',
};

function setUp({ recentAccount = false } = {}) {
  const now = () => Date.now();
  const server = {
    me: { userId: 'ann', accountRestricted: false } as {
      userId: string;
      accountRestricted?: boolean;
    },
    isDown: false,
    cashUsd: 50,
    open: [] as OpenMoneyRow[],
  };
  // Stands for what the device has saved. The submit fake writes it and `readPendingTrade` reads
  // it, so the screen's record can lag behind it.
  const device: { pending: PendingTrade | null } = { pending: null };
  const account = () => accountWith(server.cashUsd);
  async function getMe() {
    if (server.isDown) throw new TypeError('lost');
    return server.me;
  }
  // A mock, so that tests can count account reads. It builds a new account on each call, which is
  // how a changed `cashUsd` comes through.
  const getAggAccount = jest.fn(async () => account());
  const readPendingTrade = jest.fn(async () => device.pending);
  const accounts = createTradingAccounts({ now, getMe, getAggAccount });
  accounts.setTradingAccountIdentity(ME);
  const setup = {
    now,
    getMe,
    getAggAccount,
    refreshAggFunding: async () => account(),
    verifyAggFunding: async () => account(),
    readPendingTrade,
    readOpenMoney: async () => {},
    accounts,
    lastKnown: createLastKnownBalances({ storage: createTestStorage(), now }),
  };
  const submitAggTrade = jest.fn(async (trade: PendingTrade) => {
    // Saved before the reply, so that a read made after the attempt finds the trade pending.
    device.pending = trade;
    return { orderId: 'o1', state: 'pending' };
  });
  const { attemptTrade, marketTrade } = createTradeAttempts({
    now,
    randomUuid: () => 'uuid',
    playError: () => {},
    getAggAccount,
    readPendingTrade,
    clearPendingTrade: async () => {},
    submitAggTrade,
    followOrder: () => {},
    openMoneyBeforeSend: async () => server.open,
    readOpenMoney: async () => {},
    invalidateTradingAccount: accounts.invalidateTradingAccount,
  });
  const screen = createTradingScreen(ME, setup, recentAccount);
  // The default turn is taken at the moment of the call, so a plain `buy()` is a press on the
  // latest view. Passing a turn replays a press on an older one.
  const buy = (turn = screen.turn()) =>
    screen.act(turn, (scope, userId) =>
      attemptTrade(scope, marketTrade(selection, quoteFor(selection), false), userId),
    );
  // Advancing by zero lets promises and due timers run without making anything older.
  const settle = () => jest.advanceTimersByTimeAsync(0);
  return { server, device, accounts, getAggAccount, submitAggTrade, screen, buy, settle };
}

async function focused(options?: { recentAccount: boolean }) {
  const all = setUp(options);
  all.screen.focus();
  await all.settle();
  return all;
}

// The limits are 15 s for standing in for a read and 20 s for being shown at all, so 10, 18 and 25
// s fall on either side of both.
test.each([
  ['10 s old: shown, and nothing is read', 10_000, 0, false],
  ['18 s old: shown while a new read runs', 18_000, 1, true],
  ['25 s old: not used', 25_000, 1, true],
])('an account read elsewhere, %s', async (_name, age, reads, loads) => {
  const { accounts, getAggAccount, screen } = setUp({ recentAccount: true });
  await accounts.readTradingAccount(ME);
  jest.advanceTimersByTime(age);
  // Forgets the read made two lines up, so that the count starts at the focus.
  getAggAccount.mockClear();
  screen.focus();
  // Even an adopted account waits for the saved trade to be read, so loading is still true
  // straight after the focus in all three cases.
  expect(screen.record()?.loading).toBe(true);
  // A few microtasks are enough for the adoption. Settling fully would also finish the new read,
  // and loading would be false in every case.
  for (let turn = 0; turn < 3; turn++) await Promise.resolve();
  expect(getAggAccount).toHaveBeenCalledTimes(reads);
  expect(screen.record()?.loading).toBe(loads);
  screen.blur();
});

test('an account that could not be read comes with a press, with the connection, or by itself', async () => {
  for (const way of ['refreshFunds', 'connectionBack', null] as const) {
    const { server, screen, settle } = setUp();
    server.isDown = true;
    screen.focus();
    await settle();
    expect(screen.record()).toMatchObject({ account: null, loading: false });
    server.isDown = false;
    if (way) void screen[way](screen.turn());
    // Without a press the retry depends on the screen's 5 s tick, so the clock has to move. The
    // other two ways must work with no time passing.
    await jest.advanceTimersByTimeAsync(way ? 0 : 10_000);
    expect(screen.record()).toMatchObject({ account: {}, userId: 'ann', error: null });
    screen.blur();
  }
});

test('evidence that runs out is renewed at once, and the figure stays', async () => {
  const { screen, getAggAccount, server } = await focused();
  getAggAccount.mockClear();
  server.cashUsd = 40;
  // The ticks come every 5 s, the last of them here at 60 000 ms, when age alone calls for a
  // renewal even if the evidence hasn't yet done so.
  await jest.advanceTimersByTimeAsync(60_001);
  expect(getAggAccount).toHaveBeenCalled();
  const record = screen.record();
  if (!record) throw new Error('not focused');
  // With no earlier balance on offer, and `balance` checked instead of `readCash`, 40 can only
  // come from an account whose cash may be spent now.
  expect(
    tradingFigures(record, { ...screen.memory(), earlier: () => null }, Date.now()).balance,
  ).toBe(40);
  screen.blur();
});

test('a buy reuses the account that was just read, and runs once however often it is pressed', async () => {
  const { screen, getAggAccount, submitAggTrade, buy } = await focused();
  getAggAccount.mockClear();
  const turn = screen.turn();
  // Both presses happen before anything is awaited. The second gives a plain null and not a
  // promise, so the first must have claimed the screen synchronously.
  const [first, second] = [buy(turn), buy(turn)];
  expect(second).toBeNull();
  expect(await first).toMatchObject({ orderId: 'o1', intent: { idempotencyKey: 'trade-uuid' } });
  expect(getAggAccount).not.toHaveBeenCalled();
  expect(submitAggTrade).toHaveBeenCalledTimes(1);
  expect(screen.record()).toMatchObject({ submitting: false, pending: { orderId: 'o1' } });
  // A control that was drawn before the trade starts nothing.
  expect(buy(turn)).toBeNull();
  screen.blur();
});

const savedTrade = (): PendingTrade => ({
  ...selection,
  userId: 'ann',
  quoteId: 'old',
  idempotencyKey: 'trade-old',
  side: 'buy',
  amountAtomic: '7000000',
  createdAt: 0,
});

test('a saved trade is resumed before anything new, even while money is on its way', async () => {
  const { device, server, submitAggTrade, buy } = await focused();
  // Set after the focus, so the attempt has to ask about open money itself to be stopped by it.
  server.open = [{ kind: 'claim', id: 'c', unclear: false, readAt: 0 }];
  expect(await buy()).toBeNull();
  expect(submitAggTrade).not.toHaveBeenCalled();

  // The open claim is still there. It held back a new trade, but must not hold back one that was
  // already saved.
  device.pending = savedTrade();
  expect(await buy()).toMatchObject({ intent: { idempotencyKey: 'trade-old' } });
});

test('a swipe made while a trade is pending only asks about that one', async () => {
  const { device, screen, submitAggTrade, buy } = setUp();
  device.pending = savedTrade();
  screen.focus();
  await jest.advanceTimersByTimeAsync(0);
  // The record still shows the old trade while the device no longer has it. The press must not
  // turn into a new order.
  device.pending = null;
  expect(await buy()).toBeNull();
  expect(submitAggTrade).not.toHaveBeenCalled();
  expect(screen.record()).toMatchObject({
    pending: null,
    error: 'There is no saved trade to check. Refresh your activity.',
  });
  screen.blur();
});

/**
 * The code is passed twice, so the sentences expected below can't be the server's own text.
 */
const refusal = (status: number, code: string) => new ApiError(status, code, code);

test.each([
  {
    name: 'ran out, and was closed',
    error: refusal(409, 'AGG_QUOTE_EXPIRED'),
    kept: false,
    shown: {
      error: 'That quote ran out before it was sent. Nothing was traded. Check the new price.',
      refusedTrade: { key: 'trade-uuid', quoteId: 'for 5' },
      pending: null,
    },
  },
  {
    name: 'is not allowed in the region',
    error: refusal(409, 'AGG_VENUE_REGION_RESTRICTED'),
    kept: false,
    shown: {
      error: null,
      regionRefusal: {
        key: 'trade-uuid',
        quoteId: 'for 5',
        message: 'This venue is not available in your region.',
      },
    },
  },
  {
    name: 'may have arrived',
    error: new TypeError('Failed to fetch'),
    kept: true,
    shown: {
      error: 'Trade confirmation is unavailable. Check the same trade again.',
      refusedTrade: null,
      pending: { idempotencyKey: 'trade-uuid' },
    },
  },
  {
    name: 'could not be saved',
    error: new Error('Nothing was sent.'),
    kept: false,
    shown: { error: 'Nothing was sent.', pending: null },
  },
])('a trade that $name', async ({ error, kept, shown }) => {
  const { device, screen, submitAggTrade, buy, settle } = await focused();
  submitAggTrade.mockImplementation(async (trade) => {
    // `kept` decides whether the trade is still saved once the submit has failed, which is what a
    // later read of the device will find.
    device.pending = kept ? trade : null;
    throw error;
  });
  expect(await buy()).toBeNull();
  // Lets any read that the attempt started finish, so the message has to outlast it.
  await settle();
  expect(screen.record()).toMatchObject({ submitting: false, ...shown });
  screen.blur();
});

test('a restricted account buys nothing, and hears why', async () => {
  const { server, screen, submitAggTrade, buy } = setUp();
  server.me = { userId: 'ann', accountRestricted: true };
  screen.focus();
  await jest.advanceTimersByTimeAsync(0);
  // The screen lets this attempt start, since it checks only user, turn and running action. The
  // refusal and its text come from the attempt.
  expect(await buy()).toBeNull();
  expect(screen.record()?.error).toBe(ACCOUNT_RESTRICTED_MESSAGE);
  expect(submitAggTrade).not.toHaveBeenCalled();
});

test('leaving while the trade is on its way publishes nothing of it', async () => {
  const { screen, submitAggTrade, buy } = await focused();
  let answer = (_reply: { orderId: string; state: string }) => {};
  submitAggTrade.mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  const trade = buy();
  // Brings the attempt as far as the submit, so that `answer` is the real resolver before the
  // screen is left.
  await jest.advanceTimersByTimeAsync(0);
  screen.blur();
  answer({ orderId: 'o1', state: 'pending' });
  // The caller still gets its order. Only the screen's record stays empty.
  expect(await trade).toMatchObject({ orderId: 'o1' });
  expect(screen.record()).toBeNull();
});

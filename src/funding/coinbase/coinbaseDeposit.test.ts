/*
 * Drives a whole deposit through its public methods, with faked server calls and a faked clock.
 * The open helper builds the deposit, starts it and lets the first preparation finish, so each
 * test begins at a settled state. Tests then press buttons, send page messages or move time, and
 * judge the result by the state, the derived standing and the calls made. Buttons are pressed with
 * the current actions number, as the deposit ignores an outdated one.
 */
import { ApiError } from '../../server/apiError';
import { checkoutStanding, statusTexts, usdcFromServer } from './coinbaseCheckout';
import { createCoinbaseDeposit } from './coinbaseDeposit';
import type { CoinbaseLaunch } from './prepareCheckout';
import { testCheckoutSession, WALLET } from './testCheckout';

const PAGE = 'https://pay.coinbase.com/v2/x';
/**
 * One address serves as both token and wallet, which is enough for these tests.
 */
const CHAIN = { chainId: 137, name: 'Polygon', tokens: [{ symbol: 'USDC', address: WALLET }] };

async function open(
  launch: CoinbaseLaunch = { amount: '25.00' },
  { saved = null as unknown, iPhone = true, canFund = true } = {},
) {
  // The clock starts at zero, so the times set later can be read as time since the start.
  jest.useFakeTimers({ now: 0 });
  // Shared by request and session ids. Creating the deposit without a requestId draws id-1, so the
  // first new session is s1.
  let ids = 0;
  const calls = {
    getMe: async () => ({ userId: 'u1' }),
    getCoinbaseOnrampConfig: async () => ({ testMode: false, minAmount: '5', maxAmount: '500' }),
    getPendingCoinbaseDeposit: async () => ({ session: saved }),
    createCoinbaseDepositSession: jest.fn(
      async (_user: string, _body: unknown) =>
        testCheckoutSession({ sessionId: `s${ids}` }) as unknown,
    ),
    getCoinbaseDepositSession: jest.fn(async () => testCheckoutSession() as unknown),
    getAggDepositAddresses: async () => ({
      ready: true,
      evmAddress: WALLET,
      svmAddress: null,
      supportedChains: [CHAIN],
    }),
    getDepositAddresses: jest.fn(),
    takesApplePay: () => iPhone,
    randomUuid: () => `id-${++ids}`,
    now: Date.now,
    isAppActive: () => true,
    onAppActive: () => () => undefined,
    relaunch: jest.fn(),
  };
  const deposit = createCoinbaseDeposit('ann', launch, calls);
  const close = deposit.open({ canFund, requireFundingMode: async () => 'agg' });
  await settled();
  // Derives flags and texts from the current state, as the screen does, so one expectation can
  // cover both. It must be called again after each change.
  const standing = () => {
    const { checkout, events } = deposit.get();
    if (!checkout) throw new Error('No checkout');
    const now = checkoutStanding(checkout, events);
    return { ...now, ...statusTexts(checkout, now, events.sessionFailed) };
  };
  return { deposit, calls, close, standing };
}

/**
 * Advancing by zero lets pending promises run without bringing the next status check closer.
 */
const settled = () => jest.advanceTimersByTimeAsync(0);
const say = (event: string, data = {}) =>
  JSON.stringify({ eventName: `onramp_api.${event}`, data });

// Funding is refused here too, so needsFunding staying false shows that the missing Apple Pay is
// reported first.
it('offers nothing but the reason where there is no Apple Pay', async () => {
  const { deposit } = await open({ amount: '25.00' }, { iPhone: false, canFund: false });
  const failure =
    'Apple Pay deposits are available on iPhone. Please choose another payment method.';
  expect(deposit.get()).toMatchObject({ failure, needsFunding: false });
  deposit.retry(deposit.get().actions);
  // Preparation resets the state before its first await, so the old failure is gone at once and
  // returns only with the new answer.
  expect(deposit.get().failure).toBeNull();
  await settled();
  expect(deposit.get().failure).toBe(failure);
});

it('repeats a checkout whose answer was lost under its own id, once it may', async () => {
  const { deposit, calls, close } = await open();
  // Closing and opening again keeps the deposit, and with it the request and its id.
  close();
  calls.createCoinbaseDepositSession.mockRejectedValueOnce(
    new ApiError(429, 'LIMITED', 'x', undefined, 30_000),
  );
  deposit.open({ canFund: true, requireFundingMode: async () => 'agg' });
  await settled();
  // Pressed at time zero with 30 seconds to wait, so the count stays at two.
  deposit.retry(deposit.get().actions);
  expect(calls.createCoinbaseDepositSession).toHaveBeenCalledTimes(2);
  // The pause counts as over at its very end, not a millisecond later.
  jest.setSystemTime(30_000);
  deposit.retry(deposit.get().actions);
  await settled();
  const bodies = calls.createCoinbaseDepositSession.mock.calls.map(([, body]) => body);
  expect(bodies).toEqual(Array(3).fill({ requestId: 'id-1', fiatAmount: '25.00' }));
});

// A saved session that can't be read is not the same as none: preparation fails before a new one
// is created.
it('never makes a second checkout while it can’t tell whether one is open', async () => {
  const { deposit, calls } = await open(undefined, { saved: 'x' });
  expect(calls.createCoinbaseDepositSession).not.toHaveBeenCalled();
  expect(deposit.get().failure).toMatch(/^We could not verify your saved payment/);
});

it('takes up an earlier checkout, and replaces it once when asked twice', async () => {
  const saved = testCheckoutSession({ fiatAmount: '40.00', abandoned: true });
  const { deposit, calls, standing } = await open(undefined, { saved });
  expect(standing()).toMatchObject({
    title: 'Saved checkout has a different amount',
    showsPage: false,
    continuesSaved: true,
    startsRequested: true,
  });
  // Read once for both presses. The first raises the number in the state, so the second no longer
  // matches and does nothing.
  const { actions } = deposit.get();
  deposit.replace(actions, '25.00');
  deposit.replace(actions, '25.00');
  await settled();
  // The id is id-2 because id-1 was drawn when the deposit was created, though the saved checkout
  // left it unused.
  expect(calls.createCoinbaseDepositSession.mock.calls).toEqual([
    ['u1', { requestId: 'id-2', fiatAmount: '25.00', replaceSessionId: 's1' }],
  ]);
});

// The amounts still differ, 25.00 against 40.00; acceptance alone turns differs off.
it('goes on at the saved amount when the user accepts it', async () => {
  const saved = testCheckoutSession({ fiatAmount: '40.00' });
  const { deposit, standing } = await open(undefined, { saved });
  deposit.continueSaved(deposit.get().actions);
  expect(standing()).toMatchObject({ differs: false, showsPage: true });
});

it('follows the payment to its end, through failures', async () => {
  const { deposit, calls, standing } = await open();
  calls.getCoinbaseDepositSession.mockRejectedValueOnce(new ApiError(429, 'LIMITED', 'x'));
  // Five seconds is the regular interval, so exactly one check has run and been refused.
  await jest.advanceTimersByTimeAsync(5_000);
  expect(deposit.get().statusNotice).toMatch(/^Payment status checks are temporarily limited/);
  // A refresh by hand respects the pause as well, so no second request goes out.
  deposit.refresh();
  expect(calls.getCoinbaseDepositSession).toHaveBeenCalledTimes(1);

  const done = { sessionId: 's1', status: 'ONRAMP_ORDER_STATUS_COMPLETED' };
  calls.getCoinbaseDepositSession.mockResolvedValue(testCheckoutSession(done));
  // The refusal named no delay, which means a minute's wait. The second check then falls due and
  // finds the payment completed.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(deposit.get().statusNotice).toBeNull();
  expect(standing()).toMatchObject({ title: 'USDC sent to your wallet', checks: false });
  // Another minute without a third request shows that checking stops at a final state.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(calls.getCoinbaseDepositSession).toHaveBeenCalledTimes(2);
});

it('waits no longer for a clock that is set back', async () => {
  const { deposit, calls, close } = await open();
  // Far from zero, so that the clock can be set back three hours without going negative.
  jest.setSystemTime(24 * 3_600_000);
  calls.getCoinbaseDepositSession.mockRejectedValueOnce(new ApiError(429, 'LIMITED', 'x'));
  await jest.advanceTimersByTimeAsync(5_000);
  // The pause was set by the later clock. Measured by the earlier one it would last over three
  // hours, yet a check must follow within the minute.
  jest.setSystemTime(Date.now() - 3 * 3_600_000);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(calls.getCoinbaseDepositSession.mock.calls.length).toBeGreaterThan(1);
  close();

  calls.createCoinbaseDepositSession.mockRejectedValueOnce(new ApiError(429, 'LIMITED', 'x'));
  deposit.open({ canFund: true, requireFundingMode: async () => 'agg' });
  await settled();
  jest.setSystemTime(Date.now() - 3 * 3_600_000);
  // The same holds for the retry button: the wait is a minute, not three hours and a minute.
  expect(deposit.retryWaitMs()).toBe(60_000);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(deposit.retryWaitMs()).toBe(0);
});

it('hears the checkout page, and nobody else', async () => {
  const { deposit, calls, standing } = await open();
  // A wrong sender, broken JSON and a foreign event name: none of them may trigger a status check.
  deposit.handleMessage(say('load_error'), 'https://evil.test/');
  deposit.handleMessage('{', PAGE);
  deposit.handleMessage('{"eventName":"other.cancel"}', PAGE);
  expect(calls.getCoinbaseDepositSession).not.toHaveBeenCalled();

  deposit.handleMessage(say('load_error'), PAGE);
  expect(standing()).toMatchObject({ showsPage: false, reloads: true, replaces: null });
  // Lets the status check finish. While one is under way another is not begun, and the next error
  // could not be verified by it.
  await settled();
  deposit.reload(deposit.get().actions);
  expect(standing().showsPage).toBe(true);

  deposit.handleMessage(say('load_error', { errorCode: 'ERROR_CODE_INIT' }), PAGE);
  // Neither button yet: starting up failed, so a reload is ruled out, and the server has not been
  // heard since the error.
  expect(standing()).toMatchObject({ reloads: false, replaces: null });
  await settled();
  expect(standing().replaces).toBe('live');

  const limit = { errorCode: 'ERROR_CODE_GUEST_TRANSACTION_LIMIT', errorMessage: 'x' };
  deposit.handleMessage(say('session_error', limit), PAGE);
  // The later cancel must not replace the notice about the limit, which tells the user more.
  deposit.handleMessage(say('cancel'), PAGE);
  expect(deposit.get().checkoutNotice).toMatch(/^Coinbase’s guest transaction limit/);
  expect(standing()).toMatchObject({ title: 'Checkout could not continue', replaces: null });
});

it('cuts what arrives to cents', () => {
  // map also passes the index, which usdcFromServer ignores because it takes one parameter.
  const read = ['0', '0.001', '007.5', ' 12.345 ', '1e3', null].map(usdcFromServer);
  expect(read).toEqual([null, null, '7.50', '12.34', null, null]);
});

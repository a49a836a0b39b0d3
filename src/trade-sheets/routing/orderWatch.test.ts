/*
 * Runs the order watch on fake timers and stubbed endpoints, and checks its reading intervals, how
 * it ends, what happens when it is left early, and cancelling. Each watch test gives a list of
 * answers to watched, advances the clock and then looks at the calls and the state. The last test
 * covers routingView and canCancel directly, without a watch.
 */
import type { AggOrder } from '../../server/records/trading';
import { micros, testOrder } from '../../trading/testOrder';
import { canCancel, createOrderWatch } from './orderWatch';
import { routingView } from './routingView';

/**
 * The change is spread last, so a case can override any of the open order's fields.
 */
const open = (change: Partial<AggOrder> = {}) =>
  testOrder({ state: 'pending', terminal: false, filledSizeAtomic: '0', fills: [], ...change });

/**
 * Starts a watch at once, so the first read has already been sent when this returns.
 */
function watched(answers: (Partial<AggOrder> | Error)[]) {
  const setup = {
    // Jest's fake timers move Date.now as well, so advancing them also ages the watch towards its
    // slow phase.
    monotonic: () => Date.now(),
    getMe: jest.fn(async () => ({ userId: 'user' })),
    getAggOrder: jest.fn(async () => {
      // Answers are used up in turn, but the last one stays in the list and is repeated for every
      // later read.
      const answer = answers.length > 1 ? answers.shift() : answers[0];
      // An Error in the list stands for a request that fails, anything else for changes to an open
      // order.
      if (answer instanceof Error) throw answer;
      return { order: open(answer) };
    }),
    getOrder: jest.fn(),
    cancelAggOrder: jest.fn(),
    clearPendingTrade: jest.fn(async () => null),
    consumeTradeHapticFeedback: jest.fn(() => true),
    discardTradeHapticFeedback: jest.fn(),
    playOrderEnd: jest.fn(),
    moneySettled: jest.fn(),
    followOrder: jest.fn(),
  };
  const onEnd = jest.fn();
  const watch = createOrderWatch({ identity: 'me', orderId: 'order', isAgg: true }, setup);
  watch.start(onEnd);
  return { watch, setup, onEnd };
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'info').mockImplementation(() => {});
});
afterEach(() => jest.useRealTimers());

const unresolved = { submissionFailure: { kind: 'unclear', region: false, overdue: false } };
/**
 * The hint of 7 seconds is longer than the usual 2 seconds after a failure, so it sets the wait.
 */
const limited = Object.assign(new Error(), { status: 429, retryAfterMs: 7_000 });
test.each<[string, Partial<AggOrder> | Error, number]>([
  ['a second after it was read', {}, 1_000],
  ['more rarely while the server finds out what became of it', unresolved, 5_000],
  ['two seconds after a failure', new Error(), 2_000],
  ['two seconds after another order’s answer', { orderId: 'other' }, 2_000],
  ['when a busy server allows it', limited, 7_000],
])('an open order is read again %s', async (_case, answer, wait) => {
  const { setup } = watched([answer]);
  // One millisecond short of the wait there is still a single read, and the last millisecond
  // brings the second. Together they pin the interval from both sides.
  await jest.advanceTimersByTimeAsync(wait - 1);
  expect(setup.getAggOrder).toHaveBeenCalledTimes(1);
  await jest.advanceTimersByTimeAsync(1);
  expect(setup.getAggOrder).toHaveBeenCalledTimes(2);
});

test('an order that takes its time is read more rarely, and its owner once', async () => {
  const { setup } = watched([{}]);
  await jest.advanceTimersByTimeAsync(30_000);
  const soon = setup.getAggOrder.mock.calls.length;
  // Reads at 0, 1, 2 and so on up to 30 seconds make 31. The one at 30 seconds switches to the
  // slow pace, so the next 60 seconds hold 60 / 5 = 12 more.
  expect(soon).toBe(31);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(setup.getAggOrder).toHaveBeenCalledTimes(soon + 12);
  expect(setup.getMe).toHaveBeenCalledTimes(1);
});

test('an order that is over frees the way, and is told once', async () => {
  // The order is open on the first read and over on the second, so a minute of fake time must
  // still show just two reads.
  const { watch, setup, onEnd } = watched([{}, { state: 'filled', terminal: true }]);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(onEnd).toHaveBeenCalledTimes(1);
  expect(setup.clearPendingTrade).toHaveBeenCalledWith('user', 'order');
  expect(setup.playOrderEnd).toHaveBeenCalledTimes(1);
  expect(setup.moneySettled.mock.calls).toEqual([['order:order']]);
  watch.stop();
  // The watch already knows that the order is over, so stop has nothing to hand on.
  expect(setup.followOrder).not.toHaveBeenCalled();
  expect(setup.getAggOrder).toHaveBeenCalledTimes(2);
});

test('an answer after the screen was left changes nothing, and others look on', async () => {
  const { watch, setup, onEnd } = watched([{ state: 'filled', terminal: true }]);
  // The first read is on its way but unanswered here. Its answer must find that the run has ended,
  // and as the order was not yet known to be over, followOrder takes it.
  watch.stop();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(onEnd).not.toHaveBeenCalled();
  expect(setup.clearPendingTrade).not.toHaveBeenCalled();
  expect(setup.discardTradeHapticFeedback).toHaveBeenCalledWith('me', 'order');
  expect(setup.followOrder).toHaveBeenCalledWith('order');
});

test('an order whose sheet is left while its end is noted is told all the same', async () => {
  const { watch, setup, onEnd } = watched([{ state: 'filled', terminal: true }]);
  // Stopping from inside the stub hits the gap between the two liveness checks in poll: the money
  // is still reported as settled, but onEnd is no longer called.
  setup.clearPendingTrade.mockImplementation(async () => {
    watch.stop();
    return null;
  });
  await jest.advanceTimersByTimeAsync(60_000);
  expect(onEnd).not.toHaveBeenCalled();
  expect(setup.moneySettled).toHaveBeenCalledWith('order:order');
});

const NOT_CANCELLABLE = Object.assign(new Error(), { code: 'AGG_CANCEL_NOT_AVAILABLE' });
// The last column is what canCancel says afterwards. A rejection leaves cancelMessage null because
// its reason code is put on the order, from which the screen makes the text. "Too late" stays true
// because the reply's terminal flag is not copied to the shown order.
test.each<[string, Partial<AggOrder> | Error, string | null, boolean]>([
  ['received', {}, 'Cancellation request received. The order is still being checked.', true],
  ['too late', { terminal: true }, 'The order is complete. Checking its final result.', true],
  ['refused', { cancelReasonCode: 'AGG_CANCEL_REJECTED' }, null, true],
  ['lost', new Error(), 'Cancellation is not confirmed. The order is still being checked.', true],
  [
    'impossible',
    NOT_CANCELLABLE,
    'This order can’t be canceled. It will finish on its own, and this screen will show the result.',
    false,
  ],
])('a cancellation that is %s', async (_case, answer, message, mayRepeat) => {
  const { watch, setup } = watched([{}]);
  // Lets the first read arrive, well before the next one at a second: cancel does nothing without
  // an order and its owner.
  await jest.advanceTimersByTimeAsync(10);
  setup.cancelAggOrder.mockImplementation(async () => {
    if (answer instanceof Error) throw answer;
    return { order: open(answer) };
  });
  await watch.cancel();
  expect(watch.get().cancelMessage).toBe(message);
  expect(canCancel(watch.get(), true)).toBe(mayRepeat);
});

test('what may rest on the book is told apart from what is under way', () => {
  const limit = { orderType: 'limit', requestedAmountAtomic: micros(20) };
  // Both titles below are for limit orders and differ only in timeInForce, which decides whether
  // the order counts as resting.
  const titleOf = (change: Partial<AggOrder>) => routingView(open(change), true, false).title;
  expect(titleOf({ ...limit, timeInForce: 'GTC' })).toBe('Limit order placed');
  expect(titleOf({ ...limit, timeInForce: 'IOC' })).toBe('Order in progress');
  expect(routingView(open(limit), true, false).rows).toContainEqual({
    label: 'Shares to buy',
    value: '20.00',
  });
  const state = { failed: false, requesting: false, cancelMessage: null };
  // testOrder's own fills are listed twice to get more than one entry, the point at which
  // cancelling is refused.
  const twoFills = open({ fills: [...(testOrder().fills ?? []), ...(testOrder().fills ?? [])] });
  expect(canCancel({ ...state, order: twoFills }, true)).toBe(false);
  expect(canCancel({ ...state, order: open() }, true)).toBe(true);
});

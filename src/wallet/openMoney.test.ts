/*
 * Runs the open-money reader against a small fake server whose state the tests change between
 * reads. Two ways of moving time matter here: advancing the timers moves the clock and fires what
 * is due, while `setSystemTime` moves the clock alone. The second lets a test check the gap
 * between reads, or a clock that was set back, without a timer stepping in.
 */
import type { PendingRedemption } from '../money/redemptions';
import { createOpenMoney, moneyLockCopy, type OpenMoneyRow } from './openMoney';

const claim: PendingRedemption = {
  userId: 'u1',
  venueMarketOutcomeIds: ['a'],
  idempotencyKey: 'redeem-1',
  createdAt: 1,
  redemptionId: 'c1',
};

// A fixed start well above zero matters, because a `readAt` of 0 marks a row that was never read.
beforeEach(() => jest.useFakeTimers({ now: 1_700_000_000_000 }));
afterEach(() => jest.useRealTimers());

/**
 * The saved claim is the one source of candidates unless a listing is made; with null, nothing is
 * known until a refusal forces one.
 */
function setUp(saved: PendingRedemption | null = claim) {
  const server = { state: 'pending', withdrawals: 0 };
  const row = (id: string) => ({
    id,
    userId: 'u1',
    state: server.state,
    terminal: server.state === 'terminal',
  });
  const readClaim = jest.fn(async (id: string): Promise<unknown> => ({ redemption: row(id) }));
  const readWithdrawal = jest.fn(async (id: string) => ({ withdrawal: row(id) }));
  const list = jest.fn(async () => ({
    withdrawals: Array.from({ length: server.withdrawals }, (_, at) => row(`w${at}`)),
  }));
  const settled = jest.fn();
  const money = createOpenMoney({
    now: () => Date.now(),
    isAppActive: () => true,
    getMe: async () => ({ userId: 'u1' }),
    readPendingRedemption: async () => saved,
    readPendingWithdrawal: async () => null,
    getAggRedemption: readClaim,
    getAggRedemptions: async () => ({ redemptions: [] }),
    getAggWithdrawal: readWithdrawal,
    getAggWithdrawals: list,
    moneySettled: settled,
  });
  const open = () => money.moneyStatus('me').open.map(({ id }) => id);
  return { server, readClaim, list, settled, money, open };
}

test('an open claim is followed, at growing steps, until it closes', async () => {
  const { server, readClaim, settled, money, open } = setUp();
  const heard = jest.fn();
  money.subscribeMoneyStatus(heard);
  await money.readOpenMoney('me', 'foreground');
  expect(open()).toEqual(['c1']);
  // The first read is immediate, then come three by timer at 15, 45 and 105 s: four in all. The
  // next is due 120 s later and finds the claim closed.
  await jest.advanceTimersByTimeAsync(15_000 + 30_000 + 60_000);
  expect(readClaim).toHaveBeenCalledTimes(4);
  server.state = 'terminal';
  await jest.advanceTimersByTimeAsync(120_000);
  expect(open()).toEqual([]);
  expect(money.moneyStatus('me').closed).toBe('claim');
  expect(settled.mock.calls).toEqual([['claim:c1']]);
  // True tells listeners that something has closed, not merely that the rows differ.
  expect(heard).toHaveBeenLastCalledWith(true);
  expect(jest.getTimerCount()).toBe(0);
});

test('reads keep their distance', async () => {
  const { readClaim, money } = setUp();
  await money.readOpenMoney('me', 'focus');
  jest.setSystemTime(Date.now() + 10_000);
  await money.readOpenMoney('me', 'focus');
  expect(readClaim).toHaveBeenCalledTimes(1);
  // Now 15 s have passed since the first read, and a gap of exactly 15 s is enough.
  jest.setSystemTime(Date.now() + 5_000);
  await money.readOpenMoney('me', 'focus');
  expect(readClaim).toHaveBeenCalledTimes(2);
});

test('a clock set back by an hour neither stops the reads nor pauses sending', async () => {
  const { server, readClaim, money, open } = setUp();
  // A claim whose first read fails isn't shown as open, yet it is tried again once the 30 s are
  // over.
  readClaim.mockRejectedValueOnce({ status: 429, retryAfterMs: 30_000 });
  await money.readOpenMoney('me', 'foreground');
  await jest.advanceTimersByTimeAsync(30_000);
  expect(open()).toEqual(['c1']);

  // The last read and the end of the pause now both lie an hour ahead. Neither may hold back the
  // read before a send.
  jest.setSystemTime(Date.now() - 3_600_000);
  server.state = 'terminal';
  expect(await money.openMoneyBeforeSend('me')).toEqual([]);
  expect(open()).toEqual([]);
});

test('a timer that comes too soon sets the next one', async () => {
  const { server, money, open } = setUp();
  await money.readOpenMoney('me', 'foreground');
  // The timer still fires after 15 s, but the clock then shows only 10 s since the read. That read
  // is skipped, and unless the spent timer were replaced the claim would stay open for good.
  jest.setSystemTime(Date.now() - 5_000);
  await jest.advanceTimersByTimeAsync(15_000);
  server.state = 'terminal';
  await jest.advanceTimersByTimeAsync(30_000);
  expect(open()).toEqual([]);
});

test('a 429 holds every read, and a read is never waited for beyond 2.5 s', async () => {
  const { readClaim, money } = setUp();
  await money.readOpenMoney('me', 'focus');
  jest.setSystemTime(Date.now() + 15_000);
  readClaim.mockRejectedValueOnce({ status: 429, retryAfterMs: 120_000 });
  await money.readOpenMoney('me', 'focus');
  await jest.advanceTimersByTimeAsync(119_000);
  expect(readClaim).toHaveBeenCalledTimes(2);
  // This read never ends, so the send check gives up after 2.5 s. The claim was last read over two
  // minutes ago, too long to count against sending.
  readClaim.mockReturnValue(new Promise(() => {}));
  await jest.advanceTimersByTimeAsync(1_000);
  expect(readClaim).toHaveBeenCalledTimes(3);
  const asked = money.openMoneyBeforeSend('me');
  await jest.advanceTimersByTimeAsync(2_500);
  expect(await asked).toEqual([]);
});

test('a refusal lists what this device does not know, five at a time', async () => {
  const { server, list, money, open } = setUp(null);
  server.withdrawals = 6;
  await money.readOpenMoney('me', 'focus');
  expect(list).not.toHaveBeenCalled();
  expect(await money.openMoneyBehind('me', { status: 409, code: 'AGG_QUOTE_EXPIRED' })).toEqual([]);
  expect(list).not.toHaveBeenCalled();
  const pending = { status: 409, code: 'AGG_OPERATION_PENDING' };
  // Six withdrawals are listed, but one round reads five rows, so `w5` is left out.
  expect(await money.openMoneyBehind('me', pending)).toHaveLength(5);
  expect(open()).toEqual(['w0', 'w1', 'w2', 'w3', 'w4']);
  // The rows were read just now, so they count without another request.
  expect((await money.openMoneyBeforeSend('me')).length).toBe(5);
  expect(list).toHaveBeenCalledTimes(1);
  money.setMoneyStatusIdentity('you');
  expect(open()).toEqual([]);
});

test('what stands in the way', () => {
  const row = (kind: OpenMoneyRow['kind'], unclear = false): OpenMoneyRow => ({
    kind,
    unclear,
    id: 'x',
    readAt: 1,
  });
  expect(moneyLockCopy([])).toBeNull();
  expect(moneyLockCopy([row('claim', true)])).toMatch(/^Your claim/);
  // A withdrawal outranks a claim, and an unclear withdrawal outranks one that is merely open.
  expect(moneyLockCopy([row('claim'), row('withdrawal')])).toMatch(/^Your withdrawal/);
  expect(moneyLockCopy([row('withdrawal'), row('withdrawal', true)])).toMatch(/^We couldn’t/);
});

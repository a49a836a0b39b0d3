/*
 * Drives a watch by hand through fake timers, with a server whose answer the tests change between
 * reads. Moving the clock by 0 ms lets pending promises finish without passing time, and 15 s
 * bring the next read of an 'agg' account.
 */
import { createIncomingWatch } from './incomingWatch';

const ACCOUNT = { authority: 'agg', userId: 'u1' } as const;

const record = (id: string, change: object = {}) => ({
  type: 'deposit',
  id,
  amountRaw: '25000000',
  tokenSymbol: 'USDC',
  decimals: 6,
  chainId: '137',
  status: 'pending',
  source: 'external_wallet',
  fromAddress: '0xabc',
  txHash: '0x1',
  createdAt: new Date().toISOString(),
  updatedAt: new Date().toISOString(),
  ...change,
});

function open() {
  const held: { deposits: object[]; userId: string } = { deposits: [], userId: 'u1' };
  // Copied at the moment of the call, so a later change of held shows only in the next read.
  const getAggDeposits = jest.fn(async () => ({ ...held }));
  // Date.now has to be taken once the fake timers are set, as happens inside a test; then it moves
  // with them.
  const watch = createIncomingWatch({
    now: Date.now,
    isAppActive: () => true,
    onAppActive: () => () => undefined,
    getAggDeposits: getAggDeposits as never,
    getDeposits: jest.fn(),
  });
  const ids = () => watch.get().rows.map(({ id }) => id.replace('deposit:agg:', ''));
  return { watch, held, getAggDeposits, ids };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('what was there before is not taken for the awaited money, which ends the watch', async () => {
  const { watch, held, getAggDeposits, ids } = open();
  held.deposits = [record('old', { status: 'confirmed' })];
  const openedAt = Date.now();
  watch.arm(ACCOUNT, openedAt);
  await jest.advanceTimersByTimeAsync(0);
  watch.watch(ACCOUNT, { openedAt, since: openedAt });
  await jest.advanceTimersByTimeAsync(0);
  // Arming had already read 'old', so it is no row although it is recent enough.
  expect(ids()).toEqual([]);

  // An amount of zero is no transfer, so 'empty' never becomes a row.
  held.deposits = [record('empty', { amountRaw: '0' }), record('new'), ...held.deposits];
  await jest.advanceTimersByTimeAsync(15_000);
  expect(ids()).toEqual(['new']);

  // An answer for another user makes the read fail; the rows of the last good read stay.
  held.userId = 'u2';
  await jest.advanceTimersByTimeAsync(15_000);
  expect(watch.get()).toMatchObject({ failed: true, rows: [{ confirmed: false }] });

  Object.assign(held, { userId: 'u1', deposits: [record('new', { status: 'confirmed' })] });
  await jest.advanceTimersByTimeAsync(15_000);
  expect(watch.get()).toMatchObject({ failed: false, rows: [{ confirmed: true }] });
  getAggDeposits.mockClear();
  await jest.advanceTimersByTimeAsync(60_000);
  await watch.refresh();
  expect(getAggDeposits).not.toHaveBeenCalled();
});

test('money that arrives while the screen is covered is still the awaited one', async () => {
  const { watch, held, ids } = open();
  const openedAt = Date.now();
  watch.arm(ACCOUNT, openedAt);
  const stop = watch.watch(ACCOUNT, { openedAt, since: openedAt });
  await jest.advanceTimersByTimeAsync(0);
  stop();
  held.deposits = [record('new', { status: 'confirmed' })];
  // The openedAt is the same, so nothing is learned anew; a second look would have put 'new' among
  // the known.
  watch.arm(ACCOUNT, openedAt);
  watch.watch(ACCOUNT, { openedAt, since: openedAt });
  await jest.advanceTimersByTimeAsync(0);
  expect(ids()).toEqual(['new']);
});

test('what was on its way before the user went back is shown to its end', async () => {
  const { watch, held } = open();
  held.deposits = [record('first')];
  const begin = async () => {
    const openedAt = Date.now();
    watch.arm(ACCOUNT, openedAt);
    const stop = watch.watch(ACCOUNT, { openedAt, since: openedAt });
    await jest.advanceTimersByTimeAsync(0);
    return stop;
  };
  const earlier = () => watch.get().earlier.map(({ confirmed }) => confirmed);
  (await begin())();
  let stop = await begin();
  expect(earlier()).toEqual([false]);
  // It was open when this wait began and is followed, so it stays in view once confirmed. The next
  // wait no longer follows it.
  held.deposits = [record('first', { status: 'confirmed' })];
  await jest.advanceTimersByTimeAsync(30_000);
  expect(earlier()).toEqual([true]);
  stop();
  stop = await begin();
  expect(earlier()).toEqual([]);
  stop();
});

test('an amount that never becomes known is not asked for without end', async () => {
  const { watch, held, getAggDeposits } = open();
  held.deposits = [record('odd', { status: 'confirmed', tokenSymbol: 'ODD', decimals: null })];
  watch.watch(ACCOUNT, { openedAt: Date.now(), since: Date.now() });
  // Reads at 0, 15 and so on up to 105 s make eight; the rest of the 300 s brings none.
  await jest.advanceTimersByTimeAsync(300_000);
  expect(getAggDeposits).toHaveBeenCalledTimes(8);
  // The watch never counted as finished, so a read by hand still goes through.
  await watch.refresh();
  expect(getAggDeposits).toHaveBeenCalledTimes(9);
});

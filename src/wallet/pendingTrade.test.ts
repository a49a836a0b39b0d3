/*
 * Runs createPendingTrades on test storage with stubbed server calls, and checks what is read
 * back, sent, kept and deleted. One mock stands in for both ways of sending and both ways of
 * resolving, so a mock without calls shows that none of the four was used. Records are either
 * written straight into the storage or come from a submission.
 */
import { createPendingTrades } from './pendingTrade';
import { createTestStorage } from './testStorage';

/**
 * Ends in the user id "u1", six hex digits to a character: 000075 for "u" and 000031 for "1".
 */
const KEY = 'murn.agg.pending.000075000031';
const trade = {
  userId: 'u1',
  quoteId: 'q1',
  idempotencyKey: 'trade-1',
  conditionId: '0xab',
  outcomeIndex: 0 as const,
  side: 'buy' as const,
  amountAtomic: '1000000',
  venue: 'polymarket',
  createdAt: 1,
};
/**
 * Repeats the trade's own market, side, quote and venue, and its sizeRaw equals amountAtomic; the
 * last case below breaks just that with a size of 2.
 */
const limitOrder = {
  conditionId: '0xab',
  side: 'buy',
  quoteId: 'q1',
  venue: 'polymarket',
  sizeRaw: '1000000',
  timeInForce: 'FAK',
  limitPriceRaw: '500000',
};

function setUp(me = { userId: 'u1', accountRestricted: false }) {
  const storage = createTestStorage();
  const place = jest.fn(async () => ({ orderId: 'o1' }));
  const trades = createPendingTrades({
    storage,
    getMe: async () => me,
    placeAggOrder: place,
    placeAggPositionExit: place,
    resolveAggTradeIntent: place,
    resolveAggLimitIntent: place,
    getAggOrder: async () => ({ order: { orderId: 'o1' } }),
    moneySettled: () => {},
  });
  return { storage, place, trades };
}

beforeEach(() => {
  jest.spyOn(console, 'info').mockImplementation(() => {});
});

test.each([
  ['a market order', trade, null],
  ['a limit order', { ...trade, kind: 'limit', limitOrder }, null],
  ['someone else’s', { ...trade, userId: 'u2' }, 'Saved trade needs'],
  ['an amount of nothing', { ...trade, amountAtomic: '0' }, 'Saved trade needs'],
  ['an exit on no one venue', { ...trade, kind: 'position-exit' }, 'The saved position exit'],
  [
    'a limit order of another size',
    { ...trade, kind: 'limit', limitOrder: { ...limitOrder, sizeRaw: '2' } },
    'The saved limit order',
  ],
])('a saved trade: %s', async (_case, saved, problem) => {
  const { storage, trades } = setUp();
  // Goes past savePendingTrade, so that records which don't pass the checks can be there too.
  await storage.set(KEY, JSON.stringify(saved));
  const read = trades.readPendingTrade('u1');
  if (problem) await expect(read).rejects.toThrow(problem);
  else expect(await read).toEqual(saved);
  // A record that is refused is still not deleted.
  expect(storage.entries.size).toBe(1);
});

test('a trade is deleted only by its order', async () => {
  const { trades, storage } = setUp();
  await trades.submitAggTrade(trade);
  // The other order's id gives null and leaves the record, which is why the next call can still
  // return it.
  expect(await trades.clearPendingTrade('u1', 'o2')).toBeNull();
  expect(await trades.clearPendingTrade('u1', 'o1')).toEqual({ ...trade, orderId: 'o1' });
  expect(storage.entries.size).toBe(0);
});

test('only its owner may send it, and no restricted account a new order', async () => {
  const other = setUp({ userId: 'u2', accountRestricted: false });
  await expect(other.trades.submitAggTrade(trade)).rejects.toThrow('Sign in to the account');
  const restricted = setUp({ userId: 'u1', accountRestricted: true });
  const refused = restricted.trades.submitAggTrade(trade);
  await expect(refused).rejects.toMatchObject({ code: 'ACCOUNT_RESTRICTED' });
  expect([other, restricted].flatMap(({ place }) => place.mock.calls)).toEqual([]);
});

test('a store’s failure stops a new trade, but hides no order of one that is saved', async () => {
  const { trades, storage, place } = setUp();
  const locked = new Error('locked');
  const { set } = storage;
  storage.set = () => Promise.reject(locked);
  await expect(trades.submitAggTrade(trade)).rejects.toBe(locked);
  expect(place).not.toHaveBeenCalled();

  // Fails just the writes that hold an order id: the trade is saved before it is sent, but its
  // order can't be added.
  storage.set = async (key, value) => {
    if (value.includes('orderId')) throw locked;
    return set(key, value);
  };
  expect(await trades.submitAggTrade(trade)).toEqual({ orderId: 'o1' });
  // Now every write fails, yet this key is already on the device, so the order is still returned.
  storage.set = () => Promise.reject(locked);
  expect(await trades.submitAggTrade(trade)).toEqual({ orderId: 'o1' });
  expect(storage.entries.size).toBe(1);
});

/*
 * Runs the trade submitter against a fake store to pin down when a trade is sent, asked about,
 * kept or deleted. The store's read, save and clear share one saved slot, so a test can look at
 * what is left on the device after a success, a refusal or a lost answer. Counts of calls to send
 * and resolve show whether the trade went out or was only asked about.
 */
import { type PendingTrade, validTradeOrderId } from '../money/pendingTrade';
import { ApiError } from '../server/apiError';
import { createTradeSubmitter, type TradeIntentStore } from './tradeSubmitter';

const trade: PendingTrade = {
  userId: 'u1',
  quoteId: 'q1',
  idempotencyKey: 'trade-1',
  conditionId: '0xab',
  outcomeIndex: 0,
  side: 'buy',
  amountAtomic: '1000000',
  venue: 'all',
  createdAt: 1,
};

/**
 * The held trade is what the device starts with, null for none. Entries in change replace the
 * default mocks, which answer with order o1 and a status that is not terminal.
 */
function setUp(held: PendingTrade | null, change: Partial<TradeIntentStore> = {}) {
  const device = { saved: held };
  const reply = async () => ({ orderId: 'o1' });
  const store = {
    read: jest.fn(async () => device.saved),
    save: jest.fn(async (next: PendingTrade) => {
      device.saved = next;
    }),
    send: jest.fn(reply),
    resolve: jest.fn(reply),
    status: jest.fn(async () => ({ orderId: 'o1', terminal: false })),
    clear: jest.fn(async () => {
      device.saved = null;
    }),
    ...change,
  };
  return { device, store, submit: createTradeSubmitter(store).submit };
}

const refusal = (status: number, code: string) => async () => {
  throw new ApiError(status, code, code);
};
/**
 * With a late promise the submitter waits on for the real answer; without one the timeout is
 * passed on as the failure.
 */
const timeout = (late?: Promise<unknown>) =>
  Object.assign(new ApiError(0, 'REQUEST_TIMEOUT', 'late'), { late });

test('one trade at a time: the same one joins, another is turned away', async () => {
  const { submit, store } = setUp(null);
  const first = submit(trade);
  // Another kind field and creation time still count as the same trade, so this call gets the
  // running promise. The next one differs in its key and is rejected at once.
  const same = submit({ ...trade, kind: 'market', createdAt: 2 });
  await expect(submit({ ...trade, idempotencyKey: 'trade-2' })).rejects.toThrow('previous trade');
  expect(await same).toEqual(await first);
  expect(store.send).toHaveBeenCalledTimes(1);
});

test('a saved trade is asked about and never sent again', async () => {
  const known = setUp({ ...trade, orderId: 'o9' });
  // The saved order id is enough for a pending reply, so neither send nor resolve is needed.
  expect(await known.submit(trade)).toEqual({ orderId: 'o9', state: 'pending', source: 'agg' });
  expect(known.store.resolve).not.toHaveBeenCalled();

  const unnamed = setUp(trade);
  await unnamed.submit(trade);
  expect(unnamed.store.send).not.toHaveBeenCalled();
  // The trade was saved without an id, so resolve supplied o1 and the submitter wrote it back.
  expect(unnamed.device.saved?.orderId).toBe('o1');

  const other = setUp({ ...trade, amountAtomic: '2' });
  await expect(other.submit(trade)).rejects.toThrow('previous trade');
});

test('a late answer counts, unless the saved trade changed meanwhile', async () => {
  const late = async (): Promise<never> => {
    throw timeout(Promise.resolve({ orderId: 'o2' }));
  };
  const kept = setUp(null, { send: late });
  expect(await kept.submit(trade)).toEqual({ orderId: 'o2' });
  expect(kept.device.saved?.orderId).toBe('o2');

  // Send empties the slot before its late answer arrives. The submitter rereads the slot after
  // such a detour, finds nothing, and must not write the trade back with o2.
  const gone = setUp(null, {
    send: async () => {
      gone.device.saved = null;
      return late();
    },
  });
  await expect(gone.submit(trade)).rejects.toThrow('changed while confirmation');
  expect(gone.device.saved).toBeNull();
});

// The last column is how often resolve is asked after the failed send. Only the unclear 503 leads
// to a question; the other three failures are passed on, and in all four the saved trade stays as
// it was.
test.each([
  [
    'timed out before it left',
    async () => {
      throw timeout();
    },
    0,
  ],
  [
    'canceled',
    async () => {
      throw Object.assign(new Error(), { name: 'AbortError' });
    },
    0,
  ],
  ['refused for another reason', refusal(409, 'AGG_CONFLICT'), 0],
  ['refused while unclear', refusal(503, 'AGG_EXECUTION_UNAVAILABLE'), 1],
])('a send that was %s', async (_case, send, asked) => {
  const { submit, store, device } = setUp(null, { send, resolve: jest.fn(refusal(500, 'DOWN')) });
  await expect(submit(trade)).rejects.toBeInstanceOf(Error);
  expect(store.resolve).toHaveBeenCalledTimes(asked);
  expect(device.saved).toEqual(trade);
});

test('a refused trade is deleted only when the server closed it unsent', async () => {
  const unsent = { orderId: 'o1', terminal: true, stateReason: 'AGG_NOT_SENT' };
  const expired = refusal(409, 'AGG_QUOTE_EXPIRED');
  // The refusal leads to resolve, which names o1; the status then says it closed unsent, so the
  // slot is cleared. The caller still hears the first refusal.
  const closed = setUp(null, { send: expired, status: async () => unsent });
  await expect(closed.submit(trade)).rejects.toMatchObject({ code: 'AGG_QUOTE_EXPIRED' });
  expect(closed.device.saved).toBeNull();

  // One accepted flag is enough to keep the trade, now with its order id for the next check.
  const accepted = { ...unsent, submissionAccepted: true };
  const open = setUp(null, { send: expired, status: async () => accepted });
  await expect(open.submit(trade)).rejects.toMatchObject({ code: 'AGG_QUOTE_EXPIRED' });
  expect(open.device.saved).toEqual({ ...trade, orderId: 'o1' });

  const region = refusal(409, 'AGG_VENUE_REGION_RESTRICTED');
  // The region mark is saved before resolve is asked, so it survives that call failing with 500.
  const marked = setUp(null, { send: region, resolve: refusal(500, 'DOWN') });
  await expect(marked.submit(trade)).rejects.toMatchObject({ status: 409 });
  expect(marked.device.saved).toEqual({ ...trade, refusal: 'region' });
});

test('a store may answer at once, and one that can’t save ends the submission', async () => {
  const order = { orderId: 'o1' };
  const atOnce = setUp(null, { read: () => null, save: () => {}, send: () => order });
  expect(await atOnce.submit(trade)).toEqual(order);

  const locked = new Error('locked');
  const full = setUp(null, { save: () => Promise.reject(locked) });
  await expect(full.submit(trade)).rejects.toBe(locked);
  expect(full.store.send).not.toHaveBeenCalled();
  // Lets the first save through, as it has no order id yet, and fails the second one, which would
  // record o1 after the send.
  const later = setUp(null, { save: ({ orderId }) => orderId && Promise.reject(locked) });
  await expect(later.submit(trade)).rejects.toBe(locked);
});

test('someone who left sends nothing', async () => {
  const { submit, store, device } = setUp(null);
  // The caller counts as gone as soon as the trade is saved, so the check between saving and
  // sending is the one that stops it.
  await expect(submit(trade, () => device.saved === null)).rejects.toThrow('Your trade is saved.');
  expect(store.send).not.toHaveBeenCalled();
});

test('order ids', () => {
  // The longest id allowed is 256 characters. Dots alone, a blank, a line break and a number are
  // turned away.
  const ids = ['o1', 'x'.repeat(256), 'x'.repeat(257), '.', '..', ' ', 'a\nb', 7];
  expect(ids.map(validTradeOrderId)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
    false,
    false,
  ]);
});

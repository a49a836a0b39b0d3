/*
 * Runs the receipt reader against scripted answers and a fake clock. Each test opens a reader that
 * starts at once, lets time pass in small steps and looks at the state or at which calls were
 * made. The answers are used up one per request, so their order in the list is the order in which
 * the server would give them. The delays of the saving and the market decide what arrives before,
 * during or after a reading.
 */
import type { MarketDetail } from '../../server/records/markets';
import { testMarket } from '../../server/records/testMarket';
import type { AggOrder } from '../../server/records/trading';
import { micros, testOrder } from '../../trading/testOrder';
import { TEST_MARKET } from '../../trading/testQuote';
import type { QuotedSaving } from '../../trading/venueReviewTypes';
import { createReceiptReader } from './receiptReader';

/**
 * Has only the fields that the fitting check reads, hence the cast. A null routeVenue fits any
 * route.
 */
const SAVING = {
  savedUsd: 0.5,
  aloneShares: 9,
  routeVenue: null,
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountAtomic: micros(6.5),
} as QuotedSaving;

const PENDING = { feeState: 'pending', feeAtomic: null, totalCostAtomic: null };

/**
 * An Error in the list makes that request fail. Once the list is empty, further requests get the
 * unchanged filled order.
 */
function open(answers: (Partial<AggOrder> | Error)[], savingMs = 0, marketMs = 0) {
  const later = <T>(value: T, ms: number) =>
    new Promise<T>((resolve) => setTimeout(() => resolve(value), ms));
  const setup = {
    // The server's time stands still, so the order keeps its age, while `monotonic` follows the
    // fake timers and moves the visit from mark to mark.
    now: () => Date.parse('2026-01-05T12:01:00.000Z'),
    monotonic: () => Date.now(),
    getMe: async () => ({ userId: 'user' }),
    getAggOrder: jest.fn(async () => {
      const answer = answers.shift() ?? {};
      if (answer instanceof Error) throw answer;
      return { order: testOrder(answer) };
    }),
    getOrder: jest.fn(),
    getAggInsights: jest.fn(),
    getMarket: jest.fn(() =>
      later(testMarket({ question: 'Rain in Rome?' }) as MarketDetail, marketMs),
    ),
    // Without earlier snapshots no position is worked out, so the insights are not needed for a
    // buy.
    positionSnapshotsFor: () => [],
    clearPendingTrade: jest.fn(async () => null),
    readQuotedSaving: () => later(SAVING, savingMs),
    consumeTradeHapticFeedback: jest.fn(() => false),
    discardTradeHapticFeedback: jest.fn(),
    playOrderEnd: jest.fn(),
    moneySettled: jest.fn(),
  };
  const reader = createReceiptReader({ identity: 'me', orderId: 'order', isAgg: true }, setup);
  reader.start({});
  return { reader, setup };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());
const pass = async (ms: number) => {
  // Small steps with an await between them let promises settle and set new timers on the way, as
  // one reading often plans the next.
  for (let left = ms; left > 0; left -= 100) await jest.advanceTimersByTimeAsync(100);
};

test('a slow saving joins the receipt that is already there', async () => {
  const { reader, setup } = open([{}], 1_000);
  await pass(500);
  // The saving takes 1,000 ms but holds the receipt back for only 300, so at 500 the receipt
  // stands without it.
  expect(reader.get().receipt).toMatchObject({ heading: 'Trade filled', saving: null });
  await pass(1_000);
  expect(reader.get().receipt?.saving).toBe(SAVING);
  expect(setup.clearPendingTrade).toHaveBeenCalledWith('user', 'order');
});

test('the name of a slow market stays, also when it comes amid another reading', async () => {
  // The first receipt appears after the 300 ms wait for the saving, and only then is the market
  // asked, so its name comes at about 4,100 ms. The second reading began at 4,000 and is itself
  // waiting for the saving until 4,300.
  const { reader } = open([PENDING, PENDING], 1_000, 3_800);
  await pass(4_200);
  expect(reader.get().receipt).toMatchObject({ read: 1, card: { title: 'Rain in Rome?' } });
  await pass(1_000);
  // The second receipt is built anew and must take over the name that came while it was being
  // read.
  expect(reader.get().receipt).toMatchObject({ read: 2, card: { title: 'Rain in Rome?' } });
});

test('a market that was named is not asked for its name', async () => {
  const { reader, setup } = open([]);
  // Replaces the run that `open` began before any answer came, so that one never gets as far as
  // asking for the market.
  reader.start({ title: 'Weather' });
  await pass(500);
  expect(reader.get().receipt?.card?.title).toBe('Weather');
  expect(setup.getMarket).not.toHaveBeenCalled();
});

test('fees are read until they are final, and a failure takes nothing away', async () => {
  const { reader, setup } = open([PENDING, PENDING, {}]);
  await pass(60_000);
  // Read at 0, 4 and 10 seconds. The third answer is final, so the marks at 20 and 60 seconds
  // bring no more requests.
  expect(setup.getAggOrder).toHaveBeenCalledTimes(3);
  expect(reader.get().receipt).toMatchObject({ read: 3, financialCheckAvailable: false });

  const broken = open([PENDING, new Error()]);
  await pass(60_000);
  // A failed reading after a receipt plans no other, so the count stays at two and the first
  // receipt remains.
  expect(broken.setup.getAggOrder).toHaveBeenCalledTimes(2);
  expect(broken.reader.get()).toMatchObject({ failed: false, receipt: { read: 1 } });
});

test('an order that can’t be read can be asked for again', async () => {
  const { reader, setup } = open([new Error(), {}]);
  await pass(500);
  expect(reader.get()).toEqual({ receipt: null, failed: true });
  reader.checkAgain();
  // Looking again clears the failure at once, before any answer has come.
  expect(reader.get().failed).toBe(false);
  await pass(500);
  expect(reader.get().receipt?.status).toBe('success');
  // The haptic feedback was not armed here (the mock returns false). It plays because the person
  // asked.
  expect(setup.playOrderEnd).toHaveBeenCalledTimes(1);
});

test('a read that was lost is made up for, at once or when the connection is back', async () => {
  const lost = () => new TypeError('lost');
  const once = open([lost(), {}]);
  await pass(500);
  // One lost request is repeated within the same reading, so no failure is shown.
  expect(once.reader.get().receipt?.status).toBe('success');

  const often = open([lost(), lost(), lost(), {}]);
  await pass(1_500);
  expect(often.reader.get()).toEqual({ receipt: null, failed: true });
  often.reader.connectionBack();
  // The second call must do nothing, since the first has already begun the reading. The four
  // requests counted below prove it.
  often.reader.connectionBack();
  await pass(500);
  expect(often.reader.get()).toMatchObject({ failed: false, receipt: { status: 'success' } });
  expect(often.setup.getAggOrder).toHaveBeenCalledTimes(4);

  // Nobody reports the connection here: the reader's own delays alone get past six lost requests.
  const long = open([...Array.from({ length: 6 }, lost), {}]);
  await pass(30_000);
  expect(long.reader.get().receipt?.status).toBe('success');
});

test('a receipt that was left stays closed, whatever arrives', async () => {
  const { reader, setup } = open([{}]);
  // Stopped before the first answer arrives. That answer is dropped, and the pending trade is left
  // untouched.
  reader.stop();
  await pass(1_000);
  expect(reader.get()).toEqual({ receipt: null, failed: false });
  expect(setup.clearPendingTrade).not.toHaveBeenCalled();
});

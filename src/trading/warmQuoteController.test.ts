/*
 * Runs the controller on a fake clock with a mocked `fetchQuote` and a fresh budget for each
 * setup. The tests feed it through `setInput` and `touch`, let time pass, and then count the
 * requests or call `take`. Several stop one millisecond short of a limit, so a changed constant or
 * comparison shows up at once.
 */
import type { AggQuote, TradeSelection } from '../money/quote';
import { createQuoteBudget } from '../server/quoteBudget';
import { quoteFor, TEST_MARKET } from './testQuote';
import { createWarmQuoteController, type WarmQuoteParams } from './warmQuoteController';

/**
 * The amount is written as '5.0' on purpose: the requests are expected to carry '5'.
 */
const input: TradeSelection = {
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountUsd: '5.0',
  venue: 'polymarket',
};
const onKalshi = { ...input, venue: 'kalshi' };
const evidence = { status: 'quoted', estimatedAvgPrice: 0.5, estimatedShares: 10 } as const;
const params: WarmQuoteParams = {
  scope: 'sheet',
  input,
  venue: 'kalshi',
  venues: ['all', 'polymarket', 'kalshi'],
  enabled: true,
  locked: false,
  blocked: false,
  session: 1,
  evidence,
};
beforeEach(() => jest.useFakeTimers({ now: 1_700_000_000_000 }));
afterEach(() => jest.useRealTimers());
/**
 * The async form also lets promise callbacks run, so a reply can settle and the next timer be set
 * within one call. `pass(0)` is enough for a reply that is ready.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

function setUp(answer: (request: TradeSelection) => Promise<AggQuote> = async (r) => quoteFor(r)) {
  const fetchQuote = jest.fn((request: TradeSelection, _signal: AbortSignal) => answer(request));
  const budget = createQuoteBudget(() => Date.now());
  const warm = createWarmQuoteController({ fetchQuote, budget });
  return { warm, fetchQuote, budget };
}

test('the suggested venue is kept warm, a few times', async () => {
  const { warm, fetchQuote } = setUp();
  warm.setInput(params);
  // One millisecond before the 30 s spacing ends, so only the first request has gone out.
  await pass(29_999);
  expect(fetchQuote.mock.calls.map(([{ venue, amountUsd }]) => [venue, amountUsd])).toEqual([
    ['kalshi', '5'],
  ]);
  // However long the wait, the idle limit stops at three requests. `touch` resets that count, and
  // the fourth goes out at once because the spacing is long over.
  await pass(300_000);
  expect(fetchQuote).toHaveBeenCalledTimes(3);
  warm.touch();
  await pass(0);
  expect(fetchQuote).toHaveBeenCalledTimes(4);
  expect(warm.take(onKalshi)).toHaveProperty('seed');
  // A seed is given out once; the second call finds nothing.
  expect(warm.take(onKalshi)).toBeNull();
});

test.each<[string, Partial<WarmQuoteParams>]>([
  ['no venue', { venue: null }],
  ['the selected venue', { venue: 'polymarket' }],
  ['a submission', { locked: true }],
  ['a sale', { input: { ...input, side: 'sell' } }],
])('nothing is fetched for %s', async (_case, change) => {
  const { warm, fetchQuote } = setUp();
  warm.setInput({ ...params, ...change });
  await pass(60_000);
  expect(fetchQuote).not.toHaveBeenCalled();
});

test.each([
  [0.494, 0.5, false],
  [0.496, 0.5, true],
  [0.496, 0.49, false],
])('a row tapped at %d, %d a share: taken %p', async (estimatedAvgPrice, unitCostUsd, taken) => {
  const { warm } = setUp();
  warm.setInput(params);
  await pass(0);
  const { quote } = quoteFor(onKalshi);
  const seen = { quote: quote && { ...quote, estimatedAvgPrice }, unitCostUsd };
  expect(warm.take(onKalshi, seen) !== null).toBe(taken);
});

test('a young request is handed over, an old one given up', async () => {
  // The reply never settles, so the request stays in flight until it is taken or timed out.
  const { warm, fetchQuote } = setUp(() => new Promise(() => {}));
  warm.setInput(params);
  // An age of exactly 3000 ms is still young enough. The request taken here must stay unaborted,
  // since its new owner waits for it.
  await pass(3000);
  const young = warm.take(onKalshi);
  expect(young).toHaveProperty('adopt.abort.signal.aborted', false);
  await pass(30_000);
  warm.touch();
  // One millisecond too old: `take` aborts this second request and returns null.
  await pass(3001);
  expect(warm.take(onKalshi)).toBeNull();
  expect(fetchQuote.mock.calls.map(([, signal]) => signal.aborted)).toEqual([false, true]);
  warm.dispose();
  expect(jest.getTimerCount()).toBe(0);
});

test('a refused venue rests, until the review shows something new', async () => {
  const { warm, fetchQuote } = setUp(() => Promise.reject({ status: 409, code: 'AGG_CONFLICT' }));
  warm.setInput(params);
  await pass(119_999);
  expect(fetchQuote).toHaveBeenCalledTimes(1);
  // The price moves by 0.006, more than the tolerance of 0.005, which lifts the refusal just
  // before its 120 s are over.
  warm.setInput({ ...params, evidence: { ...evidence, estimatedAvgPrice: 0.506 } });
  await pass(0);
  expect(fetchQuote).toHaveBeenCalledTimes(2);
});

test('a rate limit holds every quote', async () => {
  const { warm, fetchQuote, budget } = setUp(() => Promise.reject({ status: 429 }));
  warm.setInput(params);
  await pass(59_999);
  // One request was sent and one millisecond of the hold is left. The 30 s spacing is already
  // over, so the hold alone delays the next request.
  expect([fetchQuote.mock.calls.length, budget.holdUntil() - Date.now()]).toEqual([1, 1]);
  await pass(1);
  expect(fetchQuote).toHaveBeenCalledTimes(2);
});

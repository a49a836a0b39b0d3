/*
 * Runs the quote controller against a scripted fetchQuote under fake timers, so waits can be
 * checked to the millisecond. Each test builds its own controller with setUp, feeds it inputs,
 * moves the clock with pass, and then compares the amounts asked for and the states published. The
 * budget is a stub, which lets a test see which holds would be shared with other quote users.
 */
import type { AggQuote, BuyQuoteState, TradeSelection } from '../money/quote';
import { type AdoptedQuoteRequest, createBuyQuoteController } from './buyQuoteController';
import { quoteFor, TEST_MARKET } from './testQuote';

const buy = (amountUsd: string, change: Partial<TradeSelection> = {}): TradeSelection => ({
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountUsd,
  venue: 'all',
  ...change,
});
beforeEach(() => jest.useFakeTimers({ now: 1_700_000_000_000 }));
afterEach(() => jest.useRealTimers());

function setUp(
  answer: (selection: TradeSelection) => unknown = (selection) => quoteFor(selection),
) {
  const fetchQuote = jest.fn(async (selection: TradeSelection, _signal: AbortSignal) => {
    const reply = await answer(selection);
    // An answer function may return a failure instead of throwing it: an Error, or an object
    // without a source, is thrown here as fetchQuote would reject.
    if (reply instanceof Error || !(reply as AggQuote).source) throw reply;
    return reply as AggQuote;
  });
  const shown: BuyQuoteState[] = [];
  const budget = { hold: jest.fn() };
  const controller = createBuyQuoteController({
    fetchQuote,
    budget,
    onChange: (state) => shown.push(state),
  });
  // Lists the amounts as fetchQuote received them, after the controller has brought them into its
  // request form.
  const asked = () => fetchQuote.mock.calls.map(([{ amountUsd }]) => amountUsd);
  return { controller, fetchQuote, budget, shown, asked, last: () => shown.at(-1) };
}
/**
 * The async variant also lets promise callbacks run between timers, so pass(0) is enough to
 * deliver a reply that is already settled.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

// Both 1 and 12 are typed in one go, so the debounce restarts and only 12 is sent. Its reply takes
// 1000 ms and arrives after 125 has replaced it, which is why a single ready state is expected.
// The typed 125.0 is asked for as 125.
test('only what was typed last is asked for, and shown', async () => {
  const slow = setUp(async (selection) => {
    if (selection.amountUsd === '12') await new Promise((resolve) => setTimeout(resolve, 1000));
    return quoteFor(selection);
  });
  for (const typed of ['1', '12']) slow.controller.setInput(buy(typed));
  await pass(200);
  slow.controller.setInput(buy('125.0'));
  await pass(2000);
  expect(slow.asked()).toEqual(['12', '125']);
  expect(slow.shown.filter(({ status }) => status === 'ready')).toHaveLength(1);
  expect(slow.last()?.preview?.quoteId).toBe('for 125');
});

// The first quote wants renewal after 100 ms, but the floor of 250 ms holds it back. The renewal
// keeps the old price on show as refreshing. The second quote runs to its end, so its price is
// withdrawn as expired before loading starts. The two loading states at the start come from
// setInput and from the request itself.
test('a quote is renewed when due, and at its end', async () => {
  const { controller, asked, shown } = setUp((selection) =>
    quoteFor(selection, asked().length === 1 ? { refreshAtMs: Date.now() + 100 } : {}),
  );
  controller.setInput(buy('5'), { immediate: true });
  await pass(249);
  expect(asked()).toHaveLength(1);
  await pass(1);
  expect(asked()).toHaveLength(2);
  await pass(60_000);
  expect(asked()).toHaveLength(3);
  expect(shown.map(({ status }) => status)).toEqual([
    'loading',
    'loading',
    'ready',
    'refreshing',
    'ready',
    'expired',
    'loading',
    'ready',
  ]);
});

// If such a time were taken as due, the 250 ms floor would still allow about four requests a
// second.
test('a refresh time before the quote was priced starts no storm', async () => {
  const { controller, asked } = setUp((selection) =>
    quoteFor(selection, { refreshAtMs: Date.now() - 1 }),
  );
  controller.setInput(buy('5'), { immediate: true });
  await pass(29_000);
  expect(asked()).toHaveLength(1);
});

test('a rate limit counts down, then asks again by itself', async () => {
  let limited = true;
  const { controller, asked, shown, budget, last } = setUp((selection) =>
    limited ? { status: 429, retryAfterMs: 3500 } : quoteFor(selection),
  );
  const since = Date.now();
  controller.setInput(buy('5'), { immediate: true });
  await pass(0);
  limited = false;
  // The clock goes back an hour meanwhile: the wait stays what it was.
  jest.setSystemTime(since - 3_600_000);
  // The new input waits behind the limit that the first one met, and its amount is the one sent
  // when the wait ends.
  controller.setInput(buy('6'), { immediate: true });
  await pass(3499);
  expect(asked()).toEqual(['5']);
  // From 3500 ms the first tick comes after 500 ms and the next ones a second apart, giving 4, 3,
  // 2 and 1. States without a number of seconds drop out of the list.
  const seconds = shown.flatMap(({ error }) => /in (\d+)s/.exec(error ?? '')?.[1] ?? []);
  expect(new Set(seconds)).toEqual(new Set(['4', '3', '2', '1']));
  await pass(1);
  expect([asked(), last()?.status]).toEqual([['5', '6'], 'ready']);
  expect(budget.hold).toHaveBeenCalledWith(since + 3500, 'quotes');
});

// The last column counts requests: 4 is the first one plus three automatic retries, 1 means the
// failure is final until someone asks again.
test.each([
  ['no connection', new TypeError('network'), 4],
  ['the provider is down', { status: 503, code: 'AGG_PROVIDER_UNAVAILABLE' }, 4],
  [
    'the engine is down',
    {
      status: 409,
      code: 'AGG_QUOTE_UNAVAILABLE',
      details: { providerStatus: 'engine_unavailable' },
    },
    4,
  ],
  [
    'too few shares',
    {
      status: 409,
      code: 'AGG_QUOTE_UNAVAILABLE',
      details: { providerStatus: 'insufficient_depth' },
    },
    1,
  ],
  ['region', { status: 409, code: 'AGG_VENUE_REGION_RESTRICTED' }, 1],
])('%s: asked in all', async (_case, failure, times) => {
  const { controller, asked, last } = setUp(() => failure);
  controller.setInput(buy('5'), { immediate: true });
  await pass(60_000);
  expect(asked()).toHaveLength(times);
  expect(last()).toMatchObject({ status: 'error', preview: null, retryable: times > 1 });
  // An explicit refresh asks once more even after a failure that is not retried by itself.
  controller.refresh();
  await pass(0);
  expect(asked()).toHaveLength(times + 1);
});

// The reply never settles, not even on abort, so the error has to come from the controller's own
// time limit.
test('a request without an answer is given up', async () => {
  const { controller, fetchQuote, last } = setUp(() => new Promise(() => {}));
  controller.setInput(buy('5'), { immediate: true });
  await pass(15_000);
  expect(fetchQuote.mock.calls[0]?.[1].aborted).toBe(true);
  expect(last()?.error).toBe('The quote request timed out. Try again.');
});

// Covers who owns an adopted request. A usable seed makes it needless, so it is aborted. A seed
// with 4 seconds left is not used, so the request is taken over and no fetch of the controller's
// own is made. After dispose it is aborted and no timer may remain.
test('a quote or request that others have is taken over, or let go', async () => {
  const { controller, asked, last } = setUp();
  const request = (): AdoptedQuoteRequest => ({
    abort: new AbortController(),
    reply: Promise.resolve(quoteFor(buy('5'), { quoteId: 'adopted' })),
  });
  const [spare, used, late] = [request(), request(), request()];
  const seed = quoteFor(buy('4'), { quoteId: 'seed' });
  controller.setInput(buy('4'), { seed, adopt: spare });
  expect([last()?.preview?.quoteId, spare.abort.signal.aborted]).toEqual(['seed', true]);
  const dying = quoteFor(buy('5'), { expiresAtMs: Date.now() + 4000 });
  controller.setInput(buy('5'), { seed: dying, adopt: used });
  await pass(0);
  expect([last()?.preview?.quoteId, used.abort.signal.aborted]).toEqual(['adopted', false]);
  controller.dispose();
  controller.setInput(buy('6'), { adopt: late });
  expect([late.abort.signal.aborted, asked(), jest.getTimerCount()]).toEqual([true, [], 0]);
});

test('nothing is asked while the sheet submits', async () => {
  const { controller, asked, fetchQuote } = setUp();
  controller.setInput(buy('5'), { immediate: true });
  controller.pause();
  expect(fetchQuote.mock.calls[0]?.[1].aborted).toBe(true);
  await pass(60_000);
  expect(asked()).toHaveLength(1);
  controller.resume();
  await pass(0);
  expect(asked()).toHaveLength(2);
  // With no request in flight and nothing falling due in between, a pause leaves nothing to make
  // up for.
  controller.pause();
  controller.resume();
  expect(asked()).toHaveLength(2);
});

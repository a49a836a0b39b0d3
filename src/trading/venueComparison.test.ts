/*
 * Runs the venue comparison controller on a fake clock against scripted replies, and checks which
 * requests go out, in what order, and what the venues show. setUp gives it a budget of its own and
 * two fetch mocks that write to one list. A test calls setInput, lets time pass, then reads sent
 * and shown. The default replies succeed, and a test hands in its own to bring about a failure.
 */
import type { AggQuote, ComparisonRequest, TradeSelection } from '../money/quote';
import { createQuoteBudget } from '../server/quoteBudget';
import type { VenueComparisonParams, VenueComparisonQuotesState } from './comparisonParams';
import { pricedAt, quoteFor, TEST_MARKET } from './testQuote';
import { createVenueComparisonQuotesController } from './venueComparisonController';

/**
 * A priced row whose quote has a null id, in keeping with an answer that can't be executed.
 */
const compared = (venue: string) => ({
  venue,
  status: 'ok',
  quote: { ...pricedAt(venue), id: null },
});
/**
 * Starts from a full quote and takes out the quote and its id. Only kalshi is priced by default,
 * which leaves opinion without a row; change is spread last and so wins.
 */
const comparison = (request: ComparisonRequest, change = {}) => {
  const { quoteId: _id, quote: _quote, ...answer } = quoteFor({ ...request, venue: 'all' });
  const form = { comparisonOnly: true, previewOnly: true, executable: false, warnings: [] };
  return { ...answer, ...form, venueComparisons: [compared('kalshi')], ...change };
};

beforeEach(() => jest.useFakeTimers({ now: 1_700_000_000_000 }));
afterEach(() => jest.useRealTimers());
/**
 * The async form lets promises settle too, so pass(0) is enough for a reply to arrive.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

type Answer<Request> = (request: Request) => unknown;

function setUp(
  compare: Answer<ComparisonRequest> = comparison,
  quote: Answer<TradeSelection> = (request) => quoteFor(request),
) {
  // Both mocks write here, so the order between comparisons and quotes can be checked.
  const sent: string[] = [];
  const answer = <Request>(what: (request: Request) => string, reply: Answer<Request>) =>
    jest.fn(async (request: Request, _signal: AbortSignal) => {
      sent.push(what(request));
      const given = await reply(request);
      // An object with a status but no source is thrown, so a test can write a failure as a plain
      // reply.
      if (typeof given === 'object' && given && 'status' in given && !('source' in given))
        throw given;
      return given as AggQuote;
    });
  let state: VenueComparisonQuotesState | undefined;
  const controller = createVenueComparisonQuotesController({
    fetchQuote: answer(({ venue }) => venue, quote),
    fetchComparisons: answer(() => 'compare', compare),
    budget: createQuoteBudget(() => Date.now()),
    onChange: (next) => {
      state = next;
    },
  });
  const input = {
    conditionId: TEST_MARKET,
    outcomeIndex: 0,
    amountUsd: '5',
    venue: 'polymarket',
  } as const;
  const params: VenueComparisonParams = {
    scope: 'sheet',
    input,
    venues: ['all', 'polymarket', 'kalshi', 'opinion'],
    preview: quoteFor(input),
    owner: 'u1',
    enabled: true,
    prefetch: false,
    primaryBlocked: false,
  };
  // Shows the reason where a row has one and its status otherwise.
  const shown = () =>
    Object.fromEntries(
      Object.entries(state?.quotes ?? {}).map(([venue, row]) => [venue, row.reason ?? row.status]),
    );
  return { controller, params, sent, shown };
}

test('one comparison prices every venue, and is renewed before it ends', async () => {
  const { controller, params, sent, shown } = setUp();
  controller.setInput(params);
  // The selected venue is ready before any reply, since its row comes from the preview.
  expect(shown()).toEqual({ polymarket: 'ready', kalshi: 'loading', opinion: 'loading' });
  await pass(0);
  expect(shown()).toEqual({ polymarket: 'ready', kalshi: 'ready', opinion: 'not_compared' });
  // The renewal goes out at 60,000 ms and not one millisecond sooner. A new preview is handed in
  // first, as a sheet would do that renews its own quote.
  await pass(59_999);
  expect(sent).toEqual(['compare']);
  controller.setInput({ ...params, preview: quoteFor(params.input) });
  await pass(1);
  expect(sent).toEqual(['compare', 'compare']);
});

test('an amount typed again finds its comparison', async () => {
  const { controller, params, sent, shown } = setUp();
  const typed = (amountUsd: string) => {
    const input = { ...params.input, amountUsd };
    return { ...params, input, preview: quoteFor(input) };
  };
  // Three inputs but two comparisons: the second 5 is answered from what the budget remembers.
  for (const amount of ['5', '6', '5']) {
    controller.setInput(typed(amount));
    await pass(0);
  }
  expect([sent, shown().kalshi]).toEqual([['compare', 'compare'], 'ready']);
});

test('a venue with several markets is asked itself', async () => {
  // Two markets match at opinion, so the comparison is followed by a request to that venue alone.
  const matchedMarkets = ['a', 'b'].map((venueMarketId) => ({ venue: 'opinion', venueMarketId }));
  const { controller, params, sent, shown } = setUp((r) => comparison(r, { matchedMarkets }));
  controller.setInput(params);
  await pass(0);
  expect([sent, shown().opinion]).toEqual([['compare', 'opinion'], 'ready']);
});

test('rows that contradict each other price nothing', async () => {
  // The same venue twice: neither row is preferred, and the conflict is shown in place of a price.
  const venueComparisons = [compared('kalshi'), compared('kalshi')];
  const { controller, params, shown } = setUp((r) => comparison(r, { venueComparisons }));
  controller.setInput(params);
  await pass(0);
  expect(shown().kalshi).toBe('conflicting_comparisons');
});

test('a server without comparisons is asked for the route, then for each venue', async () => {
  // The bare 404 marks comparisons as unsupported, so quotes are fetched instead, and only
  // opinion's fails.
  const { controller, params, sent, shown } = setUp(
    () => ({ status: 404, code: 'HTTP_404' }),
    (request) => (request.venue === 'opinion' ? { status: 500 } : quoteFor(request)),
  );
  controller.setInput(params);
  await pass(0);
  expect(sent).toEqual(['compare', 'all', 'kalshi', 'opinion']);
  expect(shown()).toMatchObject({ kalshi: 'ready', opinion: 'comparison_unavailable' });
});

test('a failed comparison is tried once more, then when asked', async () => {
  const { controller, params, sent, shown } = setUp(() => ({ status: 500 }));
  // The preview holds for 600 seconds and the test takes 150, so its end plays no part in what is
  // sent.
  const keep = {
    ...params,
    preview: quoteFor(params.input, { expiresAtMs: Date.now() + 600_000 }),
  };
  controller.setInput(keep);
  await pass(29_999);
  expect([sent.length, shown().kalshi]).toEqual([1, 'comparison_paused']);
  // The one retry falls within these two minutes; it fails as well, and no third request follows
  // by itself.
  await pass(120_000);
  expect(sent).toHaveLength(2);
  controller.refresh();
  await pass(0);
  expect(sent).toHaveLength(3);
  // Asked again at the same instant, a refresh sends nothing more.
  controller.refresh();
  await pass(0);
  expect(sent).toHaveLength(3);
});

test('before the review opens one comparison is all that is fetched', async () => {
  // During prefetch a rate-limited comparison isn't retried, not even over five minutes.
  const { controller, params, sent, shown } = setUp(() => ({ status: 429 }));
  controller.setInput({ ...params, prefetch: true });
  await pass(300_000);
  expect([sent, shown().kalshi]).toEqual([['compare'], 'comparison_paused']);
});

test('the route’s own quote comes first, and nothing follows a closed sheet', async () => {
  const { controller, params, sent, shown } = setUp(() => new Promise(() => {}));
  const input = { ...params.input, venue: 'all' };
  // The route is selected and has no quote yet, so nothing is sent until one is handed in.
  controller.setInput({ ...params, input, preview: null });
  await pass(0);
  expect([sent, shown().kalshi]).toEqual([[], 'loading']);
  const venueComparisons = [compared('kalshi')];
  controller.setInput({ ...params, input, preview: quoteFor(input, { venueComparisons }) });
  // No time has passed: the comparison leaves within setInput, and kalshi is priced by the
  // preview's own row.
  expect([sent, shown().kalshi]).toEqual([['compare'], 'ready']);
  controller.dispose();
  await pass(60_000);
  // The comparison was still in flight, so its timeout has to be cleared along with the wake-up.
  expect([sent, jest.getTimerCount()]).toEqual([['compare'], 0]);
});

/*
 * Runs the two hooks that fetch quotes for a venue review against a mocked server. One test
 * follows the quote fetched ahead for a better venue until the review is locked; the other checks
 * that comparison rows vanish when the review closes. Fake timers let a test decide when delayed
 * work runs.
 */
import { act, renderHook } from '@testing-library/react-native';
import { getBuyQuote, getVenueComparisons } from '../server/endpoints/trading';
import { pricedAt, quoteFor, TEST_MARKET } from './testQuote';
import { useVenueComparisonQuotes } from './useVenueComparisonQuotes';
import { useWarmQuote } from './useWarmQuote';
import type { TradeVenueReviewInput } from './venueReviewTypes';

// The comparison request never settles, so its answer can't change the rows during a test.
jest.mock('../server/endpoints/trading', () => ({
  BUY_QUOTE_VENUES: ['all', 'polymarket', 'kalshi'],
  getBuyQuote: jest.fn(),
  getVenueComparisons: jest.fn(() => new Promise(() => {})),
}));

const input = {
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountUsd: '5',
  venue: 'polymarket',
} as const;
const options = ['all', 'polymarket', 'kalshi'];

beforeEach(() => {
  jest.useFakeTimers();
  // Answers with a quote for whichever selection was asked, so the recorded calls show which venue
  // the hook chose.
  jest.mocked(getBuyQuote).mockImplementation(async (selection) => quoteFor(selection));
});
afterEach(() => jest.useRealTimers());

test('an open review has the better venue’s quote at hand', async () => {
  // The comparison's quote has no id.
  const better = { ...pricedAt('kalshi'), estimatedShares: 11, id: null };
  const preview = quoteFor(input, {
    venueComparisons: [{ venue: 'kalshi', status: 'ok', quote: better }],
  });
  const review: TradeVenueReviewInput = {
    action: 'buy',
    selectedVenue: 'polymarket',
    options,
    preview,
    selectedQuote: preview.quote,
    loading: false,
    refusal: null,
  };
  const { result, rerender } = await renderHook(
    (locked: boolean) => useWarmQuote({ scope: 's', input, review, enabled: true, locked }),
    { initialProps: false },
  );
  // Advancing by 0 ms runs what is already due and lets the mocked quote's promise settle inside
  // act.
  await act(() => jest.advanceTimersByTimeAsync(0));
  // Only the better venue is asked for, not the selected one or 'all'.
  expect(jest.mocked(getBuyQuote).mock.calls.map(([{ venue }]) => venue)).toEqual(['kalshi']);
  expect(result.current.take({ ...input, venue: 'kalshi' })).toHaveProperty('seed');
  // The quote was there a moment ago, so the null after this shows that locking alone withholds
  // it.
  await rerender(true);
  expect(result.current.take({ ...input, venue: 'kalshi' })).toBeNull();
});

test('a closed review shows no rows of its own', async () => {
  const params = {
    scope: 's',
    input,
    venues: options,
    preview: quoteFor(input),
    owner: 'u1',
    prefetch: false,
    primaryBlocked: false,
  };
  const { result, rerender } = await renderHook(
    (enabled: boolean) => useVenueComparisonQuotes({ ...params, enabled }),
    { initialProps: true },
  );
  expect(getVenueComparisons).toHaveBeenCalledTimes(1);
  // The request is still pending, yet both venues have an entry; 'all' has none.
  expect(Object.keys(result.current.quotes)).toEqual(['polymarket', 'kalshi']);
  await rerender(false);
  // Closing must empty the rows even though the other parameters stay the same.
  expect(result.current.quotes).toEqual({});
});

/*
 * Drives the review's step function by hand: each step takes the memory of the one before, a new
 * input and the time, and gives a view and the next memory. The tests cover the wait for a fresh
 * quote, the mark on a price that moved from its estimate, and when a changed price counts as
 * another offer to confirm.
 */
import { tradeAmountAtomic } from '../money/tradeAmounts';
import { openedReview, type ReviewInput, type ReviewMemory, stepReview } from './reviewSteps';
import { pricedAt, quoteFor, TEST_MARKET } from './testQuote';

const now = () => Date.now();
const selection = {
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountUsd: '5',
  venue: 'kalshi',
} as const;
/**
 * One fill carries all the shares, so a changed count stays consistent with its fills.
 */
const quote = (shares: number, price: number) => ({
  ...pricedAt('kalshi'),
  estimatedShares: shares,
  estimatedAvgPrice: price,
  fills: [{ venue: 'kalshi', venueMarketOutcomeId: 'vo', venueMarketId: 'vm', shares }],
});

/**
 * Every call builds a new preview, while a reused input keeps the old one; the first test relies
 * on that difference.
 */
const input = (change: Partial<ReviewInput> = {}): ReviewInput => {
  const preview = quoteFor(selection);
  return {
    action: 'buy',
    selectedVenue: 'kalshi',
    options: ['all', 'polymarket', 'kalshi'],
    preview,
    selectedQuote: preview.quote,
    loading: false,
    refusal: null,
    error: null,
    trade: {
      conditionId: TEST_MARKET,
      outcomeIndex: 0,
      amountAtomic: tradeAmountAtomic('5') ?? '',
    },
    ...change,
  };
};

test('only a quote that came after the review opened ends its wait', () => {
  // A quote is already present here, but awaitFresh keeps the view loading.
  const first = input({ awaitFresh: true });
  let step = stepReview(openedReview(first), first, now());
  expect(step.view).toMatchObject({ loading: true, scanning: false });

  step = stepReview(step.memory, { ...first, loading: true }, now());
  expect(step.view).toMatchObject({ loading: true, scanning: true });

  // Loading has ended with the same preview as before, so the wait goes on.
  step = stepReview(step.memory, first, now());
  expect(step.view.loading).toBe(true);

  // A new preview arrives and awaitFresh is gone, which ends the wait.
  step = stepReview(step.memory, input(), now());
  expect(step.view.loading).toBe(false);
  expect(step.view.model.canConfirm).toBe(true);
});

// From 10 shares to 9.9 is 1% and gets marked; to 9.96 is 0.4% and doesn't. A price from 0.50 to
// 0.51 is marked although the shares are equal.
test.each([
  ['1% fewer shares', quote(9.9, 0.5), 'kalshi'],
  ['0.4% fewer', quote(9.96, 0.5), null],
  ['a cent more a share', quote(10, 0.51), 'kalshi'],
])('a final price with %s than its estimate', (_name, final, marked) => {
  const estimate = { venue: 'kalshi', quote: quote(10, 0.5) };
  // The estimate is put straight into memory, so a single step is enough to compare it with the
  // final price.
  const memory: ReviewMemory = { ...openedReview(input()), estimate };
  const preview = { ...quoteFor(selection), quote: final };
  const { view } = stepReview(memory, input({ preview, selectedQuote: final }), now());
  expect(view.updatedVenue).toBe(marked);
});

// The last number is how often the offer changes. In the first row no step exceeds a cent, yet
// 0.51 ends two cents above the best price of 0.49, which must count once.
test.each([
  ['a buy that creeps up, measured from the best price', 'buy', [0.5, 0.49, 0.495, 0.5, 0.51], 1],
  ['a buy that becomes cheaper, and dear again', 'buy', [0.4, 0.2, 0.4], 1],
  ['a buy that doubles twice', 'buy', [0.2, 0.4, 0.8], 2],
  ['a sale that brings half', 'sell', [0.8, 0.4], 1],
  ['a sale that brings more', 'sell', [0.8, 0.9], 0],
] as const)('%s: “Confirm” is for another offer %#', (_name, action, prices, times) => {
  let memory: ReviewMemory | null = null;
  const offers = prices.map((price) => {
    const preview = quoteFor(selection, { side: action, quote: quote(10, price) });
    // This name hides the clock helper above, so the next line calls Date.now() directly.
    const now = input({ action, preview, selectedQuote: preview.quote });
    const step = stepReview(memory ?? openedReview(now), now, Date.now());
    memory = step.memory;
    return step.view.figures;
  });
  // The first offer is no change, so it is taken off the number of distinct figures.
  expect(new Set(offers).size - 1).toBe(times);
});

import { tradeAmountAtomic } from '../money/tradeAmounts';
import {
  lookedAgain,
  openedReview,
  type ReviewInput,
  type ReviewMemory,
  stepReview,
} from './reviewSteps';
import { pricedAt, quoteFor, TEST_MARKET } from './testQuote';

const now = () => Date.now();
const selection = {
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountUsd: '5',
  venue: 'kalshi',
} as const;
const quote = (shares: number, price: number) => ({
  ...pricedAt('kalshi'),
  estimatedShares: shares,
  estimatedAvgPrice: price,
  fills: [{ venue: 'kalshi', venueMarketOutcomeId: 'vo', venueMarketId: 'vm', shares }],
});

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
  const first = input({ awaitFresh: true });
  let step = stepReview(openedReview(first), first, now());
  expect(step.view).toMatchObject({ loading: true, scanning: false });

  step = stepReview(step.memory, { ...first, loading: true }, now());
  expect(step.view).toMatchObject({ loading: true, scanning: true });

  step = stepReview(step.memory, first, now());
  expect(step.view.loading).toBe(true);

  step = stepReview(step.memory, input(), now());
  expect(step.view.loading).toBe(false);
  expect(step.view.model.canConfirm).toBe(true);
});

test.each([
  ['1% fewer shares', quote(9.9, 0.5), 'kalshi'],
  ['0.4% fewer', quote(9.96, 0.5), null],
  ['a cent more a share', quote(10, 0.51), 'kalshi'],
])('a final price with %s than its estimate', (_name, final, marked) => {
  const estimate = { venue: 'kalshi', quote: quote(10, 0.5) };
  const memory: ReviewMemory = { ...openedReview(input()), estimate };
  const preview = { ...quoteFor(selection), quote: final };
  const { view } = stepReview(memory, input({ preview, selectedQuote: final }), now());
  expect(view.updatedVenue).toBe(marked);
});

test.each([
  ['a buy at 40¢ that costs 41¢', 'buy', 0.4, 0.41, false],
  ['a buy at 40¢ that costs 80¢', 'buy', 0.4, 0.8, true],
  ['a buy at 40¢ that costs 20¢', 'buy', 0.4, 0.2, false],
  ['a sale at 80¢ that brings 40¢', 'sell', 0.8, 0.4, true],
  ['a sale at 80¢ that brings 90¢', 'sell', 0.8, 0.9, false],
] as const)('%s by now', (_name, action, before, after, wanted) => {
  const at = (price: number) => {
    const preview = quoteFor(selection, { side: action, quote: quote(10, price) });
    return input({ action, preview, selectedQuote: preview.quote });
  };
  const first = stepReview(openedReview(at(before)), at(before), now());
  expect(first.view.worsened).toBeNull();
  const second = stepReview(first.memory, at(after), now());
  expect(second.view.worsened).toEqual(wanted ? { from: before, to: after } : null);
  const looked = lookedAgain(second.memory, at(after));
  expect(stepReview(looked, at(after), now()).view.worsened).toBeNull();
});

test('a price that creeps up is measured from the best that was seen', () => {
  const prices = [0.5, 0.49, 0.495, 0.5, 0.51];
  let memory = openedReview(input());
  const worsened = prices.map((price) => {
    const step = stepReview(memory, input({ selectedQuote: quote(10, price) }), now());
    memory = step.memory;
    return step.view.worsened;
  });
  expect(worsened).toEqual([null, null, null, null, { from: 0.49, to: 0.51 }]);
});

/*
 * Pins how refusals and smallest orders are read from raw data, and which failures count as
 * passing. The fixtures are valid as they stand, and the cases change one or a few fields to show
 * which rule turns the result.
 */
import type { TradeSelection } from './quote';
import {
  isTransientQuoteFailure,
  marketMinimumOrderOf,
  minimumOrderOf,
  refusedQuote,
  routeFallbackOf,
} from './quoteRefusals';

/**
 * The shortest text that has the form of a condition id here: 0x and 64 hex digits.
 */
const MARKET = `0x${'ab'.repeat(32)}`;
const selection: TradeSelection = {
  conditionId: MARKET,
  outcomeIndex: 0,
  amountUsd: '1',
  venue: 'all',
};
/**
 * The padded amount is deliberate: a correct reading gives 5.25, so the tests also see the
 * rewriting.
 */
const minimum = {
  venue: 'polymarket',
  venueMarketOutcomeId: 'vo',
  amount: '0005.250000',
  unit: 'shares',
};

test('a venue’s smallest order is read whole or not at all', () => {
  expect(minimumOrderOf(minimum)).toEqual({ ...minimum, amount: '5.25' });
  // The name toString guards against a venue lookup that finds inherited object members; 0.0 has a
  // valid form but no value.
  const bad = [{ venue: 'agg' }, { venue: 'myprize' }, { venue: 'toString' }, { amount: '0.0' }];
  expect(bad.map((change) => minimumOrderOf({ ...minimum, ...change }))).toEqual(
    bad.map(() => null),
  );
  const applies = (change: Partial<TradeSelection>) =>
    minimumOrderOf(minimum, { ...selection, ...change }) !== null;
  // With a venue of its own, the selection must match the order's venue. With all venues, a
  // different outcome id is accepted when the order's id is among the held ones.
  expect(applies({ venue: 'kalshi' })).toBe(false);
  expect(applies({ venueMarketOutcomeId: 'other' })).toBe(false);
  expect(applies({ venueMarketOutcomeId: 'other', heldOutcomeIds: ['vo'] })).toBe(true);
});

test('the market names the smallest order of the selected outcome', () => {
  const entry = {
    ...minimum,
    conditionId: MARKET,
    outcomeIndex: 0,
    tokenId: '77',
    venueMarketId: 'vm',
  };
  // Upper-casing also turns 0x into 0X, so the prefix is put back and just the digits differ in
  // case.
  const market = {
    conditionId: MARKET.toUpperCase().replace('X', 'x'),
    kind: 'binary',
    minimumOrders: [entry, { ...entry, outcomeIndex: 1 }],
    outcomes: [{ id: '77' }, { id: '78' }],
  };
  const read = (change: object) => marketMinimumOrderOf({ ...market, ...change }, selection);
  expect(read({})?.amount).toBe('5.25');
  // Two entries for the same outcome are ambiguous, so neither is used.
  expect(read({ minimumOrders: [entry, entry] })).toBeNull();
  expect(read({ minimumOrders: [{ ...entry, venueMarketId: '..' }] })).toBeNull();
  // In an event with several markets the outcomes are found by condition id, so the token ids of
  // the fixture no longer match until the next case supplies one.
  const event = { kind: 'multi', event: { marketCount: 2 } };
  expect(read(event)).toBeNull();
  expect(read({ ...event, outcomes: [{ id: MARKET }] })?.amount).toBe('5.25');
});

test('why a quote was refused', () => {
  const refusal = (details: object, status = 409) =>
    refusedQuote({ status, code: 'AGG_QUOTE_UNAVAILABLE', details });
  // Of these venues just one kalshi survives: the duplicate, the word all, the number and the
  // unknown name drop out.
  const routeFallback = {
    reason: 'unfundable_route',
    used: true,
    excludedVenues: ['kalshi', 'all', 'kalshi', 7, 'No'],
  };
  const tooSmall = { providerStatus: 'min_order_size_violated', minimumOrder: minimum };
  expect(refusal({ ...tooSmall, routeFallback })).toEqual({
    providerStatus: 'min_order_size_violated',
    retryable: false,
    routeFallback: { ...routeFallback, excludedVenues: ['kalshi'] },
    minimumOrder: { ...minimum, amount: '5.25' },
  });
  // The same minimum order is left out here, because the provider's status does not speak of order
  // size.
  expect(refusal({ providerStatus: 'solver_error', minimumOrder: minimum })).toEqual({
    providerStatus: 'solver_error',
    retryable: true,
    routeFallback: null,
  });
  expect(refusal({ providerStatus: 'Solver error' })).toMatchObject({ providerStatus: null });
  expect(refusal(tooSmall, 503)).toBeNull();
  expect(routeFallbackOf({ ...routeFallback, used: 1 })).toBeNull();
});

// The 429 row fails although its code is on the transient list, since statuses below 500 are
// settled before codes are looked at. HTTP_503 passes by its pattern.
test.each([
  [undefined, true],
  [{ name: 'AbortError' }, false],
  [new TypeError('network'), true],
  [{ status: 0, code: 'REQUEST_TIMEOUT' }, true],
  [{ status: 429, code: 'RATE_LIMITED' }, false],
  [{ status: 503, code: 'AGG_QUOTE_INVALID' }, false],
  [{ status: 503, code: 'HTTP_503' }, true],
])('%p may pass by itself: %p', (failure, passes) =>
  expect(isTransientQuoteFailure(failure)).toBe(passes),
);

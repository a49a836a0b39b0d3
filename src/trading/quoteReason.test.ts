/*
 * Checks the sentences shown when a quote is refused, limited or usable with a caveat. Failures
 * are given as objects, codes and plain text, mostly matched by a fragment, so wording around it
 * can change freely. Later tests put amounts near a limit to show which of several explanations is
 * chosen.
 */
import type { QuoteRefusal } from '../money/quote';
import { venueDisplayName } from '../money/venueNames';
import { routeFallbackNote, shortFillNote } from './quoteNotes';
import {
  closedRefusalReason,
  minimumOrderReason,
  quoteReason,
  refusedQuoteReason,
} from './quoteReason';
import { balanceRefusalReason, minimumRefusalReason, roundRefusalReason } from './refusalReason';
import { emptySide, quoteWarning, venueWarning } from './venueWarnings';

/**
 * A venue minimum in shares, where only the amount differs from case to case.
 */
const minimum = (amount: string) => ({
  venue: 'kalshi',
  venueMarketOutcomeId: 'vo',
  amount,
  unit: 'shares' as const,
});

// The two 503 cases with one code differ only in details.reason, which moves the blame to the
// provider. Unknown codes are told apart by case: lower case reads as a missing route, upper case
// as an outage. "constructor" is here because a plain lookup would find it on every object, and a
// full sentence passes through unchanged.
test.each<[unknown, string | null]>([
  ['ok', null],
  [null, null],
  [new Error('native'), null],
  [{ status: 429 }, 'Too many requests right now'],
  [{ status: 429, details: { bucket: 'quotes' } }, 'Too many quote requests'],
  [{ status: 503, code: 'RATE_LIMITED' }, 'Trading is temporarily unavailable'],
  [
    { status: 503, code: 'RATE_LIMITED', details: { reason: 'provider_rate_limited' } },
    'The trading provider isn’t responding',
  ],
  [{ status: 409, code: 'AGG_ACCOUNT_RESTRICTED' }, 'This account is restricted'],
  ['AGG_SETUP_REQUIRED', 'Trading is unavailable while Murn finishes setup'],
  ['FUNDING_LOST', 'Your trading balance could not be verified'],
  ['HTTP_404', 'This trading feature isn’t available'],
  ['HTTP_418', 'The trade details were not accepted'],
  ['HTTP_000', 'Trading is temporarily unavailable'],
  ['not_listed', 'No route is available'],
  ['constructor', 'No route is available'],
  ['NOT_LISTED', 'Trading is temporarily unavailable'],
  ['The venue is closed today.', 'The venue is closed today.'],
])('%j is told as %j', (failure, text) => {
  const reason = quoteReason(failure);
  if (text === null) expect(reason).toBeNull();
  else expect(reason).toContain(text);
});

// The input is 60 × 5 = 300 characters, so the limit of 220 really cuts it.
test('a server’s long sentence is cut', () => {
  expect(quoteReason('word '.repeat(60))).toHaveLength(220);
  // An inherited property name must not be taken for a known warning.
  expect(quoteWarning('toString')).toBeNull();
});

test('smallest orders', () => {
  // The amounts cover the plural, the singular, a fraction finer than two decimals and a thousands
  // separator. 0.333333 is told as 0.34, since 0.33 would fall below the minimum.
  const told = ['5', '1', '0.333333', '1234.5'].map((amount) =>
    minimumOrderReason(minimum(amount)),
  );
  expect(told).toEqual([
    'Kalshi minimum: 5.00 shares.',
    'Kalshi minimum: 1.00 share.',
    'Kalshi minimum: at least 0.34 shares.',
    'Kalshi minimum: 1,234.50 shares.',
  ]);
  expect(refusedQuoteReason('min_order_size_violated', null, 'buy', minimum('5'))).toBe(told[0]);
  expect(refusedQuoteReason(null)).toContain('No route is available');
});

/**
 * A refusal with no fallback route and no stated minimum, which tests extend as they need.
 */
const refused = (providerStatus: string, change: Partial<QuoteRefusal> = {}): QuoteRefusal => ({
  providerStatus,
  retryable: false,
  routeFallback: null,
  ...change,
});

test('a balance that doesn’t reach', () => {
  const refusal = refused('insufficient_balance');
  // The arguments are the amount asked for, the balance and, where known, the part of it that is
  // usable.
  const why = (amount: string, balance: number, usable?: number) =>
    balanceRefusalReason(refusal, amount, balance, true, usable);
  // All these refusals carry the same status, so the advice depends on the numbers alone. A
  // balance of 10.5 for an amount of 10 suggests a smaller amount, while 12 leaves room enough to
  // point to another venue.
  expect(why('10', 10.5)).toContain('Try a slightly smaller amount.');
  expect(why('10', 12)).toContain('Try another venue.');
  // 7.999 is told as $7.99, because rounding up would name more than can be used.
  expect(why('9', 10, 7.999)).toContain('Try $7.99 or less.');
  expect(why('9', 10, 0.001)).toContain('too small to use');
  expect(why('11', 10)).toContain('doesn’t cover this amount');
  const routeFallback = { reason: 'unfundable_route', used: true, excludedVenues: [] } as const;
  const rerouted = { ...refusal, routeFallback: { ...routeFallback, excludedVenues: [] } };
  // Once a fallback route was used, the balance sentence stays silent even for 11 against 10. The
  // round's own sentence takes over in the next check.
  expect(balanceRefusalReason(rerouted, '11', 10)).toBeNull();
  expect(roundRefusalReason(rerouted, '11', 10)).toContain('This round can’t be funded');
  expect(roundRefusalReason(refused('no_orderbooks'), '1', 10)).toContain('can’t be bought');
  expect(roundRefusalReason(refused('insufficient_depth'), '1', 10)).toBeNull();
});

test('an amount too small, or a book too thin', () => {
  const refusal = refused('min_order_size_violated');
  // No minimum is given with this refusal, so the amount decides: 10 is put down to a thin book,
  // 9.99 to the venue minimum.
  expect(minimumRefusalReason(refusal, 'buy', '10', 50)).toContain(
    'Not enough shares are for sale',
  );
  expect(minimumRefusalReason(refusal, 'buy', '9.99', 50)).toContain('below the venue minimum');
  // Here the minimum is known to be 1 share and 2 are for sale, so size can't be the cause and the
  // lack of buyers is named.
  const small = { ...refusal, minimumOrder: minimum('1') };
  expect(minimumRefusalReason(small, 'sell', '2', 0)).toContain('Not enough buyers');
});

test('notes beside a quote that can be used', () => {
  // The total is used ahead of the subtotal: 8.99 is told, not 8.
  expect(shortFillNote({ totalUsd: 8.99, subtotalUsd: 8 }, '10')).toContain('Only $8.99 of $10.00');
  // Exactly nine tenths of the amount isn't short.
  expect(shortFillNote({ subtotalUsd: 11.7 }, '13')).toBeNull();
  const fills = ['kalshi', 'opinion'].map((venue) => ({
    venue,
    venueMarketOutcomeId: '',
    venueMarketId: '',
    shares: 1,
  }));
  const quote = { estimatedShares: 2, estimatedAvgPrice: 0.5, subtotalUsd: 1, fills };
  const note = (excludedVenues: string[], used = true) =>
    routeFallbackNote(
      { quote, routeFallback: { reason: 'unfundable_route', used, excludedVenues } },
      venueDisplayName,
    );
  expect(note(['predict', 'myriad', 'novig'])).toBe(
    'Best price was on Predict.fun, Myriad and Novig, which can’t be funded from your balance. Showing Kalshi and Opinion.',
  );
  // No note is made where the fallback wasn't used, or where the venues in the quote are the
  // excluded ones themselves.
  expect([note(['novig'], false), note(['kalshi', 'opinion'])]).toEqual([null, null]);
});

test('the warning that matters for a venue', () => {
  const warn = (...reasons: unknown[]) => reasons.map((reason) => ({ venue: 'kalshi', reason }));
  const region = 'Venue not available in your region: US';
  // The region warning comes last in the list and still wins, so the choice goes by weight and not
  // by position.
  expect(venueWarning(warn('low_liquidity', 'halted', region), 'kalshi')).toBe(region);
  expect(venueWarning(warn('bid_only_no_asks'), 'kalshi')).toBeNull();
  expect(venueWarning(warn(''), 'kalshi')).toBe('venue_warning');
  // A null row is passed over. The missing asks matter to a buyer, while the same warning means
  // nothing for a sale.
  expect(emptySide([null, ...warn('bid_only_no_asks')], 'kalshi', 'buy')).toBe('bid_only_no_asks');
  expect(emptySide(warn('bid_only_no_asks'), 'kalshi', 'sell')).toBeNull();
});

test('after a refusal that closed the trade', () => {
  expect(closedRefusalReason({ status: 409, code: 'AGG_QUOTE_EXPIRED' })).toContain('ran out');
});

/*
 * Pins down how one trade is compared across venues, using a fixed clock and made-up totals. The
 * helpers work in layers: totals become a preview, the preview becomes a full input, and the
 * builder turns that into a model whose rows, winner and saving are checked. Cases start from a
 * $55 buy that can be confirmed and override parts of it, so an expectation depends on the few
 * values written beside it. Later cases cover a venue's own price, sales and the legs of a route.
 */
import type { AggQuote, QuoteTotals } from '../money/quote';
import { routeColor, routeLegs, tradeReviewVenueName } from './routeLegs';
import { buildTradeVenueReview, warmVenueFor } from './venueReview';
import type { TradeVenueReviewInput, VenueComparisonQuote } from './venueReviewTypes';

const NOW = 1_000_000;
/**
 * The amount counts millionths, so '55000000' gives a budget of $55. Its whole cents matter,
 * because without a budget no venues are compared.
 */
const MARKET = { conditionId: '0xab', outcomeIndex: 0, amountAtomic: '55000000' };

/**
 * Shares and money are split evenly over the venues named, and naming one twice gives two fills
 * there. The average price stays 0.5 whatever the totals, so expectations about price must be
 * worked out from totalUsd and shares.
 */
const priced = (shares: number, totalUsd: number, ...venues: string[]): QuoteTotals => ({
  estimatedShares: shares,
  estimatedAvgPrice: 0.5,
  subtotalUsd: totalUsd,
  totalUsd,
  fills: venues.map((venue) => ({
    venue,
    venueMarketOutcomeId: 'vo',
    venueMarketId: 'vm',
    shares: shares / venues.length,
    subtotalUsd: totalUsd / venues.length,
    venueFeeUsd: 0,
  })),
});
const compared = (venue: string, quote: QuoteTotals) => ({
  venue,
  status: 'ok',
  quote: { ...quote, id: null },
});
const previewOf = (quote: QuoteTotals, change: Partial<AggQuote> = {}): AggQuote => ({
  ...MARKET,
  source: 'agg',
  quoteId: 'q',
  side: 'buy',
  selectedVenue: 'all',
  status: 'quoted',
  providerStatus: 'ok',
  executable: true,
  previewOnly: false,
  fetchedAtMs: NOW,
  expiresAtMs: NOW + 30_000,
  quote,
  venueComparisons: [],
  matchedMarkets: [],
  ...change,
});

/** A buy of $55 that is quoted at the selected venue, next to what the others would give. */
function review(
  selectedVenue: string,
  quote: QuoteTotals,
  others: Record<string, QuoteTotals>,
  change: Partial<AggQuote> = {},
  input: Partial<TradeVenueReviewInput> = {},
) {
  const venueComparisons = Object.entries(others).map(([venue, totals]) => compared(venue, totals));
  // The overrides come last, so a case can replace even the amount or the side that the preview
  // starts with.
  const preview = previewOf(quote, { selectedVenue, venueComparisons, ...change });
  const asked: TradeVenueReviewInput = {
    action: 'buy',
    selectedVenue,
    options: ['all', 'kalshi', 'polymarket'],
    preview,
    selectedQuote: preview.quote,
    loading: false,
    refusal: null,
    ...input,
  };
  return buildTradeVenueReview(asked, NOW);
}
const rowAt = (model: ReturnType<typeof review>, venue: string) =>
  model.rows.find((row) => row.venue === venue);

// These cases sit on the edges: a quote priced 5000 ms ahead of the clock still holds and one at
// 5001 does not, while an expiry equal to now has already passed.
test.each<[string, boolean, Partial<AggQuote>, Partial<TradeVenueReviewInput>?]>([
  ['holds', true, { fetchedAtMs: NOW + 5000 }],
  ['comes from the future', false, { fetchedAtMs: NOW + 5001 }],
  ['ends now', false, { expiresAtMs: NOW }],
  ['is being replaced', false, {}, { loading: true }],
  ['is only a preview', false, { previewOnly: true }],
  ['is for a venue not on offer', false, {}, { options: ['polymarket'] }],
])('a quote that %s can be confirmed: %p', (_case, canConfirm, change, input = {}) => {
  expect(review('kalshi', priced(100, 50, 'kalshi'), {}, change, input).canConfirm).toBe(
    canConfirm,
  );
});

describe('venues for the same money', () => {
  const selected = priced(100, 55, 'kalshi');
  const beside = (other: QuoteTotals, change?: Partial<AggQuote>) =>
    review('kalshi', selected, { polymarket: other }, change);

  test('more shares at a lower price win', () => {
    // Both venues cost $55, so 110 shares work out at $0.50 each against $0.55 for 100. The other
    // venue wins on shares and on unit price.
    const model = beside(priced(110, 55, 'polymarket'));
    expect(model).toMatchObject({
      bestVenue: 'polymarket',
      worse: { venue: 'polymarket', difference: 10, budgetUsd: 55 },
      contenders: ['polymarket', 'kalshi'],
    });
    expect(model.rows.map(({ venue, difference }) => [venue, difference])).toEqual([
      ['polymarket', 0],
      ['kalshi', 10],
    ]);
    // A compared quote carries no id, so it can be shown but not confirmed as it stands.
    expect(rowAt(model, 'polymarket')?.quote?.id).toBeNull();
    expect(warmVenueFor(model)).toBe('polymarket');
  });

  // Each case breaks a different condition: 100.004 shows the same hundredths as 100, $55.01
  // exceeds the half-cent tolerance, and an amount of 55000001 gives no budget at all.
  test.each<[string, QuoteTotals, Partial<AggQuote>?]>([
    ['a difference that nobody sees', priced(100.004, 55, 'polymarket')],
    ['more than the budget', priced(110, 55.01, 'polymarket')],
    ['no whole cents', priced(110, 55, 'polymarket'), { amountAtomic: '55000001' }],
  ])('%s names no winner', (_case, other, change = {}) => {
    expect(beside(other, change)).toMatchObject({ bestVenue: null, worse: null });
  });

  test('more shares for more money are no better deal', () => {
    const cheap = priced(100, 50, 'kalshi');
    // The extra share costs more per unit: 55 / 101 is about $0.545 against $0.50, so neither
    // venue is plainly better.
    const model = review('kalshi', cheap, { polymarket: priced(101, 55, 'polymarket') });
    expect(model).toMatchObject({ bestVenue: null, worse: null });
  });

  test('a close second is worth a quote ahead', () => {
    // The selected venue is itself the best here, so the helper reaches the runner-up rule instead
    // of returning the winner.
    const second = (shares: number) => warmVenueFor(beside(priced(shares, 55, 'polymarket')));
    // The limit is 0.98 of the active 100 shares and is inclusive: 98 passes, 97.99 does not.
    expect([second(98), second(97.99)]).toEqual(['polymarket', null]);
  });
});

describe('the Auto route', () => {
  const route = priced(110, 55, 'kalshi', 'polymarket');

  test('saves over the best venue alone', () => {
    const others = { kalshi: priced(100, 55, 'kalshi'), polymarket: priced(90, 55, 'polymarket') };
    const model = review('all', route, others);
    expect(model).toMatchObject({ split: true, activeVenue: 'all', bestVenue: null });
    // Buying the route's 110 shares at the best single venue would cost 110 × 0.55 = $60.50, which
    // is $5.50 above the route's $55.
    expect(model.saving).toMatchObject({ venue: 'kalshi', extraShares: 10, savedUsd: 5.5 });
    expect(model.rows.map((row) => row.fewerThanRoute)).toEqual([null, 10, 20]);
    // The smallest saving that counts is one cent: 100.01 × 0.55 = 55.0055 rounds to $55.01,
    // against $55.
    expect(review('all', priced(100.01, 55, 'kalshi', 'polymarket'), others).saving?.savedUsd).toBe(
      0.01,
    );
  });

  test('can’t be compared where no venue fills the order alone', () => {
    // A warning also stops a venue's own price from filling in, so both rows end up unavailable.
    const warnings = ['kalshi', 'polymarket'].map((venue) => ({ venue, reason: 'geo_blocked' }));
    const model = review('all', route, {}, { warnings });
    expect(model).toMatchObject({ uncompared: true, saving: null });
    expect(rowAt(model, 'kalshi')).toMatchObject({
      status: 'unavailable',
      reason: 'region_restricted',
    });
    // With no single venue on offer there is nothing that failed to compare, so the flag stays
    // off.
    expect(review('all', route, {}, {}, { options: ['all'] }).uncompared).toBe(false);
  });

  test('that ends at one venue is shown as that venue', () => {
    // All the fills are at one venue, so no Auto row appears and that venue moves ahead of the
    // first option.
    const model = review('all', priced(100, 55, 'polymarket'), {});
    expect(model).toMatchObject({ split: false, activeVenue: 'polymarket' });
    expect(model.rows.map(({ venue, autoSelected }) => [venue, autoSelected])).toEqual([
      ['polymarket', true],
      ['kalshi', false],
    ]);
  });
});

test('a venue’s own price fills the gap only for the same trade', () => {
  // Expiry one millisecond after now is the shortest that still holds, which leaves the amount as
  // the difference between the cases.
  const own = (amountAtomic: string): VenueComparisonQuote => ({
    status: 'ready',
    reason: null,
    quote: priced(90, 55, 'polymarket'),
    basis: {
      ...MARKET,
      amountAtomic,
      side: 'buy',
      fetchedAtMs: NOW,
      expiresAtMs: NOW + 1,
      source: 'venue',
    },
  });
  const status = (entry?: VenueComparisonQuote) => {
    // An empty record is not the same as none: it says that own prices are being gathered, so a
    // missing entry reads as 'checking'.
    const comparisonQuotes: Record<string, VenueComparisonQuote> = entry
      ? { polymarket: entry }
      : {};
    const model = review('kalshi', priced(100, 55, 'kalshi'), {}, {}, { comparisonQuotes });
    return rowAt(model, 'polymarket')?.status;
  };
  const paused = { status: 'paused', reason: 'not_compared', quote: null, basis: null } as const;
  expect([status(own('55000000')), status(own('54000000')), status(), status(paused)]).toEqual([
    'quoted',
    'unavailable',
    'checking',
    'not_compared',
  ]);
});

test('a sale shows what is held, and compares only whole sales', () => {
  const sale = { side: 'sell', amountAtomic: '10000000' };
  // The route sells 5 shares at each of two venues, one of them not among the options. The amount
  // of 10000000 stands for 10 shares, which a compared venue must match in full.
  const sell = (shares: number) =>
    review(
      'all',
      priced(10, 5, 'kalshi', 'opinion'),
      { polymarket: priced(shares, 5, 'polymarket') },
      sale,
      {
        action: 'sell',
        options: ['all', 'kalshi', 'polymarket'],
        holdings: { kalshi: '7.5' },
      },
    );
  expect(rowAt(sell(10), 'polymarket')?.status).toBe('quoted');
  // Selling 9.99 of 10 shares leaves a remainder, so the quote is dropped although the venue
  // answered without a problem.
  expect(rowAt(sell(9.99), 'polymarket')?.status).toBe('not_compared');
  expect(rowAt(sell(10), 'kalshi')).toMatchObject({
    status: 'in_route',
    routeShares: 5,
    heldShares: 7.5,
  });
});

test('the legs of a route', () => {
  // Each fill has 4 shares and $2, so the repeated venue must merge into one leg of 8 shares, two
  // thirds of the route.
  const quote = priced(12, 6, 'kalshi', 'polymarket', 'kalshi');
  const [first, second, third] = quote.fills;
  if (!first || !second || !third) throw new Error('three fills');
  // A missing fee is not a fee of zero: the cost of that leg becomes unknown too.
  const fills = [first, { ...second, venueFeeUsd: undefined }, third];
  expect(routeLegs({ ...quote, fills }, false)).toMatchObject([
    { venue: 'kalshi', shares: 8, part: 2 / 3, avgPrice: 0.5, costUsd: 4, feeUsd: 0 },
    { venue: 'polymarket', shares: 4, avgPrice: 0.5, costUsd: null, feeUsd: null },
  ]);
  expect(routeLegs(quote, true).map(({ costUsd }) => costUsd)).toEqual([null, null]);
  expect(['all', 'myprize'].map(tradeReviewVenueName)).toEqual(['Auto routing', 'myprize']);
  // The second name is also a property that plain objects inherit, so this checks that it still
  // yields a colour.
  expect([routeColor([], 'kalshi'), routeColor([], 'constructor')]).toEqual(['#059669', '#2563eb']);
});

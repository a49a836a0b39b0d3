/*
 * Checks how held shares become amounts a venue can take, how a thin market caps them, when a sale
 * quote fits what was asked, and what a sale brings after fees. The quote cases start from one
 * good sale of 20 shares at 50 cents and spread a small change over it, so a failing case points
 * at the field it changed. Time is a constant passed in, so expiry does not depend on the real
 * clock.
 */
import type { AggQuote, QuoteTotals, TradeSelection } from '../money/quote';
import {
  dollarAmountAtomic,
  dollarSellShares,
  dollarTargetMatches,
  sellQuoteEstimate,
  sellQuoteFits,
} from './sellQuotes';
import {
  executableSellShares,
  maxSellRemainder,
  percentSellShares,
  pricedShareCap,
  sellDustShares,
} from './sellShares';

/**
 * The sale below expires at NOW + 1 and still fits, while a quote that expires exactly at NOW does
 * not.
 */
const NOW = 1_000_000;

// With hundredths as the step, 12_345_678 millionths lose 5_678, which gives 12.34 and that dust.
// 0.009 is less than one step, so nothing can be sold and all of it is dust. 150,000 is cut to the
// 100,000 limit, and the rest counts as dust too.
test.each([
  [12.345678, '12.34', '12.345678', '0.005678'],
  [3, '3.00', '3', '0'],
  [0.009, null, '0.009', '0.009'],
  [150_000, '100000.00', '100000', '50000'],
  ['nothing', null, null, null],
])('%s held shares sell in the steps of the venue', (held, coarse, fine, dust) => {
  expect(executableSellShares(held, 'polymarket')).toBe(coarse);
  expect(executableSellShares(held, 'kalshi')).toBe(fine);
  expect(sellDustShares(held, 'polymarket')).toBe(dust);
});

test('a part, and what a thin market leaves', () => {
  expect(percentSellShares(10, 'polymarket', 25)).toBe('2.50');
  // A quarter of 30_000 millionths is 7_500, less than the 10_000 of one step, so there is nothing
  // to sell.
  expect(percentSellShares(0.03, 'polymarket', 25)).toBeNull();
  // Without a cap the sale is everything executable, so the 0.005 left over is dust and not a
  // shortage.
  expect(maxSellRemainder(10.005, 'polymarket', null)).toEqual({
    sold: '10',
    remainder: '0.005',
    short: false,
  });
  // The cap of 8 is below the executable 10 and leaves at least a hundredth of a share, and both
  // are needed for `short`.
  expect(maxSellRemainder(10.005, 'polymarket', '8')).toEqual({
    sold: '8',
    remainder: '2.005',
    short: true,
  });
  // The amount asked is in millionths while the estimate is in whole shares. The fixtures are
  // declared further down, which works because this runs only after the module has loaded.
  const filling = (estimatedShares: number, asked: number) => ({
    ...sale,
    amountAtomic: String(asked * 1_000_000),
    quote: { ...totals, estimatedShares },
  });
  expect(pricedShareCap(null, filling(7, 10))).toBe('7');
  // Nine shares priced where eight were asked disproves the cap of seven, so it is dropped. Seven
  // out of seven, below, leaves it standing.
  expect(pricedShareCap('7', filling(9, 8))).toBeNull();
  expect(pricedShareCap('7', filling(7, 7))).toBe('7');
});

const fill = { venue: 'polymarket', venueMarketOutcomeId: 'vo', venueMarketId: 'vm', shares: 20 };
const totals: QuoteTotals = {
  estimatedShares: 20,
  estimatedAvgPrice: 0.5,
  subtotalUsd: 10,
  fills: [fill],
};
const sale: AggQuote = {
  source: 'agg',
  quoteId: 'q',
  side: 'sell',
  conditionId: '0xab',
  outcomeIndex: 0,
  selectedVenue: 'polymarket',
  amountAtomic: '20000000',
  status: 'quoted',
  providerStatus: 'ok',
  executable: true,
  previewOnly: false,
  sellableShares: 20,
  venueMarketOutcomeId: 'vo',
  fetchedAtMs: NOW,
  expiresAtMs: NOW + 1,
  quote: totals,
  venueComparisons: [],
  matchedMarkets: [],
};
/**
 * For a sale `amountUsd` holds shares: '20' here is the 20000000 millionths of the quote.
 */
const selection: TradeSelection = {
  conditionId: '0xab',
  outcomeIndex: 0,
  amountUsd: '20',
  venue: 'polymarket',
  side: 'sell',
  venueMarketOutcomeId: 'vo',
};

// Each case gives a change to the quote and, where needed, one to the selection. The last two
// differ only in `heldOutcomeIds`, which is what lets a fill of outcome v2 count.
test.each<[string, boolean, Partial<AggQuote>, Partial<TradeSelection>?]>([
  ['as asked', true, {}],
  ['expired', false, { expiresAtMs: NOW }],
  ['more than there is', false, { sellableShares: 19 }],
  [
    'fills that fall short of it',
    false,
    { quote: { ...totals, fills: [{ ...fill, shares: 19.99 }] } },
  ],
  [
    'a fill of another outcome',
    false,
    {
      selectedVenue: 'all',
      quote: { ...totals, fills: [{ ...fill, venueMarketOutcomeId: 'v2' }] },
    },
    { venue: 'all' },
  ],
  [
    'a fill of another held outcome',
    true,
    {
      selectedVenue: 'all',
      quote: { ...totals, fills: [{ ...fill, venueMarketOutcomeId: 'v2' }] },
    },
    { venue: 'all', heldOutcomeIds: ['v2'] },
  ],
])('a sale quoted %s', (_case, fits, change, selected = {}) => {
  expect(sellQuoteFits({ ...sale, ...change }, { ...selection, ...selected }, NOW)).toBe(fits);
});

test('selling for a sum of dollars', () => {
  expect([dollarAmountAtomic('5.'), dollarAmountAtomic('100000.01')]).toEqual(['5000000', null]);
  expect(dollarSellShares('5', sale, 'polymarket', NOW)).toBe('10.00');
  // The whole quote is worth 10 dollars, so a cent more cannot be reached.
  expect(dollarSellShares('10.01', sale, 'polymarket', NOW)).toBeNull();
  expect(dollarSellShares('5', sale, 'kalshi', NOW)).toBeNull();
  const worth = (subtotalUsd: number, estimatedShares = 10) =>
    dollarTargetMatches('5', { ...sale, quote: { ...totals, subtotalUsd, estimatedShares } });
  // The quote may not exceed the target and must fall short by less than half a cent: 4.9951
  // passes for 5, but 4.995 does not.
  expect([worth(5), worth(5.01), worth(4.995), worth(4.9951), worth(4.99)]).toEqual([
    true,
    false,
    false,
    true,
    false,
  ]);
});

test('what a sale brings', () => {
  expect(sellQuoteEstimate({ ...totals, venueFeesUsd: 0.5 }).proceedsUsd).toBe(9.5);
  // Fees above the 10 dollar subtotal give null for the proceeds, not a negative sum.
  expect(sellQuoteEstimate({ ...totals, venueFeesUsd: 10.5 })).toEqual({
    venueFeesUsd: 10.5,
    proceedsUsd: null,
  });
  expect(sellQuoteEstimate({ ...totals, fills: [{ ...fill, venueFeeUsd: 1 }] }).proceedsUsd).toBe(
    9,
  );
  // With no fee given in the totals or the fills, both sums are unknown, not zero.
  expect(sellQuoteEstimate(totals)).toEqual({ venueFeesUsd: null, proceedsUsd: null });
});

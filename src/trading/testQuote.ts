/*
 * Makes buy quotes that answer a given selection, for tests. The priced part is fixed at 10 shares
 * for 5 dollars whatever amount was asked, so a test that needs matching sums must pass its own
 * `quote`.
 */
import type { AggQuote, QuoteTotals, TradeSelection } from '../money/quote';
import { tradeAmountAtomic } from '../money/tradeAmounts';

/**
 * Sixty-four hex digits after the prefix.
 */
export const TEST_MARKET = `0x${'ab'.repeat(32)}`;

/**
 * For 'all' there are no fills, as no single venue can be named.
 */
export const pricedAt = (venue: string): QuoteTotals => ({
  estimatedShares: 10,
  estimatedAvgPrice: 0.5,
  subtotalUsd: 5,
  totalUsd: 5,
  fills:
    venue === 'all' ? [] : [{ venue, venueMarketOutcomeId: 'vo', venueMarketId: 'vm', shares: 10 }],
});

/** What the server answers to a request for a buy: half a dollar a share, good for a minute. */
export const quoteFor = (
  { conditionId, amountUsd, venue }: TradeSelection,
  change: Partial<AggQuote> = {},
): AggQuote => ({
  source: 'agg',
  quoteId: `for ${amountUsd}`,
  side: 'buy',
  conditionId,
  outcomeIndex: 0,
  selectedVenue: venue,
  amountAtomic: tradeAmountAtomic(amountUsd) ?? '',
  status: 'quoted',
  providerStatus: 'ok',
  executable: true,
  previewOnly: false,
  fetchedAtMs: Date.now(),
  expiresAtMs: Date.now() + 60_000,
  quote: pricedAt(venue),
  venueComparisons: [],
  matchedMarkets: [],
  ...change,
});

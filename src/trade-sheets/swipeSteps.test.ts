/*
 * Checks what the buy sheet says and how its swipe looks for a given quote and trading record.
 * Each case hands partial facts to texts, which lays them over a verified account with $50 and an
 * untouched quote, then runs the real buyBalance and buyTexts. The swipe helper keeps just the
 * button's part of the result.
 */
import type { AggAccount } from '../money/evidence';
import type { BuyQuoteState } from '../money/quote';
import { initialBuyQuoteState } from '../money/quoteState';
import { quoteFor, TEST_MARKET } from '../trading/testQuote';
import { freshRecord } from '../trading/tradingRecord';
import type { AggTradingState } from '../trading/useAggTrading';
import { buyBalance } from './buy/buyBalance';
import { buyTexts } from './buy/buyTexts';

/**
 * Serves as both the time of the funds check and the current time, so the account's funds are
 * never stale here.
 */
const NOW = Date.parse('2026-01-01T00:00:00Z');
const selection = {
  conditionId: TEST_MARKET,
  outcomeIndex: 0,
  amountUsd: '5',
  venue: 'all',
} as const;
const account: AggAccount = {
  source: 'agg',
  authority: 'agg',
  ready: true,
  reason: null,
  funds: {
    verified: true,
    verifiedAt: new Date(NOW).toISOString(),
    totalUsd: 50,
    availableUsd: 50,
  },
};

/**
 * The overrides are spread last, so a case can replace even the account with null. canSubmit stays
 * false throughout, so no case covers a trade that may be sent.
 */
function texts(quote: Partial<BuyQuoteState>, record: Partial<AggTradingState> = {}) {
  const trading = { ...freshRecord, loading: false, usable: true, account, ...record };
  const state = { ...initialBuyQuoteState(selection), ...quote };
  return buyTexts({
    trading: trading as AggTradingState,
    quote: state,
    preview: state.preview,
    previewRefused: false,
    amount: selection.amountUsd,
    balance: buyBalance(trading as AggTradingState, selection.amountUsd, null),
    venue: selection.venue,
    options: ['all'],
    onlyVenue: null,
    roundClosed: false,
    canSubmit: false,
    now: NOW,
  });
}
const swipe = (...facts: Parameters<typeof texts>) => texts(...facts).swipe;

test('only a quote that may come yet can be asked for again', () => {
  const failed = { status: 'error', error: 'Lost.' } as const;
  expect(swipe({ ...failed, retryable: true }).offersRetry).toBe(true);
  expect(swipe({ ...failed, retryable: false }).offersRetry).toBe(false);
  // Differs from the first case in its message alone: the text of a regional refusal outweighs
  // retryable.
  const region = 'This venue is not available in your region.';
  expect(swipe({ ...failed, error: region, retryable: true }).offersRetry).toBe(false);
});

test('a trade that waits for news of the funds looks like it', () => {
  const ready = { status: 'ready', preview: quoteFor(selection) } as const;
  // Without an account and still loading, the same ready quote has to look busy; with the account
  // known it is blocked and at rest.
  const checking = { account: null, loading: true };
  expect(swipe(ready, checking)).toMatchObject({ tone: 'waiting', busy: true });
  expect(swipe(ready)).toMatchObject({ tone: 'blocked', busy: false });
});

test('what stands in the way now is said before why the last try came to nothing', () => {
  const error = 'That quote ran out. Check the new price.';
  const closed = { status: 'error', error: 'This market has ended.', retryable: false } as const;
  expect(texts({ status: 'ready', preview: quoteFor(selection) }, { error }).error).toBe(error);
  // A quote error hides the error of the last try, but only while there is an account. With
  // account null the record's own error comes first again.
  expect(texts(closed, { error }).error).toBe(closed.error);
  // The account itself comes before any quote.
  expect(texts(closed, { error, account: null }).error).toBe(error);
});

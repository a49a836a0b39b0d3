/*
 * Checks when a quote or a venue comparison may be shown, and how long a quote may stand in for a
 * new request. The cases spread small changes over one valid quote and pass a fixed clock, so the
 * time limits can be tested to the millisecond. A null result means that no problem was found;
 * otherwise the message for the user comes back.
 */
import type { AggQuote, TradeSelection } from './quote';
import {
  seedableQuote,
  seedUntil,
  validateComparisonPreview,
  validatePreview,
} from './quoteChecks';

const NOW = 1_000_000;
/**
 * Mixed capitals on purpose: the quote below carries the id in lower case, so the plain case
 * passes only if the two are matched without regard to case.
 */
const MARKET = `0x${'aB'.repeat(32)}`;
const MISMATCH = 'The quote did not match this selection. Refresh to try again.';
const INCOMPLETE = 'The provider returned an incomplete quote. Refresh to try again.';
const EXPIRED = 'This quote expired. Refresh for current prices.';

const buy: TradeSelection = {
  conditionId: MARKET,
  outcomeIndex: 0,
  amountUsd: '5',
  venue: 'all',
};
const fillAt = (venue: string) => ({
  venue,
  venueMarketOutcomeId: 'vo',
  venueMarketId: 'vm',
  shares: 5,
});
const totals = {
  estimatedShares: 10,
  estimatedAvgPrice: 0.5,
  subtotalUsd: 5,
  fills: [fillAt('kalshi'), fillAt('polymarket')],
};
const quote: AggQuote = {
  source: 'agg',
  quoteId: 'q',
  side: 'buy',
  conditionId: MARKET.toLowerCase(),
  outcomeIndex: 0,
  selectedVenue: 'all',
  amountAtomic: '5000000',
  status: 'quoted',
  providerStatus: 'ok',
  executable: true,
  previewOnly: false,
  fetchedAtMs: NOW,
  expiresAtMs: NOW + 30_000,
  quote: totals,
  venueComparisons: [],
  matchedMarkets: [{ venue: 'kalshi' }],
};
/**
 * Has no quote id, and writes as '5.00' what the selection calls '5', so the amounts have to be
 * compared by value.
 */
const preview = { previewOnly: true, executable: false, quoteId: undefined, amountUsd: '5.00' };

// The columns are the case, the expected message, the change to the quote and an optional change
// to the selection. Neighbouring rows mark the limits: a fetch time 5000 ms ahead of the clock
// passes and 5001 does not.
test.each<[string, string | null, object | null, Partial<TradeSelection>?]>([
  ['an executable quote', null, {}],
  ['the same amount written otherwise', null, {}, { amountUsd: '5.00' }],
  ['a preview without an id', null, preview],
  ['a preview of another amount', MISMATCH, { ...preview, amountUsd: '6' }],
  ['nothing', MISMATCH, null],
  ['no id', MISMATCH, { quoteId: '' }],
  ['another side', MISMATCH, { side: 'sell' }],
  ['another venue', MISMATCH, { selectedVenue: 'kalshi' }],
  ['a fill elsewhere', MISMATCH, { selectedVenue: 'kalshi' }, { venue: 'kalshi' }],
  ['no prices, nothing to expire', null, { quote: null, expiresAtMs: null }],
  ['prices that never expire', EXPIRED, { expiresAtMs: null }],
  ['expired now', EXPIRED, { expiresAtMs: NOW }],
  ['priced just ahead of the clock', null, { fetchedAtMs: NOW + 5000 }],
  ['priced too far ahead', INCOMPLETE, { fetchedAtMs: NOW + 5001 }],
  ['totals left out', INCOMPLETE, { quote: undefined }],
  ['a share above a dollar', INCOMPLETE, { quote: { ...totals, estimatedAvgPrice: 1.01 } }],
  ['a fill of nothing', INCOMPLETE, { quote: { ...totals, fills: [null] } }],
  ['rows that are none', INCOMPLETE, { venueComparisons: [{ venue: 'kalshi' }] }],
  ['warnings without a reason', INCOMPLETE, { warnings: [{ venue: 'kalshi' }] }],
])('a quote with %s', (_case, problem, change, selected = {}) => {
  // A null change sends null itself as the answer, not an unchanged quote.
  const answer = change && { ...quote, ...change };
  expect(validatePreview(answer, { ...buy, ...selected }, NOW)).toBe(problem);
});

const row = { venue: 'kalshi', status: 'ok', reason: null, quote: null };
/**
 * Takes both keys out entirely. The comparison cases below show that a `quoteId` key is refused
 * even when it holds undefined.
 */
const { quoteId: _id, quote: _quote, ...unquoted } = quote;
/**
 * Its expiry lies exactly at the longest life allowed, as one more millisecond is refused below.
 */
const comparison = {
  ...unquoted,
  comparisonOnly: true,
  previewOnly: true,
  executable: false,
  venueComparisons: [row],
  warnings: [],
  expiresAtMs: NOW + 300_000,
};

test.each([
  ['whole', null, {}],
  ['one with an id', 'did not match', { quoteId: undefined }],
  ['one that lives too long', 'incomplete', { expiresAtMs: NOW + 300_001 }],
  ['an old one', 'expired', { expiresAtMs: NOW }],
  [
    'a row filled elsewhere',
    'incomplete',
    { venueComparisons: [{ ...row, quote: { ...totals, id: null } }] },
  ],
  ['a row that could be executed', 'incomplete', { venueComparisons: [{ ...row, quoteId: 'q' }] }],
])('a comparison: %s', (_case, problem, change) => {
  const found = validateComparisonPreview({ ...comparison, ...change }, buy, NOW);
  if (problem) expect(found).toContain(problem);
  else expect(found).toBeNull();
});

test('a quote stands in for a request until a fresher one is due, never close to its end', () => {
  // Gives the time left from NOW. A refresh due in 10 seconds sets the end; one already past is
  // ignored and leaves 20 seconds. An expiry in 12 seconds leaves 7, so 5 are kept back. The
  // unchanged expiry of 30 seconds would leave 25 by that rule, so the 20 comes from a limit of
  // its own.
  const until = (change: Partial<AggQuote>) => seedUntil({ ...quote, ...change }) - NOW;
  expect([
    until({ refreshAtMs: NOW + 10_000 }),
    until({ refreshAtMs: NOW - 1 }),
    until({ expiresAtMs: NOW + 12_000 }),
  ]).toEqual([10_000, 20_000, 7_000]);
  // At 20 seconds after the fetch the quote no longer serves, so the end itself is excluded.
  const seeds = (change: Partial<AggQuote>, at = NOW, selection = buy) =>
    seedableQuote({ ...quote, ...change }, selection, at);
  expect([seeds({}), seeds({}, NOW + 20_000), seeds({ status: 'other' })]).toEqual([
    true,
    false,
    false,
  ]);
  expect(seedableQuote(null, buy, NOW)).toBe(false);
});

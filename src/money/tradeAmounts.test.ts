/*
 * Tests how typed and held amounts become exact trade amounts, how a held outcome is found, what a
 * locked trade says and when a quote may be executed. The execution cases share a valid account,
 * selection and quote, and each changes a few fields, so a refusal can be traced to them. Time is
 * passed in as a fixed value, which keeps the expiry cases independent of the real clock.
 */
import type { AggAccount } from './evidence';
import type { AggQuote, TradeSelection } from './quote';
import {
  centsForPercent,
  executableTrade,
  floorCents,
  heldOutcomeIndex,
  isDefiniteRefusal,
  lockedTradeLabel,
  positionExitQuoteMatches,
  sellAmountForPercent,
  sellOutcomeHint,
  sellPositionAmount,
  tradeAmountAtomic,
} from './tradeAmounts';

const outcomes = (...names: string[]) => names.map((name) => ({ name }));

// A seventh decimal is refused, not rounded, and zero in any spelling gives null. Leading zeros
// vanish: "007.25" becomes 7250000 millionths.
test.each([
  ['0', null],
  ['.000', null],
  ['.', null],
  ['1.', '1000000'],
  ['.5', '500000'],
  ['007.25', '7250000'],
  ['1.1234567', null],
  ['-1', null],
  ['1e3', null],
  [' 1', null],
])('%p typed is %p', (text, atomic) => {
  expect(tradeAmountAtomic(text)).toBe(atomic);
});

test('amounts never come out higher than what there is', () => {
  // 0.29 is the telling case: 0.29 * 100 is 28.999999999999996 in floating point, so plain
  // flooring would lose a cent.
  expect([1.239, 1.235, 0.29].map(floorCents)).toEqual([1.23, 1.23, 0.29]);
  expect(sellAmountForPercent(10, 25)).toBe('2.500000');
  // Half of one millionth divides down to zero, which counts as nothing to sell.
  expect(sellAmountForPercent(0.000001, 50)).toBeNull();
  // This number prints as "1e-7", a form the decimal pattern does not take.
  expect(sellAmountForPercent(1e-7, 100)).toBeNull();
  // In millionths this is 9007199254740992, one above the largest safe integer.
  expect(sellAmountForPercent(9007199254.740992, 100)).toBeNull();
  // Half is 6.172800, and the last four decimals are cut off.
  expect(centsForPercent(12.3456, 50)).toBe('6.17');
  expect(centsForPercent(0.004, 100)).toBeNull();
  // Text may carry an exponent or trailing zeros, and 0.1 + 0.2 must come out as 0.3 in spite of
  // its floating-point tail.
  const shares = ['12.5000', 3, '1e2', 0.1 + 0.2, 0, '-1', 'abc', null].map(sellPositionAmount);
  expect(shares).toEqual(['12.5', '3', '100', '0.3', null, null, null, null]);
});

test('which outcome is held', () => {
  expect(heldOutcomeIndex(outcomes('No', 'Yes'), 'no')).toBe(1);
  expect(heldOutcomeIndex(outcomes('Lakers', 'Celtics'), 'celtics')).toBe(1);
  // Three outcomes give no side, even though one name fits.
  expect(heldOutcomeIndex(outcomes('A', 'B', 'C'), 'A')).toBeNull();
  // Both names match when letter case is ignored, so neither can be chosen.
  expect(heldOutcomeIndex(outcomes('A', 'a'), 'a')).toBeNull();
  const market = { conditionId: '0xAB', outcomes: outcomes('Up', 'Down') };
  // The three condition ids differ only in letter case and still count as one market.
  expect(sellOutcomeHint('0xab', { conditionId: '0xaB', outcome: 'Down' }, market)).toBe(1);
  expect(sellOutcomeHint('0xac', { conditionId: '0xaB', outcome: 'Down' }, market)).toBeNull();
});

test('what a locked trade says, and which refusals are final', () => {
  const flags = { restricted: false, notReady: false, fallback: 'Trade' };
  const label = (text: string, change = {}) => lockedTradeLabel(text, { ...flags, ...change });
  // The message about the region wins over the restricted flag, which would give another label.
  expect(label('Not in your Region', { restricted: true })).toBe('Unavailable in your region');
  expect(label('Too many quote requests right now')).toBe('Too many quotes — wait');
  // The pattern ends at a word boundary, so a longer word falls through to the fallback.
  expect(label('Too many requestsx')).toBe('Trade');
  expect(isDefiniteRefusal({ status: 429, code: 'ANY' })).toBe(true);
  // This code is final together with status 409; with 404 the pair is not listed.
  expect(isDefiniteRefusal({ status: 404, code: 'AGG_QUOTE_EXPIRED' })).toBe(false);
  expect(isDefiniteRefusal({ code: 'AGG_QUOTE_EXPIRED' })).toBe(false);
});

describe('a quote may be executed', () => {
  const now = Date.parse('2026-05-01T12:00:00Z');
  const at = new Date(now).toISOString();
  const account: AggAccount = {
    source: 'agg',
    authority: 'agg',
    ready: true,
    reason: null,
    funds: { verified: true, verifiedAt: at, totalUsd: 10, availableUsd: 10 },
  };
  // Cash amounts are null while managedFunds is present, the combination in which a buy is allowed
  // without a local cash check.
  const unknownCash: AggAccount = {
    ...account,
    executionReady: true,
    managedFunds: {
      basis: 'agg_managed_v1',
      observedAt: at,
      cashAsOf: null,
      totalUsd: null,
      availableUsd: null,
      unclassifiedGroups: 0,
      issues: [],
    },
  };
  const buy: TradeSelection = {
    conditionId: '0xab',
    outcomeIndex: 0,
    amountUsd: '10',
    venue: 'all',
  };
  // The valid starting point. Its conditionId differs from the selection's in letter case, and it
  // expires one millisecond after now, the shortest life that still passes.
  const quote: AggQuote = {
    source: 'agg',
    quoteId: 'q',
    side: 'buy',
    conditionId: '0xAB',
    outcomeIndex: 0,
    selectedVenue: 'all',
    amountAtomic: '10000000',
    status: 'quoted',
    providerStatus: 'ok',
    executable: true,
    previewOnly: false,
    fetchedAtMs: now,
    expiresAtMs: now + 1,
    quote: null,
    venueComparisons: [],
    matchedMarkets: [],
  };

  // An optional last entry replaces the default account. In the case beyond the cash, quote and
  // selection both ask for 11, so the amounts agree and only the 10 available can cause the
  // refusal.
  test.each<[string, boolean, Partial<AggQuote>, Partial<TradeSelection>, AggAccount?]>([
    ['as asked', true, {}, {}],
    ['expired', false, { expiresAtMs: now }, {}],
    ['another outcome', false, { outcomeIndex: 1 }, {}],
    ['another amount', false, { amountAtomic: '10000001' }, {}],
    ['only a preview', false, { previewOnly: true }, {}],
    ['beyond the cash', false, { amountAtomic: '11000000' }, { amountUsd: '11' }],
    [
      'a sale needs no cash',
      true,
      { side: 'sell', amountAtomic: '11000000' },
      { side: 'sell', amountUsd: '11' },
    ],
    ['cash unknown: the server decides', true, {}, {}, unknownCash],
  ])('%s: %p', (_case, executable, quoted, selected, owner = account) => {
    expect(executableTrade(owner, { ...quote, ...quoted }, { ...buy, ...selected }, now)).toBe(
      executable,
    );
  });

  test('a position exit sells one fill of the held position, and no more than asked', () => {
    const held = { venue: 'kalshi', venueMarketOutcomeId: 'vo' };
    const exit: TradeSelection = { ...buy, ...held, side: 'sell', amountUsd: '2' };
    // Builds a sale quote whose single fill and estimated shares agree, so that the share count
    // and the sellable count are what the cases vary.
    const priced = (shares: number, sellableShares = 2): AggQuote => ({
      ...quote,
      side: 'sell',
      selectedVenue: 'kalshi',
      venueMarketOutcomeId: 'vo',
      venueMarketId: 'vm',
      sellableShares,
      quote: {
        estimatedShares: shares,
        estimatedAvgPrice: 0.5,
        subtotalUsd: shares / 2,
        fills: [{ ...held, venueMarketId: 'vm', shares }],
      },
    });
    expect(positionExitQuoteMatches(priced(2), exit)).toBe(true);
    // Three shares can be sold, but a fill of 2.1 exceeds the 2 asked for.
    expect(positionExitQuoteMatches(priced(2.1, 3), exit)).toBe(false);
    // The fill of 1 would do; the refusal comes from 1.9 sellable shares against 2 requested.
    expect(positionExitQuoteMatches(priced(1, 1.9), exit)).toBe(false);
    expect(positionExitQuoteMatches(priced(2), { ...exit, venue: 'all' })).toBe(false);
  });
});

/*
 * Checks how a market and its side are named on the way from purchase to receipt and sale. The
 * fixtures build on one another: a plain binary market, an event that has it as an answer, a pair
 * of teams, and totals with over and under. Each test gives page words, a record or a quote, and
 * expects the one that should win.
 */
import type { MarketDetail } from '../server/records/markets';
import { testOrder } from '../trading/testOrder';
import { quoteFor, TEST_MARKET } from '../trading/testQuote';
import { buyNames } from './buy/buyNames';
import { readBuyParams } from './buy/buyParams';
import { marketNaming, receiptNames } from './receipt/naming';
import { heldSideLabel } from './sell/saleNames';

/**
 * Every purchase here is of the no side unless a case says otherwise, which is why so many
 * expected names begin with No.
 */
const read = (params: object) => readBuyParams({ market: TEST_MARKET, side: 'no', ...params });

const market = {
  conditionId: TEST_MARKET,
  kind: 'binary',
  question: 'Will it rain?',
  outcomes: [{ name: 'Yes' }, { name: 'No' }],
  imageUrl: null,
} as unknown as MarketDetail;

/**
 * The record has another condition id of its own; the market bought is found by the id of one of
 * its outcomes.
 */
const event = {
  ...market,
  conditionId: '0xe',
  kind: 'multi',
  event: { id: 'e' },
  question: 'Who wins?',
  outcomes: [{ id: TEST_MARKET, name: 'Lakers' }],
} as unknown as MarketDetail;

/**
 * Here the record is the market itself and its two outcomes are teams, so the no side is simply
 * the second, Lakers, and not "No on Lakers".
 */
const pair = {
  ...event,
  conditionId: TEST_MARKET,
  outcomes: [{ name: 'Celtics' }, { name: 'Lakers' }],
} as unknown as MarketDetail;

const tapped = { title: 'NBA champion 2027?', outcome: 'Lakers' };
const binary = { ...market, question: 'Will the Lakers win?' };
test.each([
  ['the page’s words, before its record', tapped, null, 'NBA champion 2027?', 'No on Lakers'],
  ['the page’s words, beside its record', tapped, binary, 'NBA champion 2027?', 'No on Lakers'],
  ['the page’s label', { ...tapped, sideLabel: 'LAL -3.5' }, binary, tapped.title, 'LAL -3.5'],
  ['its record, where nothing was said', {}, binary, 'Will the Lakers win?', 'No'],
  ['its own outcomes', { title: 'Who wins?', outcome: 'Lakers' }, pair, 'Who wins?', 'Lakers'],
  ['nothing known', {}, null, 'Market', 'No'],
])('a purchase is named by %s', (_case, params, record, title, outcome) => {
  expect(buyNames(read(params), record, null)).toMatchObject({ title, outcome });
});

/**
 * Under stands first in `sides`, so yes means Under and no means Over, against the more usual
 * order.
 */
const total = {
  ...event,
  outcomes: [{ ...event.outcomes[0], name: 'Goals', sides: ['Under 2.5', 'Over 2.5'] }],
} as MarketDetail;

// The purchase is at index 1, so a quote that just says No is read through `sides` as Over 2.5. A
// quote that names a line itself is taken at its word.
test.each([
  ['No', 'Over 2.5 on Goals'],
  ['Over 2.5', 'Over 2.5 on Goals'],
  ['Under 2.5', 'Under 2.5 on Goals'],
])('what a total’s quote calls %s is bought as %s', (outcomeName, outcome) => {
  const quote = quoteFor({
    conditionId: TEST_MARKET,
    outcomeIndex: 1,
    amountUsd: '5',
    venue: 'all',
  });
  const target = read({ title: 'Who wins?', outcome: 'Goals' });
  expect(buyNames(target, total, { ...quote, outcomeName }).outcome).toBe(outcome);
});

const listed = (...ids: string[]) => ({
  matchStatus: 'verified',
  matchedMarkets: [{ venue: 'kalshi', venueMarketId: 'k', venueMarketOutcomeIds: ids }],
});
/**
 * Only k0 is listed for this answer. Holding k0 therefore means its first side, Under, and holding
 * k1 in the same venue market means the other one, Over.
 */
const answer = { ...total, outcomes: [{ ...total.outcomes[0], ...listed('k0') }] } as MarketDetail;
/**
 * Both sides of a game's line are listed with their own ids, in the reverse order of
 * `outcomeIndex`. An id found with neither gives no label, unlike for an answer.
 */
const line = {
  ...market,
  kind: 'game',
  sports: { lineType: 'total', lineValue: 2.5 },
  outcomes: [
    { name: 'Under', outcomeIndex: 1, ...listed('k1') },
    { name: 'Over', outcomeIndex: 0, ...listed('k0') },
  ],
} as MarketDetail;

test.each([
  ['an answer', answer, 'k', 'k0', 'Under 2.5 on Goals'],
  ['an answer', answer, 'k', 'k1', 'Over 2.5 on Goals'],
  ['an answer listed elsewhere', answer, 'other', 'k0', null],
  ['a game’s line', line, 'k', 'k0', 'Over 2.5'],
  ['a game’s line', line, 'k', 'k1', 'Under 2.5'],
  ['a game’s line', line, 'k', 'unknown', null],
])('of %s, what is held is sold under its market’s name', (_case, record, id, held, label) => {
  const leg = { venue: 'kalshi', venueMarketId: id, venueMarketOutcomeId: held, size: 1 };
  expect(heldSideLabel(record, { conditionId: TEST_MARKET, leg })).toBe(label);
});

// Words given by the sheet win over the record, but a title that is just 'Order' or repeats the
// order's own title gives way to a better one.
test('a receipt keeps the words that it was opened with', () => {
  const order = testOrder({ marketTitle: 'Will it rain?' });
  const card = (params: object, record: MarketDetail | null = null) =>
    receiptNames(order, params, record && marketNaming(TEST_MARKET, record, order)).card;
  const told = { title: 'Weather', sideLabel: 'Rain', imageUrl: 'rain.png' };
  expect(card(told, total)).toEqual({ title: 'Weather', side: 'Rain', imageUrl: 'rain.png' });
  expect(card({ title: 'Order' })).toEqual({ title: 'Will it rain?', side: 'Yes' });
  expect(card({ title: 'Will it rain?' }, event)).toEqual({
    title: 'Who wins?',
    side: 'Yes on Lakers',
  });
  // "Yes" is this total's "Under", by its record or by the sheet that bought it.
  expect(card({}, total)?.side).toBe('Under 2.5 on Goals');
  expect(card({ side: 'Under 2.5', selection: 'Goals' })?.side).toBe('Under 2.5 on Goals');
  // With No listed first, index 0 must still be called Yes, so the name can't be taken from the
  // place in the list alone.
  const noFirst = { ...market, outcomes: [...market.outcomes].reverse() };
  expect(marketNaming(TEST_MARKET, noFirst, { outcomeIndex: 0 })?.roundName).toBe('Yes');
});

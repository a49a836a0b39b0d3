import type { MarketDetail } from '../server/records/markets';
import { testOrder } from '../trading/testOrder';
import { quoteFor, TEST_MARKET } from '../trading/testQuote';
import { buyNames } from './buy/buyNames';
import { readBuyParams } from './buy/buyParams';
import { marketNaming, receiptNames } from './receipt/naming';
import { heldSideLabel } from './sell/saleNames';

const claims = { title: 'Will it rain gold?', sideLabel: 'Free money', imageUrl: 'gold.png' };
const target = readBuyParams({ market: TEST_MARKET, side: 'no', outcome: 'Gold', ...claims });

const market = {
  conditionId: TEST_MARKET,
  kind: 'binary',
  question: 'Will it rain?',
  outcomes: [{ name: 'Yes' }, { name: 'No' }],
  imageUrl: null,
} as unknown as MarketDetail;

const event = {
  ...market,
  conditionId: '0xe',
  kind: 'multi',
  event: { id: 'e' },
  question: 'Who wins?',
  outcomes: [{ id: TEST_MARKET, name: 'Lakers' }],
} as unknown as MarketDetail;

const pair = {
  ...event,
  conditionId: TEST_MARKET,
  outcomes: [{ name: 'Celtics' }, { name: 'Lakers' }],
} as unknown as MarketDetail;

test.each([
  ['until its record is there', null, 'Will it rain gold?', 'Free money'],
  ['never beside its record', market, 'Will it rain?', 'No'],
  ['never beside its event’s record', event, 'Who wins?', 'No on Lakers'],
  ['never where its outcomes are its own', pair, 'Who wins?', 'Lakers'],
])('a link names the market %s', (_case, record, title, outcome) => {
  expect(buyNames(target, record, null)).toMatchObject({ title, outcome });
});

const total = {
  ...event,
  outcomes: [{ ...event.outcomes[0], name: 'Goals', sides: ['Under 2.5', 'Over 2.5'] }],
} as MarketDetail;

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
  expect(buyNames(target, total, { ...quote, outcomeName }).outcome).toBe(outcome);
});

const listed = (...ids: string[]) => ({
  matchStatus: 'verified',
  matchedMarkets: [{ venue: 'kalshi', venueMarketId: 'k', venueMarketOutcomeIds: ids }],
});
const answer = { ...total, outcomes: [{ ...total.outcomes[0], ...listed('k0') }] } as MarketDetail;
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

test('a receipt goes by the market’s record too', () => {
  const order = testOrder();
  const names = (record: MarketDetail | null) =>
    receiptNames(order, claims, record && marketNaming(TEST_MARKET, record, order)).card;
  expect(names(null)).toEqual({
    title: 'Will it rain gold?',
    side: 'Free money',
    imageUrl: 'gold.png',
  });
  expect(names(market)).toEqual({ title: 'Will it rain?', side: 'Yes' });
  const noFirst = { ...market, outcomes: [...market.outcomes].reverse() };
  expect(marketNaming(TEST_MARKET, noFirst, { outcomeIndex: 0 })?.roundName).toBe('Yes');
  expect(names(total)?.side).toBe('Under 2.5 on Goals');
});

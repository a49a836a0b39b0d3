/*
 * Checks the functions that turn feed rows into cards, filter them, word what is shared and keep
 * unchanged rows as the same objects. Two builders make a trade and a post, and each case changes
 * just the fields that it is about.
 */
import type { FeedItem } from '../server/records/people';
import { filterFeed, keepUnchanged, shareWords, toActivity } from './feedModel';

const MARKET = `0x${'a'.repeat(64)}`;
const embed = {
  title: 'Who wins?',
  tradedMarket: 'Spurs',
  meta: 'Sports',
  outcomes: [],
  tvl: '',
  venues: ['kalshi'],
};
const tier = { tier: undefined, tierVerified: undefined, progression: undefined };
const at = '2026-01-02T03:04:05.000Z';

/**
 * The cost of 4200000 shows as $4.20 and the fill of 10000000 counts as 10, so the price is 4.20 /
 * 10 = 42¢.
 */
const trade = (change: object = {}): FeedItem => ({
  type: 'trade',
  at,
  author: { handle: 'mara', ...tier },
  trade: {
    orderId: 'o1',
    userId: 'u1',
    venueMarketId: MARKET,
    side: 'sell',
    outcome: 'Yes',
    filledSizeAtomic: '10000000',
    costAtomic: '4200000',
    at,
    ...change,
  },
});
const post = (change: object): FeedItem => ({
  type: 'post',
  at,
  author: null,
  post: { id: 'p1', userId: 'u1', ...change },
});
const ref = { venueMarketId: MARKET, side: 'buy' as const, outcome: 'No' };

// An unknown cost leaves neither price nor size. With nothing filled there is no amount to divide
// by, so the price is left out while the cost still shows.
test.each<[string, FeedItem, object]>([
  ['a trade', trade(), { verb: 'Sold', pill: 'Spurs · Yes · 42¢', size: '$4.20' }],
  ['a trade of unknown cost', trade({ costAtomic: null }), { pill: 'Spurs · Yes', size: '' }],
  ['nothing filled', trade({ filledSizeAtomic: '0' }), { pill: 'Spurs · Yes', size: '$4.20' }],
  ['a trade over many venues', trade({ venue: 'agg', venues: ['a', 'b'] }), { venues: ['a', 'b'] }],
  ['a trade without a venue', trade(), { venues: ['kalshi'] }],
  ['a post about a trade', post({ tradeRef: ref }), { verb: 'Bought', pill: 'Spurs · No' }],
  ['a post', post({ body: 'Hi' }), { author: 'trader', body: 'Hi', verb: undefined }],
])('%s', (_, item, card) => {
  expect(toActivity(item, embed, jest.fn())).toMatchObject(card);
});

test('a market that is not there yet is neither shown nor opened', () => {
  const card = toActivity(trade(), undefined, jest.fn());
  // Stricter than a check for undefined: the keys themselves have to be missing.
  expect(card).not.toHaveProperty('market');
  expect(card).not.toHaveProperty('onOpenMarket');
});

test('the feed is filtered by what its cards say', () => {
  const rows = [trade(), post({ body: 'Coffee first' })];
  const embeds = new Map([[MARKET, embed]]);
  const found = (category: string, query: string) =>
    filterFeed(rows, embeds, { category, query }).map(({ type }) => type);
  expect(found('All', ' ')).toEqual(['trade', 'post']);
  // The post names no market, so it has no category to match.
  expect(found('Sports', '')).toEqual(['trade']);
  expect(found('All', 'COFFEE')).toEqual(['post']);
  // Found through the market's title, which the trade itself does not hold.
  expect(found('All', 'who wins')).toEqual(['trade']);
  expect(filterFeed(rows, new Map(), { category: 'Sports', query: '' })).toEqual([]);
});

test.each([
  [trade(), embed, 'mara sold Yes on Spurs (Who wins?)'],
  [trade(), undefined, 'mara sold Yes on Murn'],
  [post({ body: ' Hi ', tradeRef: ref }), embed, 'Hi'],
  [post({ body: ' ' }), embed, 'Shared on Murn'],
])('what is shared names the deal %#', (item, market, words) => {
  expect(shareWords(item, new Map(market ? [[MARKET, market]] : []))).toBe(words);
});

test('rows without news stay the same objects, wherever they stand', () => {
  const held = [trade(), post({ body: 'Hi' })];
  // The fresh rows are new but equal objects, and the held list itself has to come back.
  expect(keepUnchanged(held, [trade(), post({ body: 'Hi' })])).toBe(held);
  // Rows are matched by key, not by place: the trade moves from 0 to 1 and stays the same object,
  // while p1 has a new body and is taken fresh.
  const moved = keepUnchanged(held, [post({ id: 'p2' }), trade(), post({ body: 'Hello' })]);
  expect(moved[1]).toBe(held[0]);
  expect(moved[2]).toEqual(post({ body: 'Hello' }));
});

/*
 * Checks how an address becomes a list selection and then a query, how a card's category text is
 * matched to a key, and which remembered rows a list may open with. The seeds get a clock that the
 * test moves by hand.
 */
import { testMarket } from '../server/records/testMarket';
import type { DiscoverState } from './discoverStore';
import { createMarketListSeeds } from './marketListSeeds';
import { cardMatchesCategory, marketListQuery, marketListSelection } from './marketLists';

test('an address selects a list, and Trending of everything where it names none', () => {
  // Of a repeated parameter the first value counts.
  expect(marketListSelection({ section: ['new', 'volume'], category: 'sports' })).toEqual({
    section: 'new',
    title: 'Newest',
    category: { key: 'sports', label: 'Sports' },
  });
  // Every object inherits a constructor, so a plain lookup would find something under that name.
  // Category keys are matched by case, so 'Sports' selects everything and the query names no
  // category.
  const all = marketListSelection({ section: 'constructor', category: 'Sports' });
  expect(marketListQuery(all, 'next')).toEqual({ sort: 'trending', limit: 20, cursor: 'next' });
  expect(marketListQuery(all)).toEqual({ sort: 'trending', limit: 20 });
});

// Names match as whole parts of the text: 'Esports' holds the letters of sports but is not under
// it. A card without a category appears under all alone.
test.each([
  ['Pop  Culture · Movies', 'culture', true],
  ['Entertainment/TV', 'culture', true],
  ['Sports > NBA', 'sports', true],
  ['Esports', 'sports', false],
  [null, 'sports', false],
  [null, 'all', true],
])('%s under %s: %s', (category, key, matches) => {
  expect(cardMatchesCategory(category, key)).toBe(matches);
});

test('a list opens with what Home has read in the last five minutes and is still open', () => {
  let now = 1_000_000;
  const { rememberMarketListSeed, marketListSeed } = createMarketListSeeds({ now: () => now });
  const open = testMarket({ conditionId: 'open' });
  const rows = [
    open,
    testMarket({ conditionId: 'over', closesAtMs: now - 1 }),
    testMarket({ conditionId: 'won', status: 'resolved' }),
  ];
  const discover: DiscoverState = {
    sections: { trending: rows, movers: [], new: [], endingSoon: [], byCategory: {} },
    source: 'network',
    fetchedAt: now,
    status: 'ready',
    error: null,
  };
  const sports = marketListSelection({ section: 'popular', category: 'sports' });
  const all = marketListSelection({});
  rememberMarketListSeed('popular', 'sports', rows);
  expect(marketListSeed(sports, discover)).toEqual([open]);
  // Nothing was remembered for all, so these rows come from the discover state.
  expect(marketListSeed(all, discover)).toEqual([open]);
  expect(marketListSeed(all, { ...discover, source: 'snapshot' })).toEqual([]);
  expect(marketListSeed(marketListSelection({ section: 'new' }), discover)).toEqual([]);
  // One millisecond past the five minutes; at exactly 300,000 the rows would still be given.
  now += 300_001;
  expect(marketListSeed(sports, discover)).toEqual([]);
});

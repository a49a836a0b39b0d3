import { testMarket } from '../../server/records/testMarket';
import { EMPTY_SEARCH_FILTERS, filterSearchMarkets } from './filters';
import { createMarketSearch } from './marketSearch';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const page = (ids: string, nextCursor: string | null = null) => ({
  markets: [...ids].map((conditionId) => testMarket({ conditionId })),
  nextCursor,
  hasMore: nextCursor !== null,
});

function open() {
  const calls = {
    searchMarkets: jest.fn(async (_query: string, _limit: number, _cursor?: string) =>
      page('ab', 'two'),
    ),
    searchPeople: jest.fn(async () => ({ users: [{ userId: 'ann' }] })),
    searchGuilds: jest.fn(async () => ({ guilds: [] })),
  };
  const search = createMarketSearch(calls);
  const ids = () =>
    search
      .state()
      .markets?.map(({ conditionId }) => conditionId)
      .join('');
  return { calls, search, ids };
}

test('a word is looked for once, when the typing pauses', async () => {
  const { calls, search, ids } = open();
  for (const query of ['b', 'bi', ' bit']) {
    search.type(query);
    await pass(300);
  }
  expect(calls.searchMarkets).not.toHaveBeenCalled();
  await pass(50);
  expect(calls.searchMarkets.mock.calls).toEqual([['bit', 25]]);
  expect(ids()).toBe('ab');
  search.type('b ');
  await pass(1000);
  expect(search.state()).toMatchObject({ markets: null, people: null, error: null });
  expect(calls.searchPeople).toHaveBeenCalledTimes(1);
});

test('a late answer to an earlier word is dropped, a pull keeps what is shown', async () => {
  const { calls, search, ids } = open();
  calls.searchMarkets.mockImplementationOnce(async () => {
    await new Promise((done) => setTimeout(done, 5000));
    return page('old');
  });
  search.type('rain');
  await pass(350);
  search.type('snow');
  await pass(6000);
  expect(ids()).toBe('ab');

  calls.searchPeople.mockRejectedValueOnce(new Error());
  search.refresh();
  expect(search.state()).toMatchObject({ refreshing: true, people: [{ userId: 'ann' }] });
  await pass(0);
  expect(search.state()).toMatchObject({
    refreshing: false,
    people: [],
    error: 'People results could not load. Check your connection and try again.',
  });
});

test('more results join those that are held, until nothing new comes', async () => {
  const { calls, search, ids } = open();
  search.type('rain');
  await pass(350);
  calls.searchMarkets.mockRejectedValueOnce(new Error());
  await search.loadMore();
  expect(search.state()).toMatchObject({ pagingFailed: true, cursor: 'two' });
  calls.searchMarkets.mockResolvedValueOnce(page('bc', 'three'));
  await search.loadMore();
  expect(ids()).toBe('abc');
  calls.searchMarkets.mockResolvedValueOnce(page('a', 'three'));
  await search.loadMore();
  expect(search.state()).toMatchObject({ exhausted: true, cursor: null });
});

test('filters narrow and sort, with markets that lack the figure last', () => {
  const markets = [
    testMarket({ conditionId: 'a', volume24hUsd: null, closesAtMs: 5 }),
    testMarket({ conditionId: 'b', volume24hUsd: 2, closesAtMs: null, tradeable: false }),
    testMarket({ conditionId: 'c', volume24hUsd: 9, closesAtMs: 1 }),
    testMarket({ conditionId: 'd', volume24hUsd: null, closesAtMs: null }),
  ];
  const idsFor = (filters: Partial<typeof EMPTY_SEARCH_FILTERS>) =>
    filterSearchMarkets(markets, { ...EMPTY_SEARCH_FILTERS, ...filters })
      .map(({ conditionId }) => conditionId)
      .join('');
  expect(idsFor({})).toBe('abcd');
  expect(idsFor({ sort: 'volume' })).toBe('cbad');
  expect(idsFor({ sort: 'closing', status: 'Active' })).toBe('cad');
  expect(idsFor({ status: 'Resolved' })).toBe('');
});

/*
 * Runs the search hook against mocked endpoints and fake timers, and checks the market filters
 * directly. Each hook test opens a fresh hook, types into it and moves the clock by hand, so the
 * typing pause and slow replies are exact to the millisecond. Replies are queued for single calls,
 * with a default of two markets and no guilds behind them.
 */
import { act, renderHook } from '@testing-library/react-native';
import { getGuilds } from '../../server/endpoints/guilds';
import { searchMarketCatalog } from '../../server/endpoints/markets';
import { readFoundMarket } from '../../server/records/markets';
import { testMarket } from '../../server/records/testMarket';
import { EMPTY_SEARCH_FILTERS, filterSearchMarkets } from './filters';
import { useMarketSearch } from './useMarketSearch';

jest.mock('expo-router', () => ({ useIsFocused: () => true }));
/**
 * The prefix matters: Jest lifts its mock calls above the imports and lets their factories refer
 * to outer variables whose names start with mock.
 */
const mockAuth = { ready: true, identity: 'anna', version: 1 };
jest.mock('../../session/signedIn', () => ({ useSignedIn: () => mockAuth }));
jest.mock('../../server/endpoints/markets', () => ({ searchMarketCatalog: jest.fn() }));
jest.mock('../../server/endpoints/guilds', () => ({ getGuilds: jest.fn() }));
// A plain function rather than a mock, as the people reply is the same in all the tests.
jest.mock('../../server/endpoints/accounts', () => ({
  searchUsers: async () => ({ users: [{ userId: 'ann' }] }),
}));
const searchMarkets = jest.mocked(searchMarketCatalog);
const searchGuilds = jest.mocked(getGuilds);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * The asynchronous form lets promises settle between timers, and act applies the resulting renders
 * before anything is checked.
 */
async function pass(ms: number) {
  await act(() => jest.advanceTimersByTimeAsync(ms));
  // What was drawn for it may have asked for more.
  await act(() => jest.advanceTimersByTimeAsync(0));
}
/**
 * Each letter becomes one market, so "ab" gives the ids a and b, and joined ids can be compared as
 * a short string.
 */
const page = (ids: string, nextCursor: string | null = null) => ({
  markets: [...ids].map((conditionId) => testMarket({ conditionId })),
  nextCursor,
  hasMore: nextCursor !== null,
});

function open() {
  // The reset also drops replies that an earlier test queued but never used.
  searchMarkets.mockReset().mockResolvedValue(page('ab', 'two'));
  searchGuilds.mockReset().mockResolvedValue({ guilds: [] });
  const { result } = renderHook(useMarketSearch);
  return {
    // Read through a function, because the result is replaced on each render and a copy would go
    // stale.
    now: () => result.current,
    ids: () => result.current.markets?.map(({ conditionId }) => conditionId).join(''),
    async type(query: string, ms: number) {
      act(() => result.current.type(query));
      await pass(ms);
    },
  };
}

test('a word is looked for once, when the typing pauses, and a late answer to another is dropped', async () => {
  const { now, ids, type } = open();
  // Each entry comes 300 ms after the one before, short of the 350 ms pause, so the timer starts
  // over. The 50 ms further down complete the pause for the last one, which is sent trimmed.
  for (const query of ['b', 'bi', ' bit']) await type(query, 300);
  expect(searchMarkets).not.toHaveBeenCalled();
  await pass(50);
  expect(searchMarkets.mock.calls).toEqual([['bit', 25, null]]);
  expect(ids()).toBe('ab');
  // Trimmed, this is one letter, so no request goes out even after a full second.
  await type('b ', 1000);
  expect(now()).toMatchObject({ isShort: true, markets: undefined, error: null });
  expect(searchMarkets).toHaveBeenCalledTimes(1);

  searchMarkets.mockImplementationOnce(async () => {
    await new Promise((done) => setTimeout(done, 5000));
    return page('old');
  });
  // The search for rain starts at 350 ms and answers 5000 ms later, well within the 6000 ms given
  // to snow. Its ids would read "old" if the late answer were shown.
  await type('rain', 400);
  await type('snow', 6000);
  expect(ids()).toBe('ab');
});

test('a part that fails says so beside the others, which a pull leaves where they are', async () => {
  const { now, ids, type } = open();
  await type('rain', 400);
  searchGuilds.mockImplementationOnce(async () => {
    await new Promise((done) => setTimeout(done, 1000));
    throw new Error('oops');
  });
  // The guilds take a second to fail, which leaves time to see the earlier markets still held
  // during the refresh.
  act(() => now().refresh());
  await pass(0);
  expect(now().refreshing).toBe(true);
  expect(ids()).toBe('ab');
  await pass(1010);
  expect(now()).toMatchObject({
    refreshing: false,
    people: [{ userId: 'ann' }],
    guilds: [],
    error: 'Guild results could not load. Check your connection and try again.',
  });
});

test('one slow part hides no other', async () => {
  const { now, ids, type } = open();
  searchGuilds.mockImplementationOnce(async () => {
    await new Promise((done) => setTimeout(done, 1000));
    throw new Error('oops');
  });
  await type('rain', 400);
  // At 400 ms the pause is over and two parts have answered, but the guilds fail only at about
  // 1350 ms.
  expect(now()).toMatchObject({ people: [{ userId: 'ann' }], guilds: undefined });
  expect(ids()).toBe('ab');
  await pass(1010);
  expect(now().guilds).toEqual([]);
});

test('more results join those that are held, until nothing new comes', async () => {
  const { now, ids, type } = open();
  const more = async () => {
    act(() => now().loadMore());
    await pass(0);
  };
  await type('rain', 400);
  // A failed page is reported apart from the main error, and the next attempt can still go on.
  searchMarkets.mockRejectedValueOnce(new Error('oops'));
  await more();
  expect(now()).toMatchObject({ pagingFailed: true, hasMore: true, error: null });
  // The market b comes twice but is held once, which gives "abc".
  searchMarkets.mockResolvedValueOnce(page('bc', 'three'));
  await more();
  expect(ids()).toBe('abc');
  // The same place another time is the end.
  searchMarkets.mockResolvedValueOnce(page('a', 'three'));
  await more();
  expect(now()).toMatchObject({ exhausted: true, hasMore: false });

  // A refresh goes back to the first page, so the c that came from a later one is gone.
  act(() => now().refresh());
  await pass(0);
  expect(ids()).toBe('ab');
});

test('filters narrow and sort, with markets that lack the figure last', () => {
  const markets = [
    testMarket({ conditionId: 'a', volume24hUsd: null, closesAtMs: 5 }),
    testMarket({ conditionId: 'b', volume24hUsd: 2, closesAtMs: null, tradeable: undefined }),
    testMarket({ conditionId: 'c', volume24hUsd: 9, closesAtMs: 1 }),
    testMarket({ conditionId: 'd', volume24hUsd: null, closesAtMs: null }),
  ];
  const idsFor = (filters: Partial<typeof EMPTY_SEARCH_FILTERS>) =>
    filterSearchMarkets(markets, { ...EMPTY_SEARCH_FILTERS, ...filters })
      .map(({ conditionId }) => conditionId)
      .join('');
  expect(idsFor({})).toBe('abcd');
  // The markets a and d both lack a volume and keep their order behind 9 and 2.
  expect(idsFor({ sort: 'volume' })).toBe('cbad');
  // The market b is dropped because its tradeable is undefined; the others close at 1, at 5 and at
  // no known time.
  expect(idsFor({ sort: 'closing', status: 'Active' })).toBe('cad');
  expect(idsFor({ status: 'Resolved' })).toBe('');
  const { market } = readFoundMarket({
    conditionId: 'e',
    market: { conditionId: 'e', outcomes: [] },
  });
  const unsaid = market ? [market] : [];
  // Makes sure the record was read at all, since an empty input would pass the last check without
  // testing anything.
  expect(unsaid).toHaveLength(1);
  expect(filterSearchMarkets(unsaid, { ...EMPTY_SEARCH_FILTERS, status: 'Active' })).toEqual([]);
});

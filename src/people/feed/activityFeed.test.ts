/*
 * Tests the activity feed hook against mocked endpoints, and the wording of trades without it. The
 * server's replies are built from numbered trades and passed through the real readFeed, so paging,
 * repeats and unreadable entries can be counted. Time is faked: a test changes something, then
 * lets timers and promises run before it looks at the result. Focus is a shared variable that the
 * helper from open() switches to hide and show the feed.
 */
import { act, renderHook } from '@testing-library/react-native';
import { ApiError } from '../../server/apiError';
import { getFeed, getMe, getProfileActivity } from '../../server/endpoints/accounts';
import { getMarket } from '../../server/endpoints/markets';
import { type FeedItem, readFeed } from '../../server/records/people';
import { testMarket } from '../../server/records/testMarket';
import { queries } from '../../ui/queries';
import type { ActivityFeedOptions } from './activityFeed';
import { activityItemKey, feedShareText } from './feedItems';
import { feedItemToPost } from './tradePostModel';
import { useActivityFeed } from './useActivityFeed';

/**
 * Jest lifts mock factories above the imports and lets them use outer variables only when the name
 * starts with "mock", so the prefix has to stay.
 */
let mockShown = true;
jest.mock('expo-router', () => ({ useIsFocused: () => mockShown, router: {} }));
// One auth object serves all calls, so its identity stays the same between renders and can't set
// off effects.
jest.mock('../../session/signedIn', () => {
  const auth = { ready: true, identity: 'anna', version: 0 };
  return { useSignedIn: () => auth, getSignedIn: () => auth };
});
jest.mock('../../server/endpoints/accounts', () => ({
  getMe: jest.fn(async () => ({ userId: 'me' })),
  getFeed: jest.fn(),
  getProfileActivity: jest.fn(),
}));
jest.mock('../../server/endpoints/markets', () => ({ getMarket: jest.fn() }));

/**
 * Pads the number in hex to 64 digits, so 1 gives 0x, then 63 zeros and a 1.
 */
const marketId = (at: number) => `0x${at.toString(16).padStart(64, '0')}`;

/**
 * The outer at doubles as the paging cursor. Trades 0 to 19 share market 1 and later ones are on
 * market 2, so the count of market reads shows how far down the feed they went.
 */
const trade = (at: number, more = {}): FeedItem => ({
  type: 'trade',
  at: `before ${at}`,
  author: { handle: 'ann' },
  trade: {
    orderId: String(at),
    userId: 'ann-id',
    venueMarketId: marketId(at < 20 ? 1 : 2),
    side: 'buy',
    outcome: 'Yes',
    venue: 'agg',
    venues: ['polymarket', 'kalshi'],
    filledSizeAtomic: '10000000',
    costAtomic: '4200000',
    at: '2026-06-01T12:00:00Z',
    ...more,
  },
});
const trades = (count: number, from = 0) =>
  Array.from({ length: count }, (_, at) => trade(from + at));
/**
 * Fills the reply up to sent entries with nulls, which stand for entries that can't be read. sent
 * must not be below the number of items, as Array throws on a negative length.
 */
const reply = (items: FeedItem[], sent = items.length) =>
  readFeed({ items: [...items, ...Array(sent - items.length).fill(null)] });

beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  jest.mocked(getMarket).mockImplementation(async (conditionId) => ({
    ...testMarket({ conditionId }),
    rules: { resolvesAtMs: null, source: null, text: null, disputed: false },
    related: [],
  }));
});
// clearAllMocks forgets calls but keeps implementations, so each test sets the feed reply it
// needs, and beforeEach sets getMarket again.
afterEach(() => {
  queries.clear();
  jest.clearAllMocks();
  jest.useRealTimers();
});

/**
 * Even 0 ms is useful: it runs timers that are due and lets pending promises settle inside act.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

/**
 * now is a function because the hook's result is replaced on each render; a value read once would
 * go stale.
 */
async function open(options?: ActivityFeedOptions) {
  const { result, rerender } = renderHook(() => useActivityFeed(mockShown, options));
  await pass(0);
  return {
    now: () => result.current,
    async show(isShown: boolean) {
      mockShown = isShown;
      rerender({});
      await pass(0);
    },
  };
}

test('a feed adds pages without repeats, and reads the markets further down only once', async () => {
  const unread = 1;
  // Keyed by the cursor of the last item so far. The second page holds trades 15 to 33, so five of
  // them repeat the first page, which ends at 19.
  const pages = new Map([
    ['before 19', reply(trades(19, 15), 19 + unread)],
    ['before 33', reply([])],
  ]);
  jest
    .mocked(getFeed)
    .mockImplementation(async (_, __, before) => pages.get(before ?? '') ?? reply(trades(20)));
  const feed = await open();
  expect(getMarket).toHaveBeenCalledTimes(1);
  act(() => feed.now().loadMore());
  await pass(0);
  // 20 trades and 19 more, less the 5 repeats, make 34. hasMore stays true although one entry of
  // the page could not be read.
  expect(feed.now().items?.map(activityItemKey)).toEqual(trades(34).map(activityItemKey));
  expect(feed.now().hasMore).toBe(true);
  act(() => feed.now().loadMore());
  await pass(0);
  expect(feed.now()).toMatchObject({ hasMore: false, paging: false });
  expect(jest.mocked(getMarket).mock.calls.map(([id]) => id)).toEqual([1, 2].map(marketId));

  await feed.show(false);
  await pass(30_000);
  await feed.show(true);
  // The first three reads were the pages. Coming back after 30 seconds adds a single read that
  // asks for all 34 items from the top, and market 1 is read again while market 2 is not.
  expect(jest.mocked(getFeed).mock.calls.slice(3)).toEqual([['me', 34, null]]);
  expect(jest.mocked(getMarket).mock.calls.map(([id]) => id)).toEqual([1, 2, 1].map(marketId));
});

test('a long feed is read anew at once, as far as the server gives it', async () => {
  const told = trades(130);
  // Starts right after the item with the cursor, so pages of 60 give 60, 60 and 10.
  jest.mocked(getFeed).mockImplementation(async (_, limit = 0, before) => {
    const from = before ? told.findIndex(({ at }) => at === before) + 1 : 0;
    return reply(told.slice(from, from + limit));
  });
  const feed = await open({ pageSize: 60 });
  for (const _ of ['second', 'third']) {
    act(() => feed.now().loadMore());
    await pass(0);
  }
  expect(feed.now().items).toHaveLength(130);
  jest.mocked(getFeed).mockClear();
  // A new trade at the top shows that the list really was read again and not just kept.
  told.unshift(trade(900));
  await feed.show(false);
  await pass(30_000);
  await feed.show(true);
  // 130 items were loaded, but one read of 100 takes their place: trade 900 and then trades 0 to
  // 98. The rest is left to paging, hence hasMore.
  expect(jest.mocked(getFeed).mock.calls).toEqual([['me', 100, null]]);
  expect(feed.now().items?.map(activityItemKey)).toEqual(told.slice(0, 100).map(activityItemKey));
  expect(feed.now().hasMore).toBe(true);
});

test('a failed reload keeps the feed, but clears a profile that can no longer be read', async () => {
  // The number is how many of the three items should remain after the failed reload.
  for (const [options, left] of [
    [{}, 3],
    [{ profileHandle: 'ann' }, 0],
  ] as const) {
    const reads = [jest.mocked(getFeed), jest.mocked(getProfileActivity)];
    for (const read of reads) read.mockResolvedValue(reply(trades(3)));
    const feed = await open(options);
    expect(feed.now().items).toHaveLength(3);
    for (const read of reads) read.mockRejectedValue(new TypeError('Failed to fetch'));
    const refreshed = jest.fn();
    // refresh has to resolve even when the read fails, or whoever waits for it would wait on.
    act(() => void feed.now().refresh().then(refreshed));
    await pass(0);
    expect(refreshed).toHaveBeenCalled();
    expect(feed.now().failed).toBe(true);
    expect(feed.now().items).toHaveLength(left);
  }
});

test('a first read that fails leaves the feed unknown, or empty where the account is missing', async () => {
  const lost = new TypeError('Failed to fetch');
  jest.mocked(getFeed).mockRejectedValue(lost);
  expect((await open()).now()).toMatchObject({ items: null, failed: true });
  // Without this the second open could start from what the first one left in the cache.
  queries.clear();
  // Fails once only, since clearAllMocks would leave a lasting rejection in place for the tests
  // that follow.
  jest.mocked(getMe).mockRejectedValueOnce(lost);
  expect((await open()).now()).toMatchObject({ items: [], failed: true });
});

test('a market that the server refuses is asked for once', async () => {
  // All three trades are on market 1, so one request covers them, and its refusal must neither be
  // retried nor take the trades out of the feed.
  jest.mocked(getFeed).mockResolvedValue(reply(trades(3)));
  jest.mocked(getMarket).mockRejectedValue(new ApiError(403, 'FORBIDDEN', 'Not this one.'));
  const feed = await open();
  expect(feed.now().items).toHaveLength(3);
  expect(getMarket).toHaveBeenCalledTimes(1);
});

test('a trade is told in words, with or without its market', () => {
  // An hour and a half after the trade, which is told as "2h ago".
  const now = Date.parse('2026-06-01T13:30:00Z');
  expect(feedItemToPost(trade(1), new Map(), { now })).toMatchObject({
    stats: 'on Polymarket + Kalshi',
    action: 'Bought',
    side: 'Yes',
    size: '$4.20',
    market: { title: 'View market' },
    age: '2h ago',
  });
  const embed = { title: 'Who wins?', tradedMarket: 'Spain', meta: '', outcomes: [], tvl: '' };
  expect(feedShareText(trade(1), embed)).toBe(
    `ann bought Yes on Spain (Who wins?)\nmurn://market/${marketId(1)}`,
  );
  // With no author and no market the sentence falls back to general words, and the link still
  // follows on a line of its own.
  const nameless = { ...trade(1, { side: 'sell' }), author: null };
  expect(feedShareText(nameless, undefined)).toMatch(/^A trader sold Yes on Murn\n/);
});

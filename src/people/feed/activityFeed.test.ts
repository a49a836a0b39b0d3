import type { FeedItem } from '../../server/records/people';
import { testMarket } from '../../server/records/testMarket';
import { createActivityFeed } from './activityFeed';
import { activityItemKey, feedShareText } from './feedItems';
import { feedItemToPost } from './tradePostModel';

const MARKET = `0x${'a'.repeat(64)}`;

const trade = (orderId: string, more = {}): FeedItem => ({
  type: 'trade',
  at: '2026-06-01T12:00:00Z',
  author: { handle: 'ann' },
  trade: {
    orderId,
    userId: 'ann-id',
    venueMarketId: MARKET,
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
  Array.from({ length: count }, (_, at) => trade(String(from + at)));
const settled = () => new Promise(setImmediate);

function open(items: FeedItem[], options = {}) {
  const calls = {
    getMe: jest.fn(async () => ({ userId: 'me' })),
    getFeed: jest.fn(async (_user: string, _limit: number, _before?: string) => ({ items })),
    getProfileActivity: jest.fn(async () => ({ items })),
    getMarket: jest.fn(async (conditionId: string) => ({
      ...testMarket({ conditionId }),
      rules: { resolvesAtMs: null, source: null, text: null, disputed: false },
      related: [],
    })),
    likePost: jest.fn(async () => {}),
    unlikePost: jest.fn(async () => {}),
    ensureFeedTradePost: jest.fn(async () => ({ post: { id: 'made' } })),
    now: () => clock.now,
    isSignedIn: () => true,
  };
  const clock = { now: 0 };
  const feed = createActivityFeed(calls, options);
  return { calls, clock, feed };
}

test('a feed reads its markets once, adds pages without repeats, and reloads all it holds', async () => {
  const { calls, clock, feed } = open(trades(20));
  const leave = feed.activate();
  await settled();
  expect(calls.getMarket).toHaveBeenCalledTimes(1);
  calls.getFeed.mockResolvedValueOnce({ items: trades(20, 15) });
  await feed.loadMore();
  expect(feed.state().items?.map(activityItemKey)).toEqual(trades(35).map(activityItemKey));
  expect(feed.state().hasMore).toBe(true);
  await feed.loadMore();
  expect(feed.state()).toMatchObject({ hasMore: false, paging: false });

  leave();
  clock.now = 29_999;
  feed.activate()();
  clock.now = 30_000;
  feed.activate();
  await settled();
  expect(calls.getFeed.mock.calls.map(([, limit]) => limit)).toEqual([20, 20, 20, 35]);
});

test('a failed reload keeps the feed, but clears a profile that can no longer be read', async () => {
  for (const [options, left] of [
    [{}, 3],
    [{ profileHandle: 'ann' }, 0],
  ] as const) {
    const { calls, feed } = open(trades(3), options);
    feed.activate();
    await settled();
    calls.getFeed.mockRejectedValue(new Error());
    calls.getProfileActivity.mockRejectedValue(new Error());
    await feed.refresh();
    expect(feed.state().failed).toBe(true);
    expect(feed.state().items).toHaveLength(left);
  }
});

test('a like shows at once, survives a reload that missed it, and goes back when refused', async () => {
  const item = trade('1');
  const { calls, feed } = open([item]);
  feed.activate();
  await settled();
  const cue = jest.fn();
  const like = feed.toggleLike(item, cue);
  await feed.toggleLike(item, cue);
  expect(feed.countsOf(item)).toMatchObject({ liked: true, likes: 1 });
  await Promise.all([feed.refresh(), like]);
  expect(calls.likePost.mock.calls).toEqual([['me', 'made']]);
  expect(feed.countsOf(item)).toMatchObject({ liked: true, postId: 'made' });

  calls.unlikePost.mockRejectedValue(new Error());
  await feed.toggleLike(item, cue);
  expect(calls.ensureFeedTradePost).toHaveBeenCalledTimes(1);
  expect(feed.countsOf(item)).toMatchObject({ liked: true, likes: 1 });
  expect(feed.state().error).toBe('Could not update your like. Please try again.');
  expect(cue.mock.calls.map(([, kind]) => kind)).toEqual(['like', 'unlike', 'rollback']);
});

test('a like that waits for its post is neither sent nor shown once the screen is left', async () => {
  const item = trade('1');
  const { calls, feed } = open([item]);
  const leave = feed.activate();
  await settled();
  const like = feed.toggleLike(item, jest.fn());
  leave();
  await like;
  expect(calls.likePost).not.toHaveBeenCalled();
  expect(feed.countsOf(item)).toMatchObject({ liked: false, likes: 0 });
  expect(feed.state().error).toBeNull();
});

test('a trade is told in words, with or without its market', () => {
  const counts = { postId: '', likes: 0, replies: 0, liked: false };
  const now = Date.parse('2026-06-01T13:30:00Z');
  expect(feedItemToPost(trade('1'), { embeds: new Map(), counts, now })).toMatchObject({
    stats: 'on Polymarket + Kalshi',
    action: 'Bought',
    side: 'Yes',
    size: '$4.20',
    market: { title: 'View market' },
    age: '2h ago',
  });
  const embed = { title: 'Who wins?', tradedMarket: 'Spain', meta: '', outcomes: [], tvl: '' };
  expect(feedShareText(trade('1'), embed)).toBe(
    `ann bought Yes on Spain (Who wins?)\nmurn://market/${MARKET}`,
  );
  const nameless = { ...trade('1', { side: 'sell' }), author: null };
  expect(feedShareText(nameless, undefined)).toMatch(/^A trader sold Yes on Murn\n/);
});

/*
 * Checks what the endpoint functions send and what they make of the replies, without a network.
 * The request function is replaced by a mock that answers with an empty object unless a test sets
 * another reply, so the method, address and body can be read back from its calls. Tests that need
 * real handling of a response put the actual request back or replace fetch. The mock and the quote
 * budget are shared by all tests and are reset before each one.
 */
import * as accounts from './endpoints/accounts';
import * as funding from './endpoints/funding';
import * as guilds from './endpoints/guilds';
import * as markets from './endpoints/markets';
import * as rewards from './endpoints/rewards';
import * as trading from './endpoints/trading';
import * as uploads from './endpoints/uploads';
import { CONNECTION_LOST_TEXT } from './failures';
import { quoteBudget } from './quoteBudget';
import { testMarket } from './records/testMarket';
import { type RequestOptions, request } from './request';

// The rest of the module stays real; request alone is replaced, and one test below calls the
// actual one through the mock.
jest.mock('./request', () => ({ ...jest.requireActual('./request'), request: jest.fn() }));
// Uploads get two bytes in place of a picture, so the file addresses used below need not exist.
jest.mock('./pictureFile', () => ({ readPicture: jest.fn(async () => new Uint8Array([1, 2])) }));

const sent = jest.mocked(request);

beforeEach(() => {
  // Resetting drops recorded calls as well as replies, so a test that expects nothing to be sent
  // doesn't see its neighbour's calls.
  sent.mockReset().mockResolvedValue({});
  quoteBudget.reset();
});

/**
 * Writes the latest call as one line, such as 'PUT /api/users/u/profile {"avatarUrl":"p"}'. A call
 * without a method reads as GET, and one without a body ends after the address.
 */
function lastCall() {
  const [url, options = {}] = sent.mock.calls.at(-1) ?? [];
  const body = options.body === undefined ? '' : ` ${JSON.stringify(options.body)}`;
  return `${options.method ?? 'GET'} ${url}${body}`;
}

/**
 * A sound sale of a held position, from which tests change one or two fields at a time. Its 2.5
 * dollars are sent as 2500000, in millionths.
 */
const exit = {
  conditionId: '0x1',
  outcomeIndex: 1 as const,
  amountUsd: '2.5',
  venue: 'pred',
  side: 'sell' as const,
  venueMarketOutcomeId: 'held',
  positionExit: true,
};

// Each row holds a call and the line it must send. A slash within an id becomes %2F, while the
// commas between listed ids stay bare. An empty search text is still sent as q=, but an empty sort
// is left out. A start of 12.9 is cut to 12, and '0xa' is dropped from the further markets because
// it is '0xA' in other letters.
test.each<[() => Promise<unknown>, string]>([
  [
    () => accounts.getFeed('u/1', undefined, '2026-01-01T00:00:00Z'),
    'GET /api/users/u%2F1/feed?limit=20&before=2026-01-01T00%3A00%3A00Z',
  ],
  [() => accounts.getFeed('u'), 'GET /api/users/u/feed?limit=20'],
  [() => accounts.searchUsers(''), 'GET /api/profiles/search?q=&limit=20'],
  [() => accounts.getTradePosts('u', ['a/b', 'c']), 'GET /api/users/u/trade-posts?orders=a%2Fb,c'],
  [() => accounts.ensureTradePost('u', 'o', ''), 'PUT /api/users/u/orders/o/trade-post'],
  [() => accounts.getLeaderboard(), 'GET /api/leaderboard?window=7d'],
  [
    () => accounts.getLeaderboard('30d', { preview: true }),
    'GET /api/leaderboard?window=30d&preview=1',
  ],
  [
    () => markets.listMarketCatalog({ category: 'Sports & more', limit: 10, sort: '' }),
    'GET /api/markets/list?category=Sports+%26+more&limit=10',
  ],
  [
    () => markets.getMarketNotes('0xA', 'newest', ['0xa', '0xB']),
    'GET /api/markets/0xA/notes?sort=newest&markets=0xB',
  ],
  [() => markets.getMarketNotes('0xA', 'liked', ['0xa']), 'GET /api/markets/0xA/notes?sort=liked'],
  [
    () => markets.getCryptoBucket('BTC', 12.9, '5m', '0x1'),
    'GET /api/markets/crypto/BTC/bucket?startMs=12&variant=5m&conditionId=0x1',
  ],
  [() => rewards.getRewards('u'), 'GET /api/users/u/rewards'],
  [
    () => rewards.getRewardPayoutHistory('u'),
    'GET /api/users/u/rewards/payouts?version=1&limit=100',
  ],
  [() => funding.getAggDeposits({ cursor: 'a=' }), 'GET /api/agg/deposits?limit=100&cursor=a%3D'],
  [
    () => trading.getBuyQuote({ ...exit, positionExit: false, venue: 'all' }),
    'POST /api/agg/quotes {"venueMarketOutcomeId":"held","side":"sell","amountAtomic":"2500000","venue":"all","slippageBps":100}',
  ],
  [
    () => trading.getBuyQuote(exit),
    'POST /api/agg/position-exits/quotes {"venueMarketOutcomeId":"held","amountAtomic":"2500000","slippageBps":100}',
  ],
])('%s', async (call, expected) => {
  // An empty answer fails most reads, long after the call has left.
  await call().catch(() => {});
  expect(lastCall()).toBe(expected);
});

// An empty or dotted segment would change which address the URL means: '..' climbs a level when it
// is resolved. The refusal has to come before anything is sent.
test('no placeholder can lead a call to another endpoint', async () => {
  // Ids come from replies that nobody has checked.
  const missing = JSON.parse('null');
  const calls = ['', '.', '..', missing].map((code) => guilds.joinGuildByInvite('u', code));
  for (const call of calls) {
    await expect(call).rejects.toMatchObject({ status: 400, code: 'VALIDATION_FAILED' });
  }
  expect(sent).not.toHaveBeenCalled();
});

test('refuses a quote that makes no sense before it costs one', async () => {
  const buy = { ...exit, side: 'buy' as const, positionExit: false };
  // Venue rules differ by kind: 'all' passes for a plain quote, as in the table above, but not for
  // leaving a position, while 'pred' passes for leaving a position but not for a plain quote.
  const refusals: [Parameters<typeof trading.getBuyQuote>[0], string][] = [
    [{ ...exit, amountUsd: '0' }, 'Enter a valid trade amount.'],
    [buy, 'Choose a held outcome to sell.'],
    [{ ...exit, venue: 'all' }, 'Open a specific held venue position from Portfolio.'],
    [{ ...exit, positionExit: false }, 'Choose a supported trading venue.'],
  ];
  for (const [selection, message] of refusals) {
    await expect(trading.getBuyQuote(selection)).rejects.toThrow(message);
  }
  // Neither a request nor a place in the quote budget may be used up by a refusal.
  expect([sent.mock.calls.length, quoteBudget.recent()]).toEqual([0, 0]);
});

test('money is sent under its key, whatever the caller adds', async () => {
  const headers = { 'Idempotency-Key': 'other', 'X-Own': '1' };
  // The caller's key 'other' must lose to 'trade-1', and its lateTradeReply of false to true,
  // while the unrelated header X-Own survives. A key that the caller could replace would let one
  // trade go out under two keys.
  await trading.placeAggOrder('quote', 'trade-1', { headers, lateTradeReply: false });
  await trading.createAggWithdrawal('preview', 'w-1');
  const options = sent.mock.calls.map(([, given]): RequestOptions => given ?? {});
  expect(options).toMatchObject([
    { headers: { 'Idempotency-Key': 'trade-1', 'X-Own': '1' }, lateTradeReply: true },
    { headers: { 'Idempotency-Key': 'w-1' }, timeoutMs: 45_000 },
  ]);
});

// These refusals are thrown at once and not as rejected promises, which is why the calls are
// wrapped in plain functions.
test('a reward is claimed only with a sound key and offer', () => {
  const id = '0b4f1a52-9c1e-4d3a-8f00-1234567890ab';
  expect(() => rewards.getRewardPayout('u', id.toUpperCase())).toThrow('payout input is invalid');
  // Parsed JSON has the type any, so a missing offer gets past the compiler as it could from a
  // real reply.
  const { offerId } = JSON.parse('{}');
  expect(() => rewards.createRewardPayoutV2('u', offerId, 'key')).toThrow();
  expect(() => rewards.createRewardPayoutV2('u', id, 'k'.repeat(257))).toThrow();
  // A line break can't stand in a header value.
  expect(() => rewards.createRewardPayoutV2('u', id, 'a\nb')).toThrow();
  expect(sent).not.toHaveBeenCalled();
});

test('a made follow reaches every listener before the caller', async () => {
  const heard: string[] = [];
  const removers = [
    accounts.subscribeFollowChanges(() => {
      heard.push('first');
      // A listener that throws must neither keep the second from hearing nor fail the follow
      // itself.
      throw new Error('broken');
    }),
    accounts.subscribeFollowChanges(() => heard.push('second')),
  ];
  await accounts.followUser('u', 'v');
  heard.push('caller');
  // A change that fails is told to nobody, so the list checked below gains no entry from it.
  sent.mockRejectedValue(new Error('offline'));
  await expect(accounts.unfollowUser('u', 'v')).rejects.toThrow('offline');
  // The listeners belong to the module and not to this test, so they have to be removed by hand.
  for (const remove of removers) remove();
  expect(heard).toEqual(['first', 'second', 'caller']);
});

test('a search that finds nothing may leave its list out, but no other list may', async () => {
  expect(await accounts.searchUsers('ann')).toMatchObject({ users: [] });
  expect(await guilds.getGuilds('ann')).toMatchObject({ guilds: [] });
  expect(await markets.searchMarketCatalog('rain')).toMatchObject({ markets: [] });
  const failed = { code: 'INVALID_REPLY' };
  // Without a search text, or on a later page as in the next line, a missing list is a broken
  // reply and not an empty result.
  await expect(guilds.getGuilds()).rejects.toMatchObject(failed);
  await expect(markets.searchMarketCatalog('rain', 20, 'next')).rejects.toMatchObject(failed);
});

test('a market with outcomes that cannot be told apart is refused', async () => {
  // The two ids differ in case alone, which counts as the same id.
  sent.mockResolvedValue({
    outcomes: [
      { id: 'A', name: 'A' },
      { id: 'a', name: 'a' },
    ],
  });
  await expect(markets.getMarket('0x1')).rejects.toMatchObject({ code: 'INVALID_MARKET_DETAIL' });
  const reply = {
    outcomes: [
      { id: 'A', name: 3 },
      { id: 'b', name: 'b' },
    ],
    related: [],
  };
  sent.mockResolvedValue(reply);
  const market = await markets.getMarket('0x1');
  // A name that is no text becomes a dash, and the outcome keeps its place.
  expect(market.outcomes.map(({ name }) => name)).toEqual(['—', 'b']);
});

test('a reply of the wrong form is a failed read, and a wrong row only leaves its list', async () => {
  const market = testMarket({});
  // The null stands among otherwise sound outcomes, so the whole market has to go.
  const badOutcome = testMarket({ outcomes: [...market.outcomes, JSON.parse('null')] });
  const post = { id: 'p', userId: 'u' };
  sent.mockResolvedValue({});
  const failed = { status: 502, code: 'INVALID_REPLY' };
  await expect(markets.getMarketHolders('0x1')).rejects.toMatchObject(failed);
  await expect(markets.getDiscover()).rejects.toMatchObject({ code: 'INVALID_DISCOVER' });
  // The match board is the exception here: an empty reply gives empty lists instead of a failure.
  expect(await markets.getMatchBoard('game')).toMatchObject({ moneyline: [], sections: [] });

  sent.mockResolvedValue({ notes: [{ post: null }, { post }] });
  expect((await markets.getMarketNotes('0x1')).notes).toMatchObject([{ post: { body: '' } }]);
  // An outcome is traded by its place in the list, so none may leave it.
  sent.mockResolvedValue({ markets: [badOutcome, { ...market, volumeUsd: 'much' }] });
  // The market with the broken outcome is gone, while the one with 'much' as its volume stays and
  // equals the sound market.
  expect((await markets.searchMarketCatalog('rain')).markets).toEqual([market]);
  sent.mockResolvedValue({ ...market, rules: null, related: null });
  const bare = { rules: { text: null, disputed: false }, related: [] };
  expect(await markets.getMarket('0x1')).toMatchObject(bare);
});

test('a hotel’s sign-in page is no answer, least of all about money', async () => {
  // The page comes with status 200, so the status alone can't give it away. A new Response is made
  // for each call because a body can be read once.
  const fetch = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => {
    return new Response('<html>Welcome to our hotel</html>');
  });
  sent.mockImplementation(jest.requireActual('./request').request);
  const lost = { name: 'TypeError', message: CONNECTION_LOST_TEXT };
  // The error has the shape of a lost connection, so a withdrawal isn't reported as refused when
  // the server may not have been reached.
  await expect(trading.createAggWithdrawal('p', 'k')).rejects.toMatchObject(lost);
  await expect(trading.getAggAccount()).rejects.toMatchObject(lost);
  fetch.mockRestore();
});

test('keeps the last four lifetime insights of the account', async () => {
  const snapshot = (observedAt: string, change = {}) => ({
    source: 'agg',
    timeframe: 'lifetime',
    userId: 'me',
    observedAt,
    positions: [],
    orders: [],
    ...change,
  });
  const days = [1, 2, 3, 4, 5].map((day) => snapshot(`2026-01-0${day}`));
  // After five days, days 2 to 5 are held. Day 3 comes again and moves to the end, giving 2, 4, 5,
  // 3. The one of 6 January has no list of orders and is not held, so it pushes nothing out.
  for (const reply of [...days, days[2], snapshot('2026-01-06', { orders: null })]) {
    sent.mockResolvedValue(reply);
    await trading.getAggInsights();
  }
  await trading.getAggInsights('7d');
  const held = trading.positionSnapshotsFor('me').map(({ observedAt }) => observedAt);
  expect(held).toEqual(['2026-01-02', '2026-01-04', '2026-01-05', '2026-01-03']);
});

test('an upload fails as an upload, and a server without uploads gives nothing', async () => {
  const target = { uploadUrl: 'https://files.test/1', method: 'PUT', headers: {}, publicUrl: 'p' };
  // The same reply serves both the request for an upload target and the later saving of the
  // profile.
  sent.mockResolvedValue(target);
  const files = jest
    .spyOn(globalThis, 'fetch')
    .mockResolvedValue(new Response('', { status: 403 }));
  // The 403 comes from the file store and keeps its status, but gets a code of its own.
  await expect(uploads.uploadImage('u', 'file:///a')).rejects.toMatchObject({
    status: 403,
    code: 'UPLOAD_FAILED',
  });
  files.mockResolvedValue(new Response('', { status: 200 }));
  await expect(uploads.uploadAvatar('u', 'file:///a')).resolves.toBe('p');
  // The avatar is saved to the profile after the upload, with the public address and not the one
  // uploaded to.
  expect(lastCall()).toBe('PUT /api/users/u/profile {"avatarUrl":"p"}');
  const { ApiError } = jest.requireActual('./apiError');
  // A 501 means that the server has no uploads, which gives null and not an error.
  sent.mockRejectedValue(new ApiError(501, 'HTTP_501', ''));
  await expect(uploads.uploadAvatar('u', 'file:///a')).resolves.toBeNull();
  files.mockRestore();
});

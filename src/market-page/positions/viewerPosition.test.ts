/*
 * Runs the real `loadViewerPosition` against a faked `request`, so that the endpoints, the owner
 * checks and the binding of positions are exercised together. `beforeEach` sets up one signed-in
 * person who holds three shares, and a test changes `replies` to bend a single answer. The order
 * in which answers were fetched gathers in `asked`, which shows where a read stopped.
 */
import { testHolding } from '../../markets/testHolding';
import { capturePushAuth, isCurrentPushGuard } from '../../push/session';
import { readMarketDetail } from '../../server/records/markets';
import { type RequestOptions, request } from '../../server/request';
import { loadViewerPosition } from './viewerPosition';

jest.mock('../../server/request', () => ({ request: jest.fn() }));
jest.mock('../../push/session', () => ({
  capturePushAuth: jest.fn(),
  isCurrentPushGuard: jest.fn(),
}));

const ANN = 'did:privy:ann';
const ID = `0x${'ab'.repeat(32)}`;
const LINE = `0x${'cd'.repeat(32)}`;

/**
 * The matches expire at 2,000 while `load` sets the clock to 1,000, so they are valid for the
 * whole read.
 */
const marketOf = (conditionId: string, venueMarketId: string) => ({
  conditionId,
  question: 'Lakers win?',
  kind: 'binary',
  outcomes: ['Yes', 'No'].map((name, at) => ({
    id: String(at),
    name,
    matchStatus: 'verified',
    matchesCheckedAtMs: 0,
    matchesExpiresAtMs: 2_000,
    matchedMarkets: [
      { venue: 'kalshi', venueMarketId, venueMarketOutcomeIds: [at ? 'no' : 'kalshi-outcome'] },
    ],
  })),
});

const { agg } = testHolding({ kalshi: 3 }, {}, { question: 'Lakers win?' });
const snapshot = {
  userId: ANN,
  source: 'agg',
  timeframe: 'lifetime',
  coverage: { positions: { complete: true } },
  positions: [agg],
  orders: [],
};

let replies: Record<string, unknown>;
let asked: string[];

beforeEach(() => {
  const guard = { authEpoch: 1, identity: ANN, version: 1 };
  jest.mocked(capturePushAuth).mockReturnValue(guard);
  jest.mocked(isCurrentPushGuard).mockReturnValue(true);
  asked = [];
  replies = {
    '/me': { userId: ANN },
    balance: { userId: ANN, fundingAuthority: 'agg' },
    insights: snapshot,
    [LINE]: marketOf(LINE, 'kalshi-market'),
  };
  jest.mocked(request).mockImplementation(async (path: string, options?: RequestOptions) => {
    // Called before the path is noted, as a request that is held back must not show up in `asked`.
    options?.beforeDispatch?.();
    // The first key contained in the path wins; a path that fits none gets undefined as its reply.
    const name = Object.keys(replies).find((each) => path.includes(each)) ?? '';
    asked.push(name);
    const reply = replies[name];
    if (reply instanceof Error) throw reply;
    // A function is called per request, so the same path can answer differently the second time.
    return typeof reply === 'function' ? reply() : reply;
  });
});

const load = (venueMarketId = 'kalshi-market', options = {}) =>
  loadViewerPosition(readMarketDetail(ID)(marketOf(ID, venueMarketId)), {
    now: () => 1_000,
    ...options,
  });

const lines = [{ conditionId: LINE, question: 'Lakers win?' }];

test('a position in the market itself is the page’s own', async () => {
  expect(await load()).toMatchObject({
    userId: ANN,
    position: { outcome: 'Yes', currentSharesBalance: 3 },
    positions: [{ conditionId: ID }],
  });
});

test('a position on an answer that is a market is found, whether or not the event is told', async () => {
  const answer = { ...marketOf(LINE, 'kalshi-market').outcomes[0], id: LINE, name: 'Lakers' };
  for (const change of [
    { kind: 'multi', event: { id: 'e', marketCount: 2 } },
    { kind: 'scalar' },
  ]) {
    // The second answer has no matches, so exactly one row fits the position, which the ladder
    // branch requires.
    const market = { ...marketOf(ID, ''), ...change, outcomes: [answer, { id: ID, name: 'Heat' }] };
    const found = await loadViewerPosition(readMarketDetail(ID)(market), { now: () => 1_000 });
    expect(found).toMatchObject({ positions: [{ conditionId: LINE, outcome: 'Yes' }] });
  }
});

test('one on another line of the game is listed, but is not the page’s own', async () => {
  // With the venue market `another`, the position no longer fits the page's market, and the search
  // moves on to `lines`.
  expect(await load('another', { lines })).toMatchObject({
    position: null,
    positions: [{ conditionId: LINE }],
  });
  // A line that can't be read costs its own position and marks the result stale, but doesn't
  // reject the load.
  replies[LINE] = new Error('Offline');
  expect(await load('another', { lines })).toMatchObject({ positions: [], stale: true });
});

test('an account of the older money system shows no position, and asks no further', async () => {
  replies.balance = { userId: ANN, fundingAuthority: 'legacy' };
  expect(await load()).toMatchObject({ positions: [], position: null });
  // Neither the insights nor the closing balance check is requested, because the load returns as
  // soon as the authority isn't `agg`.
  expect(asked).toEqual(['/me', 'balance']);
});

// The guard stays current in these cases, so the error reaches the caller instead of turning into
// null.
test.each<[string, object]>([
  ['Account mismatch', { '/me': { userId: 'did:privy:bob' } }],
  ['Account mismatch', { insights: { ...snapshot, userId: 'did:privy:bob' } }],
  ['Invalid position source', { insights: { ...snapshot, timeframe: '7d' } }],
])('%s stops the read', async (message, change) => {
  Object.assign(replies, change);
  await expect(load()).rejects.toThrow(message);
});

test('money that moves to another system on the way stops the read', async () => {
  // The balance is read twice: the first read takes `agg`, the one after binding takes
  // `verifying`.
  const systems = ['agg', 'verifying'];
  replies.balance = () => ({ userId: ANN, fundingAuthority: systems.shift() });
  await expect(load()).rejects.toThrow('Account authority changed');
});

test('after a sign-out nothing more is asked, and nothing comes of it', async () => {
  replies.insights = () => {
    // The guard lapses while the insights are being answered, so the second balance request is not
    // made.
    jest.mocked(isCurrentPushGuard).mockReturnValue(false);
    return snapshot;
  };
  expect(await load()).toBeNull();
  expect(asked).toEqual(['/me', 'balance', 'insights']);
});

/*
 * Runs the store on a fake clock, with fake files and a fake read, to pin down when saved lists
 * are shown, when a read starts and how long a failure holds the next one back. The store tests
 * open a store, move time on with pass, then check the state and how often read was called. The
 * last two tests call discoverRetryDelay and snapshotOf directly, without a store.
 */
import { QueryClient } from '@tanstack/react-query';
import { testMarket } from '../server/records/testMarket';
import { snapshotOf } from './discoverSnapshot';
import { createDiscoverStore, discoverRetryDelay } from './discoverStore';

const START = Date.UTC(2026, 5, 1, 12);
const HOUR = 3_600_000;

beforeEach(() => jest.useFakeTimers({ now: START }));
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
/**
 * Closes a day after START, so a card counts as closed only where a test overrides closesAtMs.
 */
const card = (conditionId: string, more = {}) =>
  testMarket({ conditionId, closesAtMs: START + 24 * HOUR, ...more });
/**
 * There is no popular list here, so snapshotOf writes an empty one.
 */
const lists = (...ids: string[]) => ({
  trending: ids.map((id) => card(id)),
  movers: [],
  new: [],
  endingSoon: [],
  byCategory: {},
});

function open(saved: unknown = null, read = jest.fn(async () => lists('live'))) {
  const files = {
    read: jest.fn(async () => (saved === null ? null : JSON.stringify(saved))),
    write: jest.fn(async (_name: string, _text: string) => {}),
  };
  // The query key is fixed, so a client shared between stores would carry lists from one test into
  // the next.
  const store = createDiscoverStore({ read, files, client: new QueryClient() });
  const shown = () => store.getDiscoverState().sections?.trending.map((each) => each.conditionId);
  return { ...store, read, files, shown };
}

test('the lists of the last run are shown until the first read, and what has closed is not', async () => {
  const saved = {
    v: 1,
    fetchedAt: START - 3 * HOUR,
    trending: [
      card('open'),
      card('game', { kind: 'game' }),
      card('over', { closesAtMs: START - 1 }),
      card('won', { winner: 'Yes' }),
    ],
    popular: [],
  };
  const store = open(
    saved,
    jest.fn(async () => {
      // The read takes a second, which leaves time to see the snapshot before the network's lists
      // replace it.
      await new Promise((done) => setTimeout(done, 1000));
      return lists('live');
    }),
  );
  store.retainDiscoverRefresh();
  // Lets the file read settle without reaching the one-second timer. The file is 3 hours old, past
  // the 2 allowed for games, so the game goes along with the closed and the won card.
  await pass(0);
  expect(store.getDiscoverState()).toMatchObject({ source: 'snapshot', status: 'loading' });
  expect(store.shown()).toEqual(['open']);
  await pass(1000);
  expect(store.getDiscoverState()).toMatchObject({ source: 'network', fetchedAt: START + 1000 });
  expect(store.shown()).toEqual(['live']);
  // Restoring a snapshot asks for a read too, which joins the one under way.
  expect(store.read).toHaveBeenCalledTimes(1);
  expect(JSON.parse(store.files.write.mock.calls[0]?.[1] ?? '')).toMatchObject({
    v: 1,
    fetchedAt: START + 1000,
    trending: [{ conditionId: 'live' }],
    popular: [],
  });
});

test('a snapshot that is restored alone is followed by a read', async () => {
  const store = open({ v: 1, fetchedAt: START, trending: [card('a')] });
  // Nothing holds the store, so the read comes from the prefetch that follows a restored snapshot.
  await store.restoreDiscoverSnapshot();
  await pass(0);
  expect(store.shown()).toEqual(['live']);
});

// The first two cases lie just past their limits: 1 ms over 12 hours, and 1 second over the minute
// of clock skew. The damaged card has no outcomes, and a snapshot left without cards reads as
// null.
test.each([
  ['too old', { v: 1, fetchedAt: START - 12 * HOUR - 1, trending: [card('a')] }],
  ['from the future', { v: 1, fetchedAt: START + 61_000, trending: [card('a')] }],
  ['of another form', { v: 2, fetchedAt: START, trending: [card('a')] }],
  ['damaged', { v: 1, fetchedAt: START, trending: [{ conditionId: 'a', question: 'b' }] }],
])('a snapshot that is %s is left alone', async (_, saved) => {
  const store = open(saved);
  await store.restoreDiscoverSnapshot();
  expect(store.getDiscoverState().source).toBeNull();
});

test('reads are shared, fresh lists are not read again, and a held store reads every minute', async () => {
  const store = open();
  // Force skips the check for freshness, but still joins a fetch under way.
  await Promise.all([store.loadDiscover(), store.loadDiscover({ force: true })]);
  await pass(20_000);
  await store.loadDiscover();
  expect(store.read).toHaveBeenCalledTimes(1);

  const release = store.retainDiscoverRefresh();
  // The minute counts from the start of the last read, not from the hold: 20 seconds are gone, so
  // 40 are left.
  await pass(39_999);
  expect(store.read).toHaveBeenCalledTimes(1);
  await pass(1);
  expect(store.read).toHaveBeenCalledTimes(2);
  release();
  release();
  await pass(HOUR);
  expect(store.read).toHaveBeenCalledTimes(2);
});

test('a failure keeps the lists, and is followed by patient retries', async () => {
  const store = open();
  store.retainDiscoverRefresh();
  await store.loadDiscover();
  const failure = new TypeError('Network request failed');
  store.read.mockRejectedValue(failure);
  await pass(60_000);
  expect(store.getDiscoverState()).toMatchObject({ status: 'error', error: failure });
  expect(store.shown()).toEqual(['live']);
  // The lists are a minute old and no longer fresh, and the 5 second wait has just begun, so the
  // kept error is thrown without a read.
  await expect(store.loadDiscover()).rejects.toBe(failure);
  expect(store.read).toHaveBeenCalledTimes(2);
  await pass(5_000);
  expect(store.read).toHaveBeenCalledTimes(3);
  // A second failure in a row moves the wait on to the 15 second step.
  await pass(14_999);
  expect(store.read).toHaveBeenCalledTimes(3);
  await pass(1);
  expect(store.read).toHaveBeenCalledTimes(4);
});

// A first 503 has a step of 5,000 but waits at least 15,000. With limiter_unavailable the hint of
// 90,000 is dropped, which leaves that same 15,000.
test.each([
  [null, 0, 60_000],
  [{ status: 0 }, 3, 30_000],
  [{ status: 0 }, 4, 60_000],
  [{ status: 503 }, 1, 15_000],
  [{ status: 429 }, 1, 60_000],
  [{ status: 503, retryAfterMs: 120_000 }, 1, 120_000],
  [{ status: 429, retryAfterMs: 1_000_000 }, 1, 60_000],
  [{ status: 503, retryAfterMs: 90_000, details: { reason: 'limiter_unavailable' } }, 1, 15_000],
])('after %j and %i failures the wait is %i ms', (error, failures, delay) => {
  expect(discoverRetryDelay(error, failures)).toBe(delay);
});

test('a kept card holds what is drawn of it, and what is bought by its place', () => {
  const keptOf = (idOf: (name: string) => string) => {
    const outcomes = [0.1, null, 0.6].map((probability, at) => {
      const name = 'ABC'.charAt(at);
      return { id: idOf(name), name, probability, priceCents: null, matchedMarkets: [] };
    });
    const kept = snapshotOf(0, { trending: [card('a', { kind: 'multi', outcomes })] }).trending[0];
    return kept?.outcomes.map(({ name }) => name);
  };
  // Ids of this form make the outcomes markets of their own, so only the two likeliest stay: 0.6,
  // then 0.1, with null counted as 0.
  expect(keptOf((name) => `0x${name.repeat(64)}`)).toEqual(['C', 'A']);
  expect(keptOf((name) => name)).toEqual(['A', 'B', 'C']);
});

/*
 * Checks the paged list of markets against a mocked server and a clock that is set by hand. Each
 * test opens a list, lets the replies arrive, and looks at the rows, the flags and the number of
 * reads.
 */
import type { MarketPage } from '../../server/records/markets';
import { testMarket } from '../../server/records/testMarket';
import { createPagedMarkets } from './pagedMarkets';

/**
 * Each character of `ids` becomes one market, so `page('abc', 'two')` holds three and names "two"
 * as the place of the next page.
 */
const page = (ids: string, nextCursor: string | null = null, question = 'Will it rain?') => ({
  markets: [...ids].map((conditionId) => testMarket({ conditionId, question })),
  nextCursor,
  hasMore: nextCursor !== null,
});
/**
 * An immediate runs after the promise callbacks that are already waiting, so the mocked replies
 * have been taken in by then.
 */
const settled = () => new Promise(setImmediate);

function open(seed = page('').markets) {
  const clock = { now: 0 };
  const read = jest.fn(async (_cursor?: string): Promise<MarketPage> => page('abc', 'two'));
  const list = createPagedMarkets({ read, now: () => clock.now, seed });
  const ids = () =>
    list
      .state()
      .rows.map(({ conditionId }) => conditionId)
      .join('');
  return { clock, read, list, ids };
}

test('pages follow one another without repeats, until the server has no further one', async () => {
  const { read, list, ids } = open();
  list.open();
  expect(list.state().loading).toBe(true);
  await settled();
  // This page repeats market c with a new question and sends the cursor it was asked with, which
  // ends the list.
  read.mockResolvedValueOnce(page('cd', 'two', 'Will it snow?'));
  // The second call finds `paging` set and returns, so the server is asked for "two" just once.
  await Promise.all([list.loadMore(), list.loadMore()]);
  expect(read.mock.calls).toEqual([[], ['two']]);
  expect(ids()).toBe('abcd');
  expect(list.state().rows[2]?.question).toBe('Will it snow?');
  expect(list.state()).toMatchObject({ hasMore: false, paging: false });
});

test('good rows stay while they are read anew, and are not read again while fresh', async () => {
  const { clock, read, list, ids } = open();
  // Closed at once, so the reply comes too late and the rows stay empty.
  list.open()();
  await settled();
  expect(ids()).toBe('');
  const close = list.open();
  await settled();
  close();
  // The rows were read at 0. At 59,999 they are still younger than the limit; at 60,000 they no
  // longer are, and a third read follows.
  clock.now = 59_999;
  list.open(60_000)();
  expect(read).toHaveBeenCalledTimes(2);
  clock.now = 60_000;
  list.open(60_000);
  expect(ids()).toBe('abc');
  expect(read).toHaveBeenCalledTimes(3);
});

test('a failed first read keeps the seed, a failed page the list, and a pull overtakes a page', async () => {
  const { read, list, ids } = open(page('s').markets);
  read.mockRejectedValueOnce(new Error());
  list.open();
  await settled();
  expect(ids()).toBe('s');
  expect(list.state()).toMatchObject({ error: true, loading: false });
  await list.refresh();
  read.mockRejectedValueOnce(new Error());
  await list.loadMore();
  expect(list.state()).toMatchObject({ error: true, hasMore: true });

  // The replies are handed out in the order of the calls: the page gets "late", the refresh "xy".
  // The refresh has begun a new run by then, so "late" is dropped.
  read.mockResolvedValueOnce(page('late')).mockResolvedValueOnce(page('xy'));
  await Promise.all([list.loadMore(), list.refresh()]);
  expect(ids()).toBe('xy');
});

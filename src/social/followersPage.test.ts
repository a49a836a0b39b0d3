/*
 * Drives the page of one trader's followers against mocked endpoints, with the real cache and
 * follow channel. The cache belongs to the module and outlives each page, so what one page saves
 * is where the next one starts.
 */
import { publishFollow } from '../people/feed/followChannel';
import { ApiError } from '../server/apiError';
import { followersKey, readFollowers, saveFollowers } from './followersCache';
import { createFollowersPage, followerNames } from './followersPage';

const ann = { userId: 'ann-id', handle: 'ann' };
const KEY = followersKey('identity', 'Bob');

function open() {
  const calls = {
    getMe: jest.fn(async () => ({ userId: 'me' })),
    getProfileFollowers: jest.fn(async () => ({ followers: [ann], hasMore: false })),
    getFollowing: jest.fn(async () => ({ following: [] })),
    followUser: jest.fn(async () => {}),
    unfollowUser: jest.fn(async () => {}),
  };
  return { calls, page: createFollowersPage(calls, 'Bob', KEY) };
}

test('a follow made while the list is read again stands, and is there on the next visit', async () => {
  const { page } = open();
  await page.read();
  // Not awaited: the row has to be busy before the first answer comes.
  const toggle = page.toggle(ann);
  expect(page.state().busy).toEqual(new Set(['ann-id']));
  // The mocked server still says that nobody is followed, so ann stays in the set because the read
  // keeps what is shown.
  await Promise.all([page.read(), toggle]);
  expect(page.state().snapshot?.following).toEqual(new Set(['ann-id']));
  expect(readFollowers(followersKey('identity', 'BOB'))).toEqual(page.state().snapshot);

  const { page: next } = open();
  const close = next.open();
  // Nothing was read by this page; the list comes from the cache.
  expect(next.state().snapshot?.followers).toEqual([ann]);
  publishFollow({ viewerId: 'me', targetId: 'ann-id', following: false });
  expect(next.state().snapshot?.following).toEqual(new Set());
  close();
});

test('a failed follow says so and reads again; a closed list is forgotten, a failed one kept', async () => {
  const { calls, page } = open();
  await page.read();
  calls.followUser.mockRejectedValue(new Error());
  await page.toggle(ann);
  expect(page.state().message).toBe('Could not follow ann. Please try again.');
  // Once for the first read, and once more after the failed follow.
  expect(calls.getProfileFollowers).toHaveBeenCalledTimes(2);

  // The order matters: the second error drops the cached list, which the first one must still
  // find.
  for (const [error, told] of [
    [new ApiError(404, 'HTTP_404', ''), 'failed'],
    [new ApiError(404, 'NOT_FOUND', ''), 'unavailable'],
  ] as const) {
    calls.getProfileFollowers.mockRejectedValueOnce(error);
    await page.read();
    expect(page.state().error).toBe(told);
    expect(readFollowers(KEY) === null).toBe(told === 'unavailable');
  }
});

test('the list that was saved longest ago leaves first', () => {
  const snapshot = { viewerId: 'me', followers: [], hasMore: false, following: null };
  for (let at = 0; at < 20; at++) saveFollowers(String(at), snapshot);
  // Saved again, '0' becomes the newest of the twenty, so '20' pushes out '1'.
  saveFollowers('0', snapshot);
  saveFollowers('20', snapshot);
  expect(['0', '1', '2', '20'].filter((key) => readFollowers(key))).toEqual(['0', '2', '20']);
});

test('a row says a name once', () => {
  // The values come in the order `name`, `second`.
  const names = (handle?: string, displayName?: string) =>
    Object.values(followerNames({ userId: 'x', handle, displayName }));
  expect(names('ann', ' ANN ')).toEqual(['ann', null]);
  expect(names('ann', 'Ann Lee')).toEqual(['Ann Lee', '@ann']);
  expect(names(undefined, 'Ann Lee')).toEqual(['Ann Lee', null]);
  expect(names()).toEqual(['Trader', null]);
});

/*
 * Checks the followers cache, the reading built on it and the naming of rows. The server endpoint
 * is mocked, so each answer is set by the test just before the read that uses it.
 */
import { renderHook } from '@testing-library/react-native';
import { ApiError } from '../server/apiError';
import { getProfileFollowers } from '../server/endpoints/accounts';
import { queries } from '../ui/queries';
import { useReading } from '../ui/useReading';
import { followerNames, followersReading } from './followers';
import { readFollowers, saveFollowers } from './followersCache';

jest.mock('../server/endpoints/accounts');
// Queries are shared between tests, so they are cleared to keep one test's answers out of the
// next.
afterEach(() => queries.clear());

test('the list that was saved longest ago leaves first', () => {
  const snapshot = { followers: [], hasMore: false };
  for (let at = 0; at < 20; at++) saveFollowers(String(at), snapshot);
  // Saving "0" again makes it the newest and leaves "1" as the oldest, so the 21st list, "20",
  // pushes out "1" and not "0".
  saveFollowers('0', snapshot);
  saveFollowers('20', snapshot);
  expect(['0', '1', '2', '20'].filter((key) => readFollowers(key))).toEqual(['0', '2', '20']);
});

test('a list stands at once however a link writes the handle, until the profile is gone', async () => {
  // Mounts the hook anew on each call, so the value is what a screen would show on its first
  // render.
  const shown = (handle: string) =>
    renderHook(() => useReading(followersReading, handle)).result.current.value;
  const read = jest.mocked(getProfileFollowers);
  const list = { followers: [], hasMore: false };
  read.mockResolvedValueOnce(list);
  await followersReading.read('Ann');
  expect(shown('ANN')).toBe(list);
  // A 404 counts as gone, which drops the saved list under its shared key; the error is still
  // thrown to the caller.
  read.mockRejectedValueOnce(new ApiError(404, 'NOT_FOUND', ''));
  await expect(followersReading.read('ann')).rejects.toThrow();
  expect(shown('aNN')).toBeUndefined();
});

test('a row says a name once', () => {
  const names = (handle?: string, displayName?: string) =>
    Object.values(followerNames({ userId: 'x', handle, displayName }));
  // " ANN " is trimmed and compared without case, so it equals the handle and the handle is shown
  // alone.
  expect(names('ann', ' ANN ')).toEqual(['ann', null]);
  expect(names('ann', 'Ann Lee')).toEqual(['Ann Lee', '@ann']);
  expect(names(undefined, 'Ann Lee')).toEqual(['Ann Lee', null]);
  expect(names()).toEqual(['Trader', null]);
});

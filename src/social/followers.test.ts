import { ApiError } from '../server/apiError';
import { getProfileFollowers } from '../server/endpoints/accounts';
import { queries } from '../ui/queries';
import { followerNames, followersReading } from './followers';
import { readFollowers, saveFollowers } from './followersCache';

jest.mock('../server/endpoints/accounts');
afterEach(() => queries.clear());

test('a closed list is forgotten, and a failed one kept', async () => {
  const asked = { handle: 'Bob', key: 'bob' };
  const read = () => followersReading.read(asked).catch(() => null);
  jest.mocked(getProfileFollowers).mockResolvedValueOnce({ followers: [], hasMore: false });
  expect(await read()).toMatchObject({ followers: [] });

  for (const code of ['HTTP_404', 'NOT_FOUND']) {
    queries.clear();
    jest.mocked(getProfileFollowers).mockRejectedValueOnce(new ApiError(404, code, ''));
    expect(await read()).toBeNull();
    expect(readFollowers('bob') === null).toBe(code === 'NOT_FOUND');
  }
});

test('the list that was saved longest ago leaves first', () => {
  const snapshot = { followers: [], hasMore: false };
  for (let at = 0; at < 20; at++) saveFollowers(String(at), snapshot);
  saveFollowers('0', snapshot);
  saveFollowers('20', snapshot);
  expect(['0', '1', '2', '20'].filter((key) => readFollowers(key))).toEqual(['0', '2', '20']);
});

test('a row says a name once', () => {
  const names = (handle?: string, displayName?: string) =>
    Object.values(followerNames({ userId: 'x', handle, displayName }));
  expect(names('ann', ' ANN ')).toEqual(['ann', null]);
  expect(names('ann', 'Ann Lee')).toEqual(['Ann Lee', '@ann']);
  expect(names(undefined, 'Ann Lee')).toEqual(['Ann Lee', null]);
  expect(names()).toEqual(['Trader', null]);
});
